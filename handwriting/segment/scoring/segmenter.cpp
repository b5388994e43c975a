#include "handwriting/segment/scoring/segmenter.h"

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/segment/scoring/features.h"
#include "handwriting/segment/scoring/readings.h"

namespace {

// The features that the models know, in their order.
constexpr uint8_t kSimplified[] = {3,  8,  12, 13, 18, 19, 21, 27, 30, 31, 32, 36, 39, 40, 43, 45, 46,
                                   51, 53, 54, 59, 60, 62, 63, 64, 65, 66, 67, 69, 70, 79, 80, 83, 87};
constexpr uint8_t kTraditional[] = {3,  4,  8,  13, 18, 21, 27, 30, 31, 32, 36, 39, 43, 45, 46, 51,
                                    53, 54, 56, 60, 62, 63, 64, 65, 66, 67, 69, 70, 79, 80, 83, 87};
constexpr uint8_t kJapanese[] = {0,  1,  2,  3,  6,  12, 14, 15, 17, 18, 20, 23, 26, 28, 31, 35, 36, 38, 39, 40, 41,
                                 50, 51, 52, 53, 54, 57, 58, 62, 63, 64, 65, 66, 69, 72, 77, 81, 82, 85, 87, 88};
constexpr uint8_t kKorean[] = {3,  4,  8,  12, 13, 17, 18, 21, 31, 32, 36, 39, 43, 45, 46, 51, 53,
                               54, 59, 60, 62, 63, 64, 65, 66, 67, 69, 70, 74, 79, 80, 83, 87};
constexpr uint8_t kEuropean[] = {3,  4,  8,  13, 18, 21, 22, 27, 30, 31, 32, 36, 39, 40, 43, 45, 46, 51,
                                 53, 54, 56, 60, 62, 63, 64, 65, 66, 67, 69, 70, 73, 79, 80, 83, 87};
constexpr uint8_t kOnLine[] = {0,  1,  5,  7,  12, 13, 15, 17, 18, 19, 20, 24, 25, 27, 28, 30, 32, 38, 40, 42, 44,
                               48, 52, 53, 54, 55, 57, 58, 60, 61, 65, 66, 67, 69, 70, 76, 77, 79, 80, 81, 83, 86};
static_assert(sizeof(kOnLine) == kMostFeatures);

const uint8_t* SelectionOf(const HwrEngineState& state) {
  if (state.olMode) return kOnLine;
  if (state.language == kLanguageSimplified) return kSimplified;
  if (state.language == kLanguageKorean) return kKorean;
  if (state.language == kLanguageJapanese) return kJapanese;
  return IsChineseLanguage(state.language) ? kTraditional : kEuropean;
}

void Measure(const Run& run, const InnerGaps& inner, const HwrEngineState& state, ScoredRun* scored) {
  RawFeatures raw(run, IsCjkLanguage(state.language) ? 64 : 32);
  (state.olMode ? MeasureRunOnLine : MeasureRun)(inner, &raw);
  scored->featureCount = static_cast<int>(GmmSizeOf(state.language, state.olMode).features);
  const uint8_t* selection = SelectionOf(state);
  for (int i = 0; i < scored->featureCount; ++i) scored->features[i] = raw.values[selection[i]];
}

}  // namespace

int16_t SegmentAndShow(const HcrSegLineInfo& line, SeeRun see, void* who) {
  const HwrEngineState& state = *line.engine;
  auto* table = AreaOf<HcrPreSegTable>(line.engine, kAreaPreSegments);
  if (line.primCount < 1 || line.primPointCount < 2 || table->groupCount < 1) return kHwrOk;
  int32_t* score = line.candScores;
  if (table->groupCount == 1) {
    ReadWholeLine(line);
    *score = kScoresEnd;
    return kHwrOk;
  }
  TrimGroups(table);
  const LineGaps gaps(line, *table);
  const int longestRun = state.olMode ? kOnLineRunGroups : kRunGroups;
  if (!ReadRuns(gaps, longestRun)) return kHwrStopped;
  for (int first = 0; first < gaps.count; ++first) {
    InnerGaps inner(gaps);
    for (int last = first; last < std::min(first + longestRun, gaps.count); ++last) {
      if (last > first) inner.extend(gaps, first, last);
      const Run run(gaps, first, last);
      ScoredRun scored{first, last, run.isTooWide(), 0, {}};
      if (!scored.isTooWide) Measure(run, inner, state, &scored);
      if (see) see(who, scored);
      *score++ = scored.isTooWide ? kTooWide : ScoreFeatures(state, scored.features);
    }
  }
  *score = kScoresEnd;
  return kHwrOk;
}

int16_t hcrGmmSegment(const HcrSegLineInfo& line) { return SegmentAndShow(line, nullptr, nullptr); }
