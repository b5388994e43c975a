// The language model of the database in force: which words follow which.
//
// It knows classes of words and, in better databases, sequences of words, found by the hash of the words before.
#pragma once

#include "engine/alpha/alpha_records.h"

// 1 when context-based prediction is on and the database has a model. The parameters are read at validation.
uint32_t _RN5AWContextActive(const RN5AWLingInfo* ling);

// The word index of a context slot. With `replace` an unknown word's text becomes "<UNK>" or "<NUM>".
uint32_t _RN5AWLmContextWordIndex(RN5AWLingInfo* ling, uint32_t slot, uint8_t lowerFirst, uint8_t replace);
// Takes the context words as the application gave them.
void _RN5AWLmUpdateContext(RN5AWLingInfo* ling, uint8_t lowerFirst);
// The same, then `committed` as the newest word when given.
uint32_t _RN5AWLmPrepareContext(RN5AWLingInfo* ling, uint32_t language, const RN5AWCandWord* committed);

// Offers the words that follow the context; with `tagging` it only opens their cursors for a search, which then asks
// `_RN5AWLmTagWord` for each word it finds, in ascending order.
void _RN5AWLdbPredictNextWords(RN5AWLingInfo* ling, uint32_t language, uint8_t tagging);
// 0, or the order in which the word follows the context, plus 2.
uint8_t _RN5AWLmTagWord(RN5AWLingInfo* ling, uint32_t wordIndex);
void _RN5AWLmCloseSuccessors(RN5AWLingCmnInfo* cmn);
// Adds words of the database, by index from 0, as candidates.
void _RN5AWLdbAddPredictions(RN5AWLingInfo* ling, uint32_t language, uint32_t* wordIndexes, uint32_t count,
                             uint8_t* orderTags);

// Probability of a word after another; indexes count from 0. 1 when there is one.
uint32_t _RN5AWLdbIsLMEntriesByIndex(RN5AWLingInfo* ling, uint32_t language, const uint16_t* context, uint32_t first,
                                     uint32_t second, float* probability, uint8_t* order);
// The same for two typed words.
uint32_t _RN5AWLdbPairScore(RN5AWLingInfo* ling, const RN5AWContextWord* first, const RN5AWContextWord* second,
                            float* probability, uint8_t* order);
// A word's own value, 1-based index v: 2^32 / v.
uint32_t _RN5AWLmWordValue(RN5AWLingInfo* ling, uint32_t language, uint32_t wordIndex, float* value, uint8_t* order);
// The entry of a word after the newest `order` context words. Adds the back-off to `backoff` on a miss.
uint32_t _RN5AWNgramLookup(RN5AWLingInfo* ling, uint32_t order, uint32_t contextHash, uint32_t wordIndex, float* score,
                           uint8_t* found, float* backoff);
// Probability from the classes of two words.
uint32_t _RN5AWContextModelProb(RN5AWLingInfo* ling, uint32_t wordIndex, uint32_t contextIndex, float* probability);
