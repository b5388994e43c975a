// The keyboards that the library brings along. Read callbacks load them with RN5KDB_Load_XmlKDB.
#pragma once

#include <cstddef>
#include <cstdint>

struct RN5KeyboardText {
  const uint8_t* text;
  size_t length;
};

// The numbers they are asked for by. What Java draws in place of one has the same.
enum RN5KeyboardNumber : uint32_t {
  kChineseKeypad = 2564,
  kPinyinKeyboard = 3332,
  kBopomofoKeyboard = 3588,
  kDoublePinyinKeyboard = 3844,
  kEnglishKeypad = 1545,
  kEnglishKeyboard = 1801,
  kKoreanKeypad = 1554,
  kKoreanKeyboard = 2322,
};

// Chinese.
extern const RN5KeyboardText padDB;        // phone keypad; page 1 is a 3 x 3 keypad of letters
extern const RN5KeyboardText padTabletDB;  // the same for tablets; no callback serves it
extern const RN5KeyboardText pinyinDB;     // QWERTY
extern const RN5KeyboardText bpmfDB;
extern const RN5KeyboardText doublepinyinDB;

// Alphabetic.
extern const RN5KeyboardText padEnDB;  // phone keypad
extern const RN5KeyboardText qwertyEnDB;

// Korean.
extern const RN5KeyboardText padKorDB;  // phone keypad, consonants by repeated taps
extern const RN5KeyboardText qwertyKorDB;
