#include "engine/alpha/setup/options.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/database/image.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/language_tables.h"

namespace {

// Where a setter must stop: not initialised, or a list stands for the input.
uint32_t CheckSetter(const RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  return _RN5AWInvalidateSelList(ling->lingCmnInfo->wordSymbInfo);
}

// Stores a value that differs. True when it did.
template <typename Field>
bool Store(RN5AWLingInfo* ling, Field RN5AWOptions::*field, uint32_t value) {
  Field& stored = ling->lingCmnInfo->options.*field;
  if (stored == value) return false;
  stored = static_cast<Field>(value);
  return true;
}

template <typename Field>
uint32_t Set(RN5AWLingInfo* ling, Field RN5AWOptions::*field, uint32_t value, bool inRange = true) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  if (!inRange) return kRn5OutOfRange;
  if (Store(ling, field, value)) _RN5AWMarkOptionsChanged(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}

// For options that the lists don't depend on.
uint32_t SetQuietly(RN5AWLingInfo* ling, uint8_t RN5AWOptions::*field, uint32_t value) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  Store(ling, field, value);
  return kRn5Ok;
}

uint32_t SetContextPrediction(RN5AWLingInfo* ling, uint32_t on) {
  if (const uint32_t status = Set(ling, &RN5AWOptions::contextBasedPrediction, on)) return status;
  // The language model is read at validation, and only while it is used.
  _RN5AWLdbActivate(ling, ling->lingCmnInfo->ldbLanguage);
  return kRn5Ok;
}

uint32_t SetSubstitution(RN5AWLingInfo* ling, uint8_t RN5AWOptions::*field, uint32_t on) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  if (field == &RN5AWOptions::userAutoSubstitution && !ling->lingCmnInfo->asdbData) return kRn5NoSubstitutions;
  if (!Store(ling, field, on)) return kRn5Ok;
  ling->lingCmnInfo->autoSubstitutions.positions[0] = ling->lingCmnInfo->autoSubstitutions.positions[1] = 0;
  _RN5AWMarkOptionsChanged(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}

uint32_t SetLanguageSwitch(RN5AWLingInfo* ling, uint32_t on) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  if (!Store(ling, &RN5AWOptions::activeLanguageSwitch, on)) return kRn5Ok;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  cmn->wordSymbInfo->secondaryActive = 0;
  cmn->build.recentLanguages[0] = cmn->build.recentLanguages[1] = cmn->primaryLanguage;
  _RN5AWMarkOptionsChanged(cmn->wordSymbInfo);
  return kRn5Ok;
}

uint32_t SetDatabases(RN5AWLingInfo* ling, uint32_t set, uint32_t clear) {
  constexpr uint32_t kAll = 0x3F;
  if (const uint32_t status = CheckSetter(ling)) return status;
  const uint32_t now = ling->lingCmnInfo->options.enabledDatabases;
  if (Store(ling, &RN5AWOptions::enabledDatabases, (now | (set & kAll)) & ~clear)) {
    _RN5AWMarkOptionsChanged(ling->lingCmnInfo->wordSymbInfo);
  }
  return kRn5Ok;
}

uint32_t SetPair(RN5AWLingInfo* ling, uint8_t (RN5AWOptions::*field)[2], uint8_t first, uint8_t second, uint8_t max) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (first > max || second > max) return kRn5OutOfRange;
  (ling->lingCmnInfo->options.*field)[0] = first;
  (ling->lingCmnInfo->options.*field)[1] = second;
  return kRn5Ok;
}

uint32_t GetPair(RN5AWLingInfo* ling, uint8_t (RN5AWOptions::*field)[2], uint8_t* first, uint8_t* second) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!first || !second) return kRn5NullArgument;
  *first = (ling->lingCmnInfo->options.*field)[0];
  *second = (ling->lingCmnInfo->options.*field)[1];
  return kRn5Ok;
}

}  // namespace

// ---- Options that are one field ----

#define RN5AW_SWITCH(set, clear, field)                                            \
  uint32_t set(RN5AWLingInfo* ling) { return Set(ling, &RN5AWOptions::field, 1); } \
  uint32_t clear(RN5AWLingInfo* ling) { return Set(ling, &RN5AWOptions::field, 0); }
#define RN5AW_QUIET_SWITCH(set, clear, field)                                             \
  uint32_t set(RN5AWLingInfo* ling) { return SetQuietly(ling, &RN5AWOptions::field, 1); } \
  uint32_t clear(RN5AWLingInfo* ling) { return SetQuietly(ling, &RN5AWOptions::field, 0); }

RN5AW_SWITCH(RN5AWSetDBStems, RN5AWClearDBStems, dbStems)
RN5AW_SWITCH(RN5AWSetDBCompletion, RN5AWClearDBCompletion, dbCompletion)
RN5AW_SWITCH(RN5AWSetPostSort, RN5AWClearPostSort, postSort)
RN5AW_SWITCH(RN5AWSetExpandAutoSubstitutions, RN5AWClearExpandAutoSubstitutions, expandAutoSubstitutions)
RN5AW_SWITCH(RN5AWSetAutoSpace, RN5AWClearAutoSpace, autoSpace)
RN5AW_SWITCH(RN5AWSetFastAdaptation, RN5AWClearFastAdaptation, fastAdaptation)
RN5AW_SWITCH(RN5AWSetSpmScoring, RN5AWClearSpmScoring, spmScoring)
RN5AW_SWITCH(RN5SetDownshiftDefault, RN5ClearDownshiftDefault, downshiftDefault)
RN5AW_SWITCH(RN5SetDownshiftAllLDBWords, RN5ClearDownshiftAllLDBWords, downshiftAllLdbWords)
RN5AW_SWITCH(RN5AWSetSpaceSegmentation, RN5AWClearSpaceSegmentation, spaceSegmentation)
RN5AW_SWITCH(RN5AWSetAutoAppendInList, RN5AWClearAutoAppendInList, autoAppendInList)
RN5AW_QUIET_SWITCH(RN5AWSetIncrementalBuilds, RN5AWClearIncrementalBuilds, incrementalBuilds)
RN5AW_QUIET_SWITCH(RN5AWSetContextBasedPredictionManualMode, RN5AWClearContextBasedPredictionManualMode,
                   contextManualMode)
RN5AW_QUIET_SWITCH(RN5AWSetNiceLatency, RN5AWClearNiceLatency, niceLatency)

#undef RN5AW_SWITCH
#undef RN5AW_QUIET_SWITCH

uint32_t RN5AWSetWordStemsPoint(RN5AWLingInfo* ling, uint16_t keys) {
  return Set(ling, &RN5AWOptions::wordStemsPoint, keys, keys >= 1 && keys <= kAwMaxWord);
}
uint32_t RN5AWSetWordCompletionPoint(RN5AWLingInfo* ling, uint16_t keys) {
  return Set(ling, &RN5AWOptions::wordCompletionPoint, keys, keys >= 1 && keys <= kAwMaxWord);
}
uint32_t RN5AWSetSpellCorrectionSearchFilter(RN5AWLingInfo* ling, uint32_t filter) {
  return Set(ling, &RN5AWOptions::searchFilter, filter, filter != 1 && filter <= 5);
}
uint32_t RN5AWSetSpellCorrectionTraceSearchFilter(RN5AWLingInfo* ling, uint32_t filter) {
  return Set(ling, &RN5AWOptions::traceSearchFilter, filter, filter == 2 || filter == 3);
}
uint32_t RN5AWSetSelectionListMode(RN5AWLingInfo* ling, uint32_t mode) {
  return Set(ling, &RN5AWOptions::selectionListMode, mode, mode <= 2);
}
uint32_t _RN5AWSetSelectionListMode(RN5AWLingInfo* ling, uint32_t mode) {
  return Set(ling, &RN5AWOptions::buildMode, mode, mode <= 3);
}
uint32_t RN5AWSetAltMode(RN5AWLingInfo* ling, uint32_t mode) {
  return Set(ling, &RN5AWOptions::altMode, mode, mode <= 1);
}
uint32_t RN5AWSetPrimaryFence(RN5AWLingInfo* ling, uint8_t fence) {
  return Set(ling, &RN5AWOptions::primaryFence, fence);
}
uint32_t RN5AWSetSecondaryFence(RN5AWLingInfo* ling, uint8_t fence) {
  return Set(ling, &RN5AWOptions::secondaryFence, fence);
}

// ---- Options with a rule of their own ----

uint32_t RN5AWSetNextWordPrediction(RN5AWLingInfo* ling, uint32_t first, uint32_t second) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  RN5AWOptions& options = ling->lingCmnInfo->options;
  const uint8_t flags[2] = {first != 0, second != 0};
  const bool changed =
      options.nextWordPrediction != 1 || options.nextWordFlags[0] != flags[0] || options.nextWordFlags[1] != flags[1];
  options.nextWordPrediction = 1;
  options.nextWordFlags[0] = flags[0];
  options.nextWordFlags[1] = flags[1];
  if (changed) _RN5AWMarkOptionsChanged(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}
uint32_t RN5AWClearNextWordPrediction(RN5AWLingInfo* ling) { return Set(ling, &RN5AWOptions::nextWordPrediction, 0); }

uint32_t RN5AWSetSpellCorrectionMode(RN5AWLingInfo* ling, uint32_t mode, uint8_t flag) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  if (mode > 3) return kRn5OutOfRange;
  if (flag && mode == 0) return kRn5ModeConflict;
  if (Store(ling, &RN5AWOptions::spellCorrectionMode, mode)) _RN5AWMarkOptionsChanged(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}

uint32_t RN5AWSetUDBDelayedReorder(RN5AWLingInfo* ling, uint8_t first, uint8_t second) {
  return SetPair(ling, &RN5AWOptions::udbDelayedReorder, first, second, 5);
}
uint32_t RN5AWGetUDBDelayedReorder(RN5AWLingInfo* ling, uint8_t* first, uint8_t* second) {
  return GetPair(ling, &RN5AWOptions::udbDelayedReorder, first, second);
}
uint32_t RN5AWSetExplicitLearning(RN5AWLingInfo* ling, uint8_t first, uint8_t second) {
  return SetPair(ling, &RN5AWOptions::explicitLearning, first, second, 255);
}
uint32_t RN5AWGetExplicitLearning(RN5AWLingInfo* ling, uint8_t* first, uint8_t* second) {
  return GetPair(ling, &RN5AWOptions::explicitLearning, first, second);
}

uint32_t RN5AWSetContextBasedPrediction(RN5AWLingInfo* ling) { return SetContextPrediction(ling, 1); }
uint32_t RN5AWClearContextBasedPrediction(RN5AWLingInfo* ling) { return SetContextPrediction(ling, 0); }
uint32_t RN5AWSetUserDefinedAutoSubstitution(RN5AWLingInfo* ling) {
  return SetSubstitution(ling, &RN5AWOptions::userAutoSubstitution, 1);
}
uint32_t RN5AWClearUserDefinedAutoSubstitution(RN5AWLingInfo* ling) {
  return SetSubstitution(ling, &RN5AWOptions::userAutoSubstitution, 0);
}
uint32_t RN5AWSetLDBAutoSubstitution(RN5AWLingInfo* ling) {
  return SetSubstitution(ling, &RN5AWOptions::ldbAutoSubstitution, 1);
}
uint32_t RN5AWClearLDBAutoSubstitution(RN5AWLingInfo* ling) {
  return SetSubstitution(ling, &RN5AWOptions::ldbAutoSubstitution, 0);
}
uint32_t RN5AWSetActiveLanguageSwitch(RN5AWLingInfo* ling) { return SetLanguageSwitch(ling, 1); }
uint32_t RN5AWClearActiveLanguageSwitch(RN5AWLingInfo* ling) { return SetLanguageSwitch(ling, 0); }
uint32_t RN5AWEnableDBs(RN5AWLingInfo* ling, uint32_t mask) { return SetDatabases(ling, mask, 0); }
uint32_t RN5AWDisableDBs(RN5AWLingInfo* ling, uint32_t mask) { return SetDatabases(ling, 0, mask); }

uint32_t RN5AWSetApplicationContext(RN5AWLingInfo* ling, const RN5AWApplicationContext* context) {
  if (const uint32_t status = CheckSetter(ling)) return status;
  RN5AWApplicationContext& stored = ling->lingCmnInfo->applicationContext;
  if (!context) {
    stored.count = 0;
    return kRn5Ok;
  }
  if (context->count > std::size(context->entries)) return kRn5IndexPastEnd;
  for (uint32_t i = 0; i < context->count; ++i) {
    const uint32_t length = context->entries[i].length;
    if (length < 1 || length > sizeof(context->entries[i].data)) return kRn5IndexPastEnd;
  }
  stored = *context;
  return kRn5Ok;
}

uint32_t RN5AWGetApplicationContext(RN5AWLingInfo* ling, RN5AWApplicationContext* context) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!context) return kRn5NullArgument;
  *context = ling->lingCmnInfo->applicationContext;
  return kRn5Ok;
}

uint32_t RN5AWSetConvertSymb(RN5AWLingInfo* ling, RN5AWConvertSymb convert, uint32_t data) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  ling->convertSymb = convert;
  ling->convertSymbData = data;
  return kRn5Ok;
}

uint32_t RN5AWSetExactInList(RN5AWLingInfo* ling, uint32_t mode) {
  struct Placement {
    uint8_t inList, last, staysDefault;
  };
  constexpr Placement kPlacements[] = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {1, 0, 1}};
  if (const uint32_t status = CheckSetter(ling)) return status;
  if (mode >= std::size(kPlacements)) return kRn5OutOfRange;
  const Placement& placement = kPlacements[mode];
  bool changed = Store(ling, &RN5AWOptions::exactInList, placement.inList);
  changed |= Store(ling, &RN5AWOptions::exactPlacedLast, placement.last);
  changed |= Store(ling, &RN5AWOptions::exactStaysDefault, placement.staysDefault);
  if (changed) _RN5AWMarkOptionsChanged(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}

uint32_t RN5AWGetExactInList(RN5AWLingInfo* ling, uint32_t* mode) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!mode) return kRn5NullArgument;
  const RN5AWOptions& options = ling->lingCmnInfo->options;
  *mode = !options.exactInList ? 0 : options.exactPlacedLast ? 2 : options.exactStaysDefault ? 3 : 1;
  return kRn5Ok;
}

// ---- Punctuation ----

uint32_t RN5AWSetCustomTermPuncts(RN5AWLingInfo* ling, const uint16_t* symbols, uint8_t count) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!symbols) return kRn5NullArgument;
  if (count < 1 || count > kAwMaxTermPuncts) return kRn5SizeWrong;
  if (std::find(symbols, symbols + count, 0) != symbols + count) return kRn5OutOfRange;
  std::copy_n(symbols, count, ling->lingCmnInfo->customTermPuncts);
  ling->lingCmnInfo->customTermPunctCount = count;
  return kRn5Ok;
}

uint32_t RN5AWSetDefaultTermPuncts(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  ling->lingCmnInfo->customTermPunctCount = 0;
  return kRn5Ok;
}

uint32_t RN5AWGetTermPuncts(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbols, uint16_t capacity,
                            uint8_t* count, uint8_t* isDefault) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!symbols || !count || !isDefault) return kRn5NullArgument;
  if (capacity < kAwMaxTermPuncts) return kRn5BufferTooSmall;
  *count = static_cast<uint8_t>(_RN5AWTermPunctCount(ling, language));
  for (uint32_t i = 0; i < *count; ++i) symbols[i] = _RN5AWTermPuncts(ling, language, i);
  *isDefault = ling->lingCmnInfo->customTermPunctCount == 0;
  return kRn5Ok;
}

uint32_t RN5AWSetCustomEmbeddedPunct(RN5AWLingInfo* ling, uint16_t symbol) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (symbol == 0) return kRn5NullArgument;
  ling->lingCmnInfo->customEmbeddedPunct = symbol;
  return kRn5Ok;
}

uint32_t RN5AWSetDefaultEmbeddedPunct(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  ling->lingCmnInfo->customEmbeddedPunct = 0;
  return kRn5Ok;
}

uint32_t RN5AWGetEmbeddedPunct(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbol, uint8_t* isDefault) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!symbol || !isDefault) return kRn5NullArgument;
  *symbol = _RN5AWCompoundSeparator(ling, language);
  *isDefault = ling->lingCmnInfo->customEmbeddedPunct == 0;
  return kRn5Ok;
}

uint32_t RN5AWLockWord(RN5AWLingInfo* ling, uint32_t index) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (cmn->change.dirty) return kRn5ListStale;
  return _RN5_AddCandidateAsExplicit(cmn->wordSymbInfo, &cmn->change, index);
}
