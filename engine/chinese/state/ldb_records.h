// What the engine keeps of a Chinese language database while it is loaded.
//
// The image stays where the caller put it and is read in place (database/ldb.h). A slot holds where its tables begin
// and the small tables that every search needs.
#pragma once

#include <cstdint>

#include "engine/chinese/state/segment_records.h"

constexpr uint32_t kCpMaxSyllables = 419;
constexpr uint32_t kCpMaxRareAlternates = 800;
constexpr uint32_t kCpMaxPhraseGroups = 255;
constexpr uint32_t kCpSlots = 9;  // the main database and eight categories
constexpr uint32_t kCpNeutralPriority = 3;

// Offsets in the image; 0 where there is no such table.
struct RN5CPLdbTables {
  uint32_t bopomofo;
  uint32_t pinyin;
  uint32_t phrase;
  uint32_t stroke;
  uint32_t pidToChar;
  uint32_t pidsByChar;
  uint32_t frequency;
  uint32_t pidToStroke;
  uint32_t strokeToPid;
  uint32_t smartPunct;
  uint32_t commonInContext;
  uint32_t commonAlone;
  uint32_t phraseIndex;
  uint32_t phraseData;
  uint32_t tone;
  uint32_t names;
  uint32_t segmentation;
  uint32_t cangjie;
  uint32_t variants;  // simplified and traditional
  uint32_t nlm;
  uint32_t bilingual;
};

struct RN5CPStrokeHead {
  uint32_t components;    // offset of the component table
  uint32_t extraStrokes;  // offset of the strokes beyond the fifth
  uint16_t reserved;
  uint16_t ordinaryIds;     // the table's first word: ids below it are ordinary characters
  uint16_t firstComponent;  // a range of Unicode characters
  uint16_t lastComponent;
};

// English words beside the Chinese ones.
struct RN5CPBilingualHead {
  uint16_t firstCount, secondCount;
  uint8_t version;
  uint8_t letterCount;
  uint32_t letters;  // offsets in the image
  uint32_t frequencies;
  uint32_t blockSizes;
  uint32_t blocks;
};

struct RN5CPLdbSlot {
  uint16_t categoryId;  // 0 for the main database and for a free slot
  const uint8_t* image;
  uint32_t size;
  uint32_t priority;  // 1 highest, 3 neutral, 5 lowest

  RN5CPLdbTables tables;
  uint16_t bopomofoCount;
  uint16_t pinyinCount;

  // Readings (pids) come in three runs: ordinary ones, alternate ones, rare ones.
  uint16_t regularPids;  // ordinary
  uint16_t knownPids;    // ordinary and alternate
  uint16_t totalPids;

  uint32_t pinyinRecords[kCpMaxSyllables];
  uint32_t bopomofoRecords[kCpMaxSyllables];
  uint16_t pidStarts[kCpMaxSyllables + 1];  // by bopomofo syllable when there are any, else by pinyin syllable

  uint16_t rareAlternates[kCpMaxRareAlternates];  // readings far less frequent than the character's first; ascending
  uint16_t rareAlternateCount;

  RN5CPStrokeHead stroke;

  // The last pid of each 64 KiB group of phrases; for the last group, the count of ordinary pids.
  uint16_t phraseGroupEnds[kCpMaxPhraseGroups];
  uint8_t phraseGroupCount;

  RN5CSTrieInfo tries[kCsTriesPerSlot];
  uint8_t trieCount;

  RN5CPBilingualHead bilingual;
};

constexpr uint32_t kCpFilterRanges = 48;

// Ids in [start, exactEnd) match the syllable, those in [exactEnd, partialEnd) only begin with it.
struct RN5CPPidRange {
  uint16_t start;
  uint16_t exactEnd;
  uint16_t partialEnd;
};

// What may stand at one position of a phrase.
struct RN5CPFilterPosition {
  RN5CPPidRange ranges[kCpFilterRanges];
  uint8_t count;
};

// Two syllables that phrases were searched for, and where those lie that begin with them.
struct RN5CPKnownPair {
  RN5CPFilterPosition positions[2];
  uint8_t tones[2];
  uint8_t slot;
  uint32_t firstPlace;  // the number of the first one
  uint32_t placeCount;
};

struct RN5CPPhrasePlace {
  uint32_t record;  // offset in the image
  uint16_t first;   // the reading that the record lies under
};

constexpr uint32_t kCpKnownPairs = 64;
constexpr uint32_t kCpPhrasePlaces = 8192;

// The latest pairs. Both arrays are rings: number n is entry n % size, and the oldest go first.
struct RN5CPKnownPairs {
  uint32_t pairsMade;
  uint32_t placesMade;
  RN5CPKnownPair pairs[kCpKnownPairs];
  RN5CPPhrasePlace places[kCpPhrasePlaces];
};

// An array of the n-gram model: where it begins in the image, and its entries.
struct RN5CPNlmArray {
  uint32_t at;
  uint32_t count;
};

// The n-gram model of the main database. A level whose `at` or first array is 0 is absent.
struct RN5CPNlmHead {
  uint8_t version;  // 0: no model
  uint8_t detail;
  uint8_t widths[3];  // bits of the packed numbers: indexes, classes, costs. Each 8, 16, 24 or 32

  struct {
    uint32_t at;
    RN5CPNlmArray firstChars;  // u16, sorted
    uint32_t offsets;          // u32, one more than characters, counted from `at`
  } phrases;
  struct {
    uint32_t at;
    RN5CPNlmArray chars;  // u16, sorted
    uint32_t classes;     // of each character, widths[1]
    uint32_t costs;       // of each character in its class, widths[2]
    uint32_t pairs;       // widths[2] each, the earlier class on top of the index
  } classes;
  // Each list of entry ids (u32) is followed by the ranges of its successors, count + 1 indexes of widths[0], and by a
  // back-off value of widths[2] each; the last one by a cost of widths[2] each. In three-word chains the first list has
  // ranges only.
  RN5CPNlmArray bigrams[2];
  RN5CPNlmArray trigrams[3];
};

struct RN5CPVariants {
  uint16_t simplifiedCount;
  uint16_t traditionalCount;
  uint32_t simplified;   // offsets of the pairs: (simplified, traditional), sorted
  uint32_t traditional;  // (traditional, simplified), sorted
};

// Cangjie codes: what the mode copies of the table's head.
struct RN5CPCangjieHead {
  uint32_t codeCount;
  uint16_t letterStarts[27];  // the codes of letter i are the records from entry i up to entry i + 1
  uint32_t codes;             // offsets within the table
  uint32_t charIndex;
};
