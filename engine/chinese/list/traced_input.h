// Phrases for what was drawn over a phonetic keyboard.
//
// An alphabetic engine finds the spellings that the finger may have drawn (sources/trace.h binds it); here they become
// phrases. The first syllables of the spellings are the prefixes that the user may choose from. When keys are typed
// behind a trace, the spelling it was read as takes its place, and typing goes on from there.
#pragma once

#include "engine/chinese/state/record.h"

// kRn5NothingToDo when no key was typed behind the trace. kRn5Ok when the input has become plain.
RN5Status RN5_CP_HandleTapAfterTrace(RN5CPLingInfo* ling);
// The status of the alphabetic build; kRn5InputNotBuildable when nothing it found is a spelling.
RN5Status RN5_CP_Trace_BuildSelectionList(RN5CPLingInfo* ling);
void RN5_CP_Trace_FillSelList(RN5CPLingInfo* ling);

uint32_t RN5_CP_Trace_GetPrefixCount(const RN5CPTraceState& trace);
RN5Status RN5_CP_Trace_GetPrefix(const RN5CPTraceState& trace, uint32_t index, RN5CPSpell* out);
// Narrows the list to the spellings that begin with a prefix; kCpNoTracePrefix for all.
void RN5_CP_Trace_SetActivePrefix(RN5CPTraceState* trace, uint8_t index);
