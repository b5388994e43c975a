#include "engine/alpha/korean/input.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/records/input_checks.h"

namespace {

// Cuts go with their symbols, which may also go behind this record's back.
void ForgetRemovedCuts(RN5KLingInfo* korean) {
  std::fill(korean->cuts + korean->wordSymbInfo->count + 1, std::end(korean->cuts), false);
}

// Symbols that were entered together can only go together.
uint32_t DeleteFrom(RN5WordSymbInfo* info, uint32_t first) {
  uint32_t status = kRn5OutOfRange;
  for (uint32_t at = first + 1; at > 0 && status == kRn5OutOfRange; --at) {
    status = RN5DeleteSymbs(info, at - 1, info->count - (at - 1));
  }
  return status;
}

bool HasFinal(uint16_t unit) { return IsSyllable(unit) && FinalOfSyllable(unit) != 0; }

uint32_t DeleteLastUnit(RN5KLingInfo* korean) {
  RN5WordSymbInfo* info = korean->wordSymbInfo;
  RN5SymbWord keys;
  RN5KHangul hangul;
  if (info->count == 0 || _RN5K_ComposeInput(korean, &keys, &hangul) != kRn5Ok || keys.length != info->count) {
    return RN5ClearOneSymb(info);
  }
  const uint32_t last = hangul.length - 1u;
  const uint32_t status = DeleteFrom(info, info->count - hangul.keyCounts[last]);
  // The final before a whole syllable was settled. A letter tells nothing new: all is as it was without it.
  if (IsSyllable(hangul.text[last])) korean->cuts[info->count] = last > 0 && HasFinal(hangul.text[last - 1]);
  return status;
}

}  // namespace

uint32_t _RN5K_BasicCheck(const RN5KLingInfo* korean) {
  if (!korean || korean->initMarker != kRn5InitMarker) return kRn5NotInitialised;
  return _RN5_WordSymbBasicCheck(korean->wordSymbInfo) == kRn5Ok ? kRn5Ok : kRn5NotInitialised;
}

void _RN5K_ResetDeletion(RN5KLingInfo* korean) { std::fill(std::begin(korean->cuts), std::end(korean->cuts), false); }

void _RN5K_JoinThreeDots(RN5KLingInfo* korean) {
  constexpr uint32_t kDots = 3;
  RN5WordSymbInfo* info = korean->wordSymbInfo;
  if (info->count < kDots) return;
  const auto isDot = [](const RN5SymbRecord& symbol) {
    return symbol.trace == 0 && symbol.alternativeCount == 1 && TypedSymbol(symbol) == kJamoDot;
  };
  if (!std::all_of(info->symbols + info->count - kDots, info->symbols + info->count, isDot)) return;
  RN5DeleteSymbs(info, info->count - (kDots - 1), kDots - 1);
}

uint32_t _RN5K_ComposeInput(RN5KLingInfo* korean, RN5SymbWord* keys, RN5KHangul* hangul) {
  ForgetRemovedCuts(korean);
  if (const uint32_t status = RN5GetExactWord(korean->wordSymbInfo, keys, nullptr, nullptr)) return status;
  _RN5K_RemoveMarks(keys->symbols, keys->length);
  return _RN5K_Jamo2Hangul(keys->symbols, keys->length, hangul, korean->joinsInitials != 0, korean->cuts);
}

uint32_t RN5KBuildHangul(RN5KLingInfo* korean, RN5KHangul* hangul) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!hangul) return kRn5OutOfRange;
  *hangul = {};
  _RN5K_JoinThreeDots(korean);
  RN5SymbWord keys;
  if (_RN5K_ComposeInput(korean, &keys, hangul) != kRn5Ok || keys.length == 0) return kRn5NothingToRemove;
  if (korean->compatibilityJamo) RN5KJamoToCompatibilityJamo(hangul->text, hangul->length);
  return kRn5Ok;
}

uint32_t RN5KClearOneSymb(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  const uint32_t status = korean->fullHangulDeletion ? DeleteLastUnit(korean) : RN5ClearOneSymb(korean->wordSymbInfo);
  ForgetRemovedCuts(korean);
  return status;
}

uint32_t RN5KClearAllSymbs(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  _RN5K_ResetDeletion(korean);
  return RN5ClearAllSymbs(korean->wordSymbInfo);
}

uint32_t RN5KDeleteSymbs(RN5KLingInfo* korean, uint32_t first, uint32_t count) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return korean->fullHangulDeletion ? kRn5WholeUnitsOnly : RN5DeleteSymbs(korean->wordSymbInfo, first, count);
}

uint32_t RN5KEnableFullHangulDeletion(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (korean->fullHangulDeletion) return kRn5Ok;
  if (korean->wordSymbInfo->count != 0) return kRn5ListBuilt;
  korean->fullHangulDeletion = 1;
  _RN5K_ResetDeletion(korean);
  return kRn5Ok;
}

uint32_t RN5KDisableFullHangulDeletion(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  korean->fullHangulDeletion = 0;
  _RN5K_ResetDeletion(korean);
  return kRn5Ok;
}
