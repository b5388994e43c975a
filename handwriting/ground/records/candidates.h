// Every run of neighbouring groups that may be a character, what the recogniser reads in it, and its score as a whole
// character.
//
// Runs are listed by their first group, then by their last one. A run has a slot in the table of readings: its first
// group times the longest run, plus the further groups. The scores of a line stand without gaps, closed by kScoresEnd.
#pragma once

#include <cstdint>

constexpr int kMaxGroups = 191;
constexpr int kRunGroups = 8;         // the longest run
constexpr int kOnLineRunGroups = 16;  // and where characters are written over one another
constexpr int32_t kScoresEnd = 10000;
constexpr int32_t kTooWide = -20000;  // the score of a run that is no character for its width
constexpr int kReadingCands = 10;

struct HcrSegCandRecog {
  uint16_t codes[kReadingCands];  // best first, closed by 0xFFFF when fewer
  uint16_t dists[kReadingCands];
};
static_assert(sizeof(HcrSegCandRecog) == 40);

// Of a list as above.
inline int CountCandidates(const uint16_t* codes) {
  int count = 0;
  while (count < kReadingCands && codes[count] != 0xFFFF) ++count;
  return count;
}
inline void ClearReading(HcrSegCandRecog* reading) {
  for (int i = 0; i < kReadingCands; ++i) reading->codes[i] = reading->dists[i] = 0xFFFF;
}
