// How long a key press takes on 50,000 words, correction on: the letter enters the input and the list is built.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/key_times.h"
#include "engine/alpha/database/languages.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/typist.h"
#include "tests/support/word_lists.h"

namespace {

std::vector<uint8_t> Database(uint8_t language, const std::vector<std::string>& words) {
  Ldb ldb;
  for (const std::string& word : words) ldb.word(word);
  return ldb.language(language).byteCodes().skips(kLdbBlock).bytes();
}

Typist& Writer() {
  static Typist typist(Database(9, EnglishWords(50000)));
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

void PressKeys(benchmark::State& state, Typist& typist) {
  const std::vector<std::string> lines = Lines();
  KeyTimes times;
  for (auto _ : state) {
    size_t press = 0;
    for (const std::string& line : lines) {
      typist.write("");
      for (char letter : line) times.take(press++, [&] { typist.press(std::string(1, letter)); });
    }
  }
  times.report(state);
}

void KeyPress(benchmark::State& state) { PressKeys(state, Writer()); }
BENCHMARK(KeyPress)->Unit(benchmark::kMillisecond)->Iterations(5);

// The words of the second language are the same backwards: as long, and as much alike.
void KeyPressInTwoLanguages(benchmark::State& state) {
  std::vector<std::string> words = EnglishWords(50000);
  Typist typist(Database(9, words));
  for (std::string& word : words) std::reverse(word.begin(), word.end());
  typist.give(12, Database(12, words));
  RN5AWLdbSetLanguage(typist.ling(), 9, 12);
  PressKeys(state, typist);
}
BENCHMARK(KeyPressInTwoLanguages)->Unit(benchmark::kMillisecond)->Iterations(5);

// The first letter of a word: all words that begin with it are one candidate. One run takes the whole alphabet.
void FirstLetters(benchmark::State& state) {
  Typist& typist = Writer();
  for (auto _ : state) {
    for (char letter = 'a'; letter <= 'z'; ++letter) typist.write(std::string(1, letter));
  }
}
BENCHMARK(FirstLetters)->Unit(benchmark::kMillisecond);

}  // namespace
