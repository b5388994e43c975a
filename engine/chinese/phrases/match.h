// How a phrase fits what is searched for: the same for those of a database and of a dictionary.
#pragma once

#include "engine/chinese/phrases/filter.h"
#include "engine/chinese/state/record.h"

struct RN5CPPhraseSearch {
  RN5CPLingInfo* ling;
  const RN5CPPhraseFilter& filter;
  const RN5CPSpellInfo* spell;  // may be null
  const uint8_t* tones;         // wanted ones by position, or null
  bool* matched;                // set when it is only asked whether there is one
  RN5CPSelList* list;
  RN5CPIdMap strokeIds{ling, filter.slot, kCpPidToStroke};

  const RN5CPLdbSlot& db() const { return *ling->slots[filter.slot]; }
  uint8_t tonesAt(uint32_t position) const { return tones != nullptr ? tones[position] : uint8_t{0}; }
};

enum RN5CPFit : uint8_t { kCpNoFit = 0, kCpBegins = 1, kCpFits = 2 };

// A phrase under construction: what each position matched.
struct RN5CPPhraseFound {
  uint16_t pids[kCpFilterPositions];
  uint16_t ids[kCpFilterPositions];  // as candidates keep them: stroke ids in a stroke search
  uint8_t tones[kCpFilterPositions];
  uint32_t fits;  // bit i: position i fits exactly
  uint32_t length;
};

// `tone` is set when tones are wanted.
RN5CPFit RN5_CP_FilterID(const RN5CPPhraseSearch& search, uint32_t position, uint16_t id, uint8_t* tone);
// 3 when all positions fit exactly, 2 when the last does, 1 when any does.
uint32_t RN5_CP_MatchLevel(const RN5CPPhraseFound& found);
// Gives an item the searched spelling, each tone set replaced by the tone that the character has.
void RN5_CP_CopySearchedSpell(const RN5CPPhraseSearch& search, const RN5CPPhraseFound& found, RN5CPSelItem* item);
