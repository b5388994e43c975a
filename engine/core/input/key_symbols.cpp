// Fills a symbol with the characters of the keys that were hit and makes it part of the input.
//
// The symbol is put together beside the buffer: whatever fails on the way leaves the input as it was.

#include "engine/core/buffer/touch_model.h"
#include "engine/core/input/key_event.h"
#include "engine/core/symbols/class.h"

namespace {

using core::KeyEvent;

constexpr uint8_t kWholeWeight = 255;
constexpr uint8_t kStringWeight = 2;

RN5KeyCandidates OnlyKey(const RN5KDBKey& key) {
  RN5KeyCandidates found = {};
  found.count = 1;
  found.keys[0].key = &key;
  found.keys[0].weight = kWholeWeight;
  return found;
}

RN5Status OpenAlternative(RN5SymbRecord* symbol, const RN5KeyCandidate& hit, uint8_t source, RN5SymbAlt** opened) {
  if (symbol->alternativeCount == kMaxAlternatives) return kRn5TooManyAlternatives;
  *opened = &symbol->alternatives[symbol->alternativeCount++];
  (*opened)->weight = hit.weight;
  (*opened)->kindDiffers = hit.kindDiffers;
  (*opened)->source = source;
  return kRn5Ok;
}

RN5Status AddCharsOfKey(const RN5KDBInfo* kdb, const RN5KeyCandidate& hit, uint8_t source, RN5SymbRecord* symbol) {
  const bool shifted = core::ShiftStateOf(kdb->buffer) != kShiftNone && hit.key->shiftedChars.count != 0;
  const uint32_t locale = kdb->buffer->locale;
  RN5SymbAlt* alternative = nullptr;
  for (const uint16_t character : shifted ? hit.key->shiftedChars : hit.key->chars) {
    if (kdb->hooks.acceptsChar && !kdb->hooks.acceptsChar(kdb->hooks.argument, character)) continue;
    if (!alternative || alternative->formCount == kMaxForms) {
      const bool mayContinue = symbol->inputKind != kInputRegional || symbol->kind == kKeySmartPunctuation;
      if (alternative && !mayContinue) return kRn5TooManyForms;
      if (const RN5Status status = OpenAlternative(symbol, hit, source, &alternative)) return status;
    }
    const uint16_t other = RN5SymToOther(character, locale);
    alternative->lower[alternative->formCount] = shifted ? other : character;
    alternative->upper[alternative->formCount] = shifted ? character : other;
    ++alternative->formCount;
  }
  return kRn5Ok;
}

RN5Status AddCharsOfKeys(const RN5KDBInfo* kdb, const RN5KeyCandidates& found, uint8_t source, RN5SymbRecord* symbol) {
  for (uint32_t i = 0; i < found.count && symbol->alternativeCount < kMaxAlternatives; ++i) {
    if (const RN5Status status = AddCharsOfKey(kdb, found.keys[i], source, symbol)) return status;
  }
  return symbol->alternativeCount == 0 ? kRn5NoKey : kRn5Ok;
}

RN5Status StartSymbol(const RN5KDBInfo* kdb, const RN5KeyCandidates& found, RN5SymbRecord* symbol) {
  const RN5KDBKey& best = *found.keys[0].key;
  const bool exact = found.count == 1 && (kdb->mode & (kModeMultitap | kModeDiscrete));
  symbol->inputKind = best.regional && !exact ? kInputRegional : kInputKey;
  symbol->kind = static_cast<uint8_t>(best.kind);
  symbol->key = &best;
  symbol->alternativesChanged = 1;
  return AddCharsOfKeys(kdb, found, kSourceKey, symbol);
}

void NoteKeyboards(const RN5KDBInfo* kdb, RN5SymbRecord* symbol) {
  const RN5KDBPagePair pair = _RN5KDB_GetKdbPagePair(kdb);
  symbol->keyboard = pair.firstNumber;
  symbol->page = pair.firstPage;
  symbol->secondaryKeyboard = pair.secondNumber;
  symbol->secondaryPage = pair.secondPage;
}

void Append(RN5WordSymbInfo* buffer, const RN5SymbRecord& symbol) {
  buffer->symbols[buffer->count] = symbol;
  _RN5_WordSymbMarkSymbolChanged(buffer, buffer->count);
  ++buffer->count;
}

// A string key enters a symbol for each of its characters; the group lets them be removed at once.
void AppendString(const RN5KDBInfo* kdb, const RN5SymbRecord& string) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  uint16_t group = buffer->count ? static_cast<uint16_t>(buffer->symbols[buffer->count - 1].group + 1) : 1;
  if (group == 0) group = 1;
  const RN5SymbAlt& chars = string.alternatives[0];
  for (uint32_t i = 0; i < chars.formCount; ++i) {
    RN5SymbRecord symbol = {};
    symbol.alternatives[0].lower[0] = chars.lower[i];
    symbol.alternatives[0].upper[0] = chars.upper[i];
    symbol.alternatives[0].formCount = 1;
    symbol.alternatives[0].weight = kStringWeight;
    symbol.alternatives[0].source = chars.source;
    symbol.alternativeCount = 1;
    symbol.inputKind = kInputStringKey;
    symbol.kind = string.kind;
    symbol.key = string.key;
    symbol.group = group;
    symbol.tapX = symbol.tapY = kNoPosition;
    symbol.keyId = kNoKey;
    NoteKeyboards(kdb, &symbol);
    Append(buffer, symbol);
  }
}

RN5Status Commit(const RN5KDBInfo* kdb, const KeyEvent& event, RN5SymbRecord* symbol) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  if (event.again && buffer->count == 0) return kRn5Failed;
  const uint32_t kept = buffer->count - (event.again ? 1 : 0);
  const bool isString = symbol->kind == kKeyString;
  if (kept + (isString ? symbol->alternatives[0].formCount : 1) > kMaxInputSymbols) return kRn5InputFull;
  buffer->count = static_cast<uint8_t>(kept);
  if (isString) {
    AppendString(kdb, *symbol);
    return kRn5Ok;
  }
  symbol->shiftState = core::ShiftStateOf(buffer);
  symbol->tapX = event.isKey ? kNoPosition : static_cast<uint16_t>(event.tap.x);
  symbol->tapY = event.isKey ? kNoPosition : static_cast<uint16_t>(event.tap.y);
  symbol->keyId = event.isKey ? event.keyId : kNoKey;
  NoteKeyboards(kdb, symbol);
  Append(buffer, *symbol);
  buffer->nextShiftState = symbol->shiftState;
  if (!(kdb->mode & kModeMultitap)) buffer->inputFlags &= ~uint32_t{kFlagShift};
  return kRn5Ok;
}

// The keys of the current page that an event means.
RN5Status FindKeys(RN5KDBInfo* kdb, const KeyEvent& event, RN5KeyCandidates* found) {
  if (!event.isKey) return _RN5KDB_FindTapCandidates(kdb, event.tap, found);
  const RN5KDBKey* key = FindKeyById(kdb, event.keyId);
  if (!IsLiveKey(key)) return kRn5IndexPastEnd;
  *found = OnlyKey(*key);
  return kRn5Ok;
}

const RN5KDBKey* KeyHit(const RN5KDBInfo* kdb, const KeyEvent& event) {
  return event.isKey ? FindKeyById(kdb, event.keyId) : core::KeyAt(*kdb->currentPage, event.tap.x, event.tap.y);
}

bool TakeFunctionKey(const RN5KDBKey* key, uint16_t* functionKey) {
  if (!IsLiveKey(key) || key->kind != kKeyFunction) return false;
  *functionKey = key->chars.units[0];
  return true;
}

// What typing on does to the input, once it is sure that a symbol follows. Traces did it already.
void AcceptBefore(RN5KDBInfo* kdb, const KeyEvent& event, const RN5KDBKey* key) {
  if (event.tap.replay || event.again) return;
  const bool punctuation = key && (key->kind == kKeyPunctuation || key->kind == kKeySmartPunctuation);
  _RN5_ApplyPendingCase(kdb->buffer, event.acceptIndex, punctuation, !event.tap.hasDirection());
}

// The same event on the other keyboard adds what the keys mean there. Its characters are a help: a failure, or more
// of them than fit, costs no more than the rest of them.
void AddSecondKeyboard(RN5KDBInfo* kdb, const KeyEvent& event, const RN5KDBPagePair& pair, RN5SymbRecord* symbol) {
  RN5KeyCandidates found;
  if (_RN5KDB_ReadPage(kdb, pair.secondNumber, pair.secondPage, nullptr) == kRn5Ok &&
      FindKeys(kdb, event, &found) == kRn5Ok) {
    AddCharsOfKeys(kdb, found, kSourceSecondary, symbol);
  }
  _RN5KDB_ReadPage(kdb, pair.firstNumber, pair.firstPage, nullptr);
}

}  // namespace

const RN5KDBKey* core::KeyAt(const RN5KDBPage& page, uint32_t x, uint32_t y) {
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    if (page.keys[i].rect.contains(x, y)) return &page.keys[i];
  }
  return nullptr;
}

RN5Status core::FindTappedKey(RN5KDBInfo* kdb, const RN5TapRecord& tap, const RN5KDBKey** key) {
  *key = _RN5_WordSymbHasActiveBuffer(kdb->buffer) ? nullptr : KeyAt(*kdb->currentPage, tap.x, tap.y);
  if (*key) return kRn5Ok;
  RN5KeyCandidates found;
  if (const RN5Status status = _RN5KDB_FindTapCandidates(kdb, tap, &found)) return status;
  *key = found.keys[0].key;
  return kRn5Ok;
}

RN5Status core::AddAmbiguousSymbol(RN5KDBInfo* kdb, const KeyEvent& event, uint16_t* functionKey) {
  const RN5KDBPagePair pair = _RN5KDB_GetKdbPagePair(kdb);
  if (const RN5Status status = _RN5KDB_ReadPage(kdb, pair.firstNumber, pair.firstPage, nullptr)) return status;

  RN5KeyCandidates found;
  const RN5KDBKey* hit = KeyHit(kdb, event);
  if (!hit) {  // beside all keys, a tap means the nearest one, if any
    if (const RN5Status status = FindKeys(kdb, event, &found)) return status;
    hit = found.keys[0].key;
  }
  if (!event.tap.replay && TakeFunctionKey(hit, functionKey)) return kRn5Ok;
  AcceptBefore(kdb, event, hit);

  if (const RN5Status status = FindKeys(kdb, event, &found)) return status;
  if (TakeFunctionKey(found.keys[0].key, functionKey)) return kRn5Ok;

  RN5SymbRecord symbol = {};
  if (const RN5Status status = StartSymbol(kdb, found, &symbol)) return status;
  if (pair.secondNumber != 0 && symbol.kind != kKeyString) AddSecondKeyboard(kdb, event, pair, &symbol);
  return Commit(kdb, event, &symbol);
}

RN5Status core::AddSymbolOfKey(RN5KDBInfo* kdb, const KeyEvent& event, const RN5KDBKey& key, uint16_t* functionKey) {
  if (TakeFunctionKey(&key, functionKey)) return kRn5Ok;
  AcceptBefore(kdb, event, &key);
  RN5SymbRecord symbol = {};
  if (const RN5Status status = StartSymbol(kdb, OnlyKey(key), &symbol)) return status;
  return Commit(kdb, event, &symbol);
}

void core::JoinLastSymbol(const RN5KDBInfo* kdb, const RN5KDBKey& key, uint8_t weight) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  if (buffer->count == 0 || !IsLiveKey(&key) || key.kind == kKeyFunction || key.kind == kKeyString) return;
  RN5SymbRecord& last = buffer->symbols[buffer->count - 1];
  for (uint32_t i = 0; i < last.alternativeCount; ++i) {
    const RN5SymbAlt& known = last.alternatives[i];
    if (known.lower[0] == key.chars.units[0] || known.upper[0] == key.chars.units[0]) return;
  }
  RN5KeyCandidate hit = {};
  hit.key = &key;
  hit.weight = weight;
  hit.kindDiffers = key.kind != last.kind;
  AddCharsOfKey(kdb, hit, kSourceKey, &last);
  last.alternativesChanged = 1;
  _RN5_WordSymbMarkSymbolChanged(buffer, buffer->count - 1);
}
