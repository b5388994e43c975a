// Shortcuts from the inside: the user's entries and those of the language database's list, read the same way.
#pragma once

#include "base/bytes.h"
#include "engine/alpha/learned/word_ring.h"

struct RN5AWSubstitution {
  uint32_t number;  // in the database's list
  uint32_t shortcutLength;
  uint32_t substitutionLength;
  uint16_t shortcut[kAwMaxWord];
  uint16_t substitution[kAwMaxWord];
};

inline bool UsesSubstitutions(const RN5AWLingCmnInfo* cmn) {
  return cmn->asdbData && (cmn->options.enabledDatabases & kAwAutoSubstitutions) != 0;
}

// Whether the entry is that of a shortcut, typed in any case.
bool IsEntryOf(const RN5AWLingInfo* ling, const RN5AWSubstitution& entry, const uint16_t* shortcut, uint32_t length);

// ---- The user's entries ----

// The bound buffer; false when there is none.
WordRing UserSubstitutions(RN5AWLingInfo* ling);
uint32_t UserSubstitutionCount(const WordRing& ring);
// False for free space.
bool ReadSubstitution(const WordRing& ring, const RingRecord& record, RN5AWSubstitution* entry);
bool FindUserSubstitution(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, RN5AWSubstitution* entry);

// ---- The entries of the database's list that the user left in force ----

// One bit for each entry of a language. The first 256 can be taken out; entries behind them have no bit and always
// hold.
constexpr uint32_t kRemovableSubstitutions = 256;
struct RN5AWSubstitutionState {
  uint32_t language;  // 0: the slot is free
  uint16_t count;     // of entries that have a bit
  uint16_t inForce;
  uint8_t bits[kRemovableSubstitutions / 8];
};
static_assert(sizeof(RN5AWSubstitutionState) == 40);
constexpr uint32_t kSubstitutionLanguages = 10;

// Slot `index` as it lies in the user's buffer.
RN5AWSubstitutionState SubstitutionStateAt(const WordRing& ring, uint32_t index);
// What is kept for a language; false when nothing is.
bool FindSubstitutionState(RN5AWLingInfo* ling, uint32_t language, RN5AWSubstitutionState* state);
// Stores it in the language's slot, in a free one, or in that of the language used longest ago.
void KeepSubstitutionState(RN5AWLingInfo* ling, const RN5AWSubstitutionState& state);

// Walks the list of the database in force.
class LdbSubstitutions {
 public:
  explicit LdbSubstitutions(RN5AWLingInfo* ling);
  // Entries that the user took out are passed over.
  bool next(RN5AWSubstitution* entry);

 private:
  bool read(RN5AWSubstitution* entry);
  bool readWord(uint16_t* symbols, uint32_t* length);

  Bytes image_;
  uint32_t at_;
  uint32_t end_;
  uint32_t number_ = 0;
  uint32_t count_;
  bool hasState_;
  RN5AWSubstitutionState state_;
};
// Makes sure that the entries of a list that was just found have bits.
void KeepListedBits(RN5AWLingInfo* ling);
bool FindLdbSubstitution(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, RN5AWSubstitution* entry);

// The length of a shortcut of the language's list, else 0. Writes the list's form of it over the symbols.
uint32_t _RN5AWLdbAutoSubstFindShortcut(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbols, uint32_t length,
                                        uint8_t exactCase);
