// How long a key press takes on Korean words, with its list. Real words are best: ORBE_KOREAN_WORDS names a list that
// tools/get_korean_words.sh made. Without it words are made of common syllables, as many as such a list has.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <fstream>

#include "bench/key_times.h"
#include "tests/support/korean_typist.h"
#include "tests/support/korean_words.h"
#include "tests/support/utf8.h"

namespace {

constexpr size_t kWords = 110000;

std::vector<std::u16string> Words() {
  std::vector<std::u16string> words;
  if (const char* path = std::getenv("ORBE_KOREAN_WORDS")) {
    std::ifstream in(path);
    for (std::string line; std::getline(in, line);) {
      if (line.find(' ') == line.npos && line[0] != '#') words.push_back(Utf16(line));
    }
    return words;
  }
  const std::u16string syllables =
      u"이다가사하지기의에는을를한수자리대인정전시로부상일도서스주아장성고해보원조구제라나어유신용동여동만식관물";
  for (size_t i = 0; words.size() < kWords; ++i) {
    std::u16string word;
    for (size_t rest = i * 7919 + 1; rest != 0 && word.size() < 5; rest /= syllables.size()) {
      word += syllables[rest % syllables.size()];
    }
    words.push_back(word);
  }
  return words;
}

void KeyPress(benchmark::State& state) {
  const bool keypad = state.range(0) != 0;
  const std::vector<std::u16string> words = Words();
  KoreanDatabase database(keypad);
  for (const std::u16string& word : words) database.word(word);
  database.ldb().byteCodes().skips(128);
  KoreanTypist typist({{keypad ? kKoTrikeyDatabase : kKoStandardDatabase, database.bytes()}});
  KeyTimes times;
  for (auto _ : state) {
    size_t press = 0;
    for (size_t i = 0; i < 400; ++i) {
      typist.write(u"");
      for (char16_t key : typist.KeysOf(words[i])) {
        times.take(press++, [&] {
          typist.pressKey(key);
          typist.build();
        });
      }
    }
  }
  times.report(state);
}
BENCHMARK(KeyPress)->ArgName("keypad")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
