// Words of a dictionary of 50,000: spelled with the candidates of a recogniser, and the closest to one with a slip.
#include <benchmark/benchmark.h>

#include <memory>
#include <random>

#include "handwriting/hmm/dictionary/closest_words.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/word_correction.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/word_lists.h"

namespace {

// Times two look-ups in one dictionary: the words closest to a misspelled one, and the words that
// candidates for each letter can spell. Both take their queries from a shared dictionary that is
// built on first use. kStride is the distance between the candidate rows of neighbouring letters,
// of which ten places are filled.
constexpr int kStride = 15;

struct Dictionary {
  std::vector<std::u16string> words;
  std::vector<uint8_t> image;
  HcrDictStruct dict;

  Dictionary() {
    DictionaryImage builder;
    for (const std::string& word : EnglishWords(50000)) {
      builder.word({word.begin(), word.end()}, 1);
      // At most 500 queries are kept. Six letters or more let ClosestWords change the third, and
      // ten or fewer fit the 24 places of SpelledWords.
      if (word.size() >= 6 && word.size() <= 10 && words.size() < 500) words.emplace_back(word.begin(), word.end());
    }
    image = builder.narrow();
    InitDictStruct(&dict, Bytes(image.data(), image.size()));
  }
};
const Dictionary& Words() {
  static const auto dictionary = std::make_unique<Dictionary>();
  return *dictionary;
}

void ClosestWords(benchmark::State& run) {
  const Dictionary& d = Words();
  size_t next = 0;
  for (auto _ : run) {
    std::u16string word = d.words[next++ % d.words.size()];
    // The letter is sure to change: "thanks" becomes "thonks", "friend" becomes "fraend".
    word[2] = word[2] == 'a' ? 'o' : 'a';
    uint16_t starts[5], distances[5], buffer[512], fill = 0;
    benchmark::DoNotOptimize(hcrDictDTW(d.dict, reinterpret_cast<const uint16_t*>(word.data()),
                                        static_cast<int32_t>(word.size()), 0, starts, distances, buffer, &fill, 512));
  }
}
BENCHMARK(ClosestWords)->Unit(benchmark::kMicrosecond);

// Each letter stands among nine others.
void SpelledWords(benchmark::State& run) {
  const Dictionary& d = Words();
  std::mt19937 random(1);
  size_t next = 0;
  int found = 0;
  for (auto _ : run) {
    const std::u16string& word = d.words[next++ % d.words.size()];
    const auto n = static_cast<int32_t>(word.size());
    uint16_t candidates[24 * kStride];
    int16_t counts[24];
    for (int32_t p = 0; p < n; ++p) {
      counts[p] = 10;
      for (int k = 0; k < 10; ++k) candidates[p * kStride + k] = static_cast<uint16_t>('a' + random() % 26);
      // The true letter replaces one of the first three candidates, so the word can still be
      // spelled. The third letter's row starts at 30, so it lands at 30 to 32.
      candidates[p * kStride + static_cast<int>(random() % 3)] = word[static_cast<size_t>(p)];
    }
    // `count` goes in as the room for 20 words and is read afterwards as the number found, so it
    // must be set afresh each round.
    int32_t chosen[20 * 24], values[20], work[24 * 17], count = 20;
    hcrCorrectWordbyDict(d.dict, candidates, counts, n, kStride, chosen, &count, values, work, sizeof(work));
    found += count;
  }
  run.counters["found"] = benchmark::Counter(found, benchmark::Counter::kAvgIterations);
}
BENCHMARK(SpelledWords)->Unit(benchmark::kMicrosecond);

}  // namespace
