// Whether a spelling names a phrase: a search of all sources that stops at the first whole match.
#include "engine/chinese/cp_tone_spell.h"

#include <algorithm>

#include "engine/chinese/cp_filters.h"
#include "engine/chinese/cp_phrase_search.h"
#include "engine/chinese/cp_spell.h"

namespace {

// A syllable that may go on: what dictionaries are not asked for.
bool HasPartialRange(const RN5CPPhraseFilter& filter) {
  return std::any_of(filter.positions, filter.positions + filter.length, [](const RN5CPFilterPosition& position) {
    return std::any_of(position.ranges, position.ranges + position.count,
                       [](const RN5CPPidRange& range) { return range.exactEnd != range.partialEnd; });
  });
}

}  // namespace

RN5CPSpellMatch RN5_CP_ValidateToneSpell(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, uint32_t sources) {
  const bool partialAllowed = PartialSpellOn(ling) && _RN5WordSymbHasFlaggedSymb(ling->info) == 0;
  uint8_t tones[kCpFilterPositions];
  const uint32_t toned = RN5_CP_SpellTones(codes, count, tones, kCpFilterPositions);
  const uint8_t* wanted = toned != 0 ? tones : nullptr;

  uint32_t best = kCpNoMatch;
  RN5CPPhraseFilter filter;
  for (uint32_t slot = 0; slot < ling->slotCount && best < kCpExactMatch; ++slot) {
    if (RN5_CP_SpellToFilter(ling, codes, count, slot, partialAllowed, false, &filter) == 0) continue;
    const auto note = [&](uint8_t match) { best = std::max<uint32_t>(best, std::min<uint8_t>(match, kCpExactMatch)); };
    if ((sources & kCpSearchDictionaries) != 0 && !HasPartialRange(filter)) {
      for (RN5CPUdbInfo* dictionary : {&ling->udb, &ling->mdb}) {
        uint8_t match = 0;
        if (best < kCpExactMatch) RN5_CP_GetUdbPhrases(ling, dictionary, &filter, nullptr, wanted, &match, nullptr);
        note(match);
      }
    }
    if ((sources & kCpSearchDatabases) != 0 && best < kCpExactMatch) {
      uint8_t match = 0;
      RN5_CP_GetLdbPhrases(ling, &filter, nullptr, wanted, &match, nullptr);
      note(match);
    }
  }
  return static_cast<RN5CPSpellMatch>(best);
}
