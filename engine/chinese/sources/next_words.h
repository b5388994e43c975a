// What may come next: after a commit, while nothing is typed, and among the candidates of what is typed.
#pragma once

#include "engine/chinese/state/record.h"

// Fills the main list while nothing is typed: phrases that go on from the text before, punctuation, what the n-gram
// model expects, frequent characters.
void RN5_CP_ContextFillSelList(RN5CPLingInfo* ling);
// Raises the candidates that the n-gram model expects after the selected phrases. Asked only where UsesNlm.
void RN5_CP_NLM_ContextPrediction(RN5CPLingInfo* ling, RN5CPSelList* list);
