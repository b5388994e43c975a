#include "engine/alpha/learned/learning.h"

#include <algorithm>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/learned/user_words.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/store/learning.h"
#include "engine/core/symbols/class.h"

namespace {

// A dictionary that refuses a word for its symbols has done its work.
uint32_t Forgive(uint32_t status) { return status == kRn5SymbolNotAllowed ? kRn5Ok : status; }

// A word chosen from the list was counted then, and not again once it stands in the text.
uint32_t LearnInStore(RN5AWLingInfo* ling, const RN5AWLearnedWord& word) {
  if (word.source == kLearnTyped) return kRn5Ok;
  const bool waits = !word.deliberate && ling->lingCmnInfo->options.udbDelayedReorder[0] != 0;
  return _RN5AW_DLM_LearnText(ling, word.symbols, word.length, 1, waits ? kStoreTyped : kStoreChosen, 0);
}

uint32_t Store(RN5AWLingInfo* ling, const RN5AWLearnedWord& word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool inStore = _RN5AWHasLanguageModel(cmn);
  const uint32_t storeStatus = inStore ? LearnInStore(ling, word) : kRn5Ok;
  const uint32_t status = cmn->rudbData ? _RN5AWRUDBLearn(ling, word) : uint32_t{kRn5NothingLearns};
  return inStore ? storeStatus : status;
}

bool IsKnown(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  return IsDatabaseWord(ling, symbols, length) || _RN5AWDlmHasWord(ling, symbols, length, 1, 0, 0) ||
         _RN5AWRUDBFind(ling, symbols, length, kWordsOfBoth, kUserWord, 0, 0) != 0;
}

// Quotation marks and dashes stand beside a word, unless the database says otherwise: "'tis".
RN5AWLearnedWord WithoutOuterMarks(RN5AWLingInfo* ling, RN5AWLearnedWord word) {
  const auto isMark = [](uint16_t symbol) { return IsApostrophe(symbol) || symbol == '-'; };
  const uint16_t* const end = word.symbols + word.length;
  const uint16_t* const first = std::find_if_not(word.symbols, end, isMark);
  const uint16_t* last = end;
  while (last > first && isMark(last[-1])) --last;
  if ((first == word.symbols && last == end) || IsDatabaseWord(ling, word.symbols, word.length)) return word;
  word.symbols = first;
  word.length = static_cast<uint32_t>(last - first);
  return word;
}

// "friend's" stands as it was typed without being learned, and would only come before "friends" when that is mistyped.
// It is learned when something else was preselected, as "she's" is for "Shea's".
bool IsPlainPossessive(RN5AWLingInfo* ling, const RN5AWLearnedWord& word) {
  if (word.length < 3 || ling->lingCmnInfo->build.defaultIndex != 0) return false;
  const uint16_t* const ending = word.symbols + word.length - 2;
  return IsApostrophe(ending[0]) && ending[1] == 's' && IsDatabaseWord(ling, word.symbols, word.length - 2) &&
         !IsKnown(ling, word.symbols, word.length);
}

// The parts of a word that was typed in several segments. Those that are words by themselves are learned too; true when
// one of them was the whole word.
bool LearnSegments(RN5AWLingInfo* ling, const RN5AWLearnedWord& word, uint32_t* status) {
  const RN5AWBuildState& build = ling->lingCmnInfo->build;
  bool whole = false;
  uint32_t begin = 0;
  for (uint32_t s = 0; s < build.segmentCount; ++s) {
    const uint32_t end = std::min<uint32_t>(build.segmentEnds[s], word.length);
    for (uint32_t at = begin; at < end; ++at) {
      RN5AWLearnedWord segment = word;
      segment.symbols = word.symbols + at;
      segment.length = end - at;
      const bool isWhole = segment.length == word.length;
      if (isWhole || IsKnown(ling, segment.symbols, segment.length)) {
        if (const uint32_t failed = Forgive(Store(ling, segment))) *status = failed;
        whole |= isWhole;
      }
      // Again without the mark that it begins with.
      if (!_RN5SymbolClassIsOne(word.symbols[at])) break;
    }
    begin = std::max(begin, end);
  }
  return whole;
}

}  // namespace

uint32_t _RN5AWLearnWord(RN5AWLingInfo* ling, const RN5AWLearnedWord& word) {
  if (_RN5AW_SysRecordCheck(ling) != kRn5Ok) return kRn5NotInitialised;
  if (word.length == 0) return kRn5Ok;
  if (word.length > kAwMaxWord) return kRn5IndexPastEnd;
  const RN5AWLearnedWord learned = WithoutOuterMarks(ling, word);
  if (learned.length == 0 || IsPlainPossessive(ling, learned)) return kRn5Ok;
  return Forgive(Store(ling, learned));
}

uint32_t _RN5AWLearnSelection(RN5AWLingInfo* ling, uint32_t index, uint32_t flag) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  if (index >= list.count) return kRn5IndexPastEnd;
  const RN5AWCandWord& chosen = list.records[list.order[index]];
  const RN5AWLearnedWord word{chosen.symbols,
                              chosen.wordLen,
                              chosen.kindCode,
                              chosen.sourceTag,
                              kLearnSelected,
                              static_cast<uint8_t>(cmn->wordSymbInfo->nextShiftState != kShiftNone),
                              static_cast<uint8_t>(flag != 0)};
  uint32_t status = kRn5Ok;
  const bool confirmed = index == cmn->build.defaultIndex && !cmn->change.changed;
  const bool segmented = cmn->wordSymbInfo->count > 0 && cmn->build.segmentCount > 1 && !confirmed;
  if (segmented && LearnSegments(ling, word, &status)) return status;
  const uint32_t last = _RN5AWLearnWord(ling, word);
  return last != kRn5Ok ? last : status;
}
