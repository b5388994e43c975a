// Whether a spelling names a phrase at all. Tones rule out what the letters alone allow.
#pragma once

#include "engine/chinese/state/record.h"

// The answers are kept, because many readings of an input share a spelling. Forget them before a build and before a
// prefix is chosen: input, options or dictionaries may have changed.
bool RN5_CP_ValidateToneSpell(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count);
void RN5_CP_ForgetSpellMatches(RN5CPLingInfo* ling);
