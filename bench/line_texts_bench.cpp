// What becomes of a line that was cut in all ways that fit and read: its texts are chosen. Each character has ten
// candidates; the table of pairs and the dictionary are of real size.
#include <benchmark/benchmark.h>

#include <random>

#include "handwriting/post/text_post.h"
#include "tests/support/char_pairs.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/post_unit.h"

namespace {

// Times the choice of texts for a line whose paths through the cut ink are all filled. Chinese
// runs with a table of character pairs, Korean with a dictionary; each model is built once and
// handed to ChooseTexts, which lays out the line, fills the paths and repeats the choice.
constexpr int kCandidates = 10;

// Draws from the `count` codes that start at `first`; a code may come more than once.
std::u16string SomeOf(char16_t first, uint32_t count, int length, std::mt19937& random) {
  std::u16string text;
  while (static_cast<int>(text.size()) < length) text += static_cast<char16_t>(first + random() % count);
  return text;
}

// 3,000 characters, each with a hundred that may follow.
std::vector<uint8_t> Pairs() {
  std::mt19937 random(1);
  CharPairs pairs(5000);
  for (char16_t first = 0x4E00; first < 0x4E00 + 3000; ++first) {
    for (int i = 0; i < 100; ++i) pairs.pair(first, static_cast<char16_t>(0x4E00 + random() % 3000), random() % 5000);
  }
  return pairs.bytes();
}

// 50,000 words of 2 to 5 syllables, out of 1,000.
std::vector<uint8_t> Words() {
  std::mt19937 random(1);
  DictionaryImage words;
  std::vector<std::u16string> list;
  // Each of the 1,000 syllables is also a word by itself, so whatever candidates are chosen, the
  // text can be split into known words.
  for (char16_t syllable = 0xAC00; syllable < 0xAC00 + 1000; ++syllable) words.word({syllable}, 3000, 500);
  for (int i = 0; i < 50000; ++i) {
    list.push_back(SomeOf(0xAC00, 1000, static_cast<int>(2 + random() % 4), random));
    words.word(list.back(), static_cast<int>(random() % 5000), 500);
  }
  for (int i = 0; i < 50000; ++i) {
    words.pair(list[random() % list.size()], list[random() % list.size()], static_cast<int>(random() % 4000));
  }
  const std::vector<uint8_t> image = words.buckets(12).wide(200);
  // The image is preceded by its size, as 32 bits with the low byte first.
  return ByteWriter().le32(static_cast<uint32_t>(image.size())).add(image).take();
}

void ChooseTexts(benchmark::State& run, uint16_t language, int section, const std::vector<uint8_t>& model) {
  PostUnit unit(language, 0, 60, 4000, HwrImage(language).section(section, model).bytes());
  if (unit.status) return run.SkipWithError("the dictionary is refused");
  const auto characters = static_cast<int>(run.range(0));
  const char16_t first = language == kLanguageKorean ? u'\uAC00' : u'\u4E00';
  std::mt19937 random(2);
  const auto candidates = [&] { return SomeOf(first, 1000, kCandidates, random); };
  for (int i = 0; i < characters; ++i) {
    const int x = 100 * i;
    // Two crossing strokes make a character 60 wide, with a gap of 40 before the next.
    unit.character(Ink().line(x, 100, x + 60, 160).up().line(x + 60, 100, x, 160).up(), candidates());
  }
  while (unit.input().pathCount < kLinePaths) {
    unit.path();
    // All paths cut the ink alike, and only the candidates differ. Character i owns strokes 2 * i
    // and 2 * i + 1, as drawn above: the fourth has 6 and 7.
    for (int i = 0; i < characters; ++i) unit.strokes(2 * i, 2, candidates());
  }
  unit.input().recogKind = 2;
  const std::vector<HcrWordPath> paths(unit.input().paths, unit.input().paths + kLinePaths);
  for (auto _ : run) {
    // The choice works on the paths in the input, so they are put back first, or later rounds
    // would start from what an earlier one left. This copying is timed too.
    std::copy(paths.begin(), paths.end(), unit.input().paths);
    hcrPostprocForTextCK(&unit.input());
  }
}

void Chinese(benchmark::State& run) {
  static const std::vector<uint8_t> pairs = Pairs();
  ChooseTexts(run, kLanguageSimplified, 1, pairs);
}
void Korean(benchmark::State& run) {
  static const std::vector<uint8_t> words = Words();
  ChooseTexts(run, kLanguageKorean, 2, words);
}
BENCHMARK(Chinese)->Arg(10)->Arg(24)->Unit(benchmark::kMillisecond);
BENCHMARK(Korean)->Arg(10)->Arg(24)->Unit(benchmark::kMillisecond);

}  // namespace
