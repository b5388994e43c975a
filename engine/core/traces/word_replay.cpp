/*
 * Rebuilds the input symbols of a word that is already written. If the history knows the word in
 * its context, its logged keys or the logged path of its one trace are replayed on the keyboard
 * they came from; otherwise, or when that fails, the word is entered character by character.
 * Helper objects switch keyboard and geometry and put them back on every return, while the
 * outermost function looks after the mode, the input flags and the reselect marks.
 */
#include "engine/core/traces/word_replay.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/core/buffer/input_log.h"
#include "engine/core/input/key_input.h"
#include "engine/core/symbols/class.h"
#include "engine/core/traces/trace_input.h"

namespace {

// Logged positions are layout units, so the keyboard has the layout's own size and place meanwhile.
class LayoutGeometry {
 public:
  explicit LayoutGeometry(RN5KDBInfo* kdb)
      : kdb_(kdb), x_(kdb->offsetX), y_(kdb->offsetY), width_(kdb->screenWidth), height_(kdb->screenHeight) {
    // ScreenScale takes a size of 0 as a scale of 1, so logged places are read as they stand.
    kdb->offsetX = kdb->offsetY = kdb->screenWidth = kdb->screenHeight = 0;
  }
  ~LayoutGeometry() {
    kdb_->offsetX = x_;
    kdb_->offsetY = y_;
    kdb_->screenWidth = width_;
    kdb_->screenHeight = height_;
  }
  LayoutGeometry(const LayoutGeometry&) = delete;

 private:
  RN5KDBInfo* kdb_;
  uint16_t x_, y_, width_, height_;
};

// A place or a key's number means something only on the keyboard that it was noted on.
class KeyboardOf {
 public:
  KeyboardOf(RN5KDBInfo* kdb, const RN5LoggedKey& key)
      : kdb_(kdb), own_{kdb->primaryNumber, kdb->primaryPage, kdb->secondaryNumber, kdb->secondaryPage} {
    const RN5KDBPagePair shown = _RN5KDB_GetKdbPagePair(kdb);
    const bool isShown = key.keyboard == shown.firstNumber && key.page == shown.firstPage;
    changed_ = key.keyboard != 0 && !isShown;  // explicit symbols have none
    if (changed_) status = RN5KDB_SetKdbNum(kdb, key.keyboard, key.page, key.secondaryKeyboard, key.secondaryPage);
  }
  ~KeyboardOf() {
    // This runs after a failed switch too, since `changed_` is set before the attempt.
    if (changed_) {
      RN5KDB_SetKdbNum(kdb_, own_.firstNumber, own_.firstPage, own_.secondNumber, own_.secondPage);
    }
  }
  KeyboardOf(const KeyboardOf&) = delete;

  RN5Status status = kRn5Ok;

 private:
  RN5KDBInfo* kdb_;
  RN5KDBPagePair own_;
  bool changed_;
};

void Shift(RN5WordSymbInfo* buffer, uint32_t shiftState) {
  buffer->inputFlags &= ~uint32_t{kFlagShift | kFlagCapsLock};
  if (shiftState == kShiftOnce) buffer->inputFlags |= kFlagShift;
  if (shiftState == kShiftCapsLock) buffer->inputFlags |= kFlagCapsLock;
}

RN5Status ReplayKey(RN5KDBInfo* kdb, const RN5LoggedKey& key) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  const uint32_t before = buffer->count;
  uint16_t functionKey = 0;
  RN5Status status = kRn5Ok;
  Shift(buffer, key.shiftState);
  if (key.inputKind == kInputMultitap) {  // the letter was settled by pressing on
    status = RN5AddExplicitSymb(buffer, key.symbol, 0, key.shiftState, kAcceptDefault);
  } else if (key.tapX != kNoPosition) {
    RN5TapRecord tap;
    tap.x = key.tapX;
    tap.y = key.tapY;
    status = _RN5KDB_ProcessPosition(kdb, tap, kAcceptDefault, &functionKey);
  } else if (key.keyId != kNoKey) {
    status = RN5KDB_ProcessKey(kdb, key.keyId, 0, kAcceptDefault, &functionKey);
  } else {
    status = RN5AddExplicitSymb(buffer, key.symbol, 0, key.shiftState, kAcceptDefault);
  }
  // A call may succeed without adding a symbol, as for a function key, but symbols[before] below
  // needs one.
  if (status == kRn5Ok && buffer->count == before) status = kRn5NoKey;
  if (status != kRn5Ok) return status;
  buffer->symbols[before].lockedSymbol = key.lockedSymbol;
  buffer->symbols[before].wordMark = key.wordMark;
  return kRn5Ok;
}

RN5Status ReplayTrace(RN5KDBInfo* kdb, const RN5InputLogSlot* slot, const RN5InputLogSlot* end) {
  uint32_t points[2 * kMaxStoredTracePoints];
  uint32_t count = 0;
  for (; slot != end; ++slot) {
    if (slot->kind != kLogTraceSegment) continue;
    const RN5LoggedTrace piece = ReadSlot<RN5LoggedTrace>(*slot);
    // Pieces are joined in the order of the log; a piece's own count and the total are both held
    // to the size of their arrays.
    for (uint32_t i = 0; i < std::min<uint32_t>(piece.count, kLoggedPoints) && count < kMaxStoredTracePoints; ++i) {
      points[2 * count] = piece.points[i][0];
      points[2 * count++ + 1] = piece.points[i][1];
    }
  }
  uint16_t functionKey = 0;
  const RN5Status status = RN5KDB_ProcessTrace(kdb, points, count, nullptr, kAcceptDefault, &functionKey);
  // RN5KDB_ProcessTrace accepts an empty path without adding a symbol. Here that is a failure, so
  // that the word gets entered by its characters. The count is telling because the caller has
  // cleared the buffer.
  return status == kRn5Ok && kdb->buffer->count == 0 ? kRn5NoKey : status;
}

// Words of keys, and words of one trace. What was put together of both can't be told apart again.
RN5Status _RN5KDB_ReplayStoredTrace(RN5KDBInfo* kdb, const RN5WordHistoryEntry& entry) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  const RN5InputLogSlot* const first = buffer->inputLog + entry.firstSlot;
  const RN5InputLogSlot* const end = first + entry.slotCount;
  if (entry.slotCount == 0 || first->kind != kLogKey) return kRn5Failed;  // it was foretold, not typed
  RN5ClearAllSymbs(buffer);
  buffer->secondaryActive = entry.language;
  const RN5LoggedKey start = ReadLoggedKey(*first);
  // Declared before `geometry` and so destroyed after it: the keyboard is switched, there and
  // back, with its real size and place and not with zeros.
  const KeyboardOf keyboard(kdb, start);
  if (keyboard.status != kRn5Ok) return keyboard.status;
  const LayoutGeometry geometry(kdb);
  // The first slot sets the rule: each key must share its trace number, keyboard and page. Keys of
  // traces 0, 0, 3 fail at the third with two already entered; EnterWord then clears these before
  // it starts.
  for (const RN5InputLogSlot* slot = first; slot != end && slot->kind == kLogKey; ++slot) {
    const RN5LoggedKey key = ReadLoggedKey(*slot);
    if (key.trace != start.trace || key.keyboard != start.keyboard || key.page != start.page) return kRn5Failed;
    // The symbols of a trace come from its path below, not one by one.
    if (key.trace != 0) continue;
    if (const RN5Status status = ReplayKey(kdb, key)) return status;
  }
  return start.trace != 0 ? ReplayTrace(kdb, first, end) : kRn5Ok;
}

// The characters that stand together in a symbol keep together; the one that is meant goes first.
void PutFirst(RN5SymbRecord* symbol, uint16_t character) {
  RN5SymbAlt& own = symbol->alternatives[0];
  // The caller has checked index 0. Both cases swap together, so a lower form keeps its upper one:
  // with a, b, c and c wanted, the order becomes c, b, a.
  for (uint32_t i = 1; i < std::min<uint32_t>(own.formCount, kMaxForms); ++i) {
    if (own.lower[i] != character && own.upper[i] != character) continue;
    std::swap(own.lower[0], own.lower[i]);
    std::swap(own.upper[0], own.upper[i]);
    return;
  }
}

RN5Status EnterCharacter(RN5KDBInfo* kdb, uint16_t character) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  const uint32_t before = buffer->count;
  const uint32_t shiftState = RN5SymIsUpper(character, buffer->locale) ? kShiftOnce : kShiftNone;
  Shift(buffer, shiftState);
  // Two attempts, with firstCharOnly set and then without; only kRn5NoKey leads on to the next.
  // When neither finds a key, or a function key is hit, the character becomes an explicit symbol.
  for (const uint8_t firstCharOnly : {uint8_t{1}, uint8_t{0}}) {
    uint16_t functionKey = 0;
    const RN5Status status = RN5KDB_ProcessKeyBySymbol(kdb, character, 0, kAcceptDefault, &functionKey, firstCharOnly);
    if (status == kRn5NoKey) continue;
    if (status != kRn5Ok) return status;
    if (buffer->count == before) break;  // a function key
    RN5SymbRecord& symbol = buffer->symbols[before];
    const RN5SymbAlt& own = symbol.alternatives[0];
    if (own.lower[0] != character && own.upper[0] != character) PutFirst(&symbol, character);
    return kRn5Ok;
  }
  return RN5AddExplicitSymb(buffer, character, 0, shiftState, kAcceptDefault);
}

RN5Status EnterWord(RN5KDBInfo* kdb, const uint16_t* word, uint32_t length) {
  RN5ClearAllSymbs(kdb->buffer);
  for (uint32_t i = 0; i < length; ++i) {
    const uint16_t character = WithoutSyllableMark(word[i], kdb->buffer->locale);
    if (const RN5Status status = EnterCharacter(kdb, character)) return status;
  }
  return kRn5Ok;
}

}  // namespace

RN5Status _RN5KDB_ReprocessForReselect(RN5KDBInfo* kdb, const uint16_t* word, uint32_t length, uint32_t contextHash,
                                       uint16_t* entry) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!word || !entry) return kRn5NullArgument;
  *entry = kNoHistoryEntry;
  RN5WordSymbInfo* buffer = kdb->buffer;
  kdb->lastEvent = {};
  if (kdb->hooks.keyboardChanged) kdb->hooks.keyboardChanged(kdb->hooks.argument);
  // The saved mode lacks kModeMultitapPending, so an unfinished key sequence isn't resumed.
  // Restoring it also undoes the ambiguous mode that a failed trace leaves.
  const uint32_t mode = kdb->mode & ~uint32_t{kModeMultitapPending};
  // Shift rewrites the shift bits for each key, so the flags are put back at the end.
  const uint32_t flags = buffer->inputFlags;
  kdb->mode = (mode & ~uint32_t{kModeMultitap}) | kModeAmbiguous;

  const RN5WordHistoryEntry* known = FindCommittedWord(buffer, Hash(word, length), contextHash);
  if (known && _RN5KDB_ReplayStoredTrace(kdb, *known) == kRn5Ok) {
    *entry = static_cast<uint16_t>(known - buffer->history);
  }
  // `entry` is set only after a complete replay, so kNoHistoryEntry covers an unknown word and a
  // failed replay alike.
  const RN5Status status = *entry == kNoHistoryEntry ? EnterWord(kdb, word, length) : kRn5Ok;
  kdb->mode = mode;
  buffer->inputFlags = flags;
  // Marked last, because both ways of entering the word begin by clearing the symbols; a failure
  // sets no marks.
  if (status == kRn5Ok) buffer->reselect.takenBack = buffer->reselect.active = buffer->reselect.locked = 1;
  return status;
}
