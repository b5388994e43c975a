// What the lattice offers: the best readings of the whole input, and readings of its beginning.
#include "engine/chinese/segments/readings.h"

#include <algorithm>

#include "engine/chinese/segments/paths.h"
#include "engine/chinese/segments/prefix_records.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// The comparison is strict, so a partial path must be better by 1000 or more to go before a
// complete one.
constexpr int32_t kPartialHandicap = 999;
// Prefixes beyond this many in the order are not looked at for groups.
constexpr uint32_t kGroupedPrefixes = 512;

const RN5CSColumn* LastColumn(const RN5CSSbiInfo* sbi) {
  return sbi->columnCount != 0 ? &sbi->columns[sbi->columnCount - 1] : nullptr;
}

// Above 0 when class a leaves class b behind.
int32_t CompareClasses(uint32_t a, uint32_t b) {
  // Class 4 leaves 2 and lower behind but not 3; class 3 leaves only 0 behind; 2 and 1 are alike,
  // and both beat 0. As 4 equals 3 and 3 equals 2, yet 4 beats 2, this can't serve as the order of
  // a sort.
  const int32_t difference = static_cast<int32_t>(a) - static_cast<int32_t>(b);
  const int32_t distance = std::abs(difference);
  if (a == 4 || b == 4) return distance == 1 ? 0 : difference;
  if (a == 3 || b == 3) return distance < 3 ? 0 : difference;
  return a == 0 || b == 0 ? difference : 0;
}

bool OnlyCompletePaths(const RN5CSColumn& column) {
  // Without the test of the count, a list with no complete path could hide the partial ones.
  return column.complete.count != 0 && CompareClasses(column.complete.matchClass, column.partial.matchClass) > 0;
}

uint32_t PathCount(const RN5CSColumn& column) {
  const uint32_t count = column.complete.count + (OnlyCompletePaths(column) ? 0u : column.partial.count);
  // Both lists together can hold more paths than are ever offered, so the sum is capped.
  return std::min(count, kCsPaths);
}

// The paths of both lists by rank; a partial one has to be much better.
uint32_t RN5_CS_InternalGetCandidate(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPath* out) {
  const RN5CSColumn* column = LastColumn(sbi);
  if (column == nullptr || index >= PathCount(*column)) return kCsNone;
  const RN5CSPathList& complete = column->complete;
  const RN5CSPathList& partial = column->partial;
  if (OnlyCompletePaths(*column)) {
    *out = complete.paths[index];
    return kCsComplete;
  }
  // Merges the two ordered lists up to the index. With complete ranks -1000 and -4000 and partial
  // ranks -500 and -1500 the order is -1000, -500, -1500, -4000: the first partial one counts as
  // -1499 and loses to -1000, but beats -4000. The index was checked against the sum of both
  // counts, so neither list is read past its end.
  uint32_t i = 0;
  uint32_t j = 0;
  while (true) {
    const bool takePartial = i == complete.count ||
                             (j < partial.count && Rank(partial.paths[j]) - kPartialHandicap > Rank(complete.paths[i]));
    if (i + j == index) {
      *out = takePartial ? partial.paths[j] : complete.paths[i];
      return takePartial ? kCsPartial : kCsComplete;
    }
    ++(takePartial ? j : i);
  }
}

// Makes a path of one phrase from the prefix. It counts as typed exactly: each code is an exact
// key and none is corrected.
void CopyActivePrefix(const RN5CSActivePrefix& active, RN5CSPath* out) {
  *out = {};
  out->score = active.score;
  out->tapScore = active.tapScore;
  out->spellLength = active.length;
  std::copy_n(active.spell, active.length, out->spell);
  out->slots[0] = active.slots[0];
  out->tries[0] = active.tries[0];
  out->phraseCount = 1;
  out->syllableCount = active.syllableCount;
  out->exactKeys = active.length;
  out->matchClass = kCsWellMatched;
}

}  // namespace

// ---- Readings of the whole input ----

uint32_t RN5_CS_GetCandidateCount(const RN5CSSbiInfo* sbi) {
  const RN5CSColumn* column = LastColumn(sbi);
  if (column == nullptr) return 0;
  // A prefix that isn't among the paths adds one candidate. With the list already full the count
  // stays the same, and the last path is no longer reachable.
  const bool extra = sbi->activePrefix.length != 0 && sbi->activePrefix.position == kCsNotFound;
  return std::min(PathCount(*column) + (extra ? 1 : 0), kCsPaths);
}

uint32_t RN5_CS_GetCandidate(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPath* out) {
  if (index >= RN5_CS_GetCandidateCount(sbi)) return kCsNone;
  const RN5CSActivePrefix& active = sbi->activePrefix;
  if (active.length == 0) return RN5_CS_InternalGetCandidate(sbi, index, out);
  if (index == 0) {
    CopyActivePrefix(active, out);
    return kCsComplete;
  }
  // The active prefix has moved to the front, so the paths before its old place shift by one and
  // it isn't offered twice. With position 2, the indices 1, 2 and 3 give the paths 0, 1 and 3.
  return RN5_CS_InternalGetCandidate(sbi, index <= active.position ? index - 1 : index, out);
}

// Takes the best complete path even where a partial one would go first in RN5_CS_GetCandidate.
uint32_t RN5_CS_GetWholeCandidate(const RN5CSSbiInfo* sbi, RN5CSPath* out) {
  const RN5CSColumn* column = LastColumn(sbi);
  if (column == nullptr || column->complete.count == 0) return kCsNone;
  *out = column->complete.paths[0];
  return kCsComplete;
}

// The index counts only paths without alphabetic phrases. All complete ones go before the partial
// ones here, with no weighing of ranks between the lists.
uint32_t RN5_CS_GetChineseCandidate(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPath* out) {
  const RN5CSColumn* column = LastColumn(sbi);
  if (column == nullptr) return kCsNone;
  for (const RN5CSPathList* list : {&column->complete, &column->partial}) {
    for (uint32_t i = 0; i < list->count; ++i) {
      const RN5CSPath& path = list->paths[i];
      // The order of the two tests matters: the index is counted down only for a path that
      // qualifies.
      if (_RN5_CS_AlphaDigitPhraseCount(sbi->ling, SegmentsOf(path)) != 0 || index-- != 0) continue;
      *out = path;
      return list == &column->complete ? kCsComplete : kCsPartial;
    }
  }
  return kCsNone;
}

// ---- Prefixes ----

uint32_t RN5_CS_GetPrefixCount(const RN5CSSbiInfo* sbi) { return sbi->marker == kRn5InitMarker ? sbi->prefixCount : 0; }

RN5Status RN5_CS_GetPrefix(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPrefix* out) {
  if (sbi->marker != kRn5InitMarker) return kRn5NotInitialised;
  if (index >= sbi->prefixCount) return kRn5IndexPastEnd;
  // The index is a place in the sorted order, not the order in which prefixes were found.
  const PrefixRecord& record = PrefixAt(sbi, sbi->prefixOrder[index]);
  out->length = record.length;
  out->alphabetic = record.isAlphabetic();
  out->partial = (record.flags & kCsPrefixPartial) != 0;
  out->score = static_cast<int32_t>(uint32_t{record.score});
  out->tapScore = static_cast<int32_t>(uint32_t{record.tapScore});
  std::copy_n(record.codes(), record.length, out->spell);
  return kRn5Ok;
}

bool RN5_CS_HasAlphabeticPrefix(const RN5CSSbiInfo* sbi) {
  // The mark left by _RN5_CS_StorePrefix counts only in pinyin mode with the bilingual option on.
  return sbi->hasAlphabeticPrefix != 0 && sbi->ling->inputMode == kCpPinyin && HasOption(sbi->ling, kCpOptionBilingual);
}

RN5Status RN5_CS_GetCondition(const RN5CSSbiInfo* sbi, RN5CSPrefix* out) {
  // The column is stored plus one, so that 0 can mean that no condition is set. The condition
  // itself is the first complete path of its column.
  if (sbi->conditionColumn == 0) return kRn5HistoryEmpty;
  const RN5CSPath& path = sbi->columns[sbi->conditionColumn - 1].complete.paths[0];
  *out = {};
  out->length = path.spellLength;
  out->score = path.score;
  out->tapScore = path.tapScore;
  std::copy_n(path.spell, path.spellLength, out->spell);
  return kRn5Ok;
}

// Makes one group for each Chinese prefix of a single syllable, counts the longer prefixes that go
// on from it, sorts the groups, and finds the one the user has already chosen. Needs the prefixes
// collected.
void RN5_CP_SortPrefixGrp(RN5CPLingInfo* ling) {
  const RN5CSSbiInfo* sbi = &ling->sbi;
  const uint32_t mode = ling->inputMode;
  ling->activePrefix = kCpNoPrefix;
  ling->prefixGroupCount = 0;
  RN5CPPrefixGroup* groups = ling->prefixGroups;
  RN5CSPrefix prefix;
  RN5CSPrefix syllable = {};  // of the latest group
  const uint32_t count = std::min(RN5_CS_GetPrefixCount(sbi), kGroupedPrefixes);
  for (uint32_t i = 0; i < count; ++i) {
    RN5_CS_GetPrefix(sbi, i, &prefix);
    if (prefix.alphabetic != 0) continue;
    // More than one syllable never makes a group. If the latest group's syllable doesn't begin it,
    // the prefix is left out altogether.
    if (RN5_CS_UpperCaseCount(mode, prefix.spell, prefix.length) > 1) {
      // In their order, prefixes of one first syllable stand together. That syllable alone may be none.
      if (ling->prefixGroupCount != 0 &&
          RN5_CP_GoesOnFrom(mode, prefix.spell, prefix.length, syllable.spell, syllable.length)) {
        ++groups[ling->prefixGroupCount - 1].merged;
      }
      continue;
    }
    if (ling->prefixGroupCount == kCpMaxPrefixGroups) break;
    // Groups are sorted by length in pinyin letters. In double pinyin the codes are fewer than the
    // letters they stand for, so the length is taken after conversion, and stays that of the codes
    // if this fails.
    uint32_t length = prefix.length;
    RN5CPSpell pinyin;
    if (mode == kCpDoublePinyin &&
        RN5_CP_DoublePinyinInternalSpellToPinyinSpell(prefix.spell, prefix.length, &pinyin)) {
      length = pinyin.count;
    }
    syllable = prefix;
    RN5CPPrefixGroup& group = groups[ling->prefixGroupCount];
    // The number is the group's place before sorting, while `prefix` stays valid for
    // RN5_CS_GetPrefix afterwards.
    group.group = ling->prefixGroupCount++;
    group.prefix = static_cast<uint16_t>(i);
    group.length = static_cast<uint16_t>(length);
    // The syllable itself is the first of those counted.
    group.merged = 1;
    group.score = prefix.score + prefix.tapScore;
  }
  // The sort must keep the order of equal groups and may not allocate.
  const auto before = [](const RN5CPPrefixGroup& a, const RN5CPPrefixGroup& b) {
    return a.length != b.length ? a.length > b.length : a.score > b.score;
  };
  for (RN5CPPrefixGroup* g = groups; g != groups + ling->prefixGroupCount; ++g) {
    // An insertion sort: everything before g is in order, and g is rotated in behind its equals.
    // Lengths 2, 4, 4 with equal scores become 4, 4, 2, the two fours in their old order.
    std::rotate(std::upper_bound(groups, g, *g, before), g, g + 1);
  }

  RN5CSPrefix condition;
  if (ling->keepActivePrefix == 0 || RN5_CS_GetCondition(sbi, &condition) != kRn5Ok) return;
  // Comes after the sort, because the active prefix is a place among the sorted groups.
  for (uint8_t g = 0; g < ling->prefixGroupCount; ++g) {
    RN5_CS_GetPrefix(sbi, groups[g].prefix, &prefix);
    const uint8_t* codes = condition.spell;
    const uint8_t* end = codes + condition.length;
    // The condition may end with a delimiter that the stored prefix lacks: 4 codes with a
    // delimiter at the end are compared as 3.
    if (condition.length == prefix.length + 1 && end[-1] == kCpDelimiter) --end;
    if (std::equal(prefix.spell, prefix.spell + prefix.length, codes, end)) {
      ling->activePrefix = g;
      return;
    }
  }
}
