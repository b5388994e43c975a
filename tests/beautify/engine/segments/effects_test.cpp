// Work on whole strokes of segments.
#include "beautify/engine/segments/effects.h"

#include "beautify/engine/contours/list.h"
#include "beautify/engine/segments/segment.h"
#include "tests/support/seg_builder.h"

namespace {

class SegmentEffects : public testing::Test {
 protected:
  // Level segments of 100 pixels in a row, each with the given location and 11 raw points.
  void row(std::vector<int> locations, int y = 300) {
    segments.clear();
    for (int i = 0; i < static_cast<int>(locations.size()); ++i) {
      const auto at = [=](int dx) { return CbPoint{static_cast<uint16_t>(100 * i + dx), static_cast<uint16_t>(y)}; };
      CbSegment s = *Seg(kCbHeng, locations[i]).ctrl(at(0), at(33), at(66), at(100)).length(100).get();
      s.points = &points[10 * i];
      s.pointCount = 11;
      segments.push_back(s);
    }
  }
  int count() const { return static_cast<int>(segments.size()); }

  Engine engine;
  std::vector<CbPoint> points = [] {
    std::vector<CbPoint> line;
    for (int i = 0; i <= 50; ++i) line.push_back({static_cast<uint16_t>(10 * i), 300});
    return line;
  }();
  std::vector<CbSegment> segments;
};

TEST_F(SegmentEffects, StrokesOfSegments) {
  row({kCbFirst, kCbMiddle, kCbLast, kCbWhole});
  EXPECT_EQ(GetSgmtNumOfAStroke(&segments[0], 4), 3);
  EXPECT_EQ(GetSgmtNumOfAStroke(&segments[0], 2), 2) << "a stroke without its last segment";
  EXPECT_EQ(GetSgmtNumOfAStroke(&segments[3], 1), 1);
  EXPECT_EQ(GetStrokePointNum(&segments[0], 3), 31);
  EXPECT_FLOAT_EQ(CalStrokeLengthFromStrokeSgmts(&segments[0], 4), 300);

  row({0, 0, 0, 0});
  segments[2].ctrl[0].y = 400;
  SetStrokeSgmtLocationFlag(segments.data(), 4);
  std::vector<int> locations;
  for (const CbSegment& s : segments) locations.push_back(s.location);
  EXPECT_EQ(locations, (std::vector<int>{kCbFirst, kCbLast, kCbFirst, kCbLast}));

  int n = 2;
  segments[1].chordLen = 15.1;
  RemoveRedundantSegment(segments.data(), &n);
  EXPECT_EQ(n, 2);
  segments[1].chordLen = 14.9;
  RemoveRedundantSegment(segments.data(), &n);
  EXPECT_EQ(n, 1);
  EXPECT_EQ(segments[0].location, kCbWhole);
}

TEST_F(SegmentEffects, ShorteningAndSlant) {
  row({kCbFirst, kCbLast, kCbWhole});
  EXPECT_EQ(QingBiFeatureOnBezierCurves(segments.data(), 3, 0), 0);
  EXPECT_EQ(segments[0].ctrl[0].x, 0);
  QingBiFeatureOnBezierCurves(segments.data(), 3, 100);
  EXPECT_NEAR(segments[0].ctrl[0].x, 25, 1);
  EXPECT_EQ(segments[0].ctrl[3].x, 100);
  EXPECT_EQ(segments[1].ctrl[0].x, 100);
  EXPECT_NEAR(segments[1].ctrl[3].x, 175, 1);
  EXPECT_NEAR(segments[2].ctrl[0].x, 225, 1);
  EXPECT_NEAR(segments[2].ctrl[3].x, 275, 1);

  for (int slant : {1, 2, 3}) {
    row({kCbFirst, kCbLast, kCbWhole});
    SlantToRightFeatureOnBezierCurves(segments.data(), 3, slant);
    const int rise = slant == 1 ? 14 : slant == 2 ? -14 : 0;
    EXPECT_NEAR(segments[0].ctrl[0].y, 300 + rise, 1);
    EXPECT_NEAR(segments[1].ctrl[3].y, 300 - rise, 1);
    EXPECT_NEAR(segments[2].ctrl[0].y, 300 + rise / 2, 1) << "a stroke leans about its own middle";
  }
}

TEST_F(SegmentEffects, CurvesAndJointsAreFlattened) {
  const struct {
    CbBezier curve;
    float f;
    CbPoint p1, p2;
  } curves[] = {
      {{{{0, 0}, {30, 60}, {70, 40}, {100, 0}}}, 0, {30, 60}, {70, 40}},
      {{{{0, 0}, {30, 60}, {70, 40}, {100, 0}}}, 0.5f, {30, 30}, {70, 20}},
      {{{{0, 0}, {30, 60}, {70, 40}, {100, 0}}}, 1, {30, 0}, {70, 0}},
      {{{{50, 50}, {30, 60}, {70, 40}, {50, 50}}}, 1, {30, 50}, {70, 50}},  // no chord counts as level
  };
  for (const auto& c : curves) {
    CbBezier curve = c.curve;
    FlattenCubicBezierCurve(&curve, c.f);
    EXPECT_EQ(curve, (CbBezier{{c.curve[0], c.p1, c.p2, c.curve[3]}}));
  }

  for (int degree : {0, 8}) {
    row({kCbFirst, kCbLast, kCbWhole});
    segments[1].ctrl = {{{100, 300}, {100, 333}, {100, 366}, {100, 400}}};  // down from a right angle
    PerformBiMaiEffect(segments.data(), 2, degree);
    const CbPoint joint = degree ? CbPoint{88, 311} : CbPoint{100, 300};
    EXPECT_EQ(segments[0].ctrl[3], joint);
    EXPECT_EQ(segments[1].ctrl[0], joint);
  }
}

TEST_F(SegmentEffects, StrokesAreLinkedTwoAndTwo) {
  const auto linked = [&](uint16_t degree, float step, std::vector<CbPoint>* list, uint16_t* used) {
    row({kCbFirst, kCbLast, kCbWhole, kCbWhole});
    for (CbPoint& p : segments[2].ctrl.p) p.x = static_cast<uint16_t>(p.x + 50);
    for (CbPoint& p : segments[3].ctrl.p) p.x = static_cast<uint16_t>(p.x + 100);
    segments.resize(10);
    int n = 4;
    EXPECT_EQ(CSFeatureOnBezierCurves(segments.data(), &n, 0, 0, degree, step, list->data(), used), 0);
    segments.resize(static_cast<size_t>(n));
  };
  std::vector<CbPoint> list(kCbMaxPoints);
  uint16_t used = 5;
  linked(9, 10, &list, &used);
  EXPECT_EQ(segments.size(), 4u);
  EXPECT_EQ(used, 5);

  linked(10, 10, &list, &used);
  ASSERT_EQ(segments.size(), 5u);
  const CbSegment& link = segments[2];
  EXPECT_EQ(link.ctrl, (CbBezier{{{200, 300}, {216, 300}, {233, 300}, {250, 300}}}));
  EXPECT_EQ(link.strokeType, kCbHeng);
  // 50 pixels in steps of 10: seven points and a mark.
  EXPECT_EQ(link.pointCount, 7);
  EXPECT_EQ(used, 5 + 8);
  EXPECT_EQ(link.points, &list[5]);
  EXPECT_EQ(list[11], (CbPoint{250, 300}));
  EXPECT_EQ(list[12], kCbStrokeEnd);
  std::vector<int> locations;
  for (const CbSegment& s : segments) locations.push_back(s.location);
  EXPECT_EQ(locations, (std::vector<int>{kCbFirst, kCbMiddle, kCbMiddle, kCbLast, kCbWhole}));

  linked(10, 0, &list, &used);
  EXPECT_EQ(segments[2].pointCount, 2) << "without a step the ends alone";
  used = kCbMaxPoints - 4;
  linked(10, 10, &list, &used);
  EXPECT_EQ(segments[2].pointCount, 3) << "as many as there is room for";
  EXPECT_EQ(used, kCbMaxPoints);
  linked(10, 10, &list, &used);
  EXPECT_EQ(segments[2].pointCount, 0);

  int n = static_cast<int>(segments.size());
  ReMoveStrokeSegmentFromListByIdx(segments.data(), 2, &n);
  EXPECT_EQ(n, 4);
  EXPECT_EQ(segments[2].ctrl[0].x, 250);
  ReMoveStrokeSegmentFromListByIdx(segments.data(), 4, &n);
  EXPECT_EQ(n, 4);
}

TEST_F(SegmentEffects, GentleTurnsAreRounded) {
  const auto turned = [&](int rise, int run = 100) {
    row({kCbFirst, kCbLast});
    segments.resize(8);
    for (int i = 0; i < 4; ++i) {
      segments[1].ctrl[i] = {static_cast<uint16_t>(100 + run * i / 3), static_cast<uint16_t>(300 + rise * i / 3)};
    }
    int n = 2;
    EXPECT_EQ(ConnectStrokeSegments(segments.data(), &n), 0);
    return n;
  };
  EXPECT_EQ(turned(30), 2);
  EXPECT_EQ(turned(24, -100), 2) << "almost back on its way";
  ASSERT_EQ(turned(24), 3);
  EXPECT_EQ(segments[0].ctrl[3], segments[1].ctrl[0]);
  EXPECT_EQ(segments[1].ctrl[3], segments[2].ctrl[0]);
  EXPECT_EQ(segments[1].location, kCbMiddle);
  EXPECT_EQ(segments[2].location, kCbLast);
  EXPECT_NEAR(segments[0].ctrl[3].x, 80, 1);
  EXPECT_NEAR(segments[2].ctrl[0].x, 120, 1);

  // The same in a contour list: one stroke of two curves, one of a single curve.
  std::vector<uint16_t> list(200);
  uint32_t bytes = 0;
  AddBezier(list.data(), &bytes, {{{0, 300}, {33, 300}, {66, 300}, {100, 300}}});
  AddBezier(list.data(), &bytes, {{{100, 300}, {133, 308}, {166, 316}, {200, 324}}});
  Add0xFFFF0000(list.data(), &bytes);
  AddBezier(list.data(), &bytes, cb::straight({9, 9}, {99, 9}));
  Add0xFFFF0000(list.data(), &bytes);
  Add0xFFFFFFFF(list.data(), &bytes);
  EXPECT_EQ(CalcDistToStrokeEnd(reinterpret_cast<CbPoint*>(list.data())), 16);
  EXPECT_EQ(ConnectStrokeContours(list.data(), &bytes), 0);
  const auto strokes = Contours(list.data(), bytes, false);
  ASSERT_EQ(strokes.size(), 2u);
  ASSERT_EQ(strokes[0].size(), 3u);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(strokes[0][i], segments[i].ctrl);
  EXPECT_EQ(strokes[1].size(), 1u);

  // What follows a section mark is given up; the list still has its end.
  bytes = 0;
  AddBezier(list.data(), &bytes, cb::straight({9, 9}, {99, 9}));
  Add0xFFFF0000(list.data(), &bytes);
  for (uint16_t word : {0xFFFF, 7, 0xFFFF, 0xFFFF}) list[bytes / 2] = word, bytes += 2;
  EXPECT_EQ(ConnectStrokeContours(list.data(), &bytes), 0);
  EXPECT_EQ(Contours(list.data(), bytes, false).size(), 1u);
}

TEST_F(SegmentEffects, RecordsOfCurvesFittedElsewhere) {
  const CbBezier curve = {{{0, 0}, {30, 0}, {60, 0}, {100, 0}}};
  std::vector<CbPoint> curves;
  for (int curvesOfStroke : {2, 1}) {
    while (curvesOfStroke-- > 0) curves.insert(curves.end(), curve.p, curve.p + 4);
    curves.push_back(kCbStrokeEnd);
  }
  std::vector<CbStrokeBreaks> breaks(2);
  breaks[0] = {0, {0, 4, 10}, 3};
  breaks[1] = {0, {0, 99}, 2};  // past the end of its stroke
  points[11] = kCbStrokeEnd;
  int n = 0;
  const uint32_t id = g_firstStrokeIdUnused;
  EXPECT_EQ(CreateStrokeSegmentsFromFittedBeziers(curves.data(), breaks.data(), 2, points.data(), 51,
                                                  CbSegmentArea(engine.block()), &n),
            0);
  ASSERT_EQ(n, 2);
  const CbSegment& second = CbSegmentArea(engine.block())[1];
  EXPECT_EQ(second.points, &points[4]);
  EXPECT_EQ(second.pointCount, 7);
  EXPECT_EQ(second.chordLen, 60);
  EXPECT_EQ(second.strokeType, kCbHeng);
  EXPECT_EQ(second.location, kCbLast);
  EXPECT_EQ(StrokeNumber(second), id + 1);
}

}  // namespace
