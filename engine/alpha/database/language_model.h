// The language model of the database in force: which words follow which.
//
// It knows classes of words and, in better databases, sequences of words, found by the hash of the words before. Where
// a sequence is unknown a shorter one answers, at a price: the back-off. Values are natural logarithms; probabilities
// are scaled by 2^32.
#pragma once

#include "engine/alpha/records/engine.h"

// ---- Context ----

// The word index of a context slot. With `replace` an unknown word's text becomes "<UNK>" or "<NUM>".
uint32_t _RN5AWLmContextWordIndex(RN5AWLingInfo* ling, uint32_t slot, uint8_t lowerFirst, uint8_t replace);
// Takes the context words as the application gave them.
void _RN5AWLmUpdateContext(RN5AWLingInfo* ling, uint8_t lowerFirst);
// The same, then `committed` as the newest word when given.
uint32_t _RN5AWLmPrepareContext(RN5AWLingInfo* ling, uint32_t language, const RN5AWCandWord* committed);
// The hash of a word in front of older ones, whose hash is not needed: the newest word comes first.
uint32_t LmContextHash(uint32_t hash, const uint16_t* symbols, uint32_t length);
constexpr uint32_t kLmHashStart = 0x811C9DC5;

// ---- Sequences of words ----

// One context of a sub-table and the words that follow it.
struct LmEntry {
  uint32_t order;  // words of context
  uint32_t table;  // offset of the sub-table
  uint32_t index;  // of the context in it
  uint32_t begin;  // its successors
  uint32_t end;
};
bool LmFindContext(const RN5AWLingInfo* ling, uint32_t order, uint32_t contextHash, LmEntry* entry);
float LmBackoff(const RN5AWLingInfo* ling, const LmEntry& entry);
uint32_t LmSuccessorWord(const RN5AWLingInfo* ling, uint32_t table, uint32_t successor);
float LmSuccessorValue(const RN5AWLingInfo* ling, const LmEntry& entry, uint32_t successor);

// The value of a word (counted from 0) after the context, with the back-off so far. On a miss the back-off grows.
uint32_t _RN5AWNgramLookup(RN5AWLingInfo* ling, uint32_t order, uint32_t contextHash, uint32_t wordIndex, float* score,
                           uint8_t* found, float* backoff);
// Probability from the classes of two words.
uint32_t _RN5AWContextModelProb(RN5AWLingInfo* ling, uint32_t wordIndex, uint32_t contextIndex, float* probability);

// Probability of a word (counted from 0) after the prepared context, `byItself` where that tells nothing. `order` is
// how many words tell, plus one; it stays as it is when none does.
float LmWordProbability(RN5AWLingInfo* ling, uint32_t wordIndex, float byItself, uint8_t* order);

// ---- Pairs ----

// Probability of a word after another; indexes count from 0. `firstText` may be null. 1 when there is one.
uint32_t _RN5AWLdbIsLMEntriesByIndex(RN5AWLingInfo* ling, uint32_t language, const RN5AWContextWord* firstText,
                                     uint32_t first, uint32_t second, float* probability, uint8_t* order);
// The same for two typed words.
uint32_t _RN5AWLdbPairScore(RN5AWLingInfo* ling, uint32_t language, const RN5AWContextWord* first,
                            const RN5AWContextWord* second, float* probability, uint8_t* order);
// How common a word is by itself.
uint32_t _RN5AWLmWordValue(RN5AWLingInfo* ling, uint32_t language, uint32_t wordIndex, float* value);

// Ends a prediction: the cursors that it opened on the successors of the context hold no longer.
void _RN5AWLmCloseSuccessors(RN5AWLingCmnInfo* cmn);
