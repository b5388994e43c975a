#include "engine/core/gestures/matcher.h"

#include <gtest/gtest.h>

#include <memory>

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
  EXPECT_EQ(eventsOf({{0, 20}, {50, -30}, {100, 30}}), "19302");                            // out of the keys and back
  EXPECT_GE(path->points[path->events[1].index].at.y, 0);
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
  ASSERT_TRUE(setUp({u"xb", u"b", u"eé", u"É"}));
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'b'), 1u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'B'), 1u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, u'é'), 2u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, u'É'), 3u);
  EXPECT_EQ(_VkKeyboard_KeyOfChar(*map, 'z'), kNoMapKey);
}

TEST_F(KeyMap, HasRoomFor300Symbols) {
  std::vector<std::u16string> keys(10);
  for (char16_t c = 0; c < 301; ++c) keys[c % 10] += static_cast<char16_t>(0x4E00 + c);
  EXPECT_FALSE(setUp(keys));
  EXPECT_FALSE(SetUpKeyMap(map.get(), host->buffer.get(), 9, 0));
}

}  // namespace
