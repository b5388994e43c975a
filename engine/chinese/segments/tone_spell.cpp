// Whether a spelling names a phrase: a search of all sources that stops at the first match.
#include "engine/chinese/segments/tone_spell.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// A syllable that may go on: what dictionaries are not asked for.
bool HasPartialRange(const RN5CPPhraseFilter& filter) {
  return std::any_of(filter.positions, filter.positions + filter.length, [](const RN5CPFilterPosition& position) {
    return std::any_of(position.ranges, position.ranges + position.count,
                       [](const RN5CPPidRange& range) { return range.exactEnd != range.partialEnd; });
  });
}

// Asks slot by slot, because the filter is built for the ids of one slot. Within a slot the
// dictionaries come before the database, and the first match ends the search.
bool NamesPhrase(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count) {
  // A flagged symbol in the word rules out partial syllables, even if the option is on.
  const bool partialAllowed = PartialSpellOn(ling) && _RN5WordSymbHasFlaggedSymb(ling->info) == 0;
  uint8_t tones[kCpFilterPositions];
  const uint32_t toned = RN5_CP_SpellTones(codes, count, tones, kCpFilterPositions);
  const uint8_t* wanted = toned != 0 ? tones : nullptr;

  bool matched = false;
  RN5CPPhraseFilter filter;
  for (uint32_t slot = 0; slot < ling->slotCount && !matched; ++slot) {
    // A spelling that yields no filter for this slot may still yield one for the next.
    if (RN5_CP_SpellToFilter(ling, codes, count, slot, partialAllowed, false, &filter) == 0) continue;
    if (!HasPartialRange(filter)) {
      for (RN5CPUdbInfo* dictionary : {&ling->udb, &ling->mdb}) {
        if (!matched) RN5_CP_GetUdbPhrases(ling, dictionary, &filter, nullptr, wanted, &matched, nullptr);
      }
    }
    if (!matched) RN5_CP_GetLdbPhrases(ling, &filter, nullptr, wanted, &matched, nullptr);
  }
  return matched;
}

}  // namespace

bool RN5_CP_ValidateToneSpell(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count) {
  // Each spelling has one fixed place, and another with the same remainder overwrites it. Length
  // and codes are therefore compared in full before the answer is used. A count of 0 marks a free
  // place, so an empty spelling is searched for each time.
  RN5CPKnownSpell& known = ling->knownSpells[Hash(codes, count) % kCpKnownSpells];
  if (count != 0 && known.count == count && std::equal(codes, codes + count, known.codes))
    return known.namesPhrase != 0;
  const bool namesPhrase = NamesPhrase(ling, codes, count);
  // A spelling too long for the entry is answered but not kept; the entry keeps what it had.
  if (count <= sizeof(known.codes)) {
    known.count = static_cast<uint8_t>(count);
    known.namesPhrase = namesPhrase;
    std::copy_n(codes, count, known.codes);
  }
  return namesPhrase;
}

void RN5_CP_ForgetSpellMatches(RN5CPLingInfo* ling) {
  // Resetting the count is enough: a lookup needs an equal count other than 0 before it looks at
  // the old codes or answer.
  for (RN5CPKnownSpell& known : ling->knownSpells) known.count = 0;
}
