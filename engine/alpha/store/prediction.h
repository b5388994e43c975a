// What the store says of the words that may follow.
#pragma once

#include "engine/alpha/store/context_list.h"
#include "engine/alpha/store/words.h"

constexpr float kStoreOne = 4294967296.0f;  // probability 1

// The words that followed one context, of one category. Rare ones leave room for words that never followed: a share of
// 50 uses is kept for them.
struct Followers {
  uint32_t count;
  uint32_t total;     // uses
  uint32_t reserved;  // for others
  struct Follower {
    uint16_t word;  // id
    uint16_t uses;
  } words[kMaxLinks];

  float shareOf(uint32_t uses) const;
  float mass() const;  // all shares together
};
// Successors in the languages in force. Unconfirmed words only `withUnconfirmed`.
void _RN5AW_DLM_CollectLinks(RN5AWLingCmnInfo* cmn, uint32_t contextKind, uint32_t slot, uint32_t contextHash,
                             uint32_t category, bool withUnconfirmed, Followers* followers);

struct StoreScore {
  float score;  // scaled by kStoreOne; 0 when the context tells nothing of the word
  uint8_t order;
  RN5AWContextWord variant;  // the word in the case in which it followed; length 0 when that is its own
};
// How likely a word is behind these words, newest first.
StoreScore _RN5AW_DLM_ScoreWordInContext(RN5AWLingInfo* ling, const RN5AWContextWord* before, const uint16_t* word,
                                         uint32_t length, uint32_t category = kUserCategory);
// The best answer of all categories that are on.
StoreScore _RN5AW_DLM_ScoreWordInCategories(RN5AWLingInfo* ling, const RN5AWContextWord* before, const uint16_t* word,
                                            uint32_t length);

// Contexts of one word that were met more than once, at most 1000.
uint32_t _RN5AWDlmMaturity(const RN5AWLingInfo* ling);
constexpr uint32_t kMaturityForData = 99;  // from here on the store knows contexts
// 1 when next words can be offered, by the language's database or by the store.
uint32_t RN5AWIsNextWordPredictionSupported(RN5AWLingInfo* ling);
// What the store's opinion is worth, 0 to 1; the rest is the database's.
float _RN5AWDlmWeight(const RN5AWLingInfo* ling, uint8_t forNextWord);
