// Characters: their spellings and Cangjie codes, their other script, and conversions of whole phrases to ids.
#include "engine/chinese/database/chars.h"

#include <algorithm>

#include "base/halving.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/spelling/spell.h"

namespace {

constexpr uint32_t kCangjieLetters = 5;
constexpr uint32_t kCangjieRecord = 7;

// The pairs are sorted by their first character.
void Convert(const RN5CPLingInfo* ling, uint32_t pairs, uint32_t pairCount, uint16_t* chars, uint32_t count) {
  const auto charAt = [&](uint32_t pair) { return RN5_CP_LdbReadWord(ling, 0, pairs + 4 * pair); };
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t pair = FindSorted(0, pairCount, chars[i], charAt);
    if (pair == pairCount) continue;
    // A pair cut off by the end of the image has no second half.
    if (const uint16_t other = RN5_CP_LdbReadWord(ling, 0, pairs + 4 * pair + 2); other != 0) chars[i] = other;
  }
}

// The character of a Cangjie record, through its stroke id.
uint16_t CharOfCangjieRecord(const RN5CPLingInfo* ling, uint32_t record) {
  const uint32_t at = ling->slots[0]->tables.cangjie + ling->cangjie.codes + kCangjieRecord * record;
  uint16_t pid = 0;
  const uint16_t strokeId = RN5_CP_LdbReadWord(ling, 0, at + kCangjieLetters);
  return RN5_CP_LookupID(ling, &pid, strokeId, 0, 1, kCpStrokeToPid) != 0 ? RN5_CP_PidToChar(ling, 0, pid)
                                                                          : uint16_t{0};
}

// Appends the main tone and then the others that the reading admits.
void AppendTones(uint8_t toneByte, RN5CPSpell* spell) {
  const uint32_t mainTone = toneByte >> 5;
  if (mainTone >= 1 && mainTone <= 5) {
    spell->codes[spell->count++] = static_cast<uint8_t>(kCpFirstTone + mainTone - 1);
  }
  for (uint32_t tone = 1; tone <= 5; ++tone) {
    if (tone != mainTone && (toneByte >> (tone - 1) & 1) != 0) {
      spell->codes[spell->count++] = static_cast<uint8_t>(kCpFirstTone + tone - 1);
    }
  }
}

// The place of an id in its set, or the set's count.
uint32_t FindName(const RN5CPLingInfo* ling, const RN5CPNameSet& names, uint16_t id) {
  return FindSorted(0, names.count, id, [&](uint32_t i) { return RN5_CP_LdbReadWord(ling, 0, names.ids + 2 * i); });
}

}  // namespace

// ---- Names ----

// Where readings have ids of their own, a second set by stroke id follows the first.
RN5CPNameSet RN5_CP_NamesOf(const RN5CPLingInfo* ling) {
  const RN5CPLdbSlot& db = *ling->slots[0];
  if (db.tables.names == 0) return {};
  const uint32_t count = RN5_CP_LdbReadWord(ling, 0, db.tables.names);
  const RN5CPNameSet first = {db.tables.names + 2, count, HasPhoneticTable(db)};
  if (IsPhonetic(ling->inputMode) || !first.byPid) return first;
  const uint32_t second = first.ids + 3 * count;
  return {second + 2, RN5_CP_LdbReadWord(ling, 0, second), false};
}

uint8_t RN5_CP_GetNameCharFreq(const RN5CPLingInfo* ling, uint16_t id) {
  const RN5CPNameSet names = RN5_CP_NamesOf(ling);
  const uint32_t found = FindName(ling, names, id);
  return found == names.count ? uint8_t{0} : RN5_CP_LdbReadByte(ling, 0, names.ids + 2 * names.count + found);
}

bool IsCommonNameCharacter(const RN5CPLingInfo* ling, uint16_t id) {
  const RN5CPNameSet names = RN5_CP_NamesOf(ling);
  return FindName(ling, names, id) != names.count;
}

// ---- Calls ----

RN5Status RN5CPGetCharSpell(RN5CPLingInfo* ling, uint16_t character, uint32_t reading, bool withTones,
                            RN5CPExternalSpell* out) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (!IsPhonetic(ling->inputMode)) return kRn5NoTableForMode;
  const bool doublePinyin = ling->inputMode == kCpDoublePinyin;
  if (out == nullptr || (withTones && doublePinyin)) return kRn5OutOfRange;
  RN5CPCharPids readings = RN5_CP_CharToPids(ling, 0, character);
  if (reading >= readings.count) return kRn5NotInDatabase;
  if (HasOption(ling, kCpOptionNameInput)) {
    std::stable_partition(readings.pids, readings.pids + readings.count,
                          [&](uint16_t pid) { return IsCommonNameCharacter(ling, pid); });
  }
  const uint16_t pid = readings.pids[reading];
  RN5CPSpell spell = {};
  spell.count = static_cast<uint8_t>(RN5_CP_PidBidToSyllable(ling, 0, pid, spell.codes));
  if (spell.count == 0) return kRn5NotInDatabase;
  if (withTones) AppendTones(RN5_CP_ToneLookup(ling, 0, pid), &spell);
  if (doublePinyin) {
    const RN5CPSpell pinyin = spell;
    if (!RN5_CP_PinyinSpellToDoublePinyinSpell(pinyin.codes, pinyin.count, &spell)) return kRn5NotInDatabase;
  }
  RN5_CP_ToExternalSpellInfo(ling, spell.codes, spell.count, out);
  return kRn5Ok;
}

RN5Status RN5CPGetCharCangJieCode(RN5CPLingInfo* ling, uint16_t character, uint8_t* code, uint32_t* length,
                                  uint32_t index) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (code == nullptr || length == nullptr) return kRn5OutOfRange;
  const uint32_t table = ling->slots[0]->tables.cangjie;
  if (table == 0) return kRn5NoCangjieTable;
  if (ling->inputMode != kCpCangjie && ling->inputMode != kCpQuickCangjie) return kRn5NoTableForMode;

  const RN5CPCangjieHead& head = ling->cangjie;
  const auto recordAt = [&](uint32_t i) { return RN5_CP_LdbReadWord(ling, 0, table + head.charIndex + 2 * i); };
  const auto charAt = [&](uint32_t i) { return CharOfCangjieRecord(ling, recordAt(i)); };
  const uint32_t first = SortedPlace(0, head.codeCount, character, charAt);
  uint32_t end = first;
  while (end < head.codeCount && charAt(end) == character) ++end;
  if (index >= end - first) return kRn5NotInDatabase;
  const uint32_t record = recordAt(first + index);
  if (record >= head.codeCount) return kRn5IndexPastEnd;

  const uint32_t letters = table + head.codes + kCangjieRecord * record;
  uint32_t count = 0;
  while (count < kCangjieLetters && RN5_CP_LdbReadByte(ling, 0, letters + count) != 0) ++count;
  if (*length < count) return kRn5BufferTooSmall;
  for (uint32_t i = 0; i < count; ++i) code[i] = RN5_CP_LdbReadByte(ling, 0, letters + i);
  *length = count;
  return kRn5Ok;
}

RN5Status RN5CPSimplifiedToTraditional(RN5CPLingInfo* ling, uint16_t* chars, uint32_t count) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (chars == nullptr) return kRn5OutOfRange;
  Convert(ling, ling->variants.simplified, ling->variants.simplifiedCount, chars, count);
  return kRn5Ok;
}

RN5Status RN5CPTraditionalToSimplified(RN5CPLingInfo* ling, uint16_t* chars, uint32_t count) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (chars == nullptr) return kRn5OutOfRange;
  Convert(ling, ling->variants.traditional, ling->variants.traditionalCount, chars, count);
  return kRn5Ok;
}

// ---- Phrases to ids and back ----

bool RN5_CP_CategoryPidsToMain(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, const uint16_t* pids,
                               uint32_t count, uint16_t* out) {
  bool all = true;
  for (uint32_t i = 0; i < count; ++i) {
    uint8_t syllable[8];
    const uint32_t length = RN5_CP_PidBidToSyllable(ling, slot, pids[i], syllable);
    out[i] = length != 0 ? RN5_CP_SyllableToPidOfChar(ling, 0, chars[i], syllable, length) : kCpNoPid;
    all &= out[i] != kCpNoPid;
  }
  return all;
}

bool RN5_CP_CharsToStrokeIds(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count, uint16_t* out) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  for (uint32_t i = 0; i < count; ++i) {
    const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, slot, chars[i]);
    if (readings.count == 0 || IsAlternatePid(db, readings.pids[0]) ||
        RN5_CP_LookupID(ling, out + i, readings.pids[0], slot, 1, kCpPidToStroke) == 0) {
      return false;
    }
  }
  return true;
}

void RN5_CP_IdsToChars(const RN5CPLingInfo* ling, uint32_t slot, const uint16_t* ids, uint32_t count, bool strokeIds,
                       uint16_t* out) {
  for (uint32_t i = 0; i < count; ++i) {
    uint16_t pid = ids[i];
    const bool found = !strokeIds || RN5_CP_LookupID(ling, &pid, ids[i], slot, 1, kCpStrokeToPid) != 0;
    out[i] = found ? RN5_CP_PidToChar(ling, slot, pid) : uint16_t{0};
  }
}

RN5Status RN5_CP_CharsWithSpellToIds(RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count, const uint8_t* codes,
                                     uint32_t codeCount, uint16_t* pids, uint16_t* strokeIds) {
  const uint8_t* end = codes + codeCount;
  for (uint32_t i = 0; i < count; ++i) {
    if (codeCount == 0) {
      const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, 0, chars[i]);
      pids[i] = readings.count != 0 ? readings.pids[0] : kCpNoPid;
    } else {
      if (codes == end || !IsSyllableStart(*codes)) return kRn5OutOfRange;
      const uint32_t length = 1 + RN5_CP_FirstSyllableLength(codes + 1, static_cast<uint32_t>(end - codes) - 1, true);
      pids[i] = RN5_CP_SyllableToPidOfChar(ling, 0, chars[i], codes, length);
      codes = std::find_if(codes + length, end, IsSyllableStart);
    }
    if (pids[i] == kCpNoPid) return kRn5OutOfRange;
  }
  if (strokeIds != nullptr && !RN5_CP_CharsToStrokeIds(ling, 0, chars, count, strokeIds)) return kRn5OutOfRange;
  return codes == end ? kRn5Ok : kRn5OutOfRange;
}

void RN5_CP_CharsToFirstIds(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count, uint16_t* out) {
  for (uint32_t i = 0; i < count; ++i) {
    const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, slot, chars[i]);
    out[i] = readings.count != 0 ? readings.pids[0] : kCpNoPid;
    if (readings.count != 0 && !IsPhonetic(ling->inputMode) &&
        RN5_CP_LookupID(ling, out + i, readings.pids[0], slot, 1, kCpPidToStroke) == 0) {
      out[i] = kCpNoPid;
    }
  }
}
