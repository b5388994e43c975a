/*
 * Keeps the store's table of contexts and, for each, the links to the words that followed it. A
 * context with a single link counted once is direct: linkCount is 0 and first is the word's id;
 * others hold their links in a chain of blocks that begins at first. ChangeLink finds a context by
 * kind and hash, copies its links into a flat list, changes them, writes them back and moves the
 * context forward, so the least used ones drift to the back, where FreeOldestBlocks starts. The
 * counters, the lookup cache, firstDirect and firstFreeBlock are derived from the table, and code
 * that changes it has to keep them in step.
 */
#include "engine/alpha/store/contexts.h"

#include <algorithm>

#include "engine/alpha/store/room.h"

namespace {

// A direct context that moves forward lands at this slot at the latest, however many contexts with
// chains there are.
constexpr uint32_t kLastDirect = 57000;

// ---- How many contexts may have a hash ----

uint8_t& Counter(RN5AWStoreState* state, uint32_t kind, uint32_t hash) {
  // The divisor is rounded up so that the result stays below kContextCounters: with 4 counters it
  // would be 2^30, and the largest mixed value gives 3. Different contexts may share a counter, so
  // only a zero is a sure answer.
  const uint32_t mixed = (hash ^ kind * 0x85EBCA6Bu) * 0x9E3779B1u;
  return state->contextCounters[mixed / (UINT32_MAX / kContextCounters + 1)];
}
void CountIn(RN5AWLingCmnInfo* cmn, const StoredContext& context) {
  uint8_t& counter = Counter(&cmn->store, context.kind, context.hash);
  if (counter != UINT8_MAX) ++counter;
}
// A counter that is full no longer knows: it stays.
void CountOut(RN5AWLingCmnInfo* cmn, const StoredContext& context) {
  uint8_t& counter = Counter(&cmn->store, context.kind, context.hash);
  // A counter at 255 may stand for 300 contexts. Lowered with each removal it could reach 0 while
  // some remain, and _RN5AW_DLM_FindContext would no longer look for them.
  if (counter != UINT8_MAX && counter != 0) --counter;
}

// ---- Order ----

// Where the contexts with a single word begin.
uint32_t FirstDirect(RN5AWLingCmnInfo* cmn) {
  const StoreBuffer& store = StoreOf(cmn);
  // The scan goes on from where the last one ended, so steps that remove contexts have to lower
  // this value or set it back to 0.
  uint32_t& first = cmn->store.firstDirect;
  while (first < store.contextCount && store.contexts[first].linkCount != 0) ++first;
  return std::min(first, kLastDirect);
}

void MoveToFront(RN5AWLingCmnInfo* cmn, uint32_t index) {
  StoredContext* const contexts = StoreOf(cmn).contexts;
  const StoredContext moved = contexts[index];
  // With chains in slots 0 to 9, a direct context at 25 moves to 10, and those at 10 to 24 go one
  // slot back. One with a chain goes to slot 0.
  const uint32_t position = moved.linkCount != 0 ? 0 : std::min(FirstDirect(cmn), index);
  std::copy_backward(contexts + position, contexts + index, contexts + index + 1);
  contexts[position] = moved;
  // A context that has just got its chain, or comes from behind the boundary, makes the front part
  // one longer.
  if (moved.linkCount != 0 && index >= cmn->store.firstDirect) ++cmn->store.firstDirect;
  _RN5AW_DLM_NoteChange(cmn);
}

// ---- Chains ----

uint16_t TakeBlock(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  // No free block lies below this one; _RN5AW_DLM_FreeBlockChain lowers it to keep that true.
  uint32_t& block = cmn->store.firstFreeBlock;
  while (block < kStoreBlocks && store.blocks[block].next != kFree) ++block;
  if (block == kStoreBlocks) return kNone;
  store.blocks[block] = EmptyBlock();
  // A next of kFree marks a block as free, so this both claims the block and ends its chain.
  store.blocks[block].next = kNone;
  store.blockCount = static_cast<uint16_t>(store.blockCount + 1);
  return static_cast<uint16_t>(block);
}

// Writes links into the chain of a context, which gets longer or shorter as needed. As many as there are blocks for.
void WriteLinks(RN5AWLingCmnInfo* cmn, const ContextLinks& links, StoredContext* context) {
  StoreBuffer& store = StoreOf(cmn);
  const uint32_t count = std::min(links.count, kMaxLinks);
  // The blocks the context already has are used again before new ones are taken. For a direct
  // context, first is a word and must not be followed as a block.
  uint16_t next = context->linkCount != 0 ? static_cast<uint16_t>(context->first) : kNone;
  LinkBlock* last = nullptr;
  uint32_t written = 0;
  while (written < count) {
    if (next == kNone) next = TakeBlock(cmn);
    // Without a free block the rest of the links is lost. These are the ones at the end of the
    // list, raised longest ago.
    if (next == kNone) break;
    if (last) {
      last->next = next;
    } else {
      context->first = next;
    }
    last = &store.blocks[next];
    next = last->next;
    for (StoredLink& link : last->links) {
      const bool used = written < count;
      link.word = used ? links.links[written].word : kFree;
      // Unused places in the last block are cleared, so no old links stay behind the new ones.
      link.count = used ? links.links[written].count : uint16_t{0};
      written += used;
    }
  }
  if (last) last->next = kNone;
  // What is left of a longer old chain goes back, after the new end has been cut off from it.
  if (next != kNone) _RN5AW_DLM_FreeBlockChain(cmn, next);
  // When not even one block was found this is 0, which would read as a direct context; callers
  // have to test for it.
  context->linkCount = static_cast<uint16_t>(written);
}

// ---- Links ----

// Links to words of the built-in categories and those to others don't drive each other out.
void LimitBand(const StoreBuffer& store, const StoredContext& context, const StoredWord& word, ContextLinks* links) {
  constexpr uint32_t kMost = 60;
  constexpr uint32_t kMostOfApplication = 300;
  const bool builtIn = IsBuiltIn(word.category);
  const bool application = context.kind == kApplicationContext && word.category == kApplicationCategory;
  const uint32_t most = application ? kMostOfApplication : kMost;
  const auto isOfBand = [&](const ContextLinks::Link& link) {
    const StoredWord* linked = WordOfId(store, link.word);
    return linked && IsBuiltIn(linked->category) == builtIn;
  };
  ContextLinks::Link* const end = links->links + links->count;
  // Called after each new link, so dropping one is enough. The new link stands in front and the
  // search runs from the back: a 61st link of a band pushes out the one of that band raised
  // longest ago. Links to words that are gone belong to neither band.
  if (static_cast<uint32_t>(std::count_if(links->links, end, isOfBand)) > most || links->count > kMaxLinks) {
    ContextLinks::Link* last = end - 1;
    while (last > links->links && !isOfBand(*last)) --last;
    std::copy(last + 1, end, last);
    --links->count;
  }
}

uint16_t Changed(uint16_t count, const LinkChange& change) {
  const int32_t most = UINT16_MAX;
  // Setting never lowers: 5 set to 3 stays 5. Adding stops at 1 and 65535, so a link counted once
  // and lowered by one stays at 1 and is not removed.
  if (change.set) return static_cast<uint16_t>(std::clamp<int32_t>(change.count, count, most));
  return static_cast<uint16_t>(std::clamp(count + change.count, 1, most));
}

bool PassesLimit(const ContextLinks& links, const LinkChange& change) {
  return std::any_of(links.links, links.links + links.count, [&](const ContextLinks::Link& link) {
    return link.word == change.word && link.count + change.count > UINT16_MAX;
  });
}

// Links that are raised come first.
bool ChangeLinks(const StoreBuffer& store, const StoredContext& context, const LinkChange& change, ContextLinks* links,
                 bool* isNew) {
  ContextLinks::Link* const end = links->links + links->count;
  const auto isWord = [&](const ContextLinks::Link& link) { return link.word == change.word; };
  ContextLinks::Link* found = std::find_if(links->links, end, isWord);
  *isNew = found == end;
  if (*isNew) {
    // A link that is not there cannot be lowered.
    if (change.count <= 0) return false;
    *found = {change.word, static_cast<uint16_t>(std::min(change.count, int32_t{UINT16_MAX}))};
    ++links->count;
  } else {
    found->count = Changed(found->count, change);
    // A lowered link keeps its place.
    if (change.count < 0) return true;
  }
  // Brings the link to the front and keeps the order of the others: a, b, c becomes c, a, b when c
  // is raised.
  std::rotate(links->links, found, found + 1);
  if (*isNew) LimitBand(store, context, *WordOfId(store, change.word), links);
  return true;
}

// False when no link is left.
bool DropDeadLinks(RN5AWLingCmnInfo* cmn, StoredContext* context) {
  const StoreBuffer& store = StoreOf(cmn);
  if (context->linkCount == 0) return WordOfId(store, context->first) != nullptr;
  ContextLinks links;
  ReadLinks(store, *context, &links);
  const auto isGone = [&](const ContextLinks::Link& link) { return !WordOfId(store, link.word); };
  ContextLinks::Link* const end = links.links + links.count;
  ContextLinks::Link* const left = std::remove_if(links.links, end, isGone);
  // Nothing to write when no word is gone and the chain held as many links as the context says.
  if (left == end && links.count == context->linkCount) return true;
  links.count = static_cast<uint32_t>(left - links.links);
  if (links.count != 0) WriteLinks(cmn, links, context);
  // With no link left the context is unchanged, so that the caller can still free its chain.
  return links.count != 0;
}

// Removes all contexts but those that `stays` names. They move up in one go.
template <typename Stays>
void KeepContexts(RN5AWLingCmnInfo* cmn, Stays stays) {
  StoreBuffer& store = StoreOf(cmn);
  uint32_t kept = 0;
  for (uint32_t i = 0; i < store.contextCount; ++i) {
    StoredContext& context = store.contexts[i];
    // Asked while the context is still in its old slot, so a test may compare addresses, as
    // FreeOldestBlocks does.
    if (stays(&context)) {
      if (kept != i) store.contexts[kept] = context;
      ++kept;
    } else {
      // The chain has to be freed now, because a later context may be copied over this slot.
      if (context.linkCount != 0) _RN5AW_DLM_FreeBlockChain(cmn, context.first);
      CountOut(cmn, context);
    }
  }
  if (kept == store.contextCount) return;
  std::fill(store.contexts + kept, store.contexts + store.contextCount, EmptyContext());
  store.contextCount = static_cast<uint16_t>(kept);
  // The slots have moved, so the next search for the first direct context starts over.
  cmn->store.firstDirect = 0;
  _RN5AW_DLM_NoteChange(cmn);
}

// Rounds up: with blocks of 4, 5 links need 2. A direct context gives 0.
uint32_t BlocksOf(const StoredContext& context) { return (context.linkCount + kBlockLinks - 1) / kBlockLinks; }

}  // namespace

void ReadLinks(const StoreBuffer& store, const StoredContext& context, ContextLinks* out) {
  if (context.linkCount == 0) {
    out->count = 1;
    out->links[0] = {context.first, 1};
    return;
  }
  out->count = 0;
  const uint32_t count = std::min<uint32_t>(context.linkCount, kMaxLinks);
  // Bounded by the count, since the last block may have unused places, and by kStoreBlocks, so
  // that a value that names no block ends the walk.
  for (uint32_t block = context.first; block < kStoreBlocks && out->count < count; block = store.blocks[block].next) {
    for (const StoredLink& link : store.blocks[block].links) {
      if (out->count < count) out->links[out->count++] = {link.word, link.count};
    }
  }
}

uint16_t _RN5AW_DLM_FindContext(RN5AWLingCmnInfo* cmn, uint32_t kind, uint32_t slot, uint32_t hash) {
  // Spares the scan of the whole table for contexts that were never learned.
  if (Counter(&cmn->store, kind, hash) == 0) return kNone;
  const StoreBuffer& store = StoreOf(cmn);
  RN5AWCachedContext& cached = cmn->store.contexts[kind % kCachedContextKinds][slot % kCachedContexts];
  // Holds only while the store has not changed, since any move shifts the indexes. A failed search
  // is remembered too, as kNone.
  if (cached.filled && cached.changes == store.changes && cached.hash == hash) return cached.index;
  const StoredContext* const end = store.contexts + store.contextCount;
  const StoredContext* const found = std::find_if(
      store.contexts, end, [&](const StoredContext& context) { return context.hash == hash && context.kind == kind; });
  cached = {1, found == end ? kNone : static_cast<uint16_t>(found - store.contexts), hash, store.changes};
  return cached.index;
}

bool ChangeLink(RN5AWLingCmnInfo* cmn, const LinkChange& change, bool* isNew) {
  StoreBuffer& store = StoreOf(cmn);
  *isNew = true;
  if (!WordOfId(store, change.word)) return false;
  uint32_t index = _RN5AW_DLM_FindContext(cmn, change.contextKind, 0, change.contextHash);
  ContextLinks links;
  links.count = 0;
  const bool isNewContext = index == kNone;
  if (isNewContext) {
    index = store.contextCount;
    // Lowering never makes a context.
    if (change.count <= 0 || index >= kStoreContexts) return false;
    // Prepared in the slot behind the last one. contextCount is raised only once the links are
    // written, so a failure leaves the table as it was.
    StoredContext& context = store.contexts[index];
    context.hash = change.contextHash;
    context.kind = change.contextKind;
    context.first = kFree;
    context.linkCount = 0;
  } else {
    ReadLinks(store, store.contexts[index], &links);
  }
  StoredContext& context = store.contexts[index];
  if (!change.set && PassesLimit(links, change)) {
    _RN5AW_DLM_AgeCounts(cmn);
    // The list is a copy, so it has to be read again after the counts in the store were aged.
    ReadLinks(store, context, &links);
  }
  if (!ChangeLinks(store, context, change, &links, isNew)) return false;
  // The first time a word follows a context it needs no block. The second time its count becomes 2
  // and a chain is made, which the context keeps from then on.
  if (links.count == 1 && links.links[0].count == 1 && context.linkCount == 0) {
    context.first = links.links[0].word;  // needs no block
  } else {
    const StoredContext before = context;
    WriteLinks(cmn, links, &context);
    if (context.linkCount == 0) {
      // No block was free: a direct context gets its single word back.
      context = before;
      return false;
    }
  }
  if (isNewContext) {
    store.contextCount = static_cast<uint16_t>(index + 1);
    CountIn(cmn, context);
  }
  // Has to come last, because index and the reference to the context name another slot afterwards.
  MoveToFront(cmn, index);
  return true;
}

void _RN5AW_DLM_RemoveContext(RN5AWLingCmnInfo* cmn, uint32_t index) {
  StoreBuffer& store = StoreOf(cmn);
  if (index >= store.contextCount) return;
  StoredContext* const contexts = store.contexts;
  if (contexts[index].linkCount != 0) _RN5AW_DLM_FreeBlockChain(cmn, contexts[index].first);
  CountOut(cmn, contexts[index]);
  const uint32_t last = store.contextCount - 1u;
  // Those behind move up one slot, which keeps the order by use but makes indexes held elsewhere
  // wrong.
  std::copy(contexts + index + 1, contexts + last + 1, contexts + index);
  contexts[last] = EmptyContext();
  store.contextCount = static_cast<uint16_t>(last);
  if (index < cmn->store.firstDirect) --cmn->store.firstDirect;
  _RN5AW_DLM_NoteChange(cmn);
}

void _RN5AW_DLM_FreeBlockChain(RN5AWLingCmnInfo* cmn, uint32_t first) {
  StoreBuffer& store = StoreOf(cmn);
  // Stops at a block that is already free, so nothing is given back or counted twice.
  for (uint32_t block = first; block < kStoreBlocks && store.blocks[block].next != kFree;) {
    // Read before the block is cleared.
    const uint32_t next = store.blocks[block].next;
    store.blocks[block] = EmptyBlock();
    cmn->store.firstFreeBlock = std::min(cmn->store.firstFreeBlock, block);
    if (store.blockCount != 0) store.blockCount = static_cast<uint16_t>(store.blockCount - 1);
    block = next;
  }
}

// True when the context was removed; index then names the one that stood behind it, so a loop over
// the table must not step on.
bool _RN5AW_DLM_PruneContext(RN5AWLingCmnInfo* cmn, uint32_t index) {
  if (DropDeadLinks(cmn, &StoreOf(cmn).contexts[index])) return false;
  _RN5AW_DLM_RemoveContext(cmn, index);
  return true;
}

void _RN5AW_DLM_PruneAllContexts(RN5AWLingCmnInfo* cmn) {
  KeepContexts(cmn, [cmn](StoredContext* context) { return DropDeadLinks(cmn, context); });
}

void FreeOldestBlocks(RN5AWLingCmnInfo* cmn, uint32_t count) {
  const StoreBuffer& store = StoreOf(cmn);
  const StoredContext* oldest = store.contexts + store.contextCount;
  // Counts from the back until enough blocks are found, and never reaches slot 0. With a count of
  // 3 and 0, 2, 1 and 2 blocks from the back, it stops at the third: the two with chains go, and
  // the direct one stays because it would free nothing.
  for (uint32_t freed = 0; oldest > store.contexts + 1 && freed < count;) freed += BlocksOf(*--oldest);
  KeepContexts(cmn, [oldest](const StoredContext* context) { return context < oldest || context->linkCount == 0; });
}

// Adds at the back, so contexts keep the order in which they are handed in. It does not look for
// one with the same kind and hash; the caller has to rule that out.
bool AppendContext(RN5AWLingCmnInfo* cmn, uint8_t kind, uint32_t hash, const ContextLinks& links) {
  StoreBuffer& store = StoreOf(cmn);
  if (store.contextCount >= kStoreContexts || links.count == 0) return false;
  StoredContext& context = store.contexts[store.contextCount];
  context = {};
  context.hash = hash;
  context.kind = kind;
  context.first = links.links[0].word;
  if (links.count > 1 || links.links[0].count > 1) {
    WriteLinks(cmn, links, &context);
    // The slot was filled but not counted, so it stays outside the table.
    if (context.linkCount == 0) return false;
  }
  store.contextCount = static_cast<uint16_t>(store.contextCount + 1);
  CountIn(cmn, context);
  return true;
}

// Builds the derived state anew from the table, as is needed when the contents of the store were
// replaced. Counting afresh also gives counters that were stuck at 255 a true value again, if it
// is lower.
void ResetContextState(RN5AWLingCmnInfo* cmn) {
  RN5AWStoreState& state = cmn->store;
  const StoreBuffer& store = StoreOf(cmn);
  state.firstDirect = state.firstFreeBlock = 0;
  std::fill_n(&state.contexts[0][0], kCachedContextKinds * kCachedContexts, RN5AWCachedContext{});
  std::fill_n(state.contextCounters, kContextCounters, uint8_t{0});
  for (uint32_t i = 0; i < store.contextCount; ++i) CountIn(cmn, store.contexts[i]);
}
