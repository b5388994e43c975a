// Writes the texts of a line into its record.
#pragma once

#include <cstdint>

#include "handwriting/post/lines/readings.h"

struct HcrPostInput;
struct HcrSegCandRecord;
struct HwrEngineState;

// The readings of both lists, the best ones first, without those that give the same text.
void hcrPostMakeLineCands(const HcrPostInput& input, const HcrWordCandList& a, const HcrWordCandList& b, int wanted,
                          HcrSegCandRecord* record);
// Each candidate of a character is a text.
void TakeCharacter(const HcrPathSeg& seg, int wanted, HcrSegCandRecord* record);
void ClearLineRecord(HcrSegCandRecord* record);

inline int LengthOf(const uint16_t* text) {
  int length = 0;
  while (length < kMaxPathSegs && text[length] != 0xFFFF) ++length;
  return length;
}

// Letters of the same shape in both cases follow the others of their word.
void hcrPostFixWordCase(uint16_t* text, int length, const HwrEngineState& state);
