// Lays the records over an image. What the look-ups rely on is checked here, once.
#include <cstring>

#include "base/array_walk.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/word_rows.h"

namespace {

struct WordHead {
  Le32 selector;
  Le32 minLength, maxLength;
  Le32 groupCount;
  Le32 poolSize;  // in letters
};

struct WordHeadW {
  WordHead common;
  char mark[5];  // "V003"
  // Five bytes, because the comparison takes in the closing zero. The mark of PairHead does so in
  // four.
  uint8_t unread[15];
  Le32 wordCount;
  uint8_t unread2[20];
  Le32 lineStartIndex;
  Le32 absentIndex;
  uint8_t unread3[24];
};
static_assert(sizeof(WordHeadW) == 96);

struct PairHead {
  Le32 size;
  Le32 unread;
  char mark[4];  // "005"
  Le32 maxIndex;
  Le32 scoreCount;
  Le32 maxScore;
  Le32 unread2[4];
  Le32 shift;
  Le32 rowBuckets;
  Le32 bucketCount;
  Le32 unread3;
  Le32 historyCount;
  Le32 unread4[3];
};
static_assert(sizeof(PairHead) == 72);

template <typename Letter>
bool BindWords(const WordHead& head, ArrayWalk* walk, HcrWordTables<Letter>* words) {
  words->selector = head.selector;
  words->minLength = head.minLength;
  words->maxLength = head.maxLength;
  words->groupCount = head.groupCount;
  // In 64 bits the sum can't wrap to 0 when maxLength is 0xFFFFFFFF. A minLength just one above
  // maxLength passes and means a table of no lengths.
  if (words->maxLength + uint64_t{1} < words->minLength) return false;
  // The calls follow the order of the arrays in the image, so they can't be rearranged. Lengths
  // from 2 to 5 take four records.
  words->lengths = walk->next<HcrWordLength>(words->maxLength + uint64_t{1} - words->minLength);
  words->firstLetters = walk->next<Letter>(words->groupCount);
  words->rowCounts = walk->next<Le16>(words->groupCount);
  words->rowStarts = walk->next<Le32>(words->groupCount);
  words->rows = walk->next<Letter>(head.poolSize);
  // RowsFit gets the bound tables, so it is asked only once the walk has succeeded.
  return !walk->failed() && RowsFit(*words, head.poolSize, RowWidth<Letter>);
}

// The bytes of the words' part; -1 when they aren't all there.
int32_t InitUniGramDictStruct(HcrDictStruct* dict, Bytes image) {
  const WordHead* head = image.as<WordHead>();
  if (!head) return -1;
  ArrayWalk walk(image, sizeof(WordHead));
  return BindWords(*head, &walk, dict) && walk.end() <= image.size() ? static_cast<int32_t>(walk.end()) : -1;
}

int32_t InitUniGramDictStructW(HcrDictStructW* dict, Bytes image) {
  const WordHeadW* head = image.as<WordHeadW>();
  if (!head || std::memcmp(head->mark, "V003", sizeof(head->mark)) != 0) return -1;
  ArrayWalk walk(image, sizeof(WordHeadW));
  if (!BindWords(head->common, &walk, dict)) return -1;
  dict->wordCount = head->wordCount;
  dict->lineStartIndex = head->lineStartIndex;
  dict->absentIndex = head->absentIndex;
  dict->costs = walk.next<Le16>(dict->wordCount);
  dict->backOffs = walk.next<Le16>(dict->wordCount);
  // Indices count the rows from 1, and each needs its entry in `costs` and `backOffs`. More rows
  // than wordCount would lead past both.
  if (walk.failed() || walk.end() > image.size() || RowsBefore(*dict, dict->groupCount) > dict->wordCount) return -1;
  return static_cast<int32_t>(walk.end());
}

// Each bucket's histories lie in their table, and their scores in theirs.
bool RangesFit(const HcrBiGramDict& pairs, uint32_t scoreCount) {
  // Bucket 0 is tested even when bucketCount is 0. Its entries exist, since both tables of starts
  // have one more than there are buckets.
  for (uint32_t bucket = 0; bucket == 0 || bucket < pairs.bucketCount; ++bucket) {
    const uint32_t start = pairs.historyStarts[bucket], end = HistoryEnd(pairs, bucket);
    if (start > end || end > pairs.historyCount) return false;
    for (uint32_t h = start; h < end; ++h) {
      const HcrPairHistory& history = pairs.histories[h];
      // A history counts its scores from the start of its bucket. A bucket at 100 with a history
      // at 20 and 5 scores needs 125 of them in the table. The sum is made in 64 bits so that
      // large values can't wrap below the limit.
      if (uint64_t{pairs.scoreStarts[bucket]} + history.scoreStart + history.scoreCount > scoreCount) return false;
    }
  }
  return true;
}

int32_t InitBiGramDict(HcrBiGramDict* pairs, Bytes image) {
  const PairHead* head = image.as<PairHead>();
  // The stored size must be that of the whole rest, so bytes behind the table make it invalid.
  if (!head || head->size != image.size() || std::memcmp(head->mark, "005", sizeof(head->mark)) != 0) return -1;
  ArrayWalk walk(image, sizeof(PairHead));
  pairs->maxIndex = head->maxIndex;
  pairs->maxScore = head->maxScore;
  pairs->shift = head->shift;
  pairs->rowBuckets = head->rowBuckets;
  pairs->bucketCount = head->bucketCount;
  pairs->historyCount = head->historyCount;
  pairs->scoreStarts = walk.next<Le32>(pairs->bucketCount + uint64_t{1});
  pairs->historyStarts = walk.next<Le32>(pairs->bucketCount + uint64_t{1});
  pairs->histories = walk.next<HcrPairHistory>(pairs->historyCount);
  pairs->scores = walk.next<HcrPairScore>(head->scoreCount);
  const bool whole = !walk.failed() && walk.end() == image.size();
  // C++ leaves shifts of a 32-bit value by 32 or more undefined, hence the limit. RangesFit reads
  // the tables and so comes last.
  return whole && pairs->shift < 32 && RangesFit(*pairs, head->scoreCount) ? static_cast<int32_t>(image.size()) : -1;
}

// What follows the words must be a whole table of pairs.
int32_t BindPairs(int32_t wordBytes, Bytes image, HcrBiGramDict* pairs) {
  *pairs = {};
  if (wordBytes < 0) return -1;
  const Bytes rest = image.from(static_cast<size_t>(wordBytes));
  // A dictionary may end with its words; `pairs` then stays cleared, and its null `scores` says
  // that there is no table.
  if (!rest) return wordBytes;
  return InitBiGramDict(pairs, rest) < 0 ? -1 : static_cast<int32_t>(image.size());
}

}  // namespace

// The words come first because their byte count is where the pairs begin. The records point into
// the image, which must outlive them. After -1 some fields may already be written, so the result
// has to be tested before `dict` is used.
int32_t InitDictStruct(HcrDictStruct* dict, Bytes image) {
  return BindPairs(InitUniGramDictStruct(dict, image), image, &dict->pairs);
}

int32_t InitDictStructW(HcrDictStructW* dict, Bytes image) {
  return BindPairs(InitUniGramDictStructW(dict, image), image, &dict->pairs);
}
