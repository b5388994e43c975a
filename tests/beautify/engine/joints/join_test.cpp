// Where two segments of a stroke meet.
#include "beautify/engine/joints/join.h"

#include <algorithm>

#include "beautify/engine/geometry/curve_fit.h"
#include "beautify/engine/joints/overlap.h"
#include "beautify/engine/renderers/services.h"
#include "tests/support/seg_builder.h"

namespace {

constexpr CbBezier B(CbPoint a, CbPoint b, CbPoint c, CbPoint d) { return {{a, b, c, d}}; }

CbBezier StraightLine(CbPoint a, CbPoint b) {
  const auto third = [](int near, int far) { return static_cast<uint16_t>((2 * near + far) / 3); };
  return B(a, {third(a.x, b.x), third(a.y, b.y)}, {third(b.x, a.x), third(b.y, a.y)}, b);
}

// Two straight segments from a by the corner to b, drawn and joined.
struct Joint {
  CbBezier a[kCbMaxOutline], b[kCbMaxOutline], joint[2];
  uint16_t countA, countB;

  Joint(CbPoint from, CbPoint corner, CbPoint to, CbJointOperation* join = CalJointContour_new, int penWidth = 50) {
    const CbBezier first = StraightLine(from, corner), second = StraightLine(corner, to);
    Seg segA = Seg(kCbHeng, kCbFirst).ctrl(first[0], first[1], first[2], first[3]);
    Seg segB = Seg(kCbHeng, kCbLast).ctrl(second[0], second[1], second[2], second[3]);
    DrawOutline(CalDefaultStyle2, segA.get(), penWidth, a, &countA);
    DrawOutline(CalDefaultStyle2, segB.get(), penWidth, b, &countB);
    EXPECT_EQ(join(a, b, countA, countB, segA.get(), segB.get(), joint, penWidth / 3.0), 0);
    EXPECT_EQ(joint[0][0], a[1][3]);
    EXPECT_EQ(joint[0][3], b[1][0]);
    EXPECT_EQ(joint[1][0], b[countB - 1][3]);
    EXPECT_EQ(joint[1][3], a[countA - 1][0]);
  }
  // How far the joint's control points stray from the corner.
  double reach(CbPoint corner) const {
    double most = 0;
    for (const CbBezier& j : joint) {
      for (const CbPoint p : j.p) most = std::max(most, cb::distance(p, corner));
    }
    return most;
  }
};

}  // namespace

TEST(CbJoin, AJointTakesFortyPixelsOnEitherSide) {
  float a, b;
  CalJointRegionRatio(&a, &b, StraightLine({0, 0}, {300, 0}), StraightLine({0, 0}, {0, 160}));
  EXPECT_FLOAT_EQ(a, 1 - 40 / 300.0f);
  EXPECT_FLOAT_EQ(b, 0.25f);
  CalJointRegionRatio(&a, &b, StraightLine({0, 0}, {80, 0}), StraightLine({0, 0}, {0, 0}));
  EXPECT_EQ(a, 0.5f);
  EXPECT_EQ(b, 0.5f);
}

TEST(CbJoin, JointsAreClosedAndStayNear) {
  Engine engine;
  const CbPoint corner = {400, 400};
  for (int degrees = 0; degrees < 360; degrees += 5) {
    SCOPED_TRACE(degrees);
    const double angle = degrees * 3.14159265 / 180;
    const CbPoint to = cb::toPoint(400 + 300 * std::cos(angle), 400 + 300 * std::sin(angle));
    EXPECT_LT(Joint({100, 400}, corner, to).reach(corner), 80);
    EXPECT_LT(Joint({100, 400}, corner, to, CalJointContour).reach(corner), 160);
  }
}

TEST(CbJoin, OnlyTurnsAboveAHundredAndTwentyDegreesAreSharp) {
  const auto sharp = [](CbPoint to) {
    Seg a = Seg().ctrl({0, 100}, {30, 100}, {60, 100}, {100, 100}), b = Seg().ctrl({100, 100}, {100, 100}, to, to);
    return IsSharpCornerBetweenStrokeSegment(a.get(), b.get());
  };
  EXPECT_EQ(sharp({40, 0}), 1);     // 121 degrees
  EXPECT_EQ(sharp({45, 0}), 0);     // 119
  EXPECT_EQ(sharp({100, 100}), 0);  // no direction
}

TEST(CbJoin, TheReferenceGivesTheShape) {
  CbBezier out;
  const CbBezier bow = B({0, 100}, {30, 70}, {70, 70}, {100, 100});
  DeformCubicBezier(&out, bow, {200, 200}, {400, 200}, 0, -1, 0, -1);
  EXPECT_EQ(out, B({200, 200}, {200, 115}, {400, 115}, {400, 200}));  // arms twice as long, turned up

  // Without a chord the arms are a third of the joint; a hairpin's don't outgrow the hairpin.
  DeformCubicBezier(&out, B({50, 50}, {90, 50}, {90, 50}, {50, 50}), {200, 200}, {290, 200}, 0, 1, 0, 1);
  EXPECT_EQ(out[1], (CbPoint{200, 230}));
  DeformCubicBezier(&out, B({50, 50}, {90, 50}, {90, 52}, {50, 52}), {200, 200}, {290, 200}, 0, 1, 0, 1);
  EXPECT_LE(out[1].y, 283);

  CbBezier crossed = B({0, 0}, {100, 100}, {0, 100}, {100, 0});
  RemoveXShapeBezier(&crossed);
  EXPECT_EQ(crossed, B({0, 0}, {50, 50}, {50, 50}, {100, 0}));
  const CbBezier open = B({0, 0}, {10, 10}, {90, 10}, {100, 0});
  CbBezier same = open;
  RemoveXShapeBezier(&same);
  EXPECT_EQ(same, open);
}

TEST(CbJoin, ASharpCornerIsCutBackWhereItOverlaps) {
  Engine engine;
  // Straight back: all four ends lose 8 pixels of 300.
  const Joint back({100, 400}, {400, 400}, {100, 410}, CalJointContour);
  EXPECT_NEAR(back.a[1][3].x, 400 - 19 - 8, 2);
  EXPECT_NEAR(back.b[1][0].x, 400 - 19 - 8, 2);
  // A gentle turn meets in front of one side's ends and behind the other's.
  const Joint turn({100, 400}, {400, 400}, {600, 600}, CalJointContour);
  EXPECT_NEAR(turn.a[1][3].x, 400 - 19, 2);
  // A segment shorter than the cut vanishes into its far end.
  CbBezier side = StraightLine({0, 0}, {30, 0});
  DivideBezier(1, &side, 0);
  EXPECT_EQ(side, cb::straight({30, 0}, {30, 0}));
}

TEST(CbJoin, AFullPoolLeavesPlainJoints) {
  Engine engine;
  const int most = kCbPoolSize;
  cb_malloc(most);
  const Joint joint({100, 400}, {400, 400}, {400, 700});
  EXPECT_LT(joint.reach({400, 400}), 80);
  cb_free(most);
}

TEST(CbCurveFit, CubicThroughPoints) {
  Engine engine;
  CbBezier fit;
  const CbPoint two[] = {{10, 20}, {30, 40}};
  EXPECT_EQ(FitBesierCurve(two, 2, &fit), 0);
  EXPECT_EQ(fit, cb::straight(two[0], two[1]));
  // One point between the ends leaves the curve open: it must not run off towards the origin.
  const CbPoint three[] = {{1236, 1705}, {1236, 1706}, {1236, 1714}};
  EXPECT_EQ(FitBesierCurve(three, 3, &fit), 0);
  EXPECT_EQ(fit, cb::straight(three[0], three[2]));
  // The curve of a way that turns back goes as far, or farther.
  const CbPoint back[] = {{100, 160}, {100, 100}, {100, 110}, {100, 115}};
  EXPECT_EQ(FitBesierCurve(back, 4, &fit), 0);
  EXPECT_LT(fit[1].y, 100);
  CbPoint arc[31];
  const CbBezier curve = B({100, 300}, {150, 150}, {300, 120}, {400, 250});
  for (int i = 0; i <= 30; ++i) {
    double x, y;
    GetXY(curve, i / 30.0, &x, &y);
    arc[i] = cb::toPoint(x, y);
  }
  FitBesierCurve(arc, 31, &fit);
  for (double t : {0.25, 0.5, 0.75}) {
    double x, y, u, v;
    GetXY(curve, t, &x, &y);
    GetXY(fit, t, &u, &v);
    EXPECT_LT(std::hypot(x - u, y - v), 12);
  }
}

TEST(CbOverlap, ChordsAndControlPoints) {
  // The chords cross at a half of the first and a quarter of the second.
  CbBezier first = StraightLine({0, 300}, {600, 300}), second = StraightLine({300, 150}, {300, 750});
  float s, w;
  CalIntersetionPointOfBezier(&s, &w, first, second);
  EXPECT_FLOAT_EQ(s, 0.5f);
  EXPECT_FLOAT_EQ(w, 0.25f);
  EXPECT_EQ(IsBezierOverlapping(first, second), 0);
  EXPECT_EQ(RemoveOverlappingPartOfBeziers_StraightenBezier(&first, &second), 0);
  EXPECT_EQ(first[3].x, 150);
  EXPECT_EQ(second[0].y, 600);

  // One behind the other on a line, 100 pixels in common: both lose them.
  first = StraightLine({0, 0}, {300, 0});
  second = StraightLine({200, 0}, {500, 0});
  EXPECT_EQ(RemoveOverlappingPartOfBeziers(&first, &second), 0);
  EXPECT_NEAR(first[3].x, 200, 1);
  EXPECT_NEAR(second[0].x, 300, 1);

  CbBezier joint;
  JointTwoBeziers(&joint, first, second);
  EXPECT_EQ(joint, cb::straight(first[3], second[0]));
  EXPECT_EQ(RemoveOverlappingPartOfBeziers_StraightenBezier(&first, &second), 1);
  CalIntersetionPointOfBezier(&s, &w, first, second);
  EXPECT_EQ(s, 1);
  EXPECT_EQ(w, 0);
}

TEST(CbOverlap, StrokesAreCopiedWhole) {
  Ink ink = Ink().up().line(0, 0, 20, 0).up().up().line(0, 50, 110, 50).up();
  std::vector<CbPoint> out(17);
  uint16_t count;
  TruncateStroke(reinterpret_cast<const CbPoint*>(ink.data()), ink.pairs(), 0, out.data(), &count);
  EXPECT_EQ(count, 15);
  EXPECT_EQ(std::count(out.begin(), out.end(), kCbStrokeEnd), 2);
}
