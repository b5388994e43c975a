// What the files of the Chinese adapter share: its state, and the steps that several of them take.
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

// The engine is in the mode that Java chose.
bool CHN_IsInMode(uint32_t mode);
// Selects the keyboard of a mode.
RN5Status SetUpChineseKeyboard(uint32_t mode, bool keypad);

// The second after a key is over: the same key starts a new letter. Every call that touches the keyboard asks first.
void EndMultitapWhenDue();

RN5Status BuildChineseList();
// For a dictionary that has just been attached.
RN5Status StartChineseInput();

// ---- Dictionaries of a database ----

// Allocates what is missing of the buffers.
void AllocateDictionaries();
// Attaches those of a database. What was exported when it was left comes back.
void AttachDictionaries(int32_t database);
// Keeps the user's phrases while their database is away.
void KeepUserPhrases();
void FreeMakerDictionaries();
