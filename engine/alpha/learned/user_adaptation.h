// How far the user lets the engine correct and complete: learned from the last choices, kept with the touch model.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/core/buffer/touch_model.h"

// An entry of the touch model's log of choices, 0 for none.
enum RN5AWChoiceFlag : uint16_t {
  kChoseCorrected = 1,
  kChoseNeighbourKeys = 2,
  kChoseShortCompletion = 4,
  kChoseLongCompletion = 8,
  kChoseUnfixed = 0x10,
  kChoseDeliberately = 0x20,
  kChoseOtherThanDefault = 0x40,
  kChoseProtected = 0x80,
  kChoseAfterTyping = 0x100,
  kChoseAfterTrace = 0x200,
  kChoseWithFreeSteps = 0x400,
};

// Notes where a tap fell that turned out to mean `key`.
void _RN5AWStoreTap(RN5WordSymbInfo* info, const RN5SymbRecord& symbol, const RN5KDBKey& key, RN5TapMeaning meaning);

// Works out the weights that scoring and the choice of the default use.
void _RN5AW_UA_UpdateCache(RN5AWLingInfo* ling);
// Notes what kind of word was chosen. `flag`: the caller's, that the choice was deliberate.
void _RN5AW_UA_SelectWord(RN5AWLingInfo* ling, const RN5AWCandWord& word, uint32_t index, uint32_t flag);

// A word that is no plain entry of a dictionary.
bool IsOfProtectedKind(const RN5AWCandWord& word);
