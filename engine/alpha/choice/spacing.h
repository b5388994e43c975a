// Should the space before a chosen candidate go? No Java method leads here.
#pragma once

#include "engine/alpha/records/engine.h"

uint32_t RN5AWShouldRemoveSpaceBeforeWord(RN5AWLingInfo* ling, uint32_t index);
