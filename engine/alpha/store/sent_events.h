// Tells the host of each change, as a sync event. Nothing goes out while events come in.
#pragma once

#include "engine/alpha/store/tables.h"
#include "engine/core/events/sync_event.h"

// A null callback ends it.
uint32_t RN5AWDLMRegisterForEvents(RN5AWLingInfo* ling, RN5AWEventCallback send, void* data);
uint32_t _RN5AW_DLM_SendEvent(RN5AWLingInfo* ling, const uint8_t* event, uint32_t size);

// Whether a change is worth describing.
inline bool SendsEvents(const RN5AWLingInfo* ling) {
  return ling->lingCmnInfo->store.sendEvent && !ling->lingCmnInfo->store.applying;
}
// A callback error is the host's own affair; the replay alone listens.
uint32_t SendChange(RN5AWLingInfo* ling, const RN5SyncEventRecord& event);

uint32_t SendCategory(RN5AWLingInfo* ling, const StoredCategory& category);
// `type`: kSyncWordAdded or kSyncWordSet.
uint32_t SendWord(RN5AWLingInfo* ling, uint8_t type, const StoredWord& word, uint32_t count);
struct SentLink {
  uint8_t type;
  uint8_t contextKind;  // 0 with hash 0 for the count of the word itself
  uint32_t contextHash;
  uint32_t count;
  uint8_t countsWord;
};
uint32_t SendCount(RN5AWLingInfo* ling, const StoredWord& word, const SentLink& link);
// kSyncWordRejected or kSyncKindRaised.
uint32_t SendKind(RN5AWLingInfo* ling, uint8_t type, const StoredWord& word);
uint32_t SendDeleted(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length);
uint32_t SendTextSeen(RN5AWLingInfo* ling, uint32_t hash);
