// What the way of a finger says about the words it may have spelled.
#pragma once

#include "engine/alpha/list/builder.h"

// Fewer errors for words whose letters lie on a way as long as the trace, and fewer still when it turns alike.
void ScoreTracedPaths(const RN5AWListBuild& build);

// Gives every listed word a trace score, 1e9 for the one that the finger's path spells best. False when the path can't
// be searched: then the scores mean nothing.
bool _RN5Vk_SearchTrace(RN5AWLingInfo* ling);
