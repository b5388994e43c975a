#include "engine/alpha/setup/system.h"

#include <algorithm>
#include <cstddef>
#include <cstring>

#include "base/clear.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/core/gestures/matcher.h"

namespace {

void StoreDefaults(RN5AWOptions* options) {
  options->wordStemsPoint = 2;
  options->wordCompletionPoint = 4;
  options->selectionListMode = 1;
  options->spellCorrectionMode = 1;
  options->traceSearchFilter = 2;
  options->udbDelayedReorder[0] = options->udbDelayedReorder[1] = 1;
  options->dbCompletion = 1;
  options->nextWordPrediction = 1;
  options->contextBasedPrediction = 1;
  options->expandAutoSubstitutions = 1;
  options->spaceSegmentation = 1;
  options->downshiftDefault = 1;
  options->activeLanguageSwitch = 1;
  options->incrementalBuilds = 1;
  options->spmScoring = 1;
  options->exactInList = 1;
  options->autoAppendInList = 1;
  options->primaryFence = options->secondaryFence = 2;
  options->contextDepth = 4;
  options->traceSources = 1;
  options->nextWordLimit = 16;
  options->nextWordSeeds = 3;
  options->incrementalAlternatives = 1;
  options->insertedCorrections = 1;
}

// Tells the input buffer about the list of this engine, before a candidate is taken as input.
void ReadList(const RN5LingChange* module, uint32_t index, RN5AlphaList* out) {
  const RN5AWLingCmnInfo* cmn = reinterpret_cast<const RN5AWLingCmnInfo*>(module);
  const RN5AWSelList& list = *cmn->selList;
  *out = {};
  out->mode = static_cast<uint8_t>(cmn->options.selectionListMode);
  out->defaultIndex = static_cast<uint8_t>(std::min<uint32_t>(cmn->build.defaultIndex, kAcceptDefault));
  out->selectedIndex = out->defaultIndex;
  out->count = static_cast<uint16_t>(list.count);
  out->language = cmn->primaryLanguage;
  if (index >= list.count) return;
  const RN5AWCandWord& word = list.records[list.order[index]];
  out->word.length = word.wordLen;
  out->word.completionLength = word.complLen;
  std::memcpy(out->word.symbols, word.symbols, sizeof(out->word.symbols));
}

// Takes one of the two places for alphabetic engines.
bool Attach(RN5WordSymbInfo* info, RN5AWLingCmnInfo* cmn) {
  for (uint32_t slot : {kSlotAlpha, kSlotSecondAlpha}) {
    if (info->modules[slot] && info->modules[slot] != &cmn->change) continue;
    info->modules[slot] = &cmn->change;
    info->readAlphaList = ReadList;
    return true;
  }
  return false;
}

uint32_t InitCommon(RN5AWLingCmnInfo* cmn, RN5WordSymbInfo* info, uint8_t selListSize) {
  if (!info) return kRn5NullArgument;
  if (selListSize < kAwMinListSize || selListSize > kAwMaxListSize) return kRn5IndexPastEnd;
  ClearAllBut(cmn, cmn->keptCodes);
  cmn->wordSymbInfo = info;
  if (const uint32_t status = _RN5_WordSymbInitInfo(info)) return status;
  if (!Attach(info, cmn)) return kRn5Failed;
  cmn->selListSize = selListSize;
  cmn->build.defaultIndex = kAwNoIndex;
  StoreDefaults(&cmn->options);
  cmn->initMarker = kRn5InitMarker;
  return kRn5Ok;
}

// Puts the engine's value in place of one that differs, and notes it.
template <typename Value>
void Correct(Value* value, size_t own, uint32_t bit, uint32_t* mask) {
  if (*value == own) return;
  *value = static_cast<Value>(own);
  *mask |= bit;
}

}  // namespace

uint32_t RN5AWSysInit(RN5AWLingInfo* ling, RN5AWLingCmnInfo* cmn, RN5WordSymbInfo* info, uint32_t reset,
                      uint8_t selListSize, void* ownerData) {
  if (!ling || !cmn) return kRn5NullArgument;
  if (reset || cmn->initMarker != kRn5InitMarker) {
    if (const uint32_t status = InitCommon(cmn, info, selListSize)) return status;
  }
  *ling = {};
  ling->lingCmnInfo = cmn;
  ling->ownerData = ownerData;
  ling->initMarker = kRn5InitMarker;

  _RN5AWSelLstSetup(ling, 0, 0);
  _RN5AWSelLstClear(ling);
  cmn->workHeapUsed = 0;
  cmn->workBlock = static_cast<RN5AWWorkBlock*>(_RN5AWWorkHeapAlloc(cmn, sizeof(RN5AWWorkBlock)));
  *cmn->workBlock = {};
  cmn->workBlock->lingInfo = ling;
  static_assert(sizeof(RN5AWWorkBlock) + sizeof(VkTraceSearch) + 32 <= kAwWorkHeapSize);
  cmn->workBlock->traceSearch = static_cast<VkTraceSearch*>(_RN5AWWorkHeapAlloc(cmn, sizeof(VkTraceSearch)));
  cmn->workBlock->traceSearch->map.made = 0;
  return kRn5Ok;
}

uint32_t RN5AWSys_Init_OK(const RN5AWLingInfo* ling) { return ling && ling->initMarker == kRn5InitMarker; }

uint32_t RN5AWSys_LDB_OK(RN5AWLingInfo* ling) {
  if (_RN5AW_SysBasicCheck(ling) != kRn5Ok) return 0;
  _RN5AWLdbEnsureLanguage(ling, ling->lingCmnInfo->primaryLanguage);
  return ling->ldbMarker == kRn5InitMarker;
}

void* _RN5AWWorkHeapAlloc(RN5AWLingCmnInfo* cmn, uint32_t size) {
  constexpr uint32_t kUnit = 16;
  if (size > kAwWorkHeapSize - cmn->workHeapUsed) return nullptr;
  void* block = cmn->workHeap + cmn->workHeapUsed;
  cmn->workHeapUsed = std::min((cmn->workHeapUsed + size + kUnit - 1) / kUnit * kUnit, kAwWorkHeapSize);
  return block;
}

uint32_t RN5AWCheckCompileParameters(const RN5AWCompileSizes& caller) {
  constexpr size_t kReserved = 268;
  uint32_t mask = RN5_CheckCompileParameters(caller.core);
  if (mask == kCheckFailed || !caller.maxInput || !caller.maxWord || !caller.reserved || !caller.lingInfo ||
      !caller.lingCmnInfo) {
    return kCheckFailed;
  }
  Correct(caller.maxInput, kMaxInputSymbols, 0x20000, &mask);
  Correct(caller.maxWord, kAwMaxWord, 0x40000, &mask);
  Correct(caller.reserved, kReserved, 0x80000, &mask);
  Correct(caller.lingInfo, sizeof(RN5AWLingInfo), 0x100000, &mask);
  Correct(caller.lingCmnInfo, sizeof(RN5AWLingCmnInfo), 0x200000, &mask);
  return mask;
}
