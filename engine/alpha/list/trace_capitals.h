// Capitals that a finger asks for by leaving the keys upwards.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/core/gestures/matcher.h"

// Writes the capitals of the path into a word that was matched. `cuts`: the place where each key of the query is meant.
// Returns by how much that makes the word less likely: nobody wants a capital just anywhere.
float _VkSearch_TraceCapitals(const RN5AWLingInfo* ling, const VkTraceSearch& search, const VkWordQuery& query,
                              const uint8_t* cuts, RN5AWCandWord* word);
