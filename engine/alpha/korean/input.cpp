#include "engine/alpha/korean/input.h"

#include <algorithm>

#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/records/input_checks.h"

namespace {

// Symbols may have gone behind this record's back.
void ForgetRemovedMarks(RN5KLingInfo* korean) {
  RN5KDeletionState& state = korean->deletion;
  const uint8_t count = korean->wordSymbInfo->count;
  if (count >= state.seenCount) return;
  std::fill(state.marks + count, state.marks + state.seenCount, uint8_t{kMarkInside});
  state.seenCount = count;
  state.split = std::min(state.split, count);
}

void MarkUnits(const RN5KHangul& hangul, RN5KDeletionState* state) {
  uint32_t key = 0;
  for (uint32_t i = 0; i < hangul.length; ++i) {
    state->marks[key] = kMarkUnitStart;
    std::fill_n(state->marks + key + 1, hangul.keyCounts[i] - 1, uint8_t{kMarkInside});
    key += hangul.keyCounts[i];
  }
}

// Symbols that were entered together can only go together.
uint32_t DeleteFrom(RN5WordSymbInfo* info, uint32_t first) {
  uint32_t status = kRn5OutOfRange;
  for (uint32_t at = first + 1; at > 0 && status == kRn5OutOfRange; --at) {
    status = RN5DeleteSymbs(info, at - 1, info->count - (at - 1));
  }
  return status;
}

uint32_t DeleteLastUnit(RN5KLingInfo* korean) {
  RN5WordSymbInfo* info = korean->wordSymbInfo;
  RN5SymbWord keys;
  RN5KHangul hangul;
  if (info->count == 0 || _RN5K_ComposeInput(korean, &keys, &hangul) != kRn5Ok || keys.length != info->count) {
    return RN5ClearOneSymb(info);
  }
  MarkUnits(hangul, &korean->deletion);
  return DeleteFrom(info, info->count - hangul.keyCounts[hangul.length - 1]);
}

}  // namespace

uint32_t _RN5K_BasicCheck(const RN5KLingInfo* korean) {
  if (!korean || korean->initMarker != kRn5InitMarker) return kRn5NotInitialised;
  return _RN5_WordSymbBasicCheck(korean->wordSymbInfo) == kRn5Ok ? kRn5Ok : kRn5NotInitialised;
}

void _RN5K_ResetDeletion(RN5KLingInfo* korean) { korean->deletion = {}; }

void _RN5K_JoinThreeDots(RN5KLingInfo* korean) {
  constexpr uint32_t kDots = 3;
  RN5WordSymbInfo* info = korean->wordSymbInfo;
  if (info->count < kDots) return;
  const auto isDot = [](const RN5SymbRecord& symbol) {
    return symbol.trace == 0 && symbol.alternativeCount == 1 && TypedSymbol(symbol) == kJamoDot;
  };
  if (!std::all_of(info->symbols + info->count - kDots, info->symbols + info->count, isDot)) return;
  RN5DeleteSymbs(info, info->count - (kDots - 1), kDots - 1);
  ForgetRemovedMarks(korean);
}

uint32_t _RN5K_ComposeInput(RN5KLingInfo* korean, RN5SymbWord* keys, RN5KHangul* hangul) {
  ForgetRemovedMarks(korean);
  if (const uint32_t status = RN5GetExactWord(korean->wordSymbInfo, keys, nullptr, nullptr)) return status;
  _RN5K_RemoveMarks(keys->symbols, keys->length);
  const bool cut = korean->fullHangulDeletion != 0;
  return _RN5K_Jamo2Hangul(keys->symbols, keys->length, hangul, korean->joinsInitials != 0,
                           cut ? korean->deletion.marks : nullptr, cut ? korean->deletion.split : 0);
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
  if (!korean->fullHangulDeletion) return RN5ClearOneSymb(korean->wordSymbInfo);
  if (const uint32_t status = DeleteLastUnit(korean)) return status;
  RN5KDeletionState& state = korean->deletion;
  const uint8_t count = korean->wordSymbInfo->count;
  std::fill(state.marks + count, state.marks + kKoMaxKeys, uint8_t{kMarkInside});
  state.seenCount = state.split = count;
  return kRn5Ok;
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
