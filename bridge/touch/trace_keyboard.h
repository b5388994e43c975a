// The keyboard that Java describes key by key, for traces and taps.
//
// It serves the language in use, whose adapter says with every change of mode what the keyboard needs of it.
#pragma once

#include <cstdint>

#include "engine/core/buffer/input_symbols.h"

struct RN5CPLingInfo;
struct RN5KDBInfo;

struct TypingLanguage {
  RN5WordSymbInfo* input;   // which taps and traces fill
  RN5Status (*build)();     // makes candidates of it, and gives up what it can't read
  bool (*cyclesLetters)();  // pressing a key of the keypad again changes its letter; null: never
  void (*beforeInput)();    // null: nothing to do
};
void setTraceInfo(uint32_t keyboard, const TypingLanguage& language, bool keypad);
void setKBDSize(uint16_t width, uint16_t height);

// ---- The keyboard ----

struct KeyRectangle {
  uint16_t left, top, right, bottom;
};

void keyboardInfoInit();
RN5Status addKDBKey(const KeyRectangle& rectangle, const uint16_t* characters, uint32_t count, uint32_t javaType);
// Makes a keyboard of the keys for the language in use.
RN5Status InitTraceKdb();
// The keyboard itself while it fills this input, else null.
RN5KDBInfo* KeyboardOfTaps(const RN5WordSymbInfo* input);
// A tap may have meant a neighbouring key.
void setRegionalKeyboard(bool on);

// ---- The finger ----

void resetTracePoint();
// False when the finger has hardly moved.
bool addTracePoint(int32_t x, int32_t y);
RN5Status ProcessTrace();
RN5Status ProcessTap(uint32_t x, uint32_t y);
// -1 where there is no key.
int32_t getTapKeyIndex(uint32_t x, uint32_t y);

// ---- Traces of Chinese spellings ----

// The engine that reads them, bound to the Chinese input.
RN5Status initTraceAWLingInfo(RN5WordSymbInfo* input);
// For a Chinese database that has just been chosen.
void setTraceActive(RN5CPLingInfo* ling);
void PYM_TRACE_Exit();
