#include "engine/core/gestures/matcher.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>

#include "engine/core/gestures/loops.h"
#include "tests/support/keyboard_host.h"

namespace {

TEST(Gestures, DistancesNeedNoRoot) {
  const struct {
    VkPoint to;
    uint32_t units, eighths, fine;
  } kCases[] = {
      {{0, 0}, 0, 1, 0},
      {{3, 4}, 5, 39, 10239},
      {{0, -7}, 7, 56, 14336},
      {{200, 200}, 283, 2265, 580000},
      {{10000, 10000}, 14160, 65535, 29000000},
  };
  for (const auto& test : kCases) {
    EXPECT_EQ(_RN5Vk_PointDistanceApprox({0, 0}, test.to), test.units);
    EXPECT_EQ(_VkPoint_DistanceEighths({0, 0}, test.to), test.eighths);
    EXPECT_EQ(_VkPoint_DistanceFine({0, 0}, test.to), test.fine);
  }
  EXPECT_EQ(_RN5Vk_PointDistanceApprox({-32768, -32768}, {32767, 32767}), 65535);
}

TEST(Gestures, WaysCrossOnlyWhereTheyTurnedEnough) {
  const struct {
    VkPoint a, b, c, d;
    VkCrossing crossing;
  } kCases[] = {
      {{0, 0}, {100, 0}, {50, 50}, {50, -50}, kCrossBoth},
      {{0, 0}, {100, 0}, {200, 10}, {300, 40}, kCrossNever},  // hardly a bend
      {{0, 0}, {100, 0}, {100, 50}, {0, 50}, kCrossNever},    // never meet
      {{0, 0}, {100, 0}, {150, 90}, {60, 60}, kCrossNever},
      {{0, 0}, {100, 0}, {60, 90}, {50, 40}, kCrossNearD},
      {{0, 0}, {100, 0}, {200, 50}, {200, -50}, kCrossNearB},
  };
  for (const auto& test : kCases) {
    VkPoint at;
    EXPECT_EQ(_VkPoint_intersectionPoint(8 * 24, test.a, test.b, test.c, test.d, &at), test.crossing)
        << test.c.x << ", " << test.c.y;
  }
}

class GesturePath : public testing::Test {
 protected:
  struct Point {
    int16_t x, y;
    uint32_t time = 0;
  };
  std::string eventsOf(const std::vector<Point>& points) {
    constexpr int16_t kExitLine = -10;
    StartPath(path.get(), {points[0].x, points[0].y}, points[0].time, kExitLine);
    for (size_t i = 1; i < points.size(); ++i) ExtendPath(path.get(), {points[i].x, points[i].y}, points[i].time);
    EndPath(path.get());
    FindLoops(path.get(), 24);
    MergeEnd(path.get());
    std::string kinds;
    for (uint32_t i = 0; i < path->eventCount; ++i) kinds += static_cast<char>('0' + path->events[i].kind % 10);
    return kinds;
  }

  std::unique_ptr<VkPathState> path = std::make_unique<VkPathState>();
};

TEST_F(GesturePath, HasOnePointEveryFiveUnits) {
  eventsOf({{0, 0}, {3, 0}, {12, 0}, {12, 6}});
  ASSERT_EQ(path->count, 5u);
  EXPECT_EQ(path->points[2].at.x, 10);
  EXPECT_EQ(path->points[3].at.y, 3);
  EXPECT_EQ(path->points[4].at.y, 6);
  eventsOf(std::vector<Point>(100, {0, 0}));
  EXPECT_EQ(path->count, 1u);
  std::vector<Point> zigzag;
  for (int i = 0; i < 250; ++i) zigzag.push_back({static_cast<int16_t>(i % 2 * 240), 0});
  eventsOf(zigzag);
  EXPECT_EQ(path->overflow, 1);
}

TEST_F(GesturePath, KnowsWhatHappenedOnTheWay) {
  EXPECT_EQ(eventsOf({{0, 20}, {200, 20}}), "12");
  EXPECT_EQ(eventsOf({{0, 20}, {100, 20}, {100, 90}}), "132");  // a right angle
  EXPECT_EQ(path->points[path->events[1].index].at.x, 100);
  EXPECT_EQ(eventsOf({{0, 20}, {100, 20}, {200, 30}}), "12");  // hardly a bend
  EXPECT_EQ(eventsOf({{0, 20}, {100, 20}, {5, 20}}), "132");
  EXPECT_EQ(eventsOf({{0, 20, 0}, {90, 20, 100}, {110, 20, 600}, {200, 20, 700}}), "172");  // a rest
  EXPECT_EQ(eventsOf({{0, 20}, {90, 20, 100}, {95, 20, 1300}, {165, 20, 1890}, {200, 20, 2310}, {300, 20, 2400}}),
            "172")
      << "one that the finger leaves slowly";
  EXPECT_EQ(eventsOf({{0, 20}, {50, -30}, {100, 30}}), "19302");  // out of the keys and back
  EXPECT_GE(path->points[path->events[1].index].at.y, 0);
}

TEST_F(GesturePath, ATurnJustBeforeTheEndIsPartOfIt) {
  EXPECT_EQ(eventsOf({{0, 20}, {100, 20}, {100, 36}}), "16");
  EXPECT_LT(path->events[1].skipCost, 0.33f);
  EXPECT_EQ(eventsOf({{0, 20}, {100, 20}, {100, 50}}), "132");
}

// So wide that the finger's speed hardly changes.
TEST_F(GesturePath, AWideTurnIsALoop) {
  std::vector<Point> around;
  for (int i = 0; i <= 40; ++i) {
    const double angle = i * 0.1;
    around.push_back(
        {static_cast<int16_t>(100 + 60 * std::sin(angle)), static_cast<int16_t>(80 - 60 * std::cos(angle))});
  }
  EXPECT_EQ(eventsOf(around), "122");
  EXPECT_EQ(path->events[1].kind, kEventLoop);
}

TEST_F(GesturePath, KnowsHowQuicklyTheFingerMoves) {
  const struct {
    uint32_t duration;
    uint16_t speed;
  } kCases[] = {{0, 100}, {100, 175}, {400, 112}, {1000, 100}, {1250, 86}, {100000, 50}};
  for (const auto& test : kCases) {
    eventsOf({{0, 20}, {200, 20, test.duration}});
    EXPECT_EQ(path->speed, test.speed) << test.duration;
  }
}

class KeyMap : public testing::Test {
 protected:
  // A row of keys, each with its characters.
  bool setUp(const std::vector<std::u16string>& keys) {
    host = std::make_unique<KeyboardHost>(0x0709, [keys](RN5KDBInfo* kdb, uint32_t, uint16_t) {
      RN5Status status = RN5KDB_Load_SetProperties(kdb, 0, 0, 9, 7, 1000, 100, 1);
      for (size_t i = 0; i < keys.size() && status == kRn5Ok; ++i) {
        const uint16_t left = static_cast<uint16_t>(20 * i);
        status = RN5KDB_Load_AddKey(kdb, kNoKey, kTypeRegional, left, 0, left + 19, 99,
                                    static_cast<uint32_t>(keys[i].size()), Units(keys[i]));
      }
      return status;
    });
    EXPECT_EQ(host->status, kRn5Ok);
    return SetUpKeyMap(map.get(), host->buffer.get(), 9, 0);
  }

  std::unique_ptr<KeyboardHost> host;
  std::unique_ptr<VkKeyMap> map = std::make_unique<VkKeyMap>();
};

TEST_F(KeyMap, ASymbolBelongsToTheKeyThatShowsItFirst) {
  ASSERT_TRUE(setUp({u"xb", u"b", u"eé", u"É", u"A"}));
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'b'), 1u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'B'), 1u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, u'é'), 2u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, u'É'), 3u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'a'), 4u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'z'), kNoMapKey);
}

TEST_F(KeyMap, IsMadeAgainForOtherLettersOnTheSameKeys) {
  ASSERT_TRUE(setUp({u"e", u"a"}));
  ASSERT_TRUE(setUp({u"eé", u"a"}));
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, u'é'), 0u);
}

TEST_F(KeyMap, HasRoomFor300Symbols) {
  std::vector<std::u16string> keys(10);
  for (char16_t c = 0; c < 301; ++c) keys[c % 10] += static_cast<char16_t>(0x4E00 + c);
  EXPECT_FALSE(setUp(keys));
  EXPECT_FALSE(SetUpKeyMap(map.get(), host->buffer.get(), 9, 0));
}

}  // namespace
