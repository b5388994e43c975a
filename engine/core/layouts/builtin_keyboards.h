// The keyboards that the library brings along. Read callbacks load them with RN5KDB_Load_XmlKDB.
#pragma once

#include <cstddef>
#include <cstdint>

struct RN5KeyboardText {
  const uint8_t* text;
  size_t length;
};

// Chinese.
extern const RN5KeyboardText padDB;           // 2564: phone keypad; page 1 is a 3 x 3 keypad of letters
extern const RN5KeyboardText padTabletDB;     // 2564: the same for tablets; no callback serves it
extern const RN5KeyboardText pinyinDB;        // 3332: QWERTY
extern const RN5KeyboardText bpmfDB;          // 3588
extern const RN5KeyboardText doublepinyinDB;  // 3844

// Alphabetic.
extern const RN5KeyboardText padEnDB;     // 1545: phone keypad
extern const RN5KeyboardText qwertyEnDB;  // 1801

// Korean.
extern const RN5KeyboardText padKorDB;     // 1554: phone keypad, consonants by repeated taps
extern const RN5KeyboardText qwertyKorDB;  // 2322
