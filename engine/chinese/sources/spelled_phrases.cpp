// Phrases of a spelling, from all databases and dictionaries.
#include "engine/chinese/sources/spelled_phrases.h"

#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/spelling/spell.h"

// Turns one spelling into a phrase filter for each database slot and runs it against the two
// dictionaries, then the database, as `sources` allows, collecting everything in one list.
void RN5_CP_GetPhraseFromSpell(RN5CPLingInfo* ling, const RN5CPSpellInfo* info, const uint8_t* codes, uint32_t count,
                               RN5CPSelList* list, uint32_t sources, bool partialAllowed, bool lastPartial) {
  if (count == 0) return;
  uint8_t toneSets[kCpFilterPositions];
  const uint8_t* tones = RN5_CP_SpellTones(codes, count, toneSets, kCpFilterPositions) != 0 ? toneSets : nullptr;
  RN5CPPhraseFilter filter;
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    // The filter depends on the slot and is built anew for each. Where none can be made, the
    // dictionaries are skipped for that slot too.
    if (RN5_CP_SpellToFilter(ling, codes, count, slot, partialAllowed, lastPartial, &filter) == 0) continue;
    if ((sources & kCpSearchDictionaries) != 0) {
      RN5_CP_GetUdbPhrases(ling, &ling->udb, &filter, info, tones, nullptr, list);
      RN5_CP_GetUdbPhrases(ling, &ling->mdb, &filter, info, tones, nullptr, list);
    }
    if ((sources & kCpSearchDatabases) != 0) RN5_CP_GetLdbPhrases(ling, &filter, info, tones, nullptr, list);
  }
}
