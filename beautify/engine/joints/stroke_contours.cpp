// A stroke's contour goes along the upper sides of its segments to the end, round it, and back along the lower sides.
// While the upper sides are written, the lower ones wait on a stack:
//
//   A start run, A upper, joint, B upper, joint, C upper, C end run, C lower, joint, B lower, joint, A lower
//
// A joint changes the outlines on both sides of it, so a segment is written when its successor has been drawn.
#include "beautify/engine/joints/stroke_contours.h"

#include <algorithm>
#include <array>

#include "beautify/engine/contours/list.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/renderers/brush_frame.h"
#include "beautify/engine/renderers/dispatch.h"
#include "beautify/engine/renderers/services.h"
#include "beautify/engine/renderers/styles.h"
#include "beautify/engine/segments/segment.h"

namespace {

constexpr int kMaxPieces = 10;  // renderers stay within it

struct Outline {
  std::array<CbBezier, kCbMaxOutline> pieces;
  uint16_t count;

  const CbBezier* end() const { return pieces.data() + count; }
};

bool HasNoArea(const Outline& outline) {
  const CbPoint p = outline.pieces[0][0];
  return std::all_of(outline.pieces.data(), outline.end(), [p](const CbBezier& b) { return b == cb::straight(p, p); });
}

// What goes farther than the pen is wide has a direction, however small it is.
bool IsMereTap(const CbSegment& stroke, int penWidth) {
  const double gone = cb::distance(stroke.points[0], stroke.points[stroke.pointCount - 1]);
  return gone <= 2 * cb::penDistance(penWidth) && IsTap(stroke.points, stroke.pointCount, penWidth);
}

// Every segment gets an outline, or its neighbours in the stroke would have nothing to join to.
void Draw(CbSegment* segment, int penWidth, uint16_t style, Outline* out) {
  out->count = 0;
  if (segment->location == kCbWhole && IsMereTap(*segment, penWidth)) {
    // Most styles lay a dot along its way. That of a finger that slipped would make a hairline across it, so only the
    // point where it came down counts.
    segment->strokeType = kCbDian;
    segment->pointCount = 1;
  }
  const bool drawn = CalContour(segment, penWidth, out->pieces.data(), &out->count, style) == 0;
  const bool isZeros = drawn && out->count == 2 && HasNoArea(*out) && out->pieces[0][0] == CbPoint{0, 0};
  if (!drawn || out->count > kMaxPieces || isZeros) {
    DrawOutline(CalDefaultStyle2, segment, penWidth, out->pieces.data(), &out->count);
  }
  // What was written must be seen: some styles draw a tap without any area.
  if (segment->location == kCbWhole && (isZeros || HasNoArea(*out))) {
    DrawOutline(CalKoreanDotContour, segment, penWidth, out->pieces.data(), &out->count);
  }
}

// The list under way. Refuses what would not leave room for the two marks at its end.
class ContourWriter {
 public:
  explicit ContourWriter(uint16_t* list) : list_(list) {}

  bool add(const CbBezier* first, const CbBezier* last) {
    const size_t size = static_cast<size_t>(last - first) * kCbBezierBytes;
    if (bytes_ + size + 2 * kCbMarkBytes > kCbResultSize) return false;
    for (; first != last; ++first) AddBezier(list_, &bytes_, *first);
    return true;
  }
  bool add(const CbBezier& bezier) { return add(&bezier, &bezier + 1); }
  bool close() {
    if (bytes_ + 2 * kCbMarkBytes > kCbResultSize) return false;
    Add0xFFFF0000(list_, &bytes_);
    return true;
  }
  uint32_t finish() {
    Add0xFFFFFFFF(list_, &bytes_);
    return bytes_;
  }

 private:
  uint16_t* list_;
  uint32_t bytes_ = 0;
};

// The lower sides and joints of the stroke, in the order of the pen.
struct LowerSides {
  CbBezier* pieces;
  int count;
};

bool Write(const CbSegment& segment, const Outline& outline, const CbBezier joint[2], LowerSides* waiting,
           ContourWriter* out) {
  const CbBezier* upper = outline.pieces.data() + CbUpperSideIndex(segment);
  switch (segment.location) {
    case kCbWhole:
      return out->add(outline.pieces.data(), outline.end()) && out->close();
    case kCbLast: {
      bool fits = out->add(upper, outline.end());
      while (fits && waiting->count > 0) fits = out->add(waiting->pieces[--waiting->count]);
      waiting->count = 0;
      return fits && out->close();
    }
    default:
      waiting->pieces[waiting->count++] = outline.end()[-1];
      waiting->pieces[waiting->count++] = joint[1];
      return out->add(segment.location == kCbFirst ? outline.pieces.data() : upper, upper + 1) && out->add(joint[0]);
  }
}

}  // namespace

int BuildContours(CbSegment* segments, int n, int penWidth, uint16_t style, CbJointOperation* join, uint16_t* result,
                  uint32_t* bytes) {
  PoolArray<CbBezier> lowerSides(2 * static_cast<size_t>(n));
  if (!lowerSides) return kCbPointsFull;
  LowerSides waiting = {lowerSides.data(), 0};
  ContourWriter out(result);

  Outline outlines[2];
  Draw(&segments[0], penWidth, style, &outlines[0]);
  for (int i = 0; i < n; ++i) {
    CbSegment& segment = segments[i];
    Outline& outline = outlines[i % 2];
    CbBezier joint[2] = {};
    if (i + 1 < n) {
      Outline& next = outlines[(i + 1) % 2];
      Draw(&segments[i + 1], penWidth, style, &next);
      if (segment.location == kCbFirst || segment.location == kCbMiddle) {
        join(outline.pieces.data(), next.pieces.data(), outline.count, next.count, &segment, &segments[i + 1], joint,
             penWidth / 3.0);
      }
    }
    if (!Write(segment, outline, joint, &waiting, &out)) return kCbSegmentsFull;
  }
  *bytes = out.finish();
  return kCbOk;
}
