// Hooks at the ends of strokes, and the other work on raw ink.
#include "beautify/engine/points/hooks.h"

#include "tests/support/cb_engine.h"

namespace {

using Points = std::vector<CbPoint>;

constexpr CbPoint kUp = kCbStrokeEnd;

// Hands the ink over at its exact size and returns the list that an operation writes.
template <typename Operation>
Points Written(const Points& ink, Operation operation, int expected = 0) {
  std::unique_ptr<CbPoint[]> copy(new CbPoint[ink.size()]);
  std::copy(ink.begin(), ink.end(), copy.get());
  Points out(kCbMaxPoints);
  uint16_t count = 0;
  EXPECT_EQ(operation(copy.get(), static_cast<int>(ink.size()), out.data(), &count), expected);
  out.resize(count);
  return out;
}

// Level points 10 apart from x = 10 on.
Points Level(int lastX) {
  Points points;
  for (int x = 10; x <= lastX; x += 10) points.push_back({static_cast<uint16_t>(x), 0});
  return points;
}

Points Joined(std::initializer_list<Points> parts) {
  Points all;
  for (const Points& part : parts) all.insert(all.end(), part.begin(), part.end());
  return all;
}

TEST(Hooks, AreCutOffAtBothEnds) {
  const Points head = {{30, 10}, {20, 5}}, tail = {{320, 5}, {310, 10}};
  const struct {
    const char* name;
    Points ink, left;
  } cases[] = {
      {"straight", Level(330), Level(330)},
      {"at the start", Joined({head, Level(330)}), Level(330)},
      {"at the end", Joined({Level(330), tail}), Level(330)},
      {"at both ends", Joined({head, Level(330), tail}), Level(330)},
      {"of a stroke 250 long", Joined({head, Level(240)}), Joined({head, Level(240)})},
      {"back on the same line", Joined({{{30, 0}, {20, 0}}, Level(330)}), Joined({{{30, 0}, {20, 0}}, Level(330)})},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    EXPECT_EQ(Written(Joined({c.ink, {kUp}}), CbeRemoveHookAtHeadAndTail), Joined({c.left, {kUp}}));
    EXPECT_EQ(Written(c.ink, CbeRemoveHookAtHeadAndTail), Joined({c.left, {kUp}})) << "without a mark";
  }
  EXPECT_EQ(Written({kUp, {5, 5}, kUp, kCbListEnd}, CbeRemoveHookAtHeadAndTail), (Points{kUp, {5, 5}, kUp, kUp}));

  Points line = Level(50);
  RemoveElementAt(line.data(), 2, 1, 5);
  RemoveElementAt(line.data(), 2, 5, 5);
  EXPECT_EQ(line, Level(50));
  RemoveElementAt(line.data(), 1, 2, 5);
  EXPECT_EQ(line[1], (CbPoint{40, 0}));
}

TEST(Hooks, GapsAreFilledStraight) {
  Engine engine;
  engine.state().pixelDensity = 0;  // has no part in it
  const auto direct = [](CbPoint* p, int n, CbPoint* out, uint16_t* count) {
    return InterpolatePointsDirect(p, n, 0, out, count);
  };
  EXPECT_EQ(Written({{0, 0}, {9, 0}, kUp}, direct), (Points{{0, 0}, {4, 0}, {9, 0}, {13, 4}, kUp}));
  EXPECT_EQ(Written({{7, 7}, kUp, kUp}, direct), (Points{{7, 7}, {11, 11}, kUp}));
  const Points far = Written({{0, 0}, {1000, 500}}, direct);
  ASSERT_EQ(far.size(), 251u);
  EXPECT_EQ(far[100], (CbPoint{400, 200}));

  float scale = 0;
  const auto enlarged = [&](CbPoint* p, int n, CbPoint* out, uint16_t* count) {
    return PreProc2(p, n, 0, &scale, out, count);
  };
  EXPECT_EQ(Written({{0, 0}, {9, 0}, kUp}, enlarged).size(), 5u);
  EXPECT_EQ(scale, 0);
  scale = 1;
  EXPECT_EQ(Written({{0, 0}, {9, 0}, kUp}, enlarged), (Points{{0, 0}, {4, 0}, {8, 0}, {12, 0}, {18, 0}, kUp}));
  EXPECT_EQ(scale, 2);
  EXPECT_EQ(CbPoolTop(), 0);
  cb_malloc(kCbPoolSize);
  EXPECT_TRUE(Written({{0, 0}, {9, 0}, kUp}, enlarged, 1).empty());
  EXPECT_EQ(scale, 1);

  Points twice(3);
  uint16_t count;
  const CbPoint ink[] = {{10, 20}, kUp};
  ScalePointList(ink, 2, 2, twice.data(), &count);
  EXPECT_EQ(twice, (Points{{20, 40}, kUp, kCbListEnd}));
  EXPECT_EQ(count, 2);
}

TEST(Hooks, ARingGoesOnByOnePoint) {
  const auto ring = [](int degrees, int from = 0) {
    const Ink ink = Ink().arc(500, 500, 100, from, from + degrees);
    const CbPoint* p = reinterpret_cast<const CbPoint*>(ink.words().data());
    return Points(p, p + ink.pairs());
  };
  const struct {
    const char* name;
    Points stroke;
    bool grows;
  } cases[] = {
      {"closed", ring(355), true},
      {"closed on the way up", ring(355, 185), true},
      {"open", ring(300), false},
      {"three points", {{0, 0}, {90, 0}, {0, 0}}, false},
      {"three different points", {{0, 0}, {90, 0}, {90, 0}, {0, 0}}, false},
      {"there and back", {{0, 0}, {40, 0}, {90, 0}, {40, 0}, {0, 0}}, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Points stroke = c.stroke;
    const int words = static_cast<int>(2 * stroke.size());
    stroke.push_back({1, 1});
    int now = 0;
    AddExtraPoints(stroke.data(), words, &now, 100);
    EXPECT_EQ(now, c.grows ? words + 2 : words);
    if (!c.grows) continue;
    const CbPoint last = stroke[stroke.size() - 2], added = stroke.back();
    EXPECT_NEAR(cb::distance(last, added), 15, 1);
    EXPECT_GT(cb::distance(stroke[stroke.size() - 3], added), 20) << "not back";
    EXPECT_NEAR(cb::distance(added, {500, 500}), 100, 3) << "on round the ring";
  }
}

TEST(Hooks, TurnsOfAPolygon) {
  const uint16_t left = static_cast<uint16_t>(-10);
  float turn[2], length[3];
  Vector2f bisector[2];
  GetRotateAngleAndLengthOfBezier(turn, length, bisector, {{{left, 0}, {20, 0}, {20, 40}, {left, 40}}});
  for (int i = 0; i < 3; ++i) EXPECT_FLOAT_EQ(length[i], i == 1 ? 40 : 30);
  for (int i = 0; i < 2; ++i) {
    EXPECT_NEAR(turn[i], -1.5708, 0.0001);
    EXPECT_NEAR(bisector[i].x, i == 0 ? 0.7071 : -0.7071, 0.0001);
    EXPECT_NEAR(bisector[i].y, 0.7071, 0.0001);
  }
}

}  // namespace
