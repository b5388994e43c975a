// The Latin hands, shape by shape. The lines are tested on sides handed in, so that a pixel tells which point is wrong.
#include "beautify/engine/renderers/latin.h"

#include "beautify/engine/renderers/services.h"
#include "tests/support/seg_builder.h"

namespace {

constexpr CbBezier kCentre = {{{100, 300}, {311, 407}, {529, 533}, {750, 610}}};
constexpr CbBezier kUpper = {{{110, 283}, {321, 390}, {539, 516}, {760, 593}}};
constexpr CbBezier kLower = {{{90, 317}, {301, 424}, {519, 550}, {740, 627}}};
constexpr int kPen = 53;

class Latin : public testing::Test {
 protected:
  Latin() { engine.state().pixelDensity = 37; }
  static Seg segment(int type, int location) {
    return Seg(type, location)
        .ctrl(kCentre[0], kCentre[1], kCentre[2], kCentre[3])
        .length(cb::distance(kCentre[0], kCentre[3]));
  }
  Engine engine;
};

struct Shape {
  std::vector<CbBezier> startRun;
  CbBezier upperSide, endRun, lowerSide;
};

void ExpectShape(const CbRendererOutput& out, const Shape& shape) {
  ASSERT_EQ(out.startRunCount, shape.startRun.size());
  ASSERT_EQ(out.endRunCount, 1);
  for (size_t i = 0; i < shape.startRun.size(); ++i) EXPECT_EQ(out.startRun[i], shape.startRun[i]) << i;
  EXPECT_EQ(out.upperSide, shape.upperSide);
  EXPECT_EQ(out.endRun[0], shape.endRun);
  EXPECT_EQ(out.lowerSide, shape.lowerSide);
}

TEST_F(Latin, LinesFromTheirSides) {
  struct {
    const char* name;
    int (*draw)(CbSegment*, double, const CbBezier&, const CbBezier&, CbRendererOutput*);
    int location, flags;
    Shape shape;
  } const cases[] = {
      {"printed, whole",
       cb::drawHandPrintedLine,
       kCbWhole,
       0,
       {{{{{107, 325}, {86, 304}, {100, 300}, {127, 291}}}},
        {{{127, 291}, {326, 393}, {533, 511}, {741, 586}}},
        {{{741, 586}, {762, 603}, {756, 622}, {721, 620}}},
        {{{107, 325}, {306, 427}, {513, 545}, {721, 620}}}}},
      {"printed, last",
       cb::drawHandPrintedLine,
       kCbLast,
       0,
       {{{{{90, 317}, {90, 317}, {110, 283}, {110, 283}}}},
        {{{110, 283}, {315, 387}, {527, 509}, {741, 586}}},
        {{{741, 586}, {771, 607}, {765, 625}, {721, 620}}},
        {{{90, 317}, {295, 421}, {507, 543}, {721, 620}}}}},
      {"italic, whole",
       cb::drawItalicLine,
       kCbWhole,
       0,
       {{{{{98, 321}, {95, 319}, {115, 285}, {118, 287}}}},
        {{{118, 287}, {323, 391}, {536, 513}, {750, 589}}},
        {{{750, 589}, {750, 610}, {733, 624}, {730, 623}}},
        {{{98, 321}, {303, 425}, {516, 547}, {730, 623}}}}},
      {"italic, whole, down",
       cb::drawItalicLine,
       kCbWhole,
       kCbDown,
       {{{{{98, 321}, {93, 318}, {91, 322}, {88, 327}}},
         {{{88, 327}, {88, 327}, {83, 269}, {83, 269}}},
         {{{83, 269}, {83, 269}, {118, 287}, {118, 287}}}},
        {{{118, 287}, {323, 391}, {536, 513}, {750, 589}}},
        {{{750, 589}, {750, 610}, {733, 624}, {730, 623}}},
        {{{98, 321}, {303, 425}, {516, 547}, {730, 623}}}}},
      {"italic, last, down",
       cb::drawItalicLine,
       kCbLast,
       kCbDown,
       {{{{{90, 317}, {90, 317}, {110, 283}, {110, 283}}}},
        {{{110, 283}, {318, 388}, {533, 512}, {750, 589}}},
        {{{750, 589}, {750, 610}, {733, 624}, {730, 623}}},
        {{{90, 317}, {298, 422}, {513, 546}, {730, 623}}}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Seg seg = segment(kCbLine, c.location).flags(c.flags);
    CbRendererOutput out = {};
    EXPECT_EQ(c.draw(seg.get(), cb::penDistance(kPen), kUpper, kLower, &out), c.shape.startRun.size() + 3);
    ExpectShape(out, c.shape);
    EXPECT_EQ(seg.flagsNow(), c.flags | c.shape.startRun.size() << 12 | 1 << 8);
  }
}

// At this density, a pen of 62 reaches 20 pixels from the middle of a dot.
TEST_F(Latin, Dots) {
  Seg tap = Seg(kCbDian, kCbWhole).ctrl({1000, 3000}, {1000, 3000}, {1000, 3000}, {1000, 3000});
  struct {
    const char* name;
    CbRenderer draw;
    Seg seg;
    int penWidth;
    Shape shape;
  } cases[] = {
      {"capsule",
       CalHandPrintedCapsuleDian,
       segment(kCbDian, kCbFirst),
       kPen,
       {{{{{91, 317}, {78, 300}, {86, 282}, {108, 282}}}},
        {{{108, 282}, {108, 282}, {758, 592}, {758, 592}}},
        {{{758, 592}, {771, 609}, {763, 627}, {741, 627}}},
        {{{91, 317}, {91, 317}, {741, 627}, {741, 627}}}}},
      {"a line too short for round ends is a capsule",
       CalHandPrintedLine,
       segment(kCbLine, kCbWhole).length(150),
       kPen,
       {{{{{91, 317}, {78, 300}, {86, 282}, {108, 282}}}},
        {{{108, 282}, {108, 282}, {758, 592}, {758, 592}}},
        {{{758, 592}, {771, 609}, {763, 627}, {741, 627}}},
        {{{91, 317}, {91, 317}, {741, 627}, {741, 627}}}}},
      {"round, at the corner of the area",
       CalHandPrintedDian,
       Seg(kCbDian, kCbWhole).ctrl({12, 7}, {12, 7}, {12, 7}, {12, 7}),
       62,
       {{{{{0, 0}, {10, 0}, {22, 0}, {32, 0}}}},
        {{{32, 0}, {42, 10}, {42, 17}, {32, 27}}},
        {{{32, 27}, {22, 37}, {10, 37}, {0, 27}}},
        {{{0, 0}, {0, 10}, {0, 17}, {0, 27}}}}},
      {"diamond",
       CalItalicDian,
       tap,
       62,
       {{{{{960, 3000}, {985, 2985}, {985, 2985}, {1000, 2960}}}},
        {{{1000, 2960}, {1025, 2975}, {1025, 2975}, {1040, 3000}}},
        {{{1040, 3000}, {1025, 3025}, {1025, 3025}, {1000, 3040}}},
        {{{960, 3000}, {990, 3010}, {990, 3010}, {1000, 3040}}}}},
      {"nib stroke",
       CalItalicDian,
       segment(kCbDian, kCbFirst),
       kPen,
       {{{{{86, 311}, {86, 311}, {113, 288}, {113, 288}}}},
        {{{113, 288}, {272, 370}, {597, 532}, {762, 599}}},
        {{{762, 599}, {762, 599}, {737, 620}, {737, 620}}},
        {{{86, 311}, {245, 393}, {570, 555}, {737, 620}}}}},
      {"level nib stroke",
       CalItalicNibDian,
       Seg(kCbDian, kCbFirst).ctrl({100, 300}, {200, 300}, {300, 300}, {400, 300}),
       kPen,
       {{{{{90, 308}, {90, 308}, {109, 291}, {109, 291}}}},
        {{{109, 291}, {184, 291}, {334, 291}, {409, 291}}},
        {{{409, 291}, {409, 291}, {390, 308}, {390, 308}}},
        {{{90, 308}, {165, 308}, {315, 308}, {390, 308}}}}},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    int beziers = 0;
    ExpectShape(c.seg.draw(c.draw, c.penWidth, &beziers), c.shape);
    EXPECT_EQ(beziers, 4);
  }

  const CbRendererOutput drop = tap.draw(CalRoundHandDian, 62);
  EXPECT_EQ(drop.startRun[0], (CbBezier{{{1042, 2957}, {1055, 2965}, {1044, 2997}, {1021, 3021}}}));
  EXPECT_EQ(drop.endRun[0][0], (CbPoint{964, 3035}));
  EXPECT_EQ(drop.lowerSide, (CbBezier{{{1042, 2957}, {1029, 2949}, {1000, 2970}, {976, 2993}}}));
}

// A dot of its own has the hand's shape while it is short; inside a stroke it is the common bar.
TEST_F(Latin, DotsBySizeAndPlace) {
  const std::vector<CbPoint> seven(7, {400, 400}), eight(8, {400, 400});
  struct {
    CbRenderer dot;
    int location;
    std::vector<CbPoint> raw;
    CbRenderer expected;
  } const cases[] = {
      {CalHandPrintedDian, kCbWhole, seven, CalHandPrintedRoundDian},
      {CalHandPrintedDian, kCbWhole, eight, CalHandPrintedCapsuleDian},
      {CalHandPrintedDian, kCbMiddle, seven, CalDefaultDian},
      {CalItalicDian, kCbWhole, seven, CalItalicDiamondDian},
      {CalItalicDian, kCbWhole, eight, CalItalicNibDian},
      {CalItalicDian, kCbMiddle, seven, CalDefaultDian},
      {CalRoundHandDian, kCbLast, eight, CalDefaultDian},
  };
  for (const auto& c : cases) {
    Seg seg = segment(kCbDian, c.location).raw(c.raw);
    EXPECT_EQ(seg.outline(c.dot, kPen), seg.outline(c.expected, kPen)) << &c - cases;
  }
}

TEST_F(Latin, NothingWithoutALength) {
  for (CbRenderer line : {CalHandPrintedLine, CalHandPrintedCapsuleDian, CalItalicLine, CalRoundHandLine}) {
    Seg seg = segment(kCbLine, kCbWhole).length(0.00009).flags(0x1F33);
    int result = 0;
    const CbRendererOutput out = seg.draw(line, kPen, &result);
    EXPECT_EQ(result, -1);
    EXPECT_EQ(out.startRunCount + out.endRunCount, 0);
    EXPECT_EQ(seg.flagsNow(), 0x0F33);
  }
}

}  // namespace
