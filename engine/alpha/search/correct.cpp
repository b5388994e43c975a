#include "engine/alpha/search/correct.h"

#include <algorithm>

namespace {

// The mean share of a key's weight that a hit gets, so that words of any length compare.
float Divisor(const RN5AWSearchState& search) {
  float divisor = 1;
  for (uint32_t i = std::min(search.significantCount, kCountedPositions); i > 0; --i) divisor *= 10;
  return divisor;
}

}  // namespace

void StoreMeasure(const RN5AWSearchState& search, const RN5AWMeasure& measure, RN5AWCandWord* word) {
  word->matchStats = measure;
  word->complPenaltyFlag = measure.flagged;
  word->complLen = measure.completion;
  const float probability = measure.probability / Divisor(search);
  word->matchProb = probability == 0 ? 1 : probability;
  word->matchDistance = measure.distance;
}

uint32_t _RN5AWMatchWordCorrected(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (cmn->search.flags <= kSearchPrepared) return _RN5AWMatchWordPlain(ling, word, start, count);
  if (start + count > kMaxInputSymbols) return kRn5Failed;
  RN5AWMeasure measure;
  if (!MeasureFull(cmn, word->symbols, word->wordLen, &measure)) return kRn5NotMatched;
  StoreMeasure(cmn->search, measure, word);
  return kRn5Ok;
}

uint32_t _RN5AWMatchWordPlain(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (start + count > kMaxInputSymbols) return kRn5Failed;
  RN5AWMeasure measure;
  if (!MeasureFast(cmn, word->symbols, word->wordLen, &measure)) return kRn5NotMatched;
  StoreMeasure(cmn->search, measure, word);
  return kRn5Ok;
}
