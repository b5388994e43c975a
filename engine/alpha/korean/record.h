// The record of a Korean engine: an alphabetic engine, and what stands between its keys and Hangul.
//
// Words are kept as the letters that a keypad gives (jamo.h), so the alphabetic engine searches, ranks and learns them
// like any others. The database and the dictionary have the first key of every syllable marked; what is typed has no
// marks, and the same syllables may be cut in another way.
#pragma once

#include <cstdint>

#include "engine/alpha/records/engine.h"

constexpr uint32_t kKoMaxKeys = 64;    // of a word or a composition
constexpr uint32_t kKoMaxListed = 32;  // candidates that can be asked for

constexpr uint32_t kKoLanguage = 18;
constexpr uint32_t kKoStandardDatabase = 274;  // vowels have keys of their own
constexpr uint32_t kKoTrikeyDatabase = 1810;   // vowels are composed of three strokes

// Composed text. Java sees what is in here, unit by unit.
struct RN5KHangul {
  uint16_t length;
  uint16_t completeLength;  // leading units that no further key changes
  uint16_t text[kKoMaxKeys];
  uint16_t keyCounts[kKoMaxKeys];  // keys that each unit took
};
static_assert(sizeof(RN5KHangul) == 260);

// Gives the maker's next word, in Hangul, and its length; not 0 when there are no more.
using RN5KMdbReadData = uint32_t (*)(void* data, uint32_t minLength, uint32_t maxLength, uint16_t* hangul,
                                     uint16_t* length, uint32_t* index);

// Text on its way into the word store, in keys.
constexpr uint32_t kKoScanSize = 10000;
struct RN5KScanBuffer {
  uint32_t start;  // what stands before it is context
  uint32_t length;
  uint16_t units[kKoScanSize];
};

struct RN5KLingInfo {
  RN5LingChange change;  // what the input buffer tells this record; always first
  uint8_t compatibilityJamo;
  uint8_t joinsInitials;  // two consonants typed without a vowel may join
  RN5WordSymbInfo* wordSymbInfo;
  uint16_t initMarker;
  uint8_t fullHangulDeletion;
  void* userData;
  uint8_t trikey;  // the scheme in force

  RN5AWLingInfo ling;

  // The list as it is shown: some entries of the alphabetic one look alike in Hangul, and only the first is there.
  uint8_t listMap[kKoMaxListed];

  // The halves of the caller's dictionary, null while there is none.
  uint8_t* standardRudb;
  uint8_t* trikeyRudb;
  uint16_t rudbHalfSize;

  RN5KMdbReadData mdbReadData;
  void* mdbData;
  bool cuts[kKoMaxKeys + 1];  // before vowels that may not join what a backspace left
  RN5KScanBuffer scan;
  uint32_t ldbNumber;
  uint32_t secondaryLanguage;  // comes back with the standard scheme

  RN5AWLingCmnInfo cmn;
};
