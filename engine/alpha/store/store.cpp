/*
 * Binds the caller's buffer as the learning store, empties it and answers simple questions about
 * it. RN5AWDLMInit decides from the head of the buffer whether to refuse it, empty it or repair it
 * in place. After both emptying and repair, the work state outside the buffer is derived anew from
 * the tables, and then the default categories are ensured. The checks here guard the other calls:
 * CheckStore for reading, CheckStoreChange for changes.
 */
#include "engine/alpha/store/store.h"

#include <algorithm>
#include <cstring>

#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/explicit_words.h"

namespace {

// The layout is fixed at compile time, so a store made with other table sizes can't be read
// through StoreBuffer.
bool IsCurrent(const StoreBuffer& store) {
  return store.version == kStoreVersion && store.marker == kRn5InitMarker && store.size == sizeof(StoreBuffer) &&
         store.wordRoom == kStoreWords && store.textRoom == kStoreText && store.contextRoom == kStoreContexts &&
         store.blockRoom == kStoreBlocks;
}

void WriteHead(StoreBuffer* store, uint32_t changes) {
  store->version = kStoreVersion;
  store->marker = kRn5InitMarker;
  store->size = sizeof(StoreBuffer);
  store->categoryRoom = kStoreCategories;
  store->wordRoom = kStoreWords;
  store->textRoom = kStoreText;
  store->contextRoom = kStoreContexts;
  store->blockRoom = kStoreBlocks;
  store->changes = changes;
}

void Empty(StoreBuffer* store) {
  // Read before the buffer is cleared. A store with a marker goes on counting, 7 becoming 8, so
  // that emptying it shows as a change; a zeroed buffer starts at 0.
  const uint32_t changes = store->marker != 0 ? store->changes + 1 : 0;
  std::fill_n(reinterpret_cast<uint8_t*>(store), sizeof(StoreBuffer), uint8_t{0});
  WriteHead(store, changes);
  store->freeText = kStoreText;
  // Zero is a valid offset, id and block number, so unused entries need their own values.
  for (StoredWord& word : store->words) word.text = kNoText;
  for (Le16& record : store->records) record = kFree;
  std::fill_n(store->contexts, kStoreContexts, EmptyContext());
  std::fill_n(store->blocks, kStoreBlocks, EmptyBlock());
}

}  // namespace

uint32_t CheckStore(const RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->dlmData) return kRn5NoLanguageModel;
  return StoreOf(cmn).marker == kRn5InitMarker ? kRn5Ok : kRn5DatabaseDamaged;
}

uint32_t CheckStoreChange(const RN5AWLingInfo* ling) {
  if (const uint32_t status = CheckStore(ling)) return status;
  return ReportsChange(ling->lingCmnInfo) ? kRn5Failed : kRn5Ok;
}

uint32_t RN5AWDLMGetDataSize() { return sizeof(StoreBuffer); }

uint32_t RN5AWDLMInit(RN5AWLingInfo* ling, uint8_t* buffer, uint32_t size) {
  constexpr uint32_t kLeastSize = 65536;
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  // A null buffer must come with size 0, and a real one with a size.
  if ((buffer == nullptr) != (size == 0)) return kRn5NullArgument;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // The work state is cleared below. Inside a callback that would set eventDepth to 0, and
  // _RN5AW_DLM_SendEvent would then count it down past 0.
  if (ReportsChange(cmn) || cmn->store.askDepth != 0) return kRn5Failed;
  if (buffer) {
    if (cmn->dlmData) return kRn5AlreadyAttached;
    if (cmn->rudbData || cmn->cdbData) return kRn5UserWordsBound;
    if (size < kLeastSize) return kRn5SizeWrong;
    const Bytes head(buffer, size);
    // This comes before the test for the exact size, since a store of another version may differ
    // in size and should get its own status.
    const bool old = head.u8(0) != 0 && head.u8(0) != kStoreVersion && head.le16(1) == kRn5InitMarker;
    if (old) return kRn5OldLanguageModel;
    if (size != sizeof(StoreBuffer)) return kRn5SizeWrong;
  }
  std::memset(static_cast<void*>(&cmn->store), 0, sizeof(cmn->store));  // too large to be copied over
  cmn->dlmData = buffer;
  // The model is switched off first, so that unbinding leaves it off.
  cmn->options.enabledDatabases &= static_cast<uint8_t>(~kAwDynamicModel);
  if (!buffer) return kRn5Ok;
  cmn->options.enabledDatabases |= kAwDynamicModel;
  const StoreBuffer& store = StoreOf(cmn);
  // Repair relies on these two limits: it walks wordCount records and subtracts freeText from the
  // pool size. With 98,001 free units the unsigned difference would wrap and offsets beyond the
  // pool would pass.
  if (!IsCurrent(store) || store.wordCount > kStoreWords || store.freeText > kStoreText) return RN5AWDLMReset(ling);
  _RN5AW_DLM_RepairContent(cmn);
  return kRn5Ok;
}

uint32_t RN5AWDLMReset(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->dlmData) return kRn5NoLanguageModel;
  if (ReportsChange(cmn)) return kRn5Failed;
  // The tables come first, because the work state counts its markers from them.
  Empty(&StoreOf(cmn));
  _RN5AW_DLM_ResetWorkState(cmn);
  _RN5AW_DLM_EnsureDefaultCategories(cmn);
  return kRn5Ok;
}

// Who listens to the store still does when it is emptied.
void _RN5AW_DLM_ResetWorkState(RN5AWLingCmnInfo* cmn) {
  RN5AWStoreState& state = cmn->store;
  ResetExplicitWords(cmn);
  state.listing.built = state.maturityKnown = 0;
  state.firstFreeId = 0;
  const StoreBuffer& store = StoreOf(cmn);
  // Counted from the table, since LimitMarkers uses this number to decide when to act.
  state.markers = static_cast<uint32_t>(std::count_if(store.words, store.words + store.wordCount, IsMarker));
  ResetContextState(cmn);
}

uint32_t RN5AWDLMFindWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!word) return kRn5NullArgument;
  if (length < 2 || length > kAwMaxWord) return kRn5OutOfRange;
  return _RN5AWDlmHasWord(ling, word, length, 1, 0, 0) ? kRn5Ok : kRn5NoWord;
}

uint32_t RN5AWDLMSwapLanguage(RN5AWLingInfo* ling, uint32_t from, uint32_t to) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (from == 0 || to == 0 || from == kAnyLanguage || to == kAnyLanguage) return kRn5OutOfRange;
  // Variants are filled in before the comparison, so two codes that become the same are refused as
  // well.
  from = WithVariant(from);
  to = WithVariant(to);
  if (from == to) return kRn5OutOfRange;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  StoreBuffer& store = StoreOf(cmn);
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    // Ids and positions stay as they are, so links from contexts still lead to these words.
    if (store.words[i].language == from) store.words[i].language = static_cast<uint16_t>(to);
  }
  _RN5AW_DLM_NoteChange(cmn);
  return kRn5Ok;
}
