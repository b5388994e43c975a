// Strokes for the families of brush styles, and the checks that their tests share.
//
// Outlines are compared point by point with how the hands were drawn when they were settled: people know their hand,
// and a change that was made for one stroke must not show in another.
#pragma once

#include <span>

#include "beautify/engine/renderers/brush_frame.h"
#include "tests/support/seg_builder.h"

constexpr CbBezier B(CbPoint a, CbPoint b, CbPoint c, CbPoint d) { return {{a, b, c, d}}; }

class BrushTest : public testing::Test {
 protected:
  void density(int value) { engine.state().pixelDensity = static_cast<uint16_t>(value); }
  Engine engine;
};

inline Seg Dot(CbPoint first, CbPoint last, int location = kCbWhole) {
  return Seg(kCbDian, location).flags(kCbMain).widths(50, 0, 0, 50).raw({first, last});
}

// How a whole dot is shaped by its way from the first to the last point.
struct DotCase {
  int x, y;
  int runs;  // pieces of the start, pieces of the end
  bool pointedStart, pointedEnd;
};

inline void ExpectDots(CbRenderer renderer, std::span<const DotCase> cases) {
  for (const DotCase& c : cases) {
    SCOPED_TRACE(testing::Message() << c.x << ' ' << c.y);
    Seg dot = Dot({400, 400}, cb::toPoint(400 + c.x, 400 + c.y));
    const CbRendererOutput out = dot.draw(renderer, 100);
    EXPECT_EQ(dot.flagsNow() >> 8, c.runs);
    EXPECT_EQ(out.upperSide[0] == out.lowerSide[0], c.pointedStart);
    EXPECT_EQ(out.upperSide[3] == out.lowerSide[3], c.pointedEnd);
  }
}

// From (1000, 1000), 300 pixels or a little less, in the direction of its type. `length` is what the renderer is told.
inline Seg Stroke(int type, int location, double length, int flags = kCbMain) {
  Seg segment(type, location);
  const int x = type == kCbShu ? 0 : type == kCbPie ? -60 : type == kCbNa ? 80 : 100;
  const int y = type == kCbShu ? 100 : type == kCbPie ? 80 : type == kCbNa ? 60 : 0;
  const auto at = [&](int i) { return cb::toPoint(1000 + i * x, 1000 + i * y); };
  return segment.ctrl(at(0), at(1), at(2), at(3)).length(length).flags(flags);
}

// The renderers of a family, by stroke type.
using Family = CbRenderer[9];

// Which ends a stroke gets. At density 50 and pen width 20 it is 20 pixels wide.
struct EndsCase {
  int type, flags, location;
  double length;
  int runs;                   // pieces of the start, pieces of the end
  CbRenderer same = nullptr;  // draws the very same
  int startWidth = 100, endWidth = 100;
};

inline void ExpectEnds(const Family& family, std::span<const EndsCase> cases) {
  for (const EndsCase& c : cases) {
    SCOPED_TRACE(testing::Message() << "type " << c.type << ", flags " << c.flags << ", location " << c.location
                                    << ", length " << c.length << ", widths " << c.startWidth << ' ' << c.endWidth);
    const Seg stroke = Stroke(c.type, c.location, c.length, c.flags).widths(c.startWidth, 100, 100, c.endWidth);
    Seg drawn = stroke;
    int pieces = 0;
    drawn.draw(family[c.type], 20, &pieces);
    EXPECT_EQ(drawn.flagsNow(), c.runs << 8 | c.flags);
    EXPECT_EQ(pieces, (c.runs >> 4) + (c.runs & 15) + 2);
    if (c.same) {
      EXPECT_EQ(Seg(stroke).outline(family[c.type], 20), Seg(stroke).outline(c.same, 20));
    }
  }
}

// Chinese hands draw what is less than twice as long as wide as a dot, wherever it stands.
inline void ExpectShortStrokesAreDots(const Family& family) {
  for (int type = kCbHeng; type <= kCbGou; ++type) {
    for (const int location : {kCbWhole, kCbFirst, kCbLast}) {
      SCOPED_TRACE(testing::Message() << "type " << type << ", location " << location);
      const Seg dot = Stroke(type, location, 39.9), stroke = Stroke(type, location, 40);
      EXPECT_EQ(Seg(dot).outline(family[type], 20), Seg(dot).outline(family[kCbDian], 20));
      EXPECT_NE(Seg(stroke).outline(family[type], 20), Seg(stroke).outline(family[kCbDian], 20));
    }
  }
}

// The pieces of both ends of a whole main stroke, or of another one, at the same density and width.
struct ShapeCase {
  int type, location;
  double length;
  std::vector<CbBezier> start, end;
};

inline void ExpectShapes(const Family& family, std::span<const ShapeCase> cases) {
  for (const ShapeCase& c : cases) {
    SCOPED_TRACE(testing::Message() << "type " << c.type << ", location " << c.location << ", length " << c.length);
    const CbRendererOutput out = Stroke(c.type, c.location, c.length).draw(family[c.type], 20);
    EXPECT_EQ(std::vector(out.startRun, out.startRun + out.startRunCount), c.start);
    EXPECT_EQ(std::vector(out.endRun, out.endRun + out.endRunCount), c.end);
  }
}

// What a renderer refuses, it leaves as it is.
inline void ExpectRefusal(CbRenderer renderer) {
  Seg other = Stroke(kCbLine, kCbWhole, 300);
  int pieces = 0;
  EXPECT_EQ(other.draw(renderer, 20, &pieces).startRunCount, 0);
  EXPECT_EQ(pieces, -1);
  EXPECT_EQ(other.flagsNow(), kCbMain);
}

// An outline in the order of its fields: start run, upper side, end run, lower side.
inline std::vector<CbBezier> Pieces(const CbRendererOutput& out) {
  std::vector<CbBezier> pieces(out.startRun, out.startRun + out.startRunCount);
  pieces.push_back(out.upperSide);
  pieces.insert(pieces.end(), out.endRun, out.endRun + out.endRunCount);
  pieces.push_back(out.lowerSide);
  return pieces;
}

// What a renderer's second half makes of sides that are handed in.
using SidesShape = int(CbSegment* segment, int penWidth, const cb::SideFrame& frame, CbRendererOutput* out);
inline CbRendererOutput Shaped(SidesShape* shape, Seg segment, const cb::SideFrame& frame) {
  CbRendererOutput out = {};
  out.upperSide = frame.upper;
  out.lowerSide = frame.lower;
  shape(segment.get(), 20, frame, &out);
  return out;
}
