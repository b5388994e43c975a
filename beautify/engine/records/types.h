// The records of the calligraphy engine: points, Beziers, the segment of a stroke, the outline of a segment.
//
// A point list is a run of points in which x = 0xFFFF marks the ends: (0xFFFF, 0) closes a stroke or a contour,
// (0xFFFF, 0xFFFF) the whole list, (0xFFFF, 7) opens the section of offset contours. So no coordinate that the engine
// writes may reach 0xFFFF: every computed one goes through `cb::toCoord`.
//
// This room is what all others share. strokes.h walks a point list, memory.h has the block that everything lies in,
// status.h what a call returns. Next: geometry/beziers.h.
#pragma once

#include <cstdint>

struct CbPoint {
  uint16_t x, y;
  bool operator==(const CbPoint&) const = default;
};

constexpr uint16_t kCbMark = 0xFFFF;
constexpr CbPoint kCbStrokeEnd = {kCbMark, 0};
constexpr CbPoint kCbListEnd = {kCbMark, kCbMark};
constexpr CbPoint kCbOffsetSection = {kCbMark, 7};

// A cubic Bezier, start point first.
struct CbBezier {
  CbPoint p[4];

  CbPoint& operator[](int i) { return p[i]; }
  const CbPoint& operator[](int i) const { return p[i]; }
  bool operator==(const CbBezier&) const = default;
};
static_assert(sizeof(CbBezier) == 16);

enum CbStrokeType : uint8_t {
  kCbNoType = 0,
  kCbHeng = 1,  // horizontal
  kCbShu = 2,   // vertical
  kCbPie = 3,   // falling to the left
  kCbNa = 4,    // falling to the right
  kCbTi = 5,    // rising to the right
  kCbGou = 6,   // hook
  kCbDian = 7,  // dot
  kCbHu = 8,    // curve of the Korean styles
  kCbLine = 9,  // pen strokes of the Latin styles
  kCbArcC = 10,
  kCbArcS = 11,
};

enum CbLocation : uint8_t { kCbFirst = 1, kCbMiddle = 2, kCbLast = 3, kCbWhole = 4 };

// Bits of `CbSegment::flags`. Bits 12-15 and 8-11 hold the counts of the outline's start and end runs.
enum CbSegmentFlags : uint16_t {
  kCbEndContact = 0x0002,    // P3 touches a nearby segment
  kCbStartContact = 0x0004,  // P0 touches a nearby segment
  kCbMain = 0x0008,          // a long segment on the outside of the character
  kCbDown = 0x0010,          // directions, Latin styles only
  kCbUp = 0x0020,
  kCbRight = 0x0040,
  kCbLeft = 0x0080,
};

// Why a segment ends where it does: the top two bits of `CbSegment::segId`. The rest is the stroke's number.
constexpr uint16_t kCbCutKind = 0xC000;
constexpr uint16_t kCbCutAtEnd = 0x4000;
constexpr uint16_t kCbCutAtCorner = 0x8000;
constexpr uint16_t kCbContinuation = 0xC000;  // continues the segment before it smoothly

// One segment of a stroke. The array of a call lies in the engine block.
struct CbSegment {
  CbBezier ctrl;                     // the centre curve
  uint8_t widthPct[4];               // width along the curve in percent of the pen width
  alignas(8) double chordLen;        // length of the line through the raw points
  alignas(8) const CbPoint* points;  // first raw point, in the point list
  uint16_t pointCount;
  uint16_t segId;
  uint16_t flags;
  uint8_t strokeType;  // CbStrokeType
  uint8_t location;    // CbLocation
};

// What a renderer draws for one segment. Emitted as `startRun`, `upperSide`, `endRun` and the reversed `lowerSide`, the
// pieces form one closed loop. Other words for the same fields:
//
//   startRun   head run   upper run        from the lower side's start to the upper side's start
//   endRun     tail run   lower run        from the upper side's end to the lower side's end
//   upperSide  left side  end-cap slot     from the segment's start to its end, left of the pen's way
//   lowerSide  right side start-cap slot   likewise, right of the pen's way
struct CbRendererOutput {
  CbBezier startRun[8];
  CbBezier endRun[8];
  CbBezier upperSide;
  CbBezier lowerSide;
  uint16_t startRunCount;
  uint16_t endRunCount;
};

// Draws a segment into a zeroed record and notes the counts in the segment's flags. Nobody looks at the result.
using CbRenderer = int (*)(CbSegment* segment, int penWidth, CbRendererOutput* out);
