// Matches words that other sources than the language database offer.
#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/search/correct.h"
#include "engine/alpha/search/search.h"
#include "engine/core/symbols/class.h"

namespace {

// The text that a shortcut stands for may be nearer to the input than the shortcut.
void TakeCloserSubstitution(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count) {
  const bool usable = word->matchStats.edits != 0 && word->substLen != 0 && word->substLen <= kAwMaxWord &&
                      !_RN5_WordHasNoTextSymbols(word->substSymbols, word->substLen);
  if (!usable) return;
  RN5AWCandWord substitution = *word;
  substitution.wordLen = word->substLen;
  std::copy_n(word->substSymbols, kAwMaxWord, substitution.symbols);
  substitution.substLen = 0;
  if (_RN5AWMatchWordCorrected(ling, &substitution, start, count) != kRn5Ok) return;
  const auto distance = [](const RN5AWCandWord& w) { return w.matchStats.edits * 256 + w.matchStats.otherForms; };
  if (distance(substitution) < distance(*word)) *word = substitution;
}

}  // namespace

uint32_t _RN5AWMatchCandidateWord(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t count, uint8_t correctionMode) {
  constexpr uint8_t kFarOff = 50;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint8_t kind = word->kindCode;
  _RN5AWSearchSetup(ling, 0, count, correctionMode, cmn->build.searchFlags,
                    static_cast<uint8_t>(LanguageNumber(cmn->ldbLanguage)));
  const uint32_t status = _RN5AWMatchWordCorrected(ling, word, 0, count);
  if (status != kRn5Ok) {
    word->matchProb = word->frequency = 1;
    word->wordIndex = 0;
    word->matchStats.otherForms = word->matchStats.freeSteps = kFarOff;
  }
  cmn->search.flags = 0;
  cmn->search.startIndex = cmn->search.symbolCount = cmn->search.significantCount = 0;
  word->kindCode = kind;
  if (word->complLen > word->wordLen) word->complLen = 0;
  word->matchStats.edits = 0;
  return status;
}

uint32_t _RN5AWCheckSourceCandidate(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count,
                                    uint8_t* accepted) {
  *accepted = 0;
  if (word->wordLen < ling->lingCmnInfo->search.minWordLength) return kRn5NotMatched;
  return _RN5AWPrepareSourceCandidate(ling, word, start, count, accepted);
}

uint32_t _RN5AWPrepareSourceCandidate(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count,
                                      uint8_t* accepted) {
  *accepted = 0;
  if (const uint32_t status = _RN5AWMatchWordCorrected(ling, word, start, count)) return status;
  TakeCloserSubstitution(ling, word, start, count);
  const uint16_t completion = word->complLen;
  if (_RN5AWApplyInputCase(ling, word, start, count, kNoSkippedPosition) != 0) return kRn5NotMatched;
  word->complLen = completion;
  *accepted = 1;
  return kRn5Ok;
}

uint32_t _RN5AWAddWordChecked(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t inputLen,
                              uint32_t langPass) {
  if (word->wordLen < ling->lingCmnInfo->search.minWordLength) return kRn5Ok;
  uint8_t accepted = 0;
  const uint32_t status = _RN5AWCheckSourceCandidate(ling, word, start, inputLen, &accepted);
  if (accepted) _RN5AWSelLstScoreAndAdd(ling, word, inputLen, langPass);
  return status;
}
