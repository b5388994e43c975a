// Texts that were scanned before, by their hashes, in a ring.
#include <algorithm>

#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/sent_events.h"

// Returns 1 if the hash is already noted; otherwise stores it at nextSeen, overwriting an earlier
// one once the ring is full, sends an event and returns 0.
uint32_t _RN5AW_DLM_NoteSeenText(RN5AWLingInfo* ling, uint32_t hash) {
  StoreBuffer& store = StoreOf(ling->lingCmnInfo);
  if (std::any_of(store.seen, store.seen + store.seenCount, [hash](uint32_t seen) { return seen == hash; })) return 1;
  const uint32_t position = store.nextSeen >= kStoreSeenTexts ? 0 : store.nextSeen;
  store.seen[position] = hash;
  store.nextSeen = static_cast<uint16_t>(position + 1);
  // After a wrap nextSeen is small again, so the larger value keeps the count at 20,000.
  store.seenCount = std::max<uint16_t>(store.seenCount, store.nextSeen);
  SendTextSeen(ling, hash);
  return 0;
}
