// How committed words were typed, as the buffer remembers them: each word has a run of slots in its input log.
//
// First come the word's keys, one a slot, then the points of its traces. Whoever notes a word may put more behind them.
#pragma once

#include <cstdint>
#include <cstring>

#include "base/bytes.h"
#include "engine/core/buffer/input_symbols.h"

// A key. It fills the slot from the start, the kind of the slot included.
struct RN5LoggedKey {
  uint8_t slotKind;
  uint8_t zeros[3];
  Le32 inputKind;
  uint8_t keyKind;
  Le32 shiftState;
  uint8_t wordMark;
  uint8_t zero;
  uint8_t trace;
  uint8_t keyPoint;
  uint8_t explicitSymbol;
  Le16 tapX, tapY;
  Le16 keyId;
  Le32 keyboard;
  Le32 secondaryKeyboard;
  Le16 page, secondaryPage;
  Le16 symbol;
  Le16 lockedSymbol;
};
static_assert(sizeof(RN5LoggedKey) == 40);

constexpr uint32_t kLoggedPoints = 10;
struct RN5LoggedTrace {
  uint8_t count;
  Le16 points[kLoggedPoints][2];  // layout units
};

template <typename Content>
void WriteSlot(RN5InputLogSlot* slot, uint8_t kind, const Content& content) {
  static_assert(sizeof(Content) <= sizeof(slot->data));
  *slot = {};
  slot->kind = kind;
  std::memcpy(slot->data, &content, sizeof(content));
}

template <typename Content>
Content ReadSlot(const RN5InputLogSlot& slot) {
  Content content;
  std::memcpy(&content, slot.data, sizeof(content));
  return content;
}
inline RN5LoggedKey ReadLoggedKey(const RN5InputLogSlot& slot) {
  RN5LoggedKey key;
  std::memcpy(&key, &slot, sizeof(key));
  return key;
}

// The newest entry of the word, rather one that followed the same words; null for a word that isn't remembered.
inline const RN5WordHistoryEntry* FindCommittedWord(const RN5WordSymbInfo* info, uint32_t wordHash,
                                                    uint32_t contextHash) {
  const RN5WordHistoryEntry* found = nullptr;
  for (uint32_t i = 1; i <= kWordHistorySize; ++i) {
    const RN5WordHistoryEntry& entry = info->history[(info->historyHead + kWordHistorySize - i) % kWordHistorySize];
    if (entry.firstSlot == kFreeHistoryEntry || entry.slotCount == 0 || entry.wordHash != wordHash) continue;
    if (entry.contextHash == contextHash) return &entry;
    if (!found) found = &entry;
  }
  return found;
}
