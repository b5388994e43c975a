// What the letter rules cost for a full page: four lines, 96 letters, ten candidate texts. Each run copies the
// recogniser's result first, since the rules rewrite it.
#include <benchmark/benchmark.h>

#include <string>

#include "tests/support/drawn_text.h"

namespace {

void CorrectTexts(benchmark::State& run) {
  std::u16string drawn;
  while (drawn.size() < 95) drawn += u"they said it was late. ";
  drawn.resize(95);
  DrawnText text(drawn, drawn);
  while (text.page->record.sentenceCount < kMaxCandidates) text.add(drawn);
  RecognisedPage& page = *text.page;
  HcrHmmLineRec& line = page.record;
  const int strokes = line.overSegIndex / 4;
  for (uint16_t& count : line.lineStrokeCounts) count = static_cast<uint16_t>(strokes);
  line.lineStrokeCounts[3] = static_cast<uint16_t>(line.overSegIndex - 3 * strokes);
  line.lineCount = 4;
  HwrCharInfo places[kTextLetters];
  page.state.charInfoOut = places;
  const std::vector<HwrHmmLineResult> recognised = page.result;
  const std::vector<HmmPoint> ink = page.points;
  for (auto _ : run) {
    page.result[0] = recognised[0];
    page.points.assign(ink.begin(), ink.end());
    if (page.correct() != 0 || page.texts().empty()) run.SkipWithError("refused");
  }
}
BENCHMARK(CorrectTexts)->Unit(benchmark::kMicrosecond);

}  // namespace
