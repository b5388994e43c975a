#include "engine/alpha/search/learned_sources.h"

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/learned/context_log.h"
#include "engine/alpha/learned/substitution_entries.h"
#include "engine/alpha/learned/substitutions.h"
#include "engine/alpha/learned/user_words.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/search.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr float kTwoTo20 = 1048576;
constexpr float kTwoTo30 = 1073741824;

RN5AWCandWord NewWord(const RN5AWLingCmnInfo* cmn, uint8_t kind, const uint16_t* symbols, uint32_t length) {
  RN5AWCandWord word;
  _RN5AWBlankWord(&word);
  word.kindCode = kind;
  word.matchProb = 1;
  word.langSource = cmn->secondaryLanguage ? 3 : 1;
  word.wordLen = static_cast<uint16_t>(length);
  std::copy_n(symbols, length, word.symbols);
  return word;
}

// Fits the word to the input; false when it is too far from it.
bool Accept(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t inputLen) {
  uint8_t accepted = 0;
  _RN5AWCheckSourceCandidate(ling, word, start, inputLen, &accepted);
  return accepted != 0;
}

// ---- The user dictionary ----

float UserFrequency(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word, uint16_t stored) {
  if (!_RN5AWUsesTraceRanking(cmn)) return stored;
  if (word.kindCode == kKindUnconfirmedUser) return 1;
  return word.matchStats.freeSteps != 0 ? kTwoTo30 : kTwoTo30 + static_cast<float>(stored) / 64 * kTwoTo20;
}

void AddUserWord(RN5AWLingInfo* ling, const RN5AWUserWord& stored, uint32_t start, uint32_t inputLen,
                 uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWCandWord word = NewWord(cmn, kKindUser, stored.symbols, stored.length);
  if (stored.kind == kLanguageWord) {
    const bool primary = stored.language == LanguageNumber(cmn->primaryLanguage);
    if (!primary && stored.language != LanguageNumber(cmn->secondaryLanguage)) return;
    word.langSource = primary ? 1 : 2;
  } else if (stored.frequency > kRudbHighestFrequency) {
    word.kindCode = kKindUnconfirmedUser;
  } else {
    word.userWordFlag = 1;
  }
  if (!Accept(ling, &word, start, inputLen)) return;
  word.frequency = UserFrequency(cmn, word, stored.frequency);
  _RN5AWSelLstScoreAndAdd(ling, &word, inputLen, langPass);
}

// A word that was used once and is then passed over again and again is forgotten.
void Demote(const RN5AWLingCmnInfo* cmn, WordRing* ring, const RN5AWCandWord& word) {
  RingRecord record;
  RN5AWUserWord stored;
  for (WordRing::Walk walk = ring->all(); walk.next(&record);) {
    if (!ReadUserWord(*ring, record, &stored) || stored.kind != kUserWord || stored.length != word.wordLen) continue;
    if (stored.frequency <= kRudbHighestFrequency) continue;
    if (!IsSameWord(cmn, stored.symbols, word.symbols, word.wordLen)) continue;
    if (stored.frequency == kRudbHighestFrequency + 1) return EraseUserWord(ring, stored);
    return ring->setNumber(record.at + 1, stored.frequency - 1u);
  }
}

// ---- Context ----

struct Follower {
  uint32_t length;
  uint16_t symbols[kAwMaxWord];
  bool afterTwo;    // the word before the last one fits too
  bool inCapitals;  // and so is the word before it: both end in one
};

// Walks the log backwards from place to place where the last context word stands, and gives the word behind it.
class Followers {
 public:
  Followers(RN5AWLingInfo* ling, const ContextLog& log) : cmn_(ling->lingCmnInfo), log_(log) {}

  bool next(Follower* follower) {
    while (back_ < log_.size()) {
      follower->length = log_.wordBefore(back_, follower->symbols);
      back_ += follower->length + 1;
      if (follower->length == 0) continue;
      uint32_t before = back_;
      if (!isWord(cmn_->context.words[0], &before)) continue;
      follower->afterTwo = isWord(cmn_->context.words[1], &before);
      follower->inCapitals = isCapital(follower->symbols[follower->length - 1]) && isCapital(log_.before(back_ + 1));
      return true;
    }
    return false;
  }

 private:
  // Whether the word before that place is this one; then goes on to the word before it.
  bool isWord(const RN5AWContextWord& word, uint32_t* back) const {
    uint16_t logged[kAwMaxWord];
    const uint32_t length = *back < log_.size() ? log_.wordBefore(*back, logged) : 0;
    *back += length + 1;
    return length != 0 && length == word.length && IsSameWord(cmn_, logged, word.symbols, length);
  }

  bool isCapital(uint16_t symbol) const { return RN5SymIsUpper(symbol, cmn_->primaryLanguage) != 0; }

  const RN5AWLingCmnInfo* cmn_;
  const ContextLog& log_;
  uint32_t back_ = 0;
};

bool IsText(const Follower& follower) {
  constexpr uint16_t kFirstText = 0x20;
  return std::all_of(follower.symbols, follower.symbols + follower.length,
                     [](uint16_t symbol) { return symbol >= kFirstText; });
}

// Caps lock may have been on by mistake: its words are offered as the database has them.
void UndoCapsLock(RN5AWLingInfo* ling, Follower* follower) {
  const uint32_t language = ling->lingCmnInfo->primaryLanguage;
  Follower word = *follower;
  _RN5AWLowerString(word.symbols, word.length, language);
  uint8_t exact = 0;
  uint8_t allLower = 0;
  uint32_t index = 0;
  const uint32_t result =
      _RN5AWLdbFindWord(ling, language, kLookupEndings, word.symbols, word.length, &exact, &allLower, &index, 1);
  if (result == kRn5WordFound) *follower = word;
}

// ---- Shortcuts ----

RN5AWCandWord NewShortcut(const RN5AWLingCmnInfo* cmn, uint8_t kind, const RN5AWSubstitution& entry) {
  RN5AWCandWord word = NewWord(cmn, kind, entry.shortcut, entry.shortcutLength);
  word.substLen = static_cast<uint16_t>(entry.substitutionLength);
  std::copy_n(entry.substitution, entry.substitutionLength, word.substSymbols);
  return word;
}

}  // namespace

uint32_t _RN5AWAddUdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  if (!UsesUserDictionary(ling->lingCmnInfo)) return kRn5Ok;
  const WordRing ring = UserDictionary(ling);
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (ReadUserWord(ring, record, &word) && word.length != 0) AddUserWord(ling, word, start, inputLen, langPass);
  }
  return kRn5Ok;
}

uint32_t _RN5AWAddContextWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  constexpr uint32_t kAhead = 256;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const ContextLog log(ling);
  if (start != 0 || !log || !cmn->options.contextBasedPrediction || cmn->context.words[0].length == 0) return kRn5Ok;
  if (inputLen == 0 && !cmn->options.nextWordPrediction) return kRn5Ok;
  Follower follower;
  for (Followers followers(ling, log); followers.next(&follower);) {
    if (follower.length < cmn->search.minWordLength || !IsText(follower)) continue;
    if (follower.inCapitals) UndoCapsLock(ling, &follower);
    RN5AWCandWord word = NewWord(cmn, kKindContext, follower.symbols, follower.length);
    const float rank = static_cast<float>(kAhead - std::min(kAhead, cmn->selList->count));
    word.frequency = _RN5AWUsesTraceRanking(cmn) ? kTwoTo30 + 100 * rank + (follower.afterTwo ? kTwoTo20 : 0) : rank;
    word.heldFrequency = 1;
    word.rankBoost = follower.afterTwo;
    if (inputLen != 0) {
      _RN5AWAddWordChecked(ling, &word, start, inputLen, langPass);
      continue;
    }
    uint16_t length = 0;
    if (RN5AWASDBFindEntry(ling, word.symbols, word.wordLen, word.substSymbols, kAwMaxWord, &length) == kRn5Ok &&
        !IsDatabaseWord(ling, word.symbols, word.wordLen)) {  // "very ill" doesn't go on with "I'll"
      word.substLen = length;
    }
    _RN5AWSelLstScoreAndAdd(ling, &word, inputLen, langPass);
  }
  return kRn5Ok;
}

uint32_t _RN5AWAddUserSubstitutions(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!UsesSubstitutions(cmn)) return kRn5Ok;
  const WordRing ring = UserSubstitutions(ling);
  const uint32_t entries = UserSubstitutionCount(ring);
  uint32_t number = 0;
  RingRecord record;
  RN5AWSubstitution entry;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (!ReadSubstitution(ring, record, &entry) || entry.shortcutLength < cmn->search.minWordLength) continue;
    RN5AWCandWord word = NewShortcut(cmn, kKindUserSubstitution, entry);
    word.frequency = _RN5AWUsesTraceRanking(cmn)
                         ? kTwoTo30
                         : static_cast<float>(entries + (1u << 30) - 1 - std::min(entries, number++));
    _RN5AWAddWordChecked(ling, &word, start, inputLen, langPass);
  }
  return kRn5Ok;
}

uint32_t _RN5AWAddLdbSubstitutions(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  constexpr float kFrequency = 16383;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!UsesSubstitutions(cmn)) return kRn5NoWord;
  if (_RN5AWLdbEnsureLanguage(ling, cmn->primaryLanguage) != kRn5Ok || !cmn->autoSubstitutions.ldbHasList) {
    return kRn5NotInitialised;
  }
  RN5AWSubstitution entry;
  for (LdbSubstitutions list(ling); list.next(&entry);) {
    if (entry.shortcutLength < cmn->search.minWordLength) continue;
    RN5AWCandWord word = NewShortcut(cmn, kKindLdbSubstitution, entry);
    word.langSource = 1;
    if (!Accept(ling, &word, start, inputLen)) continue;
    word.frequency = word.matchStats.freeSteps != 0 ? kFrequency / 4 : kFrequency;
    _RN5AWSelLstScoreAndAdd(ling, &word, inputLen, langPass);
  }
  return kRn5NoWord;
}

void _RN5AWDemotePassedOver(RN5AWLingInfo* ling, uint32_t selected) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!UsesUserDictionary(cmn)) return;
  WordRing ring = UserDictionary(ling);
  const RN5AWSelList& list = *cmn->selList;
  for (uint32_t i = 0; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (i == selected || BaseKind(word) != kKindUnconfirmedUser || IsCorrected(word) || word.complLen != 0) continue;
    Demote(cmn, &ring, word);
  }
  ring.seal();
}
