// Phrases of the dictionaries. None are kept yet: nothing is found, nothing is learned.
#include "engine/chinese/cp_dictionary.h"

RN5Status RN5CPUdbAddPhrase(RN5CPLingInfo*, const RN5CPPhrase*, const RN5CPExternalSpell*, bool) {
  return kRn5NotAttached;
}
RN5Status RN5CPMdbAddPhrase(RN5CPLingInfo*, const RN5CPPhrase*, const RN5CPExternalSpell*, bool) {
  return kRn5NotAttached;
}
RN5Status RN5CPUdbDeletePhrase(RN5CPLingInfo*, const RN5CPPhrase*) { return kRn5NotAttached; }
RN5Status RN5CPMdbDeletePhrase(RN5CPLingInfo*, const RN5CPPhrase*) { return kRn5NotAttached; }
RN5Status RN5CPUdbGetPhraseCount(RN5CPLingInfo*, uint32_t, uint32_t*) { return kRn5NotAttached; }
RN5Status RN5CPUdbGetPhrase(RN5CPLingInfo*, uint32_t, uint32_t, RN5CPPhrase*, RN5CPExternalSpell*) {
  return kRn5NotAttached;
}
RN5Status RN5CPUdbExport(RN5CPLingInfo*, uint8_t*, uint32_t, uint32_t, uint32_t*) { return kRn5NotAttached; }
RN5Status RN5CPMdbExport(RN5CPLingInfo*, uint8_t*, uint32_t, uint32_t, uint32_t*) { return kRn5NotAttached; }
RN5Status RN5CPUdbGetExportSize(RN5CPLingInfo*, uint32_t*) { return kRn5NotAttached; }
RN5Status RN5CPMdbGetExportSize(RN5CPLingInfo*, uint32_t*) { return kRn5NotAttached; }
RN5Status RN5CPUdbImport(RN5CPLingInfo*, const uint8_t*, uint32_t, uint32_t*, uint32_t*) { return kRn5NotAttached; }
RN5Status RN5CPMdbImport(RN5CPLingInfo*, const uint8_t*, uint32_t, uint32_t*, uint32_t*, bool) {
  return kRn5NotAttached;
}
