// Phrases that sound like another one. No Java method leads here.
#pragma once

#include "engine/chinese/state/record.h"

// In the pinyin and bopomofo modes; the phrase itself is among them when it is known.
RN5Status RN5CPGetHomophonePhraseCount(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint16_t* count);
// The best one first. `spell` may be null.
RN5Status RN5CPGetHomophonePhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint32_t index, RN5CPPhrase* out,
                                  RN5CPExternalSpell* spell);
