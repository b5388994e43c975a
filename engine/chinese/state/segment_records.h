// Sentence segmentation: the columns of the lattice, the paths in them, and the spelling prefixes found on the way.
//
// Column i holds the best readings of the input up to symbol i, counted from the first symbol that no selection has
// taken yet.
#pragma once

#include <cstdint>

constexpr uint32_t kCsColumns = 32;
constexpr uint32_t kCsPaths = 5;
constexpr uint32_t kCsPhrases = 32;  // of a path
constexpr uint32_t kCsSpell = 64;
constexpr uint32_t kCsTriesPerSlot = 2;
constexpr uint32_t kCsPrefixBytes = 21200;
constexpr uint32_t kCsPrefixHead = 10;
constexpr uint32_t kCsPrefixRecords = kCsPrefixBytes / (kCsPrefixHead + 1);
constexpr uint8_t kCsDigitTrie = 255;  // in place of a trie's index: digits that form their own phrase
constexpr uint8_t kCsNoMark = 255;
constexpr uint8_t kCsNotFound = 255;
constexpr int32_t kCsNoPhrase = -10000000;  // in place of a rank

enum RN5CSTrieKind : uint8_t {
  kCsTriePinyin = 0,
  kCsTrieBopomofo = 1,
  kCsTrieDoublePinyin = 2,
  kCsTrieAlphabetic = 3,
};

// The low nibble of a trie's header byte 2.
enum RN5CSEncoding : uint8_t {
  kCsEncodingMapped = 1,  // symbol codes go through the code map
  kCsEncodingAlphabetic = 3,
};

// Where the parts of a phrase trie begin in the image.
struct RN5CSTrieInfo {
  uint8_t encoding;  // RN5CSEncoding
  uint8_t maxSpan;   // most input symbols, delimiters and tones not counted, that one phrase covers
  uint32_t nodes;    // offsets in the image
  uint32_t nodeBytes;
  uint32_t strings;
  uint32_t stringBytes;
  uint32_t skipCount;
  uint32_t skips;
  uint32_t stringOffsetCount;
  uint32_t stringOffsets;
};

struct RN5CSPath {
  uint32_t tag;
  int32_t score;     // of the language; a path ranks by the sum of both
  int32_t tapScore;  // of the keys
  uint32_t matchClass;
  uint8_t spellLength;
  uint8_t spell[kCsSpell];  // '~' between phrases
  uint8_t slots[kCsPhrases];
  uint8_t tries[kCsPhrases];
  uint8_t phraseCount;
  uint8_t syllableCount;  // letters where a phrase is English or digits
  uint8_t correctedKeys;
  uint8_t exactKeys;
};

struct RN5CSPathList {
  RN5CSPath paths[kCsPaths];
  uint8_t groupCounts[2];  // in a span list: paths 0 to 2 are the better group, 3 and 4 the other
  uint8_t count;
  uint32_t matchClass;
};

enum RN5CSKind : uint32_t { kCsNone = 0, kCsPartial = 1, kCsComplete = 2 };

struct RN5CSColumn {
  uint32_t bestKind;       // RN5CSKind
  RN5CSPathList complete;  // the last phrase is whole
  RN5CSPathList partial;   // the input ends inside the last phrase
  // What lies between each position and this one, as far as it was looked at: a delimiter, a tone set with bit 7, or
  // the kind of the phrases that span it; then their match class.
  uint8_t marks[2][kCsColumns];
  // The rank of the best Chinese phrase there, whole and only begun. Noted while English words stand beside Chinese.
  int32_t chineseRanks[2][kCsColumns];
  // Bit i: a phrase that begins at position i may go on beyond this one. In the tries, and in the dictionaries.
  uint32_t openInTries;
  uint32_t openInDictionaries;
};

enum RN5CSPrefixSource : uint32_t { kCsFromAlphabeticTrie = 3, kCsFromPhraseTrie = 4 };

// A phrase that spells the whole input, put before all paths.
struct RN5CSActivePrefix {
  uint8_t length;  // 0: none
  int32_t score;
  int32_t tapScore;
  uint8_t spell[kCsSpell];
  uint8_t slots[kCsPhrases];
  uint8_t tries[kCsPhrases];
  uint8_t phraseCount;
  uint32_t source;  // RN5CSPrefixSource
  uint32_t taken;   // its frequency in the user's dictionary, 0 unless the user means it
  uint8_t syllableCount;
  uint8_t position;  // among the last column's complete paths, or kCsNotFound
};

enum RN5CSPrefixFlag : uint8_t { kCsPrefixAlphabetic = 1, kCsPrefixPartial = 2 };

struct RN5CPLingInfo;

struct RN5CSSbiInfo {
  uint16_t marker;  // kRn5InitMarker once a database's tries are bound
  RN5CPLingInfo* ling;
  uint32_t trieReads;  // since the current column was begun: a budget
  RN5CSColumn columns[kCsColumns];
  uint8_t columnCount;
  uint8_t conditionColumn;  // leading columns fixed by a chosen prefix
  RN5CSActivePrefix activePrefix;

  // Possible readings of the beginning of the input, packed one after another: length, flags, score and tap score as
  // big-endian 32-bit numbers, the codes.
  uint16_t prefixCount;
  uint8_t hasAlphabeticPrefix;
  uint8_t prefixes[kCsPrefixBytes];
  uint32_t prefixEnd;                      // bytes used
  uint16_t prefixOrder[kCsPrefixRecords];  // where each begins, in their order

  uint8_t delimiterMarks[kCsColumns];  // of the best path: where 0, no prefix may end
  uint8_t codeMap[256];                // a trie's symbol codes to spelling codes
};
