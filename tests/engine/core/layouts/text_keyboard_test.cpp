/*
 * Checks the loader for keyboards written as plain text with a header and one section per page.
 * One sound sample, kText, is loaded as it stands, then with single phrases replaced, then cut off
 * or altered at each of its bytes. Loader wraps a text as a read callback, KeyboardHost runs it,
 * and the tests look at the status, the line named and the resulting page. Throughout, a failed
 * load must leave a page without keys.
 */
#include "engine/core/layouts/text_keyboard.h"

#include <gtest/gtest.h>

#include <cstring>

#include "tests/support/keyboard_host.h"

namespace {

constexpr uint32_t kNumber = 0x0709;

// The text is copied into a heap block of exactly its size, so a memory checker can notice a read
// past the end. The block is freed when the callback returns, so the page must not depend on the
// text afterwards. The line pointer is kept as it is and must outlive the host.
KeyboardHost::Load Loader(const std::string& text, uint32_t* line) {
  return [=](RN5KDBInfo* kdb, uint32_t, uint16_t page) {
    const auto bytes = std::make_unique<uint8_t[]>(text.size());
    std::memcpy(bytes.get(), text.data(), text.size());
    return RN5KDB_Load_TextKDB(kdb, page, bytes.get(), text.size(), line);
  };
}

const std::string kText = R"(made by hand // [not a section]
[Layout Header]
FORMAT major version = 3
format minor version = 1
source id = 7
primary id = 0x09
secondary id = 0x07
layout width = 320
layout height = 216
total pages = 2
symbol bytes = 2
symbol class = 15

[page 0.0]
total keys = 2
key 0 left = 2
key 0 top = 2
key 0 bottom = 58
key 0 right = 33
key 0 type = regional
key 0 total chars = 2
key 0 char 0 = 0x71
key 0 char 1 = 81
key 1 left = 100 key 1 top = 2 key 1 right = 133 key 1 bottom = 58
key 1 type = anything
key 1 total chars = 1
key 1 char 0 = rn5key_Space
[page 1.0]
total keys = 1
key 0 left = 0 key 0 top = 0 key 0 right = 9 key 0 bottom = 9
key 0 type = string
key 0 total chars = 3
key 0 char 0 = 0x77 key 0 char 1 = 0x78 key 0 char 2 = 0x79
)";

// Changes the first occurrence only. The phrase must occur in kText; otherwise find gives npos and
// replace throws.
std::string Replace(const std::string& from, const std::string& to) {
  std::string text = kText;
  return text.replace(text.find(from), from.size(), to);
}

TEST(TextKeyboard, LoadsThePageAskedFor) {
  const KeyboardHost first(kNumber, Loader(kText, nullptr));
  ASSERT_EQ(first.status, 0u);
  ASSERT_EQ(first.page().keyCount, 2u);
  EXPECT_EQ(first.page().pageCount, 2u);
  // 0x71 is "q" and decimal 81 is "Q", so both notations are read.
  EXPECT_EQ(CharsOf(first.key(0).chars), u"qQ");
  EXPECT_EQ(first.key(0).rect.right, 33);
  // The type "anything" ends up as a function key, and its code is found by name whatever the case
  // of the letters.
  EXPECT_EQ(first.key(1).kind, kKeyFunction);
  EXPECT_EQ(CharsOf(first.key(1).chars), u" ");

  const KeyboardHost second(kNumber, Loader(kText, nullptr), 1);
  ASSERT_EQ(second.status, 0u);
  EXPECT_EQ(second.key(0).kind, kKeyString);
  EXPECT_EQ(CharsOf(second.key(0).chars), u"wxy");
}

TEST(TextKeyboard, NamesWhatIsWrongAndWhere) {
  const struct {
    std::string text;
    RN5Status status;
    uint32_t line;
  } kCases[] = {
      {"", 27, 0},
      {"\xFF\xFE", 84, 0},
      {"no section at all", 74, 1},
      {Replace("major version = 3", "major version = 2"), 15, 4},
      {Replace("symbol class = 15", "symbol class = 14"), 78, 14},
      {Replace("total pages = 2", "total pages = 0"), 87, 14},
      {Replace("source id", "sauce id"), 74, 5},
      {Replace("[page 0.0]", "[page 1.0]"), 85, 14},
      {Replace("key 0 right", "key 0 left"), 74, 19},
      {Replace("key 0 right = 33", "key 0 right = 320"), 69, 16},
      {Replace("total chars = 2", "total chars = 0"), 60, 22},
      {Replace("total chars = 2", "total chars = 101"), 61, 22},
      {Replace("0x71", "RN5KEY_BACK"), 74, 22},
      {Replace("0x71", "0x10071"), 78, 23},
      {Replace("char 1 = 81", "char 2 = 81"), 74, 23},
      {Replace("[page 1.0]", "page 1.0"), 82, 28},
  };
  for (const auto& wanted : kCases) {
    uint32_t line = 0;
    const KeyboardHost host(kNumber, Loader(wanted.text, &line));
    EXPECT_EQ(host.status, wanted.status) << wanted.text;
    EXPECT_EQ(line, wanted.line) << wanted.text;
    EXPECT_EQ(host.page().keyCount, 0u);
  }
  uint32_t line = 0;
  // Page 2 is past the two pages of the header and gives 17. In the next check page 1 is within
  // range, but the section found in its place carries another number.
  EXPECT_EQ(KeyboardHost(kNumber, Loader(kText, &line), 2).status, 17u);
  EXPECT_EQ(KeyboardHost(kNumber, Loader(Replace("[page 1.0]", "[page 2.0]"), &line), 1).status, 85u);
}

TEST(TextKeyboard, SurvivesDamage) {
  for (uint16_t page = 0; page < 2; ++page) {
    std::string text = kText;
    // One record reads them all: the memory of a fresh one costs more than reading a text.
    const KeyboardHost host(
        kNumber,
        [&text](RN5KDBInfo* kdb, uint32_t number, uint16_t wanted) {
          // The loader is built anew for each read because it copies the text; one made beforehand
          // would keep giving the undamaged one.
          return Loader(text, nullptr)(kdb, number, wanted);
        },
        page);
    for (size_t at = 0; at < kText.size(); ++at) {
      // 0 cuts the text off before this byte; the others flip one bit each, of which 0x20 turns a
      // letter into its other case.
      for (const int change : {0, 1, 0x20, 0x80}) {
        text = change ? kText : kText.substr(0, at);
        if (change) text[at] = static_cast<char>(text[at] ^ change);
        // Makes the record read again through the callback, which now sees the damaged text. Many
        // changes do no harm, so no fixed status is expected, just that failure and an empty page
        // go together.
        const RN5Status status = RN5KDB_InvalidateLoadedKdbInfo(host.kdb.get());
        ASSERT_EQ(host.page().keyCount == 0, status != 0) << at;
      }
    }
  }
}

}  // namespace
