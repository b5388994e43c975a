// Kinds of candidates: what a word is and where it was found. They order the list and tell the adapter its source.
//
// Words of the sources have small numbers, once for each language pass: the second adds 13, the third 26. What the
// list builder makes itself has the numbers of printable characters.
#pragma once

#include "engine/alpha/records/engine.h"

enum RN5AWWordKind : uint8_t {
  kKindExact = 0,  // as typed
  kKindModel = 7,  // learned by the dynamic language model
  kKindContext = 8,
  kKindUser = 9,
  kKindMaker = 10,
  kKindUserSubstitution = 11,
  kKindLdbSubstitution = 12,
  kKindLdb = 13,  // words of the language database, domains, single letters
  kKindUnconfirmedUser = 14,
  kKindKeyPunct = 15,

  kKindContinuation = '-',
  kKindTermPunct = '.',
  kKindTermPunctOther = '/',
  kKindLastPunct = '0',
  kKindExplicit = '1',  // held by the input buffer
  kKindFixed = '2',     // split and compound words, command words, fixed lists
  kKindStem = '3',      // the typed part of a completion, and whatever ranks no higher
  // From here to ':' a word is protected: it ranks last and is not thrown out.
  kKindText = '4',
  kKindShort = '5',
  kKindOfferedStem = '6',
  kKindLastSymbol = '7',
  kKindAppended = '8',
  kKindAutoSpace = '9',
  kKindExactLast = ':',
};

constexpr uint8_t kPassKinds = 13;  // from one language pass to the next

inline uint8_t KindOf(const RN5AWCandWord& word) { return word.kindCode & kAwKindMask; }

// The kind without its language pass.
inline uint8_t BaseKind(const RN5AWCandWord& word) {
  const uint8_t kind = KindOf(word);
  if (kind >= 19 && kind <= 30) return kind - kPassKinds;
  if (kind >= 32 && kind <= 43) return kind - 2 * kPassKinds;
  return kind;
}

inline bool IsPinned(const RN5AWCandWord& word) { return (word.kindCode & kAwPinned) != 0; }
inline bool IsProtected(const RN5AWCandWord& word) {
  return word.kindCode >= kKindText && word.kindCode <= kKindExactLast;
}

// The word as it was typed, or something as certain.
inline bool IsExactKind(uint8_t kind) {
  return kind == kKindExact || kind == kKindText || kind == kKindOfferedStem || kind == kKindLastSymbol ||
         kind == kKindAppended || kind == kKindExactLast;
}
inline bool IsOrdinaryKind(uint8_t kind) {
  return !IsExactKind(kind) && (kind < 18 || kind == kKindFixed || kind == kKindShort);
}
inline bool IsOrdinary(const RN5AWCandWord& word) { return IsOrdinaryKind(KindOf(word)); }
inline bool IsTermPunctKind(uint8_t kind) { return kind == kKindTermPunct || kind == kKindTermPunctOther; }

inline uint32_t LanguageOfWord(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  return word.langSource == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage;
}

// The language model learned from the user that the word is used this way.
inline bool IsLearned(const RN5AWCandWord& word) { return word.learnFlag != 0; }
inline bool IsCorrected(const RN5AWCandWord& word) { return word.matchStats.edits != 0; }

// The user, the maker or the context gave the word, and no database has it.
inline uint32_t _RN5AWIsNonLdbWord(const RN5AWCandWord& word) {
  if (word.wordIndex != 0) return 0;
  if (IsLearned(word)) return 1;
  switch (KindOf(word)) {
    case kKindContext:
    case kKindMaker:
    case kKindUserSubstitution:
    case kKindUnconfirmedUser:
      return 1;
    case kKindUser:
      return word.userWordFlag != 0;
    default:
      return 0;
  }
}
