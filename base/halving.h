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

// The place in [first, end) of the first element that isn't before `wanted`, where that belongs. `read(i)` gives the
// list's i-th element.
template <typename Value, typename Read>
uint32_t SortedPlace(uint32_t first, uint32_t end, Value wanted, const Read& read) {
  while (first < end) {
    const uint32_t middle = first + (end - first) / 2;
    if (read(middle) < wanted) {
      first = middle + 1;
    } else {
      end = middle;
    }
  }
  return first;
}
// The same, but `end` when there is no such element.
template <typename Value, typename Read>
uint32_t FindSorted(uint32_t first, uint32_t end, Value wanted, const Read& read) {
  const uint32_t place = SortedPlace(first, end, wanted, read);
  return place < end && read(place) == wanted ? place : end;
}
