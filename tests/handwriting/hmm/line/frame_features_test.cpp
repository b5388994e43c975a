// The numbers that describe a line point by point.
#include "handwriting/hmm/line/frame_features.h"

#include <gtest/gtest.h>

#include <vector>

#include "tests/support/european_line.h"

namespace {

HcrLineRect RectOf(int bottom, int right) {
  return {static_cast<int16_t>(bottom), 0, static_cast<int16_t>(right), 0, 0, 0};
}

TEST(FrameFeatures, AnglesHaveTwoUnits) {
  struct Row {
    float y, x, angle;
  };
  const Row rows[] = {{1, 1, 450}, {1, -1, 135}, {0, -2, 180}, {0, 2, 0}, {3, 0, 90}, {-3, 0, -90}, {-1, 1, -450}};
  for (const Row& row : rows) EXPECT_EQ(HwrHmmAtan2(row.y, row.x), row.angle) << row.y << " " << row.x;
}

// A dash and a dot: what the measures are before they are brought to one scale.
TEST(FrameFeatures, MeasureThePen) {
  std::vector<HmmPoint> points = {{0, 5}, {6, 5}, {12, 5}, {18, 5}, {24, 5}, kStrokeEnd, {12, 0}, kStrokeEnd, kInkEnd};
  std::vector<HmmPoint> dense;
  for (uint16_t x = 0; x <= 24; ++x) dense.push_back({x, 5});
  dense.insert(dense.end(), points.begin() + 5, points.end());
  const HmmFeatureInk ink{points.data(), static_cast<int>(points.size()), dense.data(), static_cast<int>(dense.size())};
  EuropeanBlock block;
  std::vector<int32_t> values(6 * kFeatures);
  auto* frames = reinterpret_cast<HmmFrame*>(values.data());
  ASSERT_TRUE(MeasureFrames(ink, RectOf(5, 24), FeatureSettingsFor(10), block.stack(), frames));
  for (int i = 0; i < 5; ++i) {
    const std::vector<int32_t> pen(frames[i], frames[i] + 10);
    EXPECT_EQ(pen, (std::vector<int32_t>{6, 0, 0, 5, 127, 0, 0, -127, 0, 8})) << i;
  }
  const std::vector<int32_t> dot(frames[5], frames[5] + 10);
  EXPECT_EQ(dot, std::vector<int32_t>(10, 0));
  EXPECT_NE(frames[5][17], 0);  // but there is writing below it
}

TEST(FrameFeatures, ALineCanBeTooHigh) {
  const std::vector<HmmPoint> points = {{0, 0}, {5, 3}, {9, 9}, kStrokeEnd, kInkEnd};
  const HmmFeatureInk ink{points.data(), 5, points.data(), 5};
  EuropeanBlock block;
  std::vector<float> out(3 * kFeatures);
  EXPECT_EQ(ObserveLine(ink, RectOf(256, 9), FeatureSettingsFor(10), block.stack(), out.data()), 3);
  EXPECT_EQ(ObserveLine(ink, RectOf(257, 9), FeatureSettingsFor(10), block.stack(), out.data()), 0);
}

}  // namespace
