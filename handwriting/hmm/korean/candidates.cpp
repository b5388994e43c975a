/*
 * Turns recognised rows of letters into syllable codes and works such codes into an existing list
 * of candidates. `KhwHmmPostproc` looks the rows up; `KhwHmmUpdateCandidates` ranks syllables with
 * the close candidates through `KhwHmmMergeCand` and then fills up from the old list.
 */
#include "handwriting/hmm/korean/candidates.h"

#include <algorithm>

#include "handwriting/hmm/dictionary/word_rows.h"

namespace {

constexpr int32_t kManyClose = 9;  // then the recognised ones rank first

// Appends those that the list doesn't have yet, as long as there is room.
int32_t AppendNew(const uint16_t* codes, int32_t count, uint16_t* list, int32_t length, int32_t capacity) {
  for (int32_t i = 0; i < count && length < capacity; ++i) {
    if (std::find(list, list + length, codes[i]) == list + length) list[length++] = codes[i];
  }
  return length;
}

}  // namespace

int32_t KhwHmmPostproc(const KhwHmmDictStruct& syllables, const KhwHmmNBestEntry* entries, int32_t count,
                       uint16_t* codes) {
  int32_t found = 0;
  for (const KhwHmmNBestEntry* entry = entries; entry != entries + count; ++entry) {
    const auto n = static_cast<uint32_t>(entry->count);
    if (n < 1 || n < syllables.minLength || n > syllables.maxLength) continue;
    const int64_t group = FindGroup(syllables, n, entry->units[0]);
    if (group < 0) continue;
    int32_t matched;
    const int64_t row = FindRow(syllables, group, n, entry->units + 1, entry->count - 1, &matched);
    // Behind the n - 1 letters of a row stands its syllable, so a row is n wide. With n = 3, row 2
    // takes the places 6 to 8, and the code is at (2 + 1) * 3 - 1 = 8.
    if (row >= 0) codes[found++] = syllables.rows[syllables.rowStarts[group] + static_cast<uint64_t>(row + 1) * n - 1];
  }
  return found;
}

int32_t KhwHmmMergeCand(const uint16_t* first, int32_t firstCount, const uint16_t* second, int32_t secondCount,
                        uint16_t* merged) {
  constexpr int32_t kTaken = INT32_MAX;
  int32_t ranks[2 * kKhwMaxCandidates];
  uint16_t codes[2 * kKhwMaxCandidates];
  std::copy_n(first, firstCount, codes);
  std::copy_n(second, secondCount, codes + firstCount);
  int32_t* secondRanks = ranks + firstCount;
  for (int32_t j = 0; j < secondCount; ++j) secondRanks[j] = 2 * j + 20;
  for (int32_t i = 0; i < firstCount; ++i) {
    int32_t j = 0;
    while (j < secondCount && (second[j] != first[i] || secondRanks[j] == kTaken)) ++j;
    // The lowest rank comes first. A code at place 0 of the first list and 1 of the second gets 0
    // + 2 + 5 = 7; without a partner it would get 15, and one that only the second list has gets
    // 20 or more.
    ranks[i] = 3 * i + (j < secondCount ? 2 * j + 5 : 15);
    if (j < secondCount) secondRanks[j] = kTaken;
  }

  int32_t written = 0;
  while (written < secondCount) {
    // Of equal ranks the first list's wins, as it lies in front.
    int32_t* best = std::min_element(ranks, secondRanks + secondCount);
    if (*best == kTaken) break;
    written = AppendNew(&codes[best - ranks], 1, merged, written, secondCount);
    *best = kTaken;
  }
  return written;
}

int32_t KhwHmmUpdateCandidates(const uint16_t* syllables, int32_t count, int32_t close, uint16_t* codes) {
  const auto all = static_cast<int32_t>(std::find(codes, codes + kKhwMaxCandidates, 0xFFFF) - codes);
  uint16_t old[kKhwMaxCandidates], merged[2 * kKhwMaxCandidates];
  std::copy_n(codes, all, old);
  int32_t length = 0;
  if (close == 0) {
    length = AppendNew(syllables, count, merged, 0, kKhwMaxCandidates);
  } else if (close < kManyClose) {
    length = KhwHmmMergeCand(old, close, syllables, count, merged);
  } else {
    // The second list sets the length, so at most `close` codes come out here. Syllables that
    // don't get in are left out, unless the old list has them, too.
    length = KhwHmmMergeCand(syllables, count, old, close, merged);
  }
  length = AppendNew(old, all, merged, length, kKhwMaxCandidates);
  std::copy_n(merged, length, codes);
  codes[length] = 0xFFFF;
  return length;
}
