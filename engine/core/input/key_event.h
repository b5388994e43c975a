// One press or tap on its way into the buffer. Shared by the ambiguous and the multitap way.
#pragma once

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/input/tap_search.h"
#include "engine/core/keyboards/keyboard.h"

namespace core {

struct KeyEvent {
  bool isKey;  // pressed by its identifier; else `tap` says where
  uint16_t keyId;
  RN5TapRecord tap;
  uint8_t acceptIndex;
  bool again;  // takes the place of the last symbol; the accepting is done already
};

inline RN5ShiftState ShiftStateOf(const RN5WordSymbInfo* buffer) {
  if (buffer->inputFlags & kFlagCapsLock) return kShiftCapsLock;
  return buffer->inputFlags & kFlagShift ? kShiftOnce : kShiftNone;
}

inline bool IsMultitapPending(const RN5KDBInfo* kdb) { return kdb->mode & kModeMultitapPending; }

// The key of the current page whose rectangle holds a point, or null.
const RN5KDBKey* KeyAt(const RN5KDBPage& page, uint32_t x, uint32_t y);
// The one key that a tap means: the key it lies on, or the likeliest one around. A touch model knows better than the
// rectangles.
RN5Status FindTappedKey(RN5KDBInfo* kdb, const RN5TapRecord& tap, const RN5KDBKey** key);

// Adds a symbol from all keyboards in use, with the neighbours of a tap.
RN5Status AddAmbiguousSymbol(RN5KDBInfo* kdb, const KeyEvent& event, uint16_t* functionKey);
// Adds a symbol from one key of the current page.
RN5Status AddSymbolOfKey(RN5KDBInfo* kdb, const KeyEvent& event, const RN5KDBKey& key, uint16_t* functionKey);

// Lets the last symbol stand for the key's characters, too. A key that is among them already changes nothing.
void JoinLastSymbol(const RN5KDBInfo* kdb, const RN5KDBKey& key, uint8_t weight);

RN5Status MultitapStep(RN5KDBInfo* kdb, const KeyEvent& event, uint16_t* functionKey);

}  // namespace core
