// Phrases of the dictionaries. None are kept yet: nothing is found, nothing is learned.
#include "engine/chinese/cp_dictionary.h"
#include "engine/chinese/cp_phrase_search.h"

RN5Status RN5CPUdbReset(RN5CPLingInfo*) { return kRn5NotAttached; }
RN5Status RN5CPMdbReset(RN5CPLingInfo*) { return kRn5NotAttached; }
bool RN5_CP_UdbUsePhrase(RN5CPLingInfo*, RN5CPUdbInfo*, const uint16_t*, uint32_t, RN5CPIdKind, uint32_t, uint32_t,
                         bool) {
  return false;
}
void RN5_CP_GetUdbPhrases(RN5CPLingInfo*, RN5CPUdbInfo*, const RN5CPPhraseFilter*, const RN5CPSpellInfo*,
                          const uint8_t*, uint8_t*, RN5CPSelList*) {}
