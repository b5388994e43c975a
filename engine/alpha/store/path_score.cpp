#include "engine/alpha/store/path_score.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/context_words.h"
#include "engine/alpha/store/kept_context.h"
#include "engine/alpha/store/prediction.h"
#include "engine/core/symbols/class.h"

namespace {

// A word that the database doesn't have is possible, but no more.
float DatabaseProbability(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  const uint32_t language = ling->lingCmnInfo->primaryLanguage;
  uint32_t index = 0;
  uint8_t exact = 0;
  uint8_t allLower = 0;
  const uint32_t found =
      _RN5AWLdbFindWordIndex(ling, language, kLookupEndings, word, length, &index, &exact, &allLower);
  if (found != kRn5WordFound || _RN5AWLmPrepareContext(ling, language, nullptr) != kRn5Ok) return 1;
  float byItself = 0;
  uint8_t order = 0;
  _RN5AWLmWordValue(ling, language, index, &byItself);
  return std::max(1.0f, LmWordProbability(ling, index, byItself, &order));
}

}  // namespace

float _RN5AW_DLM_ScoreSegment(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  const RN5AWContextWord* before = ling->lingCmnInfo->context.words;
  const float own = _RN5AWDlmWeight(ling, 0);
  const float learned = own == 0 ? 0 : _RN5AW_DLM_ScoreWordInCategories(ling, before, word, length).score;
  return own * learned + (1 - own) * DatabaseProbability(ling, word, length);
}

float _RN5AW_DLM_ScoreText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  const KeptContext kept(ling->lingCmnInfo);
  double product = 1;
  const uint16_t* const end = text + length;
  for (const uint16_t* at = text; at != end;) {
    const uint16_t* const begin = std::find_if_not(at, end, _RN5_IsWhitespaceSymbol);
    at = std::find_if(begin, end, _RN5_IsWhitespaceSymbol);
    const uint32_t word = std::min(static_cast<uint32_t>(at - begin), kAwMaxWord);
    if (word == 0) continue;
    product *= static_cast<double>(_RN5AW_DLM_ScoreSegment(ling, begin, word) / kStoreOne);
    _RN5AWPushContextWord(begin, word, 0, ling->lingCmnInfo->context.words);
  }
  return static_cast<float>(product * static_cast<double>(kStoreOne));
}

float _RN5AW_DLM_ScorePath(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, float weight) {
  const float score = _RN5AW_DLM_ScoreText(ling, text, length) * weight;
  return std::log(std::max(score, std::numeric_limits<float>::denorm_min()));
}
