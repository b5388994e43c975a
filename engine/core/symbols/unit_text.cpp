/*
 * Spells bytes and numbers as UTF-16 digits and carries single UTF-16 units to UTF-8 and back. The
 * functions share no state and write straight into the caller's buffers without a terminator, so
 * the caller goes by the count, which is two for a byte.
 */
#include "engine/core/symbols/unit_text.h"

namespace {

// What the marks of the lead and the following bytes add up to, by length.
constexpr uint32_t kUtf8Marks[] = {0, 0, 0x3080, 0xE2080, 0x3C82080};

uint32_t Utf8Length(uint8_t lead) {
  if (lead >= 0xF0) return 4;
  if (lead >= 0xE0) return 3;
  return lead >= 0xC0 ? 2 : 1;
}

}  // namespace

void _RN5_ByteToHexText(uint8_t byte, uint16_t* text) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  text[0] = static_cast<uint16_t>(kDigits[byte >> 4]);
  text[1] = static_cast<uint16_t>(kDigits[byte & 15]);
}

void _RN5_UIntToDecimalText(uint32_t value, uint16_t* text, uint32_t* count) {
  uint32_t digits = 1;
  for (uint32_t rest = value; rest >= 10; rest /= 10) ++digits;
  *count = digits;
  // Fills from the last digit back, as the remainder by ten gives the lowest one first. Zero
  // counts as one digit, so it is written as '0'.
  for (; digits > 0; value /= 10) text[--digits] = static_cast<uint16_t>('0' + value % 10);
}

uint32_t _RN5_EncodeUtf8(uint16_t unit, uint8_t* bytes) {
  const auto tail = [unit](int shift) { return static_cast<uint8_t>(0x80 | (unit >> shift & 0x3F)); };
  if (unit <= 0x7F) {
    bytes[0] = static_cast<uint8_t>(unit);
    return 1;
  }
  if (unit <= 0x7FF) {
    bytes[0] = static_cast<uint8_t>(0xC0 | unit >> 6);
    bytes[1] = tail(0);
    return 2;
  }
  bytes[0] = static_cast<uint8_t>(0xE0 | unit >> 12);
  bytes[1] = tail(6);
  bytes[2] = tail(0);
  return 3;
}

uint8_t _RN5_DecodeUtf8(const uint8_t* bytes, const uint8_t* end, uint16_t* unit) {
  if (end && bytes >= end) {
    *unit = 0;
    return 0;
  }
  const uint32_t length = Utf8Length(bytes[0]);
  if (end && static_cast<size_t>(end - bytes) < length) {
    *unit = 0;
    return static_cast<uint8_t>(end - bytes);
  }
  uint32_t value = 0;
  // Adds the bytes with their marks still on and takes all marks off at once: C3 A9 gives 0x3169,
  // and less 0x3080 that is 0xE9.
  for (uint32_t i = 0; i < length; ++i) value = (value << 6) + bytes[i];
  value -= kUtf8Marks[length];
  if (value >= 0x10000) return 0;
  *unit = static_cast<uint16_t>(value);
  return static_cast<uint8_t>(length);
}
