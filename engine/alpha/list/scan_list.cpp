// The list for checking a text that is already written: corrections of one word, no completions, errors first.
#include <algorithm>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/list/passes.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/search/word_sources.h"

namespace {

constexpr uint8_t kAllCorrections = 2;

// Without an exact word nothing is added. Otherwise the typed word goes in pinned, with a score
// set by hand instead of one worked out from a match.
void AddTyped(RN5AWLingInfo* ling) {
  constexpr float kAhead = 65535;
  RN5SymbWord typed;
  if (_RN5AWExactWord(ling, &typed) != kRn5Ok) return;
  RN5AWCandWord word;
  _RN5AWWordInitFrom(&typed, &word);
  word.complLen = 0;
  word.kindCode = kAwPinned | kKindExact;
  word.score = word.matchProb = kAhead;
  word.frequency = 1;
  word.isExact = 1;
  _RN5AWSelLstAddWord(ling, &word, 1, 0);
}

// `langPass` tells the sources which of the two language rounds a word comes from; `added` starts
// at 0 for each round.
void Search(RN5AWLingInfo* ling, uint32_t language, uint32_t langPass) {
  const uint32_t count = ling->lingCmnInfo->wordSymbInfo->count;
  uint8_t added = 0;
  _RN5AWAddSourceWords(ling, 0, count, &added, langPass, kSourcesWords, kAllCorrections);
  _RN5AWLdbSearchWords(ling, language, 0, count, &added, langPass, kAllCorrections, 0);
}

}  // namespace

void _RN5AWBuildScanList(RN5AWLingInfo* ling, uint32_t language, uint8_t* count) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // A copy of all options, put back at the end. The build changes them in place, so any return
  // added in between would have to restore them and the ranking mode as well.
  const RN5AWOptions options = cmn->options;
  cmn->options.spellCorrectionMode = kAllCorrections;
  cmn->options.selectionListMode = 0;
  _RN5AWSelLstSetup(ling, 0, 0);
  _RN5AWSelLstClear(ling);
  RN5AWSelList& list = *cmn->selList;
  // Read after the setup call, so what comes back at the end is the mode that the setup left.
  const uint32_t ranking = list.rankingMode;
  list.rankingMode = 2;
  const uint32_t length = cmn->wordSymbInfo->count;
  RN5AWBuildState& state = cmn->build;  // may still ask for what the last build wanted
  state.traceInput = _RN5WordSymbHasFlaggedSymb(cmn->wordSymbInfo);
  state.fixedPrefixLength = state.markBefore = 0;
  state.stemsOffered = 0;
  state.maxCompletionLength = static_cast<uint16_t>(length);

  AddTyped(ling);
  Search(ling, language, 1);
  // The second round takes whichever language the first didn't: asked for the secondary language,
  // it searches the primary one.
  if (cmn->secondaryLanguage) {
    Search(ling, language == cmn->secondaryLanguage ? cmn->primaryLanguage : cmn->secondaryLanguage, 2);
  }
  uint8_t added = 0;
  _RN5AWAddSourceWords(ling, 0, length, &added, 1, kSourcesShortcuts, kAllCorrections);

  // The count is unsigned: for an empty list, count - 1 would wrap around to a huge last index.
  if (list.count != 0) {
    const RN5AWPassing passing = MarkBestPassing(ling);
    if (passing.fixed && IsOrdinary(*passing.fixed)) passing.fixed->kindCode &= static_cast<uint8_t>(~kAwSecondTier);
    MarkStems(list);
    _RN5AWSelLstSort(cmn, 0, list.count - 1, _RN5AWSelLstSortCmp);
  }
  cmn->build.defaultIndex = 0;
  *count = static_cast<uint8_t>(std::min(list.count, 255u));
  list.rankingMode = ranking;
  cmn->options = options;
}
