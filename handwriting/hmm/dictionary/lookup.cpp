/*
 * Finds a word in the sorted tables of a dictionary, giving its index and value, and finds the
 * score of a pair of words by their indexes. A query goes length by length to the group of its
 * first letter and there, by halving, to a row. A look-up returns how many letters matched, so
 * that a caller trying many spellings can drop beginnings that led to no word.
 */
#include <algorithm>

#include "base/halving.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/letter_codes.h"
#include "handwriting/hmm/dictionary/word_rows.h"

namespace {

constexpr int32_t kMaxQuery = 40;

template <typename Letter>
struct Found {
  int32_t letters = 0;             // the longest beginning that the query shares with a row it was compared with
  const Letter* rowEnd = nullptr;  // set when all letters match
  uint32_t index = 0;
};

template <typename Letter>
int64_t OnlyGroup(const HcrWordTables<Letter>& words, uint32_t length) {
  const HcrWordLength& own = words.lengths[length - words.minLength];
  return own.groupCount > 0 ? own.firstGroup : -1;
}

template <typename Letter>
Found<Letter> FindAmong(const HcrWordTables<Letter>& words, uint32_t length, const uint16_t* word, int32_t n) {
  // Rows of longer words leave out the first letter, which the group stands for: of a query of 5
  // letters, 4 are compared with the row. Words of one letter are compared whole.
  const int32_t inGroup = length > 1 ? 1 : 0;  // letters that the group tells
  const int64_t group = inGroup ? FindGroup(words, length, word[0]) : OnlyGroup(words, length);
  Found<Letter> found;
  if (group < 0 || words.rowCounts[group] == 0) return found;
  const uint64_t width = RowWidth<Letter>(length);
  const int64_t row = FindRow(words, group, width, word + inGroup, n - inGroup, &found.letters);
  found.letters += inGroup;
  if (row >= 0) {
    found.rowEnd = words.rows + words.rowStarts[group] + static_cast<uint64_t>(row + 1) * width;
    // Counts from 1 over the rows of all groups: with 3 and 5 rows in groups 0 and 1, row 2 of
    // group 2 has the index 8 + 2 + 1 = 11.
    found.index = RowsBefore(words, static_cast<uint32_t>(group)) + static_cast<uint32_t>(row) + 1;
  }
  return found;
}

template <typename Letter>
Found<Letter> Find(const HcrWordTables<Letter>& words, const uint16_t* word, int32_t n, int32_t mode) {
  Found<Letter> best;
  if (n < 1 || n > kMaxQuery) return best;
  // Mode 1 takes words of the query's own length only. Other modes go on to longer ones, so the
  // query may be just a beginning, and the shortest length with a match wins.
  const uint32_t longest = mode == 1 ? std::min<uint32_t>(n, words.maxLength) : words.maxLength;
  if (static_cast<uint32_t>(n) < words.minLength) return best;
  for (uint64_t length = static_cast<uint32_t>(n); length <= longest; ++length) {
    const Found<Letter> found = FindAmong(words, static_cast<uint32_t>(length), word, n);
    if (found.rowEnd) return found;
    best.letters = std::max(best.letters, found.letters);
  }
  return best;
}

}  // namespace

int32_t DictLookupEx2(const HcrDictStruct& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* index,
                      int32_t* value) {
  if (length > 0 && word[0] == kNoLetterCode) return 0;
  const Found<uint8_t> found = Find(dict, word, length, mode);
  // For a query of at least one letter this is less than `length`, which is how callers tell a
  // miss from a hit. `index` and `value` stay untouched.
  if (!found.rowEnd) return found.letters;
  *index = static_cast<int32_t>(found.index);
  *value = found.rowEnd[-1];
  return length;
}

int32_t DictLookupWEx2(const HcrDictStructW& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* index,
                       int32_t* value) {
  const Found<Le16> found = Find(dict, word, length, mode);
  if (!found.rowEnd) return found.letters;
  *index = static_cast<int32_t>(found.index);
  *value = DictCostW(dict, found.index);
  return length;
}

int32_t DictLookupEx(const HcrDictStruct& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* value) {
  int32_t index;
  return DictLookupEx2(dict, word, length, mode, &index, value);
}

int32_t DictLookupWEx(const HcrDictStructW& dict, const uint16_t* word, int32_t length, int32_t mode, int32_t* value) {
  int32_t index;
  return DictLookupWEx2(dict, word, length, mode, &index, value);
}

int32_t DictGetWordIndexW(const HcrDictStructW& dict, const uint16_t* word, int32_t length) {
  int32_t index = -1, value;
  DictLookupWEx2(dict, word, length, 1, &index, &value);
  return index;
}

uint32_t DictGetUnigramIndexW(const HcrDictStructW& dict, const uint16_t* word, int32_t length) {
  const auto index = static_cast<uint32_t>(DictGetWordIndexW(dict, word, length));
  // Words whose cost and back-off are both 0xFFFF share one index. The -1 of a word not found goes
  // through the same test as 0xFFFFFFFF.
  return DictCostW(dict, index) == 0xFFFF && DictBackOffW(dict, index) == 0xFFFF ? dict.absentIndex : index;
}

int32_t LookUpBiGramModelByIndexEx(const HcrBiGramDict& pairs, uint32_t first, uint32_t second, uint16_t* score) {
  if (!pairs.scores || first > pairs.maxIndex || second > pairs.maxIndex) return -1;
  uint64_t bucket = 0;
  if (pairs.bucketCount > 1) {
    // The upper bits of both indexes choose a bucket, the lower ones the place in it. With a shift
    // of 4 and 8 buckets in a row, 35 and 50 go to bucket 2 * 8 + 3 = 19 and are looked for there
    // as 3 and 2.
    bucket = uint64_t{first >> pairs.shift} * pairs.rowBuckets + (second >> pairs.shift);
    if (bucket >= pairs.bucketCount) return -1;
    const uint32_t mask = (uint32_t{1} << pairs.shift) - 1;
    first &= mask;
    second &= mask;
  }
  const auto b = static_cast<uint32_t>(bucket);
  const uint32_t start = pairs.historyStarts[b];
  const HcrPairHistory* histories = pairs.histories + start;
  const int64_t h = FindByHalving(HistoryEnd(pairs, b) - start,
                                  [&](int64_t place) { return int64_t{first} - histories[place].first; });
  if (h < 0) return -1;
  // `scoreStart` counts from the first score of the bucket, not of the table.
  const HcrPairScore* scores = pairs.scores + pairs.scoreStarts[b] + histories[h].scoreStart;
  const int64_t s =
      FindByHalving(histories[h].scoreCount, [&](int64_t place) { return int64_t{second} - scores[place].second; });
  if (s < 0) return -1;
  *score = scores[s].score;
  return 0;
}

int32_t LookUpBiGramModelByIndexW(const HcrDictStructW& dict, uint32_t first, uint32_t second, uint16_t* score) {
  return LookUpBiGramModelByIndexEx(dict.pairs, first, second, score);
}

uint16_t GetMaxBiGramFreqW(const HcrDictStructW& dict) { return static_cast<uint16_t>(dict.pairs.maxScore); }
