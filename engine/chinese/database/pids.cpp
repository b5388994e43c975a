// Readings: from characters to pids, from spellings to ranges of pids, and back.
#include "engine/chinese/database/pids.h"

#include <algorithm>

#include "base/halving.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// With both scripts in a database, a record packs two numbers: the lower nine bits are the index
// of the matching record in the other script's list, the bits above are the syllable's code
// without its last bit. Record 0x1403 gives counterpart 3 and code 20.
constexpr uint32_t kCrossBits = 9;

bool HasBothScripts(const RN5CPLdbSlot& slot) { return slot.tables.pinyin != 0 && slot.tables.bopomofo != 0; }

// The syllable's code without the number of its counterpart.
uint32_t BinOf(const RN5CPLdbSlot& slot, uint32_t record) {
  // The shift back by one leaves 0 as the lowest bit and puts the code on the scale of the values
  // it is searched with. With a single script the record is the code itself.
  return HasBothScripts(slot) ? record >> kCrossBits << 1 : record;
}
uint32_t CounterpartOf(uint32_t record) { return record & ((1u << kCrossBits) - 1); }

const uint32_t* Records(const RN5CPLdbSlot& slot, bool bopomofo) {
  return bopomofo ? slot.bopomofoRecords : slot.pinyinRecords;
}
uint32_t RecordCount(const RN5CPLdbSlot& slot, bool bopomofo) {
  return bopomofo ? slot.bopomofoCount : slot.pinyinCount;
}

// The syllable that owns an ordinary reading, numbered in the script that orders them; -1 for any other reading.
int32_t SyllableOf(const RN5CPLdbSlot& slot, uint16_t pid) {
  // Bopomofo orders the pids whenever the database has it, so the result is an index into that
  // list and into pidStarts, not into the pinyin records.
  const uint32_t count = RecordCount(slot, slot.tables.bopomofo != 0);
  if (pid >= slot.regularPids || count == 0) return -1;
  // Asked for every character of every learned phrase at each key press, and no branch of this search can be predicted:
  // the halves are chosen by arithmetic.
  const uint16_t* start = slot.pidStarts;
  // Narrows down to the last start that isn't above the pid, so a syllable without readings is
  // passed over. With starts 0, 4, 4, 9 and pid 4 the steps go to index 1, then 2, whose range 4
  // to 9 holds the pid.
  for (uint32_t left = count; left > 1;) {
    const uint32_t half = left / 2;
    start += start[half] <= pid ? half : 0;
    left -= half;
  }
  // The search also stops somewhere for a pid outside every range, hence both bounds. Reading
  // start[1] for the last syllable means that pidStarts has one entry more than there are records.
  return *start <= pid && pid < start[1] ? static_cast<int32_t>(start - slot.pidStarts) : -1;
}

// In a range, start to exactEnd are readings of the whole syllable and exactEnd to partialEnd
// those of longer ones. False means that nothing was added: the range was empty, already covered,
// or there was no room.
bool AddRange(RN5CPFilterPosition* position, const RN5CPPidRange& range) {
  if (range.start >= range.partialEnd) return false;
  // A known range must also cover the exact part, or exact matches would be lost as mere
  // beginnings. After {10, 20, 20} the range {12, 12, 18} is dropped; after {10, 10, 20} the range
  // {12, 18, 18} is still added.
  for (uint32_t i = 0; i < position->count; ++i) {
    const RN5CPPidRange& known = position->ranges[i];
    if (known.start <= range.start && known.partialEnd >= range.partialEnd &&
        (range.exactEnd == range.start || known.exactEnd >= range.exactEnd)) {
      return false;
    }
  }
  if (position->count == kCpFilterRanges) return false;
  position->ranges[position->count++] = range;
  return true;
}

// Adds the readings of a set of syllables, one range for each run of neighbours.
uint32_t AddRuns(const RN5CPLdbSlot& slot, uint16_t* syllables, uint32_t count, bool exact,
                 RN5CPFilterPosition* position) {
  // Sorts the caller's array in place, since neighbours and duplicates can only be joined when
  // they stand together. Syllables 7, 3, 4, 4 become the runs 3 to 4 and 7.
  std::sort(syllables, syllables + count);
  uint32_t added = 0;
  for (uint32_t i = 0; i < count;) {
    const uint32_t first = syllables[i];
    uint32_t last = first;
    while (i < count && syllables[i] <= last + 1) last = syllables[i++];
    const uint16_t start = slot.pidStarts[first];
    const uint16_t end = slot.pidStarts[last + 1];
    // Without `exact` the exact part is empty, so all these readings count as beginnings. Ranges
    // that AddRange turns away aren't counted.
    added += AddRange(position, {start, exact ? end : start, end});
  }
  return added;
}

}  // namespace

// ---- One reading ----

uint16_t RN5_CP_PidToChar(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  // The characters lie behind a head of six bytes, two bytes for each pid.
  if (pid < db.totalPids) return RN5_CP_LdbReadWord(ling, slot, db.tables.pidToChar + 6 + 2 * pid);
  if (ling->inputMode != kCpStroke || pid == kCpNoPid || db.tables.stroke == 0) return 0;
  // Component ids follow the last pid without a gap: the pid equal to totalPids is the first
  // component, the next one the second.
  return static_cast<uint16_t>(db.stroke.firstComponent + (pid - db.totalPids));
}

uint8_t RN5_CP_FreqLookup(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  // Component ids have no frequency, and neither has any pid when the table is absent; both give
  // 0.
  if (pid >= db.totalPids || db.tables.frequency == 0) return 0;
  return RN5_CP_LdbReadByte(ling, slot, db.tables.frequency + 2 + pid);
}

uint8_t RN5_CP_ToneLookup(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  return pid < db.totalPids && db.tables.tone != 0 ? RN5_CP_LdbReadByte(ling, slot, db.tables.tone + pid) : uint8_t{0};
}

// ---- Characters and ids ----

const RN5CPCharPids& RN5_CP_CharToPids(RN5CPLingInfo* ling, uint32_t slot, uint16_t character) {
  // The cache holds one character, and the result refers to it: a later call for another character
  // or slot overwrites what the caller still holds. Copy the readings if they must outlive such a
  // call.
  RN5CPCharPids& known = ling->charCache;
  if (known.character == character && known.slot == slot && character != 0) return known;
  known = {};
  // The key is stored before the search, so a character that isn't found is remembered too, with
  // count 0.
  known.character = character;
  known.slot = static_cast<uint8_t>(slot);
  const RN5CPLdbSlot& db = *ling->slots[slot];
  if (db.tables.pidsByChar == 0 || character == 0) return known;

  // The table lists pids in the order of their characters and doesn't hold the characters. Each
  // comparison therefore takes two reads: the pid at that place, then its character.
  const auto pidAt = [&](uint32_t i) { return RN5_CP_LdbReadWord(ling, slot, db.tables.pidsByChar + 2 * i); };
  const auto charAt = [&](uint32_t i) {
    return RN5_CP_LdbReadWord(ling, slot, db.tables.pidToChar + 6 + 2 * pidAt(i));
  };
  const uint32_t first = SortedPlace(0, db.totalPids, character, charAt);
  // Readings of one character are neighbours in this table. Those beyond kCpMaxReadings are left
  // out.
  for (uint32_t i = first; i < db.totalPids && known.count < kCpMaxReadings && charAt(i) == character; ++i) {
    known.pids[known.count++] = pidAt(i);
  }
  return known;
}

RN5CPIdMap::RN5CPIdMap(const RN5CPLingInfo* ling, uint32_t slot, RN5CPIdDirection direction) {
  const RN5CPLdbTables& tables = ling->slots[slot]->tables;
  const uint32_t table = direction == kCpPidToStroke ? tables.pidToStroke : tables.strokeToPid;
  if (table != 0) table_ = LdbImage(ling, slot).from(table);
  entries_ = table_.be16(0);
}

uint32_t RN5_CP_LookupID(const RN5CPLingInfo* ling, uint16_t* out, uint16_t id, uint32_t slot, uint32_t capacity,
                         RN5CPIdDirection direction) {
  // Sets up a map for a single question. For many ids of one slot and direction, keep one
  // RN5CPIdMap instead.
  return RN5CPIdMap(ling, slot, direction).find(id, out, capacity);
}

bool RN5_CP_IsComponentStrokeId(const RN5CPLingInfo* ling, uint32_t slot, uint16_t strokeId) {
  uint16_t pid = 0;
  // Room for one pid is enough, as only the first decides. This is the way back from
  // RN5_CP_ComponentStrokeId, which places components from totalPids on.
  return RN5_CP_LookupID(ling, &pid, strokeId, slot, 1, kCpStrokeToPid) != 0 && pid >= ling->slots[slot]->totalPids;
}

// ---- Syllables ----

bool RN5_CP_SyllableSearch(const RN5CPLdbSlot& slot, bool bopomofo, uint32_t mask, uint32_t value, uint32_t* first,
                           uint32_t* end) {
  const uint32_t* records = Records(slot, bopomofo);
  const uint32_t* recordsEnd = records + RecordCount(slot, bopomofo);
  // The mask applies to the code alone, never to the counterpart's number. Masked codes must still
  // ascend over the records, otherwise both searches below go astray.
  const auto masked = [&](uint32_t record) { return BinOf(slot, record) & mask; };
  const uint32_t* low = std::partition_point(records, recordsEnd, [&](uint32_t r) { return masked(r) < value; });
  // From `low` on no masked code is below the value, so the equal ones come first. With no match
  // both results are the place where one would stand.
  const uint32_t* high = std::partition_point(low, recordsEnd, [&](uint32_t r) { return masked(r) == value; });
  *first = static_cast<uint32_t>(low - records);
  *end = static_cast<uint32_t>(high - records);
  return low != high;
}

bool RN5_CP_SyllableToPidRange(const RN5CPLingInfo* ling, uint32_t slot, const uint8_t* codes, uint32_t count,
                               bool partial, RN5CPPidRange* range) {
  *range = {};
  const RN5CPLdbSlot& db = *ling->slots[slot];
  const bool bopomofo = db.tables.bopomofo != 0;
  // The codes are read in the script that orders the pids, because only there do neighbouring
  // syllables have neighbouring pids.
  const RN5CPBin bin = bopomofo ? BopomofoBin(codes, count) : PinyinBin(codes, count);
  if (bin.value == kCpNoBin) return false;
  uint32_t first = 0;
  uint32_t end = 0;
  // kCpNoBin has two uses here: above it marks codes that form no syllable, here it is the mask
  // for the whole code.
  const bool whole = RN5_CP_SyllableSearch(db, bopomofo, kCpNoBin, bin.value, &first, &end);
  if (whole) *range = {db.pidStarts[first], db.pidStarts[end], db.pidStarts[end]};
  // From here on the result is true even if nothing begins with these codes. The range is then
  // empty, and AddRange refuses it.
  if (!partial) return whole;
  if (RN5_CP_SyllableSearch(db, bopomofo, bin.mask, bin.value, &first, &end)) {
    // Without a whole match the exact part is empty; with one, start and exactEnd stay and only
    // partialEnd moves. With starts 0, 5, 9, 14, a whole match on record 0 and beginnings on 0 to
    // 2, the range is {0, 5, 14}.
    if (!whole) range->start = range->exactEnd = db.pidStarts[first];
    range->partialEnd = db.pidStarts[end];
  }
  return true;
}

uint32_t RN5_CP_PinyinSylToBidRanges(const RN5CPLingInfo* ling, uint32_t slot, const uint8_t* codes, uint32_t count,
                                     bool partial, RN5CPFilterPosition* position) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  const RN5CPBin bin = PinyinBin(codes, count);
  if (bin.value == kCpNoBin) return 0;
  uint16_t syllables[kCpMaxSyllables];
  uint32_t first = 0;
  uint32_t end = 0;
  // Pinyin neighbours may lie far apart in the bopomofo order, so their counterparts are gathered
  // first and AddRuns joins them into ranges.
  const auto collect = [&](uint32_t from, uint32_t to) {
    uint32_t found = 0;
    for (uint32_t i = from; i < to; ++i) {
      const uint32_t counterpart = CounterpartOf(db.pinyinRecords[i]);
      // Numbers beyond the bopomofo list are skipped, since AddRuns uses them as indexes into
      // pidStarts.
      if (counterpart < db.bopomofoCount) syllables[found++] = static_cast<uint16_t>(counterpart);
    }
    return found;
  };
  uint32_t added = 0;
  uint32_t exactEnd = 0;
  if (RN5_CP_SyllableSearch(db, false, kCpNoBin, bin.value, &first, &end)) {
    added += AddRuns(db, syllables, collect(first, end), true, position);
    exactEnd = end;
  }
  if (partial && RN5_CP_SyllableSearch(db, false, bin.mask, bin.value, &first, &end)) {
    // Starts behind the whole matches, which were added as exact above and would otherwise be
    // offered again as beginnings.
    added += AddRuns(db, syllables, collect(std::max(first, exactEnd), end), false, position);
  }
  return added;
}

uint32_t RN5_CP_AddSyllableRanges(const RN5CPLingInfo* ling, uint32_t slot, const uint8_t* codes, uint32_t count,
                                  bool partial, RN5CPFilterPosition* position) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  // The count is tested first because codes[0] can't be read from an empty spelling.
  if (count != 0 && HasBothScripts(db) && IsPinyinStart(codes[0])) {
    return RN5_CP_PinyinSylToBidRanges(ling, slot, codes, count, partial, position);
  }
  RN5CPPidRange range;
  return RN5_CP_SyllableToPidRange(ling, slot, codes, count, partial, &range) && AddRange(position, range) ? 1 : 0;
}

uint16_t RN5_CP_SyllableToPidOfChar(RN5CPLingInfo* ling, uint32_t slot, uint16_t character, const uint8_t* codes,
                                    uint32_t count) {
  RN5CPFilterPosition position;
  position.count = 0;
  // Whole syllables only, so exactEnd is the bound to test below.
  RN5_CP_AddSyllableRanges(ling, slot, codes, count, false, &position);
  const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, slot, character);
  // Readings form the outer loop, so their order decides and not that of the ranges: if two fit,
  // the one listed first wins.
  for (uint32_t i = 0; i < readings.count; ++i) {
    for (uint32_t r = 0; r < position.count; ++r) {
      const RN5CPPidRange& range = position.ranges[r];
      if (readings.pids[i] >= range.start && readings.pids[i] < range.exactEnd) return readings.pids[i];
    }
  }
  return kCpNoPid;
}

uint32_t RN5_CP_PidToNativeSyllable(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid, uint8_t* codes) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  const int32_t syllable = SyllableOf(db, pid);
  if (syllable < 0) return 0;
  return db.tables.bopomofo != 0 ? BopomofoFromBin(BinOf(db, db.bopomofoRecords[syllable]), codes)
                                 : PinyinFromBin(BinOf(db, db.pinyinRecords[syllable]), codes);
}

uint32_t RN5_CP_PidBidToSyllable(const RN5CPLingInfo* ling, uint32_t slot, uint16_t pid, uint8_t* codes) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  if (ling->inputMode == kCpBopomofo || !HasBothScripts(db)) return RN5_CP_PidToNativeSyllable(ling, slot, pid, codes);
  const int32_t syllable = SyllableOf(db, pid);
  if (syllable < 0) return 0;
  // Goes from the pid to its bopomofo record and over the counterpart to pinyin. A number outside
  // the pinyin list means no spelling.
  const uint32_t counterpart = CounterpartOf(db.bopomofoRecords[syllable]);
  return counterpart < db.pinyinCount ? PinyinFromBin(BinOf(db, db.pinyinRecords[counterpart]), codes) : 0;
}

void RN5_CP_PidBidToSpelling(const RN5CPLingInfo* ling, uint32_t slot, const uint16_t* pids, uint32_t count,
                             RN5CPSpell* out) {
  out->count = 0;
  for (uint32_t i = 0; i < count; ++i) {
    uint8_t syllable[8];
    const uint32_t length = RN5_CP_PidBidToSyllable(ling, slot, pids[i], syllable);
    // All or nothing: a reading without syllable or a spelling that is too long empties the
    // result, so that nobody takes part of a phrase for the whole.
    if (length == 0 || out->count + length > kCpMaxSpell) {
      out->count = 0;
      return;
    }
    std::copy_n(syllable, length, out->codes + out->count);
    out->count = static_cast<uint8_t>(out->count + length);
  }
}

void RN5_CP_PidsToTypedSpelling(const RN5CPLingInfo* ling, const uint16_t* pids, uint32_t count, RN5CPSpell* out) {
  RN5_CP_PidBidToSpelling(ling, 0, pids, count, out);
  if (ling->inputMode != kCpDoublePinyin || out->count == 0) return;
  // The conversion writes to `out`, so its input has to be a copy. If it fails, the count is set
  // to 0 and no pinyin is left over.
  const RN5CPSpell pinyin = *out;
  if (!RN5_CP_PinyinSpellToDoublePinyinSpell(pinyin.codes, pinyin.count, out)) out->count = 0;
}
