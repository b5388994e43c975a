// One segment, one outline: the plain contour, the dots and the default renderers.
#include "beautify/engine/renderers/brush_frame.h"
#include "beautify/engine/renderers/services.h"
#include "beautify/engine/renderers/short_contour.h"
#include "tests/support/seg_builder.h"

namespace {

constexpr CbBezier B(CbPoint a, CbPoint b, CbPoint c, CbPoint d) { return {{a, b, c, d}}; }

class Outline : public testing::Test {
 protected:
  void density(int value) { engine.state().pixelDensity = static_cast<uint16_t>(value); }
  Engine engine;
  CbBezier upper, lower;
};

Seg Level(int type, int location) { return Seg(type, location).ctrl({100, 100}, {200, 100}, {300, 100}, {400, 100}); }

}  // namespace

TEST_F(Outline, PrimaryContour) {
  Seg segment = Level(kCbHeng, kCbWhole);
  EXPECT_EQ(CalPrimaryContour(segment.get(), 20, &upper, &lower), 0);
  EXPECT_EQ(upper, B({100, 80}, {200, 80}, {300, 80}, {400, 80}));
  EXPECT_EQ(lower, B({100, 120}, {200, 119}, {300, 119}, {400, 120}));  // the solver stops just below 120

  segment = Level(kCbHeng, kCbLast);
  CalPrimaryContour(segment.get(), 15, &upper, &lower);
  EXPECT_EQ(upper, B({114, 84}, {211, 86}, {302, 84}, {400, 85}));
  EXPECT_EQ(lower, B({114, 114}, {211, 116}, {302, 114}, {400, 115}));

  // As thick as long: a fixed window. No length at all counts as shorter still.
  for (double length : {30.0, 0.0}) {
    segment = Level(kCbHeng, kCbMiddle).length(length);
    CalPrimaryContour(segment.get(), 15, &upper, &lower);
    EXPECT_EQ(upper[0].x, 145);
    EXPECT_NEAR(upper[3].x, 355, 1);
  }
  for (int location : {1, 2, 3, 4}) {
    segment = Seg(kCbHeng, location).ctrl({100, 100}, {100, 100}, {100, 100}, {100, 100});
    CalPrimaryContour(segment.get(), 0, &upper, &lower);
    EXPECT_EQ(upper, B({100, 100}, {99, 99}, {99, 99}, {100, 100}));
  }
  InitGlobalRam(nullptr);
  EXPECT_EQ(CalPrimaryContour(segment.get(), 20, &upper, &lower), kCbNull);
}

TEST_F(Outline, ABroadNibDrawsHairlinesAlongItsEdge) {
  engine.state().currentStyle = 23;
  Seg along = Seg(kCbArcC).ctrl({100, 400}, {176, 336}, {253, 271}, {330, 207});
  CalPrimaryContour(along.get(), 20, &upper, &lower);
  for (int i : {0, 3}) EXPECT_LE(cb::distance(upper[i], lower[i]), 2);
  const auto widthOf = [&](Seg segment) {
    CalPrimaryContour(segment.get(), 20, &upper, &lower);
    return cb::distance(upper[0], lower[0]);
  };
  Seg down = Seg(kCbLine).ctrl({100, 100}, {100, 200}, {100, 300}, {100, 400});
  EXPECT_NEAR(widthOf(down), 40 * 0.766, 1.5);
  EXPECT_EQ(widthOf(down.flags(kCbDown)), 40);  // a straight downstroke is drawn without the nib
}

TEST_F(Outline, ShortContour) {
  const auto draw = [&](CbPoint end) {
    Seg segment = Seg().ctrl({100, 100}, {100, 100}, end, end).widths(100, 9, 9, 50);
    return CalShortPrimaryContour(segment.get(), 10, &upper, &lower);
  };
  EXPECT_EQ(draw({200, 100}), 1);
  EXPECT_EQ(upper, B({105, 93}, {135, 93}, {165, 94}, {195, 95}));
  EXPECT_EQ(lower, B({105, 109}, {135, 107}, {165, 105}, {195, 103}));
  draw({115, 100});  // not longer than the pen is wide: the ends stay
  EXPECT_EQ(upper[0].x, 100);
  EXPECT_EQ(upper[3].x, 115);
  EXPECT_EQ(draw({100, 100}), 0);
  EXPECT_EQ(upper, cb::straight({100, 100}, {100, 100}));
}

TEST_F(Outline, OffsetControlPoints) {
  const CbBezier bend = B({100, 300}, {140, 203}, {260, 197}, {303, 300});
  const CbBezier outside = B({81, 292}, {128, 186}, {270, 180}, {321, 292});
  const CbBezier inside = B({118, 307}, {148, 221}, {252, 215}, {284, 307});
  const struct {
    CbBezier curve, upper, lower;
  } cases[] = {
      {bend, outside, inside},
      {cb::reversed(bend), cb::reversed(inside), cb::reversed(outside)},
      {B({100, 300}, {140, 203}, {260, 397}, {303, 300}),  // an S has no inside
       B({81, 292}, {138, 183}, {258, 377}, {284, 291}), B({118, 307}, {141, 222}, {261, 416}, {321, 308})},
  };
  for (const auto& c : cases) {
    CbSegment segment = {};
    segment.ctrl = c.curve;
    EXPECT_EQ(CalPrimaryContour_new(&segment, 20, &upper, &lower), 0);
    EXPECT_EQ(upper, c.upper);
    EXPECT_EQ(lower, c.lower);
  }
}

TEST_F(Outline, RoundDot) {
  uint16_t list[36];
  uint32_t bytes = 0;
  EXPECT_EQ(CreateCircleContour(list, &bytes, 20, {100, 100}, 0), 1);
  EXPECT_EQ(CreateCircleContour(list, &bytes, 20, {100, 4}, 1), 0);
  ASSERT_EQ(bytes, 72u);
  const auto contours = Contours(list, bytes);
  ASSERT_EQ(contours.size(), 1u);
  EXPECT_EQ(contours[0][0], B({110, 4}, {110, 9}, {105, 14}, {100, 14}));
  EXPECT_EQ(contours[0][2], B({90, 4}, {90, 0}, {95, 0}, {100, 0}));  // cut off by the edge
}

TEST_F(Outline, DefaultDot) {
  const auto draw = [&](int location) {
    return Seg(kCbDian, location).raw({{100, 100}, {7, 7}, {200, 140}}).widths(100, 60, 40, 20);
  };
  Seg segment = draw(kCbWhole).flags(0x00FF);
  const CbRendererOutput out = segment.draw(CalDefaultDian, 50);
  EXPECT_EQ(out.startRun[0], B({92, 117}, {87, 115}, {102, 79}, {107, 82}));
  EXPECT_EQ(out.upperSide, B({107, 82}, {138, 100}, {169, 118}, {201, 136}));
  EXPECT_EQ(out.endRun[0], B({201, 136}, {205, 138}, {202, 144}, {198, 143}));
  EXPECT_EQ(out.lowerSide, B({92, 117}, {127, 125}, {162, 134}, {198, 143}));
  EXPECT_EQ(segment.flagsNow(), 0x11FF);

  EXPECT_EQ(draw(kCbFirst).draw(CalDefaultDian, 50).endRun[0], B({201, 136}, {201, 136}, {198, 143}, {198, 143}));
  EXPECT_EQ(draw(kCbLast).draw(CalDefaultDian, 50).startRun[0], B({92, 117}, {92, 117}, {107, 82}, {107, 82}));
  EXPECT_EQ(draw(kCbWhole).outline(CalDefaultDian2, 50), draw(kCbMiddle).outline(CalDefaultDian, 50));

  // A tap: one point, or the same at both ends. It becomes a bar of 8 pixels, also in the corner of the area.
  for (const CbPoint tap : {CbPoint{100, 100}, CbPoint{1, 0}}) {
    for (const auto& points : {std::vector<CbPoint>{tap}, std::vector<CbPoint>{tap, {50, 60}, tap}}) {
      const auto outline = Seg(kCbDian).raw(points).outline(CalDefaultDian, 20);
      for (const CbBezier& b : outline) {
        for (const CbPoint p : b.p) EXPECT_LT(cb::distance(p, tap), 25) << b;
      }
      EXPECT_GT(cb::distance(outline[1][0], outline[1][3]), 4);
    }
  }
  // 8 pixels would be a hairline beside the strokes of a dense screen, and a slash beside those of a broad pen.
  const struct {
    int screen, pen, size;
  } taps[] = {{19, 20, 8}, {38, 20, 8}, {38, 60, 23}, {75, 20, 15}, {76, 20, 16}, {190, 20, 40}, {190, 60, 114}};
  for (const auto& [screen, pen, size] : taps) {
    density(screen);
    const CbBezier side = Seg(kCbDian).raw({{100, 100}}).draw(CalDefaultDian, pen).upperSide;
    EXPECT_EQ(side[3].x - side[0].x, size) << screen << ' ' << pen;
  }
}

TEST_F(Outline, BrushEndsOfAWholeStroke) {
  density(30);  // with pen width 50 the outline is 30 thick
  struct Row {
    int type, returned, flags;
    CbBezier start, upper, end, lower;
  };
  const CbBezier U = B({100, 85}, {200, 85}, {300, 85}, {400, 85}),
                 L = B({100, 115}, {200, 114}, {300, 114}, {400, 115});
  const Row rows[] = {
      {kCbHeng, 5, 0x12FF, B({130, 114}, {120, 114}, {100, 100}, {100, 85}),
       B({100, 85}, {190, 85}, {280, 85}, {370, 85}), B({370, 85}, {380, 85}, {390, 92}, {400, 100}),
       B({130, 114}, {205, 114}, {280, 114}, {355, 114})},
      {kCbShu, 4, 0x11FF, B({100, 115}, {100, 100}, {120, 85}, {130, 85}),
       B({130, 85}, {210, 85}, {290, 85}, {370, 85}), B({370, 85}, {380, 85}, {400, 100}, {400, 115}), L},
      {kCbNa, 4, 0x11FF, B({130, 114}, {120, 114}, {100, 100}, {100, 85}), U,
       B({400, 85}, {400, 100}, {380, 114}, {370, 114}), B({130, 114}, {210, 114}, {290, 113}, {370, 114})},
      {kCbLine, 4, 0x11FF, B({100, 115}, {100, 115}, {100, 85}, {100, 85}), U,
       B({400, 85}, {400, 85}, {400, 115}, {400, 115}), L},
  };
  for (const Row& row : rows) {
    SCOPED_TRACE(row.type);
    Seg segment = Level(row.type, kCbWhole).flags(0x00FF);
    int returned;
    const CbRendererOutput out = segment.draw(CalDefaultStyle, 50, &returned);
    EXPECT_EQ(returned, row.returned);
    EXPECT_EQ(segment.flagsNow(), row.flags);
    EXPECT_EQ(out.startRun[0], row.start);
    EXPECT_EQ(out.upperSide, row.upper);
    EXPECT_EQ(out.endRun[0], row.end);
    EXPECT_EQ(out.lowerSide, row.lower);
    if (row.type == kCbHeng) {
      EXPECT_EQ(out.endRun[1], B({400, 100}, {385, 107}, {370, 114}, {355, 114}));
    }
  }
}

TEST_F(Outline, BrushEndsOfALastSegment) {
  density(30);
  CbRendererOutput out = Level(kCbGou, kCbLast).draw(CalDefaultStyle, 50);
  EXPECT_EQ(out.lowerSide, B({136, 129}, {211, 116}, {400, 115}, {410, 100}));
  EXPECT_EQ(out.upperSide, B({114, 84}, {211, 86}, {400, 100}, {410, 100}));
  EXPECT_EQ(out.startRun[0], B({136, 129}, {136, 129}, {114, 84}, {114, 84}));
  EXPECT_EQ(out.endRun[0], B({410, 100}, {410, 100}, {410, 100}, {410, 100}));

  out = Level(kCbHeng, kCbLast).draw(CalDefaultStyle, 50);
  EXPECT_EQ(out.upperSide, B({114, 84}, {201, 85}, {283, 84}, {370, 84}));
  EXPECT_EQ(out.lowerSide, B({114, 114}, {201, 115}, {283, 114}, {370, 114}));
  EXPECT_EQ(out.endRun[0], B({370, 84}, {380, 84}, {390, 92}, {400, 100}));
  EXPECT_EQ(out.endRun[1], B({400, 100}, {390, 107}, {380, 114}, {370, 114}));

  // Nothing to hook where the lower side ends on the centre line.
  out = Level(kCbGou, kCbLast).widths(100, 100, 100, 0).draw(CalDefaultStyle, 50);
  EXPECT_EQ(out.endRun[0], cb::straight({400, 100}, {400, 100}));

  // A hook keeps its tip when the last piece begins before the corner. The last quarter of a ring is no hook.
  const struct {
    const char* name;
    CbBezier centre;
    bool hasTip;
  } rows[] = {
      {"below a vertical", B({625, 648}, {600, 661}, {583, 631}, {566, 620}), true},
      {"right of a horizontal", B({760, 650}, {791, 610}, {754, 573}, {731, 542}), true},
      {"ring", B({700, 600}, {700, 545}, {655, 500}, {600, 500}), false},
      {"clockwise ring", B({600, 700}, {545, 700}, {500, 655}, {500, 600}), false},
  };
  for (const auto& [name, centre, hasTip] : rows) {
    out = Seg(kCbGou, kCbLast).ctrl(centre[0], centre[1], centre[2], centre[3]).draw(CalDefaultStyle, 50);
    EXPECT_EQ(out.upperSide[3] == out.lowerSide[3], hasTip) << name;
  }
}

TEST_F(Outline, TheStyleTableChoosesTheRenderer) {
  const auto rows = CbStyleRows();
  const auto rendererOf = [&](int style, int type) -> CbRenderer {
    for (const auto& row : rows) {
      if (row.style == style && row.strokeType == type) return row.renderer;
    }
    return nullptr;
  };
  EXPECT_EQ(rendererOf(18, kCbDian), &CalDefaultDian2);
  EXPECT_EQ(rendererOf(18, kCbHu), &CalDefaultStyle2);
  for (auto [style, type] : {std::pair{25, 1}, {17, 6}, {26, 6}, {24, 10}, {22, 1}, {1, 8}}) {
    EXPECT_EQ(rendererOf(style, type), nullptr) << style << ' ' << type;
  }

  CbBezier outline[kCbMaxOutline];
  uint16_t count = 77;
  Seg segment = Level(kCbHeng, kCbWhole);
  EXPECT_EQ(CalContour(segment.get(), 50, outline, &count, 18), 0);
  EXPECT_EQ(count, 4);
  EXPECT_EQ(CalContour(segment.get(), 50, outline, &count, 25), 0);
  EXPECT_EQ(count, 5);
  const CbRenderer claimsTooMuch = [](CbSegment*, int, CbRendererOutput* out) { return int{out->startRunCount = 9}; };
  EXPECT_EQ(DrawOutline(claimsTooMuch, segment.get(), 50, outline, &count), 1);
  EXPECT_EQ(count, 5);
}
