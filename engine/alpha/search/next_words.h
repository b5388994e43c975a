// Predicts the words that follow the context, from the language model of the database.
// What the user wrote behind it before is offered by learned_sources.h.
#pragma once

#include "engine/alpha/records/engine.h"

// Offers the words that follow the context; with `tagging` it only opens their cursors for a search, which then asks
// `_RN5AWLmTagWord` for each word it finds, in ascending order.
void _RN5AWLdbPredictNextWords(RN5AWLingInfo* ling, uint32_t language, uint8_t tagging);
// For databases that know classes of words only: offers those that fit behind the newest of the last `seeds` words that
// the database has.
void _RN5AWPredictFromLm(RN5AWLingInfo* ling, uint32_t language, uint32_t seeds);
// The words of context behind which the open cursors have the word (counted from 0), 0 for none.
uint32_t LmFollowedWords(RN5AWLingInfo* ling, uint32_t wordIndex);
// 0, or the order in which the word follows the context, plus 2.
uint8_t _RN5AWLmTagWord(RN5AWLingInfo* ling, uint32_t wordIndex);
// Adds words of the database, counted from 0, as candidates.
void _RN5AWLdbAddPredictions(RN5AWLingInfo* ling, uint32_t language, uint32_t* wordIndexes, uint32_t count,
                             uint8_t* orderTags);
