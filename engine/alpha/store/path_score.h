// How likely a text is, word by word, by the database and the store together.
//
// All of these take the context as it stands in the common record and leave it as it was.
#pragma once

#include "engine/alpha/records/engine.h"

// One word, scaled by 2^32.
float _RN5AW_DLM_ScoreSegment(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
// A text: each word behind the ones before it.
float _RN5AW_DLM_ScoreText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length);
// The natural logarithm of a text's score times `weight`.
float _RN5AW_DLM_ScorePath(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, float weight);
