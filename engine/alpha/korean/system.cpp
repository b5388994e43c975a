#include "engine/alpha/korean/system.h"

#include <cstring>
#include <numeric>

#include "base/clear.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/korean/input.h"
#include "engine/alpha/learned/user_dictionary.h"
#include "engine/alpha/learned/word_ring.h"
#include "engine/alpha/setup/options.h"

namespace {

uint32_t StoreDefaults(RN5KLingInfo* korean) {
  constexpr uint32_t kStaysDefault = 3;
  constexpr uint32_t kTraceFilter = 3;
  RN5AWLingInfo* ling = &korean->ling;
  if (const uint32_t status = RN5AWSetDBCompletion(ling)) return status;
  if (const uint32_t status = RN5AWSetWordCompletionPoint(ling, 1)) return status;
  if (const uint32_t status = RN5AWSetSpellCorrectionMode(ling, 0, 0)) return status;
  if (const uint32_t status = RN5AWSetSpellCorrectionTraceSearchFilter(ling, kTraceFilter)) return status;
  if (const uint32_t status = RN5AWClearAutoAppendInList(ling)) return status;
  if (const uint32_t status = RN5ClearDownshiftDefault(ling)) return status;
  if (const uint32_t status = RN5AWSetExactInList(ling, kStaysDefault)) return status;
  if (const uint32_t status = RN5AWSetContextBasedPredictionManualMode(ling)) return status;
  if (const uint32_t status = RN5AWSetSelectionListMode(ling, 0)) return status;
  if (const uint32_t status = RN5AWClearActiveLanguageSwitch(ling)) return status;
  return RN5SetLocale(korean->wordSymbInfo, kKoLanguage);
}

uint32_t SetSwitch(RN5KLingInfo* korean, uint8_t RN5KLingInfo::*option, uint8_t on) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  korean->*option = on;
  return kRn5Ok;
}

void EnterScheme(RN5KLingInfo* korean, uint32_t number) {
  korean->trikey = number == kKoTrikeyDatabase;
  korean->ldbNumber = number;
  korean->cmn.rudbData = korean->trikey ? korean->trikeyRudb : korean->standardRudb;
  korean->cmn.listsUserWords = 0;
}

uint32_t ChangeScheme(RN5KLingInfo* korean, uint32_t number) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (korean->trikey == (number == kKoTrikeyDatabase)) return kRn5Ok;
  if (korean->wordSymbInfo->count != 0) return kRn5SchemeInUse;
  const uint32_t before = korean->cmn.secondaryLanguage;
  const uint32_t secondary = number == kKoStandardDatabase ? korean->secondaryLanguage : 0;
  if (const uint32_t status = RN5AWLdbSetLanguage(&korean->ling, number, secondary)) {
    korean->cmn.secondaryLanguage = before;
    return status;
  }
  EnterScheme(korean, number);
  _RN5K_ResetDeletion(korean);
  return kRn5Ok;
}

// ---- The two halves of the dictionary ----

void ClearHead(RN5KLingInfo* korean, uint8_t* half, uint16_t size, RN5AWWriteData writeData) {
  constexpr uint8_t kNothing[44] = {};
  if (WordRing::StoredSize(half) == size) return;
  WriteLearnedData(&korean->ling, writeData, half, kNothing, sizeof(kNothing));
}

// `bound`: what had this half's place. It is no other buffer that the half is bound behind the other one.
uint32_t BindHalf(RN5KLingInfo* korean, uint8_t* bound, uint8_t* half, uint16_t size, RN5AWWriteData writeData) {
  korean->cmn.rudbData = bound;
  return RN5AWRUDBInit(&korean->ling, half, size, writeData);
}

}  // namespace

uint32_t RN5KSysInit(RN5KLingInfo* korean, RN5WordSymbInfo* info, void* userData) {
  if (!korean || !info) return kRn5OutOfRange;
  ClearAllBut(korean, korean->cmn.keptCodes);
  std::memset(static_cast<void*>(info), 0, sizeof(*info));
  if (const uint32_t status = _RN5_WordSymbInitInfo(info)) return status;
  korean->wordSymbInfo = info;
  korean->change.dirty = 1;
  korean->compatibilityJamo = korean->joinsInitials = 1;
  korean->initMarker = kRn5InitMarker;
  korean->userData = userData;
  std::iota(korean->listMap, korean->listMap + kKoMaxListed, uint8_t{0});
  if (const uint32_t status = RN5AWSysInit(&korean->ling, &korean->cmn, info, 1, kKoMaxListed, userData)) return status;
  info->modules[kSlotKorean] = &korean->change;
  return StoreDefaults(korean);
}

uint32_t RN5KLdbInit(RN5KLingInfo* korean, RN5AWLdbReadData readData, uint32_t number, uint32_t secondary) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (const uint32_t status = RN5AWLdbInit(&korean->ling, readData)) return status;
  if (number != kKoStandardDatabase && number != kKoTrikeyDatabase) return kRn5DatabaseKind;
  if (const uint32_t status = RN5AWLdbSetLanguage(&korean->ling, number, secondary)) return status;
  EnterScheme(korean, number);
  korean->secondaryLanguage = secondary;
  return kRn5Ok;
}

uint32_t RN5KLdbGetVersion(RN5KLingInfo* korean, uint16_t* text, uint32_t capacity, uint16_t* length) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWLdbGetVersion(&korean->ling, text, capacity, length);
}

uint32_t RN5KEnableTrikey(RN5KLingInfo* korean) { return ChangeScheme(korean, kKoTrikeyDatabase); }
uint32_t RN5KDisableTrikey(RN5KLingInfo* korean) { return ChangeScheme(korean, kKoStandardDatabase); }

uint32_t RN5KRUDBInit(RN5KLingInfo* korean, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if ((buffer == nullptr) != (size == 0)) return kRn5NullArgument;
  if (buffer && size < kKoRudbMinSize) return kRn5SizeWrong;
  uint8_t* const boundStandard = korean->standardRudb;
  uint8_t* const boundTrikey = korean->trikeyRudb;
  korean->standardRudb = korean->trikeyRudb = nullptr;
  if (!buffer) return RN5AWRUDBInit(&korean->ling, nullptr, 0, writeData);

  const uint16_t half = size / 2;
  uint8_t* const trikey = buffer + half;
  ClearHead(korean, buffer, half, writeData);
  ClearHead(korean, trikey, half, writeData);
  const uint32_t second = BindHalf(korean, boundTrikey, trikey, half, writeData);
  if (second == kRn5UserWordsBound) {
    korean->cmn.rudbData = nullptr;
    return second;
  }
  const uint32_t first = BindHalf(korean, boundStandard, buffer, half, writeData);
  korean->standardRudb = buffer;
  korean->trikeyRudb = trikey;
  korean->cmn.rudbData = korean->trikey ? trikey : buffer;
  return second != kRn5Ok ? second : first;
}

uint32_t RN5KRUDBReset(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWRUDBReset(&korean->ling);
}

uint32_t RN5KUDBGetWordCount(RN5KLingInfo* korean, uint16_t* count) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWUDBGetWordCount(&korean->ling, count);
}

uint32_t RN5KEnableCompatibilityJamo(RN5KLingInfo* korean) {
  return SetSwitch(korean, &RN5KLingInfo::compatibilityJamo, 1);
}
uint32_t RN5KDisableCompatibilityJamo(RN5KLingInfo* korean) {
  return SetSwitch(korean, &RN5KLingInfo::compatibilityJamo, 0);
}
uint32_t RN5KEnableInitialConsonantJoin(RN5KLingInfo* korean) {
  return SetSwitch(korean, &RN5KLingInfo::joinsInitials, 1);
}
uint32_t RN5KDisableInitialConsonantJoin(RN5KLingInfo* korean) {
  return SetSwitch(korean, &RN5KLingInfo::joinsInitials, 0);
}

uint32_t RN5KEnableContextBasedPrediction(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWSetContextBasedPrediction(&korean->ling);
}
uint32_t RN5KDisableContextBasedPrediction(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWClearContextBasedPrediction(&korean->ling);
}
uint32_t RN5KEnableNextWordPrediction(RN5KLingInfo* korean, uint32_t first, uint32_t second) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWSetNextWordPrediction(&korean->ling, first, second);
}
uint32_t RN5KDisableNextWordPrediction(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return RN5AWClearNextWordPrediction(&korean->ling);
}

uint32_t RN5KSetExactInList(RN5KLingInfo* korean, uint32_t mode) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return mode == 1 || mode == 3 ? RN5AWSetExactInList(&korean->ling, mode) : kRn5OutOfRange;
}

uint32_t RN5KGetCodeVersion(uint16_t* text, uint32_t capacity, uint16_t* length) {
  return RN5GetCodeVersion(text, capacity, length);
}

uint32_t RN5KCheckCompileParameters(const RN5CompileSizes& caller, uint8_t* mostListed, uint32_t* lingInfo) {
  constexpr uint32_t kMostListedBit = 0x10000;
  constexpr uint32_t kLingInfoBit = 0x20000;
  uint32_t mask = RN5_CheckCompileParameters(caller);
  if (mask == kCheckFailed || !mostListed || !lingInfo) return kCheckFailed;
  if (*mostListed != kKoMaxListed) mask |= kMostListedBit;
  if (*lingInfo != sizeof(RN5KLingInfo)) mask |= kLingInfoBit;
  *mostListed = kKoMaxListed;
  *lingInfo = sizeof(RN5KLingInfo);
  return mask;
}
