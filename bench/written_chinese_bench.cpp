// How long Chinese takes that isn't spelled: a stroke, any stroke, phrases of two characters with one stroke each, a
// Cangjie letter, a pinyin key with English words allowed, the list after a commit.
//
// The database is the one that demo.sh makes, where it is there. Else its 10,000 characters and 50,000 phrases are made
// up, and as hard to find.
#include <benchmark/benchmark.h>

#include <random>
#include <string>
#include <vector>

#include "bench/key_times.h"
#include "tests/support/cp_typist.h"
#include "tests/support/files.h"
#include "tests/support/word_lists.h"

namespace {

constexpr char16_t kFirstCharacter = 0x4E00;
constexpr uint32_t kCharacters = 10000;
constexpr uint32_t kPhrases = 50000;

std::vector<uint8_t> Database() {
  const std::vector<uint8_t> made = ReadFile(SourcePath("build/databases/chinese.ldb"));
  if (!made.empty()) return made;

  std::mt19937 random(1);
  const auto below = [&](uint32_t end) { return static_cast<uint32_t>(random() % end); };
  const auto text = [&](uint32_t length, char first, uint32_t letters) {
    std::string made;
    while (made.size() < length) made += static_cast<char>(first + static_cast<char>(below(letters)));
    return made;
  };
  const char* syllables[] = {"ba1", "ce4", "di2", "fu3", "gai1", "hao3", "jin1", "lin2", "men5", "ni3", "tian1", "wo3"};
  Cdb cdb;
  for (uint32_t i = 0; i < kCharacters; ++i) {
    const char16_t c = static_cast<char16_t>(kFirstCharacter + i);
    cdb.character(c, syllables[below(12)], 250.0 - i % 240);
    cdb.strokes(c, text(3 + below(14), '1', 5)).cangjie(c, text(1 + below(5), 'A', 25));
  }
  const auto common = [&] { return static_cast<char16_t>(kFirstCharacter + below(50) * below(200)); };
  for (uint32_t i = 0; i < kPhrases; ++i) cdb.phrase({common(), common()}, 200.0 - i / 300);
  for (const std::string& word : EnglishWords(3000)) cdb.english(word, 100);
  return cdb.bytes();
}

CpTypist& Typist() {
  static CpTypist typist(Database());
  return typist;
}

// Each line's last key is timed.
void LastKey(benchmark::State& state, uint32_t mode, const std::vector<std::u16string>& lines) {
  CpTypist& typist = Typist();
  RN5CPSetInputMode(typist.ling(), mode);
  KeyTimes times;
  for (auto _ : state) {
    for (size_t i = 0; i < lines.size(); ++i) {
      typist.write(lines[i].substr(0, lines[i].size() - 1));
      typist.type(lines[i].substr(lines[i].size() - 1));
      times.take(i, [&] { typist.build(); });
    }
  }
  times.report(state);
}

// Every beginning of the lines.
std::vector<std::u16string> Beginnings(const std::vector<std::u16string>& lines) {
  std::vector<std::u16string> all;
  for (const std::u16string& line : lines) {
    for (size_t length = 1; length <= line.size(); ++length) all.push_back(line.substr(0, length));
  }
  return all;
}

std::vector<std::u16string> Letters() {
  std::vector<std::u16string> all;
  for (char16_t letter = u'a'; letter <= u'y'; ++letter) all.push_back({letter});
  return all;
}

void OneStroke(benchmark::State& state) { LastKey(state, kCpStroke, {u"\1", u"\2", u"\3", u"\4", u"\5"}); }
void AnyStroke(benchmark::State& state) { LastKey(state, kCpStroke, {u"\6", u"\1\6", u"\6\6\6", u"\6\1\6\2\6\3\6"}); }
void TwoCharacters(benchmark::State& state) { LastKey(state, kCpStroke, {u"\1'\1", u"\3'\4", u"\2'\5", u"\4'\3"}); }
void CangjieLetter(benchmark::State& state) { LastKey(state, kCpCangjie, Letters()); }
void WithEnglish(benchmark::State& state) {
  RN5CPSetInputMode(Typist().ling(), kCpPinyin);
  RN5CPSetBilingual(Typist().ling());
  LastKey(state, kCpPinyin, Beginnings({u"hellonihao", u"womenjintian", u"windowhao", u"nihaotheretian"}));
  RN5CPClearBilingual(Typist().ling());
}

void NextWords(benchmark::State& state) {
  CpTypist& typist = Typist();
  RN5CPSetInputMode(typist.ling(), kCpPinyin);
  KeyTimes times;
  const std::vector<std::u16string> lines = {u"ni", u"hao", u"women", u"tian", u"jintian", u"di", u"nihao"};
  for (auto _ : state) {
    for (size_t i = 0; i < lines.size(); ++i) {
      typist.write(lines[i]);
      RN5CPSelectPhrase(typist.ling(), 0, nullptr);
      RN5CPCommitSelection(typist.ling());
      RN5ClearAllSymbs(&typist.info());
      times.take(i, [&] { typist.build(); });
    }
  }
  times.report(state);
}

constexpr int kRounds = 20;
BENCHMARK(OneStroke)->Unit(benchmark::kMillisecond)->Iterations(kRounds);
BENCHMARK(AnyStroke)->Unit(benchmark::kMillisecond)->Iterations(kRounds);
BENCHMARK(TwoCharacters)->Unit(benchmark::kMillisecond)->Iterations(kRounds);
BENCHMARK(CangjieLetter)->Unit(benchmark::kMillisecond)->Iterations(kRounds);
BENCHMARK(WithEnglish)->Unit(benchmark::kMillisecond)->Iterations(kRounds);
BENCHMARK(NextWords)->Unit(benchmark::kMillisecond)->Iterations(kRounds);

}  // namespace
