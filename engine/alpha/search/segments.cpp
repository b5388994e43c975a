#include "engine/alpha/search/segments.h"

#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/search/word_sources.h"

namespace {

RN5AWCandWord Typed(const RN5AWLingCmnInfo* cmn, uint32_t length) {
  RN5AWCandWord word;
  _RN5AWBlankWord(&word);
  word.wordLen = static_cast<uint16_t>(length);
  for (uint32_t i = 0; i < length; ++i) word.symbols[i] = TypedSymbol(cmn->wordSymbInfo->symbols[i]);
  return word;
}

// What a space would have taken, unless that was put together from several words.
const RN5AWCandWord* Proposed(const RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  const uint32_t chosen = cmn->build.defaultIndex < list.count ? cmn->build.defaultIndex : 0;
  for (uint32_t i = chosen; i < list.count; ++i) {
    const RN5AWCandWord* word = SelLstWordAt(list, i);
    if (!word->fromPieces && KindOf(*word) != kKindText) return word;
  }
  return nullptr;
}

// A mark that joins words was typed last; nothing stands behind it yet.
RN5AWCandWord WithLastSymbol(const RN5AWLingInfo* ling) {
  const RN5WordSymbInfo* info = ling->lingCmnInfo->wordSymbInfo;
  RN5AWCandWord word = SettledPart(ling, info->count - 1u);
  word.wordLen = std::min<uint16_t>(word.wordLen, kAwMaxWord - 1);
  word.symbols[word.wordLen++] = TypedSymbol(info->symbols[info->count - 1]);
  return word;
}

}  // namespace

void NotePrefixWord(RN5AWLingInfo* ling, uint32_t length, bool grew) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (length < 2) return;
  const RN5SymbRecord* last = &cmn->wordSymbInfo->symbols[length - 1];
  if (last[0].wordMark != kMarkNone || last[-1].wordMark != kMarkNone) {
    _RN5AWSelHistStore(ling, Typed(cmn, length - 1), length - 1);
  } else if (const RN5AWCandWord* proposed = grew ? Proposed(cmn) : nullptr) {
    _RN5AWSelHistStore(ling, *proposed, length - 1);
  }
}

void NoteSegments(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  RN5AWBuildState& state = cmn->build;
  const uint16_t joint = _RN5AWCompoundSeparator(ling, cmn->primaryLanguage);
  state.segmentCount = 0;
  for (uint32_t i = 1; i < info->count; ++i) {
    if (info->symbols[i - 1].wordMark == kMarkNone && TypedSymbol(info->symbols[i]) != joint) continue;
    state.segmentEnds[state.segmentCount++] = static_cast<uint8_t>(i);
  }
  state.segmentEnds[state.segmentCount++] = kAwMaxWord;  // the last one may be completed
}

RN5AWCandWord SettledPart(const RN5AWLingInfo* ling, uint32_t start) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWCandWord settled;
  if (!_RN5AWSelHistWord(ling, &settled, start)) settled = Typed(cmn, start);
  RN5AWCandWord part = NewWord(cmn, kKindContinuation, 1);
  part.wordLen = settled.wordLen;
  std::copy_n(settled.symbols, settled.wordLen, part.symbols);
  return part;
}

uint32_t _RN5AWAddSegmentWords(RN5AWLingInfo* ling, const RN5AWSegment& last, uint32_t language,
                               uint8_t correctionMode) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelList& list = *cmn->selList;
  const uint32_t before = list.accepted;
  const uint32_t length = cmn->wordSymbInfo->count - last.start;
  if (length == 0) {
    RN5AWCandWord word = last.kind == kSegmentJoined ? WithLastSymbol(ling) : SettledPart(ling, last.start);
    word.kindCode = kKindLdb;
    _RN5AWSelLstScoreAndAdd(ling, &word, word.wordLen, 1);
    return list.accepted != before;
  }
  list.prefix = SettledPart(ling, last.start);
  uint8_t added = 0;
  _RN5AWAddSourceWords(ling, last.start, length, &added, 1, kSourcesWords, correctionMode);
  _RN5AWAddSourceWords(ling, last.start, length, &added, 1, kSourcesShortcuts, correctionMode);
  _RN5AWLdbSearchWords(ling, language, last.start, length, &added, 1, correctionMode, 0);
  _RN5AWBlankWord(&list.prefix);
  return list.accepted != before;
}
