#include "engine/core/input/key_input.h"

#include <gtest/gtest.h>

#include "tests/support/keyboard_host.h"

namespace {

constexpr uint16_t kShiftKey = 0x07B2;  // a function key's character

struct Key {
  uint32_t type;
  uint16_t left, right;
  std::u16string chars;
  std::u16string multitap;
  std::u16string shifted = u"";
};

// Keys of height 20 in one row of 200.
KeyboardHost::Load Row(std::vector<Key> keys) {
  return [keys](RN5KDBInfo* kdb, uint32_t number, uint16_t) {
    RN5Status status = RN5KDB_Load_SetProperties(kdb, 1, 0, static_cast<uint8_t>(number),
                                                 static_cast<uint8_t>(number >> 8), 200, 40, 1);
    for (const Key& key : keys) {
      if (status != kRn5Ok) break;
      status =
          RN5KDB_Load_AddKey(kdb, kNoKey, key.type, key.left, 0, key.right, 19, key.chars.size(), Units(key.chars));
      if (status == kRn5Ok) {
        status = RN5KDB_Load_AttachShiftedChars(kdb, key.shifted.size(), Units(key.shifted));
      }
      if (status == kRn5Ok) {
        status = RN5KDB_Load_AttachMultitapInfo(kdb, key.multitap.size(), Units(key.multitap), 0, nullptr);
      }
    }
    return status;
  };
}

constexpr uint32_t kNumber = 0x0709;

// a | b | c, then apart from one another a string key, a function key, a key of its own, and one to cycle through.
const std::vector<Key> kKeys = {
    {kTypeRegional, 0, 19, u"a", u""},           {kTypeRegional, 20, 39, u"b", u""},
    {kTypeRegional, 40, 59, u"c", u""},          {kTypeString, 80, 89, u"com", u""},
    {kTypeFunction, 100, 109, {kShiftKey}, u""}, {kTypeNonRegional, 130, 149, u"defDEF3", u"def3"},
    {kTypeNonRegional, 170, 189, u"gh", u""},
};
enum : uint16_t { kA, kB, kC, kCom, kFunction, kDef, kGh };

class KeyInput : public testing::Test {
 protected:
  KeyInput() : host(kNumber, Row(kKeys)), kdb(host.kdb.get()), in(host.buffer.get()) { EXPECT_EQ(host.status, kRn5Ok); }

  RN5Status press(uint16_t key) { return RN5KDB_ProcessKey(kdb, key, 1, kAcceptDefault, &functionKey); }
  RN5Status tap(uint32_t x, uint32_t y) { return RN5KDB_ProcessTap(kdb, x, y, 1, kAcceptDefault, &functionKey); }
  std::u16string typed() {
    RN5SymbWord word;
    if (RN5GetExactWord(in, &word, nullptr, nullptr) != kRn5Ok) return u"";
    return {word.symbols, word.symbols + word.length};
  }
  const RN5SymbRecord& last() const { return in->symbols[in->count - 1]; }

  KeyboardHost host;
  RN5KDBInfo* kdb;
  RN5WordSymbInfo* in;
  uint16_t functionKey = 0;
};

// The box around a tap is 29 wide and 39 high here: what it covers of a key is the key's weight.
TEST_F(KeyInput, TapBetweenKeysGivesBothByTheirShare) {
  ASSERT_EQ(host.page().regionalBoxWidth, 29u);
  ASSERT_EQ(host.page().regionalBoxHeight, 39u);
  ASSERT_EQ(tap(19, 9), kRn5Ok);
  const RN5SymbRecord& symbol = last();
  ASSERT_EQ(symbol.alternativeCount, 2);
  EXPECT_EQ(symbol.alternatives[0].lower[0], 'a');
  EXPECT_EQ(symbol.alternatives[0].upper[0], 'A');
  EXPECT_EQ(symbol.alternatives[0].weight, 68);  // 15 * 20 of 29 * 39
  EXPECT_EQ(symbol.alternatives[1].lower[0], 'b');
  EXPECT_EQ(symbol.alternatives[1].weight, 63);  // 14 * 20
  EXPECT_EQ(symbol.inputKind, kInputRegional);
  EXPECT_EQ(symbol.key, &host.key(kA));
  EXPECT_EQ(symbol.tapX, 19);
  EXPECT_EQ(symbol.keyId, kNoKey);
  EXPECT_EQ(symbol.keyboard, kNumber);

  // Going up along the keys, the finger can't have slipped sideways as far.
  RN5TapRecord way;
  way.x = 19, way.y = 9, way.x1 = way.x2 = 19, way.y2 = 30, way.replay = 1, way.keyHint = kB;
  RN5KeyCandidates found;
  ASSERT_EQ(_RN5KDB_FindTapCandidates(kdb, way, &found), kRn5Ok);
  EXPECT_EQ(found.keys[0].key->id, kB);  // the hint wins
  EXPECT_EQ(found.keys[1].overlap, 9u * 20);

  RN5KDB_SetDiscreteMode(kdb);
  ASSERT_EQ(tap(19, 9), kRn5Ok);
  EXPECT_EQ(last().alternativeCount, 1);
  EXPECT_EQ(last().inputKind, kInputKey);
}

TEST_F(KeyInput, TapsOutsideFindNoKey) {
  RN5KDB_SetKeyboardOffset(kdb, 50, 100);
  EXPECT_EQ(tap(49, 110), kRn5NoKey);
  EXPECT_EQ(tap(50 + 195, 100 + 39), kRn5NoKey);
  EXPECT_EQ(in->count, 0);
  RN5KDB_SetKeyboardSize(kdb, 400, 80);
  EXPECT_EQ(tap(50 + 100, 118), kRn5Ok);
  EXPECT_EQ(typed(), u"c");
  EXPECT_EQ(last().tapX, 50);
}

TEST_F(KeyInput, TwoTapsOnOneSpotAreOne) {
  RN5KDBKeyPosition position;
  ASSERT_EQ(RN5KDB_GetKeyPositionByTap(kdb, 15, 9, &position), kRn5Ok);
  EXPECT_EQ(position.firstChar, 'a');
  ASSERT_EQ(tap(24, 9), kRn5Ok);
  EXPECT_EQ(last().tapX, 15);
  ASSERT_EQ(tap(24, 9), kRn5Ok);  // only once
  EXPECT_EQ(last().tapX, 24);
  EXPECT_EQ(RN5KDB_GetKeyPositionByTap(kdb, 199, 39, &position), kRn5NoKey);
}

TEST_F(KeyInput, FunctionKeysEnterNothing) {
  press(kA);
  EXPECT_EQ(press(kFunction), kRn5Ok);
  EXPECT_EQ(functionKey, kShiftKey);
  EXPECT_EQ(tap(105, 5), kRn5Ok);
  EXPECT_EQ(functionKey, kShiftKey);
  EXPECT_EQ(in->count, 1);
  EXPECT_EQ(press(99), kRn5IndexPastEnd);
  EXPECT_EQ(functionKey, 0);
}

// What waits for the next symbol goes on waiting when none comes.
TEST_F(KeyInput, TapsThatEnterNothingLeaveTheInputAlone) {
  press(kA);
  in->recaseRequest = kRecaseUpper;
  EXPECT_EQ(tap(195, 39), kRn5NoKey);
  EXPECT_EQ(press(99), kRn5IndexPastEnd);
  EXPECT_EQ(tap(112, 9), kRn5Ok);  // beside all keys, next to the function key
  EXPECT_EQ(functionKey, kShiftKey);
  EXPECT_EQ(typed(), u"a");
  EXPECT_EQ(in->recaseRequest, uint32_t{kRecaseUpper});
}

TEST_F(KeyInput, StringKeysEnterAllOrNothing) {
  press(kA);
  ASSERT_EQ(press(kCom), kRn5Ok);
  EXPECT_EQ(typed(), u"acom");
  ASSERT_EQ(press(kCom), kRn5Ok);
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5Ok);
  EXPECT_EQ(typed(), u"acom");
  while (in->count < 62) press(kA);
  EXPECT_EQ(press(kCom), kRn5InputFull);
  EXPECT_EQ(in->count, 62);
  press(kA), press(kA);
  EXPECT_EQ(press(kA), kRn5InputFull);
  EXPECT_EQ(tap(9, 9), kRn5InputFull);
}

TEST_F(KeyInput, ShiftCountsForOneSymbolCapsLockForAll) {
  RN5SetShift(in);
  press(kA), press(kB);
  EXPECT_EQ(typed(), u"Ab");
  RN5SetCapsLock(in);
  press(kC), press(kA);
  EXPECT_EQ(typed(), u"AbCA");
}

TEST_F(KeyInput, FindsTheKeyOfACharacter) {
  const auto type = [this](uint16_t symbol, uint8_t firstOnly) {
    return RN5KDB_ProcessKeyBySymbol(kdb, symbol, 1, kAcceptDefault, &functionKey, firstOnly);
  };
  ASSERT_EQ(type('B', 1), kRn5Ok);
  EXPECT_EQ(last().keyId, kB);
  ASSERT_EQ(type('3', 0), kRn5Ok);
  EXPECT_EQ(last().keyId, kDef);
  EXPECT_EQ(type('3', 1), kRn5NoKey);
  EXPECT_EQ(type('c', 0), kRn5Ok);
  EXPECT_EQ(last().keyId, kC);  // not the string key that also begins with it
}

TEST_F(KeyInput, MultitapCyclesThroughTheKey) {
  ASSERT_EQ(RN5KDB_SetMultiTapMode(kdb, 0, 0), kRn5Ok);
  for (const char16_t* expected : {u"d", u"e", u"f", u"3", u"d"}) {
    ASSERT_EQ(press(kDef), kRn5Ok);
    EXPECT_EQ(typed(), expected);
  }
  EXPECT_EQ(last().inputKind, kInputMultitap);
  EXPECT_EQ(last().kind, kKeyLetter);

  uint16_t chars[32];
  uint32_t count = 0, index = 9;
  EXPECT_EQ(RN5KDB_GetMultiTapSequence(kdb, chars, 31, &count, &index), kRn5BufferTooSmall);
  ASSERT_EQ(RN5KDB_GetMultiTapSequence(kdb, chars, 32, &count, &index), kRn5Ok);
  EXPECT_EQ(std::u16string(chars, chars + count), u"def3");
  EXPECT_EQ(index, 0u);

  RN5KDB_TimeOut(kdb);
  press(kDef), press(kDef);
  EXPECT_EQ(typed(), u"de");
  press(kGh), press(kGh);  // no characters of its own for this: all it has
  EXPECT_EQ(typed(), u"deh");
  EXPECT_EQ(tap(175, 9), kRn5Ok);  // a tap on the key goes on as well
  EXPECT_EQ(typed(), u"deg");
  press(kA), press(kA);  // a single character never waits
  EXPECT_EQ(typed(), u"degaa");
  press(kCom);
  EXPECT_EQ(typed(), u"degaacom");
}

TEST_F(KeyInput, MultitapLeavesTheSymbolBeforeADeletedOneAlone) {
  RN5KDB_SetMultiTapMode(kdb, 0, 0);
  press(kDef);
  RN5KDB_TimeOut(kdb);
  press(kDef);
  RN5ClearOneSymb(in);
  press(kDef);
  EXPECT_EQ(typed(), u"dd");
  RN5DeleteSymbs(in, 1, 1);
  press(kDef);
  EXPECT_EQ(typed(), u"dd");
}

TEST_F(KeyInput, MultitapShiftsOneSymbol) {
  RN5KDB_SetMultiTapMode(kdb, 0, 0);
  RN5SetShift(in);
  press(kDef), press(kDef);
  EXPECT_EQ(typed(), u"E");
  press(kGh);
  EXPECT_EQ(typed(), u"Eg");

  // Keys with characters of their own for shift.
  KeyboardHost signs(
      kNumber, Row({{kTypeNonRegional, 0, 19, u"ab", u"", u"(["}, {kTypeNonRegional, 20, 39, u"cd", u"", u")]"}}));
  RN5KDB_SetMultiTapMode(signs.kdb.get(), 0, 0);
  RN5SetShift(signs.buffer.get());
  for (const uint16_t key : {0, 1}) RN5KDB_ProcessKey(signs.kdb.get(), key, 1, kAcceptDefault, &functionKey);
  EXPECT_EQ(signs.buffer->symbols[0].alternatives[0].lower[0], '(');
  EXPECT_EQ(signs.buffer->symbols[1].alternatives[0].lower[0], 'c');
}

TEST_F(KeyInput, NeedsAModeAndAKeyboard) {
  kdb->mode = 0;
  EXPECT_EQ(press(kA), kRn5NoInputMode);
  EXPECT_EQ(RN5KDB_NextDiacritic(kdb), kRn5Ok);
  kdb->mode = kModeAmbiguous;
  press(kA);
  EXPECT_EQ(RN5KDB_NextDiacritic(kdb), kRn5Failed);
  EXPECT_EQ(RN5KDB_ProcessKey(kdb, kA, 1, kAcceptDefault, nullptr), kRn5NullArgument);
  EXPECT_NE(RN5KDB_SetKdbNum(kdb, 0, 0, 0, 0), kRn5Ok);
  EXPECT_EQ(press(kA), kRn5PageNotValidated);
}

// A keyboard for a script with diacritics shows one of a key's characters at a time.
struct Diacritics {
  uint16_t shown = 'd';

  static bool Accepts(void* self, uint16_t symbol) { return symbol == static_cast<Diacritics*>(self)->shown; }
  static uint32_t Count(void*) { return 2; }
  static void Next(void* self) { ++static_cast<Diacritics*>(self)->shown; }
};

TEST_F(KeyInput, NextDiacriticTakesThePlaceOfTheLastSymbol) {
  Diacritics diacritics;
  kdb->hooks = {Diacritics::Accepts, nullptr, Diacritics::Count, Diacritics::Next, &diacritics};
  ASSERT_EQ(press(kDef), kRn5Ok);
  EXPECT_EQ(typed(), u"d");
  EXPECT_EQ(RN5KDB_NextDiacritic(kdb), kRn5Ok);
  EXPECT_EQ(typed(), u"e");
  RN5KDB_SetMultiTapMode(kdb, 0, 0);
  EXPECT_EQ(RN5KDB_NextDiacritic(kdb), kRn5Ok);
  EXPECT_EQ(typed(), u"f");
  EXPECT_EQ(RN5KDB_NextDiacritic(kdb), kRn5NoKey);  // no more of them: the last one stays
  EXPECT_EQ(typed(), u"f");
}

TEST(KeyInputVersion, ShowsOnAnInputThatNobodyTypesByChance) {
  KeyboardHost host(1801, FromXml(qwertyEnDB));
  RN5WordSymbInfo* in = host.buffer.get();
  uint16_t functionKey = 0;
  while (in->count < 32) {
    EXPECT_EQ(in->keyboardTextLength, 0);
    ASSERT_EQ(RN5KDB_ProcessKeyBySymbol(host.kdb.get(), "kdbv"[in->count % 4], 1, kAcceptDefault, &functionKey, 1),
              kRn5Ok);
  }
  EXPECT_EQ(std::string(in->keyboardText, in->keyboardText + 8), "PYM KDB ");
}

TEST(KeyInputDiscrete, AKeyMeansItsLetterWithAccentsAndCapitals) {
  KeyboardHost host(1801, FromXml(qwertyEnDB));
  ASSERT_EQ(RN5KDB_SetDiscreteMode(host.kdb.get()), kRn5Ok);
  uint16_t functionKey = 0;
  ASSERT_EQ(RN5KDB_ProcessKeyBySymbol(host.kdb.get(), 'e', 1, kAcceptDefault, &functionKey, 1), kRn5Ok);
  EXPECT_FALSE(_RN5WordSymbHasAltInput(host.buffer.get()));
}

TEST(KeyInputTwoKeyboards, BothLayoutsAddTheirCharacters) {
  constexpr uint32_t kSecond = 0x0812;
  std::vector<Key> latin = {{kTypeRegional, 0, 19, u"a", u""}, {kTypeRegional, 20, 39, u"b", u""}};
  std::vector<Key> greek = {{kTypeRegional, 0, 19, u"α", u""}, {kTypeRegional, 20, 39, u"β", u""}};
  KeyboardHost host(
      kNumber,
      [=](RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
        return Row(number == kSecond ? greek : latin)(kdb, number, page);
      },
      0, kSecond);
  ASSERT_EQ(host.status, kRn5Ok);
  uint16_t functionKey = 0;
  ASSERT_EQ(RN5KDB_ProcessKey(host.kdb.get(), 1, 1, kAcceptDefault, &functionKey), kRn5Ok);
  const RN5SymbRecord& first = host.buffer->symbols[0];
  ASSERT_EQ(first.alternativeCount, 2);
  EXPECT_EQ(first.alternatives[0].lower[0], 'b');
  EXPECT_EQ(first.alternatives[1].lower[0], u'β');
  EXPECT_EQ(first.alternatives[1].source, kSourceSecondary);
  EXPECT_EQ(first.secondaryKeyboard, kSecond);
  EXPECT_EQ(host.page().number, kNumber);

  host.buffer->secondaryKeyboardFirst = 1;
  ASSERT_EQ(RN5KDB_ProcessTap(host.kdb.get(), 5, 9, 1, kAcceptDefault, &functionKey), kRn5Ok);
  EXPECT_EQ(host.buffer->symbols[1].alternatives[0].lower[0], u'α');
}

}  // namespace
