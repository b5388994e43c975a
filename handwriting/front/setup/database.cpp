#include "handwriting/front/setup/database.h"

#include <cstring>

#include "handwriting/characters/api.h"
#include "handwriting/front/setup/layout.h"
#include "handwriting/ground/char_pairs.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/look_alikes.h"
#include "handwriting/ground/memory/sections.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/line/recogniser.h"
#include "handwriting/hmm/line/word_gaps.h"
#include "handwriting/post/lines/dictionary_section.h"
#include "handwriting/post/lines/line_records.h"

namespace {

// The cut model is section 3, or section 9 in OL mode. Without one, all ways to cut a line look alike. Its size follows
// from the language, so that must be settled.
int16_t BindCutModel(Bytes database, HwrEngineState* state) {
  const int section = state->olMode ? 9 : 3;
  const HwrSpan span = HwrSectionSpan(database, section);
  hcrReleaseGmmModel(&state->gmmModel);
  if (state->olMode && span.start == span.end) return kHwrBadDatabase;
  if (!span.present()) return kHwrOk;
  const bool isWhole =
      hcrLoadGmmModel(HwrSection(database, section), span.start, state->language, state->olMode, &state->gmmModel);
  return isWhole ? kHwrOk : kHwrBadDatabase;
}

int16_t BindRecogniser(Bytes model, HwrEngineState* state) {
  uint8_t* memory = AreaOf<uint8_t>(state, kAreaRecogniser);
  if (model) return WTRecognizeInitEx(memory, kWTRamSize, model, 0, 0, 4096, 4096);
  std::memset(memory, 0, kWTRamSize);  // recognition then answers that it has no model
  return kHwrOk;
}

void BindLookAlikes(Bytes image, HwrEngineState* state) {
  const Bytes table = HwrSection(image, 2);
  state->lookAlikeCount = static_cast<uint16_t>(table.size() / sizeof(HwrLookAlike));
  state->lookAlikeTable =
      static_cast<int16_t>(state->lookAlikeCount) > 0 ? static_cast<uint32_t>(table.data() - image.data()) : 0;
}

void ReadRescoreSteps(Bytes values, HwrEngineState* state) {
  std::memset(state->rescoreSteps, 0, sizeof(state->rescoreSteps));
  constexpr int kEntries[] = {0, 1, 2, 3, 4, 10, 11};
  for (int i = 0; i < 7; ++i) state->rescoreSteps[kEntries[i]] = values.le16(2 * i);
}

// What reads lines begins without a table of pairs and without words.
void InitPostProcessing(HwrEngineState* state) {
  *AreaOf<HcrDictStructW>(state, kAreaPostDict) = {};
  if (HcrCharLmState* pairs = CharLmOf(state)) *pairs = {};
  hcrPostInitGlobalDs(AreaOf<HcrPostState>(state, kAreaPostState), state->memMap[kAreaPostData], kMaxPathSegs);
}

// A dictionary must be of the database's language. The Chinese of a traditional database is told by its dictionary.
int16_t BindDictionary(Bytes dictionary, HwrEngineState* state) {
  if (!HwrIsWhole(dictionary)) return kHwrBadDictionary;
  if (HwrSection(dictionary, 0) && HwrTableSize(dictionary) != kHwrTableSize) return kHwrBadDictionary;
  const uint16_t language = HwrImageLanguage(dictionary);
  if (state->language == kLanguageTraditional && IsChineseLanguage(language)) state->language = language;
  if (language != state->language) return kHwrBadDictionary;

  HcrCharLmState* pairs = CharLmOf(state);
  if (const Bytes section = HwrSection(dictionary, 1); section && pairs) hcrSegLoadLm(section, pairs);
  for (int i : {2, 3}) {  // the later one counts
    const Bytes words = HwrSection(dictionary, i);
    if (!words) continue;
    if (int16_t status = hcrPostLoadDict(words, state)) return status;
  }
  return kHwrOk;
}

}  // namespace

int16_t hcrLoadDbCJK(Bytes database, Bytes dictionary, HwrEngineState* state) {
  const uint32_t tableSize = HwrTableSize(database);
  if (!HwrIsWhole(database)) return kHwrBadDatabase;
  if (HwrSection(database, 0) && tableSize != kHwrTableSize && tableSize != kHwrOlTableSize) return kHwrBadDatabase;
  if (state->olMode && tableSize == kHwrTableSize) return kHwrBadDatabase;

  state->segPathLimit = IsCjkLanguage(state->language) ? 32 : 16;
  state->segCapacity = kLineStrokes;
  state->strokeCapacity = kPageStrokes;
  state->scratch = {};
  if (hcrLayoutCJK(state->memMap, state->language) == 0) return kHwrUnsupported;
  InitPostProcessing(state);

  if (int16_t status = BindRecogniser(HwrSection(database, 1), state)) return status;
  BindLookAlikes(database, state);
  ReadRescoreSteps(HwrSection(database, 4), state);
  if (int16_t status = hcrResetHmm(database, state)) return status;
  if (dictionary.data()) {
    if (int16_t status = BindDictionary(dictionary, state)) return status;
  }
  if (int16_t status = BindCutModel(database, state)) return status;
  hcrSetSegmentParam(state);
  hcrSetPostprocParam(state);
  return kHwrOk;
}

int16_t hcrLoadDbEur(Bytes database, HwrEngineState* state) {
  if (!HwrIsWhole(database)) return kHwrBadDatabase;
  if (HwrSection(database, 0) && HwrTableSize(database) != kHwrTableSize) return kHwrBadDatabase;

  state->segPathLimit = 16;
  state->segCapacity = kLineStrokes;
  state->strokeCapacity = kPageStrokes;
  hcrLayoutEur(state->memMap, &state->scratch);
  state->wordTablePresent = 0;
  state->wordCount = 0;
  state->eurAuxData = 0;
  if (state->language < 10 || state->language > 16) return kHwrOk;  // nobody reads these
  const Bytes gapModel = HwrSection(database, 2);
  if (HwrSectionSpan(database, 1).start != 0 && gapModel) {
    if (!IsGapModel(gapModel)) return kHwrBadDatabase;
    state->eurAuxData = HwrSectionSpan(database, 2).start;
  }
  const Bytes lineModel = HwrSection(database, 1);
  return lineModel && HwrhmmInit(lineModel, state) != kHmmOk ? kHwrBadDatabase : kHwrOk;
}

void hcrSetSegmentParam(HwrEngineState* state) {
  switch (state->language) {
    case kLanguageSimplified:
      state->segParams = state->olMode ? HwrSegParams{0.53f,       0.24f,      1089.687378f, 10281.413086f,
                                                      119.718414f, 16.855261f, 3524.725098f, 851.255981f}
                                       : HwrSegParams{0.53f,       0.24f,      -2188.815186f, 2845.458984f,
                                                      109.988274f, 18.680204f, 3524.725098f,  851.255981f};
      return;
    case kLanguageTraditional:
    case 84:
    case 85:
      state->segParams = {0.5f, 0.2f, -3959.312012f, 5099.015137f, 119.332268f, 18.132639f, 3282.555908f, 854.580994f};
      return;
    case kLanguageKorean:
      state->segParams = {0.28f, 0.34f, -3850.300049f, 5537.580078f, 125.0f, 16.9f, 4149.817871f, 1173.274048f};
      return;
    case kLanguageJapanese:
      state->segParams = {0.32f, 0.12f, -20.569f, 10277.211914f, 128.826996f, 16.969f, 3519.199951f, 1486.463013f};
      return;
    default:
      state->segParams = {0.55f, 0.0f, -321.34433f, 3984.806396f, 93.110161f, 31.429977f, 0.0f, 0.0f};
  }
}

void hcrSetPostprocParam(HwrEngineState* state) {
  constexpr uint16_t kTraditionalRange = 0x2000;
  struct Row {
    uint16_t letterThreshold;
    float stepFactor, lmWeight, scoreFactor;
  };
  Row row{0, 0.0f, 0.0f, 0.0f};
  uint16_t language = state->language;
  if (language == kLanguageTraditional) language = state->rangeFlags & kTraditionalRange ? 84 : 85;
  switch (language) {
    case kLanguageSimplified:
      row = state->olMode ? Row{125, 175.0f, 0.16f, 0.0f} : Row{150, 150.0f, 0.24f, 0.0f};
      break;
    case 84:
      row = {125, 150.0f, 0.1f, 0.0f};
      break;
    case 85:
      row = {130, 120.0f, 0.16f, 0.0f};
      break;
    case kLanguageJapanese:
      row = {170, 0.08f, 0.15f, 0.2f};
      break;
    case kLanguageKorean:
      row = {125, 0.045f, 0.145f, 0.21f};
      break;
    case 3:
      row = {135, 130.0f, 0.145f, 0.22f};
      break;
  }
  state->postParams = {200, row.letterThreshold, row.stepFactor, row.lmWeight, row.scoreFactor, -1.0f, 0, -1, 5};
}
