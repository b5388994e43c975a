// The choice among phrases: for each segment of a sentence a slot with its candidates, and the paths through the slots
// that the n-gram model likes best.
#pragma once

#include "engine/chinese/state/record.h"

constexpr uint32_t kNlmSlots = 32;
constexpr uint32_t kNlmCandidates = 15;  // of a slot
constexpr uint32_t kNlmPaths = 4;

struct RN5CPNlmSlot {
  uint8_t count;
  uint8_t limit;  // leading candidates that may stand on their score alone
  uint32_t ids[kNlmCandidates];
  RN5CPSelItem items[kNlmCandidates];
};

// A path: the candidate chosen in each slot.
struct RN5CPNlmPath {
  uint8_t chosen[kNlmSlots];
  uint8_t weak;  // some choice was not backed by the model
  uint64_t cost;
};

struct RN5CPNlmSausage {
  uint8_t slotCount;
  uint8_t pathCount;
  RN5CPNlmPath paths[kNlmPaths];
  RN5CPNlmSlot slots[kNlmSlots];
};

void RN5_CP_NLM_InitSausage(RN5CPNlmSausage* sausage);
// A slot for each phrase that is selected already.
void RN5_CP_NLM_AppendSelHistToSausage(const RN5CPLingInfo* ling, RN5CPNlmSausage* sausage);
// A slot with the phrases found for the next segment.
void RN5_CP_NLM_AppendSelListToSausage(const RN5CPLingInfo* ling, RN5CPNlmSausage* sausage, const RN5CPSelList* list);
void RN5_CP_NLM_FindBestPath(const RN5CPLingInfo* ling, RN5CPNlmSausage* sausage);
