#include "engine/core/input/key_input.h"

#include <algorithm>
#include <iterator>

#include "base/hash.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/input/key_event.h"
#include "engine/core/symbols/class.h"

namespace {

using core::KeyEvent;

uint32_t HashOfLastSymbol(const RN5WordSymbInfo* buffer) {
  if (buffer->count == 0) return 0;
  const RN5SymbRecord& last = buffer->symbols[buffer->count - 1];
  uint32_t hash = 0;
  for (uint32_t i = 0; i < last.alternativeCount; ++i) {
    hash = Hash(last.alternatives[i].lower, last.alternatives[i].formCount, hash);
  }
  return hash;
}

RN5Status Enter(RN5KDBInfo* kdb, const KeyEvent& event, uint16_t* functionKey) {
  if (kdb->mode & kModeAmbiguous) {
    kdb->mode &= ~uint32_t{kModeMultitapPending};
    return core::AddAmbiguousSymbol(kdb, event, functionKey);
  }
  if (kdb->mode & kModeMultitap) return core::MultitapStep(kdb, event, functionKey);
  return kRn5NoInputMode;
}

KeyEvent LastEvent(const RN5KDBInfo* kdb) {
  KeyEvent event = {};
  event.isKey = kdb->lastEvent.isKey;
  event.keyId = kdb->lastEvent.key;
  event.tap.x = kdb->lastEvent.x;
  event.tap.y = kdb->lastEvent.y;
  event.acceptIndex = kAcceptDefault;
  return event;
}

// An input that nobody types by chance shows which keyboard it was typed on.
void ShowVersionOnRequest(RN5KDBInfo* kdb) {
  constexpr uint32_t kRequestLength = 32;
  constexpr char16_t kRequest[] = {'k', 'd', 'b', 'v'};
  RN5WordSymbInfo* buffer = kdb->buffer;
  if (buffer->count != kRequestLength) return;
  for (uint32_t i = 0; i < kRequestLength; ++i) {
    if (buffer->symbols[i].alternatives[0].lower[0] != kRequest[i % std::size(kRequest)]) return;
  }
  uint32_t length = 0;
  if (RN5KDB_GetKdbVersion(kdb, buffer->keyboardText, kKeyboardTextSize, &length) != kRn5Ok) length = 0;
  buffer->keyboardTextLength = static_cast<uint16_t>(length);
}

RN5Status Process(RN5KDBInfo* kdb, const KeyEvent& event, uint16_t* functionKey) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  if (kdb->hooks.keyboardChanged) kdb->hooks.keyboardChanged(kdb->hooks.argument);
  kdb->lastEvent = {};
  kdb->lastEvent.isKey = event.isKey;
  kdb->lastEvent.key = event.keyId;
  kdb->lastEvent.x = event.tap.x;
  kdb->lastEvent.y = event.tap.y;

  if (const RN5Status status = Enter(kdb, event, functionKey)) return status;
  if (*functionKey != 0) return kRn5Ok;
  if (!core::IsMultitapPending(kdb)) buffer->inputFlags &= ~uint32_t{kFlagShift};
  ShowVersionOnRequest(kdb);
  if (kdb->hooks.acceptsChar) kdb->lastEvent.symbolHash = HashOfLastSymbol(buffer);
  return kRn5Ok;
}

// No key lies further out, and symbols hold 16 bits of a position.
constexpr uint32_t kFarOutside = 0xFFFF;

// Two taps on one spot are one tap for the user, though the finger never comes down twice on the same pixel.
void SnapToLastTap(RN5KDBInfo* kdb, RN5TapRecord* tap) {
  if (kdb->lastTapX == kNoTap) return;
  const int64_t dx = int64_t{tap->x} - kdb->lastTapX;
  const int64_t dy = int64_t{tap->y} - kdb->lastTapY;
  if (dx * dx + dy * dy <= kdb->snapRadiusSquared) {
    tap->x = kdb->lastTapX;
    tap->y = kdb->lastTapY;
  }
}

// The key that has the character first, else the last one that has it at all.
const RN5KDBKey* FindKeyWith(const RN5KDBPage& page, uint16_t symbol, bool firstCharOnly) {
  const RN5KDBKey* found = nullptr;
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBKey& key = page.keys[i];
    if (!IsLiveKey(&key)) continue;
    if (key.chars.units[0] == symbol) return &key;
    if (!firstCharOnly && std::find(key.chars.begin(), key.chars.end(), symbol) != key.chars.end()) found = &key;
  }
  return found;
}

const RN5KDBKey* FindKeyInEitherCase(const RN5KDBInfo* kdb, uint16_t symbol, bool firstCharOnly) {
  const uint32_t locale = kdb->buffer->locale;
  const RN5KDBPage& page = *kdb->currentPage;
  const RN5KDBKey* key = FindKeyWith(page, RN5SymToLower(symbol, locale), firstCharOnly);
  return key ? key : FindKeyWith(page, RN5SymToUpper(symbol, locale), firstCharOnly);
}

}  // namespace

RN5Status _RN5KDB_ProcessPosition(RN5KDBInfo* kdb, const RN5TapRecord& tap, uint8_t acceptIndex,
                                  uint16_t* functionKey) {
  KeyEvent event = {};
  event.keyId = kNoKey;
  event.tap = tap;
  event.tap.x = std::min(tap.x, kFarOutside);
  event.tap.y = std::min(tap.y, kFarOutside);
  event.acceptIndex = acceptIndex;
  if (!tap.hasDirection()) SnapToLastTap(kdb, &event.tap);
  kdb->lastTapX = kdb->lastTapY = kNoTap;
  return Process(kdb, event, functionKey);
}

RN5Status RN5KDB_ProcessTap(RN5KDBInfo* kdb, uint32_t screenX, uint32_t screenY, uint32_t time, uint8_t acceptIndex,
                            uint16_t* functionKey) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!functionKey) return kRn5NullArgument;
  *functionKey = 0;
  RN5TapRecord tap;
  tap.x = ScreenToLayoutX(kdb, screenX);
  tap.y = ScreenToLayoutY(kdb, screenY);
  if (const RN5Status status = _RN5KDB_ProcessPosition(kdb, tap, acceptIndex, functionKey)) return status;
  if (*functionKey == 0) _RN5_TypingRhythmEvent(kdb->buffer, kTypingInput, time);
  return kRn5Ok;
}

RN5Status RN5KDB_ProcessKey(RN5KDBInfo* kdb, uint16_t keyId, uint32_t time, uint8_t acceptIndex,
                            uint16_t* functionKey) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!functionKey) return kRn5NullArgument;
  *functionKey = 0;
  KeyEvent event = {};
  event.isKey = true;
  event.keyId = keyId;
  event.acceptIndex = acceptIndex;
  if (const RN5Status status = Process(kdb, event, functionKey)) return status;
  if (*functionKey == 0) _RN5_TypingRhythmEvent(kdb->buffer, kTypingInput, time);
  return kRn5Ok;
}

RN5Status RN5KDB_ProcessKeyBySymbol(RN5KDBInfo* kdb, uint16_t symbol, uint32_t time, uint8_t acceptIndex,
                                    uint16_t* functionKey, uint8_t firstCharOnly) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!functionKey) return kRn5NullArgument;
  *functionKey = 0;
  if (const RN5Status status = _RN5KDB_ReadPage(kdb, kdb->primaryNumber, kdb->primaryPage, nullptr)) return status;
  const RN5KDBKey* key = FindKeyInEitherCase(kdb, symbol, firstCharOnly);
  uint16_t keyId = key ? key->id : kNoKey;
  if (!key && HasSecondaryKeyboard(kdb)) {
    if (_RN5KDB_ReadPage(kdb, kdb->secondaryNumber, kdb->secondaryPage, nullptr) == kRn5Ok) {
      key = FindKeyInEitherCase(kdb, symbol, firstCharOnly);
      if (key) keyId = key->id;
    }
    if (const RN5Status status = _RN5KDB_ReadPage(kdb, kdb->primaryNumber, kdb->primaryPage, nullptr)) return status;
  }
  return key ? RN5KDB_ProcessKey(kdb, keyId, time, acceptIndex, functionKey) : kRn5NoKey;
}

RN5Status RN5KDB_GetKeyPositionByTap(RN5KDBInfo* kdb, uint32_t screenX, uint32_t screenY, RN5KDBKeyPosition* position) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!position) return kRn5NullArgument;
  const RN5KDBPagePair pair = _RN5KDB_GetKdbPagePair(kdb);
  if (const RN5Status status = _RN5KDB_ReadPage(kdb, pair.firstNumber, pair.firstPage, nullptr)) return status;

  const RN5KDBPage& page = *kdb->currentPage;
  RN5TapRecord tap;
  tap.x = kdb->lastTapX = std::min(ScreenToLayoutX(kdb, screenX), kFarOutside);
  tap.y = kdb->lastTapY = std::min(ScreenToLayoutY(kdb, screenY), kFarOutside);
  kdb->snapRadiusSquared =
      page.medianKeyHeight * page.medianKeyHeight / 4 + page.medianKeyWidth * page.medianKeyWidth / 4;

  const RN5KDBKey* key = nullptr;
  if (const RN5Status status = core::FindTappedKey(kdb, tap, &key)) return status;
  *position = KeyPositionOnScreen(kdb, *key);
  return kRn5Ok;
}

RN5Status RN5KDB_PressAgain(RN5KDBInfo* kdb) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  uint16_t functionKey = 0;
  return Process(kdb, LastEvent(kdb), &functionKey);
}

RN5Status RN5KDB_NextDiacritic(RN5KDBInfo* kdb) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (kdb->buffer->count == 0) return kRn5Ok;
  const RN5KDBHooks& hooks = kdb->hooks;
  const uint32_t hash = HashOfLastSymbol(kdb->buffer);
  if (!hooks.diacriticCount || !hooks.nextDiacritic || hash != kdb->lastEvent.symbolHash) return kRn5Failed;

  KeyEvent event = LastEvent(kdb);
  event.again = true;
  for (uint32_t left = hooks.diacriticCount(hooks.argument); left > 0; --left) {
    hooks.nextDiacritic(hooks.argument);
    uint16_t functionKey = 0;
    if (const RN5Status status = Enter(kdb, event, &functionKey)) return status;
    kdb->lastEvent.symbolHash = HashOfLastSymbol(kdb->buffer);
    if (kdb->lastEvent.symbolHash != hash) break;
  }
  return kRn5Ok;
}
