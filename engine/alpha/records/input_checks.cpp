#include "engine/alpha/records/input_checks.h"

#include <algorithm>

#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

const RN5SymbRecord& LastSymbol(const RN5WordSymbInfo* info) { return info->symbols[info->count - 1]; }

}  // namespace

uint32_t _RN5AWExactWord(RN5AWLingInfo* ling, RN5SymbWord* word) {
  const RN5ConvertSymbol convert = [](void* argument, uint16_t* symbol) {
    const RN5AWLingInfo* record = static_cast<const RN5AWLingInfo*>(argument);
    record->convertSymb(record->convertSymbData, symbol);
  };
  return RN5GetExactWord(ling->lingCmnInfo->wordSymbInfo, word, ling->convertSymb ? convert : nullptr, ling);
}

uint16_t TypedSymbol(const RN5SymbRecord& symbol) {
  if (symbol.lockedSymbol) return symbol.lockedSymbol;
  const RN5SymbAlt& own = symbol.alternatives[0];
  return symbol.shiftState == kShiftNone ? own.lower[0] : own.upper[0];
}

bool GivesLetter(const RN5SymbAlt& key, uint16_t letter) {
  const uint32_t count = std::min<uint32_t>(key.formCount, kMaxForms);
  return std::find(key.lower, key.lower + count, letter) != key.lower + count ||
         std::find(key.upper, key.upper + count, letter) != key.upper + count;
}

bool IsOfTypedKey(const RN5WordSymbInfo* info, uint32_t position, uint16_t letter) {
  const RN5SymbRecord& symbol = info->symbols[position];
  letter = WithoutSyllableMark(letter, info->locale);
  return letter == symbol.lockedSymbol || GivesLetter(symbol.alternatives[0], letter);
}

uint32_t LockedLength(const RN5WordSymbInfo* info) {
  uint32_t length = info->count;
  while (length > 0 && info->symbols[length - 1].wordMark == kMarkNone) --length;
  return length;
}

uint32_t _RN5AWExactWordInList(const RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  if (info->count == 0 || !cmn->options.incrementalBuilds || _RN5WordSymbHasFlaggedSymb(info)) return 0;
  const RN5SymbRecord& last = LastSymbol(info);
  return cmn->options.exactInList || last.inputKind == kInputMultitap || last.continuation;
}

uint32_t _RN5AWCaseFormMatches(const RN5AWLingInfo* ling, const RN5AWCandWord& word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  const uint8_t kind = KindOf(word);
  if (info->count == 0 || LastSymbol(info).kind == kKeySmartPunctuation) return 0;
  if (IsLearned(word) || kind == kKindUnconfirmedUser || IsCorrected(word) || !word.isExact || kind >= 18) return 0;
  uint32_t typed = 0;
  for (uint32_t i = 0; i < word.wordLen; ++i) {
    if (typed < info->count && IsOfTypedKey(info, typed, word.symbols[i])) {
      ++typed;
    } else if (word.symbols[i] != '\'') {
      return 0;
    }
  }
  return typed == info->count;
}

bool TypesAfterTraces(const RN5WordSymbInfo* info) {
  const RN5TypingRhythm& rhythm = info->rhythm;
  const auto cleared = [&rhythm](uint32_t back) {
    return rhythm.clears[(rhythm.clearIndex + kClearHistorySize - back) % kClearHistorySize];
  };
  return cleared(1) == kClearedTrace && cleared(2) == kClearedTrace && !_RN5WordSymbHasFlaggedSymb(info);
}

uint8_t _RN5_AutoCapSituationAtWordEnd(RN5AWLingInfo* ling) {
  constexpr uint32_t kMostContext = 64;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  if (info->count < 2 || info->symbols[0].shiftState != kShiftOnce || cmn->context.textLength == 0) return 0;
  uint16_t text[kAwContextText + 1];
  uint32_t length = std::min<uint32_t>(cmn->context.textLength, kAwContextText);
  std::copy_n(cmn->context.text, length, text);
  if (length < kMostContext) text[length++] = ' ';
  if (_RN5_AutoCapFromContext(info, text, length)) return 0;

  const RN5AWSelList& list = *cmn->selList;
  if (list.count == 0) return 0;
  const RN5AWCandWord& first = *SelLstWordAt(list, 0);
  if (first.sourceTag) return 1;
  if (first.wordLen != 0 && RN5SymIsUpper(first.symbols[0], info->locale)) return 0;
  if (first.wordLen != info->count) return 1;
  uint32_t capitals = 0;
  for (uint32_t i = 0; i < first.wordLen; ++i) capitals += RN5SymIsUpper(first.symbols[i], info->locale);
  return capitals > (first.wordLen - 1u) / 4 + 1;
}

RN5AWSegment _RN5AWFindLastSegment(const RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  const uint32_t count = info->count;
  if (count == 0) return {0, kSegmentNone};
  if (LastSymbol(info).kind == kKeySmartPunctuation) return {count - 1, count == 1 ? kSegmentMarkOnly : kSegmentMark};
  const uint32_t locked = LockedLength(info);
  const uint16_t joint = _RN5AWCompoundSeparator(ling, cmn->primaryLanguage);
  for (uint32_t i = count; i > std::max(locked, 1u); --i) {
    if (TypedSymbol(info->symbols[i - 1]) == joint) return {i, kSegmentJoined};
  }
  return locked ? RN5AWSegment{locked, kSegmentAfterLocked} : RN5AWSegment{0, kSegmentNone};
}

uint32_t _RN5AWSegmentStart(const RN5AWLingInfo* ling) {
  const RN5AWSegment last = _RN5AWFindLastSegment(ling);
  return last.kind == kSegmentJoined || last.kind == kSegmentAfterLocked ? last.start : 0;
}
