// What the strokes of a Korean syllable take on top of its shape: prepared, described and followed through a model of
// all letters.
#include <benchmark/benchmark.h>

#include <memory>

#include "handwriting/hmm/korean/recognition.h"
#include "tests/support/khw_trainer.h"

namespace {

// Trains a model on 3,000 drawn syllables, then times how one ink at a time is prepared and ranked
// by its strokes. Training happens once, on first use and before the timed loop. Preparing has to
// come first in each round, since KhwHmmRecog works on the ink that the recogniser then holds.
struct Syllables {
  std::vector<Ink> inks;
  KhwRecogniser recogniser;

  Syllables() {
    std::mt19937 random(1);
    KhwTrainer trainer;
    for (int i = 0; i < 3000; ++i) {
      const auto syllable = static_cast<char16_t>(0xAC00 + random() % 11172);
      const Ink ink = Draw(HangulWriter::syllable(syllable), random);
      trainer.add(syllable, ink);
      // Keeps 100 of the drawings for timing. They are among those trained on.
      if (i % 30 == 0) inks.push_back(ink);
    }
    recogniser.bind(trainer.train().bytes());
  }
};

void RankByStrokes(benchmark::State& run) {
  static const auto syllables = std::make_unique<Syllables>();
  KhwRecogniser& recogniser = syllables->recogniser;
  size_t next = 0;
  int rows = 0;
  for (auto _ : run) {
    recogniser.prepare(syllables->inks[next++ % syllables->inks.size()]);
    KhwHmmNBestEntry entries[kKhwMaxPaths];
    int32_t count;
    KhwHmmRecog(recogniser.state(), recogniser.ink(), recogniser.dense(), entries, &count);
    rows += count;
  }
  run.counters["rows"] = benchmark::Counter(rows, benchmark::Counter::kAvgIterations);
}
BENCHMARK(RankByStrokes)->Unit(benchmark::kMicrosecond);

}  // namespace
