#include "engine/core/buffer/touch_model.h"

#include <gtest/gtest.h>

#include <memory>

#include "engine/core/input/key_input.h"
#include "tests/support/keyboard_host.h"

namespace {

class TouchModel : public testing::Test {
 protected:
  TouchModel() : host(1801, FromXml(qwertyEnDB)), in(host.buffer.get()) {
    EXPECT_EQ(RN5KeylearnInit(in, model.get(), sizeof(*model)), kRn5Ok);
  }

  uint16_t tap(uint32_t x, uint32_t y) {
    uint16_t functionKey = 0;
    return static_cast<uint16_t>(RN5KDB_ProcessTap(host.kdb.get(), x, y, 0, kAcceptDefault, &functionKey));
  }
  uint16_t keyAt(uint32_t x, uint32_t y) {
    RN5KDBKeyPosition position = {};
    RN5KDB_GetKeyPositionByTap(host.kdb.get(), x, y, &position);
    return position.firstChar;
  }

  KeyboardHost host;
  RN5WordSymbInfo* in;
  std::unique_ptr<RN5KeylearnData> model = std::make_unique<RN5KeylearnData>();
};

TEST_F(TouchModel, IsAttachedOnceAndWhole) {
  EXPECT_EQ(RN5KeylearnInit(in, model.get(), sizeof(*model)), kRn5AlreadyAttached);
  EXPECT_EQ(RN5KeylearnInit(in, nullptr, sizeof(*model)), kRn5NullArgument);
  EXPECT_EQ(RN5KeylearnInit(in, nullptr, 0), kRn5Ok);
  EXPECT_EQ(RN5KeylearnReset(in), kRn5NoTouchModel);
  EXPECT_EQ(RN5KeylearnInit(in, model.get(), sizeof(*model) - 1), kRn5SizeWrong);

  model->entries[3].next = 40000;  // would lie outside the image
  model->entries[3].stamp = 7;
  EXPECT_EQ(RN5KeylearnInit(in, model.get(), sizeof(*model)), kRn5Ok);
  EXPECT_EQ(model->entries[3].next, 0);
  EXPECT_EQ(model->entries[3].stamp, 7);
  RN5KeylearnInit(in, nullptr, 0);
  model->marker = 1;
  RN5KeylearnInit(in, model.get(), sizeof(*model));
  EXPECT_EQ(model->entries[3].stamp, 0);  // what is no model becomes a new one
}

TEST_F(TouchModel, KeepsTheKeyboardsUsedLast) {
  RN5KeylearnEntry* const first = _RN5_KLN_FindEntry(in);
  ASSERT_NE(first, nullptr);
  for (uint16_t width = 1; width < kTouchEntries; ++width) {
    in->keyboard.width = width;
    EXPECT_NE(_RN5_KLN_FindEntry(in), first);
  }
  in->keyboard.width = 0;
  EXPECT_EQ(_RN5_KLN_FindEntry(in), first);  // and so is used last
  in->keyboard.width = 500;
  EXPECT_EQ(_RN5_KLN_FindEntry(in)->width, 500);
  in->keyboard.width = 1;
  EXPECT_EQ(first->width, 0);
  EXPECT_EQ(model->useCounter, kTouchEntries + 2);

  model->useCounter = 65519;
  first->stamp = 65518;
  in->keyboard.width = 700;
  EXPECT_EQ(_RN5_KLN_FindEntry(in)->stamp, 32);
  EXPECT_EQ(first->stamp, 31);
}

TEST_F(TouchModel, ADeletedTapDidNotMeanItsKeyOnceSomethingElseIsTyped) {
  const RN5KDBKey& key = host.key(0);
  const RN5KeylearnEntry& entry = *_RN5_KLN_FindEntry(in);
  tap(key.centreX, key.centreY);
  tap(key.centreX, key.centreY);
  RN5ClearOneSymb(in);
  EXPECT_EQ(entry.taps[0].kind, kTapDeleted);
  EXPECT_EQ(entry.taps[0].keyId, key.id);
  RN5ClearOneSymb(in);
  EXPECT_EQ(entry.next, 1);  // a further deletion takes the place of the first
  tap(host.key(5).centreX, host.key(5).centreY);
  EXPECT_EQ(entry.taps[0].kind, kTapRefused);
}

TEST_F(TouchModel, ADeletedTapSpeaksAgainstItsKey) {
  const RN5KDBKey& q = host.key(0);
  const RN5KDBKey& w = host.key(1);
  const uint32_t x = w.touchArea.left - 1;
  tap(x, w.centreY);
  ASSERT_EQ(keyAt(x, w.centreY), w.chars.units[0]);
  RN5ClearOneSymb(in);
  EXPECT_EQ(keyAt(x, w.centreY), q.chars.units[0]);
  EXPECT_EQ(keyAt(w.centreX, w.centreY), w.chars.units[0]);
}

TEST_F(TouchModel, TapsMeanWhatTheyMeantBefore) {
  const RN5KDBKey& q = host.key(0);
  const RN5KDBKey& w = host.key(1);
  const uint32_t x = w.touchArea.left - 1;  // of w, but near its edge
  ASSERT_EQ(keyAt(x, w.centreY), w.chars.units[0]);
  RN5KeylearnEntry* entry = _RN5_KLN_FindEntry(in);
  for (int i = 0; i < 30; ++i) {
    _RN5_KLN_StoreRecord(entry, static_cast<uint16_t>(x), static_cast<uint16_t>(w.centreY), q.id, kTapCorrected);
  }
  EXPECT_EQ(keyAt(x, w.centreY), q.chars.units[0]);
  EXPECT_EQ(keyAt(w.centreX + 3, w.centreY), w.chars.units[0]);
  RN5ClearUserAdaptation(in);
  EXPECT_EQ(keyAt(x, w.centreY), w.chars.units[0]);
}

}  // namespace
