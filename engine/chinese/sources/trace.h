// Traces over a phonetic keyboard: an alphabetic engine reads them against a database of spellings.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/chinese/state/record.h"

// Binds the alphabetic engine that reads traces, or unbinds it with null.
RN5Status RN5CPTraceInit(RN5CPLingInfo* ling, RN5AWLingInfo* alpha);

void RN5_CP_Trace_Clear(RN5CPTraceState* trace);
// Asks for the spelling database of a mode and checks that it was made for the Chinese one.
RN5Status RN5_CP_Trace_LdbSync(RN5CPLingInfo* ling, uint32_t mode);

// The learned phrases that a trace may mean, as words of their spelling: a source for the alphabetic engine. `request`
// 1 asks for one length only; `index` is the word to go on with.
uint32_t RN5_CP_Trace_MDBCallback(RN5AWLingInfo* alpha, uint32_t request, uint32_t minLength, uint32_t maxLength,
                                  uint16_t* symbols, RN5AWCandWord* word, uint32_t* index);
