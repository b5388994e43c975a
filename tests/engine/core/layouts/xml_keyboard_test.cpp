/*
 * Checks the loader for keyboards written in XML, from the reading of characters and attributes to
 * the places of the keys. Small helpers build a text around the part under test, and Loader hands
 * it to the library inside a read callback run by KeyboardHost. What the loader itself answered
 * goes into an XmlResult, apart from the host's status and page. The result must outlive the host,
 * since a change of language or an invalidated page runs the callback again. The last test damages
 * built-in texts byte by byte and demands either a status with an empty page or a page with keys.
 */
#include "engine/core/layouts/xml_keyboard.h"

#include <gtest/gtest.h>

#include <cstring>

#include "tests/support/keyboard_host.h"

namespace {

constexpr uint32_t kNumber = 0x0201;

struct XmlResult {
  RN5Status load = 0;  // what the loader said; a page that loads may still be refused
  uint32_t unknown = 0;
  uint32_t line = 0;
  // The workspace is lent to the loader for each read and used again by the next one, so a single
  // result serves many loads.
  std::unique_ptr<RN5XmlWorkspace> work = std::make_unique<RN5XmlWorkspace>();
};

// Loads a text from a buffer of exactly its size.
KeyboardHost::Load Loader(const std::string& text, XmlResult* result, uint16_t width = 0, uint16_t height = 0) {
  // The text and sizes are captured by value, the result by its pointer. The copied bytes are
  // freed on return, so a loaded page must not lean on them.
  return [=](RN5KDBInfo* kdb, uint32_t, uint16_t page) {
    const auto bytes = std::make_unique<uint8_t[]>(text.size());
    std::memcpy(bytes.get(), text.data(), text.size());
    result->load = RN5KDB_Load_XmlKDB(kdb, width, height, page, bytes.get(), text.size(), result->work.get(),
                                      &result->unknown, &result->line);
    return result->load;
  };
}

std::string Keyboard(const std::string& lines, const std::string& attributes = "") {
  return "<keyboard primaryId=\"1\" secondaryId=\"2\" defaultLayoutWidth=\"320\" defaultLayoutHeight=\"200\" " +
         attributes + ">\n" + lines + "\n</keyboard>\n";
}
std::string Row(const std::string& keys) { return Keyboard("<row>" + keys + "</row>"); }
std::string Area(const std::string& keys) { return Keyboard("<area>" + keys + "</area>"); }
std::string Repeat(const std::string& text, int count) {
  std::string all;
  for (int i = 0; i < count; ++i) all += text;
  return all;
}

// The smallest key that loads in a row; in an area a key also needs its place.
const std::string kA = "<key keyType=\"regional\" keyLabel=\"a\" />";

TEST(XmlKeyboard, RefusesWhatIsNoKeyboard) {
  // The first case is the sound one from which the others depart. Numbers must not wrap:
  // 4294967393 is 2^32 + 97 and 0x10061 is 0x10000 + 0x61, so cutting either to 16 bits would give
  // a harmless "a". A line with conditionValue 3 does not belong to page 0, so that keyboard
  // counts as empty, with 79 like the one without lines. "&amp" lacks its semicolon, and the two
  // bytes E1 84 are the start of a three-byte character.
  const struct {
    std::string text;
    RN5Status status;
  } kCases[] = {
      {Row(kA), 0},
      {"", 27},
      {"\xFF\xFE<", 84},
      {"\xFE\xFF<", 84},
      {"<area>", 74},
      {"<!-- no end", 74},
      {"<keyboard primaryId=\"1\" secondaryId=\"2\" />", 74},
      {"<keyboard primaryId=\"1\">" + kA, 77},
      {Keyboard("<row>" + kA + "</row>", "touchModel=\"true\""), 77},
      {Keyboard("<row>" + kA + "</row>", "touchModel=\"true\" touchAreaFactor=\"0.7\""), 0},
      {Keyboard("<row>" + kA + "</row>", "touchModel=\"true\" touchAreaFactor=\"1.1\""), 78},
      {Keyboard("<row>" + kA + "</row>", "touchModel=\"yes\" touchAreaFactor=\"1\""), 78},
      {Keyboard("<row>" + kA + "</row>", "keyTop=\"1%\""), 76},
      {Keyboard("<row>" + kA + "</row>", "primaryId=\"1\""), 75},
      {Keyboard("<row>" + kA + "</row>", "keyWidth=\"10\""), 78},
      {Keyboard("<row>" + kA + "</row>", "keyWidth=\"10.%\""), 78},
      {Keyboard("<row>" + kA + "</row>", "keyWidth=\"-1%\""), 78},
      {Keyboard("<row>" + kA + "</row>", "keyWidth 10%"), 74},
      {Keyboard(""), 79},
      {Keyboard("<row conditionValue=\"3\">" + kA + "</row>"), 79},
      {Keyboard("<row conditionValue=\"65535\">" + kA + "</row>"), 78},
      {Keyboard(Repeat("<void />", 9)), 80},
      {Row(""), 81},
      {Keyboard("<area></area>"), 81},
      {Keyboard("<area><key keyType=\"regional\" keyLabel=\"a\" keyTop=\"0%\" keyLeft=\"0%\" keyWidth=\"9%\" "
                "keyHeight=\"9%\" /></area><void />"),
       82},
      {Row(kA) + "x", 82},
      {Row(Repeat(kA, 71)), 58},
      // An element's name ends at a blank or ">".
      {Row("<void/>" + kA), 74},
      {Row("<void />" + kA + "<void />"), 0},
      {Area("<void />"), 74},
      {Row("<key keyType=\"regional\" keyLabel=\"a\">"), 74},
      {Row("<key keyLabel=\"a\" />"), 77},
      {Row("<key keyType=\"regional\" />"), 60},
      {Row("<key keyType=\"regional\" keyLabelShifted=\"A\" />"), 77},
      {Row("<key keyType=\"regional\" keyLabel=\"a\" keyPopupChars=\"b\" keyPopupCodes=\"98\" />"), 76},
      {Row("<key keyType=\"regional\" keyLabel=\"a\" keyTop=\"1%\" />"), 76},
      {Row("<key keyType=\"regional\" keyName=\"RN5KEY_BACK\" />"), 76},
      {Area("<key keyType=\"regional\" keyLabel=\"a\" keyTop=\"0%\" keyWidth=\"9%\" keyHeight=\"9%\" />"), 77},
      {Row("<key keyType=\"function\" keyLabel=\"x\" />"), 77},
      {Row("<key keyType=\"function\" keyName=\"RN5KEY_BACK\" keyLabel=\"a\" keyLabelShifted=\"b\" />"), 76},
      {Row("<key keyType=\"function\" keyName=\"RN5KEY_NONE\" />"), 78},
      {Row("<key keyType=\"function\" keyCodes=\"65\" />"), 35},  // no function key
      {Row("<key keyType=\"regional\" keyCodes=\"97, 98\" />"), 0},
      {Row("<key keyType=\"regional\" keyCodes=\"97 ,98\" />"), 78},
      {Row("<key keyType=\"regional\" keyCodes=\"97 \" />"), 78},
      {Row("<key keyType=\"regional\" keyCodes=\"97,\" />"), 78},
      {Row("<key keyType=\"regional\" keyCodes=\"0\" />"), 78},
      {Row("<key keyType=\"regional\" keyCodes=\"0x10061\" />"), 78},
      {Row("<key keyType=\"regional\" keyCodes=\"4294967393\" />"), 78},
      {Row("<key keyType=\"regional\" keyLabel=\"" + std::string(17, 'a') + "\" />"), 78},
      {Row("<key keyType=\"regional\" keyLabel=\"&none;\" />"), 74},
      {Row("<key keyType=\"regional\" keyLabel=\"&amp\" />"), 74},
      {Row("<key keyType=\"regional\" keyLabel=\"\xE1\x84\" />"), 74},
      {Row("<key keyType=\"regional\" keyLabel=\"\xF0\x9F\x98\x80\" />"), 74},  // past 16 bits
  };
  for (const auto& wanted : kCases) {
    XmlResult result;
    const KeyboardHost host(kNumber, Loader(wanted.text, &result));
    EXPECT_EQ(result.load, wanted.status) << wanted.text;
    // Compares both ways: a refused text leaves no keys, and an accepted one must have some.
    EXPECT_EQ(host.page().keyCount == 0, wanted.status != 0) << wanted.text;
  }
}

TEST(XmlKeyboard, NamesTheLineOfAFault) {
  XmlResult result;
  // Each of the four line ends counts one line, in comments and values too.
  KeyboardHost(kNumber, Loader("<!--\r\n\n\r--><keyboard\rprimaryId=\"1\"\nsecondaryId=\"1\n\"", &result));
  EXPECT_EQ(result.load, 78u);
  EXPECT_EQ(result.line, 6u);
  // A key that the page refuses: it lies where another one is.
  const std::string key =
      "<key keyType=\"regional\" keyLabel=\"a\" keyTop=\"0%\" keyLeft=\"0%\" keyWidth=\"9%\" "
      "keyHeight=\"9%\" />\n";
  KeyboardHost(kNumber, Loader(Area("\n" + key + key + "\n\n"), &result));
  EXPECT_EQ(result.load, 70u);
  EXPECT_EQ(result.line, 4u);
}

TEST(XmlKeyboard, ReadsCharactersInEveryForm) {
  const struct {
    std::string key;
    std::u16string chars, shifted;
  } kCases[] = {
      {"keyType=\"regional\" keyLabel=\"Q\" keyCodes=\"0x51\"", u"qQ", u""},
      {"keyType=\"string\" keyLabel=\"Www.\"", u"Ww.", u""},
      {"keyType=\"nonRegional\" keyLabel=\"&#x41;\"", u")", u""},  // decimal only: the x is passed over
      {"keyType=\"regional\" keyLabel=\"&ntilde;&lang;\"", u"\u00F1\u27E8", u""},
      {"keyType=\"regional\" keyLabel=\"\xE1\x84\x80\"", u"\u1100", u""},
      {"keyType=\"regional\" keyCodes=\"0X62,0x63,98\"", u"bc", u""},
      {"keyType=\"regional\" keyLabel=\"b\" keyLabelShifted=\"X\" keyPopupChars=\"Z\" keyPopupCharsShifted=\"V\"",
       u"bxZv", u"XV"},
      {"keyType=\"function\" keyName=\"RN5KEY_SPACE\" keyLabel=\"space\"", u" ", u""},
  };
  for (const auto& wanted : kCases) {
    SCOPED_TRACE(wanted.key);
    XmlResult result;
    // With addAltChars off the key holds just what its attributes give; otherwise accented letters
    // could join, as they do on the "g" of qwertyEnDB.
    const KeyboardHost host(
        kNumber, Loader(Keyboard("<row><key " + wanted.key + " /></row>", "addAltChars=\"false\""), &result));
    ASSERT_EQ(host.status, 0u);
    EXPECT_EQ(CharsOf(host.key(0).chars), wanted.chars);
    EXPECT_EQ(CharsOf(host.key(0).shiftedChars), wanted.shifted);
  }
}

// Lowering happens while the text is loaded, so a page is bound to the language it was read in.
// After the change the same label has to come out as the dotless i, which a page kept from before
// would not give.
TEST(XmlKeyboard, AnotherLanguageLowersLabelsInItsOwnWay) {
  XmlResult result;
  KeyboardHost host(
      kNumber,
      Loader(Keyboard("<row><key keyType=\"regional\" keyLabel=\"I\" /></row>", "addAltChars=\"false\""), &result));
  EXPECT_EQ(CharsOf(host.key(0).chars), u"i");
  RN5SetLocale(host.buffer.get(), 31);
  EXPECT_EQ(RN5KDB_SetRegionalMode(host.kdb.get()), 0u);  // any call reads the keyboard again
  EXPECT_EQ(CharsOf(host.key(0).chars), u"\u0131");
}

TEST(XmlKeyboard, LoadsOnlyTheLinesOfThePage) {
  // Page 1 must hold the second area's key alone, yet the page count of 2 takes in the lines of
  // both pages. The keys name no size and take it from the keyboard element. The borderGap
  // attribute is not known to the loader: it is counted and passed over, not refused.
  const std::string text = Keyboard(
      "<area conditionValue=\"0\"><key keyType=\"regional\" keyLabel=\"a\" keyTop=\"0%\" keyLeft=\"0%\" /></area>"
      "<area conditionValue=\"1\"><key keyType=\"regional\" keyLabel=\"b\" keyTop=\"50%\" keyLeft=\"50%\" /></area>",
      "keyWidth=\"20%\" keyHeight=\"20%\" borderGap=\"2%\"");
  XmlResult result;
  const KeyboardHost host(kNumber, Loader(text, &result), 1);
  ASSERT_EQ(host.status, 0u);
  EXPECT_EQ(result.unknown, 1u);
  ASSERT_EQ(host.page().keyCount, 1u);
  EXPECT_EQ(host.key(0).chars.units[0], 'b');
  EXPECT_EQ(host.page().pageCount, 2u);
}

// The lines of a 320 by 200 keyboard and the rectangles they should give, in the order of the
// keys.
struct RowCase {
  const char* what;
  std::string lines;
  std::vector<RN5KDBRect> keys;
};

TEST(XmlKeyboard, FillsRowsAndColumns) {
  const auto key = [](const std::string& label, const std::string& more = "") {
    return "<key keyType=\"regional\" keyLabel=\"" + label + "\" " + more + " />";
  };
  // In the first case each key grows from 32 to 101 columns and then stops, leaving the right side
  // free. In the second, "a" keeps its 100 columns and "b" takes the rest up to 317. In the third,
  // two keys of 100 and a void of 20 leave 100 columns, 50 for each open void, so "a" begins at
  // 50. In the fourth the open line pushes the second row down to end at 197.
  const RowCase kCases[] = {
      // 32 and 32 pixels with gaps of 2 leave 250, of which each pass gives a key its share.
      {"two narrow keys",
       "<row keyWidth=\"10%\" keyHeight=\"195dp\">" + key("a") + key("b") + "</row>",
       {{2, 2, 102, 196}, {105, 2, 205, 196}}},
      {"pixels don't grow",
       "<row keyHeight=\"195dp\">" + key("a", "keyWidth=\"100dp\"") + key("b", "keyWidth=\"50%\"") + "</row>",
       {{2, 2, 101, 196}, {104, 2, 317, 196}}},
      {"a void with a size, and two that share the rest",
       "<row keyWidth=\"100dp\" keyHeight=\"196dp\"><void />" + key("a") + "<void voidSize=\"20dp\" />" + key("b") +
           "<void /></row>",
       {{50, 2, 149, 197}, {170, 2, 269, 197}}},
      {"a flexible line takes what is left",
       "<row keyWidth=\"316dp\" keyHeight=\"50dp\">" + key("a") +
           "</row><void /><row keyWidth=\"316dp\" "
           "keyHeight=\"50dp\">" +
           key("b") + "</row>",
       {{2, 2, 317, 51}, {2, 148, 317, 197}}},
  };
  for (const RowCase& wanted : kCases) {
    SCOPED_TRACE(wanted.what);
    XmlResult result;
    const KeyboardHost host(kNumber, Loader(Keyboard(wanted.lines), &result));
    ASSERT_EQ(host.status, 0u);
    // Must hold before the loop, which indexes the page by the expected keys.
    ASSERT_EQ(host.page().keyCount, wanted.keys.size());
    for (size_t i = 0; i < wanted.keys.size(); ++i) {
      const RN5KDBRect& rect = host.key(static_cast<uint32_t>(i)).rect;
      EXPECT_EQ(rect.left, wanted.keys[i].left) << i;
      EXPECT_EQ(rect.top, wanted.keys[i].top) << i;
      EXPECT_EQ(rect.right, wanted.keys[i].right) << i;
      EXPECT_EQ(rect.bottom, wanted.keys[i].bottom) << i;
    }
  }
}

TEST(XmlKeyboard, IsRefusedOutsideAReadCallback) {
  XmlResult result;
  KeyboardHost host(kNumber, Loader(Row(kA), &result));
  // The host has finished its load, so a sound text is turned down with 66, the answer Add gives
  // there too. The null workspace plays no part in the answer.
  EXPECT_EQ(RN5KDB_Load_XmlKDB(host.kdb.get(), 0, 0, 0, padDB.text, padDB.length, nullptr, nullptr, nullptr), 66u);
}

// Cut off anywhere or with any byte changed, a text gives a status and a page without keys, or a whole page.
TEST(XmlKeyboard, SurvivesDamage) {
  // The three texts differ in kind: a pad without function keys, a pad with them and a full
  // keyboard with them.
  const struct {
    const RN5KeyboardText& text;
    uint32_t number;
  } kTexts[] = {{padDB, 2564}, {padKorDB, 1554}, {qwertyKorDB, 2322}};
  for (const auto& source : kTexts) {
    // Built from the stated length, so the test does not rely on a terminator.
    const std::string whole(reinterpret_cast<const char*>(source.text.text), source.text.length);
    XmlResult result;
    std::string given = whole;
    // One record reads them all: the memory of a fresh one costs thirty times as much as reading a text.
    const KeyboardHost host(source.number, [&](RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
      // Reads the variable "given" at the time of the call; Loader then copies it, so each read
      // sees the latest damage.
      return Loader(given, &result)(kdb, number, page);
    });
    const auto check = [&](const std::string& text, size_t at) {
      given = text;
      // Reads the page again with the text just set. A failed ASSERT leaves this lambda only, so
      // the loop goes on with the next change.
      const RN5Status status = RN5KDB_InvalidateLoadedKdbInfo(host.kdb.get());
      ASSERT_EQ(host.page().keyCount == 0, status != 0) << at;
    };
    for (size_t at = 0; at < whole.size(); ++at) {
      // Keeps the first "at" bytes, beginning with an empty text.
      check(whole.substr(0, at), at);
      // An exclusive or with a value other than 0 always changes the byte. 0x20 swaps the case of
      // letters, 0x80 makes ASCII bytes into parts of longer characters, and 0x7F flips the seven
      // low bits at once.
      for (const char change : {'\x01', '\x20', '\x80', '\x7F'}) {
        std::string text = whole;
        text[at] = static_cast<char>(text[at] ^ change);
        check(text, at);
      }
    }
  }
}

}  // namespace
