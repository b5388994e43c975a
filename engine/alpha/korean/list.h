// The words that the keys may become, in Hangul.
//
// The alphabetic engine builds the list of keys. Some of its entries are the same Hangul: they are there once, and
// every call goes by the list as it is shown.
#pragma once

#include "engine/alpha/korean/record.h"

// `code`: of a command that a trace spelled, else 0. kRn5NoWord when there is nothing to show.
uint32_t RN5KBuildSelectionList(RN5KLingInfo* korean, uint8_t* count, uint8_t* defaultIndex, uint16_t* code);
// Builds a stale list anew. `kind`, an RN5AWWordOrigin, may be null.
uint32_t RN5KGetHangul(RN5KLingInfo* korean, uint32_t index, uint16_t* text, uint32_t capacity, uint32_t* length,
                       uint8_t* kind);
// The user takes an entry: learns from it. `flag`: the choice was deliberate, whatever was preselected.
uint32_t RN5KSelectHangul(RN5KLingInfo* korean, uint32_t index, uint32_t flag);

// ---- For the other files of this folder ----

constexpr uint8_t kKoNotListed = 255;

// Puts what the taps may have meant behind consonants that make no syllable.
void _RN5K_CorrectHangul(RN5KLingInfo* korean);
