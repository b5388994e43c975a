// What both kinds of keyboard text are read with: lines are counted and digits valued alike.
#pragma once

#include <cstdint>

// CR, LF and either pair of them end one line.
struct LineCounter {
  uint32_t line = 1;
  uint8_t lineEnd = 0;  // the CR or LF just passed, whose partner belongs to the same line end

  void pass(uint8_t byte) {
    const bool ends = byte == '\r' || byte == '\n';
    const bool partner = ends && lineEnd != 0 && lineEnd != byte;
    if (ends && !partner) ++line;
    lineEnd = ends && !partner ? byte : 0;
  }
};

constexpr bool IsDigit(uint16_t unit) { return unit >= '0' && unit <= '9'; }

// The value of a digit in either case, or the base when it is none.
constexpr uint32_t DigitValue(uint16_t unit, uint32_t base) {
  uint32_t value = base;
  if (IsDigit(unit)) value = unit - '0';
  if (unit >= 'a' && unit <= 'f') value = unit - 'a' + 10;
  if (unit >= 'A' && unit <= 'F') value = unit - 'A' + 10;
  return value < base ? value : base;
}
