#include "engine/core/buffer/input_symbols.h"

#include <algorithm>
#include <cstring>
#include <string_view>

#include "engine/core/buffer/internal.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint8_t kExplicitWeight = 3;

// Weights of candidates come out of powers and roots; a broken math library would scramble every list.
bool MathWorks() {
  volatile float two = 2.0f;
  volatile float sixteen = 16.0f;
  const float root = _RN5_sqrt(two);
  return root >= 1.414f && root <= 1.415f && _RN5_pow(two, sixteen) == 65536.0f;
}

bool IsRefusedFunctionKey(uint16_t symbol) { return symbol != ' ' && RN5IsFunctionKeySymbol(symbol); }

uint8_t KindOfExplicitSymbol(uint16_t symbol) {
  switch (_RN5_GetSymbolClass(symbol)) {
    case kSymbolDigit:
      return kKeyDigit;
    case kSymbolPunctuation:
      return kKeyPunctuation;
    case kSymbolOther:
      return kSymbolKindOther;
    default:
      return kKeyLetter;
  }
}

// Appends the symbol that was filled at the end of the buffer.
void CommitSymbol(RN5WordSymbInfo* info, uint32_t shiftState) {
  info->nextShiftState = shiftState;
  _RN5_WordSymbMarkSymbolChanged(info, info->count);
  ++info->count;
}

bool IsTextOnly(uint16_t symbol) {
  const RN5SymbolClass c = _RN5_GetSymbolClass(symbol);
  return (c == kSymbolLetter || c == kSymbolDigit) && !IsRefusedFunctionKey(symbol);
}

// Whether the symbol may stand for another letter than its first, as for "b" on a key of "abc". "é" and "E" are "e".
bool HasOtherLetter(const RN5SymbRecord& symbol, uint32_t locale) {
  if (symbol.explicitSymbol) return false;
  const uint16_t first = RN5SymToLower(symbol.alternatives[0].lower[0], locale);
  const char16_t* const family = _RN5_BaseLetterTextA(first);
  const std::u16string_view accented = family ? family : u"";
  const auto isOther = [&](uint16_t letter) {
    letter = RN5SymToLower(letter, locale);
    return letter != first && RN5GetSymbolClass(letter) == kSymbolLetter && accented.find(letter) == accented.npos;
  };
  const RN5SymbAlt* const end = symbol.alternatives + symbol.alternativeCount;
  return std::any_of(symbol.alternatives, end, [&](const RN5SymbAlt& alternative) {
    return !alternative.kindDiffers &&
           std::any_of(alternative.lower, alternative.lower + alternative.formCount, isOther);
  });
}

}  // namespace

RN5Status _RN5_WordSymbBasicCheck(const RN5WordSymbInfo* info) {
  if (!info) return kRn5NullArgument;
  return info->marker == kRn5InitMarker ? kRn5Ok : kRn5NotInitialised;
}

RN5Status _RN5_WordSymbInitInfo(RN5WordSymbInfo* info) {
  if (!info) return kRn5NullArgument;
  if (info->marker == kRn5InitMarker) return kRn5Ok;
  std::memset(info, 0, sizeof(*info));
  if (!MathWorks()) return kRn5MathBroken;
  info->marker = kRn5InitMarker;
  info->recaseRequest = kRecaseNone;
  info->wordSymbolsOnly = 1;
  info->freeSymbols = info->freeDoubleLetters = 4;
  info->touch.currentEntry = kNoTouchEntry;
  for (RN5WordHistoryEntry& entry : info->history) entry.firstSlot = kFreeHistoryEntry;
  return kRn5Ok;
}

RN5Status RN5WordSymbInit(RN5WordSymbInfo* info, uint8_t reinit) {
  if (!info) return kRn5NullArgument;
  if (info->marker == kRn5InitMarker) {
    if (!reinit) return kRn5Ok;
    for (const RN5LingChange* module : info->modules) {
      if (module) return kRn5Failed;
    }
    info->marker = 0;
  }
  return _RN5_WordSymbInitInfo(info);
}

// ---- Telling the engines ----

void _RN5_WordSymbMarkSymbolChanged(RN5WordSymbInfo* info, uint32_t index) {
  for (RN5LingChange* module : info->modules) {
    if (module) module->symbolChanged[index] = 1;
  }
  _RN5_WordSymbMarkAllLingsChanged(info);
}

void _RN5_WordSymbMarkAllLingsChanged(RN5WordSymbInfo* info) {
  for (RN5LingChange* module : info->modules) {
    if (module) module->changed = 1;
  }
  info->reselect.takenBack = info->reselect.active = 0;
  info->listBuilt = 0;
}

void _RN5_WordSymbMarkAllLingsDirty(RN5WordSymbInfo* info) {
  for (RN5LingChange* module : info->modules) {
    if (module) module->dirty = 1;
  }
}

// ---- Adding ----

namespace {

// Adds a character and its other case to an alternative that has room for it.
void AddForm(RN5SymbAlt* alternative, uint16_t symbol, uint32_t locale) {
  const uint32_t form = alternative->formCount++;
  const bool isUpper = RN5SymIsUpper(symbol, locale);
  alternative->lower[form] = isUpper ? RN5SymToLower(symbol, locale) : symbol;
  alternative->upper[form] = isUpper ? symbol : RN5SymToUpper(symbol, locale);
}

// The place behind the last symbol, cleared. It becomes part of the input when the count is raised.
RN5SymbRecord* NextSymbol(RN5WordSymbInfo* info) {
  RN5SymbRecord* next = &info->symbols[info->count];
  std::memset(next, 0, sizeof(*next));
  next->tapX = next->tapY = kNoPosition;
  next->keyId = kNoKey;
  return next;
}

}  // namespace

namespace core {

void AppendExplicitSymbol(RN5WordSymbInfo* info, uint16_t symbol, uint32_t shiftState) {
  RN5SymbRecord* next = NextSymbol(info);
  AddForm(&next->alternatives[0], symbol, info->locale);
  next->alternatives[0].weight = kExplicitWeight;
  next->alternativeCount = 1;
  next->inputKind = kInputExplicit;
  next->shiftState = shiftState;
  next->explicitSymbol = 1;
  next->continuation = 1;
  next->kind = KindOfExplicitSymbol(symbol);
  CommitSymbol(info, shiftState);
}

}  // namespace core

RN5Status RN5AddExplicitSymb(RN5WordSymbInfo* info, uint16_t symbol, uint32_t time, uint32_t shiftState,
                             uint8_t acceptIndex) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (info->count >= kMaxInputSymbols) return kRn5InputFull;
  if (symbol == 0 || IsRefusedFunctionKey(symbol)) return kRn5SymbolNotAllowed;
  if (info->wordSymbolsOnly && _RN5_IsWhitespaceSymbol(symbol)) return kRn5SymbolNotAllowed;

  _RN5_TypingRhythmEvent(info, kTypingInput, time);
  _RN5_ApplyPendingCase(info, acceptIndex, _RN5SymbolClassIsOne(symbol), true);
  // The accepted candidate may have filled the input.
  if (info->count >= kMaxInputSymbols) return kRn5InputFull;
  core::AppendExplicitSymbol(info, symbol, shiftState);
  return kRn5Ok;
}

RN5Status RN5AddCustomSymbolSet(RN5WordSymbInfo* info, const uint16_t* symbols, const uint8_t* ranks, uint32_t count,
                                uint32_t time, uint32_t shiftState, uint8_t acceptIndex) {
  if (!symbols || !ranks || _RN5_WordSymbBasicCheck(info) != kRn5Ok) return kRn5NullArgument;
  if (count == 0) return kRn5IndexPastEnd;
  if (info->count >= kMaxInputSymbols) return kRn5InputFull;
  if (info->wordSymbolsOnly && !std::all_of(symbols, symbols + count, IsTextOnly)) return kRn5SymbolNotAllowed;
  if (std::find(ranks, ranks + count, 0) != ranks + count) return kRn5OutOfRange;

  _RN5_TypingRhythmEvent(info, kTypingInput, time);
  _RN5_ApplyPendingCase(info, acceptIndex, false, true);
  if (info->count >= kMaxInputSymbols) return kRn5InputFull;

  RN5SymbRecord* next = NextSymbol(info);
  uint32_t distinctRanks = 0;
  for (uint32_t rank = 255; rank > 0; --rank) {
    RN5SymbAlt* alternative = nullptr;
    for (uint32_t i = 0; i < count; ++i) {
      if (ranks[i] != rank) continue;
      if (!alternative) ++distinctRanks;
      if (!alternative || alternative->formCount == kMaxForms) {
        if (next->alternativeCount == kMaxAlternatives) break;
        alternative = &next->alternatives[next->alternativeCount++];
        alternative->weight = static_cast<uint8_t>(rank);
      }
      AddForm(alternative, symbols[i], info->locale);
    }
  }
  next->inputKind = distinctRanks > 1 ? kInputRegional : kInputKey;
  next->shiftState = shiftState;
  next->kind = std::all_of(symbols, symbols + count, _RN5SymbolClassIsOne) ? kKeyPunctuation : kKeyLetter;
  next->alternativesChanged = 1;
  CommitSymbol(info, shiftState);
  return kRn5Ok;
}

// ---- Words ----

RN5Status core::LockInput(RN5WordSymbInfo* info, const RN5SymbWord& word) {
  if (info->reselect.locked) return kRn5ReselectLocked;
  for (uint32_t i = 0; i < word.length; ++i) {
    const uint16_t symbol = word.symbols[i];
    if (symbol == 0 || (info->wordSymbolsOnly && _RN5_IsWhitespaceSymbol(symbol))) return kRn5SymbolNotAllowed;
  }
  const uint32_t typed = word.length > word.completionLength ? word.length - word.completionLength : 0;
  const uint32_t shiftState = info->count > 0 && info->nextShiftState == kShiftCapsLock ? kShiftCapsLock : kShiftNone;

  // The key points of a trace are no letters of the word.
  if (_RN5WordSymbHasFlaggedSymb(info)) {
    RN5SymbWord start = word;
    start.length = static_cast<uint16_t>(typed);
    start.completionLength = 0;
    if (const RN5Status status = _RN5_ReplaceInputByWord(info, &start)) return status;
  }

  const uint32_t before = info->count;
  while (info->count > word.length) {
    std::memset(&info->symbols[--info->count], 0, sizeof(RN5SymbRecord));
  }
  while (info->count < word.length) {
    const uint32_t index = info->count;
    core::AppendExplicitSymbol(info, word.symbols[index], shiftState);
    for (RN5LingChange* module : info->modules) {
      if (module) module->symbolLocked[index] = 1;
    }
  }
  for (uint32_t i = 0; i < word.length; ++i) info->symbols[i].lockedSymbol = word.symbols[i];

  info->symbols[word.length - 1].wordMark = kMarkLockedWord;
  const uint32_t typedEnd = std::max(typed, before);
  if (word.completionLength != 0 && word.completionLength < word.length && before < word.length) {
    info->symbols[typedEnd - 1].wordMark = kMarkLockedWord;
  }
  _RN5_WordSymbMarkAllLingsChanged(info);
  return kRn5Ok;
}

RN5Status RN5LockWord(RN5WordSymbInfo* info, const RN5SymbWord* word) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (!word) return kRn5NullArgument;
  if (word->length == 0 || word->length > kMaxInputSymbols || word->completionLength > kMaxInputSymbols) {
    return kRn5OutOfRange;
  }
  if (std::any_of(word->symbols, word->symbols + word->length, IsRefusedFunctionKey)) return kRn5SymbolNotAllowed;
  return core::LockInput(info, *word);
}

RN5Status RN5GetExactWord(RN5WordSymbInfo* info, RN5SymbWord* word, RN5ConvertSymbol convert, void* argument) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (!word) return kRn5NullArgument;
  word->length = word->completionLength = 0;
  if (info->count == 0) {
    if (info->reselectWord.length == 0) return kRn5NoWord;
    *word = info->reselectWord;
    word->completionLength = word->length;
  } else {
    uint32_t locked = info->count;
    while (locked > 0 && info->symbols[locked - 1].wordMark == kMarkNone) --locked;

    uint16_t length = 0;
    for (uint32_t i = 0; i < info->count; ++i) {
      const RN5SymbRecord& symbol = info->symbols[i];
      const RN5SymbAlt& first = symbol.alternatives[0];
      if (i < locked) {
        word->symbols[length++] = symbol.lockedSymbol;
        continue;
      }
      if (symbol.trace != 0 || first.kindDiffers == kNoExactForm) return kRn5NoWord;
      if (symbol.kind == kKeyString) {
        for (uint32_t form = 0; form < first.formCount && length < kMaxInputSymbols; ++form) {
          word->symbols[length++] = first.lower[form];
        }
      } else if (length < kMaxInputSymbols) {
        word->symbols[length++] = symbol.shiftState == kShiftNone ? first.lower[0] : first.upper[0];
      }
    }
    word->length = length;
  }
  if (convert) {
    for (uint32_t i = 0; i < word->length; ++i) convert(argument, &word->symbols[i]);
  }
  return kRn5Ok;
}

// ---- Questions ----

uint8_t _RN5WordSymbHasFlaggedSymb(const RN5WordSymbInfo* info) {
  if (_RN5_WordSymbBasicCheck(info) != kRn5Ok) return 0;
  return std::any_of(info->symbols, info->symbols + info->count, [](const RN5SymbRecord& s) { return s.trace != 0; });
}

uint8_t _RN5WordSymbHasAltInput(const RN5WordSymbInfo* info) {
  if (_RN5_WordSymbBasicCheck(info) != kRn5Ok) return 0;
  return std::any_of(info->symbols, info->symbols + info->count, [info](const RN5SymbRecord& s) {
    return s.inputKind == kInputRegional || HasOtherLetter(s, info->locale);
  });
}

uint8_t _RN5WordSymbAllPlain(const RN5WordSymbInfo* info) {
  if (_RN5_WordSymbBasicCheck(info) != kRn5Ok) return 0;
  return std::all_of(info->symbols, info->symbols + info->count, [info](const RN5SymbRecord& s) {
    return s.trace == 0 &&
           (s.inputKind == kInputKey || (s.inputKind == kInputReserved && !HasOtherLetter(s, info->locale)));
  });
}
