// Should the space before a chosen candidate go?
#pragma once

#include "engine/alpha/alpha_records.h"

uint32_t RN5AWShouldRemoveSpaceBeforeWord(RN5AWLingInfo* ling, uint32_t index);
