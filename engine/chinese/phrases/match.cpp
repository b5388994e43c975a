// How a phrase fits what is searched for.
#include "engine/chinese/phrases/match.h"

#include <algorithm>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/spelling/spell.h"

// Tests one id against the ranges and tones wanted at its position, and rates a phrase by which
// positions fit exactly. An id in the partial part of a range counts as a beginning, and is passed
// over when particular tones are wanted. A tone that doesn't match ends the test at once, as it
// belongs to the id and no other range could change it. The tones found replace the tone sets in
// the spelling copied to the item.
RN5CPFit RN5_CP_FilterID(const RN5CPPhraseSearch& search, uint32_t position, uint16_t id, uint8_t* tone) {
  const RN5CPFilterPosition& allowed = search.filter.positions[position];
  const uint8_t wanted = search.tonesAt(position);
  for (uint32_t i = 0; i < allowed.count; ++i) {
    const RN5CPPidRange& range = allowed.ranges[i];
    if (id < range.start || id >= range.partialEnd) continue;
    const RN5CPFit fit = id < range.exactEnd ? kCpFits : kCpBegins;
    if (wanted == 0) return fit;
    if (fit == kCpBegins && wanted != kCpAllTones) continue;
    *tone = RN5_CP_BestToneMatch(wanted, RN5_CP_ToneLookup(search.ling, search.filter.slot, id));
    return *tone != 0 ? fit : kCpNoFit;
  }
  return kCpNoFit;
}

uint32_t RN5_CP_MatchLevel(const RN5CPPhraseFound& found) {
  const uint32_t all = (1u << found.length) - 1;
  if ((found.fits & all) == all) return 3;
  // Of three positions, bits 100 give 2 and bits 011 give 1; the shift needs a length of at least
  // 1.
  return (found.fits >> (found.length - 1) & 1) != 0 ? 2 : (found.fits & all) != 0 ? 1 : 0;
}

void RN5_CP_CopySearchedSpell(const RN5CPPhraseSearch& search, const RN5CPPhraseFound& found, RN5CPSelItem* item) {
  item->spellLength = 0;
  if (search.spell == nullptr) return;
  const RN5CPSpell& spell = search.ling->inputMode == kCpDoublePinyin && search.spell->pinyin.count != 0
                                ? search.spell->pinyin
                                : search.spell->spell;
  uint32_t syllables = 0;
  for (uint32_t i = 0; i < spell.count && item->spellLength < kCpItemSpell; ++i) {
    uint8_t code = spell.codes[i];
    syllables += IsSyllableStart(code);
    if (TonesOf(code) != 0 && syllables != 0 && syllables <= found.length && found.tones[syllables - 1] != 0) {
      code = found.tones[syllables - 1];
    }
    item->spell[item->spellLength++] = code;
  }
}
