#include "bridge/chinese/keyboard.h"

#include "bridge/touch/builtin_keyboard.h"
#include "bridge/touch/trace_keyboard.h"
#include "engine/core/input/key_input.h"
#include "platform/one_shot_timer.h"

namespace {

uint16_t RN5XmlLayoutWidth;
uint16_t RN5XmlLayoutHeight;

OneShotTimer keyTimer;

bool keypadForDigits;  // in place of the keyboard that was chosen

RN5Status ReadKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t page) {
  return ReadBuiltinKeyboard(keyboard, number, page, RN5XmlLayoutWidth, RN5XmlLayoutHeight);
}

RN5Status ChangeKeyboard(uint32_t number) {
  RN5KDB_SetKdbNum(&sCPIME.keyboard, number, 0, 0, 0);
  return StartChineseKeyboard(number);
}

}  // namespace

bool CHN_IsInMode(uint32_t mode) {
  if (mode == kJavaTrace) return sCPIME.mode == kJavaTrace;
  return mode < std::size(kChineseModes) && sCPIME.mode == mode &&
         sCPIME.ling.inputMode == kChineseModes[mode].engineMode;
}

RN5Status StartChineseKeyboard(uint32_t number) {
  return RN5KDB_Init(&sCPIME.keyboard, &sCPIME.input, number, 0, 0, 0, ReadKeyboard, nullptr, nullptr);
}

RN5Status SetUpChineseKeyboard(uint32_t mode, bool keypad) {
  if (mode >= std::size(kChineseModes)) return kRn5Ok;  // traces are drawn over the keyboard that is there
  keypadForDigits = false;
  const uint32_t wanted = keypad ? kChineseKeypad : kChineseModes[mode].keyboard;
  const bool multitap = keypad && (mode == kJavaCangjie || mode == kJavaQuickCangjie);
  uint32_t number = 0;
  uint32_t secondary = 0;
  RN5Status status = RN5KDB_GetKdbNum(&sCPIME.keyboard, &number, &secondary);
  if (number != wanted) status = ChangeKeyboard(wanted);
  const bool inMultitap = (sCPIME.keyboard.mode & kModeMultitap) != 0;
  if (multitap && !inMultitap) return RN5KDB_SetMultiTapMode(&sCPIME.keyboard, 1, 0);
  if (!multitap && inMultitap) return RN5KDB_SetAmbigMode(&sCPIME.keyboard, 0, 0);
  return status;
}

void ShowKeysOfDigits() {
  uint32_t number = 0;
  uint32_t secondary = 0;
  RN5KDB_GetKdbNum(&sCPIME.keyboard, &number, &secondary);
  const bool onKeypad = number == kChineseKeypad && !keypadForDigits;
  SetUpChineseKeyboard(sCPIME.mode, true);
  keypadForDigits = !onKeypad;
}

void ShowKeysOfLetters() {
  if (keypadForDigits) SetUpChineseKeyboard(sCPIME.mode, false);
}

void StartMultitapSecond() { StartOneShotTimer(&keyTimer); }

void EndMultitapWhenDue() {
  if (!OneShotTimerRang(&keyTimer)) return;
  RN5KDB_TimeOut(&sCPIME.keyboard);
  RN5KDB_TimeOut(KeyboardOfTaps(&sCPIME.input));
}

void PYM_CHN_SetXMLLayoutValue(uint16_t width, uint16_t height) {
  RN5XmlLayoutWidth = width;
  RN5XmlLayoutHeight = height;
  setKBDSize(width, height);
}

void PYM_CHN_DoublePY_SetSolution(uint32_t scheme) {
  EndMultitapWhenDue();
  sCPIME.doublePinyinScheme = scheme;
  uint32_t number = 0;
  uint32_t secondary = 0;
  if (RN5KDB_GetKdbNum(&sCPIME.keyboard, &number, &secondary) == kRn5Ok) ChangeKeyboard(number);
}

RN5Status PYM_CHN_EnableErrorCorrect(bool on) {
  EndMultitapWhenDue();
  return on ? RN5KDB_SetRegionalMode(&sCPIME.keyboard) : RN5KDB_SetDiscreteMode(&sCPIME.keyboard);
}
