// Readings of the input's beginning, as the user sees them.
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/traced_input.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"

namespace {

// What every question about prefixes asks first.
RN5Status CheckPrefixCall(const RN5CPLingInfo* ling) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  return IsPhonetic(ling->inputMode) ? kRn5Ok : kRn5NoTableForMode;
}

}  // namespace

uint32_t RN5CPGetPrefixCount(const RN5CPLingInfo* ling) {
  const RN5Status status = CheckPrefixCall(ling);
  if (status != kRn5Ok && status != kRn5TraceCommand) return 0;
  if (!IsPhonetic(ling->inputMode)) return 0;
  return IsTraceInput(ling) ? RN5_CP_Trace_GetPrefixCount(ling->trace) : ling->prefixGroupCount;
}

RN5Status RN5CPGetPrefix(const RN5CPLingInfo* ling, uint32_t index, RN5CPExternalSpell* out) {
  constexpr RN5Status kBilingualPrefix = 108;
  RN5Status status = CheckPrefixCall(ling);
  if (out == nullptr && (status == kRn5Ok || status == kRn5NoTableForMode)) return kRn5OutOfRange;
  if (status != kRn5Ok) return status;
  if (index >= RN5CPGetPrefixCount(ling)) {
    return index == kCpBilingualPrefix && RN5CPHasBilingualPrefix(ling) != 0 ? kBilingualPrefix : kRn5IndexPastEnd;
  }
  if (IsTraceInput(ling)) {
    RN5CPSpell syllable;
    status = RN5_CP_Trace_GetPrefix(ling->trace, index, &syllable);
    if (status == kRn5Ok) RN5_CP_ToExternalSpellInfo(ling, syllable.codes, syllable.count, out);
    return status;
  }
  RN5CSPrefix prefix;
  status = RN5_CS_GetPrefix(&ling->sbi, ling->prefixGroups[index].prefix, &prefix);
  if (status == kRn5Ok) RN5_CP_ToExternalSpellInfo(ling, prefix.spell, prefix.length, out);
  return status;
}

RN5Status RN5CPGetActivePrefixIndex(const RN5CPLingInfo* ling, uint8_t* index) {
  const RN5Status status = CheckPrefixCall(ling);
  if (status != kRn5Ok) return status;
  if (index == nullptr) return kRn5OutOfRange;
  *index = kCpNoPrefix;
  if (RN5CPGetPrefixCount(ling) == 0 && RN5CPHasBilingualPrefix(ling) == 0) return kRn5Failed;
  *index = IsTraceInput(ling) ? ling->trace.activePrefix : ling->activePrefix;
  return *index == kCpNoPrefix ? kRn5HistoryEmpty : kRn5Ok;
}

uint8_t RN5CPHasBilingualPrefix(const RN5CPLingInfo* ling) {
  return IsReady(ling) && IsPhonetic(ling->inputMode) && ling->sbi.prefixCount != 0 && !IsTraceInput(ling) &&
         RN5_CS_HasAlphabeticPrefix(&ling->sbi);
}
