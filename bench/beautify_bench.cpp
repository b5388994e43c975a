// How long drawn ink takes to become calligraphy. A ten-stroke character is the common case, a scribble of 1,000 points
// without a pause the worst that people draw.
#include <benchmark/benchmark.h>

#include "tests/support/cb_engine.h"

namespace {

Ink Scribble() {
  Ink ink;
  for (int loop = 0; loop < 10; ++loop) ink.arc(300 + 40 * loop, 400, 160, 180, 540);
  return ink.up().end();
}

// With the cursive transform as strong as it gets.
void Beautify(benchmark::State& state, const Ink& ink) {
  Engine engine;
  engine.style(static_cast<int>(state.range(0)), 50);
  for (auto [index, value] : {std::pair{0u, 6}, {1u, 8}, {3u, 20}}) {
    CbSetStyleParam(index, static_cast<uint16_t>(value), engine.block());
  }
  std::vector<uint16_t> copy;
  std::vector<uint16_t> result(kCbResultSize / 2);
  for (auto _ : state) {
    copy = ink.words();
    uint32_t bytes = kCbResultSize;
    benchmark::DoNotOptimize(CbBeautifyHwr(copy.data(), ink.pairs(), engine.block(), result.data(), &bytes));
  }
}
// One style of every family.
BENCHMARK_CAPTURE(Beautify, character, TenStrokes())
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
BENCHMARK_CAPTURE(Beautify, scribble, Scribble())->ArgName("style")->Arg(25)->Arg(1);

}  // namespace
