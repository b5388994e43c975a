// How far the store has come, and what it is worth beside the language database.
#include "engine/alpha/database/image.h"
#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/prediction.h"

uint32_t _RN5AWDlmMaturity(const RN5AWLingInfo* ling) {
  constexpr uint32_t kMost = 1000;
  constexpr uint32_t kFewMore = 10;
  constexpr uint8_t kAfterOneWord = 2;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn)) return 0;
  RN5AWStoreState& state = cmn->store;
  const StoreBuffer& store = StoreOf(cmn);
  const bool sameLanguages = state.maturityKnown && state.maturityLanguages[0] == cmn->primaryLanguage &&
                             state.maturityLanguages[1] == cmn->secondaryLanguage;
  if (sameLanguages && (state.maturity == kMost || store.contextCount < state.maturityContexts + kFewMore)) {
    return state.maturity;
  }
  uint32_t contexts = 0;
  for (uint32_t i = 0; i < store.contextCount && contexts < kMost; ++i) {
    if (store.contexts[i].kind != kAfterOneWord || store.contexts[i].linkCount == 0) continue;
    ContextLinks links;
    ReadLinks(store, store.contexts[i], &links);
    uint32_t uses = 0;
    for (uint32_t k = 0; k < links.count && uses < 2; ++k) {
      const StoredWord* word = WordOfId(store, links.links[k].word);
      if (word && IsLanguageInForce(cmn, word->language)) uses += links.links[k].count;
    }
    contexts += uses > 1;
  }
  state.maturityKnown = 1;
  state.maturity = contexts;
  state.maturityContexts = store.contextCount;
  state.maturityLanguages[0] = cmn->primaryLanguage;
  state.maturityLanguages[1] = cmn->secondaryLanguage;
  return contexts;
}

float _RN5AWDlmWeight(const RN5AWLingInfo* ling, uint8_t forNextWord) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn)) return 0;
  if (cmn->options.fastAdaptation) return 0.8f;
  if (forNextWord) return 0.55f;
  const uint32_t maturity = _RN5AWDlmMaturity(ling);
  const uint32_t step = maturity > 999 ? 2 : maturity > kMaturityForData ? 1 : 0;
  constexpr float kBesideSequences[] = {0.25f, 0.3f, 0.32f};
  constexpr float kBesideClasses[] = {0.3f, 0.4f, 0.5f};
  constexpr float kAlone[] = {0.75f, 0.85f, 0.95f};
  const RN5AWBuildState& build = cmn->build;
  if (build.ngramModel) return kBesideSequences[step];
  return build.contextModel || build.endingTags ? kBesideClasses[step] : kAlone[step];
}

uint32_t RN5AWIsNextWordPredictionSupported(RN5AWLingInfo* ling) {
  if (_RN5AWLdbSupportsNextWord(ling)) return 1;
  return CheckStore(ling) == kRn5Ok && ling->lingCmnInfo->options.contextBasedPrediction &&
         _RN5AWDlmMaturity(ling) > kMaturityForData;
}
