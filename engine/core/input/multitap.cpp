// Multitap: a key pressed again and again cycles through its characters in the last symbol.

#include <algorithm>

#include "engine/core/input/key_event.h"
#include "engine/core/input/key_input.h"
#include "engine/core/symbols/class.h"

namespace {

using core::KeyEvent;

constexpr uint8_t kWholeWeight = 255;

RN5Status FindPressedKey(RN5KDBInfo* kdb, const KeyEvent& event, const RN5KDBKey** key) {
  if (!event.isKey) return core::FindTappedKey(kdb, event.tap, key);
  *key = FindKeyById(kdb, event.keyId);
  return IsLiveKey(*key) ? kRn5Ok : kRn5IndexPastEnd;
}

void AddDistinct(uint16_t symbol, uint16_t* chars, uint32_t* count) {
  if (*count < kMaxMultitapChars && std::find(chars, chars + *count, symbol) == chars + *count) {
    chars[(*count)++] = symbol;
  }
}

void CollectRawChars(const RN5SymbRecord& symbol, RN5KDBMultitap* multitap) {
  multitap->rawCount = 0;
  for (uint32_t i = 0; i < symbol.alternativeCount; ++i) {
    const RN5SymbAlt& alternative = symbol.alternatives[i];
    for (uint32_t form = 0; form < alternative.formCount; ++form) {
      AddDistinct(alternative.lower[form], multitap->raw, &multitap->rawCount);
    }
  }
}

uint16_t ToCase(const RN5KDBInfo* kdb, uint16_t symbol, uint32_t shiftState) {
  const uint32_t locale = kdb->buffer->locale;
  return shiftState == kShiftNone ? RN5SymToLower(symbol, locale) : RN5SymToUpper(symbol, locale);
}

uint16_t Convert(const RN5KDBInfo* kdb, uint16_t symbol) {
  if (kdb->convertSymbol) kdb->convertSymbol(kdb->convertArgument, &symbol);
  return symbol;
}

void BuildSequence(RN5KDBInfo* kdb, const RN5KDBKey& key, uint32_t shiftState) {
  RN5KDBMultitap& multitap = kdb->multitap;
  multitap.count = 0;
  multitap.shiftState = shiftState;
  const auto add = [&](uint16_t symbol) { AddDistinct(Convert(kdb, symbol), multitap.sequence, &multitap.count); };
  if (key.multitapChars.count == 0) {
    for (uint32_t i = 0; i < multitap.rawCount; ++i) add(ToCase(kdb, multitap.raw[i], shiftState));
    return;
  }
  const bool shifted = shiftState != kShiftNone && key.shiftedMultitapChars.count != 0;
  for (uint16_t symbol : shifted ? key.shiftedMultitapChars : key.multitapChars) {
    if (!shifted) symbol = ToCase(kdb, symbol, shiftState);
    if (kdb->hooks.acceptsChar && !kdb->hooks.acceptsChar(kdb->hooks.argument, symbol)) continue;
    add(symbol);
  }
}

void AddMultitapForm(RN5SymbRecord* symbol, uint16_t lower, uint16_t upper) {
  RN5SymbAlt* alternative = &symbol->alternatives[symbol->alternativeCount - 1];
  if (alternative->formCount == kMaxForms) {
    if (symbol->alternativeCount == kMaxAlternatives) return;
    alternative = &symbol->alternatives[symbol->alternativeCount++];
    alternative->weight = kWholeWeight;
  }
  alternative->lower[alternative->formCount] = lower;
  alternative->upper[alternative->formCount++] = upper;
}

// The symbol now is one character, however the key is shifted; words still match it in either case.
void RewriteLastSymbol(RN5KDBInfo* kdb, const KeyEvent& event, uint32_t shiftState) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  const uint32_t locale = buffer->locale;
  const RN5KDBMultitap& multitap = kdb->multitap;
  const uint16_t chosen = multitap.sequence[multitap.index];
  RN5SymbRecord& last = buffer->symbols[buffer->count - 1];

  const RN5SymbRecord before = last;
  last = {};
  last.key = before.key;
  last.kind = before.kind;
  last.keyboard = before.keyboard;
  last.page = before.page;
  last.secondaryKeyboard = before.secondaryKeyboard;
  last.secondaryPage = before.secondaryPage;
  last.inputKind = kInputMultitap;
  last.shiftState = shiftState;
  last.explicitSymbol = 1;
  last.alternativesChanged = 1;
  last.tapX = event.isKey ? kNoPosition : static_cast<uint16_t>(event.tap.x);
  last.tapY = event.isKey ? kNoPosition : static_cast<uint16_t>(event.tap.y);
  last.keyId = event.isKey ? event.keyId : kNoKey;

  last.alternativeCount = 1;
  last.alternatives[0].weight = kWholeWeight;
  AddMultitapForm(&last, chosen, chosen);
  AddMultitapForm(&last, RN5SymToLower(chosen, locale), RN5SymToUpper(chosen, locale));
  for (uint32_t i = 0; i < multitap.rawCount; ++i) {
    const uint16_t raw = multitap.raw[i];
    const bool sameLetter = RN5SymToLower(raw, locale) == RN5SymToLower(chosen, locale);
    if (sameLetter || Convert(kdb, ToCase(kdb, raw, shiftState)) != chosen) continue;
    AddMultitapForm(&last, RN5SymToLower(raw, locale), RN5SymToUpper(raw, locale));
  }
  _RN5_WordSymbMarkSymbolChanged(buffer, buffer->count - 1);
}

void EndSequence(RN5KDBInfo* kdb) {
  kdb->mode &= ~uint32_t{kModeMultitapPending};
  kdb->buffer->inputFlags &= ~uint32_t{kFlagShift};
}

}  // namespace

bool _RN5KDB_IsKeyPending(const RN5KDBInfo* kdb) {
  const RN5WordSymbInfo* buffer = kdb->buffer;
  const RN5KDBMultitap& multitap = kdb->multitap;
  if (!core::IsMultitapPending(kdb) || buffer->count == 0 || buffer->count != multitap.inputLength) return false;
  const RN5SymbRecord& last = buffer->symbols[buffer->count - 1];  // of another keyboard, maybe
  return last.inputKind == kInputMultitap && last.alternatives[0].lower[0] == multitap.sequence[multitap.index];
}

RN5Status core::MultitapStep(RN5KDBInfo* kdb, const KeyEvent& event, uint16_t* functionKey) {
  const RN5KDBPagePair pair = _RN5KDB_GetKdbPagePair(kdb);
  if (const RN5Status status = _RN5KDB_ReadPage(kdb, pair.firstNumber, pair.firstPage, nullptr)) return status;
  const RN5KDBKey* key = nullptr;
  if (const RN5Status status = FindPressedKey(kdb, event, &key)) return status;

  RN5WordSymbInfo* buffer = kdb->buffer;
  RN5KDBMultitap& multitap = kdb->multitap;
  const bool stands = _RN5KDB_IsKeyPending(kdb);
  const bool sameKey = multitap.key == key->chars.units[0];
  const bool isNew = event.again || !stands || !sameKey;
  if (isNew) {
    // Shift was meant for the symbol that this key finishes.
    if (stands && !sameKey) buffer->inputFlags &= ~uint32_t{kFlagShift};
    kdb->mode &= ~uint32_t{kModeMultitapPending};
    const RN5Status status = AddSymbolOfKey(kdb, event, *key, functionKey);
    // A string stands as it is.
    if (status != kRn5Ok || *functionKey != 0 || key->kind == kKeyString) return status;
  }
  RN5SymbRecord& last = buffer->symbols[buffer->count - 1];
  if (isNew) CollectRawChars(last, &multitap);

  const uint32_t shiftState = ShiftStateOf(buffer);
  last.shiftState = buffer->nextShiftState = shiftState;
  if (isNew || shiftState != multitap.shiftState) BuildSequence(kdb, *key, shiftState);
  if (multitap.count == 0) return kRn5Ok;  // the key has no character of its own to cycle through

  multitap.index = isNew ? 0 : (multitap.index + 1) % multitap.count;
  multitap.key = key->chars.units[0];
  multitap.inputLength = buffer->count;
  RewriteLastSymbol(kdb, event, shiftState);
  if (!event.again) {
    kdb->mode |= kModeMultitapPending;
    if (kdb->request) {
      const RN5KDBRequest request = {kRequestMultitap, 0, 0, kdb->callerData};
      kdb->request(kdb, kRn5Ok, &request);
    }
  }
  if (multitap.count == 1) EndSequence(kdb);
  return kRn5Ok;
}

RN5Status RN5KDB_TimeOut(RN5KDBInfo* kdb) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  EndSequence(kdb);
  return kRn5Ok;
}

RN5Status RN5KDB_GetMultiTapSequence(RN5KDBInfo* kdb, uint16_t* chars, uint32_t capacity, uint32_t* count,
                                     uint32_t* index) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!chars || !count || !index) return kRn5NullArgument;
  if (capacity < kMaxMultitapChars) return kRn5BufferTooSmall;
  const RN5KDBMultitap& multitap = kdb->multitap;
  std::copy(multitap.sequence, multitap.sequence + multitap.count, chars);
  *count = multitap.count;
  *index = multitap.index;
  return kRn5Ok;
}
