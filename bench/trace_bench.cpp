// How long it takes from the last point of a drawn word to the list of candidates, with 50,000 words.
//
// The Chinese databases are those that demo.sh makes, where they are there; without them that part is left out.
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "bench/key_times.h"
#include "tests/support/chinese_tracing.h"
#include "tests/support/files.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/tracing.h"
#include "tests/support/word_lists.h"

namespace {

constexpr size_t kWords = 50000;
constexpr size_t kDrawn = 300;

std::vector<uint8_t> Made(const std::string& name) { return ReadFile(SourcePath("build/databases/" + name)); }

std::vector<Finger::Path> Paths(const std::vector<std::string>& words) {
  Finger finger(PhoneKeys(), 0.2, 1);
  std::vector<Finger::Path> paths;
  for (const std::string& word : words) paths.push_back(finger.draw(word));
  return paths;
}

// No word, and as much work as a path can make.
Finger::Path Zigzag() {
  Finger::Path path;
  for (int i = 0; i < 250; ++i) path.emplace_back(i % 2 == 0 ? 5 : kDrawnWidth - 5, 2 * i);
  return path;
}

template <typename Tracer>
void Draw(benchmark::State& state, Tracer* tracer, const std::vector<Finger::Path>& paths) {
  KeyTimes times;
  for (auto _ : state) {
    for (size_t i = 0; i < paths.size(); ++i) times.take(i, [&] { tracer->draw(paths[i]); });
  }
  times.report(state);
}

EnglishTracer* English() {
  static EnglishTracer tracer = [] {
    std::vector<uint8_t> database = Made("english.ldb");
    if (database.empty()) {
      Ldb ldb;
      for (const std::string& word : EnglishWords(kWords)) ldb.word(word);
      database = ldb.byteCodes().skips(128).bytes();
    }
    return EnglishTracer(std::move(database));
  }();
  return &tracer;
}

void EnglishWord(benchmark::State& state) { Draw(state, English(), Paths(EnglishWords(kDrawn))); }
void EnglishZigzag(benchmark::State& state) { Draw(state, English(), {Zigzag()}); }
BENCHMARK(EnglishWord)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(EnglishZigzag)->Unit(benchmark::kMillisecond)->Iterations(20);

void Chinese(benchmark::State& state, const std::vector<Finger::Path>& paths) {
  static ChineseTracer tracer(Made("chinese.ldb"), Made("chinese_spellings.ldb"));
  if (tracer.bound != kRn5Ok) return state.SkipWithError("run demo.sh once, it makes the databases");
  Draw(state, &tracer, paths);
}
void ChineseWord(benchmark::State& state) {
  Chinese(state, Paths({"nihao", "zhongguo", "women", "shijian", "xuesheng", "pengyou", "gongzuo", "beijing", "xihuan",
                        "jintian", "mingtian", "xiexie", "dianhua", "shenme", "zhidao", "yinwei", "suoyi", "keyi"}));
}
void ChineseZigzag(benchmark::State& state) { Chinese(state, {Zigzag()}); }
BENCHMARK(ChineseWord)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(ChineseZigzag)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
