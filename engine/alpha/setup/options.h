// Options and punctuation of an alphabetic engine.
//
// A setter is refused (kRn5ListBuilt) while a selection list stands for typed input, does nothing when the value is
// already set, and otherwise marks every list of the input buffer as stale.
#pragma once

#include "engine/alpha/records/engine.h"

uint32_t RN5AWSetWordStemsPoint(RN5AWLingInfo* ling, uint16_t keys);
uint32_t RN5AWSetWordCompletionPoint(RN5AWLingInfo* ling, uint16_t keys);
uint32_t RN5AWSetDBStems(RN5AWLingInfo* ling);
uint32_t RN5AWClearDBStems(RN5AWLingInfo* ling);
uint32_t RN5AWSetDBCompletion(RN5AWLingInfo* ling);
uint32_t RN5AWClearDBCompletion(RN5AWLingInfo* ling);
uint32_t RN5AWSetNextWordPrediction(RN5AWLingInfo* ling, uint32_t first, uint32_t second);
uint32_t RN5AWClearNextWordPrediction(RN5AWLingInfo* ling);
uint32_t RN5AWSetUDBDelayedReorder(RN5AWLingInfo* ling, uint8_t first, uint8_t second);
uint32_t RN5AWGetUDBDelayedReorder(RN5AWLingInfo* ling, uint8_t* first, uint8_t* second);
// `flag` is refused without correction and changes no result.
uint32_t RN5AWSetSpellCorrectionMode(RN5AWLingInfo* ling, uint32_t mode, uint8_t flag);
uint32_t RN5AWSetSpellCorrectionSearchFilter(RN5AWLingInfo* ling, uint32_t filter);
uint32_t RN5AWSetSpellCorrectionTraceSearchFilter(RN5AWLingInfo* ling, uint32_t filter);
uint32_t RN5AWSetSelectionListMode(RN5AWLingInfo* ling, uint32_t mode);
uint32_t _RN5AWSetSelectionListMode(RN5AWLingInfo* ling, uint32_t mode);
uint32_t RN5AWSetAltMode(RN5AWLingInfo* ling, uint32_t mode);
uint32_t RN5AWSetPostSort(RN5AWLingInfo* ling);
uint32_t RN5AWClearPostSort(RN5AWLingInfo* ling);
uint32_t RN5AWSetContextBasedPrediction(RN5AWLingInfo* ling);
uint32_t RN5AWClearContextBasedPrediction(RN5AWLingInfo* ling);
uint32_t RN5AWSetUserDefinedAutoSubstitution(RN5AWLingInfo* ling);
uint32_t RN5AWClearUserDefinedAutoSubstitution(RN5AWLingInfo* ling);
uint32_t RN5AWSetLDBAutoSubstitution(RN5AWLingInfo* ling);
uint32_t RN5AWClearLDBAutoSubstitution(RN5AWLingInfo* ling);
uint32_t RN5AWSetExpandAutoSubstitutions(RN5AWLingInfo* ling);
uint32_t RN5AWClearExpandAutoSubstitutions(RN5AWLingInfo* ling);
uint32_t RN5AWSetAutoSpace(RN5AWLingInfo* ling);
uint32_t RN5AWClearAutoSpace(RN5AWLingInfo* ling);
uint32_t RN5AWSetIncrementalBuilds(RN5AWLingInfo* ling);
uint32_t RN5AWClearIncrementalBuilds(RN5AWLingInfo* ling);
uint32_t RN5AWSetContextBasedPredictionManualMode(RN5AWLingInfo* ling);
uint32_t RN5AWClearContextBasedPredictionManualMode(RN5AWLingInfo* ling);
uint32_t RN5AWSetNiceLatency(RN5AWLingInfo* ling);
uint32_t RN5AWClearNiceLatency(RN5AWLingInfo* ling);
uint32_t RN5AWSetExplicitLearning(RN5AWLingInfo* ling, uint8_t first, uint8_t second);
uint32_t RN5AWGetExplicitLearning(RN5AWLingInfo* ling, uint8_t* first, uint8_t* second);
uint32_t RN5AWSetFastAdaptation(RN5AWLingInfo* ling);
uint32_t RN5AWClearFastAdaptation(RN5AWLingInfo* ling);
uint32_t RN5AWSetSpmScoring(RN5AWLingInfo* ling);
uint32_t RN5AWClearSpmScoring(RN5AWLingInfo* ling);
// The next two change no result.
uint32_t RN5SetDownshiftDefault(RN5AWLingInfo* ling);
uint32_t RN5ClearDownshiftDefault(RN5AWLingInfo* ling);
uint32_t RN5SetDownshiftAllLDBWords(RN5AWLingInfo* ling);
uint32_t RN5ClearDownshiftAllLDBWords(RN5AWLingInfo* ling);
uint32_t RN5AWSetSpaceSegmentation(RN5AWLingInfo* ling);
uint32_t RN5AWClearSpaceSegmentation(RN5AWLingInfo* ling);
uint32_t RN5AWSetPrimaryFence(RN5AWLingInfo* ling, uint8_t fence);
uint32_t RN5AWSetSecondaryFence(RN5AWLingInfo* ling, uint8_t fence);
uint32_t RN5AWSetActiveLanguageSwitch(RN5AWLingInfo* ling);
uint32_t RN5AWClearActiveLanguageSwitch(RN5AWLingInfo* ling);
// `mask`: RN5AWDatabase bits.
uint32_t RN5AWEnableDBs(RN5AWLingInfo* ling, uint32_t mask);
uint32_t RN5AWDisableDBs(RN5AWLingInfo* ling, uint32_t mask);
uint32_t RN5AWSetApplicationContext(RN5AWLingInfo* ling, const RN5AWApplicationContext* context);
uint32_t RN5AWGetApplicationContext(RN5AWLingInfo* ling, RN5AWApplicationContext* context);
uint32_t RN5AWSetConvertSymb(RN5AWLingInfo* ling, RN5AWConvertSymb convert, uint32_t data);

// The exact word in the list: 0 off, 1 first, 2 last, 3 first and always the default.
uint32_t RN5AWSetExactInList(RN5AWLingInfo* ling, uint32_t mode);
uint32_t RN5AWGetExactInList(RN5AWLingInfo* ling, uint32_t* mode);
uint32_t RN5AWSetAutoAppendInList(RN5AWLingInfo* ling);
uint32_t RN5AWClearAutoAppendInList(RN5AWLingInfo* ling);

// ---- Punctuation: the caller's own set, else the language's ----

uint32_t RN5AWSetCustomTermPuncts(RN5AWLingInfo* ling, const uint16_t* symbols, uint8_t count);
uint32_t RN5AWSetDefaultTermPuncts(RN5AWLingInfo* ling);
uint32_t RN5AWGetTermPuncts(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbols, uint16_t capacity,
                            uint8_t* count, uint8_t* isDefault);
uint32_t RN5AWSetCustomEmbeddedPunct(RN5AWLingInfo* ling, uint16_t symbol);
uint32_t RN5AWSetDefaultEmbeddedPunct(RN5AWLingInfo* ling);
uint32_t RN5AWGetEmbeddedPunct(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbol, uint8_t* isDefault);

// Fixes the input to entry `index` of the list.
uint32_t RN5AWLockWord(RN5AWLingInfo* ling, uint32_t index);
