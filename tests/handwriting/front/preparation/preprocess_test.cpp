// What the scan finds out of strokes, for a page, a line and a character.
#include "handwriting/front/preparation/preprocess.h"

#include <gtest/gtest.h>

#include "handwriting/ground/engine_state.h"
#include "tests/support/hwr_image.h"
#include "tests/support/ink_builder.h"

namespace {

class Preprocess : public testing::Test {
 protected:
  void open(uint16_t language, uint16_t recogKind, Ink ink) {
    ASSERT_EQ(engine_.load(HwrImage(language).bytes()), kHwrOk);
    ink_ = std::move(ink);
    HwrEngineState& state = *static_cast<HwrEngineState*>(engine_.block());
    state.inkPoints = ink_.data();
    state.inkPointCount = static_cast<uint16_t>(ink_.pairs() - 1);  // without the end pair
    state.recogKind = recogKind;
    state_ = &state;
    hcrInitPrepPageInfo(&page_, state_);
  }

  HwrEngine engine_{1965328};
  HwrEngineState* state_ = nullptr;
  Ink ink_;
  HcrPrepPageInfo page_;
};

TEST_F(Preprocess, DescribesStrokes) {
  // Two upright strokes, a flat one far to the right, a tap next to it.
  open(0, 0,
       Ink()
           .line(10, 100, 10, 200)
           .up()
           .line(50, 100, 50, 220)
           .up()
           .line(90, 150, 150, 160)
           .up()
           .point(155, 155)
           .up()
           .end());
  ASSERT_EQ(hcrPreprocPage(&page_), 0);
  ASSERT_EQ(page_.page.strokeCount, 4);
  EXPECT_EQ(page_.lineEnd[0], 4);

  const HcrStrokeInfo& flat = page_.page.strokes[2];
  EXPECT_EQ(std::vector<int>({flat.x0, flat.x1, flat.y0, flat.y1}), std::vector<int>({90, 150, 150, 160}));
  EXPECT_EQ(flat.w, 61);
  EXPECT_EQ(flat.h, 11);
  EXPECT_EQ(flat.cx, 120);
  EXPECT_EQ(flat.pageFirstPoint, 11 + 1 + 13 + 1);
  EXPECT_EQ(flat.firstY, 150);
  EXPECT_EQ(flat.lastY, 160);
  const HcrStrokeInfo& tap = page_.page.strokes[3];
  EXPECT_EQ(tap.w, 1);
  EXPECT_EQ(tap.lastX, 155);

  const HcrStrokeStats& stats = state_->pageStats;
  EXPECT_EQ(stats.avgTallH, (101 + 121) / 2);
  EXPECT_EQ(stats.avgWideW, 61);
  EXPECT_EQ(stats.avgGap, (40 + 5) / 2);  // the gap between the first two strokes doesn't count
}

TEST_F(Preprocess, RefusesStrokesWithoutPointsAndTooMany) {
  const auto strokes = [](int count) {
    Ink ink;
    for (int i = 0; i < count; ++i) ink.point(i, i).up();
    return ink.end();
  };
  open(0, 0, strokes(767));
  EXPECT_EQ(hcrPreprocPage(&page_), 0);
  open(0, 0, strokes(768));
  EXPECT_EQ(hcrPreprocPage(&page_), kHcrTooManyStrokes);
  open(0, 0, Ink().point(1, 1).up().up().end());
  EXPECT_EQ(hcrPreprocPage(&page_), kHcrEmptyStroke);
}

TEST_F(Preprocess, ALineHasItsOwnPointsAndSizes) {
  open(0, 2, Ink().line(10, 100, 10, 200).up().line(50, 300, 50, 340).up().line(90, 300, 90, 500).up().end());
  ASSERT_EQ(hcrPreprocPage(&page_), 0);
  page_.lineEnd[0] = 1;  // the first stroke is a line of its own, then comes one stroke, then the rest
  page_.lineEnd[1] = 2;
  HcrPrepLineInfo line;
  hcrInitPrepLineInfo(&line, page_, 1, PageSplit::kPrimary, state_);
  EXPECT_EQ(line.line.points, page_.page.points + 2 * 12);
  EXPECT_EQ(line.line.pointCount, 5 + 1);
  EXPECT_EQ(line.line.strokes[0].lineFirstPoint, 0);

  // The page's sizes are taken from here to the end of the page, the line's from its own stroke.
  ASSERT_EQ(hcrPrepUpdateSegParam(&line, page_), 0);
  EXPECT_EQ(state_->pageStats.tallCount, 2);
  EXPECT_EQ(line.line.strokeCount, 1);
  ASSERT_EQ(hcrPreprocLine(&line), 0);
  EXPECT_EQ(line.out.strokeCount, 1);
  EXPECT_EQ(line.lineStats.avgTallH, 41);
  EXPECT_EQ(line.out.strokes[0].lineFirstPoint, 0);
}

}  // namespace
