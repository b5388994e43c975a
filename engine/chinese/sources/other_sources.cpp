// Candidates that don't come from a spelling of the input. None of them offers anything yet.
#include "engine/chinese/sources/other_sources.h"

RN5Status RN5_CP_StrokeBuildSpellings(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
RN5Status RN5_CP_CangJieBuildSpellings(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
RN5Status RN5_CP_QuickCangJieBuildSpellings(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
RN5Status RN5_CP_StrokeSelect(RN5CPLingInfo*, const RN5CPSelItem&, uint32_t*) { return kRn5InputNotBuildable; }

RN5Status RN5_CP_JianpinFillSelList(RN5CPLingInfo* ling) {
  return ling->mainList.count != 0 ? kRn5Ok : kRn5InputNotBuildable;
}
void RN5_CP_BILING_PhraseSearch(RN5CPLingInfo*, RN5CPSelList*, const uint8_t*, uint32_t, int32_t, bool) {}
void RN5_CP_ContextFillSelList(RN5CPLingInfo*) {}
void RN5_CP_NLM_ContextPrediction(RN5CPLingInfo*, RN5CPSelList*) {}

RN5Status RN5_CP_HandleTapAfterTrace(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
RN5Status RN5_CP_Trace_BuildSelectionList(RN5CPLingInfo*) { return kRn5InputNotBuildable; }
void RN5_CP_Trace_FillSelList(RN5CPLingInfo*) {}
void RN5_CP_Trace_SetActivePrefix(RN5CPTraceState* trace, uint8_t index) { trace->activePrefix = index; }
