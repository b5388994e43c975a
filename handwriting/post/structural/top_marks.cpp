// Accents and dots above a letter. Every pair of strokes is asked whether one of them is such a mark above the other;
// then the rest of the character may still object.
#include <algorithm>

#include "handwriting/post/structural/stroke_shapes.h"

namespace {

class TopMarks {
 public:
  TopMarks(HcrStrokeBox* boxes, const HcrPathSeg& seg)
      : boxes_(boxes),
        seg_(seg),
        left_(seg.left),
        top_(seg.top),
        bottom_(seg.bottom),
        width_(SegWidth(seg)),
        height_(SegHeight(seg)),
        touch_(std::min(0.15 * height_, 8.0)) {}

  void markAll() {
    for (int i = 0; i < seg_.primCount; ++i) stroke(i).mark = 0;
    for (int i = 0; i < seg_.primCount; ++i) {
      for (int j = i + 1; j < seg_.primCount; ++j) markPair(i, j);
    }
  }

  HcrStrokeBox& stroke(int i) const { return boxes_[seg_.prims[i]]; }

 private:
  // The tests of a pair, in the order they are met. A test names the one that goes on.
  enum class Step { kFirstAbove, kFirstSmall, kSecondAbove, kSecondSmall, kMarkFirst, kMarkSecond, kDone };

  void markPair(int i, int j) {
    const HcrStrokeBox &first = stroke(i), &second = stroke(j);
    Step step = Step::kFirstAbove;
    while (step != Step::kDone) {
      switch (step) {
        case Step::kFirstAbove:
          step = testFirstAbove(first, second);
          break;
        case Step::kFirstSmall:
          step = testFirstSmall(first, second);
          break;
        case Step::kSecondAbove:
          step = testSecondAbove(first, second);
          break;
        case Step::kSecondSmall:
          step = testSecondSmall(first, second);
          break;
        case Step::kMarkFirst:
          step = markIfFree(i, j, 5 * second.height() < 2 * height_);
          break;
        case Step::kMarkSecond:
          step = markIfFree(j, i, first.height() < 0.4 * height_);
          break;
        case Step::kDone:
          break;
      }
    }
  }

  static bool clearlyLower(const HcrStrokeBox& a, const HcrStrokeBox& b) {
    return a.bottom > b.bottom && a.top > b.top && a.top + a.bottom > b.top + b.bottom && a.lastY > b.lastY &&
           2 * a.height() > b.height();
  }
  bool isFlat(const HcrStrokeBox& a) const { return 2 * a.height() < a.width(); }
  bool spansAll(const HcrStrokeBox& a) const { return a.width() == width_; }

  bool isAbove(const HcrStrokeBox& p, const HcrStrokeBox& q) const {
    return 20 * p.bottom < 20 * q.top + std::min(3 * height_, 160);
  }

  Step testFirstAbove(const HcrStrokeBox& p, const HcrStrokeBox& q) const {
    if (!isAbove(p, q)) return Step::kFirstSmall;
    const bool bar = (isFlat(p) || spansAll(p)) && q.top - p.bottom <= std::max(p.height(), 5) &&
                     (2 * (p.left - left_) <= width_ || width_ <= 4 * p.width()) && (isFlat(p) || width_ <= p.width());
    const bool wide = !isFlat(p) && !spansAll(p) && width_ <= p.width();
    if (bar || wide || !clearlyLower(q, p)) return Step::kFirstSmall;
    return 4 * (p.top - top_) < height_ ? Step::kMarkFirst : Step::kSecondAbove;
  }

  Step testFirstSmall(const HcrStrokeBox& p, const HcrStrokeBox& q) const {
    const bool upright =
        p.width() < p.height() && 10 * (p.top - top_) < height_ && 5 * (p.bottom - top_) < 2 * height_ && isAbove(p, q);
    const bool tiny = 10 * std::max(p.width(), p.height()) < std::max(width_, height_) && 5 * (p.top - top_) < height_;
    return upright || tiny ? Step::kMarkFirst : Step::kSecondAbove;
  }

  Step testSecondAbove(const HcrStrokeBox& p, const HcrStrokeBox& q) const {
    if (q.bottom >= p.top + touch_) return Step::kSecondSmall;
    const bool level = isFlat(q) || spansAll(q);
    bool skip = width_ <= q.width();
    if (level) {
      const bool near = p.top - q.bottom <= std::max(q.height(), 5);
      const bool hooked = q.left - left_ > 0.5 * width_ && q.width() < 0.25 * width_;
      skip = near && !hooked && (isFlat(q) || width_ <= q.width());
    }
    if (skip || !clearlyLower(p, q)) return Step::kSecondSmall;
    return q.top - top_ < 0.25 * height_ ? Step::kMarkSecond : Step::kDone;
  }

  Step testSecondSmall(const HcrStrokeBox& p, const HcrStrokeBox& q) const {
    const bool upright = q.width() < q.height() && q.top - top_ < 0.1 * height_ && q.bottom - top_ < 0.4 * height_ &&
                         q.bottom < p.top + touch_;
    const bool tiny = 10 * std::max(q.width(), q.height()) < std::max(width_, height_) && q.top - top_ < 0.2 * height_;
    return upright || tiny ? Step::kMarkSecond : Step::kDone;
  }

  // Marks stroke `i`, unless a third stroke shows that it belongs to the letter. `other` is the other of the pair.
  Step markIfFree(int i, int other, bool otherIsShort) {
    for (int k = 0; k < seg_.primCount; ++k) {
      if (k == i || k == other || stroke(k).mark == kTopMark) continue;
      if (blocks(stroke(k), stroke(i), stroke(other), otherIsShort)) return Step::kDone;
    }
    stroke(i).mark = kTopMark;
    return Step::kDone;
  }

  bool blocks(const HcrStrokeBox& k, const HcrStrokeBox& x, const HcrStrokeBox& other, bool otherIsShort) const {
    const bool stem = 4 * (k.top - top_) < height_ && 4 * k.height() > 3 * height_ && k.top <= x.top;
    if (width_ > 4 * x.width() || !(otherIsShort || stem) || 2 * (bottom_ - k.bottom) >= height_) return false;

    const int low = std::min(x.bottom, other.bottom), high = std::max(x.bottom, other.bottom);
    const bool longBar = (width_ < 2 * x.width() || (width_ < 5 * x.width() && isFlat(x))) && 4 * x.height() < height_;
    const bool between = k.top > low && k.bottom < high && k.width() < k.height();
    if (longBar && (k.top <= low + 2 || between)) return true;

    const int depth = x.bottom - top_;
    return 2 * height_ < 5 * depth ||
           (height_ < 4 * depth && 5 * x.height() < 2 * x.width() && 2 * width_ < 5 * x.width()) ||
           (4 * depth < height_ && 3 * x.height() < x.width() && width_ < 2 * x.width());
  }

  HcrStrokeBox* boxes_;
  const HcrPathSeg& seg_;
  int left_, top_, bottom_, width_, height_;
  double touch_;
};

// Two strokes that make one mark: the lower a bar under the upper.
bool IsOneMark(const HcrStrokeBox& a, const HcrStrokeBox& b) {
  const HcrStrokeBox &upper = a.bottom < b.top ? a : b, &lower = a.bottom < b.top ? b : a;
  return upper.bottom < lower.top && lower.width() > 2 * lower.height() && upper.right > lower.left &&
         lower.right > upper.left;
}

}  // namespace

int hcrTopMarkStrokes(HcrStrokeBox* boxes, const HcrPathSeg& seg, int16_t* positions) {
  if (seg.primCount < 2) return 0;
  TopMarks marks(boxes, seg);
  if (seg.primCount == 2) {
    const HcrStrokeBox &a = marks.stroke(0), &b = marks.stroke(1);
    if (a.bottom < b.top && a.height() < 2 * b.height()) return 1;
    if (b.bottom < a.top && b.height() < 2 * a.height()) return 1;
  }
  marks.markAll();
  int count = 0;
  for (int i = 0; i < seg.primCount; ++i) {
    if (marks.stroke(i).mark == kTopMark) positions[count++] = static_cast<int16_t>(i);
  }
  if (count == 2 && IsOneMark(marks.stroke(positions[0]), marks.stroke(positions[1]))) return 1;
  return count;
}
