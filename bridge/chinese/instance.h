// What the files of the Chinese adapter share: its state, Java's input modes, and the list.
#pragma once

#include "bridge/chinese/chinese.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/keyboards/keyboard.h"

enum ChineseMode : uint32_t {
  kJavaBopomofo = 0,
  kJavaPinyin = 1,
  kJavaStroke = 2,
  kJavaDoublePinyin = 3,
  kJavaCangjie = 4,
  kJavaQuickCangjie = 5,
  kJavaTrace = 6,
};

constexpr uint32_t kPrefixUnits = 256;

struct ChineseInstance {
  RN5WordSymbInfo input;
  RN5KDBInfo keyboard;
  RN5CPLingInfo ling;
  uint16_t prefix[kPrefixUnits];  // the last one handed out
  uint16_t spelling[kCpMaxSpell];
  uint32_t spellingLength;  // every accepted key counts it up, too: not 0 while something is typed
  uint8_t validTones;       // bit n: tone n + 1 gives candidates
  uint32_t mode;            // ChineseMode, as Java set it
  uint32_t doublePinyinScheme;
  RN5CPPhrase phrase;  // the last candidate
};
extern ChineseInstance sCPIME;

RN5Status BuildChineseList();
// For a dictionary that has just been attached.
RN5Status StartChineseInput();
