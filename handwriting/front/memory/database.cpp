#include "handwriting/front/memory/database.h"

#include <cstring>

#include "handwriting/front/characters/api.h"
#include "handwriting/front/memory/engine_state.h"
#include "handwriting/front/memory/helpers.h"
#include "handwriting/front/memory/layout.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/line/recogniser.h"
#include "handwriting/hmm/line/word_gaps.h"
#include "handwriting/post/lines/char_pairs.h"
#include "handwriting/post/lines/dictionary_section.h"
#include "handwriting/post/lines/line_records.h"

namespace {

constexpr uint32_t kTableSize = 40;    // nine sections
constexpr uint32_t kOlTableSize = 44;  // and the cut model of OL mode

uint32_t TableSize(Bytes image) { return image.le32(0); }

// An image opens with a table of offsets: section i lies from word i to word i + 1.
struct Span {
  uint32_t start, end;
  bool present() const { return start != 0 && static_cast<int32_t>(end - start) >= 1; }
};
Span SectionSpan(Bytes image, int index) { return {image.le32(4 * index), image.le32(4 * (index + 1))}; }

// True when the table and every section that it announces lie inside the file.
bool IsWhole(Bytes image) {
  if (image.size() < kTableSize || image.size() < TableSize(image)) return false;
  const int sections = TableSize(image) == kOlTableSize ? 10 : 9;
  for (int i = 0; i < sections; ++i) {
    const Span span = SectionSpan(image, i);
    if (span.present() && span.end > image.size()) return false;
  }
  return true;
}

// Empty when absent: its offset is 0, or the next one is not beyond it.
Bytes Section(Bytes image, int index) {
  const Span span = SectionSpan(image, index);
  return span.present() ? image.part(span.start, span.end - span.start) : Bytes();
}

// The cut model is section 3, or section 9 in OL mode. Without one, all ways to cut a line look alike. Its size follows
// from the language, so that must be settled.
int16_t BindCutModel(Bytes database, HwrEngineState* state) {
  const int section = state->olMode ? 9 : 3;
  const Span span = SectionSpan(database, section);
  hcrReleaseGmmModel(&state->gmmModel);
  if (state->olMode && span.start == span.end) return kHwrBadDatabase;
  if (!span.present()) return kHwrOk;
  const bool isWhole =
      hcrLoadGmmModel(Section(database, section), span.start, state->language, state->olMode, &state->gmmModel);
  return isWhole ? kHwrOk : kHwrBadDatabase;
}

int16_t BindRecogniser(Bytes model, HwrEngineState* state) {
  uint8_t* memory = AreaOf<uint8_t>(state, kAreaRecogniser);
  if (model) return WTRecognizeInitEx(memory, kWTRamSize, model, 0, 0, 4096, 4096);
  std::memset(memory, 0, kWTRamSize);  // recognition then answers that it has no model
  return kHwrOk;
}

void BindLookAlikes(Bytes image, HwrEngineState* state) {
  const Bytes table = Section(image, 2);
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
  if (!IsWhole(dictionary)) return kHwrBadDictionary;
  if (Section(dictionary, 0) && TableSize(dictionary) != kTableSize) return kHwrBadDictionary;
  const uint16_t language = HwrImageLanguage(dictionary);
  if (state->language == kLanguageTraditional && IsChineseLanguage(language)) state->language = language;
  if (language != state->language) return kHwrBadDictionary;

  HcrCharLmState* pairs = CharLmOf(state);
  if (const Bytes section = Section(dictionary, 1); section && pairs) hcrSegLoadLm(section, pairs);
  for (int i : {2, 3}) {  // the later one counts
    const Bytes words = Section(dictionary, i);
    if (!words) continue;
    if (int16_t status = hcrPostLoadDict(words, state)) return status;
  }
  return kHwrOk;
}

}  // namespace

uint16_t HwrImageLanguage(Bytes image) { return image.le16(TableSize(image)); }

int16_t hcrLoadDbCJK(Bytes database, Bytes dictionary, HwrEngineState* state) {
  const uint32_t tableSize = TableSize(database);
  if (!IsWhole(database)) return kHwrBadDatabase;
  if (Section(database, 0) && tableSize != kTableSize && tableSize != kOlTableSize) return kHwrBadDatabase;
  if (state->olMode && tableSize == kTableSize) return kHwrBadDatabase;

  state->segPathLimit = IsCjkLanguage(state->language) ? 32 : 16;
  state->segCapacity = kLineStrokes;
  state->strokeCapacity = kPageStrokes;
  state->scratch = {};
  if (hcrLayoutCJK(state->memMap, state->language) == 0) return kHwrUnsupported;
  InitPostProcessing(state);

  if (int16_t status = BindRecogniser(Section(database, 1), state)) return status;
  BindLookAlikes(database, state);
  ReadRescoreSteps(Section(database, 4), state);
  if (int16_t status = hcrResetHmm(database, state)) return status;
  if (dictionary.data()) {
    if (int16_t status = BindDictionary(dictionary, state)) return status;
  }
  if (int16_t status = BindCutModel(database, state)) return status;
  hcrSetSegmentParam(state);
  hcrSetPostprocParam(state);
  return kHwrOk;
}

int16_t hcrResetHmm(Bytes database, HwrEngineState* state) {
  const Bytes model = Section(database, 6);
  if (state->language != kLanguageKorean) return model ? kHwrKoreanModel : kHwrOk;
  auto* recogniser = AreaOf<KhwHmmState>(state, kAreaHmmParams);
  KhwHmmRelease(recogniser);
  if (!model) return kHwrOk;
  const int16_t status = KhwHmmApiInit(
      model, recogniser, AreaOf<uint8_t>(state, kAreaKhwModel), AreaOf<uint8_t>(state, kAreaKhwFeatures),
      AreaOf<uint8_t>(state, kAreaKhwLattice), state->memMap[kAreaKhwModelSize], state->memMap[kAreaKhwLatticeSize]);
  return status == kKhwOk ? int16_t{kHwrOk} : status;
}

int16_t hcrLoadDbEur(Bytes database, HwrEngineState* state) {
  if (!IsWhole(database)) return kHwrBadDatabase;
  if (Section(database, 0) && TableSize(database) != kTableSize) return kHwrBadDatabase;

  state->segPathLimit = 16;
  state->segCapacity = kLineStrokes;
  state->strokeCapacity = kPageStrokes;
  hcrLayoutEur(state->memMap, &state->scratch);
  state->wordTablePresent = 0;
  state->wordCount = 0;
  state->eurAuxData = 0;
  if (state->language < 10 || state->language > 16) return kHwrOk;  // nobody reads these
  const Bytes gapModel = Section(database, 2);
  if (SectionSpan(database, 1).start != 0 && gapModel) {
    if (!IsGapModel(gapModel)) return kHwrBadDatabase;
    state->eurAuxData = SectionSpan(database, 2).start;
  }
  const Bytes lineModel = Section(database, 1);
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
