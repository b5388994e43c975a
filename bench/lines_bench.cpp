// A line of text against 3,000 characters, as many as people write: cut into characters, each of them read. The
// characters are random scribbles.
#include <benchmark/benchmark.h>

#include <memory>

#include "handwriting/ground/engine_state.h"
#include "tests/support/cut_lessons.h"
#include "tests/support/hwr_image.h"
#include "tests/support/wt_trainer.h"

namespace {

// Trains one engine in two steps, first to read characters and then to cut lines into them, and
// times the reading of lines of 10 or 20 characters. The engine is built on first use, and the
// lines are drawn before the timed loop from the characters it was trained on.
constexpr int kClasses = 3000;

struct Reader {
  HwrEngine engine{1965328};
  std::vector<DrawnCharacter> characters;

  Reader() {
    std::mt19937 random(1);
    WTTrainer trainer(96, 12);
    for (int c = 0; c < kClasses; ++c) {
      characters.push_back(Scribble(static_cast<uint16_t>(0x4E00 + c), random));
      for (int i = 0; i < 6; ++i) trainer.add(characters.back().code, Draw(characters.back(), random));
    }
    HwrImage image(0);
    image.section(1, trainer.train().bytes());
    open(image);
    constexpr int kLessons = 40;
    // Learning the cuts uses the engine itself, so it must already be open with the characters. It
    // is opened again afterwards to take in both sections.
    image.section(3, TrainCuts({characters, false}, static_cast<HwrEngineState*>(engine.block()), kLessons));
    open(image);
  }
  void open(const HwrImage& image) {
    engine.load(image.bytes());
    HwrSetRange(0xFFFF, engine.block());
    HwrSetRect(4000, 1000, 45, engine.block());
  }
};

void ReadLine(benchmark::State& run) {
  static const auto reader = std::make_unique<Reader>();
  constexpr int kLines = 20;
  std::mt19937 random(2);
  std::vector<DrawnLine> lines;
  for (int i = 0; i < kLines; ++i) {
    std::vector<DrawnCharacter> chosen;
    for (int64_t k = 0; k < run.range(0); ++k) chosen.push_back(reader->characters[random() % kClasses]);
    lines.push_back(DrawLine(chosen, {}, random));
  }
  size_t next = 0;
  double read = 0;
  for (auto _ : run) {
    Ink ink = lines[next++ % kLines].ink;
    uint16_t result[974];
    HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 0, reader->engine.block(), result, 10, nullptr,
                 nullptr, nullptr, 0);
    // Counts the values before the first 0xFFFF, or 97 if there is none among the first 97. A
    // result that begins with 0 adds nothing.
    if (result[0]) read += static_cast<double>(std::find(result, result + 97, 0xFFFF) - result);
  }
  run.counters["characters"] = benchmark::Counter(read, benchmark::Counter::kAvgIterations);
}
BENCHMARK(ReadLine)->Arg(10)->Arg(20)->Unit(benchmark::kMillisecond);

}  // namespace
