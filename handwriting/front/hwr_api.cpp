#include "handwriting/front/hwr_api.h"

#include <algorithm>

#include "handwriting/characters/api.h"
#include "handwriting/front/drivers/char_driver.h"
#include "handwriting/front/drivers/european_driver.h"
#include "handwriting/front/drivers/text_driver.h"
#include "handwriting/front/preparation/dots.h"
#include "handwriting/front/preparation/gestures.h"
#include "handwriting/front/preparation/ink_cleanup.h"
#include "handwriting/front/preparation/thinning.h"
#include "handwriting/front/setup/database.h"
#include "handwriting/front/setup/layout.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/memory/sections.h"
#include "handwriting/hmm/line/recogniser.h"

namespace {

HwrEngineState* StateOf(void* block) { return static_cast<HwrEngineState*>(block); }

bool UsesCharacterRecogniser(uint16_t language) { return IsCjkLanguage(language) || IsCjkEuropean(language); }

WTRecogState* RecogniserOf(HwrEngineState* state) {
  return UsesCharacterRecogniser(state->language) ? AreaOf<WTRecogState>(state, kAreaRecogniser) : nullptr;
}

void Unbind(HwrEngineState* state) {
  HwrhmmRelease(state);
  state->rangeFlags = 0;
  state->dbImage = {};
  state->dictImage = {};
  state->inkPointCount = 0;
  state->wordRegionCount = 0;
  state->language = kLanguageUnbound;
}

int16_t BindDatabase(Bytes database, Bytes dictionary, HwrEngineState* state) {
  state->dbImage = database;
  state->dictImage = dictionary;
  state->sentenceStart = 1;
  if (UsesCharacterRecogniser(state->language)) return hcrLoadDbCJK(database, dictionary, state);
  return IsLineEuropean(state->language) ? hcrLoadDbEur(database, state) : int16_t{kHwrUnsupported};
}

// Ink as the rooms behind expect it, made so in place: every stroke has points, its mark is (0xFFFF, 0), and only the
// last pair ends the ink. A mark that ends nothing is dropped. Returns the number of pairs.
uint16_t TidyInk(uint16_t* ink, uint16_t pairCount) {
  uint16_t* to = ink;
  bool isOpen = false;
  for (size_t i = 0; i + 1 < pairCount; ++i) {
    const uint16_t x = ink[2 * i], y = ink[2 * i + 1];
    const bool isPoint = x != 0xFFFF;
    if (!isPoint && !isOpen) continue;
    isOpen = isPoint;
    *to++ = x;
    *to++ = isPoint ? y : uint16_t{0};
  }
  to[0] = to[1] = 0xFFFF;
  return static_cast<uint16_t>((to - ink) / 2 + 1);
}

// Shared by both recognitions.
void BeginInk(HwrEngineState* state, uint16_t* ink, uint16_t pairCount, const uint16_t* previous,
              uint16_t previousLength) {
  state->inkPoints = ink;
  state->inkPointCount = TidyInk(ink, pairCount);
  state->contextChar = previous && previousLength ? previous[previousLength - 1] : 0;
  state->lineContextChar = 0;
  state->charInfoCount = 0;
  __atomic_store_n(&state->stopFlag, uint16_t{0}, __ATOMIC_RELAXED);
}

bool IsEnded(const uint16_t* ink, uint16_t pairCount) {
  return pairCount >= 3 && ink[2 * pairCount - 2] == 0xFFFF && ink[2 * pairCount - 1] == 0xFFFF;
}

// A caret or a dash alone stands for the space gesture, where gestures are on.
void hcrFixLoneSymbol(const HwrEngineState* state) {
  uint16_t* first = state->resultBuffer;
  if (!GesturesApply(*state) || first[0] == 0 || first[1] != 0xFFFF) return;
  if (first[0] == '^' || (first[0] == '-' && !IsChineseLanguage(state->language))) first[0] = ' ';
}

void AnswerDots(HwrEngineState* state, uint16_t answer) {
  uint16_t* result = state->resultBuffer;
  result[0] = answer == 0xFFFF ? 0 : answer;
  result[1] = 0xFFFF;
  result[2] = 0;
  if (!state->charInfoOut) return;
  HwrCharInfo& info = state->charInfoOut[0];
  info = {};
  info.inkRun[0] = state->inkPoints;
  info.runLength[0] = state->inkPointCount;
  info.runCount = 1;
  state->charInfoCount = 1;
}

// The result of quick looks at the ink, else of the recognisers.
int16_t RecogniseText(HwrEngineState* state) {
  const int widest = IsChineseLanguage(state->language) ? kWidestInCharacters : kWidestInWords;
  state->inkPointCount = static_cast<uint16_t>(ThinDenseInk(state->inkPoints, state->inkPointCount, widest));
  uint16_t skipped = 0;
  if (RemoveNPoint(state->inkPoints, &state->inkPointCount, &skipped, state->refSize, state->language)) {
    state->inkPoints += skipped;
  }
  hcrRecogGesture(state);
  if (state->resultBuffer[0]) return kHwrOk;
  if (const uint16_t answer = hcrPreprocCheckDot(state->language, state->rangeFlags, state->inkPoints,
                                                 state->inkPointCount, state->refSize)) {
    AnswerDots(state, answer);
    return kHwrOk;
  }
  int16_t status = kHwrUnsupported;
  if (IsLineEuropean(state->language)) {
    status = hcrRecogTextEur(state);
  } else if (UsesCharacterRecogniser(state->language)) {
    --state->inkPointCount;  // without the end pair
    status = hcrRecogTextCJK(state);
  }
  hcrFixLoneSymbol(state);
  return status;
}

}  // namespace

uint32_t HwrGetVersion() { return 20302; }

uint32_t HwrGetDbVersion(Bytes database) {
  // The stamp is a section of exactly one number.
  const uint32_t start = database.le32(5 * 4);
  return database.le32(6 * 4) - start == 4 ? database.le32(start) : 0;
}

int16_t HwrGetRamSize(uint32_t* size, uint16_t language) {
  if (!size) return kHwrNull;
  if (IsCjkLanguage(language)) {
    // Such a block can also take the European model, for Latin words in the text.
    *size = std::max(hcrGetGlobalMemSizeCJK(language), hcrGetGlobalMemSizeEur());
  } else if (IsCjkEuropean(language)) {
    *size = hcrGetGlobalMemSizeCJK(language);
  } else if (IsLineEuropean(language)) {
    *size = hcrGetGlobalMemSizeEur();
  } else {
    return kHwrUnsupported;
  }
  return kHwrOk;
}

int16_t HwrLoadDB(Bytes database, Bytes dictionary, void* block, uint16_t olMode) {
  if (!block) return kHwrNull;
  HwrEngineState* state = StateOf(block);
  Unbind(state);
  if (!database.data()) return kHwrNull;
  state->olMode = olMode;
  const uint16_t language = HwrImageLanguage(database);
  if (language >= kLanguageUnbound || (olMode && !IsChineseLanguage(language))) return kHwrUnsupported;
  state->language = language;
  const int16_t status = BindDatabase(database, dictionary, state);
  if (status != kHwrOk) Unbind(state);
  return status;
}

void HwrReleaseDB(void* block) {
  if (block) Unbind(StateOf(block));
}

int16_t HwrSetRange(uint16_t range, void* block) {
  if (!block) return kHwrNull;
  HwrEngineState* state = StateOf(block);
  const bool european = IsLineEuropean(state->language);
  if (!european && !UsesCharacterRecogniser(state->language)) return kHwrUnsupported;
  state->rangeFlags = range;
  if (european) return kHwrOk;
  if (state->language == kLanguageTraditional) {
    hcrSetSegmentParam(state);
    hcrSetPostprocParam(state);
  }
  return WTSetRange(static_cast<int16_t>(range), RecogniserOf(state));
}

int16_t HwrSetRect(uint16_t width, uint16_t height, uint16_t referenceSize, void* block) {
  if (!block) return kHwrNull;
  if (height < 32 || width < 32) return kHwrAreaTooSmall;
  if (height > 4096 || width > 4096) return kHwrAreaTooLarge;
  HwrEngineState* state = StateOf(block);
  const int16_t status =
      IsLineEuropean(state->language) ? int16_t{kHwrOk} : WTSetWriteArea(0, 0, width, height, RecogniserOf(state));
  if (status == kHwrOk) {
    state->areaWidth = width;
    state->areaHeight = height;
  }
  if (referenceSize == 0) return kHwrNoReferenceSize;
  state->refSize = referenceSize;
  return status;
}

size_t HwrThinInk(uint16_t* ink, size_t pairCount) { return ThinLongInk(ink, pairCount); }

int16_t HwrRecogChar(uint16_t* ink, uint16_t pointCount, void* block, uint16_t* candidates, uint16_t candidateCount,
                     const uint16_t* previous, uint16_t previousLength) {
  if (!block) return kHwrNull;
  HwrEngineState* state = StateOf(block);
  if (!UsesCharacterRecogniser(state->language)) {
    state->inkPointCount = 0;
    return kHwrUnsupported;
  }
  if (!ink || !candidates) return kHwrNull;
  if (pointCount > kMaxInkPairs) return kHwrTooManyPoints;
  if (!IsEnded(ink, pointCount)) return kHwrInkNotEnded;
  if (candidateCount == 0) return kHwrNoCandidates;

  BeginInk(state, ink, pointCount, previous, previousLength);
  state->recogKind = 0;
  state->resultBuffer = candidates;
  state->candCount = std::min(candidateCount, kMaxCandidates);
  state->charInfoOut = nullptr;
  hcrRecogGesture(state);
  int16_t status = kHwrOk;
  if (candidates[0] == 0) {
    state->inkPointCount = static_cast<uint16_t>(ThinTaps(ink, state->inkPointCount));
    --state->inkPointCount;  // without the end pair
    status = hcrRecogChar(state);
    if (status == kHwrOk) hcrFixLoneSymbol(state);
  }
  state->inkPointCount = 0;
  return status;
}

int16_t HwrRecogText(uint16_t* ink, uint16_t pointCount, uint16_t textFlag, void* block, uint16_t* candidates,
                     uint16_t candidateCount, HwrCharInfo* characters, uint16_t* characterCount,
                     const uint16_t* previous, uint16_t previousLength) {
  if (!block) return kHwrNull;
  HwrEngineState* state = StateOf(block);
  // The words of the text before are gone, also where this ink is refused or a quick look at it is enough.
  state->wordTablePresent = state->wordRegionCount = state->placedWordCount = 0;
  state->inkPointCount = 0;
  if (!candidates || !ink) return kHwrNull;
  if (!IsEnded(ink, pointCount)) return kHwrInkNotEnded;
  if (pointCount > kMaxInkPairs) return kHwrTooManyPoints;

  BeginInk(state, ink, pointCount, previous, previousLength);
  state->recogKind = textFlag ? 3 : 2;
  state->lineIndex = 0;
  candidates[0] = 0;
  state->resultBuffer = candidates;
  state->candCount = candidateCount == 0 ? kMaxCandidates : std::min(candidateCount, kMaxCandidates);
  state->charInfoOut = characters;
  state->textWorkArea = {state->memMap[kAreaTextWork]};
  const int16_t status = RecogniseText(state);
  if (characterCount && (status == kHwrOk || IsLineEuropean(state->language))) {
    *characterCount = state->charInfoCount;
  }
  state->inkPointCount = 0;
  return status;
}

int16_t HwrRecogText1(uint16_t* ink, uint16_t pointCount, uint16_t textFlag, void* block, uint16_t* candidates,
                      uint16_t candidateCount, HwrCharInfo* characters, uint16_t* characterCount,
                      const uint16_t* previous, uint16_t previousLength, float recognitionWeight, float modelWeight) {
  if (block) {
    HwrSegParams& params = StateOf(block)->segParams;
    if (recognitionWeight > -0.1f) params.pathRecWeight = recognitionWeight;
    if (modelWeight > -0.1f) params.pathLmWeight = modelWeight;
  }
  return HwrRecogText(ink, pointCount, textFlag, block, candidates, candidateCount, characters, characterCount,
                      previous, previousLength);
}

int16_t HwrRecogString() { return kHwrNotOffered; }

int16_t HwrGetWordRect(uint16_t index, uint16_t* left, uint16_t* top, uint16_t* right, uint16_t* bottom,
                       uint16_t* points, uint16_t* pointCount, void* block) {
  if (!left || !top || !right || !bottom || !points || !pointCount || !block) return kHwrNoState;
  HwrEngineState* state = StateOf(block);
  if (!IsLineEuropean(state->language) || !state->wordTablePresent || index >= state->wordCount) return kHwrNoState;
  const uint16_t* rect = AreaOf<uint16_t>(state, kAreaWordRects) + 4 * index;
  *left = rect[0];
  *top = rect[1];
  *right = rect[2];
  *bottom = rect[3];
  const uint16_t length = AreaOf<uint16_t>(state, kAreaWordInkLength)[index];
  const uint16_t* ink = AreaOf<uint16_t>(state, kAreaWordInk) + AreaOf<uint16_t>(state, kAreaWordInkStart)[index];
  std::fill_n(std::copy_n(ink, length, points), 2, uint16_t{0xFFFF});
  *pointCount = static_cast<uint16_t>(length / 2 + 1);
  return kHwrOk;
}

int16_t HwrStopRecog(void* block) {
  if (!block) return kHwrNoState;
  __atomic_store_n(&StateOf(block)->stopFlag, uint16_t{1}, __ATOMIC_RELAXED);
  return kHwrOk;
}
