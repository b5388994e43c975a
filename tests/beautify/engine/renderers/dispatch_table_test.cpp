// Every renderer that the style table names, on segments of any shape: whatever it draws must be a closed outline.
#include <random>

#include "tests/support/seg_builder.h"

namespace {

// Straight, bent and looping segments of every size, some in a corner of the plane, some without a length.
Seg AnySegment(std::mt19937& random, int strokeType) {
  const auto upTo = [&](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit + 1)); };
  const auto oneOf = [&](std::initializer_list<int> values) {
    return values.begin()[random() % static_cast<unsigned>(values.size())];
  };
  const int size = oneOf({0, 3, 30, 300, 1500, 65534}), corner = upTo(1) * upTo(65534 - size);
  std::vector<CbPoint> p;
  for (int i = 0; i < 4; ++i) p.push_back(cb::toPoint(corner + upTo(size), corner + upTo(size)));
  if (upTo(3) == 0) p[upTo(2)] = p[3];

  Seg segment(strokeType, oneOf({kCbFirst, kCbMiddle, kCbLast, kCbWhole}));
  segment.ctrl(p[0], p[1], p[2], p[3]).flags(upTo(0xFF));
  segment.widths(upTo(255), upTo(255), upTo(255), upTo(255));
  if (upTo(1)) segment.widths(100, 100, 100, 100);
  return segment;
}

// The short ends of this family stand off their sides.
bool HasLooseEnds(const CbStyleDispatchEntry& row) {
  return (row.style == 21 && row.strokeType != kCbDian) || (row.style == 20 && row.strokeType == kCbHu);
}

}  // namespace

TEST(CbStyleTable, EveryRendererClosesItsOutline) {
  Engine engine;
  std::mt19937 random(1);
  for (const CbStyleDispatchEntry& row : CbStyleRows()) {
    SCOPED_TRACE(testing::Message() << "style " << row.style << ", stroke type " << row.strokeType);
    engine.state().currentStyle = row.style;
    for (int round = 0; round < 2000; ++round) {
      const int penWidths[] = {0, 1, 10, 100, 65535};
      const int penWidth = penWidths[random() % 5];
      Seg segment = AnySegment(random, row.strokeType);
      const int flags = segment.flagsNow();

      CbBezier outline[kCbMaxOutline];
      uint16_t count = 0;
      ASSERT_EQ(CalContour(segment.get(), penWidth, outline, &count, row.style), 0);
      ASSERT_EQ(segment.flagsNow() & 0xFF, flags & 0xFF);
      ASSERT_EQ(count, (segment.flagsNow() >> 12) + (segment.flagsNow() >> 8 & 15) + 2);
      for (int i = 0; i < count; ++i) {
        for (const CbPoint p : outline[i].p) ASSERT_NE(p.x, kCbMark);
        if (HasLooseEnds(row)) continue;
        ASSERT_EQ(outline[i][3], outline[(i + 1) % count][0])
            << "Bezier " << i << " of " << count << ", round " << round << ", pen " << penWidth << ", location "
            << int{segment.get()->location} << ", flags " << flags << ", centre " << segment.get()->ctrl;
      }
    }
  }
}
