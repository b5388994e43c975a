// A tap on the Latin keyboard of a phone, between two keys: the costliest place.

#include <benchmark/benchmark.h>

#include "engine/core/input/key_input.h"
#include "tests/support/keyboard_host.h"

namespace {

void Taps(benchmark::State& state, uint32_t mode) {
  KeyboardHost host(1801, FromXml(qwertyEnDB));
  RN5KDBInfo* kdb = host.kdb.get();
  RN5KDB_SetKeyboardSize(kdb, 1080, 729);
  if (mode == kModeMultitap) RN5KDB_SetMultiTapMode(kdb, 0, 0);
  uint32_t x = 0;
  for (auto _ : state) {
    uint16_t functionKey = 0;
    x = (x + 333) % 1000;
    if (host.buffer->count == 20) RN5ClearAllSymbs(host.buffer.get());
    benchmark::DoNotOptimize(RN5KDB_ProcessTap(kdb, 20 + x, 210, 1, kAcceptDefault, &functionKey));
  }
}

void AmbiguousTap(benchmark::State& state) { Taps(state, kModeAmbiguous); }
void MultitapTap(benchmark::State& state) { Taps(state, kModeMultitap); }
BENCHMARK(AmbiguousTap);
BENCHMARK(MultitapTap);

// With a second keyboard every tap changes pages twice.
void TapOnTwoKeyboards(benchmark::State& state) {
  const auto load = [](RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
    const RN5KeyboardText& text = number == 1801 ? qwertyEnDB : pinyinDB;
    return RN5KDB_Load_XmlKDB(kdb, 0, 0, page, text.text, text.length, nullptr, nullptr, nullptr);
  };
  KeyboardHost host(1801, load, 0, 3332);
  for (auto _ : state) {
    uint16_t functionKey = 0;
    if (host.buffer->count == 20) RN5ClearAllSymbs(host.buffer.get());
    benchmark::DoNotOptimize(RN5KDB_ProcessTap(host.kdb.get(), 68, 60, 1, kAcceptDefault, &functionKey));
  }
}
BENCHMARK(TapOnTwoKeyboards);

}  // namespace
