/*
 * Picks the closing steps for a line by its mode and language: with olMode set only unread
 * characters are read, Chinese gets a fixed chain of steps around the reading, and other languages
 * are read directly.
 */
#include "handwriting/segment/flows/finish.h"

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/flows/chinese.h"
#include "handwriting/segment/flows/evaluation.h"
#include "handwriting/segment/flows/korean.h"

namespace {

void FinishChinese(HcrSegLineInfo* line) {
  if (line->engine->language == kLanguageSimplified) ReconsiderCuts(line);
  CompletePaths(line);
  PutSpecialCharactersFirst(line);
  // The steps below find the candidates set and unreadable paths emptied.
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
    // Must come before the reading, which gives the added path its candidates.
    if (state.language == kLanguageKorean) AddPathOfGroups(line);
    hcrSegEvaluatePaths(*line);
  }
}
