// Written English against 5,000 words and as many with a capital: a long line prepared and described, and words and a
// sentence read.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <memory>

#include "tests/support/european_trainer.h"
#include "tests/support/files.h"
#include "tests/support/word_lists.h"

namespace {

// Teaches an engine 1,500 lines of generated handwriting, then times the preparing and describing
// of a line, the reading of words and the reading of a sentence. The three benchmarks share one
// reader, built on first use outside the timed loops. Two of them also draw from its random
// generator, so their inks depend on what ran before; the sentence has a generator of its own.
struct Reader {
  Reader() {
    for (const std::string& word : EnglishWords(5000)) words.push_back(Utf16(word));
    EuropeanTrainer trainer;
    for (int i = 0; i < 1500; ++i) {
      const std::u16string line = anyWord() + (i % 2 ? u" " + anyWord() : u"");
      // Odd lines have two words, even ones a single word. The flag for Hand::any is set on one
      // line in four, at 0, 4, 8, so only on single words.
      trainer.learn(writer.write(line, Hand::any(random, i % 4 == 0), 30, 200, random), line);
    }
    engine.load(trainer.database(words));
    HwrSetRange(0x07, engine.block());
    HwrSetRect(1000, 1000, 100, engine.block());
  }
  // Draws again until the writer knows the word. `words` must be filled and hold at least one such
  // word, or this would not come to an end.
  std::u16string anyWord() {
    const std::u16string& word = words[random() % words.size()];
    return writer.knows(word) ? word : anyWord();
  }

  StrokeFont font{SourcePath("tests/support/school.svg")};
  // Built from `font`, so it has to be declared after it: members are initialised in the order of
  // their declaration.
  Handwriter writer{font};
  std::mt19937 random{1};
  std::vector<std::u16string> words;
  HwrEngine engine{1965328};
};

Reader& TheReader() {
  static const auto reader = std::make_unique<Reader>();
  return *reader;
}

void PrepareAndDescribeLine(benchmark::State& run) {
  Reader& reader = TheReader();
  Hand hand;
  hand.size = 30;
  hand.step = 5;
  const std::u16string_view text = u"some forty letters in a line that is this long now";
  const Ink ink = Handwriter::inkOf(reader.writer.write(text, hand, 30, 150, reader.random));
  std::vector<float> frames(size_t{kMaxFrames} * kFeatures);
  EuropeanLine line(ink);
  for (auto _ : run) {
    // One line serves all rounds, so the index returns to 0 to give each the same start.
    line.record.overSegIndex = 0;
    if (line.prepare() != kLineReady) run.SkipWithError("not prepared");
    // Put together after prepare, so that it takes the counts of this round.
    const HmmFeatureInk features{line.points.data(), line.record.pointCount, line.dense.data(), line.record.denseCount};
    ObserveLine(features, line.geom.rect, FeatureSettingsFor(10), line.block.stack(), frames.data());
  }
}
BENCHMARK(PrepareAndDescribeLine)->Unit(benchmark::kMillisecond);

// One in two joined.
void ReadWord(benchmark::State& run) {
  Reader& reader = TheReader();
  std::vector<Ink> words;
  for (int i = 0; i < 100; ++i) {
    words.push_back(Handwriter::inkOf(
        reader.writer.write(reader.anyWord(), Hand::any(reader.random, i % 2), 30, 200, reader.random)));
    words.back().end();
  }
  size_t i = 0;
  uint16_t texts[974];
  for (auto _ : run) {
    Ink ink = words[i++ % words.size()];
    const int status = HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 1, reader.engine.block(), texts, 10,
                                    nullptr, nullptr, nullptr, 0);
    if (status != kHwrOk) run.SkipWithError("not read");
  }
}
BENCHMARK(ReadWord)->Unit(benchmark::kMillisecond);

// Three lines, letters apart or joined.
void ReadSentence(benchmark::State& run) {
  Reader& reader = TheReader();
  std::mt19937 random(1);
  Hand hand;
  hand.size = 32;
  hand.step = 4.5;
  hand.wobble = 0.5;
  hand.joined = run.range(0);
  std::vector<WrittenStroke> strokes;
  double baseLine = 80;
  for (std::u16string_view line : {u"it's late so we", u"went home with", u"all our friends"}) {
    const std::vector<WrittenStroke> written = reader.writer.write(line, hand, 30, baseLine, random);
    strokes.insert(strokes.end(), written.begin(), written.end());
    // Lines stand four letter sizes apart: at size 32 the base lines are 80, 208 and 336.
    baseLine += 4 * hand.size;
  }
  Ink sentence = Handwriter::inkOf(strokes);
  sentence.end();
  uint16_t texts[974];
  for (auto _ : run) {
    Ink ink = sentence;
    const int status = HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 1, reader.engine.block(), texts, 10,
                                    nullptr, nullptr, nullptr, 0);
    if (status != kHwrOk) run.SkipWithError("not read");
  }
}
BENCHMARK(ReadSentence)->ArgName("joined")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
