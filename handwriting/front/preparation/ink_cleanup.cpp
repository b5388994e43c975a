// The body is what lies between the first and the last stroke of some size. Small strokes before and behind it stay
// when they are near enough to belong to it, and so do specks inside; near is measured by the height of the writing.
// The body grows as strokes join it, and each stage measures anew.
#include "handwriting/front/preparation/ink_cleanup.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/front/preparation/dots.h"
#include "handwriting/front/preparation/ink_strokes.h"
#include "handwriting/ground/engine_state.h"

namespace {

constexpr int kMaxStrokes = kMaxInkPairs / 2;

// From the first stroke to the last one.
struct Span {
  int first, last;
};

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
    for (int i = 0; i < count; ++i) tallest_ = std::max(tallest_, strokes[i].height());
  }

  // The specks among these strokes are no part of the body.
  void setBody(Span span, int smallSize) {
    for (int i = span.first; i <= span.last; ++i) {
      const InkStroke& stroke = strokes_[i];
      const bool speck = stroke.pointCount <= 1 && stroke.height() < smallSize && stroke.width() < smallSize;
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
    return bar.height() > 4 * bar.width() && below(count_ - 1) < 2 * reach && std::min(leftGap, rightGap) < reach;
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

Span FindBody(const InkStroke* strokes, int count, int smallSize) {
  const auto isSmall = [&](int i) { return strokes[i].height() <= smallSize && strokes[i].width() <= smallSize; };
  Span body{0, count - 1};
  while (body.first < count - 1 && isSmall(body.first)) ++body.first;
  while (body.last > 0 && isSmall(body.last)) --body.last;
  return body;
}

// The first stroke from the outside that is near keeps all strokes between it and the body.
int NearBefore(const Page& page, int body, int reach, double high, double level) {
  int i = 0;
  while (i < body && !page.isNear(i, reach, {Side::kBefore, high, level})) ++i;
  return i;
}
int NearBehind(const Page& page, int body, int count, int reach, double high, double level) {
  int i = count - 1;
  while (i > body && !page.isNear(i, reach, {Side::kBehind, high, level})) --i;
  return i;
}

// Joins what belongs to the body. Returns the strokes that stay; there may be specks among them.
Span GrowBody(Page* page, Span body, int count) {
  page->joinSpecks(page->reach());
  int first = NearBefore(*page, body.first, page->reach(), 1.6, 1.0);
  page->extend(first, body.first - 1);
  int reach = page->reach();
  page->joinSpecks(reach);
  first = NearBefore(*page, first, reach, 1.65, 1.2);

  int last = NearBehind(*page, body.last, count, reach, 1.7, 1.0);
  page->extend(body.last + 1, last);
  reach = page->reach();
  page->joinSpecks(reach);
  last = NearBehind(*page, last, count, reach, 1.6, 1.2);
  if (last == count - 2 && page->endsWithExclamation(reach)) last = count - 1;
  return {first, last};
}

// Moves what stays to where the first stroke of it begins, and ends it. Returns the number of pairs.
int CloseGaps(const Page& page, const InkStroke* strokes, Span kept, uint16_t* ink) {
  uint16_t* const begin = ink + 2 * strokes[kept.first].firstPoint;
  uint16_t* to = begin;
  for (int i = kept.first; i <= kept.last; ++i) {
    if (page.isSpeck(i)) continue;
    to = std::copy_n(ink + 2 * strokes[i].firstPoint, 2 * (strokes[i].pointCount + 1), to);
  }
  to[0] = to[1] = 0xFFFF;
  return static_cast<int>(to - begin) / 2 + 1;
}

}  // namespace

int RemoveNPoint(uint16_t* ink, uint16_t* pairCount, uint16_t* skippedUnits, uint16_t refSize, uint16_t language) {
  // The end mark of the last stroke is needed to cut behind it.
  if (*pairCount < 2 || *pairCount > kMaxInkPairs || ink[2 * (*pairCount - 2)] != 0xFFFF) return 0;
  if (CountTaps(ink, *pairCount, refSize)) return 0;  // three dots are no stroke with two strays
  InkStroke strokes[kMaxStrokes];
  const int count = FindInkStrokes(ink, *pairCount, strokes, kMaxStrokes);
  if (count <= 2) return 0;
  const int smallSize = IsCjkLanguage(language) ? 12 : 3;
  const Span body = FindBody(strokes, count, smallSize);
  if (body.first >= body.last || (body.first == 0 && body.last == count - 1)) return 0;

  Page page(strokes, count, refSize);
  page.setBody(body, smallSize);
  const Span kept = GrowBody(&page, body, count);
  const int dropped = page.speckCount() + kept.first + (count - 1 - kept.last);
  if (dropped == 0) return 0;
  *pairCount = static_cast<uint16_t>(CloseGaps(page, strokes, kept, ink));
  *skippedUnits = static_cast<uint16_t>(2 * strokes[kept.first].firstPoint);
  return dropped;
}
