// The n-gram model of a Chinese database: what it costs to say a phrase after others.
//
// A phrase that the model has is named by an id: its first character on top, below it a number among the phrases that
// begin with this character (0 for the character alone). All values are costs, smaller ones are likelier.
#pragma once

#include "engine/chinese/state/record.h"

constexpr uint32_t kNlmUnknown = 32768;
constexpr uint32_t kNlmSentenceStart = 0x2E0000;
constexpr uint32_t kNlmSentenceEnd = 0x2F0000;

inline bool HasNlm(const RN5CPLingInfo* ling) { return ling->nlm.version != 0; }
// Sentences and predictions come from the model.
inline bool UsesNlm(const RN5CPLingInfo* ling) {
  return HasNlm(ling) && HasOption(ling, kCpOptionAlm) && !HasOption(ling, kCpOptionNameInput);
}
// The highest value of a cost.
uint64_t NlmMaxCost(const RN5CPLingInfo* ling);

// The id of a phrase of 1 to 6 characters, or kNlmUnknown.
uint32_t RN5_CP_NLM_FindEntry(const RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count);

struct RN5CPNlmEntry {
  uint16_t chars[kCpMaxDbPhrase];
  uint32_t count;
  uint32_t wordClass;
  uint32_t classCost;  // of the phrase among those of its class
};
bool _RN5_CP_NLM_GetEntry(const RN5CPLingInfo* ling, uint32_t id, RN5CPNlmEntry* entry);

struct RN5CPNlmCost {
  uint64_t cost;
  uint32_t order;  // of the n-grams that answered: 3, 2, 1 for classes, 0 for none
  uint64_t backOff;
};
// The phrases that the model has seen after one or two others, in order of their ids.
struct RN5CPNlmSuccessors {
  const RN5CPLingInfo* ling;
  const RN5CPNlmArray* list;  // of a level
  uint32_t first;
  uint32_t end;

  uint32_t count() const { return end - first; }
  uint32_t id(uint32_t i) const;
  uint32_t cost(uint32_t i) const;
  // The place of a phrase, or count().
  uint32_t find(uint32_t id) const;
};
RN5CPNlmSuccessors _RN5_CP_NLM_BigramSuccessors(const RN5CPLingInfo* ling, uint32_t id);
RN5CPNlmSuccessors _RN5_CP_NLM_TrigramSuccessors(const RN5CPLingInfo* ling, uint32_t firstId, uint32_t secondId);

// What the last of `count` phrases costs after the ones before it.
RN5CPNlmCost _RN5_CP_NLM_Cost(const RN5CPLingInfo* ling, const uint32_t* history, uint32_t count);
