// Candidates, the ranked list that holds them, and the phrases chosen from it.
#pragma once

#include <cstdint>

#include "base/ref.h"
#include "engine/chinese/state/text.h"

// Low four bits of an item's source; the high four are the database slot.
enum RN5CPSource : uint8_t {
  kCpFromDatabase = 1,
  kCpFromCategory = 2,
  kCpFromMaker = 3,
  kCpFromUser = 4,       // a dictionary record of type 0
  kCpFromSelection = 5,  // learned from selections; also: several selections joined
  kCpFromUserAdded = 6,
  kCpFromUserPartial = 7,
  kCpSpecial = 8,  // punctuation, what follows a context, a partial match of another dictionary record
  kCpSentence = 9,
  kCpBilingual = 10,
};
constexpr uint8_t kCpSourceMask = 0x0F;

struct RN5CPSelItem {
  uint16_t score;
  uint16_t chars[kCpMaxPhrase];
  uint16_t pids[kCpMaxPhrase];  // of the main database; stroke ids in the stroke and Cangjie modes
  uint8_t length;               // characters
  uint8_t spell[kCpItemSpell];
  uint8_t spellLength;  // 0: the spelling of the current input
  uint8_t source;
  uint8_t wholeInput;  // choosing it consumes all input
  uint8_t rank;        // second measure: the frequency byte, the larger one when items are joined
};

// Lists of several sizes share this head; RN5CPSelListOf has the room for the items.
struct RN5CPSelList {
  Ref<uint16_t> order;      // display position to slot; offsets count from this head
  Ref<RN5CPSelItem> items;  // by slot
  uint16_t slots;           // room
  uint16_t capacity;        // what may be used of it
  uint16_t count;
  uint16_t stableCount;  // positions below it are neither sorted nor replaced
  uint16_t addAttempts;
  uint16_t lowestScore;  // of the replaceable items, kept while the list is full
  uint16_t lowestSlot;
  uint16_t lowestPosition;  // in the order; no item before it scores as low
  uint8_t seen[8192];       // a bit for each phrase that was stored; some share one
};

template <uint32_t kSlots>
struct RN5CPSelListOf : RN5CPSelList {
  uint16_t orderRoom[kSlots];
  RN5CPSelItem itemRoom[kSlots];
};

constexpr uint32_t kCpMaxSelections = 32;

struct RN5CPSelectionHist {
  RN5CPSelItem items[kCpMaxSelections];
  uint8_t consumed[kCpMaxSelections];  // input symbols up to and including each one
  uint8_t count;
};
