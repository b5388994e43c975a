// The built-in layouts as a caller gets them: at their own size and at the sizes of phones.
#include <gtest/gtest.h>

#include "tests/support/keyboard_host.h"

namespace {

// What a layout should give once loaded. The number of keys includes the function keys, and width
// and height are the size the layout has when the caller names none.
struct Layout {
  const char* name;
  const RN5KeyboardText& text;
  uint32_t number;
  uint16_t page;
  uint16_t width, height;
  uint32_t keys, functionKeys, pages;
};

const Layout kLayouts[] = {
    {"padDB", padDB, 2564, 0, 320, 216, 11, 0, 2},
    {"padDB, letters", padDB, 2564, 1, 320, 216, 9, 0, 2},
    {"padTabletDB", padTabletDB, 2564, 0, 320, 216, 10, 0, 2},
    {"pinyinDB", pinyinDB, 3332, 0, 320, 216, 26, 0, 1},
    {"bpmfDB", bpmfDB, 3588, 0, 240, 90, 41, 0, 1},
    {"doublepinyinDB", doublepinyinDB, 3844, 0, 480, 300, 31, 5, 1},
    {"padEnDB", padEnDB, 1545, 0, 320, 216, 11, 0, 1},
    {"qwertyEnDB", qwertyEnDB, 1801, 0, 320, 216, 26, 0, 1},
    {"padKorDB", padKorDB, 1554, 0, 320, 200, 16, 6, 1},
    {"qwertyKorDB", qwertyKorDB, 2322, 0, 480, 200, 33, 7, 1},
};

TEST(BuiltinKeyboards, LoadAtTheirOwnSizeAndOnPhones) {
  // A size of 0 by 0 asks for the layout's own size; the others must be taken over exactly, while
  // the number of keys and pages stays the same.
  const struct { uint16_t width, height; } kSizes[] = {{0, 0}, {480, 320}, {720, 456}, {1080, 660}, {1440, 900}};
  for (const Layout& layout : kLayouts) {
    for (const auto& size : kSizes) {
      SCOPED_TRACE(std::string(layout.name) + " at " + std::to_string(size.width));
      const KeyboardHost host(layout.number, FromXml(layout.text, size.width, size.height), layout.page);
      ASSERT_EQ(host.status, 0u);
      const RN5KDBPage& page = host.page();
      EXPECT_EQ(page.layoutWidth, size.width ? size.width : layout.width);
      EXPECT_EQ(page.layoutHeight, size.height ? size.height : layout.height);
      EXPECT_EQ(page.pageCount, layout.pages);
      // The loop below indexes by this count, so a wrong count has to end the test here.
      ASSERT_EQ(page.keyCount, layout.keys);
      for (uint32_t i = 0; i < page.keyCount; ++i) {
        EXPECT_EQ(page.keys[i].id, i);
        // Function keys come after all the others: of the 31 keys of doublepinyinDB, 26 to 30 are
        // function keys.
        EXPECT_EQ(page.keys[i].kind == kKeyFunction, i >= layout.keys - layout.functionKeys) << i;
      }
    }
  }
}

// Where one key should lie, with inclusive edges: left 2 and right 33 make 32 pixels.
struct Place {
  uint32_t key;
  char16_t firstChar;
  int left, top, right, bottom;
};

void ExpectPlaces(const KeyboardHost& host, std::initializer_list<Place> places) {
  // A failed ASSERT leaves this helper, not the calling test, so the next layout is still checked.
  ASSERT_EQ(host.status, 0u);
  for (const Place& place : places) {
    SCOPED_TRACE(place.key);
    const RN5KDBKey& key = host.key(place.key);
    EXPECT_EQ(key.chars.units[0], place.firstChar);
    EXPECT_EQ(key.rect.left, place.left);
    EXPECT_EQ(key.rect.top, place.top);
    EXPECT_EQ(key.rect.right, place.right);
    EXPECT_EQ(key.rect.bottom, place.bottom);
  }
}

// The places are exact, so a change in how leftover pixels are shared out shows at once: "q" gets
// 32 columns, "e" 31 and "r" 29, with 2 free columns between neighbours.
TEST(BuiltinKeyboards, KeysLieWhereTheLayoutPutsThem) {
  // Keys of short rows are as wide as those of the full one; 31 pixels below the last row stay free.
  ExpectPlaces(KeyboardHost(1801, FromXml(qwertyEnDB)), {{0, 'q', 2, 2, 33, 58},
                                                         {1, 'w', 36, 2, 67, 58},
                                                         {2, 'e', 70, 2, 100, 58},
                                                         {3, 'r', 103, 2, 131, 58},
                                                         {9, 'p', 289, 2, 317, 58},
                                                         {10, 'a', 16, 64, 47, 120},
                                                         {18, 'l', 275, 64, 303, 120},
                                                         {19, 'z', 44, 126, 75, 182},
                                                         {25, 'm', 247, 126, 275, 182}});
  // The last row ends at 215, the bottom line of the 216 high layout, so this pad fills its height
  // where the layout above does not.
  ExpectPlaces(KeyboardHost(2564, FromXml(padDB)),
               {{0, '1', 56, 0, 111, 53}, {9, '0', 106, 162, 140, 215}, {10, '*', 169, 162, 202, 215}});
  // Three keys of the widest row share what its voids leave.
  ExpectPlaces(KeyboardHost(2322, FromXml(qwertyKorDB)), {{0, u'\u1107', 2, 2, 41, 47}, {26, 0x0FE4, 2, 103, 60, 147}});
}

TEST(BuiltinKeyboards, KeysCarryTheirCharacters) {
  // The expected lists are complete and in order. A shifted or multitap character also stands in
  // the key's own list, as U+1108 does on the first key of qwertyKorDB, and the multitap list of
  // padKorDB keeps its own order.
  const struct {
    const RN5KeyboardText& text;
    uint32_t number, key;
    std::u16string chars, shifted, multitap;
  } kCases[] = {
      // The label's "1" and the code 0x31 are one character.
      {padDB, 2564, 0, u"1\u0001\u3105\u3109\u311A", u"", u""},
      {padDB, 2564, 10, u"*3467", u"", u""},
      // Here accented letters join, and what is first on another key leaves.
      {padEnDB, 1545, 10, u"*", u"", u""},
      {qwertyEnDB, 1801, 14, u"gG\u011D\u011F\u0121\u0123", u"", u""},
      {qwertyKorDB, 2322, 0, u"\u1107\u1108", u"\u1108", u""},
      {padKorDB, 1554, 3, u"\u1100\u110F\u1101", u"", u"\u1100\u110F\u1101"},
      {doublepinyinDB, 3844, 20, u"\uF246\uF269\uF26C\uF271", u"", u""},
  };
  for (const auto& wanted : kCases) {
    // Puts keyboard and key into one number for the message: key 3 of 1554 shows as 155403.
    SCOPED_TRACE(wanted.number * 100 + wanted.key);
    const KeyboardHost host(wanted.number, FromXml(wanted.text));
    ASSERT_EQ(host.status, 0u);
    const RN5KDBKey& key = host.key(wanted.key);
    EXPECT_EQ(CharsOf(key.chars), wanted.chars);
    EXPECT_EQ(CharsOf(key.shiftedChars), wanted.shifted);
    EXPECT_EQ(CharsOf(key.multitapChars), wanted.multitap);
  }
}

}  // namespace
