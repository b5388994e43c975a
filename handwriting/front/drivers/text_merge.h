// The result of one reading of a page, kept while the page is read in another way.
#pragma once

#include <cstdint>

#include "handwriting/ground/engine_state.h"

constexpr int kResultUnits = 960;
constexpr int kResultCharacters = 97;

struct TextResult {
  uint16_t text[kResultUnits + 1];  // whole candidates, as many as fit
  uint16_t scores[kMaxCandidates];
  HwrCharInfo characters[kResultCharacters];
  uint16_t characterCount;

  // On the heap, which is the caller's to give back; null when there is no memory.
  static TextResult* save(const HwrEngineState& state);
  void restore(HwrEngineState* state) const;
};

// Sorts the candidates of an earlier reading among those of the last one.
void MergeResults(const TextResult& earlier, HwrEngineState* state);
