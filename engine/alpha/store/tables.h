// The tables of the learning word store: one buffer of fixed size that the caller owns and may keep between runs.
//
// Words have an id that never changes while they are there; everything else refers to it. Their records stand in the
// order of their last use, in two bands: what the user added or deleted on purpose comes first, whatever its age, and
// so is never thrown out to make room. A context is the hash of the words before, with the words that followed. One
// that was followed once names the word in the entry itself; the others have a chain of blocks and stand in front.
#pragma once

#include <atomic>
#include <cstddef>
#include <cstring>

#include "base/bytes.h"
#include "engine/alpha/records/engine.h"

constexpr uint8_t kStoreVersion = 4;
constexpr uint32_t kStoreCategories = 34;
constexpr uint32_t kStoreWords = 14000;
constexpr uint32_t kStoreText = 98000;  // units
constexpr uint32_t kStoreContexts = 60000;
constexpr uint32_t kStoreBlocks = 36000;
constexpr uint32_t kStoreSeenTexts = 20000;

constexpr uint16_t kFree = 0xFFFE;  // an id without a word, a block without a chain
constexpr uint16_t kNone = 0xFFFF;  // no word, the end of a chain
constexpr uint32_t kNoText = 0xFFFFFFFE;

constexpr uint16_t kUserCategory = 0;
constexpr uint16_t kApplicationCategory = 1;
inline bool IsBuiltIn(uint32_t category) { return category < 256; }

constexpr uint16_t kAnyLanguage = 0xFFFF;

// How well a word is known. Below 0 it was seen but not confirmed.
enum StoredKind : int8_t {
  kDeletedWord = -15,
  kUnconfirmedWord = -14,
  kCapitalisedWord = -13,  // began a sentence: its capital may say nothing
  kLeastRejected = -11,
  kConfirmedWord = 0,
  kDatabaseWord = 2,  // a language database has it too
  kKnownElsewhere = 3,
  kAddedWord = 15,  // by the user, on purpose
};
// Not one of the user's own words.
inline bool IsFromElsewhere(int kind) { return kind == kDatabaseWord || kind == kKnownElsewhere; }
inline bool IsStoredKind(int kind) {
  return kind == kAddedWord || IsFromElsewhere(kind) || (kind >= kDeletedWord && kind <= kConfirmedWord && kind != -12);
}
// These stand in the first band.
inline bool IsLasting(int kind) { return kind == kAddedWord || kind == kDeletedWord; }
// What was done on purpose holds in any language, all else was seen in one.
inline bool MayHaveLanguage(int kind, uint32_t language) {
  return IsStoredKind(kind) && language != 0 && (language != kAnyLanguage || IsLasting(kind));
}

struct StoredWord {
  Le32 hash;
  Le32 folded;  // the hash of its lower-case form
  Le32 text;    // offset in the pool
  Le16 count;
  Le16 id;
  Le16 category;
  Le16 language;
  uint8_t length;
  int8_t kind;
  uint8_t capitalised;  // only the first letter is a capital
};

// Keeps a deleted word away.
inline bool IsMarker(const StoredWord& word) { return word.kind == kDeletedWord && IsBuiltIn(word.category); }

struct StoredLink {
  Le16 word;  // id
  Le16 count;
};
constexpr uint32_t kBlockLinks = 6;
struct LinkBlock {
  StoredLink links[kBlockLinks];
  Le16 next;
};
constexpr LinkBlock EmptyBlock() {
  LinkBlock block{};
  for (StoredLink& link : block.links) link.word = kFree;
  block.next = kFree;
  return block;
}

struct StoredContext {
  Le32 hash;
  Le16 first;      // block, or the id of the only word when `linkCount` is 0
  Le16 linkCount;  // in blocks
  uint8_t kind;    // 1: what the application said; n + 1: the last n words
};
constexpr StoredContext EmptyContext() {
  StoredContext context{};
  context.first = kFree;
  return context;
}
constexpr uint8_t kApplicationContext = 1;
constexpr uint32_t kMaxChain = 60;
constexpr uint32_t kMaxLinks = kMaxChain * kBlockLinks;

constexpr uint32_t kFirstName = 32;
constexpr uint32_t kSecondName = 64;
struct StoredCategory {
  Le16 id;
  uint8_t firstLength;
  Le16 first[kFirstName];
  uint8_t secondLength;
  Le16 second[kSecondName];
  Le32 firstWeight;  // floats, by their bits
  Le32 setting;
  Le32 secondWeight;
  Le32 flags;  // 1: takes plain words only, and they are passed over
  uint8_t state;
};

struct StoreBuffer {
  uint8_t version;
  Le16 marker;
  Le32 size;
  Le16 categoryRoom;
  Le16 wordRoom;
  Le32 textRoom;
  Le16 contextRoom;
  Le16 blockRoom;
  Le32 changes;

  Le16 contextCount;
  StoredContext contexts[kStoreContexts];
  Le16 blockCount;  // in use
  LinkBlock blocks[kStoreBlocks];

  uint8_t hasDeleted;
  Le32 freeText;  // units at the end of the pool
  Le16 text[kStoreText];
  Le16 wordCount;
  StoredWord words[kStoreWords];
  Le16 records[kStoreWords];  // of each id

  Le16 categoryCount;
  StoredCategory categories[kStoreCategories];
  Le16 seenCount;
  Le16 nextSeen;
  Le32 seen[kStoreSeenTexts];  // hashes of scanned texts
};
static_assert(sizeof(StoreBuffer) == 2109282);
static_assert(offsetof(StoreBuffer, blockCount) == 540025 && offsetof(StoreBuffer, text) == 1476032);
static_assert(offsetof(StoreBuffer, words) == 1672034 && offsetof(StoreBuffer, categories) == 2022036);

// The bound store; its tables are sound, since they were checked when it was bound.
inline StoreBuffer& StoreOf(const RN5AWLingCmnInfo* cmn) { return *reinterpret_cast<StoreBuffer*>(cmn->dlmData); }

// The buffer may lie in mapped memory, and the process may end at any moment. So what makes a change good is written at
// once, behind all that was written before this call and before all that follows.
template <typename Value, size_t kSize>
void Settle(FileNumber<Value, kSize, false>* number, uint32_t value) {
  FileNumber<Value, kSize, false> whole;
  whole = static_cast<Value>(value);
  std::atomic_signal_fence(std::memory_order_seq_cst);
  std::memcpy(number, &whole, sizeof(whole));
  std::atomic_signal_fence(std::memory_order_seq_cst);
}

// 91 or 22 when no store can be used, after the checks of the engine itself.
uint32_t CheckStore(const RN5AWLingInfo* ling);
// The host hears of a change that isn't done yet: it may look, but change nothing.
inline bool ReportsChange(const RN5AWLingCmnInfo* cmn) { return cmn->store.eventDepth != 0; }
// For calls that change the store: kRn5Failed in the middle of another change, too.
uint32_t CheckStoreChange(const RN5AWLingInfo* ling);
inline bool _RN5AWHasLanguageModel(const RN5AWLingCmnInfo* cmn) {
  return cmn->dlmData && (cmn->options.enabledDatabases & kAwDynamicModel) != 0;
}
