// Sends the whole store as events. What was used last goes last, so that the other store ends up in the same order.
#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/taken_events.h"

namespace {

// Walks the tables of a bound store and sends their content through the event callback:
// categories, then words, then the counts of what followed each context, then seen texts. A step
// stops at the first status other than kRn5Ok, and RN5AWDLMExportAsEvents returns it without
// starting the next step. The filter and category stay the same for the whole run.
struct Replay {
  RN5AWLingInfo* ling;
  bool filter;
  uint32_t category;

  // A built-in category stands for all of them: with 0, entries of 1 and 255 go too, but not those
  // of 256. With 300, only 300 goes.
  bool wants(uint32_t other) const { return !filter || (IsBuiltIn(category) ? IsBuiltIn(other) : other == category); }

  uint32_t categories() const {
    const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
    for (uint32_t i = 0; i < store.categoryCount; ++i) {
      if (!wants(store.categories[i].id)) continue;
      if (const uint32_t status = SendCategory(ling, store.categories[i])) return status;
    }
    return kRn5Ok;
  }

  uint32_t words() const {
    const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
    // Index 0 holds the word used last, so the walk starts at the end of the table.
    for (uint32_t i = store.wordCount; i > 0; --i) {
      const StoredWord& word = store.words[i - 1];
      if (!wants(word.category)) continue;
      if (const uint32_t status = SendWord(ling, kSyncWordSet, word, word.count)) return status;
    }
    return kRn5Ok;
  }

  uint32_t contexts() const {
    const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
    for (uint32_t i = store.contextCount; i > 0; --i) {
      const StoredContext& context = store.contexts[i - 1];
      ContextLinks links;
      ReadLinks(store, context, &links);
      for (uint32_t k = links.count; k > 0; --k) {
        const ContextLinks::Link& link = links.links[k - 1];
        // The filter looks at the word that followed. A link whose id leads to no word is passed
        // over.
        const StoredWord* word = WordOfId(store, link.word);
        if (!word || !wants(word->category)) continue;
        const uint32_t status = SendCount(ling, *word, {kSyncCountSet, context.kind, context.hash, link.count, 0});
        if (status != kRn5Ok) return status;
      }
    }
    return kRn5Ok;
  }

  uint32_t seenTexts() const {
    const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
    // A seen text has no category of its own and goes along with the built-in ones.
    if (filter && !IsBuiltIn(category)) return kRn5Ok;
    for (uint32_t i = 0; i < store.seenCount; ++i) {
      if (const uint32_t status = SendTextSeen(ling, store.seen[i])) return status;
    }
    return kRn5Ok;
  }
};

}  // namespace

uint32_t RN5AWDLMExportAsEvents(RN5AWLingInfo* ling, uint8_t filter, uint32_t category) {
  if (const uint32_t status = CheckStore(ling)) return status;
  // Without a callback SendChange returns kRn5Ok, so an export that sent nothing would look
  // complete.
  if (!ling->lingCmnInfo->store.sendEvent) return kRn5Failed;
  const Replay replay = {ling, filter != 0, category};
  if (const uint32_t status = replay.categories()) return status;
  if (const uint32_t status = replay.words()) return status;
  if (const uint32_t status = replay.contexts()) return status;
  return replay.seenTexts();
}
