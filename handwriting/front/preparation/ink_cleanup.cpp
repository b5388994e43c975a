// The body is what lies between the first and the last stroke of some size. Small strokes before and behind it stay
// when they are near enough to belong to it, and so do specks inside; near is measured by the height of the writing.
// The body grows as strokes join it, and each stage measures anew.
#include "handwriting/front/preparation/ink_cleanup.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/front/memory/engine_state.h"
#include "handwriting/front/preparation/ink_strokes.h"

namespace {

constexpr int kMaxStrokes = kMaxInkPairs / 2;

int Height(const InkStroke& stroke) { return stroke.bottom + 1 - stroke.top; }
int Width(const InkStroke& stroke) { return stroke.right + 1 - stroke.left; }

enum class Side { kBefore, kBehind };

// How far a stroke on one side of the body may stand off and still belong to it.
struct Nearness {
  Side side;
  double high;   // beyond it, only a stroke that starts lower than the body, or far from its foot
  double level;  // beyond it, only a stroke beside the body
};

class Page {
 public:
  Page(const InkStroke* strokes, int count, int refSize) : strokes_(strokes), count_(count), refSize_(refSize) {
    for (int i = 0; i < count; ++i) tallest_ = std::max(tallest_, Height(strokes[i]));
  }

  // Strokes `first` to `last` are the body, except the specks among them.
  void setBody(int first, int last, int smallSize) {
    for (int i = first; i <= last; ++i) {
      const InkStroke& stroke = strokes_[i];
      const bool speck = stroke.pointCount <= 1 && Height(stroke) < smallSize && Width(stroke) < smallSize;
      isSpeck_[i] = speck;
      if (!speck) body_.extend(stroke);
    }
  }
  void extend(int first, int last) {
    for (int i = first; i <= last; ++i) body_.extend(strokes_[i]);
  }

  int reach() const {
    const int height = std::max(tallest_, 2 * refSize_ / 3);
    return std::min({11 * std::max(tallest_, refSize_) / 20, 3 * (body_.bottom - body_.top) / 4, 9 * height / 10});
  }

  void joinSpecks(int reach) {
    for (int i = 0; i < count_; ++i) {
      if (!isSpeck_[i] || below(i) > reach || above(i) > reach) continue;
      isSpeck_[i] = false;
      body_.extend(strokes_[i]);
    }
  }

  bool isNear(int i, int reach, const Nearness& nearness) const {
    const InkStroke& stroke = strokes_[i];
    const int leftGap = body_.left - stroke.left, rightGap = stroke.right - body_.right;
    const bool before = nearness.side == Side::kBefore;
    const int outer = before ? leftGap : rightGap, inner = before ? rightGap : leftGap;
    if (below(i) > reach || above(i) > reach || inner > reach) return false;
    if (!before && outer > 4 * reach) return false;
    const int foot = std::abs(below(i));
    return (outer <= nearness.high * reach || above(i) >= 0 || foot >= tallest_ / (before ? 3 : 4)) &&
           (outer <= nearness.level * reach || (above(i) <= 0 && foot <= tallest_));
  }

  // A dot under a tall thin stroke: an exclamation mark at the end of the text.
  bool endsWithExclamation(int reach) const {
    const InkStroke &bar = strokes_[count_ - 2], &dot = strokes_[count_ - 1];
    const int leftGap = std::abs(body_.left - dot.left), rightGap = std::abs(dot.right - body_.right);
    return Height(bar) > 4 * Width(bar) && below(count_ - 1) < 2 * reach && std::min(leftGap, rightGap) < reach;
  }

  bool isSpeck(int i) const { return isSpeck_[i]; }
  int speckCount() const { return static_cast<int>(std::count(isSpeck_, isSpeck_ + count_, true)); }

 private:
  int above(int i) const { return body_.top - strokes_[i].top; }
  int below(int i) const { return strokes_[i].bottom - body_.bottom; }

  const InkStroke* strokes_;
  int count_;
  int refSize_;
  int tallest_ = 0;
  InkStroke body_;
  bool isSpeck_[kMaxStrokes] = {};
};

}  // namespace

int RemoveNPoint(uint16_t* ink, uint16_t* pairCount, uint16_t* skippedUnits, uint16_t refSize, uint16_t language) {
  // The end mark of the last stroke is needed to cut behind it.
  if (*pairCount < 2 || *pairCount > kMaxInkPairs || ink[2 * (*pairCount - 2)] != 0xFFFF) return 0;
  InkStroke strokes[kMaxStrokes];
  const int count = FindInkStrokes(ink, *pairCount, strokes, kMaxStrokes);
  if (count <= 2) return 0;

  const int smallSize = IsCjkLanguage(language) ? 12 : 3;
  auto isSmall = [&](int i) { return Height(strokes[i]) <= smallSize && Width(strokes[i]) <= smallSize; };
  int first = 0;
  while (first < count - 1 && isSmall(first)) ++first;
  int last = count - 1;
  while (last > 0 && isSmall(last)) --last;
  if (first >= last || (first == 0 && last == count - 1)) return 0;

  Page page(strokes, count, refSize);
  page.setBody(first, last, smallSize);
  int reach = page.reach();
  page.joinSpecks(reach);

  // The first stroke from the outside that is near keeps all strokes between it and the body.
  auto nearBefore = [&](int body, double high, double level) {
    for (int i = 0; i < body; ++i) {
      if (page.isNear(i, reach, {Side::kBefore, high, level})) return i;
    }
    return body;
  };
  auto nearBehind = [&](int body, double high, double level) {
    for (int i = count - 1; i > body; --i) {
      if (page.isNear(i, reach, {Side::kBehind, high, level})) return i;
    }
    return body;
  };
  reach = page.reach();
  int start = nearBefore(first, 1.6, 1.0);
  page.extend(start, first - 1);
  reach = page.reach();
  page.joinSpecks(reach);
  start = nearBefore(start, 1.65, 1.2);

  int end = nearBehind(last, 1.7, 1.0);
  page.extend(last + 1, end);
  reach = page.reach();
  page.joinSpecks(reach);
  end = nearBehind(end, 1.6, 1.2);
  if (end == count - 2 && page.endsWithExclamation(reach)) end = count - 1;

  const int dropped = page.speckCount() + start + (count - 1 - end);
  if (dropped == 0) return 0;

  const int begin = strokes[start].firstPoint;
  uint16_t* to = ink + 2 * begin;
  for (int i = start; i <= end; ++i) {
    if (page.isSpeck(i)) continue;
    to = std::copy_n(ink + 2 * strokes[i].firstPoint, 2 * (strokes[i].pointCount + 1), to);
  }
  to[0] = to[1] = 0xFFFF;
  *skippedUnits = static_cast<uint16_t>(2 * begin);
  *pairCount = static_cast<uint16_t>((to - ink) / 2 + 1 - begin);
  return dropped;
}
