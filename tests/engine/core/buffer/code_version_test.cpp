/*
 * Compares the core's version text, the sizes a caller was compiled with, and the conversions of
 * 16-bit units to UTF-8 and digits with fixed expectations. The functions work on local arrays,
 * with no engine behind them. Results go into the caller's memory, and their length comes back
 * through a pointer or as the return value. The size check also corrects what the caller passed,
 * so its calls build on each other.
 */
#include "engine/core/buffer/code_version.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/symbols/unit_text.h"

namespace {

TEST(CodeVersion, TextIsTheOneCallersKnow) {
  uint16_t text[100];
  uint16_t count = 0;
  // Room for 100 units is demanded although the text is much shorter.
  EXPECT_EQ(RN5GetCodeVersion(text, 99, &count), kRn5TextBufferTooSmall);
  EXPECT_EQ(RN5GetCodeVersion(nullptr, 100, &count), kRn5NullArgument);
  ASSERT_EQ(RN5GetCodeVersion(text, 100, &count), kRn5Ok);
  EXPECT_EQ(std::string(text, text + count), "PYM V09.07.02.00 18:28:18 Feb 17 2014 754>");
}

TEST(CodeVersion, CorrectsTheCallersSizes) {
  uint8_t types[] = {1, 2, 4, 8, 1, 2, 4, 4, 2, 1, 4, 4, 4, 4};
  uint16_t record = sizeof(RN5SymbRecord);
  uint32_t info = 17;
  RN5CompileSizes sizes{{}, &record, &info};
  for (int i = 0; i < 14; ++i) sizes.types[i] = &types[i];
  EXPECT_EQ(RN5_CheckCompileParameters(sizes), 0x8008u);
  EXPECT_EQ(info, sizeof(RN5WordSymbInfo));
  // The first call has corrected the sizes in place, so the same record now passes.
  EXPECT_EQ(RN5_CheckCompileParameters(sizes), 0u);

  types[0] = 3;
  sizes.types[5] = nullptr;
  // One missing pointer makes the whole check fail before anything is corrected, so the wrong 3
  // stays.
  EXPECT_EQ(RN5_CheckCompileParameters(sizes), kCheckFailed);
  EXPECT_EQ(types[0], 3);
}

TEST(UnitText, Utf8) {
  // The counter has 32 bits because a 16-bit one would wrap to 0 after 0xFFFF and never end the
  // loop.
  for (uint32_t unit = 0; unit <= 0xFFFF; ++unit) {
    uint8_t bytes[3];
    const uint32_t length = _RN5_EncodeUtf8(unit, bytes);
    ASSERT_EQ(length, unit <= 0x7F ? 1u : unit <= 0x7FF ? 2u : 3u);
    // Starts with all bits inverted, so a decoder that wrote nothing would be noticed.
    uint16_t back = ~unit;
    ASSERT_EQ(_RN5_DecodeUtf8(bytes, bytes + length, &back), length);
    ASSERT_EQ(back, unit);
  }
  struct Row {
    std::string bytes;
    uint8_t length;
    uint16_t unit;
  };
  const Row rows[] = {
      {"\xF0\x9F\x98\x80", 0, 7},  // past 16 bits: nothing is written
      {"\x80", 1, 0x80},           // a lost following byte stands for itself
      {"\xE4\xB8", 2, 0},          // cut off
      {"\xE0\x01\x01", 0, 7},      // marks missing
      {"", 0, 0},
  };
  for (const Row& row : rows) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(row.bytes.data());
    // A 7 in the expected unit means that nothing was written. An empty input, in contrast, writes
    // 0.
    uint16_t unit = 7;
    EXPECT_EQ(_RN5_DecodeUtf8(bytes, bytes + row.bytes.size(), &unit), row.length);
    EXPECT_EQ(unit, row.unit);
  }
}

TEST(UnitText, Digits) {
  for (uint32_t value : {0u, 9u, 10u, 4294967295u}) {
    // Ten units are just enough for the largest value, 4294967295. No terminator is written, so
    // the count marks the end.
    uint16_t text[10];
    uint32_t count = 0;
    _RN5_UIntToDecimalText(value, text, &count);
    EXPECT_EQ(std::string(text, text + count), std::to_string(value));
  }
  uint16_t hex[2];
  _RN5_ByteToHexText(0xB7, hex);
  EXPECT_EQ(std::string(hex, hex + 2), "B7");
}

}  // namespace
