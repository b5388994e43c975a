#include "engine/alpha/search/model_words.h"

#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/records/context_words.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/correct.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/prediction.h"
#include "engine/alpha/store/room.h"
#include "engine/core/symbols/class.h"

namespace {

struct Source {
  RN5AWLingInfo* ling;
  uint32_t category;
  bool isUnwanted;  // its words are there to be passed over
  uint32_t start;
  uint32_t inputLen;
  uint32_t langPass;
};

// Whether a word is near enough to the input to be made a candidate at all. Hardly any is.
bool IsNear(RN5AWLingCmnInfo* cmn, const StoredWord& stored) {
  const StoreText text = TextOf(StoreOf(cmn), stored);
  RN5AWMeasure measure;
  return cmn->search.flags <= kSearchPrepared ? MeasureFast(cmn, text.units, text.length, &measure)
                                              : MeasureFull(cmn, text.units, text.length, &measure);
}

RN5AWCandWord NewModelWord(const Source& source, const StoredWord& stored) {
  const RN5AWLingCmnInfo* cmn = source.ling->lingCmnInfo;
  RN5AWCandWord word = NewWord(cmn, kKindModel, 1);
  const StoreText text = TextOf(StoreOf(cmn), stored);
  word.wordLen = static_cast<uint16_t>(text.length);
  std::copy_n(text.units, text.length, word.symbols);
  if (stored.language != kAnyLanguage) word.langSource = stored.language == (cmn->primaryLanguage & 0xFFFF) ? 1 : 2;
  word.category = stored.category;
  word.learnFlag = stored.kind < kConfirmedWord;
  word.refused = source.isUnwanted;
  word.deleted = stored.kind == kDeletedWord;
  word.oneLetterOk = text.length == 1;
  return word;
}

// ---- What followed ----

// The present context at each length, longest first, and in each place that the application names, with what shorter
// ones are worth beside it.
struct PresentContext {
  struct Level {
    uint32_t words;
    float weight;
    Followers followers;
  };
  static constexpr uint32_t kPlaces = 4;  // the application's, and anywhere
  uint32_t count = 0;
  Level levels[kAwContextWords * kPlaces];
  float rest = 0;

  PresentContext(const Source& source, const ContextList& context) {
    constexpr uint32_t kEnough = 49;
    RN5AWLingCmnInfo* cmn = source.ling->lingCmnInfo;
    const RN5AWApplicationContext& application = cmn->applicationContext;
    float weights[kPlaces] = {1, 1, 1, 1};
    for (uint32_t words = std::min(context.count, ContextDepth(cmn) - 1); words > 0; --words) {
      ForEachItem(application, [&](uint32_t item) {
        const uint32_t place = item == kNoItem ? 0 : item + 1;
        const uint32_t hash = _RN5AW_DLM_HashContext(application, item, context, words);
        Level& level = levels[count];
        _RN5AW_DLM_CollectLinks(cmn, ContextKind(words), place, hash, source.category, false, &level.followers);
        if (level.followers.count == 0) return;
        level.words = words;
        level.weight = weights[place];
        if (level.followers.total > kEnough) weights[place] *= level.followers.mass();
        ++count;
      });
    }
    ForEachItem(application, [&](uint32_t item) { rest = std::max(rest, weights[item == kNoItem ? 0 : item + 1]); });
  }
};

void _RN5AWAddDlmOrderWords(const Source& source, const PresentContext::Level& level) {
  const RN5AWLingCmnInfo* cmn = source.ling->lingCmnInfo;
  const Followers& after = level.followers;
  for (uint32_t i = 0; i < after.count; ++i) {
    const StoredWord& stored = *WordOfId(StoreOf(cmn), after.words[i].word);
    if (stored.kind == kDeletedWord) continue;
    RN5AWCandWord word = NewModelWord(source, stored);
    word.frequency = level.weight * after.shareOf(after.words[i].uses) * kStoreOne;
    word.contextOrder = ContextKind(level.words);
    _RN5AWSelLstScoreAndAdd(source.ling, &word, 0, source.langPass);
  }
}

// ---- What the input may become ----

// The share of a word among those that followed, or else among all of its category.
void Weigh(const PresentContext& context, const StoredWord& stored, uint32_t total, RN5AWCandWord* word) {
  for (const PresentContext::Level* level = context.levels; level != context.levels + context.count; ++level) {
    const Followers& after = level->followers;
    for (uint32_t i = 0; i < after.count; ++i) {
      if (after.words[i].word != stored.id) continue;
      word->frequency = level->weight * after.shareOf(after.words[i].uses) * kStoreOne;
      word->contextOrder = ContextKind(level->words);
      return;
    }
  }
  const float count = stored.count;
  word->frequency = context.rest * count / (count + 1) * count / static_cast<float>(total) * kStoreOne;
}

// A word that isn't confirmed may be a slip: it is offered only for just these letters.
bool MayBecome(const RN5AWCandWord& word, const StoredWord& stored) {
  return stored.kind >= kConfirmedWord || (word.complLen == 0 && !IsCorrected(word));
}
bool IsOffered(const StoredWord& stored) { return stored.kind >= kLeastRejected; }

void _RN5AWAddDlmWords(const Source& source, const PresentContext& context) {
  RN5AWLingCmnInfo* cmn = source.ling->lingCmnInfo;
  if (source.inputLen == 0) {
    for (uint32_t i = 0; i < context.count; ++i) _RN5AWAddDlmOrderWords(source, context.levels[i]);
    return;
  }
  const StoreBuffer& store = StoreOf(cmn);
  uint32_t total = 1;
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    if (store.words[i].category == source.category) total += store.words[i].count;
  }
  const uint32_t longest = std::max<uint32_t>(cmn->build.maxCompletionLength, source.inputLen + cmn->search.maxEdits);
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    const StoredWord& stored = store.words[i];
    if (stored.category != source.category || !IsOffered(stored) || !IsLanguageInForce(cmn, stored.language)) continue;
    if (stored.length < cmn->search.minWordLength || stored.length > longest || !IsNear(cmn, stored)) continue;
    RN5AWCandWord word = NewModelWord(source, stored);
    uint8_t accepted = 0;
    _RN5AWCheckSourceCandidate(source.ling, &word, source.start, source.inputLen, &accepted);
    if (!accepted || !MayBecome(word, stored)) continue;
    Weigh(context, stored, total, &word);
    _RN5AWSelLstScoreAndAdd(source.ling, &word, source.inputLen, source.langPass);
  }
}

// ---- Deleted words ----

void AddMarker(const Source& source, const StoredWord& stored, const RN5AWCandWord& marker) {
  constexpr uint32_t kKeepsFromPrefix = 10;
  RN5AWCandWord word = marker;
  if (source.inputLen != 0) {
    uint8_t accepted = 0;
    _RN5AWCheckSourceCandidate(source.ling, &word, source.start, source.inputLen, &accepted);
    if (!accepted || (word.complLen != 0 && stored.count <= kKeepsFromPrefix)) return;
  }
  _RN5AWSelLstScoreAndAdd(source.ling, &word, source.inputLen, source.langPass);
}

}  // namespace

uint32_t _RN5AW_DLM_AddCategoryCandidates(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn)) return kRn5Ok;
  const RN5AWOptions& options = cmn->options;
  if (inputLen == 0 && !(options.nextWordPrediction && options.contextBasedPrediction)) return kRn5Ok;
  _RN5AW_DLM_EnsureDefaultCategories(cmn);
  ContextList context;
  _RN5AW_DLM_BuildContext(ling, cmn->context.words, &context);
  const StoreBuffer& store = StoreOf(cmn);
  for (uint32_t i = 0; i < store.categoryCount; ++i) {
    const StoredCategory& category = store.categories[i];
    if (!category.state) continue;
    const Source source = {ling, category.id, (category.flags & 1) != 0, start, inputLen, langPass};
    _RN5AWAddDlmWords(source, PresentContext(source, context));
  }
  return kRn5Ok;
}

void _RN5AW_DLM_AddDeletedWordMarkers(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn)) return;
  const StoreBuffer& store = StoreOf(cmn);
  if (!store.categories[kUserCategory].state || !store.hasDeleted) return;
  const Source source = {ling, kUserCategory, false, start, inputLen, langPass};
  for (uint32_t i = 0; i < store.wordCount && IsLasting(store.words[i].kind); ++i) {
    const StoredWord& stored = store.words[i];
    if (stored.kind != kDeletedWord || !IsLanguageInForce(cmn, stored.language)) continue;
    if (inputLen != 0 && stored.length < cmn->search.minWordLength) continue;
    RN5AWCandWord marker = NewModelWord(source, stored);
    if (marker.wordLen == 1 && _RN5SymbolClassIsOne(marker.symbols[0])) continue;
    AddMarker(source, stored, marker);
    RN5AWCandWord folded = marker;
    for (uint32_t k = 0; k < folded.wordLen; ++k) folded.symbols[k] = _RN5_SymToLowerByLang(folded.symbols[k], 0);
    if (!SameText(folded, marker)) AddMarker(source, stored, folded);
  }
}

float _RN5AWDlmPairScore(RN5AWLingInfo* ling, const RN5AWContextWord& first, const RN5AWContextWord& second,
                         uint8_t* order) {
  RN5AWContextWord before[kAwContextWords];
  std::copy_n(ling->lingCmnInfo->context.words, kAwContextWords, before);
  _RN5AWPushContextWord(first.symbols, first.length, 0, before);
  const StoreScore score = _RN5AW_DLM_ScoreWordInCategories(ling, before, second.symbols, second.length);
  *order = score.order;
  return score.score;
}
