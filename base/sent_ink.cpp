#include "base/sent_ink.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr uint16_t kMark = 0xFFFF;

class SentInk {
 public:
  SentInk(const int32_t* pairs, size_t count)
      : pairs_(pairs),
        count_(count),
        marksAreKnown_(count >= 2 && pairs[2 * count - 2] == kMark && pairs[2 * count - 4] == kMark),
        markY_(count >= 2 && looksLikeMark(count - 2) ? y(count - 2) : 0) {}

  int x(size_t i) const { return static_cast<int16_t>(pairs_[2 * i]); }
  int y(size_t i) const { return static_cast<int16_t>(pairs_[2 * i + 1]); }

  // Where Java writes its marks as -1, a point there is one that the pen comes to from beside it or leaves so.
  bool isMark(size_t i) const {
    if (marksAreKnown_) return pairs_[2 * i] == kMark;
    if (!looksLikeMark(i)) return false;
    if (endsStroke(i) || i + 1 == count_) return true;
    const bool comes = i > 0 && isNear(i, i - 1), goesOn = isNear(i, i + 1);
    const bool isOfStroke = (comes && (goesOn || looksLikeMark(i + 1))) || (goesOn && (i == 0 || looksLikeMark(i - 1)));
    return !isOfStroke;
  }

 private:
  bool looksLikeMark(size_t i) const { return x(i) == -1; }
  // The last of them shows the y that Java ends its strokes with, mostly 0.
  bool endsStroke(size_t i) const { return looksLikeMark(i) && (y(i) == 0 || y(i) == markY_); }
  bool isNear(size_t i, size_t k) const {
    constexpr int kReach = 40;  // a quick finger between two points
    return k + 1 < count_ && !endsStroke(k) && std::abs(x(i) - x(k)) <= kReach && std::abs(y(i) - y(k)) <= kReach;
  }

  const int32_t* pairs_;
  size_t count_;
  bool marksAreKnown_;
  int markY_;
};

}  // namespace

InkShift TakeInk(const int32_t* sent, size_t pairCount, int margin, uint16_t* ink) {
  const SentInk from(sent, pairCount);
  int left = 0, top = 0;
  for (size_t i = 0; i < pairCount; ++i) {
    if (from.isMark(i)) continue;
    left = std::min(left, from.x(i));
    top = std::min(top, from.y(i));
  }
  const InkShift shift = left < 0 || top < 0 ? InkShift{margin - left, margin - top} : InkShift{};
  for (size_t i = 0; i < pairCount; ++i) {
    const bool isMark = from.isMark(i);
    const auto moved = [](int coordinate, int by) {
      return static_cast<uint16_t>(std::min(coordinate + by, INT16_MAX));
    };
    ink[2 * i] = isMark ? kMark : moved(from.x(i), shift.x);
    ink[2 * i + 1] = moved(from.y(i), isMark ? 0 : shift.y);
  }
  return shift;
}
