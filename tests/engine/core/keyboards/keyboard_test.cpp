// The keyboard record: loading key by key, what is worked out of a page, and the choice of keyboards.
#include "engine/core/keyboards/keyboard.h"

#include <gtest/gtest.h>

#include "tests/support/keyboard_host.h"

namespace {

// Low byte 9 is the primary number and high byte 7 the secondary one; Properties passes them to
// the loader in that order.
constexpr uint32_t kNumber = 0x0709;

// One key as a test writes it. The edges are inclusive, so a key from 0 to 9 is 10 pixels wide.
// With id left at kNoKey the key claims no number of its own; a second key that claims 0 is
// refused with 83.
struct Key {
  uint32_t type;
  RN5KDBRect rect;
  std::u16string chars;
  uint16_t id = kNoKey;
};

// Starts a page, which has to come before the first Add. The constants 1 and 2 come back as
// "V01.02" in the version text that TwoKeyboardsMustAgree reads.
RN5Status Properties(RN5KDBInfo* kdb, uint32_t number, uint16_t width = 100, uint16_t height = 100,
                     uint16_t pages = 1) {
  return RN5KDB_Load_SetProperties(kdb, 1, 2, static_cast<uint8_t>(number), static_cast<uint8_t>(number >> 8), width,
                                   height, pages);
}

RN5Status Add(RN5KDBInfo* kdb, const Key& key) {
  return RN5KDB_Load_AddKey(kdb, key.id, key.type, key.rect.left, key.rect.top, key.rect.right, key.rect.bottom,
                            static_cast<uint32_t>(key.chars.size()), Units(key.chars));
}

// Turns a list of keys into a read callback. The list is captured by value because the host may
// call back long after the caller's vector is gone. The page number is ignored, so each page gets
// the same keys.
KeyboardHost::Load Keys(std::vector<Key> keys, uint16_t width = 100, uint16_t height = 100) {
  return [=](RN5KDBInfo* kdb, uint32_t number, uint16_t) {
    RN5Status status = Properties(kdb, number, width, height);
    for (const Key& key : keys) {
      // The first failure is kept and the remaining keys are skipped, so a test sees the status of
      // the key that caused it.
      if (status == 0) status = Add(kdb, key);
    }
    return status;
  };
}

// A row of `count` letter keys, 10 wide and 20 high.
std::vector<Key> LetterRow(int count, uint16_t top = 0) {
  std::vector<Key> keys;
  for (int i = 0; i < count; ++i) {
    // Adding 9 and 19 below gives 10 by 20 pixels because both edges belong to the key: key 2
    // covers 20 to 29 and key 3 begins at 30.
    const uint16_t left = static_cast<uint16_t>(10 * i);
    keys.push_back({kTypeRegional,
                    {left, top, static_cast<uint16_t>(left + 9), static_cast<uint16_t>(top + 19)},
                    std::u16string(1, static_cast<char16_t>('a' + i))});
  }
  return keys;
}

TEST(KeyboardLoad, RefusesKeysThatDoNotFit) {
  const Key a = {kTypeRegional, {0, 0, 9, 9}, u"a"};
  // The page is 100 by 100, so a right edge of 99 still fits and 100 gives 69. An empty list gives
  // 56 although the callback itself succeeded, so that check comes after it returns. The 1022
  // equal letters give 61 for their number, not the 62 that a repeated letter gives in "aba".
  // Order counts as well: "a123" loads while "123a" gives 71.
  const struct {
    std::vector<Key> keys;
    RN5Status status;
  } kCases[] = {
      {{}, 56},
      {{a}, 0},
      {{{kTypeRegional, {5, 0, 4, 9}, u"a"}}, 88},
      {{{kTypeRegional, {0, 0, 9, 9}, u""}}, 27},
      {{{5, {0, 0, 9, 9}, u"a"}}, 27},
      {{{kTypeFunction, {0, 0, 9, 9}, u"\r\n"}}, 27},
      {{{kTypeFunction, {0, 0, 9, 9}, u"a"}}, 35},
      {{{kTypeFunction, {0, 0, 9, 9}, u"\r"}}, 0},
      {{{kTypeRegional, {0, 0, 100, 9}, u"a"}}, 69},
      {{{kTypeRegional, {0, 0, 99, 99}, u"a"}}, 0},
      {{{kTypeRegional, {0, 0, 9, 9}, u"a\u0FE4"}}, 35},
      {{{kTypeRegional, {0, 0, 9, 9}, std::u16string(1022, u'a')}}, 61},
      {{a, {kTypeRegional, {20, 0, 29, 9}, u"b", 0}}, 83},
      {{a, {kTypeRegional, {9, 9, 20, 20}, u"b"}}, 70},  // one pixel is shared
      {{a, {kTypeRegional, {10, 0, 20, 20}, u"b"}}, 0},
      {{{kTypeRegional, {0, 0, 9, 9}, u"aba"}}, 62},
      {{{kTypeRegional, {0, 0, 9, 9}, u"123a"}}, 71},
      {{{kTypeRegional, {0, 0, 9, 9}, u"a123"}}, 0},
      {{{kTypeRegional, {0, 0, 9, 9}, u"1\u3105"}}, 0},
      {{{kTypeSmartPunctuation, {0, 0, 9, 9}, u"abc"}}, 71},
  };
  for (const auto& wanted : kCases) {
    const KeyboardHost host(kNumber, Keys(wanted.keys));
    EXPECT_EQ(host.status, wanted.status)
        << testing::PrintToString(wanted.keys.empty() ? u"" : wanted.keys.back().chars);
    // A refused load must leave no keys behind, not even those accepted before the bad one.
    EXPECT_EQ(host.page().keyCount, wanted.status == 0 ? wanted.keys.size() : 0);
  }
  std::vector<Key> many;
  // Each key is one pixel in a column of its own and the last column is 70, so neither overlap nor
  // the page's edge can stop the load. What remains is the number of keys.
  for (uint16_t i = 0; i < 71; ++i) many.push_back({kTypeRegional, {i, 0, i, 0}, u"a"});
  EXPECT_EQ(KeyboardHost(kNumber, Keys(many)).status, 58u);
}

// Makes the loading calls in wrong and right order within one callback and compares the whole list
// of answers. A refused call must not spoil the page: after all the failures the load still ends
// with 0.
TEST(KeyboardLoad, KeepsItsOrder) {
  std::vector<RN5Status> got;
  const KeyboardHost host(kNumber, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t) {
    // 0x0FE4 is a function key's code, so attaching it to the letter key gives 35. The same call
    // with "B" then succeeds, which shows that the refusal did not use up the key's one chance to
    // attach.
    const uint16_t b = 'B', function = 0x0FE4;
    // A braced list is evaluated from left to right, so the calls run as written; function
    // arguments would have no such order. Calls before the accepted Properties give 67, as does a
    // second Properties. Repeating an accepted SetKeylearn or AttachShiftedChars gives 68.
    got = {Add(kdb, {kTypeRegional, {0, 0, 9, 9}, u"a"}),
           RN5KDB_Load_SetKeylearn(kdb, 1, 0.5f),
           Properties(kdb, number, 0),
           Properties(kdb, number, 100, 100, 0),
           Properties(kdb, number),
           Properties(kdb, number),
           RN5KDB_Load_AttachShiftedChars(kdb, 1, &b),
           RN5KDB_Load_SetKeylearn(kdb, 1, 1.5f),
           RN5KDB_Load_SetKeylearn(kdb, 0, 0.5f),
           RN5KDB_Load_SetKeylearn(kdb, 1, 0.5f),
           Add(kdb, {kTypeRegional, {0, 0, 9, 9}, u"a"}),
           RN5KDB_Load_AttachShiftedChars(kdb, 1, &function),
           RN5KDB_Load_AttachShiftedChars(kdb, 1, &b),
           RN5KDB_Load_AttachShiftedChars(kdb, 1, &b),
           RN5KDB_Load_AttachMultitapInfo(kdb, 1, nullptr, 0, nullptr),
           RN5KDB_SetDiscreteMode(kdb),
           Add(kdb, {kTypeFunction, {20, 0, 29, 9}, u"\r"}),
           RN5KDB_Load_AttachShiftedChars(kdb, 1, &b)};
    // The callback reports success whatever the calls answered, so host.status below judges the
    // page that was built.
    return 0u;
  });
  EXPECT_EQ(got, (std::vector<RN5Status>{67, 67, 86, 87, 0, 67, 67, 27, 0, 68, 0, 35, 0, 68, 27, 65, 0, 76}));
  EXPECT_EQ(host.status, 0u);
  // The accepted SetKeylearn passed 0; the later one with 1 was refused and must not have changed
  // the model.
  EXPECT_EQ(host.page().touchModel, kTouchModelOff);
  // Outside the read callback nothing can be added, and the answer is 66 instead of the 67 for
  // wrong order within it.
  EXPECT_EQ(Add(host.kdb.get(), {kTypeRegional, {0, 0, 9, 9}, u"a"}), 66u);
}

TEST(KeyboardLoad, AttachedCharactersJoinTheKeysOwn) {
  // The key's own list grows by the lower-case form of what is attached, without repeats: "ab"
  // meets "AC" and gains c, meets "bd" and gains d, meets "E" and gains e. The attached lists
  // themselves stay as given.
  const KeyboardHost host(kNumber, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t) {
    Properties(kdb, number);
    Add(kdb, {kTypeRegional, {0, 0, 9, 9}, u"ab"});
    EXPECT_EQ(RN5KDB_Load_AttachShiftedChars(kdb, 2, Units(u"AC")), 0u);
    EXPECT_EQ(RN5KDB_Load_AttachMultitapInfo(kdb, 2, Units(u"bd"), 1, Units(u"E")), 0u);
    // The second key comes after the first one has grown, so its "x" would be damaged if the two
    // keys' characters ran into each other.
    return Add(kdb, {kTypeRegional, {20, 0, 29, 9}, u"x"});
  });
  // The caller's buffer holds a copy of the page, which has to match the record's own page in all
  // the lists.
  const RN5KDBPage& copy = host.buffer->pageCopy.page;
  for (const RN5KDBPage* page : {&host.page(), &copy}) {
    const RN5KDBKey& key = page->keys[0];
    EXPECT_EQ(CharsOf(key.chars), u"abcde");
    EXPECT_EQ(CharsOf(key.shiftedChars), u"AC");
    EXPECT_EQ(CharsOf(key.multitapChars), u"bd");
    EXPECT_EQ(CharsOf(key.shiftedMultitapChars), u"E");
    EXPECT_EQ(CharsOf(page->keys[1].chars), u"x");
    // The copy stands by itself.
    EXPECT_TRUE(key.chars.units >= page->pool && key.chars.units < page->pool + kMaxPoolUnits);
  }
}

TEST(KeyboardLoad, AFullKeyTakesNoMore) {
  std::u16string chars;
  // Consecutive code units are all different, so the key fills up to its limit without being
  // refused for a repeat. The "x" attached below is not among them and would need one more place.
  for (char16_t c = 0x4E00; chars.size() < kMaxCharsOnKey; ++c) chars += c;
  RN5Status attached = 0;
  KeyboardHost host(kNumber, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t) {
    Properties(kdb, number);
    EXPECT_EQ(Add(kdb, {kTypeRegional, {0, 0, 9, 9}, chars}), 0u);
    return attached = RN5KDB_Load_AttachShiftedChars(kdb, 1, Units(u"x"));
  });
  EXPECT_EQ(attached, 59u);
}

TEST(KeyboardGeometry, MeasuresARowOfLetters) {
  std::vector<Key> keys = LetterRow(10);
  keys.push_back({kTypeFunction, {0, 30, 99, 49}, u" "});
  const KeyboardHost host(kNumber, Keys(keys));
  ASSERT_EQ(host.status, 0u);
  const RN5KDBPage& page = host.page();
  // Ten widths of 10 and one of 100 have the median 10; a mean would be about 18 and let the space
  // key distort the letters' measure.
  EXPECT_EQ(page.medianKeyWidth, 10u);
  EXPECT_EQ(page.medianKeyHeight, 20u);
  // From a centre at 4 the neighbours begin 6 pixels to the right and 5 to the left: 2 * 6 * 1.3 + 1.
  EXPECT_EQ(page.regionalBoxWidth, 16u);
  EXPECT_EQ(page.regionalBoxHeight, 39u);
  // The box of "b" runs from 6 to 21, so 4 columns of "a" lie in it and 2 of "c"; half of the smaller area is kept.
  EXPECT_EQ(page.minKeyOverlap, 20u);
  EXPECT_FLOAT_EQ(page.neighbourDistance, 10.0f);
  // Dense, so the edges are in doubt.
  EXPECT_FLOAT_EQ(page.touchAreaFactor, 0.6f);
  const RN5KDBKey& b = page.keys[1];
  // Key "b" covers 10 to 19. A factor of 0.6 keeps 6 of its 10 columns, 12 to 17, and 12 of its 20
  // rows, so the area begins at row 4.
  EXPECT_EQ(b.touchArea.left, 12);
  EXPECT_EQ(b.touchArea.right, 17);
  EXPECT_EQ(b.touchArea.top, 4);
  // The limits reach 3 pixels past "b" on both sides. Below it lies just the space key, a function
  // key, and that side stays at 0xFFFF.
  EXPECT_EQ(b.neighbourLimits.left, 7);
  EXPECT_EQ(b.neighbourLimits.right, 22);
  EXPECT_EQ(b.neighbourLimits.bottom, 0xFFFF);
  // The middle of a wide key is a line.
  const RN5KDBKey& space = page.keys[10];
  EXPECT_EQ(space.centreSegment.x1, 5);
  EXPECT_EQ(space.centreSegment.x2, 94);
  EXPECT_EQ(space.centreSegment.y1, 39);
  EXPECT_EQ(space.touchArea.left, 0);

  RN5KDB_SetRegionality(host.kdb.get(), 1);
  EXPECT_EQ(host.page().regionalBoxWidth, 19u);
}

TEST(KeyboardGeometry, ConvertsBetweenScreenAndLayout) {
  std::vector<Key> keys = LetterRow(3, 30);
  KeyboardHost host(kNumber, Keys(keys));
  RN5KDBInfo* kdb = host.kdb.get();
  // A zero height is refused; the scale is worked out from both sizes.
  EXPECT_EQ(RN5KDB_SetKeyboardSize(kdb, 250, 0), 1u);
  ASSERT_EQ(RN5KDB_SetKeyboardSize(kdb, 250, 300), 0u);
  // The layout is 100 by 100, so the scale is 2.5 across and 3 down, counted from the offset 5,
  // 400. Results are rounded to the nearest pixel: 92 / 3 is 30.7 and becomes 31.
  ASSERT_EQ(RN5KDB_SetKeyboardOffset(kdb, 5, 400), 0u);
  EXPECT_EQ(ScreenToLayoutX(kdb, 4), kOutsideKeyboard);
  EXPECT_EQ(ScreenToLayoutX(kdb, 5 + 23), 9u);     // 9.2
  EXPECT_EQ(ScreenToLayoutY(kdb, 400 + 92), 31u);  // 30.7
  EXPECT_EQ(host.buffer->keyboard.width, 250);

  RN5KDBKeyPosition positions[3];
  uint32_t count = 0;
  // Room for 2 positions is too little for 3 keys, and the call fails instead of filling part of
  // the array.
  EXPECT_EQ(RN5KDB_GetKeyPositions(kdb, positions, 2, &count), 27u);
  ASSERT_EQ(RN5KDB_GetKeyPositions(kdb, positions, 3, &count), 0u);
  EXPECT_EQ(count, 3u);
  // Back on the screen, key 1 begins at 10 * 2.5 + 5 = 30 and 30 * 3 + 400 = 490.
  EXPECT_EQ(positions[1].left, 30u);
  EXPECT_EQ(positions[1].top, 490u);
  EXPECT_EQ(positions[1].firstChar, 'b');

  uint32_t y = 0;
  EXPECT_EQ(RN5KDB_GetTopOfShiftGestureMargin(kdb, &y), 0u);
  EXPECT_EQ(y, 400u + 3 * 24);  // a third of a key above the keys
  // The margin must begin on the keyboard and above the keys. 399 lies above the offset, and row
  // 31 lies inside keys that begin at row 30. Row 20 is accepted and leaves a margin of 30 - 20 =
  // 10.
  EXPECT_EQ(RN5KDB_SetTopOfShiftGestureMargin(kdb, 399), 27u);
  EXPECT_EQ(RN5KDB_SetTopOfShiftGestureMargin(kdb, 400 + 3 * 31), 27u);
  EXPECT_EQ(RN5KDB_SetTopOfShiftGestureMargin(kdb, 400 + 3 * 20), 0u);
  EXPECT_EQ(host.page().shiftMarginHeight, 10);
  EXPECT_EQ(host.buffer->pageCopy.page.shiftMarginTop, 20);
}

TEST(KeyboardChoice, ReadsAPageOnceAndKeepsFour) {
  std::vector<uint16_t> reads;
  KeyboardHost host(kNumber, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
    reads.push_back(page);
    Properties(kdb, number, 100, 100, 9);
    // Page n holds the n-th letter, so the first character tells which page is loaded.
    return Add(kdb, LetterRow(9)[page]);
  });
  RN5KDBInfo* kdb = host.kdb.get();
  for (const uint16_t page : {1, 2, 3, 0, 1, 4, 3, 0}) EXPECT_EQ(RN5KDB_SetPageNum(kdb, page, 0), 0u);
  // The first 0 is the host's own load. Four pages are kept, and the one read longest ago makes
  // room: page 4 pushes out 0, though 0 was visited after 2 and 3. So 3 is still there and 0 is
  // read again.
  EXPECT_EQ(reads, (std::vector<uint16_t>{0, 1, 2, 3, 4, 0}));
  EXPECT_EQ(host.key(0).chars.units[0], 'a');
  EXPECT_EQ(host.buffer->pageCopy.page.page, 0);

  uint16_t page = 0;
  EXPECT_EQ(RN5KDB_GetPageNum(kdb, &page, nullptr), 0u);
  reads.clear();
  // Pages read for the former language no longer count, so the next use has to read again, but
  // just the current page.
  RN5SetLocale(host.buffer.get(), 12);
  EXPECT_EQ(RN5KDB_GetPageNum(kdb, &page, nullptr), 0u);
  EXPECT_EQ(RN5KDB_GetPageNum(kdb, &page, nullptr), 0u);
  EXPECT_EQ(reads.size(), 1u);  // once for the new language
}

TEST(KeyboardChoice, AFailedReadLeavesAPageWithoutKeys) {
  RN5Status answer = 0;
  KeyboardHost host(kNumber, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t) {
    Properties(kdb, number);
    Add(kdb, LetterRow(1)[0]);
    // The key is added properly before the failure, so the refusal rests on the returned status
    // alone.
    return answer;
  });
  RN5KDBInfo* kdb = host.kdb.get();
  // Kept across the reloads to ask at the end whether IsLiveKey still accepts it.
  const RN5KDBKey* old = &host.key(0);
  EXPECT_TRUE(IsLiveKey(old));
  answer = 74;
  RN5SetLocale(host.buffer.get(), 12);
  // The check passes over the failure and finds an empty page; the next call names it.
  EXPECT_EQ(_RN5KDB_BasicCheck(kdb, true), 0u);
  EXPECT_EQ(host.page().keyCount, 0u);
  EXPECT_EQ(_RN5KDB_BasicCheck(kdb, true), 41u);
  answer = 0;
  // Asking for the page reads it again, so a failure does not last once the callback succeeds.
  EXPECT_EQ(RN5KDB_SetPageNum(kdb, 0, 0), 0u);
  EXPECT_EQ(host.page().keyCount, 1u);
  // A symbol may still hold a key of a keyboard that was set up anew.
  RN5KDB_Init(kdb, host.buffer.get(), 0, 0, 0, 0, KeyboardHost::Read, nullptr, &host);
  EXPECT_FALSE(IsLiveKey(old));
}

TEST(KeyboardChoice, TwoKeyboardsMustAgree) {
  // Keyboard 0x0101 has three letters, all others two.
  KeyboardHost host(0x0202, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
    return Keys(LetterRow(number == 0x0101 ? 3 : 2))(kdb, number, page);
  });
  RN5KDBInfo* kdb = host.kdb.get();
  EXPECT_EQ(RN5KDB_SetKdbNum(kdb, 0x0303, 0, 0, 1), 51u);
  // Three letters against two do not match. The refused choice must leave the former keyboard,
  // 0x0202, in place with its page.
  EXPECT_EQ(RN5KDB_SetKdbNum(kdb, 0x0303, 0, 0x0101, 0), 48u);
  uint32_t primary = 0, secondary = 0;
  EXPECT_EQ(RN5KDB_GetKdbNum(kdb, &primary, &secondary), 0u);
  EXPECT_EQ(primary, 0x0202u);
  EXPECT_EQ(host.page().number, 0x0202u);

  EXPECT_EQ(RN5KDB_SetKdbNum(kdb, 0x0303, 0, 0x0404, 0), 0u);
  EXPECT_EQ(RN5KDB_GetKdbNum(kdb, &primary, nullptr), 9u);
  uint16_t text[100];
  uint32_t count = 0;
  // The text has 55 characters, yet room for 99 is refused: the call asks for a fixed 100, not for
  // the length it needs.
  EXPECT_EQ(RN5KDB_GetKdbVersion(kdb, text, 99, &count), 8u);
  EXPECT_EQ(RN5KDB_GetKdbVersion(kdb, text, 100, &count), 0u);
  EXPECT_EQ(std::u16string(text, text + count), u"PYM KDB T00.00 L03.03.0F V01.02 T00.00 L04.04.0F V01.02");
  // The flag swaps the pair that is handed out; the choice of primary and secondary stays as it
  // was set.
  host.buffer->secondaryKeyboardFirst = 1;
  const RN5KDBPagePair pair = _RN5KDB_GetKdbPagePair(kdb);
  EXPECT_EQ(pair.firstNumber, 0x0404u);
  EXPECT_EQ(pair.secondNumber, 0x0303u);
}

TEST(KeyboardChoice, ValidateReadsEveryPageAndComesBack) {
  uint16_t lastPages = 3;
  KeyboardHost host(kNumber, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
    // Keyboard 0x0101 reports itself as number 2, and page 2 can report a page count that differs
    // from the others. These are the two contradictions that Validate must find, with 72 and 73.
    Properties(kdb, number == 0x0101 ? 2 : number, 100, 100, page == 2 ? lastPages : 3);
    return Add(kdb, LetterRow(3)[page]);
  });
  RN5KDBInfo* kdb = host.kdb.get();
  EXPECT_EQ(RN5KDB_Validate(kdb, kNumber, KeyboardHost::Read), 0u);
  lastPages = 4;
  EXPECT_EQ(RN5KDB_Validate(kdb, kNumber, KeyboardHost::Read), 73u);
  EXPECT_EQ(RN5KDB_Validate(kdb, 0, KeyboardHost::Read), 50u);
  EXPECT_EQ(RN5KDB_Validate(kdb, 0x0101, KeyboardHost::Read), 72u);
  // After the failed validations the record must still work and be back on page 0 of its own
  // keyboard; a page left over from the check would show "b" or "c".
  EXPECT_EQ(RN5KDB_SetDiscreteMode(kdb), 0u);
  EXPECT_EQ(host.key(0).chars.units[0], 'a');
}

}  // namespace
