// Makes phrase filters from spellings and from known characters.
#include "engine/chinese/phrases/make_filter.h"

#include <algorithm>

#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// Turns a spelling or known characters into a phrase filter, which lists for each position the id
// ranges that may stand there. Spellings are cut into syllables, and characters are turned back
// into the syllables of their readings; both go through RN5_CP_SyllableToFilter, which appends the
// ranges of a syllable and of its fuzzy variants. A search for exact characters skips the spelling
// and makes ranges of one id. Each builder resets the filter first and writes its length last, so
// one that fails returns 0 without setting the length.
constexpr uint32_t kMaxStrokeIds = 8;

bool IsSingleInitial(const uint8_t* codes, uint32_t count) { return count == 1 || (count == 2 && codes[1] == 'h'); }

struct Letters {
  uint8_t codes[kCpPinyinSyllable + 1];  // room for an added "h"
  uint32_t count;
};

// "an" and "ang", "en" and "eng", "in" and "ing": the shorter one, searched as a beginning, finds both. 0 when no pair
// that is on joins the syllable's ending, else its length without the "g".
uint32_t SharedFinalLength(uint16_t pairs, const uint8_t* codes, uint32_t count) {
  // "Zhang" and "Zhan" both give 4 when their pair is on; "Zhong" gives 0, as no pair has an "o".
  const uint32_t length = count > 0 && codes[count - 1] == 'g' ? count - 1 : count;
  if (length < 2 || codes[length - 1] != 'n') return 0;
  // A final may be the whole syllable, so its vowel can be the capital that starts it: in "An" the
  // 0x20 turns 'A' into 'a'.
  const uint8_t vowel = static_cast<uint8_t>(codes[length - 2] | 0x20);
  const uint32_t pair = vowel == 'a' ? kCpMohuAnAng : vowel == 'e' ? kCpMohuEnEng : vowel == 'i' ? kCpMohuInIng : 0;
  return (pairs & pair) != 0 ? length : 0;
}

uint32_t SearchVariant(const RN5CPLingInfo* ling, uint32_t slot, const Letters& letters, bool partial, bool countsExact,
                       RN5CPFilterPosition* position) {
  const uint32_t before = position->count;
  const uint32_t added = RN5_CP_AddSyllableRanges(ling, slot, letters.codes, letters.count, partial, position);
  // Only the ranges just added are changed: with the ending cut to "Zhan", "Zhang" would otherwise
  // count as merely begun and not as a full fit.
  for (uint32_t i = before; countsExact && i < position->count; ++i) {
    position->ranges[i].exactEnd = position->ranges[i].partialEnd;
  }
  return added;
}

}  // namespace

// Appends to the position and returns its total, so the ranges of several readings can gather
// there; a caller that starts anew sets the count to 0 first. A syllable that is empty or too long
// leaves the position as it was.
uint32_t RN5_CP_SyllableToFilter(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, uint32_t slot, bool partial,
                                 RN5CPFilterPosition* position) {
  if (count == 0 || count > kCpPinyinSyllable) return position->count;
  // An initial alone also finds the syllables that go on with an "h": they begin with the same letter.
  Letters letters = {};
  std::copy_n(codes, count, letters.codes);
  letters.count = count;
  const uint16_t pairs = IsPinyinStart(codes[0]) ? ActiveMohuPairs(ling) : uint16_t{0};
  const uint32_t shared = SharedFinalLength(pairs, codes, count);
  const bool countsExact = shared != 0;
  // This overrides an exact search: the cut spelling "Zhan" finds "Zhang" only as a beginning.
  if (countsExact) {
    letters.count = shared;
    partial = true;
  }
  SearchVariant(ling, slot, letters, partial, countsExact, position);

  const uint8_t first = codes[0];
  // Variants are made from the typed letter and not from each other: with both pairs on, "Lan"
  // also searches "Nan" and "Ran", but "Nan" doesn't reach "Ran".
  const auto search = [&](uint16_t pair, uint8_t letter, uint8_t other) {
    if ((pairs & pair) == 0 || first != letter) return;
    Letters variant = letters;
    variant.codes[0] = other;
    SearchVariant(ling, slot, variant, partial, countsExact, position);
  };
  const auto searchWithH = [&](uint16_t pair, uint8_t letter) {
    if ((pairs & pair) == 0 || first != letter) return;
    Letters variant = letters;
    // "Zhan" becomes "Zan" and "Zan" becomes "Zhan"; copying from the untouched letters keeps the
    // shift from overwriting what it still has to read.
    if (variant.count > 1 && variant.codes[1] == 'h') {
      std::copy(letters.codes + 2, letters.codes + letters.count, variant.codes + 1);
      --variant.count;
    } else if (variant.count < kCpPinyinSyllable) {
      variant.codes[1] = 'h';
      std::copy(letters.codes + 1, letters.codes + letters.count, variant.codes + 2);
      ++variant.count;
    }
    SearchVariant(ling, slot, variant, partial, countsExact, position);
  };
  searchWithH(kCpMohuZZh, 'Z');
  searchWithH(kCpMohuCCh, 'C');
  searchWithH(kCpMohuSSh, 'S');
  search(kCpMohuNL, 'N', 'L');
  search(kCpMohuNL, 'L', 'N');
  search(kCpMohuRL, 'R', 'L');
  search(kCpMohuRL, 'L', 'R');
  search(kCpMohuFH, 'F', 'H');
  search(kCpMohuFH, 'H', 'F');
  return position->count;
}

uint32_t RN5_CP_SpellToFilter(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, uint32_t slot,
                              bool partialAllowed, bool lastPartial, RN5CPPhraseFilter* filter) {
  RN5_CP_ResetFilter(filter, slot, false);
  if (count == 0 || !IsSyllableStart(codes[0])) return 0;

  uint32_t length = 0;
  for (uint32_t i = 0; i < count;) {
    const uint8_t* syllable = codes + i;
    const bool bopomofo = IsBopomofoStart(codes[i]);
    const uint32_t letters = 1 + RN5_CP_FirstSyllableLength(syllable + 1, count - i - 1, true);
    i += letters;
    bool toned = false;
    bool delimited = false;
    for (; i < count && !IsSyllableStart(codes[i]); ++i) {
      toned |= TonesOf(codes[i]) != 0;
      delimited |= codes[i] == kCpDelimiter || codes[i] == kCpSegmentMark;
    }
    const bool last = i == count;
    bool partial = false;
    if (toned) {
      partial = false;
    } else if (bopomofo) {
      partial = (last && lastPartial && !delimited) || (partialAllowed && letters == 1);
    } else if (!last) {
      partial = partialAllowed && IsSingleInitial(syllable, letters);
    } else {
      // A last "Zh" is no syllable by itself and is searched as a beginning even without
      // lastPartial; a vowel such as "A" can be whole, so it stays exact.
      partial = lastPartial || (!StartsWithVowel(*syllable) && IsSingleInitial(syllable, letters));
    }

    if (length == kCpFilterPositions) return 0;
    RN5CPFilterPosition& position = filter->positions[length];
    position.count = 0;
    // One syllable without ranges fails the whole spelling, since leaving it out would shift the
    // later syllables to wrong positions.
    if (RN5_CP_SyllableToFilter(ling, syllable, letters, slot, partial, &position) == 0) return 0;
    ++length;
  }
  filter->length = static_cast<uint8_t>(length);
  return length;
}

uint32_t RN5_CP_UniPhraseToFilter(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count,
                                  bool strokeIds, RN5CPPhraseFilter* filter) {
  RN5_CP_ResetFilter(filter, slot, strokeIds);
  if (count > kCpFilterPositions) return 0;
  const RN5CPLdbSlot& db = *ling->slots[slot];
  for (uint32_t i = 0; i < count; ++i) {
    const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, slot, chars[i]);
    if (readings.count == 0 || IsAlternatePid(db, readings.pids[0])) return 0;
    uint16_t ids[kCpMaxReadings];
    uint32_t idCount = readings.count;
    if (strokeIds) {
      idCount = RN5_CP_LookupID(ling, ids, readings.pids[0], slot, kMaxStrokeIds, kCpPidToStroke);
      if (idCount == 0) return 0;
    } else {
      std::copy_n(readings.pids, idCount, ids);
    }
    RN5CPFilterPosition& position = filter->positions[i];
    position.count = static_cast<uint8_t>(idCount);
    for (uint32_t r = 0; r < idCount; ++r) {
      // A range stops before its end value, so id 5 becomes {5, 6, 6}: one id that fits exactly
      // and not as a beginning.
      const uint16_t end = static_cast<uint16_t>(ids[r] + 1);
      position.ranges[r] = {ids[r], end, end};
    }
  }
  filter->length = static_cast<uint8_t>(count);
  return count;
}

uint32_t RN5_CP_CharsToSyllableFilter(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count,
                                      RN5CPPhraseFilter* filter) {
  RN5_CP_ResetFilter(filter, slot, false);
  if (count > kCpFilterPositions) return 0;
  for (uint32_t i = 0; i < count; ++i) {
    const RN5CPCharPids readings = RN5_CP_CharToPids(ling, slot, chars[i]);
    RN5CPFilterPosition& position = filter->positions[i];
    position.count = 0;
    // The readings of a character share one position, so a phrase may match by any of them; a
    // reading without a syllable is passed over.
    for (uint32_t r = 0; r < readings.count; ++r) {
      uint8_t codes[8];
      const uint32_t letters = RN5_CP_PidBidToSyllable(ling, slot, readings.pids[r], codes);
      if (letters != 0) RN5_CP_SyllableToFilter(ling, codes, letters, slot, false, &position);
    }
    // A full position may have lost some: better none than a part.
    if (position.count == 0 || position.count == kCpFilterRanges) return 0;
  }
  filter->length = static_cast<uint8_t>(count);
  return count;
}
