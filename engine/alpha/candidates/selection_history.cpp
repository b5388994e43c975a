#include "engine/alpha/candidates/selection_history.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"

namespace {

constexpr uint32_t kTextSize = 512;
constexpr RN5AWSelHistory::Entry kEmpty = {};

const RN5AWSelHistory::Entry& EntryAt(const RN5AWSelHistory& history, uint32_t inputLen) {
  return inputLen == 0 || inputLen > kAwMaxWord ? kEmpty : history.entries[inputLen];
}

// Words of neighbouring lengths often begin alike: such a word needs no text of its own.
bool FindText(const RN5AWSelHistory& history, const RN5AWCandWord& word, uint16_t* start) {
  for (const RN5AWSelHistory::Entry& entry : history.entries) {
    if (entry.length < word.wordLen) continue;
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
    if (entry.start < end && entry.start + entry.length > begin) entry = kEmpty;
  }
  std::copy_n(word.symbols, word.wordLen, history->text + begin);
  history->textLength = static_cast<uint16_t>(end);
  return static_cast<uint16_t>(begin);
}

}  // namespace

void _RN5AWSelHistClear(RN5AWLingInfo* ling) {
  for (RN5AWSelHistory::Entry& entry : ling->lingCmnInfo->selHistory.entries) entry = kEmpty;
  ling->lingCmnInfo->selHistory.textLength = 0;
}

void _RN5AWSelHistReset(RN5AWLingInfo* ling, uint32_t from, uint32_t to) {
  RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  for (uint32_t length = from; length <= kAwMaxWord; ++length) {
    RN5AWSelHistory::Entry& entry = history.entries[length];
    if (length <= to || entry.inputCount > from) entry = kEmpty;
  }
}

void _RN5AWSelHistStore(RN5AWLingInfo* ling, const RN5AWCandWord& word, uint32_t inputLen) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelHistory& history = cmn->selHistory;
  if (inputLen == 0 || inputLen > kAwMaxWord || word.wordLen == 0 || word.wordLen > kAwMaxWord) return;
  uint16_t start = 0;
  if (!FindText(history, word, &start)) start = AppendText(&history, word);
  history.entries[inputLen] = {cmn->wordSymbInfo->count, static_cast<uint8_t>(word.wordLen),
                               static_cast<uint8_t>(std::min(word.complLen, word.wordLen)), start};
}

uint32_t _RN5AWSelHistWord(const RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen) {
  _RN5AWBlankWord(word);
  const RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  const RN5AWSelHistory::Entry& entry = EntryAt(history, inputLen);
  word->wordLen = entry.length;
  word->complLen = entry.completion;
  if (entry.length != 0) std::copy_n(history.text + entry.start, entry.length, word->symbols);
  return entry.length != 0;
}

uint32_t _RN5AWSelHistStemLen(const RN5AWLingInfo* ling, uint32_t inputLen) {
  const RN5AWSelHistory::Entry& entry = EntryAt(ling->lingCmnInfo->selHistory, inputLen);
  if (entry.length != 0) return uint32_t{entry.length} - entry.completion;
  return inputLen == 0 ? 0 : inputLen - 1;
}

uint32_t _RN5AWSelHistTrimmed(const RN5AWLingInfo* ling, uint32_t inputLen, RN5AWCandWord* out,
                              const RN5AWCandWord& word) {
  const RN5AWSelHistory::Entry& entry = EntryAt(ling->lingCmnInfo->selHistory, inputLen);
  *out = word;
  if (entry.length == 0) return 0;
  out->wordLen = std::min<uint16_t>(word.wordLen, entry.length);
  std::fill(out->symbols + out->wordLen, std::end(out->symbols), uint16_t{0});
  out->matchStats.edits = out->matchStats.otherForms = 0;
  return 1;
}

uint32_t _RN5AWSelHistBoundary(const RN5AWLingInfo* ling, uint8_t exact) {
  const RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  uint32_t length = ling->lingCmnInfo->wordSymbInfo->count;
  const auto counts = [exact](const RN5AWSelHistory::Entry& e) { return e.length != 0 && !(exact && e.completion); };
  while (length > 0 && !counts(history.entries[length])) --length;
  return length;
}

uint32_t _RN5AWSelHistStart(const RN5AWLingInfo* ling, uint8_t exact) {
  const uint32_t boundary = _RN5AWSelHistBoundary(ling, exact);
  return boundary == 0 ? 0 : boundary - std::min(boundary, _RN5AWSelHistStemLen(ling, boundary));
}

void _RN5AWSelHistNoteSelected(RN5AWLingInfo* ling, const RN5AWCandWord& word) {
  RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  history.lastLength = std::min<uint16_t>(word.wordLen, kAwMaxWord);
  std::copy_n(word.symbols, history.lastLength, history.last);
  _RN5AWExactWord(ling, &history.lastTyped);
}

uint32_t _RN5AWSelHistLastWord(const RN5AWLingInfo* ling, RN5AWCandWord* word) {
  constexpr uint8_t kBothLanguages = 3;
  const RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  _RN5AWBlankWord(word);
  word->kindCode = kKindContinuation;
  word->langSource = kBothLanguages;
  word->wordLen = history.lastLength;
  std::copy_n(history.last, history.lastLength, word->symbols);
  return history.lastLength != 0;
}

bool _RN5AWSelHistWasSelectedFor(const RN5AWLingInfo* ling, const RN5SymbWord& typed, const RN5AWCandWord& word) {
  const RN5AWSelHistory& history = ling->lingCmnInfo->selHistory;
  const RN5SymbWord& last = history.lastTyped;
  return std::equal(typed.symbols, typed.symbols + typed.length, last.symbols, last.symbols + last.length) &&
         std::equal(word.symbols, word.symbols + word.wordLen, history.last, history.last + history.lastLength);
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
