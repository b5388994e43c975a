#include "engine/alpha/store/prediction.h"

#include <algorithm>

#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/room.h"

float Followers::shareOf(uint32_t uses) const {
  const float count = static_cast<float>(uses);
  return count / (count + 1) * count / static_cast<float>(total + reserved);
}

float Followers::mass() const {
  const float all = static_cast<float>(total + reserved);
  float sum = reserved != 0 ? static_cast<float>(reserved) / (2 * all) : 0;
  for (uint32_t i = 0; i < count; ++i) {
    sum += static_cast<float>(words[i].uses) / (static_cast<float>(words[i].uses + 1u) * all);
  }
  return sum;
}

void _RN5AW_DLM_CollectLinks(RN5AWLingCmnInfo* cmn, uint32_t contextKind, uint32_t slot, uint32_t contextHash,
                             uint32_t category, bool withUnconfirmed, Followers* followers) {
  constexpr uint32_t kEnough = 50;
  followers->count = followers->total = followers->reserved = 0;
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t index = _RN5AW_DLM_FindContext(cmn, contextKind, slot, contextHash);
  if (index == kNone) return;
  ContextLinks links;
  ReadLinks(store, store.contexts[index], &links);
  for (uint32_t i = 0; i < links.count; ++i) {
    const ContextLinks::Link& link = links.links[i];
    const StoredWord* word = WordOfId(store, link.word);
    if (!word || link.count == 0 || word->category != category || !IsLanguageInForce(cmn, word->language)) continue;
    if (!withUnconfirmed && word->kind >= kUnconfirmedWord && word->kind < kConfirmedWord) continue;
    followers->words[followers->count++] = {link.word, link.count};
    followers->total += link.count;
  }
  if (followers->total < kEnough) followers->reserved = kEnough - followers->total;
}

namespace {

struct Wanted {
  const uint16_t* text;
  uint32_t length;
  uint32_t hash;
  uint32_t folded;
};

// Looks the word up among the followers; true for the word itself, which settles the matter.
bool FindAmong(const StoreBuffer& store, const Followers& followers, const Wanted& wanted, float weight, uint8_t order,
               StoreScore* best) {
  for (uint32_t i = 0; i < followers.count; ++i) {
    const StoredWord& word = *WordOfId(store, followers.words[i].word);
    if (word.folded != wanted.folded || word.length != wanted.length) continue;
    const bool exact = word.hash == wanted.hash;
    if (!exact && best->score != 0) continue;
    best->score = word.kind == kDeletedWord ? 1 : weight * followers.shareOf(followers.words[i].uses) * kStoreOne;
    best->order = order;
    best->variant.length = 0;
    if (exact) return true;
    const StoreText text = TextOf(store, word);
    best->variant.length = static_cast<uint16_t>(text.length);
    std::copy_n(text.units, text.length, best->variant.symbols);
  }
  return false;
}

}  // namespace

StoreScore _RN5AW_DLM_ScoreWordInContext(RN5AWLingInfo* ling, const RN5AWContextWord* before, const uint16_t* word,
                                         uint32_t length, uint32_t category) {
  constexpr uint32_t kEnough = 49;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  StoreScore best = {};
  if (!_RN5AWHasLanguageModel(cmn) || length == 0 || length > kAwMaxWord) return best;
  ContextList context;
  _RN5AW_DLM_BuildContext(ling, before, &context);
  const Wanted wanted = {word, length, _RN5AW_DLM_HashWord(word, length), _RN5AW_DLM_HashWordFolded(word, length)};
  const RN5AWApplicationContext& application = cmn->applicationContext;
  float weights[4] = {1, 1, 1, 1};  // of the plain context and of each item
  for (uint32_t words = std::min(context.count, ContextDepth(cmn) - 1); words > 0; --words) {
    bool found = false;
    ForEachItem(application, [&](uint32_t item) {
      if (found) return;
      const uint32_t slot = item == kNoItem ? 0 : item + 1;
      const uint32_t hash = _RN5AW_DLM_HashContext(application, item, context, words);
      Followers followers;
      _RN5AW_DLM_CollectLinks(cmn, ContextKind(words), slot, hash, category, false, &followers);
      if (followers.count == 0) return;
      found = FindAmong(StoreOf(cmn), followers, wanted, weights[slot], ContextKind(words), &best);
      if (followers.total > kEnough) weights[slot] *= followers.mass();
    });
    if (found) return best;
  }
  return best;
}

StoreScore _RN5AW_DLM_ScoreWordInCategories(RN5AWLingInfo* ling, const RN5AWContextWord* before, const uint16_t* word,
                                            uint32_t length) {
  StoreScore best = {};
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn)) return best;
  const StoreBuffer& store = StoreOf(cmn);
  for (uint32_t i = 0; i < store.categoryCount; ++i) {
    const StoredCategory& category = store.categories[i];
    if (!category.state) continue;
    if (i > kApplicationCategory && best.score != 0) break;
    const StoreScore score = _RN5AW_DLM_ScoreWordInContext(ling, before, word, length, category.id);
    if (score.score > best.score) best = score;
  }
  return best;
}
