// Text of files in the engine's units.
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/symbols/unit_text.h"

// Empty for text that is malformed or has a character beyond 16 bits.
inline std::u16string Utf16(const std::string& text) {
  std::u16string units;
  const uint8_t* at = reinterpret_cast<const uint8_t*>(text.data());
  const uint8_t* end = at + text.size();
  while (at != end) {
    uint16_t unit = 0;
    const uint8_t read = _RN5_DecodeUtf8(at, end, &unit);
    if (read == 0) return {};
    units += static_cast<char16_t>(unit);
    at += read;
  }
  return units;
}

inline std::string Utf8(char16_t unit) {
  uint8_t bytes[3];
  const uint32_t length = _RN5_EncodeUtf8(unit, bytes);
  return std::string(bytes, bytes + length);
}
