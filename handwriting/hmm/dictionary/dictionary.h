// The word dictionaries that the rules behind the recognisers ask.
//
// Words are grouped by length, then by first letter; what follows the first letter is a row of fixed width. Groups and
// rows ascend, so two halvings find a word, and its place in this order, counted from 1, is its index. A dictionary may
// have a table of word pairs behind it, which knows words by their indices.
//
// European dictionaries write letters in 8 bits (letter_codes.h), those for Chinese, Japanese and Korean in 16.
// word_correction.h spells words with the candidates of a recogniser, closest_words.h finds words like a given one.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HcrWordLength {
  Le16 firstGroup;
  Le16 groupCount;
};

struct HcrPairHistory {
  Le16 first;  // index of the first word
  Le16 scoreCount;
  Le32 scoreStart;  // counted from the start of the bucket
};

struct HcrPairScore {
  Le16 second;
  Le16 score;
};

// The records lie in the handwriting block, which knows no greater alignment.
#pragma pack(push, 4)

// A table of pairs. A large one is divided into buckets by both indices.
struct HcrBiGramDict {
  const Le32* scoreStarts;    // of each bucket
  const Le32* historyStarts;  // of each bucket
  const HcrPairHistory* histories;
  const HcrPairScore* scores;  // null: there is no table
  uint32_t maxIndex;
  uint32_t maxScore;
  uint32_t shift, rowBuckets;
  uint32_t bucketCount;
  uint32_t historyCount;
};

template <typename Letter>
struct HcrWordTables {
  uint32_t selector;  // tells which letters the codes stand for
  uint32_t minLength, maxLength;
  uint32_t groupCount;
  const HcrWordLength* lengths;
  const Letter* firstLetters;  // of each group, as the next two
  const Le16* rowCounts;
  const Le32* rowStarts;  // in `rows`
  const Letter* rows;
};

struct HcrDictStruct : HcrWordTables<uint8_t> {
  HcrBiGramDict pairs;
};

struct HcrDictStructW : HcrWordTables<Le16> {
  const Le16* costs;     // of each word by itself
  const Le16* backOffs;  // and what it adds in front of a word that it makes no pair with
  uint32_t wordCount;
  uint32_t lineStartIndex;  // stands for the start of a line in the pairs
  uint32_t absentIndex;     // stands for words that aren't there
  HcrBiGramDict pairs;
};

#pragma pack(pop)

// Both read the image where it lies, from its first byte to its last, and return the bytes that they bound; -1 when the
// image is damaged.
int32_t InitDictStruct(HcrDictStruct* dict, Bytes image);
int32_t InitDictStructW(HcrDictStructW* dict, Bytes image);

// How many letters of `word` some entry begins with. Mode 1 looks among words of that length only, any other also among
// longer ones. Index and value are written when all letters match.
int32_t DictLookupEx2(const HcrDictStruct& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* index,
                      int32_t* value);
int32_t DictLookupWEx2(const HcrDictStructW& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* index,
                       int32_t* value);
int32_t DictLookupEx(const HcrDictStruct& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* value);
int32_t DictLookupWEx(const HcrDictStructW& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* value);

// -1 when the word isn't there.
int32_t DictGetWordIndexW(const HcrDictStructW& dict, const uint16_t* word, int32_t length);
// The dictionary's index for absent words when the word isn't there or has no values.
uint32_t DictGetUnigramIndexW(const HcrDictStructW& dict, const uint16_t* word, int32_t length);

// The two values of the word with this index; 0xFFFF when there is none.
inline uint16_t DictCostW(const HcrDictStructW& dict, uint32_t index) {
  return index - 1 < dict.wordCount ? dict.costs[index - 1] : Le16{0xFF, 0xFF};
}
inline uint16_t DictBackOffW(const HcrDictStructW& dict, uint32_t index) {
  return index - 1 < dict.wordCount ? dict.backOffs[index - 1] : Le16{0xFF, 0xFF};
}

// 0 and the score of the pair; -1 when the table doesn't list it.
int32_t LookUpBiGramModelByIndexEx(const HcrBiGramDict& pairs, uint32_t first, uint32_t second, uint16_t* score);
int32_t LookUpBiGramModelByIndexW(const HcrDictStructW& dict, uint32_t first, uint32_t second, uint16_t* score);
// 0 without a table of pairs.
uint16_t GetMaxBiGramFreqW(const HcrDictStructW& dict);
