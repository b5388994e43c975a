// The languages in force: a primary one and, for people who mix two, a secondary one.
#pragma once

#include "engine/alpha/records/engine.h"

// `secondary` may be 0; from Java it always is. A secondary language stays set when the primary one fails.
uint32_t RN5AWLdbSetLanguage(RN5AWLingInfo* ling, uint32_t primary, uint32_t secondary);
uint32_t RN5AWLdbGetLanguage(RN5AWLingInfo* ling, uint32_t* primary, uint32_t* secondary);
uint32_t RN5AWLdbGetActiveLanguage(RN5AWLingInfo* ling, uint32_t* language);
