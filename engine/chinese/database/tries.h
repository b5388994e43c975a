// Binds sentence segmentation to the tries of a database.
#pragma once

#include "engine/chinese/state/record.h"

RN5Status RN5_CS_SysInit(RN5CSSbiInfo* sbi, RN5CPLingInfo* ling);
// Reads the tries of a slot for a phonetic mode: kRn5NoTableForMode when it has none, kRn5DatabaseEmpty and
// kRn5DatabaseHeader for a bad section.
RN5Status RN5_CS_SBIInit(RN5CSSbiInfo* sbi, uint32_t inputMode, uint32_t slot);
