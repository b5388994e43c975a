// Starting a Chinese engine: its database, its mode and its options.
#include "engine/chinese/system.h"

#include <algorithm>

#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/tries.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/sources/trace.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/context.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kCangjieHead = 62;
constexpr uint32_t kCangjieRecord = 7;

void DetachDictionary(RN5CPUdbInfo* dictionary) { *dictionary = {}; }

void ReadCangjieHead(RN5CPLingInfo* ling) {
  const Bytes table = LdbImage(ling, 0).from(ling->slots[0]->tables.cangjie);
  RN5CPCangjieHead& head = ling->cangjie;
  // Every code has its record and its entry in the index.
  const size_t room = table.size() > kCangjieHead ? (table.size() - kCangjieHead) / (kCangjieRecord + 2) : 0;
  head.codeCount = static_cast<uint32_t>(std::min<size_t>(table.be32(4), room));
  for (uint32_t i = 0; i < 27; ++i) head.letterStarts[i] = table.be16(8 + 2 * i);
  head.codes = kCangjieHead;
  head.charIndex = kCangjieHead + kCangjieRecord * head.codeCount;
}

bool HasTableForMode(const RN5CPLdbTables& tables, uint32_t mode) {
  switch (mode) {
    case kCpPinyin:
    case kCpDoublePinyin:
      return tables.pinyin != 0;
    case kCpBopomofo:
      return tables.bopomofo != 0;
    case kCpStroke:
      return tables.stroke != 0;
    default:
      return tables.cangjie != 0;
  }
}

// Binds every database that has tries to those of a phonetic mode.
RN5Status OpenTries(RN5CPLingInfo* ling, uint32_t mode) {
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    if (ling->slots[slot]->tables.segmentation == 0) continue;
    if (const RN5Status status = RN5_CS_SBIInit(&ling->sbi, mode, slot)) return status;
  }
  return kRn5Ok;
}

// The modes are tried in this order, and the last one that the database can serve stays.
RN5Status ChooseInputMode(RN5CPLingInfo* ling) {
  const RN5CPLdbTables& tables = ling->slots[0]->tables;
  const struct {
    uint32_t table;
    uint32_t mode;
  } choices[] = {{tables.stroke, kCpStroke}, {tables.pinyin, kCpPinyin}, {tables.bopomofo, kCpBopomofo}};
  RN5Status status = kRn5DatabaseNumber;
  for (const auto& choice : choices) {
    if (choice.table == 0) continue;
    status = RN5CPSetInputMode(ling, choice.mode);
    if (status != kRn5Ok) return status;
  }
  return status;
}

enum class OptionEffect { kAlways, kInStrokeMode, kClearsPhoneticList };

RN5Status SwitchOption(RN5CPLingInfo* ling, uint32_t option, bool on, OptionEffect effect = OptionEffect::kAlways) {
  if (!TakesOptions(ling)) return kRn5NotInitialised;
  if (HasOption(ling, option) == on) return kRn5Ok;
  const RN5CPLdbTables& tables = ling->slots[0]->tables;
  if (on && option == kCpOptionNameInput && tables.names == 0) return kRn5NoTableForOption;
  if (on && option == kCpOptionCommonChar && tables.commonAlone == 0 && tables.commonInContext == 0) {
    return kRn5NoTableForOption;
  }
  ling->options ^= option;
  if (effect == OptionEffect::kClearsPhoneticList) {
    // The spelling still holds: the next fetch fills the list again.
    if (IsPhonetic(ling->inputMode)) RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  } else if (effect == OptionEffect::kAlways || ling->inputMode == kCpStroke) {
    RN5_CP_Invalidate(ling);
  }
  return kRn5Ok;
}

RN5Status SwitchPartialSpell(RN5CPLingInfo* ling, bool on) {
  if (!TakesOptions(ling)) return kRn5NotInitialised;
  if (ling->inputMode == kCpDoublePinyin) return kRn5Ok;
  return SwitchOption(ling, ling->inputMode == kCpBopomofo ? kCpOptionPartialBopomofo : kCpOptionPartialSpell, on);
}

}  // namespace

// ---- Start ----

RN5Status RN5CPSysInit(RN5CPLingInfo* ling, RN5WordSymbInfo* info, void* writeData) {
  if (ling == nullptr || info == nullptr) return kRn5OutOfRange;
  _RN5_WordSymbInitInfo(info);
  ling->change = {};
  ling->change.dirty = 1;
  ling->info = info;
  info->modules[kSlotChinese] = &ling->change;
  ling->writeData = writeData;
  ling->ldbNumber = 0;
  ling->loadingCategory = 0;
  ling->read = nullptr;
  ling->systemMark = 0;
  ling->databaseMark = 0;
  for (uint32_t i = 0; i < kCpSlots; ++i) {
    ling->slotRecords[i] = {};
    ling->slots[i] = &ling->slotRecords[i];
  }
  ling->slotCount = 1;
  DetachDictionary(&ling->udb);
  DetachDictionary(&ling->mdb);
  ling->mdbPriority = 0;
  ling->mohuPairs = 0;
  ling->inputMode = kCpPinyin;
  ling->inputKind = kCpOneLetter;
  ling->keepActivePrefix = 0;
  ling->context = {};
  ling->stroke = {};
  ling->cangjie = {};
  ling->variants = {};
  ForgetLookups(ling);
  RN5_CP_InitSelList(&ling->mainList);
  RN5_CP_InitSelList(&ling->sentenceList);
  ling->toneCount = 0;
  ling->options = kCpDefaultOptions;
  ling->nlm = {};
  ling->systemMark = kRn5InitMarker;
  RN5_CS_SysInit(&ling->sbi, ling);
  ling->trace = {};
  ling->trace.ling = ling;
  RN5_CP_Trace_Clear(&ling->trace);
  ling->traceCommand = 0;
  RN5_CP_ClearBuildCache(ling);
  RN5_CP_ClearSelectionHist(ling);
  return kRn5Ok;
}

RN5Status RN5CPLdbInit(RN5CPLingInfo* ling, uint32_t ldbNumber, RN5CPLdbReadCallback read) {
  if (const RN5Status status = _RN5CPLdbLoad(ling, ldbNumber, read)) return status;
  if (const RN5Status status = ChooseInputMode(ling)) {
    ling->databaseMark = 0;
    return status;
  }
  if (_RN5_WordSymbBasicCheck(ling->info) == kRn5Ok && ling->info->localeSet == 0) ling->info->locale = ldbNumber;

  const RN5Status user = RN5_CP_CheckUdbCompat(ling, &ling->udb);
  const RN5Status maker = RN5_CP_CheckUdbCompat(ling, &ling->mdb);
  if (user != kRn5Ok) return user;
  return maker == kRn5UserDictionaryMismatch ? kRn5MakerDictionaryMismatch : maker;
}

uint32_t RN5CPCheckCompileParameters(const RN5CompileSizes& caller, uint32_t* lingInfoSize) {
  if (lingInfoSize == nullptr) return kCheckFailed;
  uint32_t result = RN5_CheckCompileParameters(caller);
  if (*lingInfoSize != sizeof(RN5CPLingInfo)) {
    *lingInfoSize = sizeof(RN5CPLingInfo);
    result |= kCheckRecordSize;
  }
  return result;
}

RN5Status RN5CPSetInputMode(RN5CPLingInfo* ling, uint32_t mode) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (mode > kCpQuickCangjie) return kRn5OutOfRange;
  RN5_CP_Invalidate(ling);
  RN5_CP_ClearSelectionHist(ling);
  if (!HasTableForMode(ling->slots[0]->tables, mode)) return kRn5NoTableForMode;
  if (mode == kCpCangjie || mode == kCpQuickCangjie) ReadCangjieHead(ling);

  RN5CPClearContext(ling);
  if (IsPhonetic(mode)) {
    if (const RN5Status status = OpenTries(ling, mode)) {
      // One database lacks the mode, but those before it have been switched.
      if (IsPhonetic(ling->inputMode)) OpenTries(ling, ling->inputMode);
      return status;
    }
    // Without a matching database traces are refused later; keys work all the same.
    if (ling->trace.alpha != nullptr) RN5_CP_Trace_LdbSync(ling, mode);
  }
  ling->inputMode = mode;
  return kRn5Ok;
}

// ---- Options ----

RN5Status RN5CPSetComponent(RN5CPLingInfo* ling) {
  return SwitchOption(ling, kCpOptionComponent, true, OptionEffect::kInStrokeMode);
}
RN5Status RN5CPClearComponent(RN5CPLingInfo* ling) {
  return SwitchOption(ling, kCpOptionComponent, false, OptionEffect::kInStrokeMode);
}
RN5Status RN5CPSetSmartPunct(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionSmartPunct, true); }
RN5Status RN5CPClearSmartPunct(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionSmartPunct, false); }
RN5Status RN5CPSetNameInput(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionNameInput, true); }
RN5Status RN5CPClearNameInput(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionNameInput, false); }
RN5Status RN5CPSetCommonChar(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionCommonChar, true); }
RN5Status RN5CPClearCommonChar(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionCommonChar, false); }
RN5Status RN5CPSetPartialSpell(RN5CPLingInfo* ling) { return SwitchPartialSpell(ling, true); }
RN5Status RN5CPClearPartialSpell(RN5CPLingInfo* ling) { return SwitchPartialSpell(ling, false); }
RN5Status RN5CPSetFullSentence(RN5CPLingInfo* ling) {
  return SwitchOption(ling, kCpOptionFullSentence, true, OptionEffect::kClearsPhoneticList);
}
RN5Status RN5CPClearFullSentence(RN5CPLingInfo* ling) {
  return SwitchOption(ling, kCpOptionFullSentence, false, OptionEffect::kClearsPhoneticList);
}
RN5Status RN5CPSetSentenceApprox(RN5CPLingInfo* ling) {
  return SwitchOption(ling, kCpOptionSentenceApprox, true, OptionEffect::kClearsPhoneticList);
}
RN5Status RN5CPClearSentenceApprox(RN5CPLingInfo* ling) {
  return SwitchOption(ling, kCpOptionSentenceApprox, false, OptionEffect::kClearsPhoneticList);
}
RN5Status RN5CPSetALM(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionAlm, true); }
RN5Status RN5CPClearALM(RN5CPLingInfo* ling) { return SwitchOption(ling, kCpOptionAlm, false); }

RN5Status RN5CPSetBilingual(RN5CPLingInfo* ling) {
  if (!TakesOptions(ling)) return kRn5NotInitialised;
  if (ling->inputMode != kCpPinyin || !HasOption(ling, kCpOptionBilingual)) RN5_CP_Invalidate(ling);
  ling->options |= kCpOptionBilingual;
  return kRn5Ok;
}
RN5Status RN5CPClearBilingual(RN5CPLingInfo* ling) {
  if (!TakesOptions(ling)) return kRn5NotInitialised;
  return ling->inputMode == kCpPinyin ? SwitchOption(ling, kCpOptionBilingual, false) : kRn5Ok;
}

RN5Status RN5CPSetMohuPairs(RN5CPLingInfo* ling, uint16_t pairs) {
  if (!TakesOptions(ling)) return kRn5NotInitialised;
  if (pairs == ling->mohuPairs) return kRn5Ok;
  if (ling->inputMode == kCpPinyin) RN5_CP_Invalidate(ling);
  ling->mohuPairs = pairs;
  return kRn5Ok;
}

uint8_t RN5CPIsMohuPairEnabled(const RN5CPLingInfo* ling, uint32_t pair) {
  return IsReady(ling) && pair < 16 && (ling->mohuPairs >> pair & 1) != 0;
}

RN5Status RN5CPMdbSetPriority(RN5CPLingInfo* ling, uint8_t priority) {
  if (!TakesOptions(ling)) return kRn5NotInitialised;
  if (priority == ling->mdbPriority) return kRn5Ok;
  ling->mdbPriority = priority;
  if (ling->mdb.buffer != nullptr) RN5_CP_Invalidate(ling);
  return kRn5Ok;
}
