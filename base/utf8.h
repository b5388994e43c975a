// Texts as the bytes that the system names its files by.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

// Half of a surrogate pair is no character: a question mark takes its place, as in Java's own file names.
inline std::string ToUtf8(const uint16_t* units, size_t count) {
  constexpr uint8_t kLeads[] = {0, 0xC0, 0xE0, 0xF0};  // by the bytes that follow
  std::string text;
  for (size_t i = 0; i < count; ++i) {
    uint32_t character = units[i];
    if ((character & 0xF800) == 0xD800) {
      const bool pair = character < 0xDC00 && i + 1 < count && (units[i + 1] & 0xFC00) == 0xDC00;
      character = pair ? 0x10000 + ((character & 0x3FF) << 10 | (units[++i] & 0x3FF)) : '?';
    }
    const uint32_t following = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    text += static_cast<char>(kLeads[following] | character >> 6 * following);
    for (uint32_t left = following; left-- > 0;) text += static_cast<char>(0x80 | (character >> 6 * left & 0x3F));
  }
  return text;
}
