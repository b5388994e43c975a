// Search by halving, defined for lists that hold an element more than once and for damaged ones that aren't sorted.
#pragma once

#include <cstdint>

// `compare(place)` tells how what is looked for stands to the element there: below 0 before it, 0 equal, above 0
// behind. Returns the place of the first equal element that the halving meets, else -1 - the place where it would
// belong.
template <typename Compare>
constexpr int64_t FindByHalving(int64_t count, Compare compare) {
  int64_t low = 0;
  for (int64_t high = count - 1; low <= high;) {
    const int64_t middle = (low + high) / 2;
    const auto order = compare(middle);
    if (order == 0) return middle;
    if (order < 0) {
      high = middle - 1;
    } else {
      low = middle + 1;
    }
  }
  return -1 - low;
}
