// How long a drawn character takes to become calligraphy. A ten-stroke character is the common case.
#include <benchmark/benchmark.h>

#include "tests/support/cb_engine.h"

namespace {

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
