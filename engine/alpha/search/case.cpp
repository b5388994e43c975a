// Writes a found word in the case in which the input was typed.
#include <algorithm>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/search.h"
#include "engine/core/symbols/class.h"

namespace {

// Several letters, and all of them shifted.
bool IsInCaps(const RN5SymbRecord* symbols, uint32_t count) {
  const auto isShifted = [](const RN5SymbRecord& symbol) { return symbol.shiftState != kShiftNone; };
  return count >= 2 && std::all_of(symbols, symbols + count, isShifted);
}

bool SameLetter(uint16_t a, uint16_t b, uint32_t language) {
  return RN5SymToLower(a, language) == RN5SymToLower(b, language) ||
         RN5SymToUpper(a, language) == RN5SymToUpper(b, language);
}

bool IsMark(const RN5SymbRecord& symbol) {
  return symbol.kind == kKeyPunctuation || symbol.kind == kKeyDigit || symbol.kind == kKeySmartPunctuation;
}

// Quotation marks before the input that the word lacks. Its letters begin behind them.
uint32_t CountMissingMarks(const RN5SymbRecord* symbols, uint32_t count, const RN5AWCandWord& word) {
  const auto isOfWord = [&word](const RN5SymbRecord& symbol) {
    const uint16_t typed = TypedSymbol(symbol);
    return !_RN5SymbolClassIsOne(typed) || symbol.kind == kKeySmartPunctuation || typed == word.symbols[0];
  };
  return static_cast<uint32_t>(std::find_if(symbols, symbols + count, isOfWord) - symbols);
}

void CaseSubstitution(const RN5SymbRecord& first, bool caps, uint32_t language, RN5AWCandWord* word) {
  const uint32_t length = std::min<uint32_t>(word->substLen, kAwMaxWord);
  const uint32_t raised = caps ? length : std::min(length, first.shiftState != kShiftNone ? 1u : 0u);
  for (uint32_t i = 0; i < raised; ++i) word->substSymbols[i] = RN5SymToUpper(word->substSymbols[i], language);
}

}  // namespace

uint32_t _RN5AWApplyInputCase(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count,
                              uint8_t skipPosition) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5WordSymbInfo* info = cmn->wordSymbInfo;
  start = std::min(start, kMaxInputSymbols);
  count = std::min(count, kMaxInputSymbols - start);
  const bool completes = !IsCorrected(*word) && word->wordLen >= count;
  word->complLen = completes ? static_cast<uint16_t>(word->wordLen - count) : uint16_t{0};
  if (!_RN5AWIsAlphabeticLanguage(ling, word)) return 0;

  const uint32_t language = LanguageOfWord(cmn, *word);
  const uint32_t marks = CountMissingMarks(info->symbols + start, count, *word);
  start += marks;
  count -= marks;
  RN5SymbRecord* symbols = info->symbols + start;
  const bool caps = IsInCaps(symbols, count);
  const bool capsLock = info->nextShiftState == kShiftCapsLock;
  const bool lockedOnly = KindOf(*word) == kKindAutoSpace;

  const uint32_t allLocked = LockedLength(info);
  const uint32_t locked = allLocked > start ? std::min(allLocked - start, count) : 0;
  for (uint32_t i = count; i-- > 0;) {
    RN5SymbRecord& symbol = symbols[i];
    if (i == skipPosition || (lockedOnly && i + 1 == count)) continue;
    if (i < locked && symbol.lockedSymbol != 0) {
      if (i >= word->wordLen || !SameLetter(word->symbols[i], symbol.lockedSymbol, language)) return 1;
      word->symbols[i] = symbol.lockedSymbol;
      continue;
    }
    if (lockedOnly || i >= word->wordLen || (IsMark(symbol) && !capsLock)) continue;
    if (symbol.shiftState != kShiftNone || caps) {
      word->symbols[i] = RN5SymToUpper(word->symbols[i], language);
    } else if (symbol.lowerCaseFixed || info->asksLowerCase) {
      symbol.lowerCaseFixed = 1;
      word->symbols[i] = RN5SymToLower(word->symbols[i], language);
    }
  }
  if (lockedOnly) return 0;

  for (uint32_t i = count; i < word->wordLen; ++i) {
    if (caps || capsLock) {
      word->symbols[i] = RN5SymToUpper(word->symbols[i], language);
    } else if (info->asksLowerCase) {
      word->symbols[i] = RN5SymToLower(word->symbols[i], language);
    }
  }
  if (count != 0) CaseSubstitution(symbols[0], caps, language, word);
  return 0;
}

void _RN5AWSetTypedSymbols(const RN5AWLingInfo* ling, RN5AWCandWord* word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t length = std::min<uint32_t>({cmn->build.fixedPrefixLength, word->wordLen, cmn->wordSymbInfo->count});
  for (uint32_t i = 0; i < length; ++i) word->symbols[i] = TypedSymbol(cmn->wordSymbInfo->symbols[i]);
}

void _RN5AWReCaseTail(const RN5AWLingInfo* ling, RN5AWCandWord* word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t language = LanguageOfWord(cmn, *word);
  const uint32_t end = std::min<uint32_t>(word->wordLen, cmn->wordSymbInfo->count);
  for (uint32_t i = cmn->build.fixedPrefixLength; i < end; ++i) {
    const RN5SymbRecord& symbol = cmn->wordSymbInfo->symbols[i];
    if (symbol.shiftState != kShiftNone) {
      word->symbols[i] = RN5SymToUpper(word->symbols[i], language);
    } else if (symbol.lowerCaseFixed) {
      word->symbols[i] = RN5SymToLower(word->symbols[i], language);
    }
  }
}

uint32_t _RN5AWMarkShiftRuns(const RN5WordSymbInfo* info, uint16_t* marks, uint32_t language) {
  uint32_t shifts = 0;
  for (uint32_t i = info->count; i-- > 0;) {
    shifts |= info->symbols[i].shiftState;
    marks[i] = RN5SymToUpper(TypedSymbol(info->symbols[i]), language);
  }
  return shifts;
}
