// The keyboard of each input mode, and the second in which a key of the phone's keypad changes its letter.
#pragma once

#include <iterator>

#include "bridge/chinese/instance.h"
#include "engine/core/layouts/builtin_keyboards.h"

constexpr struct {
  uint32_t engineMode;
  uint32_t keyboard;  // without the keypad
} kChineseModes[] = {
    {kCpBopomofo, kBopomofoKeyboard},         {kCpPinyin, kPinyinKeyboard},  {kCpStroke, kChineseKeypad},
    {kCpDoublePinyin, kDoublePinyinKeyboard}, {kCpCangjie, kPinyinKeyboard}, {kCpQuickCangjie, kPinyinKeyboard},
};
static_assert(std::size(kChineseModes) == kJavaTrace, "traces are drawn over the keyboard that is there");

// The engine is in the mode that Java chose.
bool CHN_IsInMode(uint32_t mode);
// The letters of a key lie behind one another.
inline bool IsInCangjie() { return CHN_IsInMode(kJavaCangjie) || CHN_IsInMode(kJavaQuickCangjie); }

RN5Status StartChineseKeyboard(uint32_t number);
// Selects the keyboard of a mode.
RN5Status SetUpChineseKeyboard(uint32_t mode, bool keypad);
// A digit means a key of the phone's keypad, whatever keyboard was chosen. The letters behind it are on that again.
void ShowKeysOfDigits();
void ShowKeysOfLetters();

void StartMultitapSecond();
// When it is over, the same key starts a new letter. Every call that touches the keyboard asks first.
void EndMultitapWhenDue();

// Makes candidates of what a finger drew or tapped on Java's keyboard. Where there are none it is given up, and the
// list before it stays.
RN5Status CHN_BuildSpell();
