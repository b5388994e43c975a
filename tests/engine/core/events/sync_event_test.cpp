// Events are short enough to be written out.
#include "engine/core/events/sync_event.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <vector>

namespace {

using Event = std::vector<uint8_t>;

RN5Status Read(const Event& event, RN5SyncEventRecord* record) {
  return RN5_SYNC_ConvertEventToStruct(event.data(), static_cast<uint32_t>(event.size()), record);
}

Event Filled(Event head, size_t size) {
  head.resize(size, 1);
  return head;
}

TEST(SyncEvent, IsRefusedWhenItsSizeIsNotThatOfItsFields) {
  const struct {
    Event event;
    RN5Status status;
  } kCases[] = {
      {Filled({22, 133, 65}, 133), kRn5EventFieldLimit},
      {Filled({22, 22, 74}, 22), kRn5EventSize},  // neither as long as it says nor as it may be
      {Filled({100, 30, 0, 0, 0, 0, 0, 0, 245}, 30), kRn5EventSize},
      {Filled({100, 250, 0, 0, 0, 0, 0, 0, 241}, 250), kRn5EventFieldLimit},
      {Filled({22, 131, 64}, 131), kRn5Ok},
      {Filled({22, 131, 64}, 130), kRn5EventSize},  // cut short
      {Filled({23, 17}, 17), kRn5EventSize},
      {Filled({23, 18}, 18), kRn5Ok},
      {Filled({26, 10}, 10), kRn5EventSize},
      {Filled({26, 12}, 12), kRn5Ok},  // with more than is known of it
      {Filled({80, 5}, 5), kRn5EventSize},
      {{20, 2}, kRn5EventFieldLimit},
      {{60, 2}, kRn5EventFieldLimit},
      {{40, 1}, kRn5EventSize},
      {{40, 2}, kRn5Ok},
      {{40}, kRn5OutOfRange},
      {{7, 2}, kRn5EventSize},
  };
  for (const auto& c : kCases) {
    RN5SyncEventRecord record = {};
    EXPECT_EQ(Read(c.event, &record), c.status) << int{c.event[0]} << " of " << c.event.size();
  }
}

TEST(SyncEvent, BringsTextsAndNumbersBack) {
  RN5SyncEventRecord record = {};
  record.type = kSyncSupport;
  for (uint16_t unit : {u'a', u'\u00E9', u'\uD55C', u'\0'}) record.text[record.textLength++] = unit;
  Event event(kMaxSyncEvent);
  uint32_t size = 0;
  EXPECT_EQ(RN5_SYNC_ConvertStructToEvent(&record, event.data(), kMaxSyncEvent - 1, &size), kRn5OutOfRange);
  ASSERT_EQ(RN5_SYNC_ConvertStructToEvent(&record, event.data(), kMaxSyncEvent, &size), kRn5Ok);
  event.resize(size);
  EXPECT_EQ(std::count(event.begin() + 9, event.end(), 'a'), 0) << "it can't be read at a glance";
  RN5SyncEventRecord back = {};
  ASSERT_EQ(Read(event, &back), kRn5Ok);
  EXPECT_EQ(std::vector<uint16_t>(back.text, back.text + back.textLength),
            std::vector<uint16_t>(record.text, record.text + record.textLength));

  for (float value : {0.0f, 1.0f, -2.5f, 0.1f, 3e-20f, 7e30f, std::numeric_limits<float>::max()}) {
    uint8_t bytes[kFloat5Size];
    float read = 0;
    _RN5PackFloat5(bytes, 0, value);
    EXPECT_EQ(_RN5_ReadBigEndianFloat(bytes, 0, &read), kFloat5Size);
    EXPECT_NEAR(read / (value == 0 ? 1 : value), value == 0 ? 0 : 1, 1e-6) << value;
  }
}

TEST(SyncEvent, ChangesBetweenAddedAndSetCounts) {
  Event events = {21, 2, 23, 3, 0, 40, 2};
  const uint32_t size = static_cast<uint32_t>(events.size());
  EXPECT_EQ(RN5_SYNC_ConvertEventsFromAdditiveToNonAdditive(events.data(), size), kRn5Ok);
  EXPECT_EQ(events, (Event{27, 2, 28, 3, 0, 40, 2}));
  EXPECT_EQ(RN5_SYNC_ConvertEventsFromNonAdditiveToAdditive(events.data(), size), kRn5Ok);
  EXPECT_EQ(events, (Event{21, 2, 23, 3, 0, 40, 2}));
  for (uint8_t wrong : {0, 1, 3}) {
    events.back() = wrong;
    EXPECT_EQ(RN5_SYNC_ConvertEventsFromAdditiveToNonAdditive(events.data(), size), kRn5EventSize);
  }
}

}  // namespace
