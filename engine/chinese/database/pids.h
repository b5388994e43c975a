// Readings: from characters to pids, from spellings to ranges of pids, and back.
//
// Pids are numbered by syllable, so all readings of a syllable are one range, and a phrase search needs nothing else.
#pragma once

#include "base/bytes.h"
#include "engine/chinese/state/record.h"

// ---- One reading ----

// 0 when there is none. In stroke mode the ids from the total on name components.
uint16_t RN5_CP_PidToChar(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid);
uint8_t RN5_CP_FreqLookup(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid);
// Bits 0 to 4 the tones that the reading admits, bits 5 to 7 its main tone.
uint8_t RN5_CP_ToneLookup(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid);

// Beyond the ordinary readings come the alternate ones, then the rare ones.
inline bool IsAlternatePid(const RN5CPLdbSlot& slot, uint16_t pid) {
  return pid >= slot.regularPids && pid < slot.knownPids;
}

// ---- Characters and ids ----

// All readings of a character, the main one first; `count` is 0 when the database doesn't have it.
const RN5CPCharPids& RN5_CP_CharToPids(RN5CPLingInfo* ling, uint32_t slot, uint16_t character);

enum RN5CPIdDirection : uint32_t { kCpPidToStroke = 0, kCpStrokeToPid = 1 };
// The ids of one kind that belong to those of the other, for whoever asks for many.
class RN5CPIdMap {
 public:
  RN5CPIdMap(const RN5CPLingInfo* ling, uint32_t slot, RN5CPIdDirection direction);
  // Returns how many ids were written, at most `capacity`.
  uint32_t find(uint16_t id, uint16_t* out, uint32_t capacity) const {
    constexpr uint16_t kNone = 0xFFFF;
    constexpr uint16_t kListBit = 0x8000;
    if (id >= entries_ || capacity == 0) return 0;
    const uint16_t entry = table_.be16(2 * (id + 1u));
    if (entry == kNone) return 0;
    if ((entry & kListBit) == 0) {
      out[0] = entry;
      return 1;
    }
    // The last id of a list is marked; without a mark the room ends it.
    uint32_t at = 2 * ((entry & ~kListBit) + 1u + entries_);
    uint32_t count = 0;
    uint16_t value = 0;
    do {
      value = table_.be16(at);
      out[count++] = static_cast<uint16_t>(value & ~kListBit);
      at += 2;
    } while ((value & kListBit) == 0 && count < capacity);
    return count;
  }

 private:
  Bytes table_;
  uint32_t entries_;
};
// Returns how many ids were written, at most `capacity`.
uint32_t RN5_CP_LookupID(const RN5CPLingInfo* ling, uint16_t* out, uint16_t id, uint32_t slot, uint32_t capacity,
                         RN5CPIdDirection direction);
bool RN5_CP_IsComponentStrokeId(const RN5CPLingInfo* ling, uint32_t slot, uint16_t strokeId);

// ---- Syllables ----

// The records whose masked value equals the syllable's code: [first, end). False when there is none.
bool RN5_CP_SyllableSearch(const RN5CPLdbSlot& slot, bool bopomofo, uint32_t mask, uint32_t value, uint32_t* first,
                           uint32_t* end);
// The pids of one syllable, where these are one range: whenever the spelling is of the kind that orders them. False
// unless it is a whole syllable or `partial` is set.
bool RN5_CP_SyllableToPidRange(const RN5CPLingInfo* ling, uint32_t slot, const uint8_t* codes, uint32_t count,
                               bool partial, RN5CPPidRange* range);
// Adds the ranges of a pinyin syllable in a database that is ordered by bopomofo. Returns how many.
uint32_t RN5_CP_PinyinSylToBidRanges(const RN5CPLingInfo* ling, uint32_t slot, const uint8_t* codes, uint32_t count,
                                     bool partial, RN5CPFilterPosition* position);
// Whichever of the two fits. Returns how many ranges were added.
uint32_t RN5_CP_AddSyllableRanges(const RN5CPLingInfo* ling, uint32_t slot, const uint8_t* codes, uint32_t count,
                                  bool partial, RN5CPFilterPosition* position);
// The character's first reading under this syllable, or kCpNoPid.
uint16_t RN5_CP_SyllableToPidOfChar(RN5CPLingInfo* ling, uint32_t slot, uint16_t character, const uint8_t* codes,
                                    uint32_t count);
// The syllable of a reading as codes, at most 6: bopomofo in that mode, else pinyin, as far as the database has it.
// Returns how many, 0 for a reading without syllable.
uint32_t RN5_CP_PidBidToSyllable(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid, uint8_t* codes);
// The same in the script that orders the readings, whatever the mode: bopomofo when the database has it.
uint32_t RN5_CP_PidToNativeSyllable(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid, uint8_t* codes);
// The syllables of several readings in a row, in the script of the mode; count 0 when one has none.
void RN5_CP_PidBidToSpelling(const RN5CPLingInfo* ling, uint32_t slot, const uint16_t* pids, uint32_t count,
                             RN5CPSpell* out);
// Of the main database, in the codes that the mode types: in double pinyin those of its keys.
void RN5_CP_PidsToTypedSpelling(const RN5CPLingInfo* ling, const uint16_t* pids, uint32_t count, RN5CPSpell* out);
