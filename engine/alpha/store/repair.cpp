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

// Brings the words that last to the front, all in their order. Returns the end of that band.
StoredWord* OrderBands(StoredWord* begin, StoredWord* end) {
  if (end - begin < 2) return begin != end && IsLasting(begin->kind) ? end : begin;
  StoredWord* const middle = begin + (end - begin) / 2;
  StoredWord* const first = OrderBands(begin, middle);
  return std::rotate(first, middle, OrderBands(middle, end));
}

void RepairWords(StoreBuffer* store) {
  const auto isMapped = [store](const StoredWord& word) {
    return word.id < kStoreWords && store->records[word.id] == static_cast<uint32_t>(&word - store->words);
  };
  // A record whose id leads elsewhere can't be told from a copy of another one.
  uint32_t kept = 0;
  for (uint32_t i = 0; i < store->wordCount; ++i) {
    StoredWord& word = store->words[i];
    if (!isMapped(word) || !IsSound(*store, word)) continue;
    if (kept != i) store->words[kept] = word;
    ++kept;
  }
  for (uint32_t i = kept; i < store->wordCount; ++i) {
    store->words[i] = {};
    store->words[i].text = kNoText;
  }
  store->wordCount = static_cast<uint16_t>(kept);
  OrderBands(store->words, store->words + kept);
  for (Le16& record : store->records) record = kFree;
  store->hasDeleted = 0;
  for (uint32_t i = 0; i < kept; ++i) {
    store->records[store->words[i].id] = static_cast<uint16_t>(i);
    store->hasDeleted |= store->words[i].kind == kDeletedWord;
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
  RepairContexts(&store);
  RepairCategories(&store);
  RepairSeenTexts(&store);
  _RN5AW_DLM_ResetWorkState(cmn);
  _RN5AW_DLM_EnsureDefaultCategories(cmn);
  _RN5AW_DLM_PruneAllContexts(cmn);
}
