// Taking symbols out of the buffer, and what happens to the input before a new one goes in.

#include <algorithm>
#include <cstring>

#include "engine/core/buffer/internal.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/symbols/class.h"

namespace {

// Typing on accepts no candidate in these: the one has no word ends to type, the others have their own engine.
constexpr uint8_t kLanguageWithoutWordEnds = 17, kFirstChineseLanguage = 224;

uint32_t ShiftStateFor(uint16_t symbol, uint32_t locale) {
  return RN5SymIsUpper(symbol, locale) ? kShiftOnce : kShiftNone;
}

bool IsPunctuationKind(uint8_t kind) { return kind == kKeyPunctuation || kind == kKeySmartPunctuation; }

bool InOneGroup(const RN5SymbRecord& a, const RN5SymbRecord& b) { return a.group != 0 && a.group == b.group; }

bool IsLonePunctuation(const RN5SymbRecord& symbol) {
  return symbol.explicitSymbol && symbol.alternativeCount == 1 && symbol.alternatives[0].formCount == 1 &&
         _RN5SymbolClassIsOne(symbol.alternatives[0].lower[0]);
}

// Typing on accepts a candidate: always after a trace, otherwise when the user chose another than the default and
// a punctuation mark ends the word.
void AcceptCandidateBeforeSymbol(RN5WordSymbInfo* info, const RN5LingChange* module, bool punctuation, bool apply) {
  if (info->count == 0) return;
  RN5AlphaList list{};
  info->readAlphaList(module, info->acceptIndex, &list);
  if (list.mode != 0) return;
  const uint8_t language = static_cast<uint8_t>(list.language);
  const uint8_t index = info->acceptIndex == kAcceptDefault ? list.defaultIndex : info->acceptIndex;

  if (apply && index < kAcceptDefault && _RN5WordSymbHasFlaggedSymb(info) && language < kFirstChineseLanguage) {
    _RN5_AddCandidateAsExplicit(info, module, index);
    return;
  }
  if (info->acceptIndex == kAcceptDefault || info->acceptIndex == list.defaultIndex ||
      language == kLanguageWithoutWordEnds)
    return;
  const RN5SymbRecord& last = info->symbols[info->count - 1];
  if ((info->inputFlags & kFlagNextLocks) || punctuation || IsPunctuationKind(last.kind) || IsLonePunctuation(last)) {
    _RN5_AddCandidateAsExplicit(info, module, index);
  }
}

void NoteClear(RN5WordSymbInfo* info) {
  RN5TypingRhythm& rhythm = info->rhythm;
  rhythm.clears[rhythm.clearIndex] = _RN5WordSymbHasFlaggedSymb(info) ? kClearedTrace : kClearedTyped;
  rhythm.clearIndex = (rhythm.clearIndex + 1) % kClearHistorySize;
}

void DropInput(RN5WordSymbInfo* info, bool full, bool resetAutoCap) {
  _RN5_ApplyPendingCase(info, kAcceptDefault, false, false);
  std::memset(info->symbols, 0, sizeof(info->symbols));
  info->count = 0;
  _RN5_WordSymbMarkAllLingsDirty(info);
  _RN5_WordSymbMarkAllLingsChanged(info);
  _RN5_ResetInputState(info, full, resetAutoCap);
}

// A word that was taken back is shown whole while the buffer may hold only what led to it. Before a symbol is
// removed the input becomes what is shown.
RN5Status RestoreReselectedWord(RN5WordSymbInfo* info) {
  const RN5SymbWord word = info->reselectWord;
  if (_RN5WordSymbHasAltInput(info) || _RN5WordSymbHasFlaggedSymb(info)) {
    if (const RN5Status status = _RN5_ReplaceInputByWord(info, &word)) return status;
  } else {
    while (info->count < word.length) {
      const uint16_t symbol = word.symbols[info->count];
      core::AppendExplicitSymbol(info, symbol, ShiftStateFor(symbol, info->locale));
    }
  }
  info->reselect = {};
  info->reselectWord = {};
  return kRn5Ok;
}

}  // namespace

void core::ApplyRecaseRequest(RN5WordSymbInfo* info) {
  const uint32_t request = info->recaseRequest;
  if (request == kRecaseNone) return;
  for (uint32_t i = 0; i < info->count; ++i) {
    RN5SymbRecord& symbol = info->symbols[i];
    const bool upper = request == kRecaseUpper || (request == kRecaseCapital && i == 0);
    symbol.shiftState = upper ? kShiftOnce : kShiftNone;
    if (upper) {
      symbol.lowerCaseFixed = 0;
    } else if (request == kRecaseLower) {
      symbol.lowerCaseFixed = 1;
    }
    symbol.lockedSymbol =
        upper ? RN5SymToUpper(symbol.lockedSymbol, info->locale) : RN5SymToLower(symbol.lockedSymbol, info->locale);
  }
  info->inputFlags &= ~(kFlagShift | kFlagCapsLock);
  if (request == kRecaseUpper) info->inputFlags |= kFlagCapsLock;
  info->nextShiftState = request == kRecaseUpper ? kShiftCapsLock : kShiftNone;
  info->recaseRequest = kRecaseNone;
}

void _RN5_ApplyPendingCase(RN5WordSymbInfo* info, uint8_t acceptIndex, bool punctuation, bool apply) {
  if (apply) _RN5_KLN_NoteNewInput(info);
  if (info->clearReselectedWord && apply && info->reselect.active) DropInput(info, true, true);
  info->acceptIndex = acceptIndex;
  if (info->readAlphaList) {
    for (uint32_t slot : {kSlotAlpha, kSlotSecondAlpha}) {
      if (info->modules[slot]) AcceptCandidateBeforeSymbol(info, info->modules[slot], punctuation, apply);
    }
  }
  core::ApplyRecaseRequest(info);
}

RN5Status _RN5_AddCandidateAsExplicit(RN5WordSymbInfo* info, const RN5LingChange* module, uint32_t index) {
  RN5AlphaList list{};
  if (info->readAlphaList) info->readAlphaList(module, index, &list);
  if (index >= list.count || list.word.length == 0) return kRn5IndexPastEnd;
  if (const RN5Status status = core::LockInput(info, list.word)) return status;
  if (info->nextShiftState == kShiftNone && info->attachedToPrevious != 1) info->attachedToPrevious = info->count;
  if (index == list.selectedIndex) info->symbols[info->count - 1].wordMark = kMarkCandidate;
  return kRn5Ok;
}

RN5Status RN5DeleteSymbs(RN5WordSymbInfo* info, uint32_t first, uint32_t count) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  const uint32_t total = info->count;
  if (total == 0) {
    _RN5_ResetInputState(info, true, true);
    return kRn5NothingToRemove;
  }
  if (first > total || count > total - first) return kRn5OutOfRange;
  if (count == 0) return kRn5Ok;
  RN5SymbRecord* symbols = info->symbols;
  const uint32_t end = first + count;
  if (first > 0 && InOneGroup(symbols[first - 1], symbols[first])) return kRn5OutOfRange;
  if (end < total && InOneGroup(symbols[end - 1], symbols[end])) return kRn5OutOfRange;
  if (count == total) {
    _RN5_ClearAllInput(info, true, true);
    return kRn5Ok;
  }
  if (info->reselect.locked) return kRn5ReselectLocked;

  std::memmove(&symbols[first], &symbols[end], (total - end) * sizeof(RN5SymbRecord));
  std::memset(&symbols[total - count], 0, count * sizeof(RN5SymbRecord));
  info->count = static_cast<uint8_t>(total - count);
  for (uint32_t i = first; i < info->count; ++i) _RN5_WordSymbMarkSymbolChanged(info, i);
  _RN5_WordSymbMarkAllLingsChanged(info);
  return kRn5Ok;
}

RN5Status RN5ClearOneSymb(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (info->count == 0) {
    _RN5_ResetInputState(info, true, true);
    return kRn5NothingToRemove;
  }
  if (info->clearReselectedWord && info->reselect.active) {
    _RN5_ClearAllInput(info, true, true);
    return kRn5Ok;
  }
  if (info->count >= 2 && info->reselect.locked) return kRn5ReselectLocked;
  if (info->reselect.active && info->reselectWord.length != 0) {
    if (const RN5Status status = RestoreReselectedWord(info)) return status;
  }

  const auto inLastGroup = [info](uint32_t i) { return InOneGroup(info->symbols[i], info->symbols[info->count - 1]); };
  uint32_t keep = info->count - 1;
  while (keep > 0 && inLastGroup(keep - 1)) --keep;
  if (keep == 0 && info->symbols[0].group != 0) {
    _RN5_ClearAllInput(info, true, true);
    return kRn5Ok;
  }

  _RN5_TypingRhythmEvent(info, kTypingDeletion, 0);
  _RN5_ApplyPendingCase(info, kAcceptDefault, false, false);
  const RN5SymbRecord& last = info->symbols[info->count - 1];
  if (last.group == 0) _RN5_KLN_LearnFromDeletedSymbol(info, last);
  while (info->count > keep) std::memset(&info->symbols[--info->count], 0, sizeof(RN5SymbRecord));
  _RN5_WordSymbMarkAllLingsChanged(info);
  return kRn5Ok;
}

RN5Status RN5ClearAllSymbs(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  _RN5_ClearAllInput(info, true, true);
  return kRn5Ok;
}

void _RN5_ClearAllInput(RN5WordSymbInfo* info, bool full, bool resetAutoCap) {
  if (info->count > 0) NoteClear(info);
  DropInput(info, full, resetAutoCap);
}

void _RN5_ResetInputState(RN5WordSymbInfo* info, bool full, bool resetAutoCap) {
  if (full) {
    info->reselectWord = {};
    const uint8_t takenBack = resetAutoCap ? 0 : info->reselect.takenBack;
    info->reselect = {};
    info->reselect.takenBack = takenBack;
  }
  if (info->nextShiftState == kShiftOnce) info->nextShiftState = kShiftNone;
  if (resetAutoCap) {
    info->autoCapState = kAutoCapNone;
    info->attachedToPrevious = 0;
  }
  info->rhythm.lastEvent = kTypingNone;
  info->rhythm.deletionsAfterInput = 0;
  info->touch.currentEntry = kNoTouchEntry;
}

RN5Status _RN5_ReplaceInputByWord(RN5WordSymbInfo* info, const RN5SymbWord* word) {
  if (!word) return kRn5NullArgument;
  const RN5SymbWord copy = *word;  // it may be the buffer's own, which is cleared first
  if (copy.length == 0 || copy.length > kMaxInputSymbols) {
    _RN5_ClearAllInput(info, true, true);
    return copy.length == 0 ? kRn5Ok : kRn5InputFull;
  }
  _RN5_ClearAllInput(info, true, false);
  for (uint32_t i = 0; i < copy.length; ++i) {
    const uint16_t symbol = copy.symbols[i];
    const uint32_t shiftState = ShiftStateFor(symbol, info->locale);
    if (const RN5Status status = RN5AddExplicitSymb(info, symbol, 0, shiftState, kAcceptDefault)) {
      _RN5_ClearAllInput(info, true, true);
      return status;
    }
  }
  for (RN5LingChange* module : info->modules) {
    if (module) module->inputReplaced = 1;
  }
  return kRn5Ok;
}

RN5Status _RN5_WordSymbReplaceSymbols(RN5WordSymbInfo* info, uint32_t first, uint32_t count) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (info->count == 0) return kRn5NothingToRemove;
  if (first > info->count || count > info->count - first) return kRn5OutOfRange;
  if (info->reselect.locked) return kRn5ReselectLocked;
  if (first == 0 || count == 0) return kRn5Ok;
  RN5SymbRecord* symbols = info->symbols;
  // Moving symbols across the end of a locked word would tear it apart.
  if (std::any_of(symbols, symbols + first + count, [](const RN5SymbRecord& s) { return s.wordMark != kMarkNone; })) {
    return kRn5Failed;
  }
  std::rotate(symbols, symbols + first, symbols + first + count);
  for (uint32_t i = 0; i < info->count; ++i) _RN5_WordSymbMarkSymbolChanged(info, i);
  return kRn5Ok;
}
