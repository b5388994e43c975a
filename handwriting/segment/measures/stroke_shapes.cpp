/*
 * Compares a stroke's size with the averages in the line's params, which must be filled
 * beforehand.
 */
#include "handwriting/segment/measures/stroke_shapes.h"

#include "handwriting/ground/records/seg_line.h"

namespace {

struct Size {
  int height, width;
};

Size SizeOf(const HcrSegLineInfo& line, int index, SegStrokes of) {
  const HcrStrokeInfo& stroke = (of == kWrittenStrokesOfLine ? line.strokes : line.prims)[index];
  return {static_cast<int16_t>(stroke.h), static_cast<int16_t>(stroke.w)};
}

// A stroke without width is infinitely upright; one that has no size at all is neither upright nor flat.
double Ratio(int a, int b) { return static_cast<double>(a) / b; }

}  // namespace

// The three tests are independent, so one stroke can pass several. With both averages at 40, a
// stroke 8 high and 2 wide is a dot and also upright.
bool hcrIsDot(const HcrSegLineInfo& line, int index, SegStrokes of) {
  const Size size = SizeOf(line, index, of);
  return size.height < line.params->avgTallH / 2 && size.width < line.params->avgWideW / 2;
}

bool hcrIsVert(const HcrSegLineInfo& line, int index, SegStrokes of) {
  const Size size = SizeOf(line, index, of);
  const double ratio = Ratio(size.height, size.width);
  // Beyond a ratio of 3 the size must fit as well; beyond 10 the shape alone is enough.
  return ratio > 3.0 && (size.height > line.params->avgTallH || 2 * size.width < line.params->avgWideW || ratio > 10.0);
}

bool hcrIsHori(const HcrSegLineInfo& line, int index, SegStrokes of) {
  const Size size = SizeOf(line, index, of);
  const double ratio = Ratio(size.width, size.height);
  return ratio > 3.0 && (2 * size.width > line.params->avgWideW || ratio > 10.0);
}
