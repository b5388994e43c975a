// One step of the search along the ink.
#pragma once

#include "handwriting/hmm/decoder/instance.h"

// Any status but 0 ends the line without a result.
constexpr int32_t kDecodeFailed = 2000;  // no memory, or a tree whose word ends lead to one another
constexpr int32_t kDecodeRefused = 2;    // nothing is bound, or there are no frames
constexpr int32_t kDecodeStopped = 2017;

// Moves every token on by the frame whose densities the instance holds.
int32_t DecodeFrame(HwrDecInst* inst);
