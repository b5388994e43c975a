#include "engine/alpha/selection_history.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/alpha_search.h"
#include "engine/alpha/alpha_system.h"
#include "engine/alpha/input_checks.h"
#include "engine/alpha/sel_list.h"
#include "engine/alpha/word_kinds.h"
#include "engine/alpha/word_sources.h"

namespace {

constexpr uint16_t kNoWord = 0xFFFF;
constexpr uint32_t kTextSize = 512;

// Words of neighbouring lengths often begin alike: such a word needs no text of its own.
bool FindText(const RN5AWSelHistory& history, const RN5AWCandWord& word, uint16_t* start) {
  for (const RN5AWSelHistory::Entry& entry : history.entries) {
    if (entry.start == kNoWord || entry.length < word.wordLen) continue;
    if (!std::equal(word.symbols, word.symbols + word.wordLen, history.text + entry.start)) continue;
    *start = entry.start;
    return true;
  }
  return false;
}

uint16_t AppendText(RN5AWSelHistory* history, const RN5AWCandWord& word) {
  if (history->textLength + word.wordLen > kTextSize) history->textLength = 0;
  const uint32_t begin = history->textLength;
  const uint32_t end = begin + word.wordLen;
  for (RN5AWSelHistory::Entry& entry : history->entries) {
    if (entry.start != kNoWord && entry.start < end && entry.start + entry.length > begin) entry = {0, 0, 0, kNoWord};
  }
  std::copy_n(word.symbols, word.wordLen, history->text + begin);
  history->textLength = static_cast<uint16_t>(end);
  return static_cast<uint16_t>(begin);
}

}  // namespace

void _RN5AWSelHistClear(RN5AWLingInfo* ling) {
  RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  history = {};
  for (RN5AWSelHistory::Entry& entry : history.entries) entry.start = kNoWord;
}

void _RN5AWSelHistStore(RN5AWLingInfo* ling, const RN5AWCandWord& word, uint32_t inputLen) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelHistory& history = cmn->selHistory;
  if (inputLen == 0 || inputLen > kAwMaxWord || word.wordLen == 0 || word.wordLen > kAwMaxWord) return;
  uint16_t start = 0;
  if (!FindText(history, word, &start)) start = AppendText(&history, word);
  history.entries[inputLen] = {cmn->wordSymbInfo->count, static_cast<uint8_t>(word.wordLen),
                               static_cast<uint8_t>(std::min<uint16_t>(word.complLen, word.wordLen)), start};
}

uint32_t _RN5AWSelHistWord(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen) {
  const RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  _RN5AWBlankWord(word);
  if (inputLen == 0 || inputLen > kAwMaxWord) return 0;
  const RN5AWSelHistory::Entry& entry = history.entries[inputLen];
  if (entry.start == kNoWord || entry.length == 0) return 0;
  word->wordLen = entry.length;
  word->complLen = entry.stemLength;
  std::copy_n(history.text + entry.start, entry.length, word->symbols);
  return 1;
}

void _RN5AWReselectSetup(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AWSelHistClear(ling);
  _RN5AWSelLstClear(ling);
  cmn->build.previousLength = 0;
  std::fill(std::begin(cmn->build.lengths), std::end(cmn->build.lengths), RN5AWLengthCache{});
  RN5SymbWord typed;
  if (cmn->wordSymbInfo->count == 0 || _RN5AWExactWord(ling, &typed) != kRn5Ok) return;
  RN5AWCandWord word;
  _RN5AWWordInitFrom(&typed, &word);
  for (uint32_t length = word.wordLen; length > 0; --length) {
    word.wordLen = static_cast<uint16_t>(length);
    _RN5AWSelHistStore(ling, word, length);
  }
}

uint32_t _RN5AWAddSegmentWords(RN5AWLingInfo* ling, uint32_t start, uint32_t length, uint32_t language,
                               uint8_t correctionMode) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelList& list = *cmn->selList;
  const RN5WordSymbInfo& info = *cmn->wordSymbInfo;
  const uint32_t before = list.accepted;
  RN5AWCandWord first;
  if (!_RN5AWSelHistWord(ling, &first, start) || first.wordLen != start) {
    _RN5AWBlankWord(&first);
    first.wordLen = static_cast<uint16_t>(start);
    for (uint32_t i = 0; i < start; ++i) first.symbols[i] = TypedSymbol(info.symbols[i]);
  }
  first.complLen = 0;
  if (length == 0) {
    first.kindCode = kKindLdb;
    first.frequency = first.matchProb = 1;
    first.langSource = cmn->secondaryLanguage ? 3 : 1;
    _RN5AWSelLstScoreAndAdd(ling, &first, info.count, 1);
    return list.accepted != before;
  }
  list.prefix = first;
  uint8_t added = 0;
  _RN5AWAddSourceWords(ling, start, length, &added, 1, kSourcesWords, correctionMode);
  _RN5AWAddSourceWords(ling, start, length, &added, 1, kSourcesShortcuts, correctionMode);
  _RN5AWLdbSearchWords(ling, language, start, length, &added, 1, correctionMode, 0);
  _RN5AWBlankWord(&list.prefix);
  return list.accepted != before;
}
