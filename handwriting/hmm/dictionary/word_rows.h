// How rows of letters lie in the tables of a dictionary: by length, then by first letter, in ascending order.
#pragma once

#include <algorithm>

#include "base/halving.h"
#include "handwriting/hmm/dictionary/dictionary.h"

// Letters of a dictionary's row. Words of one letter share one group, and their rows hold the letter itself. An 8-bit
// row ends with the word's value.
template <typename Letter>
constexpr uint64_t RowWidth(uint64_t wordLength) {
  return (wordLength > 1 ? wordLength - 1 : 1) + (sizeof(Letter) == 1);
}

// True when each group's rows, `width(length)` letters wide, lie among `letterCount` letters, and no group belongs to
// two lengths. Look-ups rely on it.
template <typename Letter, typename Width>
bool RowsFit(const HcrWordTables<Letter>& words, uint64_t letterCount, Width width) {
  uint32_t groups = 0;
  for (uint64_t length = words.minLength; length <= words.maxLength; ++length) {
    const HcrWordLength& own = words.lengths[length - words.minLength];
    const uint32_t end = uint32_t{own.firstGroup} + own.groupCount;
    groups += own.groupCount;
    if (end > words.groupCount || groups > words.groupCount) return false;
    for (uint32_t g = own.firstGroup; g < end; ++g) {
      if (words.rowStarts[g] + words.rowCounts[g] * width(length) > letterCount) return false;
    }
  }
  return true;
}

template <typename Letter>
uint32_t RowsBefore(const HcrWordTables<Letter>& words, uint32_t group) {
  uint32_t rows = 0;
  for (uint32_t g = 0; g < group; ++g) rows += words.rowCounts[g];
  return rows;
}

// The group of a length's words that begin with `letter`, or -1.
template <typename Letter>
int64_t FindGroup(const HcrWordTables<Letter>& words, uint32_t length, uint16_t letter) {
  const HcrWordLength& own = words.lengths[length - words.minLength];
  const Letter* first = words.firstLetters + own.firstGroup;
  const int64_t group = FindByHalving(own.groupCount, [&](int64_t g) { return letter - int32_t{first[g]}; });
  return group < 0 ? -1 : own.firstGroup + group;
}

// The row of a group that begins with the n letters, or -1. `matched` becomes the most letters that a row which was
// looked at has in common with them.
template <typename Letter>
int64_t FindRow(const HcrWordTables<Letter>& words, int64_t group, uint64_t width, const uint16_t* letters, int32_t n,
                int32_t* matched) {
  const Letter* rows = words.rows + words.rowStarts[group];
  *matched = 0;
  return FindByHalving(words.rowCounts[group], [&](int64_t r) {
    const Letter* row = rows + static_cast<uint64_t>(r) * width;
    int32_t same = 0;
    while (same < n && letters[same] == row[same]) ++same;
    *matched = std::max(*matched, same);
    return same == n ? 0 : letters[same] - int32_t{row[same]};
  });
}

// Undivided tables of pairs may lack the start of a second bucket.
inline uint32_t HistoryEnd(const HcrBiGramDict& pairs, uint32_t bucket) {
  return pairs.bucketCount == 0 ? pairs.historyCount : uint32_t{pairs.historyStarts[bucket + 1]};
}
