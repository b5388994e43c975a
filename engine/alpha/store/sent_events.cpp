/*
 * Turns changes of the store into sync events and passes them to the host's callback. The
 * functions for words, categories and the rest each fill a zeroed record; SendChange converts it
 * to bytes, and _RN5AW_DLM_SendEvent makes the call. SendChange drops the event with kRn5Ok when
 * there is no callback or when events are being applied, so that status doesn't prove that
 * anything went out.
 */
#include "engine/alpha/store/sent_events.h"

#include <algorithm>

#include "engine/alpha/store/categories.h"

uint32_t RN5AWDLMRegisterForEvents(RN5AWLingInfo* ling, RN5AWEventCallback send, void* data) {
  if (const uint32_t status = CheckStore(ling)) return status;
  // RN5AWDLMInit clears this state, so a host registers after binding; RN5AWDLMReset leaves the
  // callback in place.
  ling->lingCmnInfo->store.sendEvent = send;
  ling->lingCmnInfo->store.eventData = data;
  return kRn5Ok;
}

uint32_t _RN5AW_DLM_SendEvent(RN5AWLingInfo* ling, const uint8_t* event, uint32_t size) {
  RN5AWStoreState& state = ling->lingCmnInfo->store;
  // While this is above 0, ReportsChange makes binding, resetting and other changes fail with
  // kRn5Failed. It is a counter because a callback may start an export, which sends events of its
  // own. The callback itself isn't checked for null here.
  ++state.eventDepth;
  const uint32_t status = state.sendEvent(state.eventData, event, size);
  --state.eventDepth;
  return status;
}

uint32_t SendChange(RN5AWLingInfo* ling, const RN5SyncEventRecord& event) {
  if (!SendsEvents(ling)) return kRn5Ok;
  // The host gets a pointer to this local array, so it must copy what it wants to keep before the
  // callback returns.
  uint8_t bytes[kMaxSyncEvent];
  uint32_t size = 0;
  const uint32_t status = RN5_SYNC_ConvertStructToEvent(&event, bytes, sizeof(bytes), &size);
  return status != kRn5Ok ? status : _RN5AW_DLM_SendEvent(ling, bytes, size);
}

uint32_t SendCategory(RN5AWLingInfo* ling, const StoredCategory& category) {
  RN5SyncEventRecord event = {};
  event.type = kSyncCategory;
  event.category = category.id;
  event.weights[0] = WeightOf(category.firstWeight);
  event.weights[1] = WeightOf(category.secondWeight);
  event.setting = category.setting;
  event.flags = category.flags;
  event.state = category.state;
  event.textLength = category.firstLength;
  event.secondLength = category.secondLength;
  // RepairCategories limits the lengths to 32 and 64 units, the size of the stored names.
  std::copy_n(category.first, category.firstLength, event.text);
  std::copy_n(category.second, category.secondLength, event.second);
  return SendChange(ling, event);
}

uint32_t SendWord(RN5AWLingInfo* ling, uint8_t type, const StoredWord& word, uint32_t count) {
  // SendChange checks this too; here it saves filling a record that would be dropped.
  if (!SendsEvents(ling)) return kRn5Ok;
  RN5SyncEventRecord event = {};
  event.type = type;
  event.category = word.category;
  event.language = word.language;
  // A count of 0 goes out as 1.
  event.count = static_cast<uint16_t>(std::max(count, 1u));
  event.kind = static_cast<uint8_t>(word.kind);
  event.textLength = word.length;
  std::copy_n(StoreOf(ling->lingCmnInfo).text + word.text, word.length, event.text);
  return SendChange(ling, event);
}

uint32_t SendCount(RN5AWLingInfo* ling, const StoredWord& word, const SentLink& link) {
  if (!SendsEvents(ling)) return kRn5Ok;
  RN5SyncEventRecord event = {};
  event.type = link.type;
  event.contextKind = link.contextKind;
  event.contextHash = link.contextHash;
  // The word is named by hash, category and language, since its id means something only within
  // this store.
  event.wordHash = word.hash;
  event.category = word.category;
  event.language = word.language;
  // A count of 70,000 goes out as 65,535 instead of losing its high bits.
  event.count = static_cast<uint16_t>(std::min<uint32_t>(link.count, UINT16_MAX));
  event.flag = link.countsWord;
  return SendChange(ling, event);
}

uint32_t SendKind(RN5AWLingInfo* ling, uint8_t type, const StoredWord& word) {
  RN5SyncEventRecord event = {};
  event.type = type;
  event.wordHash = word.hash;
  event.category = word.category;
  event.language = word.language;
  event.kind = static_cast<uint8_t>(word.kind);
  return SendChange(ling, event);
}

uint32_t SendDeleted(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  RN5SyncEventRecord event = {};
  event.type = kSyncWordDeleted;
  // The length must fit a byte and the text of the record; neither is checked here.
  event.textLength = static_cast<uint8_t>(length);
  std::copy_n(text, length, event.text);
  return SendChange(ling, event);
}

uint32_t SendTextSeen(RN5AWLingInfo* ling, uint32_t hash) {
  RN5SyncEventRecord event = {};
  event.type = kSyncTextSeen;
  // The field for a word's hash carries the hash of the text.
  event.wordHash = hash;
  return SendChange(ling, event);
}
