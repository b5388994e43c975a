// Candidates from traces. None are offered yet.
#pragma once

#include "engine/chinese/state/record.h"

// Replaces a trace by what it was read as when keys were typed after it: kRn5Ok. kRn5NothingToDo when none were.
RN5Status RN5_CP_HandleTapAfterTrace(RN5CPLingInfo* ling);
RN5Status RN5_CP_Trace_BuildSelectionList(RN5CPLingInfo* ling);
void RN5_CP_Trace_FillSelList(RN5CPLingInfo* ling);
void RN5_CP_Trace_SetActivePrefix(RN5CPTraceState* trace, uint8_t index);  // kCpNoTracePrefix for none
