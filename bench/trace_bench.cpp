// How long it takes from the last point of a drawn word to the list of candidates, with 50,000 words.
//
// The Chinese databases are those that demo.sh makes, where they are there; without them that part is left out.
#include <benchmark/benchmark.h>

#include <random>
#include <string>
#include <vector>

#include "bench/key_times.h"
#include "engine/chinese/dictionaries/dictionary.h"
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

// As many phrases of the user's own as there is room for.
void FillDictionary(RN5CPLingInfo* ling) {
  std::mt19937 random(1);
  for (int i = 0; i < 3000; ++i) {
    uint16_t ids[3];
    for (uint16_t& id : ids) id = static_cast<uint16_t>(random() % ling->slots[0]->regularPids);
    RN5_CP_UdbUsePhrase(ling, &ling->udb, ids, 2 + random() % 2, PhoneticIdKind(ling), kCpSentence, 0, false);
  }
}

void Chinese(benchmark::State& state, const std::vector<Finger::Path>& paths, bool knowsOwnPhrases = false) {
  static ChineseTracer tracer(Made("chinese.ldb"), Made("chinese_spellings.ldb"));
  if (tracer.bound != kRn5Ok) return state.SkipWithError("run demo.sh once, it makes the databases");
  std::vector<uint8_t> phrases(kCpMinDictionary);
  RN5CPUdbActivate(tracer.ling(), nullptr, phrases.data(), kCpMinDictionary);
  if (knowsOwnPhrases) FillDictionary(tracer.ling());
  Draw(state, &tracer, paths);
  RN5CPUdbActivate(tracer.ling(), nullptr, nullptr, 0);
}
const std::vector<std::string> kChineseWords = {"nihao",   "zhongguo", "women",  "shijian", "xuesheng", "pengyou",
                                                "gongzuo", "beijing",  "xihuan", "jintian", "mingtian", "xiexie",
                                                "dianhua", "shenme",   "zhidao", "yinwei",  "suoyi",    "keyi"};
void ChineseWord(benchmark::State& state) { Chinese(state, Paths(kChineseWords)); }
void ChineseWordBesideOwnPhrases(benchmark::State& state) { Chinese(state, Paths(kChineseWords), true); }
void ChineseZigzag(benchmark::State& state) { Chinese(state, {Zigzag()}); }
BENCHMARK(ChineseWord)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(ChineseWordBesideOwnPhrases)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(ChineseZigzag)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
