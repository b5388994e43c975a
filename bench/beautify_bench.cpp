// How long a drawn character takes to become calligraphy. A ten-stroke character is the common case.
#include <benchmark/benchmark.h>

#include "tests/support/cb_engine.h"

namespace {

Ink TenStrokes() {
  Ink ink;
  ink.line(300, 150, 700, 140).up().line(500, 60, 495, 500).up().line(480, 160, 250, 420).up();
  ink.line(510, 170, 760, 400).up().line(350, 500, 650, 495).up().line(200, 600, 800, 590).up();
  ink.line(500, 500, 500, 800).up().line(300, 650, 250, 760).up().arc(650, 700, 90, 180, 420).up();
  return ink.line(350, 850, 700, 845).line(700, 845, 690, 950).line(690, 950, 640, 920).up().end();
}

// One style of every family, with the cursive transform as strong as it gets.
void Beautify(benchmark::State& state) {
  Engine engine;
  engine.style(static_cast<int>(state.range(0)), 50);
  for (auto [index, value] : {std::pair{0u, 6}, {1u, 8}, {3u, 20}}) {
    CbSetStyleParam(index, static_cast<uint16_t>(value), engine.block());
  }
  const Ink ink = TenStrokes();
  std::vector<uint16_t> copy;
  std::vector<uint16_t> result(kCbResultSize / 2);
  for (auto _ : state) {
    copy = ink.words();
    uint32_t bytes = kCbResultSize;
    benchmark::DoNotOptimize(CbBeautifyHwr(copy.data(), ink.pairs(), engine.block(), result.data(), &bytes));
  }
}
BENCHMARK(Beautify)
    ->ArgName("style")
    ->Arg(25)
    ->Arg(1)
    ->Arg(10)
    ->Arg(16)
    ->Arg(17)
    ->Arg(20)
    ->Arg(21)
    ->Arg(26)
    ->Arg(22)
    ->Arg(31);

}  // namespace
