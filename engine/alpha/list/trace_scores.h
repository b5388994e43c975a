// What the way of a finger says about the words it may have spelled.
#pragma once

#include "engine/alpha/list/builder.h"

// Fewer errors for words whose letters lie on a way as long as the trace, and fewer still when it turns alike.
void ScoreTracedPaths(const RN5AWListBuild& build);

// The gesture search adds the words it finds along the trace.
void _RN5Vk_SearchTrace(RN5AWLingInfo* ling);
