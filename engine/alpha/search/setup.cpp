// Prepares a search: which symbols each key may stand for, and how far a word may be from the input.
#include <algorithm>

#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/search/search.h"
#include "engine/core/symbols/class.h"

namespace {

// ---- The symbols that each key may stand for ----

// Of a tap the keys around it count too, and only the best one's characters are the key's own.
bool IsAmbiguous(const RN5SymbRecord& symbol) {
  return symbol.inputKind != kInputKey && symbol.inputKind != kInputMultitap && symbol.inputKind != kInputReserved;
}

bool SkipsOtherKinds(const RN5AWSearchState& search, const RN5SymbRecord& symbol) {
  const bool mark = symbol.kind == kKeyPunctuation || symbol.kind == kKeyDigit;
  return search.inputIsSingle || (mark && symbol.trace != 0);
}

void AcceptOne(RN5AWSearchState* search, uint32_t position, uint16_t symbol, uint8_t value) {
  if (!search->accepted[position].add(symbol, value)) return;
  search->positions.add(symbol, position, (value & kAcceptedPrimary) != 0);
}

// Korean words have the first letter of every syllable marked, which no key says.
void Accept(RN5AWSearchState* search, uint32_t position, uint16_t symbol, uint8_t value) {
  constexpr uint16_t kSyllableMark = 0xF000;
  AcceptOne(search, position, symbol, value);
  if (search->marksSyllables && symbol >= 0x1100 && symbol <= 0x11FF) {
    AcceptOne(search, position, symbol ^ kSyllableMark, value);
  }
}

void AcceptSymbols(const RN5SymbRecord& symbol, uint32_t position, RN5AWSearchState* search) {
  const bool ambiguous = IsAmbiguous(symbol);
  const bool limited = ambiguous && symbol.kind != kKeySmartPunctuation;
  const bool skips = SkipsOtherKinds(*search, symbol);
  uint32_t inGroup = 0;
  for (uint32_t a = 0; a < std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives); ++a) {
    const RN5SymbAlt& alternative = symbol.alternatives[a];
    if (skips && alternative.kindDiffers) continue;
    inGroup = a > 0 && alternative.source == symbol.alternatives[a - 1].source ? inGroup + 1 : 1;
    if (limited && inGroup > search->sameGroupLimit) continue;
    const uint8_t value = static_cast<uint8_t>(a | (a == 0 || !ambiguous ? kAcceptedPrimary : 0));
    for (uint32_t f = 0; f < std::min<uint32_t>(alternative.formCount, kMaxForms); ++f) {
      Accept(search, position, alternative.lower[f], value);
      Accept(search, position, alternative.upper[f], value);
    }
  }
}

bool MayBeWrong(const RN5SymbRecord& symbol) {
  if (symbol.inputKind == kInputExplicit || symbol.inputKind == kInputStringKey) return false;
  if (symbol.alternativeCount == 1 && symbol.inputKind != kInputMultitap) return false;
  const bool mark = symbol.kind == kKeyPunctuation || symbol.kind == kKeySmartPunctuation;
  return !mark || symbol.trace != 0;
}

void PreparePositions(const RN5AWLingCmnInfo* cmn, RN5AWSearchState* search) {
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  const uint32_t locked = LockedLength(info);
  // With endings the full measure does the work of the fast one, which mends every key that isn't locked.
  const bool mendsAnyKey = cmn->ldb.endings.present && !cmn->build.traceInput;
  search->significantCount = 0;
  search->positions = {};
  search->lockedPositions = search->optionalPositions = search->correctablePositions = 0;
  for (uint32_t i = 0; i < search->symbolCount; ++i) {
    const RN5SymbRecord& symbol = info->symbols[search->startIndex + i];
    const uint64_t bit = uint64_t{1} << i;
    const bool optional = symbol.trace != 0 && symbol.keyPoint == 0;
    search->accepted[i].clear();
    if (search->startIndex + i < locked && symbol.lockedSymbol != 0) {
      search->lockedPositions |= bit;
      Accept(search, i, symbol.lockedSymbol, kAcceptedPrimary);
      Accept(search, i, RN5SymToOther(symbol.lockedSymbol, info->locale), kAcceptedPrimary);
    } else {
      AcceptSymbols(symbol, i, search);
      if (!optional && (mendsAnyKey || MayBeWrong(symbol))) search->correctablePositions |= bit;
    }
    if (optional) search->optionalPositions |= bit;
    search->counted[i] = !optional && search->significantCount < kCountedPositions;
    search->significantCount += !optional;
  }
  search->swappablePositions = mendsAnyKey ? search->correctablePositions & search->correctablePositions << 1 : 0;
}

// ---- How far a word may be from the input ----

// An explicitly typed space or line break closes a short input, which then may have a slip.
bool EndsOnFunctionKey(const RN5AWLingCmnInfo* cmn, uint32_t end) {
  const RN5SymbRecord& last = cmn->wordSymbInfo->symbols[end - 1];
  return last.explicitSymbol && RN5IsFunctionKeySymbol(last.alternatives[0].lower[0]);
}

uint8_t MostEdits(const RN5AWLingCmnInfo* cmn, uint32_t length) {
  const uint32_t end = cmn->search.startIndex + cmn->search.symbolCount;
  if (length == 2 && EndsOnFunctionKey(cmn, end)) return 1;
  const uint32_t most = cmn->options.niceLatency ? 2 : 3;
  return static_cast<uint8_t>(std::min(length / 3, most));
}

void SetLimits(const RN5AWLingCmnInfo* cmn, uint8_t correctionMode, RN5AWSearchState* search) {
  const uint32_t length = search->significantCount;
  search->maxEdits = correctionMode ? MostEdits(cmn, length) : uint8_t{0};
  search->correctionMode = search->maxEdits ? correctionMode : uint8_t{0};
  const bool endings = cmn->ldb.endings.present != 0;
  search->minWordLength = static_cast<uint16_t>(!endings && length > search->maxEdits ? length - search->maxEdits : 1);
}

}  // namespace

uint32_t _RN5AWSearchSetup(RN5AWLingInfo* ling, uint32_t start, uint32_t count, uint8_t correctionMode, uint8_t flags,
                           uint8_t language) {
  constexpr uint32_t kKorean = 18;
  constexpr uint32_t kShortInput = 6;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSearchState& search = cmn->search;
  search.startIndex = std::min(start, kMaxInputSymbols);
  search.symbolCount = std::min(count, kMaxInputSymbols - search.startIndex);
  search.inputIsSingle = search.symbolCount < 2;
  search.marksSyllables = language == kKorean;
  const bool narrow = language == kKorean && search.symbolCount < kShortInput && !cmn->build.traceInput;
  search.sameGroupLimit = narrow ? 2 : 255;
  search.columns.count = 0;
  PreparePositions(cmn, &search);
  if (flags == 0) search.significantCount = search.symbolCount;
  search.flags = flags ? flags : uint8_t{kSearchPrepared};
  SetLimits(cmn, correctionMode, &search);
  return kRn5Ok;
}
