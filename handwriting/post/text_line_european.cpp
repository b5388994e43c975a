// Chooses the texts of a European line that the character recogniser read.
#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/cand_passes.h"
#include "handwriting/post/lines/dictionary_section.h"
#include "handwriting/post/lines/european_words.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/point_rows.h"
#include "handwriting/post/lines/text_ink.h"
#include "handwriting/post/lines/word_passes.h"
#include "handwriting/post/rescoring.h"
#include "handwriting/post/structural/language_rules.h"
#include "handwriting/post/text_post.h"

namespace {

constexpr uint16_t kRangeAnyLetters = 0x00C3;

void SetSteps(HwrEngineState* state) {
  for (int i = 1; i < 10; ++i) state->rescoreSteps[i] = static_cast<uint16_t>(100 * i);
  state->rescoreSteps[10] = 70;
  state->rescoreSteps[12] = 10;
}

void ChooseTexts(const HcrPostInput& input, HcrSegCandRecord* record) {
  HwrEngineState* state = input.engine;
  HcrWordCandList known(AreaOf<HcrWordCand>(state, kAreaWordCands));
  HcrWordCandList readings(AreaOf<HcrWordCand>(state, kAreaMoreWordCands));
  const bool hasLetters = state->rangeFlags & kRangeAnyLetters;
  if (hasLetters) {
    if (const HcrDictStruct* words = LetterWordsOf(state)) ReadDictionaryWords(input, *words, &known);
    hcrPostNumberWords(input, &known, NumberScore::kFromReading);
  }
  hcrPostPathAvgWords(input, &readings);
  if (hasLetters && state->rangeFlags & kRangeDigits) {
    PenaliseMixedWords(input, &readings);
    hcrPostLookalikeWords(input, &readings);
    hcrPostNumberWords(input, &readings, NumberScore::kFromCandidates);
  }
  hcrPostMakeLineCands(input, known, readings, state->candCount, record);
}

// The places of the first text. An apostrophe that nobody wrote has none.
void PlaceRestoredApostrophes(const HcrPostInput& input, const uint16_t* written, const uint16_t* text) {
  HwrEngineState* state = input.engine;
  if (!state->charInfoOut) return;
  HwrCharInfo* places = state->charInfoOut + kMaxPathSegs * input.lineIndex;
  uint16_t& count = state->pageCounters[input.lineIndex];
  for (int i = 0; i < count && count < kMaxPathSegs && text[i] != 0xFFFF; ++i) {
    if (text[i] == *written) {
      ++written;
      continue;
    }
    std::copy_backward(places + i, places + count, places + count + 1);
    places[i] = {};
    places[i].line = input.lineIndex;
    ++count;
  }
}

}  // namespace

int16_t hcrPostprocForTextEur(HcrPostInput* input) {
  HwrEngineState* state = input->engine;
  if (!IsCjkEuropean(state->language)) return kHwrOtherLanguage;
  HcrSegCandRecord* record = LineRecordOf(state, input->lineIndex);
  ClearLineRecord(record);
  if (input->pathCount < 1) return kHwrOk;

  SetSteps(state);
  hcrPostRecogRescoring(input);
  hcrPostWidenCands(input);
  JudgeStrokes(input);
  TrustPoints(input);
  if (state->rangeFlags & kRangeMoreSymbols) JoinPoints(input);
  if (input->recogKind > 1) hcrPostInsertSpaces(input);

  const HcrWordPath& first = input->paths[0];
  if (input->pathCount == 1 && first.segCount == 1) {
    TakeCharacter(first.segs[0], state->candCount, record);
    hcrPostFillCharInfo(*input, {first});
  } else {
    ChooseTexts(*input, record);
    if (record->candPath >= 0) hcrPostFillCharInfo(*input, {input->paths[record->candPath]});
    uint16_t written[kMaxPathSegs + 1];
    std::copy_n(record->cand[0], kMaxPathSegs + 1, written);
    for (int i = 0; i < record->candCount; ++i) RestoreApostrophes(record->cand[i]);
    PlaceRestoredApostrophes(*input, written, record->cand[0]);
  }
  return kHwrOk;
}
