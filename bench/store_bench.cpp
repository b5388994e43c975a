// The learning word store when it is full, beside a database of 50,000 words.
#include <benchmark/benchmark.h>

#include <random>

#include "bench/key_times.h"
#include "engine/alpha/store/tables.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/store_typist.h"
#include "tests/support/word_lists.h"

namespace {

constexpr size_t kSentence = 12;  // words

// Somebody with a large vocabulary, who repeats himself.
class Author {
 public:
  std::u16string sentence() {
    std::u16string text;
    for (size_t i = 0; i < kSentence; ++i) {
      const double rare = std::pow(std::uniform_real_distribution<>(0, 1)(random_), 3);
      const std::string& word = words_[static_cast<size_t>(rare * static_cast<double>(words_.size() - 1))];
      text.append(word.begin(), word.end());
      text += i + 1 == kSentence ? u'.' : u' ';
    }
    return text;
  }

 private:
  std::vector<std::string> words_ = EnglishWords(50000);
  std::mt19937 random_{17};
};

class Learner : public StoreTypist {
 public:
  Learner() : StoreTypist(Database()) {
    RN5AWDLMRegisterForEvents(ling(), nullptr, nullptr);
    const StoreBuffer& store = StoreOf(&cmn());
    while (store.freeText > 1000 || store.contextCount < kStoreContexts - 1000) read(write());
  }
  std::u16string write() { return author_.sentence(); }

 private:
  static std::vector<uint8_t> Database() {
    Ldb ldb;
    for (const std::string& word : EnglishWords(50000)) ldb.word(word);
    return ldb.byteCodes().skips(kLdbBlock).bytes();
  }

  Author author_;
};

Learner& FullStore() {
  static Learner learner;
  return learner;
}

void LearnText(benchmark::State& state) {
  Learner& learner = FullStore();
  for (auto _ : state) learner.read(learner.write());
  state.counters["words"] =
      benchmark::Counter(static_cast<double>(state.iterations() * kSentence), benchmark::Counter::kIsRate);
}
BENCHMARK(LearnText)->Unit(benchmark::kMicrosecond);

// The letters of a sentence, each word behind those before it. The first press of a word is the list without input.
void PressKeys(benchmark::State& state) {
  Learner& learner = FullStore();
  std::vector<std::u16string> texts(20);
  for (std::u16string& text : texts) text = learner.write();
  KeyTimes times;
  for (auto _ : state) {
    size_t press = 0;
    for (const std::u16string& text : texts) {
      for (size_t at = 0; at + 1 < text.size(); ++at) {
        if (at == 0 || text[at - 1] == ' ') {
          RN5ClearAllSymbs(&learner.info());
          RN5AWFillContextBuffer(learner.ling(), reinterpret_cast<const uint16_t*>(text.data()),
                                 static_cast<uint32_t>(at));
          times.take(press++, [&] { learner.build(); });
        }
        if (text[at] != ' ') times.take(press++, [&] { learner.press(std::string(1, static_cast<char>(text[at]))); });
      }
    }
  }
  times.report(state);
}
BENCHMARK(PressKeys)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
