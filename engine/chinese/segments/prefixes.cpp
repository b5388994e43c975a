// Readings of the input's beginning, collected from the tries and kept in order.
//
// They lie in their buffer as they were found; a list of offsets has their order, so a new one costs a binary search.
#include <algorithm>

#include "base/bytes.h"
#include "engine/chinese/segments/lattice.h"
#include "engine/chinese/segments/prefix_records.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/segments/tone_spell.h"
#include "engine/chinese/segments/user_phrases.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"

namespace {

// Codes sort by value, but for those of bopomofo: there, too, what starts a syllable goes first.
uint8_t SortKey(uint32_t mode, uint8_t code) { return mode == kCpBopomofo ? code ^ 0x40 : code; }

// Chinese prefixes before English ones, then letter by letter.
bool RN5_CS_StringGreaterThan(uint32_t mode, const uint8_t* a, uint32_t aCount, bool aAlpha, const uint8_t* b,
                              uint32_t bCount, bool bAlpha) {
  if (aAlpha != bAlpha) return aAlpha;
  // Asking whether b goes before a makes this false for equal spellings. The search in
  // _RN5_CS_StorePrefix relies on that to stop right at a known one. A spelling goes before the
  // longer ones that begin with it.
  return std::lexicographical_compare(b, b + bCount, a, a + aCount, [&](uint8_t x, uint8_t y) {
    return aAlpha ? x < y : SortKey(mode, x) < SortKey(mode, y);
  });
}

struct NewPrefix {
  uint8_t spell[kCsColumns];
  uint32_t length;
  bool alphabetic;
  bool complete;
  int32_t score;
  int32_t tapScore;
};

// Finds the place in the order first; the same place shows whether the spelling is already known.
// Records are never moved in the buffer, only their offsets in the list are.
void _RN5_CS_StorePrefix(RN5CSSbiInfo* sbi, const NewPrefix& prefix) {
  const uint32_t mode = sbi->ling->inputMode;
  uint16_t* order = sbi->prefixOrder;
  uint16_t* end = order + sbi->prefixCount;
  uint16_t* place = std::partition_point(order, end, [&](uint16_t offset) {
    const PrefixRecord& known = PrefixAt(sbi, offset);
    return RN5_CS_StringGreaterThan(mode, prefix.spell, prefix.length, prefix.alphabetic, known.codes(), known.length,
                                    known.isAlphabetic());
  });
  if (place != end) {
    PrefixRecord& known = PrefixAt(sbi, *place);
    if (known.isAlphabetic() == prefix.alphabetic &&
        std::equal(prefix.spell, prefix.spell + prefix.length, known.codes(), known.codes() + known.length)) {
      // Once found complete, a prefix stays complete, even when a better rank comes from a partial
      // find.
      if (prefix.complete) known.flags &= static_cast<uint8_t>(~kCsPrefixPartial);
      // Both parts are replaced together, and only for a better sum: a known -300 and -50 (-350)
      // stays against a new -200 and -200 (-400).
      if (prefix.score + prefix.tapScore > known.rank()) {
        known.score = static_cast<uint32_t>(prefix.score);
        known.tapScore = static_cast<uint32_t>(prefix.tapScore);
      }
      return;
    }
  }
  const uint32_t bytes = sizeof(PrefixRecord) + prefix.length;
  // When the bytes or the offsets run out, new spellings are dropped without notice. Known ones
  // can still be improved, as they were dealt with above.
  if (sbi->prefixEnd + bytes > kCsPrefixBytes || sbi->prefixCount == kCsPrefixRecords) return;
  PrefixRecord& record = PrefixAt(sbi, sbi->prefixEnd);
  record.length = static_cast<uint8_t>(prefix.length);
  record.flags =
      static_cast<uint8_t>((prefix.alphabetic ? kCsPrefixAlphabetic : 0) | (prefix.complete ? 0 : kCsPrefixPartial));
  record.score = static_cast<uint32_t>(prefix.score);
  record.tapScore = static_cast<uint32_t>(prefix.tapScore);
  std::copy_n(prefix.spell, prefix.length, record.codes());
  // There is room for one more offset behind `end`, since the count was checked above.
  std::copy_backward(place, end, end + 1);
  *place = static_cast<uint16_t>(sbi->prefixEnd);
  sbi->prefixEnd += bytes;
  ++sbi->prefixCount;
  if (prefix.alphabetic) sbi->hasAlphabeticPrefix = 1;
}

// Behind the prefix something must be readable, too.
bool MayEndAt(const RN5CSSbiInfo* sbi, uint32_t position, uint32_t count) {
  // A prefix of the whole input may always end there. Elsewhere its position must be marked, and
  // if that mark is a delimiter, the position behind it must be marked as well, unless the input
  // ends there.
  if (position >= count) return true;
  const uint8_t mark = sbi->delimiterMarks[position];
  return mark != 0 && (mark != kCpDelimiter || position + 1 >= count || sbi->delimiterMarks[position + 1] != 0);
}

// Taps that meant neighbouring keys make a longer prefix too unlikely.
bool TooManyCorrections(const RN5CSWalk& walk, const RN5CSReading& reading, const NewPrefix& prefix) {
  // The same quarter as in MatchClassOf: 1 corrected key of 3 is too many, 1 of 4 is not. A single
  // key is let through in any case.
  if (reading.input < 2 || reading.correctedKeys <= (reading.correctedKeys + reading.exactKeys) / 4) return false;
  // A Chinese prefix is refused only if another syllable starts behind its first code, so one
  // syllable passes however many keys were corrected.
  return prefix.alphabetic ||
         RN5_CS_UpperCaseCount(walk.sbi->ling->inputMode, prefix.spell + 1, prefix.length - 1) != 0;
}

// The walk calls this for what it finds. The test of the position goes first, as it needs no copy
// of the spelling.
void _RN5_CS_AddPrefix(void*, const RN5CSWalk& walk, const RN5CSReading& reading, const RN5CSPhrasePoint& point) {
  RN5CSSbiInfo* sbi = walk.sbi;
  if (!MayEndAt(sbi, reading.input, walk.count)) return;
  NewPrefix prefix;
  prefix.length = RN5_CP_CopyExcludeDelimiter(prefix.spell, walk.codes, reading.input);
  prefix.alphabetic = walk.alphabetic;
  prefix.complete = walk.partial && !walk.alphabetic ? point.marked : point.whole;
  prefix.score = static_cast<int32_t>(point.frequency);
  prefix.tapScore = reading.tapScore;
  if (TooManyCorrections(walk, reading, prefix)) return;
  // The prefix is checked with the marks of the input put back in. That copy serves the check
  // alone; what is stored is the spelling without them.
  if (walk.keys->toneCount != 0) {
    uint8_t toned[kCpMaxSpell];
    const RN5CPUnselected input = UnselectedInput(sbi->ling);
    const uint32_t length =
        RN5_CP_CopyAddDelimiter(toned, kCpMaxSpell - 1, prefix.spell, prefix.length, input.symbols, input.count);
    if (!RN5_CP_ValidateToneSpell(sbi->ling, toned, length)) return;
  }
  _RN5_CS_StorePrefix(sbi, prefix);
}

}  // namespace

// Adds to what the buffer already holds, so calls for several slots and tries build one ordered
// list in which equal spellings are merged. Without an initialised lattice, or when the input is
// empty or starts with a mark, nothing is added.
void RN5_CS_PhrasalPrefix(RN5CSSbiInfo* sbi, uint32_t slot, uint32_t trie) {
  if (sbi->marker != kRn5InitMarker) return;
  RN5CSKeys keys;
  _RN5_CS_ReadKeys(sbi, &keys);
  if (keys.count == 0 || keys.keys[0].mark != 0) return;
  const bool alphabetic = RN5_CS_IsAlphabeticTrie(sbi->ling, static_cast<uint8_t>(slot), static_cast<uint8_t>(trie));
  // Tones belong to Chinese, so an English trie has nothing to offer once one is typed.
  if (alphabetic && keys.toneCount != 0) return;
  RN5CSWalk walk = {};
  walk.sbi = sbi;
  walk.keys = &keys;
  walk.count = keys.count;
  walk.partial = PartialSpellOn(sbi->ling);
  walk.pairs = ActiveMohuPairs(sbi->ling);
  walk.prefixes = true;
  walk.report = _RN5_CS_AddPrefix;
  sbi->trieReads = 0;
  // The phrases of the user belong to no trie. Tying them to the first slot and trie has them
  // searched once when a caller goes through all of them.
  if (slot == 0 && trie == 0) _RN5_CS_SearchUserPhrases(&walk);
  _RN5_CS_WalkPhraseTrie(&walk, slot, trie);
}
