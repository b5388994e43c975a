/*
 * Counts the faults of the store by sort and, if asked, mends some of them. The public function
 * fills the caller's array through a Check, which goes over the words and their ids first and then
 * follows the link chains of the contexts. Mending starts after the counting, so the numbers
 * returned describe the store as it was found. Link faults in the host's categories are counted
 * but don't start a mending.
 */
#include "engine/alpha/store/validation.h"

#include <algorithm>
#include <bitset>

#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/word_shapes.h"

namespace {

constexpr uint32_t kNothingToCheck = 0xFFFFFFFF;

struct Check {
  const StoreBuffer& store;
  uint32_t* faults;
  uint32_t excess = 0;  // of links over their words' counts

  void words() {
    // The counts may themselves be wrong, so loops are held to the size of the arrays.
    const uint32_t count = std::min<uint32_t>(store.wordCount, kStoreWords);
    for (const Le16& record : store.records) faults[kFaultId] += record != kFree && record >= count;
    for (uint32_t i = 0; i < count; ++i) word(store.words[i], i);
  }

  void contexts() {
    faults[kFaultContexts] += store.contextCount > kStoreContexts;
    faults[kFaultBlocks] += store.blockCount > kStoreBlocks;
    // Shared by all contexts, so it finds a block that two chains use as well as a chain that runs
    // into itself.
    std::bitset<kStoreBlocks> reached;
    for (uint32_t i = 0; i < std::min<uint32_t>(store.contextCount, kStoreContexts); ++i) {
      const StoredContext& context = store.contexts[i];
      // Without links `first` is the id of a word, otherwise the number of a block.
      if (context.linkCount == 0) {
        faults[kFaultOnlyWord] += !WordOfId(store, context.first);
      } else {
        chain(context, &reached);
      }
    }
  }

 private:
  void word(const StoredWord& word, uint32_t index) {
    // Added to a fault of the built-in categories it gives the same fault of the host's, so both
    // groups must keep the same order in StoreFault.
    const uint32_t category = IsBuiltIn(word.category) ? 0u : uint32_t{kFaultCategoryNoLanguage};
    if (word.language == 0) {
      ++faults[category + kFaultNoLanguage];
    } else if (word.language == kAnyLanguage) {
      faults[category + kFaultAnyLanguage] += !IsLasting(word.kind);
    } else {
      faults[category + kFaultLanguage] += !IsStoreLanguage(word.language);
    }
    const bool inPool = word.text < kStoreText && word.text + word.length < kStoreText + 1;
    const bool hasLength = word.length >= 1 && word.length <= kAwMaxWord;
    faults[kFaultTextPlace] += !inPool;
    faults[kFaultLength] += !hasLength;
    // The text is read only when its place and length are sound.
    if (inPool && hasLength) {
      const StoreText text = TextOf(store, word);
      faults[kFaultNoText] += !MayBeRecord(text.units, text.length);
    }
    // The range is tested first, since the id is the index into `records`. That entry must lead
    // back to this word.
    faults[kFaultId] += word.id >= kStoreWords || store.records[word.id] != index;
    faults[kFaultUnused] += word.count == 0;
    faults[kFaultKind] += !IsStoredKind(word.kind);
  }

  void chain(const StoredContext& context, std::bitset<kStoreBlocks>* reached) {
    std::bitset<kStoreWords> linked;
    uint32_t left = context.linkCount;
    uint32_t outside = kFaultFirstBlock;
    for (uint32_t block = context.first; left != 0 && block != kNone; block = store.blocks[block].next) {
      if (block >= kStoreBlocks) {
        ++faults[outside];
        return;
      }
      if (reached->test(block)) {
        ++faults[kFaultBlockTwice];
        return;
      }
      reached->set(block);
      // From the second block on, a number out of range is the fault of a `next`, not of the
      // context's `first`.
      outside = kFaultNextBlock;
      for (const StoredLink& stored : store.blocks[block].links) {
        if (left == 0) break;
        --left;
        link(stored, &linked);
      }
    }
  }

  void link(const StoredLink& link, std::bitset<kStoreWords>* linked) {
    constexpr uint32_t kFarAbove = 10;
    const StoredWord* word = WordOfId(store, link.word);
    if (!word) {
      ++faults[kFaultLinkedWord];
      return;
    }
    const uint32_t category = IsBuiltIn(word->category) ? 0 : 1;
    faults[kFaultLinkTwice + category] += linked->test(link.word);
    linked->set(link.word);
    faults[kFaultLinkCount + category] += link.count > kFarAbove * word->count;
    // A link of 12 to a word of 9 adds 3 here but is no kFaultLinkCount, which starts above 90.
    // Many small surpluses can thus still add up to a reason for mending.
    if (link.count > word->count) excess += link.count - word->count;
  }
};

// ---- Mending ----

template <typename Visit>
void ForEachLink(StoreBuffer* store, const StoredContext& context, Visit visit) {
  // `left` goes down with each link, so even a chain that runs in a circle comes to an end.
  uint32_t left = std::min<uint32_t>(context.linkCount, kMaxLinks);
  for (uint32_t block = context.first; left != 0 && block < kStoreBlocks; block = store->blocks[block].next) {
    for (StoredLink& link : store->blocks[block].links) {
      if (left == 0) return;
      --left;
      visit(&link);
    }
  }
}

// Sets the words to 1 first, then adds one for each link to them from a context of kind 2. A word
// with three such links ends at 4, and its links at 1. Words in the host's categories keep their
// counts.
void CountAnew(StoreBuffer* store) {
  constexpr uint8_t kAfterOneWord = 2;
  for (uint32_t i = 0; i < store->wordCount; ++i) {
    if (IsBuiltIn(store->words[i].category)) store->words[i].count = 1;
  }
  for (uint32_t i = 0; i < store->contextCount; ++i) {
    const StoredContext& context = store->contexts[i];
    ForEachLink(store, context, [&](StoredLink* link) {
      StoredWord* word = WordOfId(*store, link->word);
      if (!word || !IsBuiltIn(word->category)) return;
      link->count = 1;
      if (context.kind == kAfterOneWord && word->count < UINT16_MAX)
        word->count = static_cast<uint16_t>(word->count + 1);
    });
  }
}

void DropRepeatedLinks(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  for (uint32_t i = 0; i < store.contextCount; ++i) {
    std::bitset<kStoreWords> linked;
    ForEachLink(&store, store.contexts[i], [&](StoredLink* link) {
      if (link->word >= kStoreWords) return;
      if (linked.test(link->word)) {
        // The first link to a word stays, later ones in the same context are only marked. They are
        // taken out by the pruning after the loop, so no chain changes while it is walked.
        link->word = kFree;
      } else {
        linked.set(link->word);
      }
    });
  }
  _RN5AW_DLM_PruneAllContexts(cmn);
}

}  // namespace

uint32_t _RN5AW_DLM_ValidateAllContent(RN5AWLingInfo* ling, uint32_t* faults, uint8_t mend, uint8_t* mended) {
  constexpr uint32_t kMostExcess = 1000;
  if (mended) *mended = 0;
  // Mending writes to the store, so it has to pass the check for changes.
  const uint32_t status = mend ? CheckStoreChange(ling) : CheckStore(ling);
  if (status != kRn5Ok || !_RN5AWHasLanguageModel(ling->lingCmnInfo) || !faults || (mend && !mended)) {
    return kNothingToCheck;
  }
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  std::fill_n(faults, kStoreFaults, 0u);
  Check check = {StoreOf(cmn), faults};
  check.words();
  check.contexts();
  uint32_t total = 0;
  for (uint32_t i = 0; i < kStoreFaults; ++i) total += faults[i];
  if (!mend) return total;
  // Either a surplus above 1000 over all links or a single link far above its word starts the
  // count anew.
  if (check.excess > kMostExcess || faults[kFaultLinkCount] != 0) {
    CountAnew(&StoreOf(cmn));
    *mended = 1;
  }
  if (faults[kFaultLinkTwice] != 0) {
    DropRepeatedLinks(cmn);
    *mended = 1;
  }
  if (*mended) _RN5AW_DLM_NoteChange(cmn);
  return total;
}
