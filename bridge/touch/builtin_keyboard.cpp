#include "bridge/touch/builtin_keyboard.h"

#include "bridge/files/databases.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "engine/core/layouts/xml_keyboard.h"

RN5Status ReadBuiltinKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t page, uint16_t width, uint16_t height) {
  constexpr struct {
    uint32_t number;
    const RN5KeyboardText& layout;
  } kLayouts[] = {
      {kChineseKeypad, padDB},     {kPinyinKeyboard, pinyinDB},
      {kBopomofoKeyboard, bpmfDB}, {kDoublePinyinKeyboard, doublepinyinDB},
      {kEnglishKeypad, padEnDB},   {kEnglishKeyboard, qwertyEnDB},
      {kKoreanKeypad, padKorDB},   {kKoreanKeyboard, qwertyKorDB},
  };
  for (const auto& row : kLayouts) {
    if (row.number != number) continue;
    const auto load = [&](uint16_t w, uint16_t h) {
      return RN5KDB_Load_XmlKDB(keyboard, w, h, page, row.layout.text, row.layout.length, nullptr, nullptr, nullptr);
    };
    if (load(width, height) == kRn5Ok) return kRn5Ok;
    RN5KDB_Load_Reset(keyboard);  // of the keys that had room
    return load(0, 0);
  }
  return kNotServed;
}
