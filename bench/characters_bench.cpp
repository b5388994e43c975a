// One character against 3,000 classes, as many as people write. The classes are random scribbles: what counts here is
// how many there are, not what they mean.
#include <benchmark/benchmark.h>

#include <memory>

#include "handwriting/characters/api.h"
#include "tests/support/drawn_character.h"
#include "tests/support/wt_trainer.h"

namespace {

// Trains a recogniser on random scribbles, then times reading drawings of trained classes and
// scribbles that belong to none. Both benchmarks share one recogniser, built on first use and
// before the timed loop. The slant setting lives in that shared state, so Read sets it on each
// call, whichever benchmark ran before.
constexpr int kClasses = 3000;

struct Recogniser {
  std::vector<Ink> known, unknown;
  std::vector<uint8_t> model;
  alignas(8) uint8_t memory[kWTRamSize];

  Recogniser() {
    std::mt19937 random(1);
    WTTrainer trainer(96, 12);
    for (int c = 0; c < kClasses; ++c) {
      const DrawnCharacter character = Scribble(static_cast<uint16_t>(0x4E00 + c), random);
      for (int i = 0; i < 6; ++i) trainer.add(character.code, Draw(character, random));
      // One class in thirty leaves a further drawing, apart from the six it is trained with. So
      // known[k] belongs to code 0x4E00 + 30 * k, which Read counts on: 100 inks, the last of
      // class 2970.
      if (c % 30 == 0) known.push_back(Draw(character, random));
    }
    for (int i = 0; i < 100; ++i) unknown.push_back(Draw(Scribble(0, random), random));
    model = trainer.train().bytes();
    WTRecognizeInitEx(memory, kWTRamSize, Bytes(model.data(), model.size()), 0, 0, 4096, 4096);
    WTSetRange(0x0200, state());
  }
  WTRecogState* state() { return reinterpret_cast<WTRecogState*>(memory); }
};

void Read(benchmark::State& run, bool sure) {
  static const auto recogniser = std::make_unique<Recogniser>();
  const std::vector<Ink>& inks = sure ? recogniser->known : recogniser->unknown;
  WTSetSlantAngle(0, sure ? 100 : 0, recogniser->state());
  size_t next = 0;
  int right = 0;
  for (auto _ : run) {
    // Each normaliser gets a copy of its own to write to, since the stored inks come round again.
    Ink ink = inks[next], area = ink;
    uint16_t codes[10] = {}, scores[10];
    WTNormData(ink.data(), ink.pairs(), recogniser->state());
    WTNormDataEx2(area.data(), area.pairs(), recogniser->state());
    WTRecognizeEx2(ink.data(), area.data(), ink.pairs(), 10, codes, scores, nullptr, 0, recogniser->state());
    right += codes[0] == 0x4E00 + 30 * next;
    next = (next + 1) % inks.size();
  }
  run.counters["right"] = benchmark::Counter(right, benchmark::Counter::kAvgIterations);
}
void ReadCharacter(benchmark::State& run) { Read(run, true); }
// One that resembles nothing: the recogniser turns it four ways before it gives up.
void ReadUnsureCharacter(benchmark::State& run) { Read(run, false); }
BENCHMARK(ReadCharacter)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadUnsureCharacter)->Unit(benchmark::kMicrosecond);

}  // namespace
