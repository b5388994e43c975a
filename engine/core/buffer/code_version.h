// What this build of the engine is, for callers that were compiled apart from it.
#pragma once

#include <cstdint>

#include "engine/core/symbols/status.h"

// Marks this line of engines; language databases carry it too.
inline constexpr uint16_t kRn5BuildTag = 0x754E;

inline constexpr uint32_t kMinVersionCapacity = 100;

// "PYM V09.07.02.00 18:28:18 Feb 17 2014 754>", not terminated.
RN5Status RN5GetCodeVersion(uint16_t* text, uint32_t capacity, uint16_t* count);

inline constexpr uint32_t kCheckFailed = 0xFFFFFFFF;

// The sizes that a caller was compiled with: fourteen basic types, an input symbol, the buffer of symbols.
struct RN5CompileSizes {
  uint8_t* types[14];
  uint16_t* symbolRecord;
  uint32_t* wordSymbInfo;
};
// Corrects the caller's sizes. The result has bit i set when the i-th one was wrong; kCheckFailed when one is missing.
uint32_t RN5_CheckCompileParameters(const RN5CompileSizes& caller);
