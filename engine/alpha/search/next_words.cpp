#include "engine/alpha/search/next_words.h"

#include <algorithm>
#include <cmath>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kNoMoreWords = 0xFFFFFF;
constexpr uint32_t kMostPredictions = 64;

// The best words so far, best first.
struct Predictions {
  uint32_t limit = 0;
  uint32_t count = 0;
  uint32_t words[kMostPredictions];
  uint8_t orders[kMostPredictions];
  float scores[kMostPredictions];

  void add(uint32_t word, float score, uint32_t order) {
    if (std::find(words, words + count, word) != words + count) return;
    if (count == limit && (limit == 0 || score <= scores[count - 1])) return;
    uint32_t at = count < limit ? count++ : count - 1;
    for (; at > 0 && scores[at - 1] < score; --at) {
      words[at] = words[at - 1];
      orders[at] = orders[at - 1];
      scores[at] = scores[at - 1];
    }
    words[at] = word;
    orders[at] = static_cast<uint8_t>(order);
    scores[at] = score;
  }
};

// How many context words may be used: all up to a missing one, and none before the start of the sentence.
uint32_t UsableDepth(const RN5AWLmState& lm) {
  uint32_t depth = 0;
  while (depth < kLmContextWords && lm.context[depth].index <= kLdbNumberWord) {
    const RN5AWLmContextWord& word = lm.context[depth++];
    if (word.length == 1 && word.symbols[0] == '.') break;
  }
  return depth;
}

void OpenSuccessors(RN5AWLingInfo* ling, const LmEntry& entry) {
  RN5AWLmState& lm = ling->lingCmnInfo->ldb.lm;
  if (entry.begin >= entry.end) return;
  const uint32_t first = LmSuccessorWord(ling, entry.table, entry.begin);
  lm.successors[entry.order - 1] = {1, entry.table, entry.begin, entry.end, first};
  lm.openHighest = std::max(lm.openHighest, static_cast<int32_t>(entry.order));
  lm.openLowest = std::min(lm.openLowest, static_cast<int32_t>(entry.order));
}

bool IsFullStops(const RN5AWCandWord& word) {
  return word.wordLen == 3 && std::all_of(word.symbols, word.symbols + 3, [](uint16_t s) { return s == '.'; });
}

// A letter, or a mark where the caller wants those.
bool StandsAsWord(const RN5AWOptions& options, uint16_t symbol) {
  const RN5SymbolClass symbolClass = _RN5_GetSymbolClass(symbol);
  return symbolClass == kSymbolLetter || (symbolClass == kSymbolPunctuation && options.nextWordFlags[0]);
}

}  // namespace

void _RN5AWLdbPredictNextWords(RN5AWLingInfo* ling, uint32_t language, uint8_t tagging) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (_RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok || ling->ldbMarker != kRn5InitMarker) return;
  const RN5AWLdbLanguageModel& model = cmn->ldb.model;
  if (!cmn->options.contextBasedPrediction || !model.ngrams || model.maxOrder == 0) return;
  if (_RN5AWLmPrepareContext(ling, language, nullptr) != kRn5Ok) return;

  Predictions best;
  best.limit = std::min<uint32_t>(cmn->options.nextWordLimit, kMostPredictions);
  float backoff = 0;
  for (uint32_t order = std::min(UsableDepth(cmn->ldb.lm), model.maxOrder - 1u); order > 0; --order) {
    LmEntry entry;
    if (!LmFindContext(ling, order, cmn->ldb.lm.context[order - 1].hash, &entry)) continue;
    if (tagging) {
      OpenSuccessors(ling, entry);
      continue;
    }
    for (uint32_t s = entry.begin; s < entry.end; ++s) {
      const float score = std::exp(LmSuccessorValue(ling, entry, s) + backoff) * 4294967296.0f;
      best.add(LmSuccessorWord(ling, entry.table, s), score, order);
    }
    backoff += LmBackoff(ling, entry);
  }
  if (!tagging) _RN5AWLdbAddPredictions(ling, language, best.words, best.count, best.orders);
}

void _RN5AWPredictFromLm(RN5AWLingInfo* ling, uint32_t language, uint32_t seeds) {
  constexpr uint32_t kCommonWords = 1000;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (_RN5AWLmPrepareContext(ling, language, nullptr) != kRn5Ok) return;
  const RN5AWLdbLanguageModel& model = cmn->ldb.model;
  const RN5AWLmContextWord* context = cmn->ldb.lm.context;
  const auto isKnown = [](const RN5AWLmContextWord& word) { return word.index != 0 && word.index < kLdbUnknownWord; };
  const RN5AWLmContextWord* const end = context + std::min(seeds, kLmContextWords);
  const RN5AWLmContextWord* const seed = std::find_if(context, end, isKnown);
  if (!model.classes.present || model.ngrams || seed == end) return;

  Predictions best;
  best.limit = std::min<uint32_t>(cmn->options.nextWordLimit, kMostPredictions);
  const uint32_t count = std::min(cmn->ldb.lists[kLdbMainList].wordCount, kCommonWords);
  for (uint32_t word = 0; word < count; ++word) {
    float probability = 0;
    if (_RN5AWContextModelProb(ling, word, seed->index - 1, &probability)) best.add(word, probability, 1);
  }
  _RN5AWLdbAddPredictions(ling, language, best.words, best.count, best.orders);
}

uint32_t LmFollowedWords(RN5AWLingInfo* ling, uint32_t wordIndex) {
  RN5AWLmState& lm = ling->lingCmnInfo->ldb.lm;
  uint32_t followed = 0;
  for (int32_t order = lm.openHighest; order >= lm.openLowest; --order) {
    RN5AWLmSuccessors& cursor = lm.successors[order - 1];
    while (cursor.open && cursor.word < wordIndex) {
      cursor.word = ++cursor.at < cursor.end ? LmSuccessorWord(ling, cursor.table, cursor.at) : kNoMoreWords;
    }
    if (cursor.open && cursor.word == wordIndex && followed == 0) followed = static_cast<uint32_t>(order);
  }
  return followed;
}

uint8_t _RN5AWLmTagWord(RN5AWLingInfo* ling, uint32_t wordIndex) {
  constexpr uint8_t kOfferedLately = 15;
  const RN5AWBuildState& build = ling->lingCmnInfo->build;
  const uint32_t* end = build.specialWords + std::min(build.specialCount, kAwMaxSpecialWords);
  if (std::binary_search(build.specialWords, end, wordIndex)) return kOfferedLately;
  const uint32_t followed = LmFollowedWords(ling, wordIndex);
  return followed ? static_cast<uint8_t>(followed + 2) : uint8_t{0};
}

void _RN5AWLdbAddPredictions(RN5AWLingInfo* ling, uint32_t language, uint32_t* wordIndexes, uint32_t count,
                             uint8_t* orderTags) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (_RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return;
  // By word number, so that the streams are read once.
  for (uint32_t i = 1; i < count; ++i) {
    for (uint32_t k = i; k > 0 && wordIndexes[k] < wordIndexes[k - 1]; --k) {
      std::swap(wordIndexes[k], wordIndexes[k - 1]);
      std::swap(orderTags[k], orderTags[k - 1]);
    }
  }
  const bool lower = cmn->options.downshiftAllLdbWords && cmn->ldb.symbols.upperCase > 0;
  for (uint32_t i = 0; i < count; ++i) {
    RN5AWCandWord word;
    _RN5AWBlankWord(&word);
    word.wordLen = static_cast<uint16_t>(_RN5AWLdbWordAt(ling, wordIndexes[i], word.symbols));
    if (word.wordLen == 0 || IsFullStops(word)) continue;
    if (word.wordLen == 1 && !StandsAsWord(cmn->options, word.symbols[0])) continue;
    if (lower) _RN5AWLowerString(word.symbols, word.wordLen, language);
    word.kindCode = kKindLdb;
    word.langSource = cmn->ldbLanguage == cmn->secondaryLanguage ? 2 : 1;
    word.wordIndex = wordIndexes[i] + 1;
    word.frequency = 4294967296.0f / static_cast<float>(word.wordIndex);
    word.contextOrder = orderTags[i];
    word.matchProb = 1;
    _RN5AWSelLstScoreAndAdd(ling, &word, cmn->wordSymbInfo->count, 0);
  }
}
