// The candidate texts as the caller gets them.
#pragma once

#include <cstdint>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/latin/text.h"

struct HcrWrittenText {
  uint16_t codes[kTextLetters];
  int length;
  int source;  // the sentence that it was written from; -1: a part of one
};

struct HcrWrittenTexts {
  HcrWrittenText at[kMaxCandidates];
  int count = 0;

  // Into the caller's buffer: a text ends with 0xFFFF, the list with 0.
  void write(uint16_t* out) const;
};

// Writes the words apart, without a space before a mark. False: the text is longer than the limit, or empty.
bool WriteText(const HcrLatinText& text, int limit, HcrWrittenText* out);
// In each word: letters that look alike in both cases follow the others.
void FixCase(uint16_t language, HcrWrittenText* text);

// Behind each single character others that look like it, when there is such a text.
void AddLookAlikes(HcrWrittenTexts* texts);
void KeepNumbers(HcrWrittenTexts* texts);
void RemoveRepeated(HcrWrittenTexts* texts);
