/*
 * Frees word records, pool text, contexts and blocks before new words are learned, and halves
 * counts before they overflow. _RN5AW_DLM_MakeRoom goes through the tables in a fixed order:
 * surplus markers and the oldest words go first, because the holes they leave in the pool are
 * closed only afterwards, by CompactText. Room is made in batches larger than the need, so that
 * the costly steps don't run again for each new word.
 */
#include "engine/alpha/store/room.h"

#include <algorithm>

#include "engine/alpha/store/contexts.h"

namespace {

constexpr uint32_t kSmall = 10;  // words or links that go together
constexpr uint32_t kLarge = 100;

// ---- Markers of deleted words ----

void LimitMarkers(RN5AWLingCmnInfo* cmn) {
  constexpr uint32_t kMost = 2800;
  constexpr uint32_t kLeft = 2790;
  // The counter only triggers the work; the table itself is counted before a marker goes.
  if (cmn->store.markers <= kMost) return;
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t markers = static_cast<uint32_t>(std::count_if(store.words, store.words + store.wordCount, IsMarker));
  cmn->store.markers = 0;
  if (markers <= kMost) return;
  // With 2,801 markers 11 go, which leaves 2,790 and some slack before the limit is met again.
  uint32_t surplus = markers - kLeft;
  // The first pass takes only markers with a count below 2. The second takes the rest of the
  // surplus from any, since 65,536 is above every 16-bit count.
  for (uint32_t leastUsed : {2u, uint32_t{UINT16_MAX} + 1}) {
    DeleteWords(cmn, [&](const StoredWord& word) {
      // The predicate counts down as it is asked, so it must be asked once per word. The test for
      // 0 keeps the unsigned surplus from wrapping.
      const bool goes = surplus != 0 && IsMarker(word) && word.count < leastUsed;
      surplus -= goes;
      return goes;
    });
  }
}

// ---- Text ----

// Where the old and the new place of a text overlap it waits at `behind`, so that it can be read at any moment.
void MoveText(StoreBuffer* store, StoredWord* word, uint32_t to, uint32_t behind) {
  // The offset changes only after the copy is complete, so the word always points at a whole text.
  const auto place = [&](uint32_t at) {
    std::copy_n(store->text + word->text, word->length, store->text + at);
    Settle(&word->text, at);
  };
  // A text of 5 units going from 12 to 10 would overwrite its own units 12 to 14 while the offset
  // still says 12, so it is parked first. Without room behind, it is copied straight down.
  if (to + word->length > word->text && behind + word->length <= kStoreText) place(behind);
  place(to);
}

// Closes the holes that deleted words left. The text of a word never moves up, so one pass over the pool will do.
void CompactText(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  uint16_t order[kStoreWords];  // by place in the pool
  uint32_t end = 0;
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    order[i] = static_cast<uint16_t>(i);
    end = std::max<uint32_t>(end, store.words[i].text + store.words[i].length);
  }
  std::sort(order, order + store.wordCount,
            [&](uint16_t a, uint16_t b) { return store.words[a].text < store.words[b].text; });
  // RepairWords drops a word whose text lies outside the used part. With 0 free units, a text
  // parked at `end` still counts as inside if the process ends here.
  Settle(&store.freeText, 0);  // all of the pool is in use meanwhile
  uint32_t read = 0;           // up to here the old text is moved
  uint32_t written = 0;        // and up to here the new one stands
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    StoredWord& word = store.words[order[i]];
    const uint32_t begin = word.text;
    const uint32_t wordEnd = begin + word.length;
    if (begin >= read) {
      if (begin != written) MoveText(&store, &word, written, end);
      written += word.length;
    } else {  // in a damaged store words may share their text
      // `read - written` is the sum of the holes so far. With read 20 and written 15, a word at 18
      // of length 5 moves to 13; only its units 20 to 22 are still to be copied, to 15.
      word.text = begin - (read - written);
      if (wordEnd <= read) continue;
      std::copy(store.text + read, store.text + wordEnd, store.text + written);
      written += wordEnd - read;
    }
    read = wordEnd;
  }
  std::fill(store.text + written, store.text + kStoreText, Le16{});
  Settle(&store.freeText, kStoreText - written);
}

void MakeTextRoom(RN5AWLingCmnInfo* cmn, uint32_t count) {
  StoreBuffer& store = StoreOf(cmn);
  const uint32_t needed = std::max(count, kSmall) * kAwMaxWord;
  // Compaction starts only when `count` words of full length don't fit, but then aims at room for
  // ten or more.
  if (store.freeText >= count * kAwMaxWord) return;
  const uint32_t missing = needed - store.freeText;
  // Ends when a round evicts nothing. The extra 1 lets the first round run.
  for (uint32_t before = store.wordCount + 1u; store.wordCount < before;) {
    before = store.wordCount;
    CompactText(cmn);
    if (store.freeText >= needed) return;
    uint32_t oldest = 0;
    // Estimates how many of the oldest words hold the missing units; the clamp then keeps a round
    // between 10 and 100 words.
    for (uint32_t length = 0; oldest < store.wordCount && length < missing; ++oldest) {
      length += store.words[store.wordCount - 1 - oldest].length;
    }
    _RN5AW_DLM_EvictOldest(cmn, std::min<uint32_t>(std::clamp(oldest, kSmall, kLarge), store.wordCount));
  }
}

// ---- Contexts ----

void MakeContextRoom(RN5AWLingCmnInfo* cmn, uint32_t links, uint32_t large) {
  const StoreBuffer& store = StoreOf(cmn);
  // `links` is the most new entries that may be needed. Entries go from the end, where contexts
  // without a chain stand.
  if (links + store.contextCount > kStoreContexts) {
    for (uint32_t i = 0; i < large && store.contextCount != 0; ++i) {
      _RN5AW_DLM_RemoveContext(cmn, store.contextCount - 1u);
    }
  }
  if (links + store.blockCount > kStoreBlocks) FreeOldestBlocks(cmn, large);
}

}  // namespace

uint32_t ContextDepth(const RN5AWLingCmnInfo* cmn) {
  const uint32_t depth = cmn->options.contextDepth;
  // Any other setting gives 4: both 0 and 7 do.
  return depth >= 3 && depth <= 6 ? depth : 4;
}

void _RN5AW_DLM_EvictOldest(RN5AWLingCmnInfo* cmn, uint32_t count) {
  const StoreBuffer& store = StoreOf(cmn);
  for (uint32_t i = 0; i < count && store.wordCount != 0; ++i) {
    // The last record is looked up anew each time, since the table shrinks with each deletion.
    _RN5AW_DLM_DeleteRecord(cmn, store.words[store.wordCount - 1].id);
  }
  // Contexts name words by id, so they are pruned once the whole batch is gone.
  _RN5AW_DLM_PruneAllContexts(cmn);
}

void _RN5AW_DLM_MakeRoom(RN5AWLingCmnInfo* cmn, uint32_t count) {
  const StoreBuffer& store = StoreOf(cmn);
  if (cmn->store.wordForm && !cmn->store.applying) count *= 2;
  LimitMarkers(cmn);
  // With 13,998 words and a count of 3, the sum of 14,001 is too large and ten words go, not one.
  if (count + store.wordCount > kStoreWords) _RN5AW_DLM_EvictOldest(cmn, std::max(count, kSmall));
  MakeTextRoom(cmn, count);
  // Two words at depth 4 with one application context give 2 * 4 * 2 = 16 links.
  const uint32_t links = count * ContextDepth(cmn) * (cmn->applicationContext.count + 1);
  MakeContextRoom(cmn, links, std::max(count, kLarge));
}

void _RN5AW_DLM_AgeCounts(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  // 65,535 becomes 32,767 and 1 stays 1. A count must not reach 0, or RepairWords would drop the
  // word at the next start.
  const auto halved = [](uint16_t count) { return static_cast<uint16_t>(std::max(count / 2, 1)); };
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    StoredWord& word = store.words[i];
    if (IsBuiltIn(word.category)) word.count = halved(word.count);
  }
  for (LinkBlock& block : store.blocks) {
    if (block.next == kFree) continue;
    for (StoredLink& link : block.links) {
      const StoredWord* word = WordOfId(store, link.word);
      if (word && IsBuiltIn(word->category)) link.count = halved(link.count);
    }
  }
  _RN5AW_DLM_NoteChange(cmn);
}
