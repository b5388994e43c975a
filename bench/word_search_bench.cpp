// How long a walk through 50,000 words takes, which every key press does once for each language.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/word_lists.h"

namespace {

AwEngine& Engine() {
  static AwEngine engine([] {
    Ldb ldb;
    for (const std::string& word : EnglishWords(50000)) ldb.word(word);
    return ldb.byteCodes().skips(kLdbBlock).bytes();
  }());
  return engine;
}

// Each key also stands for its neighbours.
void Prepare(AwEngine& engine, const std::string& typed, uint8_t correction) {
  RN5ClearAllSymbs(&engine.info());
  engine.type(std::u16string(typed.begin(), typed.end()));
  const uint32_t length = static_cast<uint32_t>(typed.size());
  RN5AWSearchState& search = engine.cmn().search;
  search = {};
  search.symbolCount = length;
  search.correctionMode = length < 3 ? uint8_t{0} : correction;
  search.maxEdits = static_cast<uint8_t>(search.correctionMode ? std::min(length / 3, 3u) : 0);
  search.minWordLength = static_cast<uint16_t>(length - search.maxEdits);
  for (uint32_t i = 0; i < length; ++i) {
    for (char key : {typed[i], static_cast<char>(typed[i] + 1), static_cast<char>(typed[i] - 1)}) {
      search.accepted[i].add(static_cast<uint8_t>(key), key == typed[i] ? kAcceptedPrimary : 0);
    }
  }
}

void Walk(benchmark::State& state, const std::string& typed, uint8_t correction) {
  AwEngine& engine = Engine();
  Prepare(engine, typed, correction);
  uint32_t words = 0;
  for (auto _ : state) {
    words = 0;
    uint16_t symbols[64];
    uint16_t length = 0;
    _RN5AWBuildPositionMasks(engine.ling());
    for (_RN5AWLdbStartWalk(engine.ling(), symbols, &length, 0); !LdbWalkEnded(&engine.cmn());
         _RN5AWLdbNextWord(engine.ling())) {
      ++words;
    }
  }
  state.counters["words"] = words;
}
BENCHMARK_CAPTURE(Walk, one_letter, "t", 2)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Walk, as_typed, "there", 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Walk, one_slip, "teh", 2)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Walk, long_word, "internatio", 2)->Unit(benchmark::kMicrosecond);

void LookUp(benchmark::State& state) {
  AwEngine& engine = Engine();
  uint16_t word[] = {'u', 'n', 'k', 'n', 'o', 'w', 'n', 'x'};
  uint8_t exact = 0;
  uint8_t allLower = 0;
  uint32_t index = 0;
  for (auto _ : state) {
    _RN5AWLdbFindWord(engine.ling(), 9, kLookupMainList, word, 8, &exact, &allLower, &index, 0);
    benchmark::DoNotOptimize(index);
  }
}
BENCHMARK(LookUp)->Unit(benchmark::kMicrosecond);

}  // namespace
