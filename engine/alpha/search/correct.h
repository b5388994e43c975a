// Measures how far a word is from the input.
//
// A word symbol matches an input position when it is one of those that the key may stand for. Two measures count what
// does not match. The fast one looks at a narrow band around the diagonal and serves ordinary typing; the full one also
// knows symbols that cost nothing: a letter typed once for two, an apostrophe left out, the keys a trace only crosses.
#pragma once

#include "engine/alpha/records/engine.h"

// 0 when the word is within the limits of the prepared search; then its match statistics, probability, distance and
// completion length are written. kRn5NotMatched when it is not, kRn5Failed when the range leaves the input.
uint32_t _RN5AWMatchWordCorrected(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count);
// The same by the fast measure.
uint32_t _RN5AWMatchWordPlain(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count);

// ---- For the searches ----

constexpr uint16_t kNoCompletion = 65535;  // a longer word that completes nothing

struct RN5AWMeasure : RN5AWMatchStats {
  uint8_t flagged;
  uint16_t completion;  // word symbols behind the input, or kNoCompletion
  float probability;    // product over the counted positions
  float distance;

  bool operator==(const RN5AWMeasure&) const = default;
};

// Both take the range of the prepared search, and tell whether the word is close enough.
bool MeasureFast(const RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length, RN5AWMeasure* measure);
bool MeasureFull(RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length, RN5AWMeasure* measure);
// Whether a word that begins with these symbols may be close enough, by the full measure. `last` is the one that told.
bool MayBeginWord(RN5AWLingCmnInfo* cmn, const uint16_t* start, uint32_t length, uint32_t* last);
void StoreMeasure(const RN5AWSearchState& search, const RN5AWMeasure& measure, RN5AWCandWord* word);

// What an input position (counted from the range's start) makes of a symbol; probability 0: no match.
inline RN5AWSymbolMatch _RN5AWFindInputSymbol(const RN5AWLingCmnInfo* cmn, uint32_t position, uint16_t symbol) {
  const RN5AWAcceptedSymbols::Slot* slot = cmn->search.accepted[position].find(symbol);
  if (!slot) return {};
  return MatchOf(cmn->wordSymbInfo->symbols[cmn->search.startIndex + position], slot->value);
}
