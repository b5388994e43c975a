// How long a key press takes on 50,000 words, correction on: the letter enters the input and the list is built.
//
// People notice the slowest presses, so those are counted: `p99` is what 99 of 100 stay below, `worst` the longest.
// Both count the best of several rounds for each press, or the machine's other work would be measured too.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "tests/support/ldb_builder.h"
#include "tests/support/typist.h"
#include "tests/support/word_lists.h"

namespace {

Typist& Writer() {
  static Typist typist([] {
    Ldb ldb;
    for (const std::string& word : EnglishWords(50000)) ldb.word(word);
    return ldb.byteCodes().skips(kLdbBlock).bytes();
  }());
  return typist;
}

// Common words, each a second time with a slip.
std::vector<std::string> Lines() {
  std::vector<std::string> lines;
  for (const std::string& word : EnglishWords(400)) {
    lines.push_back(word);
    if (word.size() < 4) continue;
    lines.push_back(word);
    std::swap(lines.back()[word.size() / 2], lines.back()[word.size() / 2 - 1]);
  }
  return lines;
}

void KeyPress(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  Typist& typist = Writer();
  const std::vector<std::string> lines = Lines();
  std::vector<double> best;
  for (auto _ : state) {
    size_t press = 0;
    for (const std::string& line : lines) {
      typist.write("");
      for (char letter : line) {
        const Clock::time_point start = Clock::now();
        typist.press(std::string(1, letter));
        const double took = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
        if (press == best.size()) best.push_back(took);
        best[press] = std::min(best[press], took);
        ++press;
      }
    }
  }
  state.SetItemsProcessed(static_cast<int64_t>(best.size()) * state.iterations());
  std::sort(best.begin(), best.end());
  state.counters["median_ms"] = best[best.size() / 2];
  state.counters["p99_ms"] = best[best.size() * 99 / 100];
  state.counters["worst_ms"] = best.back();
}
BENCHMARK(KeyPress)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
