// The score that a phrase gets: how frequent it is, and how well it fits what was typed.
#pragma once

#include "engine/chinese/phrases/filter.h"
#include "engine/chinese/state/record.h"

// The score of a phrase for the spelling it was found by. `reject` is set when it must not be offered.
uint16_t RN5_CP_EncodeFreq(const RN5CPLingInfo* ling, const RN5CPPhraseFilter* filter, const RN5CPSpellInfo* info,
                           const uint16_t* pids, uint32_t count, uint32_t frequency, bool fromUser, bool fromMaker,
                           bool* reject);

// ---- Without a spelling ----

// A phrase's frequency as the priority of its database has it.
int32_t RN5_CP_AdjustFreq(int32_t frequency, uint32_t priority);
// `length` characters were found where `reference` were looked for, or after `weight` known ones; 0 for neither.
uint16_t RN5_CP_ScorePhrase(int32_t frequency, uint32_t exponent, bool fromDictionary, uint32_t weight, uint32_t length,
                            uint32_t reference, uint32_t priority);

// A word that was found by its letters: how far it goes beyond them decides.
struct RN5CPWordMatch {
  uint8_t length;     // of the word
  uint8_t typed;      // letters
  uint8_t segment;    // letters of the first segment
  uint8_t input;      // all letters of the input
  uint8_t corrected;  // keys that were read as a neighbour
  bool completes;     // the word may go on beyond what was typed
};
// `severalLetters`: the keys stand for several letters each.
uint16_t RN5_CP_ScoreWord(uint32_t frequency, int32_t bonus, uint32_t priority, const RN5CPWordMatch& match,
                          bool severalLetters);
