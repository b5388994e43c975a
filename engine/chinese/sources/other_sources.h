// Candidates that don't come from a spelling of the input: strokes, Cangjie, initials alone, English words,
// traces, and what may follow a context. None of them offers anything yet.
#pragma once

#include "engine/chinese/state/record.h"

// ---- Other modes ----

// Each reads the input and fills the main list. kRn5InputNotBuildable when the keys mean nothing.
RN5Status RN5_CP_StrokeBuildSpellings(RN5CPLingInfo* ling);
RN5Status RN5_CP_CangJieBuildSpellings(RN5CPLingInfo* ling);
RN5Status RN5_CP_QuickCangJieBuildSpellings(RN5CPLingInfo* ling);
// How many symbols a candidate of the stroke mode takes. kRn5ComponentChosen when it joins the input instead.
RN5Status RN5_CP_StrokeSelect(RN5CPLingInfo* ling, const RN5CPSelItem& item, uint32_t* consumed);

// ---- Beside the phrases of a spelling ----

// Phrases whose syllables begin with the letters typed. kRn5InputNotBuildable when the list is still empty.
RN5Status RN5_CP_JianpinFillSelList(RN5CPLingInfo* ling);
// English words for the letters of a spelling; `completes` offers longer ones, too.
void RN5_CP_BILING_PhraseSearch(RN5CPLingInfo* ling, RN5CPSelList* list, const uint8_t* letters, uint32_t count,
                                int32_t bonus, bool completes);
// What may follow the committed text, while nothing is typed.
void RN5_CP_ContextFillSelList(RN5CPLingInfo* ling);
// Raises what the n-gram model expects after the selected phrases.
void RN5_CP_NLM_ContextPrediction(RN5CPLingInfo* ling, RN5CPSelList* list);

// ---- Traces ----

// Replaces a trace by what it was read as when keys were typed after it: kRn5Ok. kRn5NothingToDo when none were.
RN5Status RN5_CP_HandleTapAfterTrace(RN5CPLingInfo* ling);
RN5Status RN5_CP_Trace_BuildSelectionList(RN5CPLingInfo* ling);
void RN5_CP_Trace_FillSelList(RN5CPLingInfo* ling);
void RN5_CP_Trace_SetActivePrefix(RN5CPTraceState* trace, uint8_t index);  // kCpNoTracePrefix for none
