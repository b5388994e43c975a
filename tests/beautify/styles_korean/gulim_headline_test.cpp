// The strokes of the Gulim and Headline hands. At density 50 and pen width 20, the pen reaches 10 pixels to either
// side.
#include "beautify/engine/renderers/services.h"
#include "beautify/engine/renderers/styles.h"
#include "tests/support/brush_strokes.h"

namespace {

using Gulim = BrushTest;
using Headline = BrushTest;

constexpr Family kGulim = {nullptr, CalKoreanGulim};

}  // namespace

TEST_F(Gulim, ShortStrokesAndDotsAreCapsules) {
  density(50);
  const std::vector capsule = {
      B({100, 110}, {90, 105}, {90, 95}, {100, 90}), B({100, 90}, {100, 90}, {200, 90}, {200, 90}),
      B({200, 90}, {210, 95}, {210, 105}, {200, 110}), B({200, 110}, {200, 110}, {100, 110}, {100, 110})};
  const auto level = [](int type) { return Seg(type).ctrl({100, 100}, {130, 100}, {160, 100}, {200, 100}); };
  EXPECT_EQ(level(kCbDian).widths(50, 50, 50, 50).outline(CalKoreanGulim, 20), capsule);
  EXPECT_EQ(level(kCbGou).length(39.9).outline(CalKoreanGulim, 20), capsule);
  EXPECT_NE(level(kCbGou).length(40).outline(CalKoreanGulim, 20), capsule);

  // Without a length it is a square; a ring, which has one, keeps only its flat sides.
  for (const double none : {0.0, 0.00009, -0.00009}) {
    EXPECT_EQ(level(kCbShu).length(none).outline(CalKoreanGulim, 20), level(kCbShu).outline(CalKoreanDotContour, 20));
  }
  int pieces = 0;
  Seg ring = Seg(kCbDian).ctrl({50, 50}, {90, 50}, {50, 90}, {50, 50}).flags(0x3305);
  ring.draw(CalKoreanGulim, 20, &pieces);
  EXPECT_EQ(pieces, 2);
  EXPECT_EQ(ring.flagsNow(), 5);
}

TEST_F(Gulim, LongStrokesHaveRoundOpenEnds) {
  density(50);
  const ShapeCase cases[] = {
      {kCbHeng,
       kCbWhole,
       300,
       {B({1009, 1009}, {1004, 1004}, {1004, 994}, {1009, 989})},
       {B({1289, 989}, {1294, 994}, {1294, 1004}, {1289, 1009})}},
      {kCbHeng,
       kCbFirst,
       300,
       {B({1000, 1010}, {1000, 1005}, {1004, 994}, {1009, 989})},
       {B({1290, 990}, {1290, 990}, {1280, 1009}, {1280, 1009})}},
      {kCbHeng,
       kCbMiddle,
       300,
       {B({1010, 1010}, {1010, 1010}, {1010, 990}, {1010, 990})},
       {B({1290, 990}, {1290, 990}, {1290, 1010}, {1290, 1010})}},
      {kCbHeng,
       kCbLast,
       300,
       {B({1010, 1010}, {1010, 1010}, {1010, 990}, {1010, 990})},
       {B({1290, 989}, {1295, 994}, {1295, 1004}, {1290, 1009})}},
  };
  ExpectShapes(kGulim, cases);
}

TEST_F(Headline, ShortStrokesAndDotsAreBandsWithSquareEnds) {
  density(50);
  const std::vector band = {
      B({100, 108}, {100, 108}, {100, 92}, {100, 92}), B({100, 92}, {120, 93}, {140, 94}, {160, 96}),
      B({160, 96}, {160, 96}, {160, 104}, {160, 104}), B({160, 104}, {140, 105}, {120, 106}, {100, 108})};
  const auto level = [](int type) {
    return Seg(type).ctrl({100, 100}, {110, 90}, {140, 90}, {160, 100}).widths(100, 0, 0, 50);
  };
  EXPECT_EQ(level(kCbDian).outline(CalKoreanHeadline, 20), band);
  EXPECT_EQ(level(kCbShu).length(19.9).outline(CalKoreanHeadline, 20), band);
  EXPECT_EQ(level(kCbShu).length(20).outline(CalKoreanHeadline, 20), level(kCbShu).outline(CalDefaultStyle2, 20));
  // A stroke without a length is short for a pen without width, too.
  EXPECT_EQ(level(kCbShu).length(0).outline(CalKoreanHeadline, 0), level(kCbDian).outline(CalKoreanHeadline, 0));
}
