// The names of function keys in keyboard texts, and the symbols that the keys give.
//
// The XML format spells them exactly; the text format in capitals or not.
#pragma once

#include "engine/core/layouts/hashed_words.h"

struct RN5KeyName {
  uint32_t hash;
  uint32_t foldedHash;
  uint16_t symbol;

  constexpr RN5KeyName(const char* name, uint16_t keySymbol)
      : hash(HashName(name)), foldedHash(HashFoldedName(name)), symbol(keySymbol) {}
};

constexpr RN5KeyName kKeyNames[] = {
    {"RN5KEY_BACK", 8},
    {"RN5KEY_TAB", 9},
    {"RN5KEY_LINEFEED", 10},
    {"RN5KEY_RETURN", 13},
    {"RN5KEY_SPACE", 32},
    {"RN5KEY_CUT", 3949},
    {"RN5KEY_COPY", 3950},
    {"RN5KEY_PASTE", 3951},
    {"RN5KEY_UNDO", 4029},
    {"RN5KEY_REDO", 4045},
    {"RN5KEY_HOME", 4059},
    {"RN5KEY_END", 4060},
    {"RN5KEY_INSERT", 4064},
    {"RN5KEY_DELETE", 4065},
    {"RN5KEY_ESCAPE", 4066},
    {"RN5KEY_SYMBOL", 4067},
    {"RN5KEY_SHIFT", 4068},
    {"RN5KEY_CAPSLOCK", 4069},
    {"RN5KEY_CONTROL", 4070},
    {"RN5KEY_ALT", 4071},
    {"RN5KEY_FUNCTION", 4072},
    {"RN5KEY_OPTION", 4073},
    {"RN5KEY_MENU", 4074},
    {"RN5KEY_SEARCH", 4075},
    {"RN5KEY_GO", 4076},
    {"RN5KEY_NEXT", 4077},
    {"RN5KEY_PREVIOUS", 4078},
    {"RN5KEY_DONE", 4079},
    {"RN5KEY_SEND", 4080},
    {"RN5KEY_LEFT", 4081},
    {"RN5KEY_RIGHT", 4082},
    {"RN5KEY_UP", 4083},
    {"RN5KEY_DIGITLAYOUT", 4084},
    {"RN5KEY_DOWN", 4085},
    {"RN5KEY_LANGUAGE", 4086},
    {"RN5KEY_LETTERLAYOUT", 4087},
    {"RN5KEY_SYMBOLLAYOUT", 4088},
    {"RN5KEY_HIDE", 4089},
    {"RN5KEY_SETTINGS", 4090},
    {"RN5KEY_VOICE", 6429},
    {"RN5KEY_HANDWRITING", 6430},
    {"RN5KEY_EMOJI", 6431},
    {"RN5KEY_CLEAR", 6444},
    {"RN5KEY_SELECTALL", 6445},
    {"RN5KEY_PAGEUP", 6446},
    {"RN5KEY_PAGEDOWN", 6447},
    {"RN5KEY_DIACRITIC", 6460},
    {"RN5KEY_COMPOSE", 6461},
    {"RN5KEY_FUNCTION1", 6462},
    {"RN5KEY_FUNCTION2", 6463},
    {"RN5KEY_FUNCTION3", 2936},
    {"RN5KEY_FUNCTION4", 2937},
    {"RN5KEY_FUNCTION5", 2938},
    {"RN5KEY_FUNCTION6", 2939},
    {"RN5KEY_FUNCTION7", 2940},
    {"RN5KEY_FUNCTION8", 2941},
    {"RN5KEY_FUNCTION9", 2942},
    {"RN5KEY_FUNCTIONA", 2943},
    {"RN5KEY_FUNCTIONB", 2896},
    {"RN5KEY_FUNCTIONC", 2897},
    {"RN5KEY_FUNCTIOND", 2898},
    {"RN5KEY_FUNCTIONE", 2899},
    {"RN5KEY_FUNCTIONF", 2900},
    {"RN5KEY_USER0", 43575},
    {"RN5KEY_USER1", 43576},
    {"RN5KEY_USER2", 43577},
    {"RN5KEY_USER3", 43578},
    {"RN5KEY_USER4", 43579},
    {"RN5KEY_USER5", 43580},
    {"RN5KEY_USER6", 43581},
    {"RN5KEY_USER7", 43582},
    {"RN5KEY_USER8", 43583},
    {"RN5KEY_USER9", 1970},
    {"RN5KEY_USERA", 1971},
    {"RN5KEY_USERB", 1972},
    {"RN5KEY_USERC", 1973},
    {"RN5KEY_USERD", 1974},
    {"RN5KEY_USERE", 1975},
    {"RN5KEY_USERF", 1976},
};

// The symbol of a key name, or 0 when there is no such name.
constexpr uint16_t SymbolOfKeyName(uint32_t hash) {
  for (const RN5KeyName& name : kKeyNames) {
    if (name.hash == hash) return name.symbol;
  }
  return 0;
}
constexpr uint16_t SymbolOfFoldedKeyName(uint32_t foldedHash) {
  for (const RN5KeyName& name : kKeyNames) {
    if (name.foldedHash == foldedHash) return name.symbol;
  }
  return 0;
}
