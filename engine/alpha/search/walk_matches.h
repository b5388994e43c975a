// What the searches of one walk share: how a found word becomes a candidate.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/alpha/search/correct.h"

struct RN5AWWordSearch {
  RN5AWLingInfo* ling;
  RN5AWLingCmnInfo* cmn;
  uint32_t start;
  uint32_t count;
  uint32_t langPass;
  uint8_t correctionMode;
  uint8_t langSource;
  bool lowers;  // words are taken in lower case
};

// A word of the database, as the walk found it.
struct RN5AWListedWord {
  const uint16_t* symbols;
  uint32_t length;
  uint32_t index;  // counted from 0
  float frequency;
  bool frequent;
};
void OfferWord(const RN5AWWordSearch& search, const RN5AWListedWord& listed, const RN5AWMeasure& measure);

// For databases that list stems and endings apart: finds the endings that may close the input, then the stems that take
// them.
void _RN5AWLdbSearchCompound(const RN5AWWordSearch& search);
