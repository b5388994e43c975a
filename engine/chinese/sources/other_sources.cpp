// Candidates from traces. None are offered yet.
#include "engine/chinese/sources/other_sources.h"

// Offers no candidates: the two status calls answer kRn5InputNotBuildable, filling changes
// nothing, and only the active prefix is stored.
RN5Status RN5_CP_HandleTapAfterTrace(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
RN5Status RN5_CP_Trace_BuildSelectionList(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
void RN5_CP_Trace_FillSelList(RN5CPLingInfo*) {}
void RN5_CP_Trace_SetActivePrefix(RN5CPTraceState* trace, uint8_t index) { trace->activePrefix = index; }
