#include "handwriting/segment/flows/finish.h"

#include "handwriting/front/memory/engine_state.h"
#include "handwriting/segment/flows/chinese.h"
#include "handwriting/segment/flows/evaluation.h"
#include "handwriting/segment/flows/korean.h"
#include "handwriting/segment/records/seg_line.h"

namespace {

void FinishChinese(HcrSegLineInfo* line) {
  if (line->engine->language == kLanguageSimplified) ReconsiderCuts(line);
  CompletePaths(line);
  PutSpecialCharactersFirst(line);
  hcrSegEvaluatePaths(*line);
  DecideByComponents(line);
  DecideByWidth(line);
  hcrSegSplitLatinPairs(*line);
  hcrSegSplitTrailingCircle(*line);
}

}  // namespace

void FinishPaths(HcrSegLineInfo* line) {
  const HwrEngineState& state = *line->engine;
  if (line->pathCount < 1) return;
  if (state.olMode) {
    ReadMissingCharacters(*line);
  } else if (IsChineseLanguage(state.language)) {
    FinishChinese(line);
  } else {
    if (state.language == kLanguageKorean) AddPathOfGroups(line);
    hcrSegEvaluatePaths(*line);
  }
}
