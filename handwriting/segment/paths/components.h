// Looks up a character in one of the tables of its parts.
#pragma once

#include <cstdint>

// A table is rows of `length` characters, parted by spaces. Returns the character's first row; null without one.
inline const char16_t* FindComponents(const char16_t* table, int length, uint16_t character) {
  while (*table != character) {
    if (table[length] == 0) return nullptr;
    table += length + 1;
  }
  return table;
}
