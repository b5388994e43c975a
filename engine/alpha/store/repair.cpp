// Makes a stored buffer safe to use. It may have been cut, mixed up or made by anybody: after this all counts fit their
// tables, every id leads to its word and back, and every chain of blocks ends and belongs to one context.
#include <algorithm>
#include <bitset>
#include <cmath>

#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/store.h"
#include "engine/alpha/store/words.h"

namespace {

// ---- Words ----

bool IsSound(const StoreBuffer& store, const StoredWord& word) {
  const uint32_t used = kStoreText - store.freeText;
  if (word.length < 1 || word.length > kAwMaxWord || word.text > used || word.length > used - word.text) return false;
  if (word.count == 0 || !MayHaveLanguage(word.kind, word.language)) return false;
  const Le16* text = store.text + word.text;
  return std::none_of(text, text + word.length, [](uint16_t unit) { return unit == 0; });
}

// The process may end here, too: the next start finds each sound word as this one did.
void RepairWords(StoreBuffer* store) {
  const uint32_t count = store->wordCount;
  uint32_t kept = 0;
  for (uint32_t i = 0; i < count; ++i) {
    const StoredWord& word = store->words[i];
    // A record whose id leads elsewhere can't be told from a copy of another one.
    if (word.id >= kStoreWords || store->records[word.id] != i || !IsSound(*store, word)) continue;
    if (kept != i) PlaceRecord(store, word, kept);
    ++kept;
  }
  Settle(&store->wordCount, kept);
  for (uint32_t i = kept; i < count; ++i) {
    store->words[i] = {};
    store->words[i].text = kNoText;
  }
}

// Moving a record takes a spare one. In a full table the oldest word that comes and goes gives its own: it would make
// way for the next new one.
void MakeSpareRecord(RN5AWLingCmnInfo* cmn) {
  const StoreBuffer& store = StoreOf(cmn);
  if (store.wordCount < kStoreWords) return;
  uint32_t oldest = kStoreWords - 1;
  while (IsLasting(store.words[oldest].kind)) --oldest;
  _RN5AW_DLM_DeleteRecord(cmn, store.words[oldest].id);
}

// The words that last come first, all in their order.
void RepairBands(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  const auto lasts = [](const StoredWord& word) { return IsLasting(word.kind); };
  if (!std::is_partitioned(store.words, store.words + store.wordCount, lasts)) MakeSpareRecord(cmn);
  uint32_t lasting = 0;
  uint8_t hasDeleted = 0;
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    const StoredWord& word = store.words[i];
    if (!IsLasting(word.kind)) continue;
    hasDeleted |= word.kind == kDeletedWord;
    if (i != lasting) _RN5AW_DLM_MoveRecord(cmn, word.id, lasting);
    ++lasting;
  }
  store.hasDeleted = hasDeleted;
}

void FreeIds(StoreBuffer* store) {
  for (uint32_t id = 0; id < kStoreWords; ++id) {
    const StoredWord* word = WordOfId(*store, id);
    if (!word || word->id != id) store->records[id] = kFree;
  }
}

// ---- Contexts ----

using BlockSet = std::bitset<kStoreBlocks>;

// Notes the blocks of a chain; false when it leaves the table, meets a block that is taken, or is too short.
bool TakeChain(const StoreBuffer& store, const StoredContext& context, BlockSet* taken) {
  if (context.linkCount > kMaxLinks) return false;
  uint32_t chain[kMaxChain];
  uint32_t length = 0;
  for (uint32_t block = context.first; block != kNone; block = store.blocks[block].next) {
    const bool usable = block < kStoreBlocks && length < kMaxChain && !taken->test(block) &&
                        std::find(chain, chain + length, block) == chain + length;
    if (!usable) return false;
    chain[length++] = block;
  }
  if (length * kBlockLinks < context.linkCount) return false;
  for (uint32_t i = 0; i < length; ++i) taken->set(chain[i]);
  return true;
}

void RepairContexts(StoreBuffer* store) {
  BlockSet taken;
  uint32_t kept = 0;
  const bool usable = store->contextCount <= kStoreContexts && store->blockCount <= kStoreBlocks;
  for (uint32_t i = 0; usable && i < store->contextCount; ++i) {
    const StoredContext context = store->contexts[i];
    if (context.linkCount == 0 || TakeChain(*store, context, &taken)) store->contexts[kept++] = context;
  }
  std::fill(store->contexts + kept, store->contexts + kStoreContexts, EmptyContext());
  for (uint32_t block = 0; block < kStoreBlocks; ++block) {
    if (!taken.test(block)) store->blocks[block] = EmptyBlock();
  }
  store->contextCount = static_cast<uint16_t>(kept);
  store->blockCount = static_cast<uint16_t>(taken.count());
}

// ---- The rest ----

void RepairCategories(StoreBuffer* store) {
  if (store->categoryCount > kStoreCategories) store->categoryCount = 0;
  for (uint32_t i = 0; i < store->categoryCount; ++i) {
    StoredCategory& category = store->categories[i];
    category.firstLength = std::min<uint8_t>(category.firstLength, kFirstName);
    category.secondLength = std::min<uint8_t>(category.secondLength, kSecondName);
    for (Le32* weight : {&category.firstWeight, &category.secondWeight}) {
      if (!std::isfinite(WeightOf(*weight))) *weight = StoredWeight(1);
    }
  }
}

void RepairSeenTexts(StoreBuffer* store) {
  if (store->seenCount <= kStoreSeenTexts && store->nextSeen <= store->seenCount) return;
  store->seenCount = store->nextSeen = 0;
}

}  // namespace

void _RN5AW_DLM_RepairContent(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  RepairWords(&store);
  RepairBands(cmn);
  FreeIds(&store);
  RepairContexts(&store);
  RepairCategories(&store);
  RepairSeenTexts(&store);
  _RN5AW_DLM_ResetWorkState(cmn);
  _RN5AW_DLM_EnsureDefaultCategories(cmn);
  _RN5AW_DLM_PruneAllContexts(cmn);
}
