// Chooses the texts of a Chinese, Japanese or Korean line.
#include <algorithm>

#include "base/numbers.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/cand_passes.h"
#include "handwriting/post/lines/char_search.h"
#include "handwriting/post/lines/dictionary_section.h"
#include "handwriting/post/lines/latin_words.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/over_split.h"
#include "handwriting/post/lines/text_ink.h"
#include "handwriting/post/lines/word_passes.h"
#include "handwriting/post/lines/word_search.h"
#include "handwriting/post/rescoring.h"
#include "handwriting/post/structural/language_rules.h"
#include "handwriting/post/text_post.h"

namespace {

constexpr uint16_t kCircle = u'。';

// How much worse the characters of each further path count.
void SetPathSteps(HwrEngineState* state) {
  uint16_t* steps = state->rescoreSteps;
  const float factor = state->postParams.stepFactor;
  for (int i = 1; i < 10; ++i) {
    if (state->language == kLanguageKorean) {
      steps[i] = static_cast<uint16_t>(30 * i);
    } else if (state->language == kLanguageJapanese) {
      steps[i] = Saturate<uint16_t>(static_cast<double>(factor) * i + 0.5);
    } else {
      steps[i] = Saturate<uint16_t>(factor * static_cast<float>(i));
    }
  }
  steps[10] = IsChineseLanguage(state->language) ? 100 : 70;
}

// Two Chinese characters side by side are wider than any one, whatever that may be read as. Where each is written over
// the last, only a flat one such as 二 is so wide.
void DropWideCharacters(HcrPostInput* input) {
  const HwrEngineState& state = *input->engine;
  if (!IsChineseLanguage(state.language) || state.olMode || input->paths[0].segCount < 2) return;
  for (HcrWordPath* path = input->paths + 1; path < input->paths + input->pathCount; ++path) {
    if (path->segCount == 1 && 5 * path->segs[0].width > 8 * path->segs[0].height) path->segCount = 0;
  }
}

void ChooseTexts(const HcrPostInput& input, HcrSegCandRecord* record) {
  HwrEngineState* state = input.engine;
  const bool isChinese = IsChineseLanguage(state->language);
  if (const HcrDictStructW* words = isChinese ? nullptr : WordsOf(state)) {
    return PostProcForWord2LM(input, *words, record);
  }
  const HcrWordCandList none(AreaOf<HcrWordCand>(state, kAreaWordCands));
  HcrWordCandList readings(AreaOf<HcrWordCand>(state, kAreaMoreWordCands));
  if (isChinese) hcrPostCharLm(input, &readings);
  if (readings.count == 0) hcrPostPathAvgWords(input, &readings);
  hcrPostMakeLineCands(input, none, readings, state->candCount, record);
}

// Three small circles are an ellipsis, whatever each was taken for.
void ReadCircles(const HcrPostInput& input, HcrSegCandRecord* record) {
  uint16_t* text = record->cand[0];
  if (record->candCount == 0 || record->candPath < 0 || LengthOf(text) != 3) return;
  const HcrPathSeg* segs = input.paths[record->candPath].segs;
  const int most = input.engine->refSize;
  for (int i = 0; i < 3; ++i) {
    if (text[i] != 'O' && text[i] != '0' && text[i] != 'o' && text[i] != kCircle) return;
    if (2 * (segs[i].right - segs[i].left + 1) > most || 2 * (segs[i].bottom - segs[i].top + 1) > most) return;
  }
  std::fill_n(text, 3, kCircle);
}

}  // namespace

int16_t hcrPostprocForTextCK(HcrPostInput* input) {
  HwrEngineState* state = input->engine;
  if (!IsCjkLanguage(state->language)) return kHwrOtherLanguage;
  HcrSegCandRecord* record = LineRecordOf(state, input->lineIndex);
  ClearLineRecord(record);
  if (input->pathCount < 1) return kHwrOk;

  SetPathSteps(state);
  hcrPostRecogRescoring(input);
  DropWideCharacters(input);
  hcrPostWidenCands(input);
  JudgeStrokes(input);
  if (state->language == kLanguageKorean && input->recogKind > 1) {
    hcrPostInsertSpaces(input);
    RemoveNarrowSpaces(input);
  }

  const HcrWordPath& first = input->paths[0];
  const bool isCharacter = first.segCount == 1;
  if (isCharacter && (input->pathCount == 1 || state->language == kLanguageJapanese)) {
    TakeCharacter(first.segs[0], state->candCount, record);
    if (input->pathCount == 1) {
      hcrPostFillCharInfo(*input, {first});
      return kHwrOk;
    }
  } else {
    ChooseTexts(*input, record);
  }
  for (int i = 0; i < record->candCount; ++i) {
    hcrPostFixWordCase(record->cand[i], LengthOf(record->cand[i]), *state);
  }

  const bool isChinese = IsChineseLanguage(state->language);
  const int joined = isChinese ? JoinOverSplitPair(*input, record) : -1;
  if (record->candPath < 0) return kHwrOk;
  const TextPlaces places{input->paths[record->candPath], joined};
  hcrPostFillCharInfo(*input, places);
  if (isChinese && joined < 0) ReadCircles(*input, record);
  if (input->primaryPass && state->rangeFlags & kRangeLetters) ListLatinWords(*input, *record, places);
  return kHwrOk;
}
