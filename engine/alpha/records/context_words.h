// Words of a text, and the words before the cursor.
#pragma once

#include "engine/alpha/records/engine.h"

// Walks the words of a text: runs without white space, less the marks around them.
struct RN5AWTextWords {
  const uint16_t* text;
  uint32_t length;
  uint32_t position;
};
// kRn5TextExhausted behind the last word. `start` is its place in the text.
uint32_t _RN5AWScanBufNextWord(RN5AWTextWords* words, uint32_t* start, uint32_t* length);

// Makes the end of a text the context: its last words, and the text itself.
void _RN5AWTakeContext(RN5AWLingCmnInfo* cmn, const uint16_t* text, uint32_t length);
// Puts a word in front of the others; the oldest is forgotten.
void _RN5AWPushContextWord(const uint16_t* text, uint32_t length, uint16_t flag, RN5AWContextWord* history);
// The same for the engine's context, word by word when there is white space in the text.
void _RN5AWSetContextWord(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint16_t flag);

// 1 when one of the last five committed words was this one, marks behind it aside.
uint32_t _RN5AWContextWordMatches(const RN5AWLingInfo* ling, const uint16_t* text, uint32_t length);
