// Times of key presses, of which people notice the slowest. Each counts with the best of several rounds, or the
// machine's other work would be measured too.
#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

class KeyTimes {
 public:
  template <typename Press>
  void take(size_t number, const Press& press) {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    press();
    const double took = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
    if (number >= best_.size()) best_.resize(number + 1, 1e9);
    best_[number] = std::min(best_[number], took);
  }
  double best(size_t number) const { return best_[number]; }

  // `p99` is what 99 of 100 stay below.
  void report(benchmark::State& state) const {
    std::vector<double> sorted = best_;
    std::sort(sorted.begin(), sorted.end());
    state.counters["median_ms"] = sorted[sorted.size() / 2];
    state.counters["p99_ms"] = sorted[sorted.size() * 99 / 100];
    state.counters["worst_ms"] = sorted.back();
  }

 private:
  std::vector<double> best_;
};
