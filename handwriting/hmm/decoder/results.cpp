#include "handwriting/hmm/decoder/results.h"

#include <algorithm>
#include <iterator>

#include "handwriting/hmm/records/ink_points.h"

namespace {

constexpr uint16_t kNone = 0xFFFF;

// What a row says of its run of ink, beside where it begins.
enum RunPlace { kPoints, kStart, kEnd, kFirstPenUp, kLastPenUp };

}  // namespace

HwrInkRun GetActualEndPoint(const uint16_t* ink, int32_t pointCount, int32_t start, int32_t count) {
  HwrInkRun run{start, kNone, kNone};
  for (int32_t counted = 0; counted < count && run.end < pointCount; ++run.end) {
    if (!IsPenUp(PointsOf(ink)[run.end])) {
      ++counted;
      continue;
    }
    run.lastPenUp = static_cast<uint16_t>(run.end);
    if (run.firstPenUp == kNone) run.firstPenUp = run.lastPenUp;
  }
  if (run.end < pointCount && IsPenUp(PointsOf(ink)[run.end])) ++run.end;
  return run;
}

void AdjustBoundary(const uint16_t* ink, int32_t pointCount, HwrHmmCharRow* row, HwrHmmCharRow* previous) {
  const int boundary = row->runLength[kStart];
  if (boundary != previous->runLength[kEnd] || boundary == 0 || boundary >= pointCount) return;
  if (IsPenUp(PointsOf(ink)[boundary - 1]) || IsPenUp(PointsOf(ink)[boundary])) return;

  // Distances to the pen lifts on both sides; only one within the window counts.
  const auto window = [](const HwrHmmCharRow* r) { return std::min(int16_t(r->runLength[kPoints]) - 2, 3); };
  const auto isLift = [](uint16_t point) { return point != kNone && point != 0; };
  const int before = boundary - previous->runLength[kLastPenUp], after = row->runLength[kFirstPenUp] - boundary;
  const bool isBefore = isLift(previous->runLength[kLastPenUp]) && before < window(previous) && before > 0;
  const bool isAfter = isLift(row->runLength[kFirstPenUp]) && after < window(row) && after > 0;
  if (!isBefore && !isAfter) return;
  const int lift = isBefore && (!isAfter || before < after) ? boundary - before : boundary + after;
  const int delta = lift + 1 - boundary;
  previous->runLength[kPoints] = static_cast<uint16_t>(previous->runLength[kPoints] + delta);
  previous->runLength[kEnd] = static_cast<uint16_t>(boundary + delta);
  row->runLength[kPoints] = static_cast<uint16_t>(row->runLength[kPoints] - delta);
  row->runLength[kStart] = static_cast<uint16_t>(boundary + delta);
  row->run[0] = row->runLength[kStart];
}

SentenceWriter::SentenceWriter(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* result,
                               HwrHmmSentence* sentence)
    : ink_(ink), pointCount_(pointCount), result_(result), sentence_(sentence), firstRow_(result->rowCount) {
  sentence->wordCount = 0;
  sentence->acousticScore = sentence->lmScore = sentence->posterior = 0;
}

void SentenceWriter::beginWord(float acousticScore, float lmScore, float posterior) {
  entry_ = nullptr;
  acousticScore_ = acousticScore;
  lmScore_ = lmScore;
  posterior_ = posterior;
}

bool SentenceWriter::openEntry() {
  if (sentence_->wordCount == std::size(sentence_->words)) return false;
  entry_ = &sentence_->words[sentence_->wordCount++];
  entry_->rowCount = 0;
  entry_->acousticScore = acousticScore_;
  entry_->lmScore = lmScore_;
  entry_->posterior = posterior_;
  sentence_->acousticScore += acousticScore_;
  sentence_->lmScore += lmScore_;
  sentence_->posterior += posterior_;
  acousticScore_ = lmScore_ = posterior_ = 0;
  return true;
}

void SentenceWriter::addLetter(uint16_t code, float score, int32_t frames) {
  if (result_->rowCount >= kHmmRows) return;
  if ((!entry_ || entry_->rowCount == std::size(entry_->rows)) && !openEntry()) return;
  const HwrInkRun run = GetActualEndPoint(ink_, pointCount_, point_, frames);
  HwrHmmCharRow* row = &result_->rows[result_->rowCount];
  entry_->rows[entry_->rowCount++] = static_cast<int16_t>(result_->rowCount++);
  row->code = code;
  row->runCount = 1;
  row->run[0] = static_cast<uint32_t>(point_);
  row->runLength[kPoints] = static_cast<uint16_t>(run.end - point_);
  row->runLength[kStart] = static_cast<uint16_t>(point_);
  row->runLength[kEnd] = static_cast<uint16_t>(run.end);
  row->runLength[kFirstPenUp] = run.firstPenUp;
  row->runLength[kLastPenUp] = run.lastPenUp;
  row->flag = 1;
  row->score = score;
  point_ = run.end;
}

void SentenceWriter::finish() {
  for (int32_t row = firstRow_ + 1; row < result_->rowCount; ++row) {
    AdjustBoundary(ink_, pointCount_, &result_->rows[row], &result_->rows[row - 1]);
  }
}

int32_t WriteBestPath(const HwrResultContainer* container, const uint16_t* ink, int32_t pointCount,
                      HwrHmmLineResult* result, HwrHmmSentence* sentence) {
  SentenceWriter writer(ink, pointCount, result, sentence);
  for (int32_t i = 0; i < container->wordEndCount; ++i) {
    const HwrWordEnd& end = container->wordEnds[i];
    writer.beginWord(end.score - end.lmScore, end.lmScore, 0);
    for (const HwrResultUnit* unit = end.units; unit != end.units + end.unitCount; ++unit) {
      writer.addLetter(unit->code, unit->score, unit->endFrame - unit->startFrame);
    }
  }
  writer.finish();
  return sentence->wordCount > 0;
}
