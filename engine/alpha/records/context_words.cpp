#include "engine/alpha/records/context_words.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/core/symbols/class.h"

namespace {

// Cuts the last words off a text, newest first.
void CutContext(const uint16_t* text, uint32_t length, RN5AWContextWord* words) {
  std::fill_n(words, kAwContextWords, RN5AWContextWord{});
  uint32_t found = 0;
  uint32_t end = length;  // of the word that the walk is in
  for (uint32_t at = length; found < kAwContextWords; --at) {
    const bool separator = at == 0 || _RN5_IsWhitespaceSymbol(text[at - 1]);
    if (!separator) {
      if (end - at + 1 > kAwMaxWord) return;
      continue;
    }
    if (at < end) {
      words[found].length = static_cast<uint16_t>(end - at);
      std::copy(text + at, text + end, words[found++].symbols);
    } else if (at < length) {
      return;  // two separators in a row
    }
    if (at == 0 || _RN5IsLineBreakChar(text[at - 1])) return;
    end = at - 1;
  }
}

}  // namespace

uint32_t _RN5AWScanBufNextWord(RN5AWTextWords* words, uint32_t* start, uint32_t* length) {
  while (words->position < words->length) {
    uint32_t begin = words->position;
    while (begin < words->length && _RN5_IsWhitespaceSymbol(words->text[begin])) ++begin;
    uint32_t end = begin;
    while (end < words->length && !_RN5_IsWhitespaceSymbol(words->text[end])) ++end;
    words->position = end;
    while (begin < end && _RN5SymbolClassIsOne(words->text[begin])) ++begin;
    while (end > begin && _RN5SymbolClassIsOne(words->text[end - 1])) --end;
    if (begin == end) continue;
    *start = begin;
    *length = end - begin;
    return kRn5Ok;
  }
  return kRn5TextExhausted;
}

void _RN5AWTakeContext(RN5AWLingCmnInfo* cmn, const uint16_t* text, uint32_t length) {
  RN5AWContext& context = cmn->context;
  CutContext(text, length, context.words);
  context.textLength = static_cast<uint16_t>(std::min(length, kAwContextText));
  std::copy_n(text + (length - context.textLength), context.textLength, context.text);
}

void _RN5AWPushContextWord(const uint16_t* text, uint32_t length, uint16_t flag, RN5AWContextWord* history) {
  std::copy_backward(history, history + kAwContextWords - 1, history + kAwContextWords);
  history[0] = {};
  history[0].length = static_cast<uint16_t>(std::min(length, kAwMaxWord));
  history[0].flag = flag;
  std::copy_n(text, history[0].length, history[0].symbols);
}

void _RN5AWSetContextWord(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint16_t flag) {
  const uint16_t* const end = text + length;
  while (text != end) {
    text = std::find_if_not(text, end, _RN5_IsWhitespaceSymbol);
    const uint16_t* const next = std::find_if(text, end, _RN5_IsWhitespaceSymbol);
    if (next != text) {
      _RN5AWPushContextWord(text, static_cast<uint32_t>(next - text), flag, ling->lingCmnInfo->context.words);
    }
    text = next;
  }
}

uint32_t _RN5AWContextWordMatches(const RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  constexpr uint32_t kLooksBack = 5;
  const RN5WordSymbInfo& info = *ling->lingCmnInfo->wordSymbInfo;
  uint32_t bare = length;
  while (bare > 0 && _RN5SymbolClassIsOne(text[bare - 1])) --bare;
  const uint32_t whole = Hash(text, length);
  const uint32_t withoutMarks = Hash(text, bare);
  for (uint32_t i = 1; i <= kLooksBack; ++i) {
    const RN5WordHistoryEntry& entry = info.history[(info.historyHead + kWordHistorySize - i) % kWordHistorySize];
    if (entry.firstSlot == kFreeHistoryEntry) continue;
    if (entry.wordHash == whole || entry.wordHash == withoutMarks) return 1;
  }
  return 0;
}
