// How long a key press takes in pinyin, up to the longest input: the letter enters the input, the lattice grows by a
// column and the list is built.
//
// `last` is what the 32nd letter of an input takes.
//
// The database is the one that demo.sh makes, where it is there: 400,000 phrases. Else there are 50,000, those of
// tools/chinese_words.txt and others made of them: no Chinese, but as much alike.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

#include "bench/key_times.h"
#include "engine/chinese/state/build_cache.h"
#include "tests/support/cp_typist.h"
#include "tests/support/files.h"
#include "tests/support/utf8.h"

namespace {

constexpr size_t kPhrases = 50000;
constexpr size_t kLongest = 32;

struct Word {
  std::u16string text;
  std::string reading;  // a blank between syllables
};

std::vector<uint8_t> Database() {
  const std::vector<uint8_t> made = ReadFile(SourcePath("build/databases/chinese.ldb"));
  if (!made.empty()) return made;
  std::ifstream in(SourcePath("tools/chinese_words.txt"));
  Cdb cdb;
  std::vector<Word> words;
  for (std::string line; std::getline(in, line);) {
    std::istringstream fields(line);
    std::string text, reading;
    fields >> text >> reading;
    if (text.empty() || text[0] == '#' || text == "=" || text == "<") continue;
    std::replace(reading.begin(), reading.end(), '\'', ' ');
    const Word word = {Utf16(text), reading};
    if (word.text.size() == 1) {
      cdb.character(word.text[0], reading, 250.0 - static_cast<double>(words.size() % 150));
    } else {
      words.push_back(word);
    }
  }
  size_t count = 0;
  const auto add = [&](const Word& word) {
    if (word.text.size() <= kCpMaxDbPhrase)
      cdb.phrase(word.text, 220.0 - static_cast<double>(count++ / 300), word.reading);
  };
  for (const Word& word : words) add(word);
  for (size_t step = 1; count < kPhrases; ++step) {
    for (size_t i = 0; i < words.size(); ++i) {
      const Word& other = words[(i * 7 + step * 131) % words.size()];
      const size_t cut = step % 2 == 0 ? 1 : other.text.size();  // phrases of three and of four characters
      const std::string reading = cut == 1 ? other.reading.substr(0, other.reading.find(' ')) : other.reading;
      add({words[i].text + other.text.substr(0, cut), words[i].reading + ' ' + reading});
    }
  }
  return cdb.bytes();
}

const std::u16string kSentences[] = {u"jintiantianqihenhaowomenqugongyu", u"tamenshuozhegeshihouhaimeiyoudao",
                                     u"zhongguorenmindeshenghuohenhaode"};
const std::u16string kInitials[] = {u"jttqhhwmqgyjttqhhwmqgytmszgshhmy", u"zgrmdshhhdzgrmdshhhdzgrmdshhhdwm"};

// The first sentence and the first initials on a phone's keypad.
const std::u16string kKeypad[] = {u"54684268426744364426966366784645", u"58874496749588744967498674479446"};

// The key that goes through the tones tries all five behind the input; half of the longest input is there.
void TriedTones(benchmark::State& state, const std::u16string& keys, RN5Status (*tryInput)(RN5CPLingInfo*, uint16_t*)) {
  CpTypist typist(Database());
  keys[0] <= '9' ? typist.dial(keys) : typist.type(keys);
  typist.build();
  for (auto _ : state) {
    for (char16_t tone = kCpFirstTone; tone < kCpFirstTone + 5; ++tone) {
      typist.type({tone});
      tryInput(typist.ling(), nullptr);
      RN5ClearOneSymb(&typist.info());
    }
  }
}

template <size_t kCount>
void KeyPress(benchmark::State& state, const std::u16string (&lines)[kCount]) {
  static CpTypist typist(Database());
  KeyTimes times;
  for (auto _ : state) {
    for (size_t line = 0; line < kCount; ++line) {
      typist.write(u"");
      ForgetLookups(typist.ling());  // of the round before
      for (size_t i = 0; i < kLongest; ++i) {
        const char16_t key = lines[line][i];
        times.take(line * kLongest + i, [&] {
          key <= '9' ? typist.dial({key}) : typist.type({key});
          if (typist.build() != kRn5Ok) state.SkipWithError("unreadable input");
        });
      }
    }
  }
  times.report(state);
  double last = 0;
  for (size_t line = 0; line < kCount; ++line) last = std::max(last, times.best(line * kLongest + kLongest - 1));
  state.counters["last_ms"] = last;
}
BENCHMARK_CAPTURE(KeyPress, Sentences, kSentences)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(KeyPress, Initials, kInitials)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(KeyPress, Keypad, kKeypad)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(TriedTones, KeypadRead, kKeypad[0].substr(0, 16), RN5CPReadInput)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TriedTones, KeypadListed, kKeypad[0].substr(0, 16), RN5CPBuildSelectionList)
    ->Unit(benchmark::kMillisecond);

}  // namespace
