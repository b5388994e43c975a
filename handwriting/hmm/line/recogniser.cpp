/*
 * Feeds a prepared line to the decoder and turns what it finds into sentences with measured
 * letters. HwrhmmInit must have bound a model for the engine state before HwrhmmRecog, which
 * computes feature frames in scratch memory and decodes them, as a whole or word by word.
 * GetHmmHypRst comes after decoding and fills the line's result. The bound model is not held in
 * the state, so HwrhmmIsBoundFor tells whose it is by the address of the stop flag.
 */
#include "handwriting/hmm/line/recogniser.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/decoder/decoder.h"
#include "handwriting/hmm/decoder/module.h"
#include "handwriting/hmm/line/frame_features.h"
#include "handwriting/hmm/records/line.h"
#include "handwriting/hmm/records/result.h"

namespace {

// Word by word, where the words are known. The decoder then drops letters that would reach over the gap.
int32_t DecodeFrames(const HcrHmmLineRec& line, const float* frames, int frameCount, int flags) {
  if (line.wordCount < 2) {
    return DecodeHWRDecMod(frames, frameCount, line.overSegEntries, line.overSegEntryCount, flags);
  }
  const int16_t* entries = line.overSegEntries;
  for (int i = 0; i < line.wordCount; ++i) {
    // Start and end go to the outer words only: a whole line of three words is decoded as start,
    // goes on, end. Frames and boundary entries lie word after word, so both pointers move on by
    // what the word took.
    int wordFlags = kHwrLineGoesOn;
    if (i == 0 && flags & kHwrLineStart) wordFlags = kHwrLineStart;
    if (i + 1 == line.wordCount && flags & kHwrLineEnd) wordFlags = kHwrLineEnd;
    const int32_t status = DecodeHWRDecMod(frames, line.wordFrames[i], entries, line.wordEntries[i], wordFlags);
    if (status != kHmmOk) return status;
    frames += kObservation * line.wordFrames[i];
    entries += line.wordEntries[i];
  }
  return kHmmOk;
}

// The box of a letter's ink.
void MeasureRow(const HmmPoint* ink, int inkCount, HwrHmmCharRow* row) {
  // A row without ink keeps these values, with its minimum above its maximum.
  row->minX = row->minY = 32767;
  row->maxX = row->maxY = 0;
  for (int run = 0; run < row->runCount; ++run) {
    const int first = static_cast<int>(row->run[run]);
    for (int i = first; i < std::min(first + row->runLength[run], inkCount); ++i) {
      if (IsPenUp(ink[i])) continue;
      row->minX = std::min(row->minX, static_cast<int16_t>(ink[i].x));
      row->maxX = std::max(row->maxX, static_cast<int16_t>(ink[i].x));
      row->minY = std::min(row->minY, static_cast<int16_t>(ink[i].y));
      row->maxY = std::max(row->maxY, static_cast<int16_t>(ink[i].y));
    }
  }
}

void MeasureRows(const HcrHmmLineRec& line) {
  HwrHmmLineResult* result = line.lineResult;
  for (int s = 0; s < line.sentenceCount; ++s) {
    const HwrHmmSentence& sentence = result->sentences[s];
    for (uint32_t w = 0; w < sentence.wordCount; ++w) {
      const HwrHmmWordEntry& word = sentence.words[w];
      for (uint32_t r = 0; r < word.rowCount; ++r) {
        MeasureRow(PointsOf(line.resultInk), line.resultInkCount, result->rows + word.rows[r]);
      }
    }
  }
}

void FreeRows(HwrHmmLineResult* result, int first, int last) {
  // Rows are cleared in place and not moved up, because words refer to them by index.
  for (int i = first; i < last; ++i) result->rows[i].code = 0;
}

}  // namespace

int16_t HwrhmmInit(Bytes model, HwrEngineState* state) {
  uint32_t modelBytes = 0;
  const int32_t status = InitHWRDecModFromBuffer(model, &modelBytes, state->language, &state->stopFlag);
  // The Gauss tables follow the model in the same buffer, from modelBytes on, and both must bind.
  return status == kDecBound && BindHwrGaussTables(model.from(modelBytes)) ? kHmmOk : kHmmFailed;
}

bool HwrhmmIsBoundFor(const HwrEngineState* state) {
  const HwrDecMod* model = BoundHWRDecMod();
  return model && model->config.stopFlag == &state->stopFlag;
}

void HwrhmmRelease(const HwrEngineState* state) {
  if (HwrhmmIsBoundFor(state)) ReleaseHWRDecMod();
}

int16_t HwrhmmRecog(HcrHmmLineRec* line, int flags) {
  if (!HwrhmmIsBoundFor(line->state)) return kHmmNoModel;
  if (line->pointCount == 0) {
    // An empty last part still reaches the decoder, without frames, so that it learns of the
    // line's end.
    if (flags != kHwrLineEnd) return kHmmNoInk;
    return static_cast<int16_t>(DecodeHWRDecMod(nullptr, 0, nullptr, 0, flags));
  }
  line->frameCount = 0;
  HwrEngineState* state = line->state;
  const HmmFeatureInk ink{PointsOf(line->points), line->pointCount, PointsOf(line->densePoints), line->denseCount};
  // Room for one set of features for each point that is not a pen lift.
  HwrScratch frames(&state->scratch, static_cast<uint32_t>(line->inkPointCount) * kFeatures * sizeof(float));
  if (!frames) return kHmmFailed;
  const int frameCount =
      ObserveLine(ink, line->geom->rect, FeatureSettingsFor(state->language), &state->scratch, frames.as<float>());
  if (frameCount == 0) return kHmmFailed;
  // Fewer than three frames are refused only when the line comes as a whole; a part of a longer
  // line is still decoded.
  if (frameCount < 3 && flags & kHwrLineStart && flags & kHwrLineEnd) return kHmmTooShort;
  line->frameCount = static_cast<uint16_t>(frameCount);
  return static_cast<int16_t>(DecodeFrames(*line, frames.as<float>(), frameCount, flags));
}

int16_t GetHmmHypRst(HcrHmmLineRec* line) {
  HwrHmmLineResult* result = line->lineResult;
  line->sentenceCount = 0;
  // The best path waits in the last slot, while the sentences that count are read from slot 0 on.
  HwrHmmSentence* best = &result->sentences[kHmmSentences - 1];
  const int32_t points = line->resultInkCount - 1;  // without the end pair
  if (CvtResultHWRDecMod(line->resultInk, points, result, best) <= 0) return kHmmFailed;
  const int bestRows = result->rowCount;
  int32_t sentences = ProcessLattice(line->resultInk, points, result);
  if (sentences < 0) {  // the best path alone must do
    // With 5 rows for the best path and 12 in all, failure clears rows 5 to 11 and sets the count
    // back to 5. Success clears rows 0 to 4 and leaves the count at 12, so the indices of the
    // others stay valid.
    FreeRows(result, bestRows, result->rowCount);
    result->rowCount = static_cast<uint16_t>(bestRows);
    result->sentences[0] = *best;
    sentences = 1;
  } else {
    FreeRows(result, 0, bestRows);
  }
  line->sentenceCount = static_cast<uint16_t>(sentences);
  MeasureRows(*line);
  return kHmmOk;
}
