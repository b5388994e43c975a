// The recogniser of European lines, as the front end sees it: bind a model, read the lines of a page as one stream,
// take the result.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HcrHmmLineRec;
struct HwrEngineState;

enum HmmRecogStatus : int16_t {
  kHmmOk = 0,
  kHmmNoModel = 2,
  kHmmFailed = 2000,
  kHmmNoInk = 2001,
  kHmmTooShort = 2013,
  kHmmStopped = 2017,
};

// One model is bound at a time, for the block that asked last. Both must live until the block lets it go.
int16_t HwrhmmInit(Bytes model, HwrEngineState* state);
bool HwrhmmIsBoundFor(const HwrEngineState* state);
void HwrhmmRelease(const HwrEngineState* state);

// Reads the prepared line. `flags` are the decoder's: the lines of a page are one stream. With kHwrLineEnd alone and no
// points it only ends the stream.
int16_t HwrhmmRecog(HcrHmmLineRec* line, int flags);
// After the last line: fills the line result and the number of its sentences.
int16_t GetHmmHypRst(HcrHmmLineRec* line);
