// What the engine keeps of the language database in force: its tables, the walk through its word list, the
// answers already looked up, and its language model.
//
// The image itself stays where the bridge put it (`RN5AWLingInfo::ldbData`). Everything here is filled when a
// language is validated (database/image.cpp) and worthless once `ldbMarker` is 0.
#pragma once

#include <cstdint>

constexpr uint32_t kLdbMaxPositions = 32;  // symbols of the longest word of a list
constexpr uint32_t kLdbMaxCodes = 136;     // entries of the symbol table
constexpr uint32_t kLdbNoCode = 0xFFFF;
constexpr uint32_t kLdbInputPositions = 64;  // masks for every symbol that the input can hold
constexpr uint32_t kLdbMaxEdits = 3;

// Word indexes that stand for no word of the list.
constexpr uint32_t kLdbUnknownWord = 16500000;  // "<UNK>"; also "not found"
constexpr uint32_t kLdbNumberWord = 16500001;   // "<NUM>"
constexpr uint32_t kLdbNoWord = 16600000;       // an empty context slot

// A set of symbol codes, one bit each.
struct RN5AWLdbCodes {
  uint64_t bits[3];

  bool has(uint32_t code) const { return code < kLdbMaxCodes && (bits[code >> 6] >> (code & 63) & 1) != 0; }
  void add(uint32_t code) {
    if (code < kLdbMaxCodes) bits[code >> 6] |= uint64_t{1} << (code & 63);
  }
  void remove(uint32_t code) {
    if (code < kLdbMaxCodes) bits[code >> 6] &= ~(uint64_t{1} << (code & 63));
  }
  void add(const RN5AWLdbCodes& more) {
    for (int i = 0; i < 3; ++i) bits[i] |= more.bits[i];
  }
  void addAll() { bits[0] = bits[1] = bits[2] = ~uint64_t{0}; }
  bool operator==(const RN5AWLdbCodes&) const = default;
};

// The symbol table that all word lists of a database share.
struct RN5AWLdbSymbols {
  uint16_t symbols[256];  // 0 from `count` on
  uint16_t count;
  uint16_t terminator;   // code of symbol 0: fills the positions past a word's end
  uint16_t endOfStream;  // codes of the three entries that are no symbols
  uint16_t skip;
  uint16_t longRun;
  uint16_t codeOf[256];  // of every symbol below 256; kLdbNoCode when absent
  uint16_t wideLowest;   // symbols above 255
  uint16_t wideHighest;
  uint16_t wideCount;
  uint16_t upperCase;       // symbols that are upper case
  RN5AWLdbCodes freeCodes;  // spaces, digits, punctuation: may be left out at no cost
};

// One word list, stored by columns: for each position a stream of runs, in word order.
struct RN5AWLdbWordList {
  uint8_t positionCount;                   // a word of this length has no terminator
  uint8_t order[kLdbMaxPositions];         // the positions, most selective first
  uint16_t byteRuns[256];                  // of each byte below 255: symbol code * 256 + run length
  uint32_t streams[kLdbMaxPositions + 1];  // where each position's stream starts; last, where the modules begin
  uint32_t wordCount;
  uint32_t frequentCount;  // a twentieth of the words

  bool operator==(const RN5AWLdbWordList&) const = default;
};

enum RN5AWLdbListId : uint32_t { kLdbMainList = 0, kLdbEndingList = 1 };

// Where one position's stream stands.
struct RN5AWLdbCursor {
  uint32_t runStart;
  uint32_t runEnd;      // exclusive
  uint32_t skipEnd;     // end of the stretch that the last skip entry covers
  uint32_t skipTarget;  // the entries for the words after it
  uint32_t next;        // the next entry
  uint16_t code;
};

// What the walk asks of a word, position by position. Filled by `_RN5AWBuildPositionMasks` for a search and by
// `_RN5AWLdbSetLookupMasks` or `_RN5AWLdbFindInputWords` for a lookup, which fills `anyForm` only.
struct RN5AWLdbMasks {
  uint32_t inputLength;                       // n, symbols of the input range
  uint32_t checkedPositions;                  // how many positions must pass
  RN5AWLdbCodes anyForm[kLdbInputPositions];  // codes accepted; all of them past the input
  RN5AWLdbCodes primaryForm[kLdbInputPositions];

  // Correction, when the search allows it.
  uint8_t correction;    // the mode: 0 off, 1 strict
  uint8_t maxEdits;      // m
  uint8_t filtersFirst;  // the first symbol must be one of `first`
  uint16_t minLength;
  RN5AWLdbCodes first;
  RN5AWLdbCodes shifted[2 * kLdbMaxEdits + 1][kLdbMaxPositions];  // for words of length n - m + k

  // For the walk of a detailed or compound search.
  uint8_t stemSwitch;     // words past the frequent twentieth must start with a primary form
  RN5AWLdbCodes stemAny;  // position 0 and the free characters
  RN5AWLdbCodes stemPrimary;
  uint8_t filtersSecond;  // the second symbol must be one of `second`
  RN5AWLdbCodes second;
};

// The walk decodes the list in blocks: a column of codes for each position it looks at.
constexpr uint32_t kLdbBlock = 128;
enum RN5AWLdbWalkKind : uint8_t {
  kWalkPlain = 0,
  kWalkCorrected = 1,
  kWalkStems = 2,
  kWalkSingleWords = 3,  // no walk: the cursors serve words asked for by number
};

// Columns of the main list that stay decoded from one walk to the next, since every key press reads most of them again.
// Each is decoded from its start on, as far as a walk has asked for it. The codes are the last thing in the record of
// the engine.
constexpr uint32_t kLdbKeptPositions = 20;   // few words are longer, also in the keys of a Korean keypad
constexpr uint32_t kLdbKeptCodes = 8 << 20;  // 16 positions of 500,000 words; two languages get half each
struct RN5AWLdbKeptColumns {
  RN5AWLdbWordList list;  // whose columns these are
  uint32_t checksum;      // of its image
  uint32_t room;          // words of each column, in whole blocks; 0 while nothing is kept
  uint32_t stride;        // from one column to the next
  uint32_t positions;     // that fit
  uint32_t decoded[kLdbMaxPositions];
  RN5AWLdbCursor cursors[kLdbMaxPositions];
  uint8_t* codes;
};

struct RN5AWLdbWalk {
  RN5AWLdbCursor cursors[kLdbMaxPositions];
  uint8_t order[kLdbMaxPositions];
  uint32_t checked;  // leading entries of `order` that must pass
  uint16_t* word;    // the caller's buffers
  uint16_t* wordLength;
  uint32_t lastIndex;  // of the word yielded last; 0xFFFFFFFF before the first
  uint8_t atEnd;
  uint8_t kind;  // RN5AWLdbWalkKind

  uint32_t blockStart;                                // first word of the block
  uint32_t blockCount;                                // words in it; fewer at the list's end
  uint32_t columnsFilled;                             // one bit for each position
  uint64_t passing[kLdbBlock / 64];                   // words of the block still to be yielded
  const uint8_t* column[kLdbMaxPositions];            // in `kept` or in `columns`
  RN5AWLdbKeptColumns* kept;                          // null for the list of endings
  uint8_t columns[kLdbMaxPositions][kLdbBlock + 16];  // with room for runs that end behind it
  // For each position and code, what speaks for a word that has it there.
  uint8_t fits[kLdbMaxPositions][256];
};

// The last lookups of words, newest at `last`.
struct RN5AWLdbLookup {
  uint32_t language;
  uint32_t hash;
  uint32_t index;
  uint32_t result;
  uint8_t exact;
  uint8_t allLower;
};
constexpr uint32_t kLdbLookups = 200;
struct RN5AWLdbLookupRing {
  uint32_t last;
  RN5AWLdbLookup slots[kLdbLookups];
};

// Second words of a split input, by the hash of the symbols that remain.
struct RN5AWSecondWordSlot {
  uint32_t language;
  uint32_t hash;
  uint8_t found;
  uint8_t length;
  uint8_t split;
  uint8_t count;
  uint8_t best;
  uint16_t first;  // in the ring of results
};
struct RN5AWSecondWord {
  uint16_t slot;
  uint16_t length;
  uint32_t index;  // word index + 1
  uint16_t symbols[kLdbMaxPositions];
};
constexpr uint32_t kSecondWordSlots = 5000;
constexpr uint32_t kSecondWords = 1000;
struct RN5AWSecondWordCache {
  RN5AWSecondWordSlot slots[kSecondWordSlots];
  RN5AWSecondWord words[kSecondWords];
  uint16_t next;
};

// Modules: found by type, the first of each.
enum RN5AWLdbModule : uint8_t {
  kLdbAutoSubstitutions = 2,
  kLdbContextModel = 3,
  kLdbNgramModel = 5,
  kLdbEndings = 7,
  kLdbEndingTags = 8,
};

// Quantised logarithms: value = (q - offset) / scale, where scale is never 0.
struct RN5AWLmQuantiser {
  float offset;
  float scale;
};

constexpr uint32_t kLmMaxOrder = 7;
struct RN5AWLmOrder {
  RN5AWLmQuantiser probability;
  RN5AWLmQuantiser backoff;
  uint32_t tables;  // offset of the first sub-table
  uint8_t tableCount;
};

// Classes of words: which class a word belongs to, and how often one class follows another.
struct RN5AWLmClasses {
  uint8_t present;
  uint8_t version;
  uint16_t count;        // of classes
  uint32_t wordClasses;  // offset: a byte for each word, two bytes with 512 classes
  uint32_t pairs;        // offset: a byte for each pair of classes
  RN5AWLmQuantiser probability;
};

// The language model of the database, read only while context-based prediction is on.
struct RN5AWLdbLanguageModel {
  RN5AWLmClasses classes;  // module 3, or the last block of module 5
  uint8_t ngrams;          // module 5 is there
  uint8_t maxOrder;        // longest sequence of words
  uint8_t probabilityBits;
  uint8_t backoffBits;
  uint8_t keySize;                   // 2 or 3 bytes
  uint8_t highBits;                  // bit tables that widen the 16 bits of a word index: 0 to 2
  RN5AWLmOrder orders[kLmMaxOrder];  // [o]: after o + 1 words
};

// The words before the cursor as the language model sees them, newest first.
constexpr uint32_t kLmContextWords = 6;
struct RN5AWLmContextWord {
  uint16_t length;
  uint16_t flag;
  uint16_t symbols[64];
  uint32_t index;  // word index + 1, or kLdbUnknownWord, kLdbNumberWord, kLdbNoWord
  uint32_t hash;   // of this word and all newer ones
};

// The words that follow one context, advanced along with a search.
struct RN5AWLmSuccessors {
  uint8_t open;
  uint32_t table;  // offset of the sub-table
  uint32_t at;
  uint32_t end;
  uint32_t word;  // the next one, counted from 0; 0xFFFFFF at the end
};

struct RN5AWLmState {
  RN5AWLmContextWord context[kLmContextWords];
  RN5AWLmSuccessors successors[kLmContextWords];
  int32_t openHighest;  // orders whose successors are open; none when below openLowest
  int32_t openLowest;
};

// Ending list: words built of a stem of the main list and an ending that share a tag.
struct RN5AWLdbTagTable {
  uint32_t count;
  uint32_t offsets;  // 3 bytes for each word: the end of its tags
  uint32_t base;
  uint32_t size;
};
struct RN5AWLdbEndings {
  uint8_t present;
  uint8_t classWidth;  // bits of the class in a tag's first byte
  uint8_t threshold;   // values from here on take a second byte
  uint16_t tagCount;
  RN5AWLdbTagTable tags[2];  // by RN5AWLdbListId
};

struct RN5AWLdbState {
  RN5AWLdbSymbols symbols;
  RN5AWLdbWordList lists[2];
  uint32_t list;  // RN5AWLdbListId of the list in force
  RN5AWLdbMasks masks;
  RN5AWLdbWalk walk;
  RN5AWLdbKeptColumns kept[2];
  uint32_t secondKept;  // the language that has `kept[1]` and half the room; 0 when there is but one
  RN5AWLdbLookupRing lookups;
  RN5AWSecondWordCache secondWords;
  RN5AWLdbLanguageModel model;
  RN5AWLmState lm;
  RN5AWLdbEndings endings;
};
