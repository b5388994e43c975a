// How sure the recogniser is of a character: 100 to 150, or -100 when it read nothing.
#pragma once

#include <algorithm>

#include "handwriting/ground/records/candidates.h"

constexpr int kUnread = -100;
constexpr int kSurest = 150;

// The distance of the sixth candidate in percent of the best one's.
inline int SpreadOf(const HcrSegCandRecog& reading) {
  const int count = CountCandidates(reading.codes);
  if (count == 0) return kUnread;
  if (count == 1) return kSurest;
  return std::min(100 * reading.dists[std::min(count - 1, 5)] / std::max<int>(reading.dists[0], 1), kSurest);
}
