// The records of the user dictionary, for the parts of the engine that read or change them.
//
// A user word is its length, its frequency and its symbols. A language word is a word of a language database whose use
// is counted; it also names its language. Numbers are big-endian.
#pragma once

#include "engine/alpha/learned/learning.h"
#include "engine/alpha/learned/word_ring.h"

constexpr uint16_t kRudbHighestFrequency = 64000;  // above it a word was used once and not confirmed yet
constexpr uint16_t kRudbNewFrequency = 160;
constexpr uint16_t kRudbUnconfirmedFrequency = 64010;

// The dictionary's own fields of the head, and where the ring begins.
enum RudbField : uint32_t {
  kRudbUpdates = 4,  // since the words last faded
  kRudbUserWords = 6,
  kRudbLanguageWords = 8,
  kRudbFreeBytes = 10,
  kRudbFloor = 12,  // the frequency up to which words last made room, 54 at most
  kRudbRing = 40,
};
constexpr uint16_t kRudbHighestFloor = 54;

enum RN5AWUserWordKind : uint8_t {
  kEitherWord = 0,
  kUserWord = 1,
  kLanguageWord = 2,
};
enum RN5AWUserLanguages : uint8_t {
  kPrimaryWords = 1,
  kSecondaryWords = 2,
  kWordsOfBoth = 3,
};

struct RN5AWUserWord {
  RingRecord record;
  uint8_t kind;  // RN5AWUserWordKind
  uint8_t language;
  uint16_t frequency;
  uint16_t length;
  uint16_t symbols[kAwMaxWord];
};

// The bound dictionary; false when there is none.
WordRing UserDictionary(RN5AWLingInfo* ling);
// False for free space.
bool ReadUserWord(const WordRing& ring, const RingRecord& record, RN5AWUserWord* word);

inline bool UsesUserDictionary(const RN5AWLingCmnInfo* cmn) {
  return cmn->rudbData && (cmn->options.enabledDatabases & kAwUserDictionary) != 0;
}

// No spaces, controls, function keys or unassigned symbols.
bool MayLearnSymbol(uint16_t symbol);

// The word's length when it is there, else 0. Without `exactCase` the dictionary may also have it in lower case.
// `raise`: it was used again.
uint32_t _RN5AWRUDBFind(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint8_t languages, uint8_t kind,
                        uint8_t raise, uint8_t exactCase);
// Adds a user word, or raises it when it is there already. kRn5Failed when the dictionary is full.
uint32_t _RN5AWRUDBAddWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint16_t frequency);
// The same for a word of a language, of up to 63 symbols.
uint32_t _RN5AWRUDBAddLanguageWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint16_t frequency,
                                   uint8_t language);
// A word with its history, from an export: joins the same word, or comes in as it is. Doesn't age the others, which
// come from there too, and leaves the dictionary to be sealed once all are in.
uint32_t _RN5AWRUDBImportWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint16_t frequency);
// Stops counting a word of the languages in force.
void _RN5AWRUDBDeleteLanguageWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
// Learns the words of a text that no database has.
uint32_t _RN5AWRUDBLearn(RN5AWLingInfo* ling, const RN5AWLearnedWord& word);

// Turns a record into free space and counts it out.
void EraseUserWord(WordRing* ring, const RN5AWUserWord& word);
// Counts updates; every thousand of them the words fade.
void _RN5AWRUDBMaintain(RN5AWLingInfo* ling, uint32_t updates);
