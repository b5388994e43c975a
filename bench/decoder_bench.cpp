// Decodes writing that is made up: what counts here is how many letters and words compete, not how they look.
#include <benchmark/benchmark.h>

#include <cmath>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "handwriting/hmm/decoder/decoder.h"
#include "handwriting/hmm/decoder/module.h"
#include "handwriting/hmm/decoder/stream.h"
#include "handwriting/hmm/records/result.h"
#include "tests/support/decoder_trainer.h"
#include "tests/support/word_lists.h"

namespace {

// Each letter is a fixed row of frames; a copy of it lies around them.
class Hand {
 public:
  // The shape of a letter is made up when its code first comes and then kept, so later copies
  // differ by noise alone. Shapes and noise draw on one generator, so a shape also depends on what
  // was written before it.
  void write(char16_t code, float noise, std::vector<DecoderFrame>* frames) {
    std::vector<DecoderFrame>& shape = shapes_[code];
    if (shape.empty()) {
      shape.resize(8 + random_() % 10);
      for (size_t i = 0; i < shape.size(); ++i) {
        // A new frame comes at 0, 3, 6 and so on, and the two behind it repeat it. Frame 0 is new,
        // so shape[i - 1] stays inside the letter.
        for (int d = 0; d < kFrameFeatures; ++d) shape[i][d] = i % 3 ? shape[i - 1][d] : off(1);
      }
    }
    for (const DecoderFrame& frame : shape) {
      frames->push_back(frame);
      for (float& feature : frames->back()) feature += off(noise);
    }
  }

 private:
  // Spreads evenly from -most to just below most: a remainder of 0 gives -most, 32768 gives 0.
  float off(float most) { return most * (static_cast<float>(random_() % 65536) / 32768 - 1); }

  std::map<char16_t, std::vector<DecoderFrame>> shapes_;
  std::mt19937 random_{1};
};

struct Decoder {
  Hand hand;
  std::vector<uint8_t> image;

  // Trains on 40 noisy copies of each letter. The shapes stay in `hand`, and words to be read must
  // be written with it or a copy, or they would not resemble what was learnt.
  void learn(const std::vector<std::u16string>& words, const std::u16string& letters, float noise) {
    DecoderTrainer trainer;
    for (char16_t code : letters) {
      for (int copy = 0; copy < 40; ++copy) {
        std::vector<DecoderFrame> frames;
        hand.write(code, noise, &frames);
        trainer.add(code, frames);
      }
    }
    const TrainedLetters trained = trainer.train();
    DecoderImage builder;
    trained.addTo(&builder);
    // Earlier words weigh more: the first gets -log(10), about -2.3, the 20,000th -log(20009),
    // about -9.9. Adding 10 keeps the first few close together.
    for (size_t i = 0; i < words.size(); ++i) builder.word(words[i], -std::log(static_cast<float>(i + 10)));
    image = builder.bytes(trained.tables);
  }
  // The Gauss tables follow the module in the same image, and `consumed` tells where they start,
  // so the module has to be bound first. The binding is not part of this object: each benchmark
  // binds its own decoder before it decodes.
  void bind() const {
    uint32_t consumed = 0;
    const Bytes bytes(image.data(), image.size());
    if (InitHWRDecModFromBuffer(bytes, &consumed, 11, nullptr) == kDecBound) BindHwrGaussTables(bytes.from(consumed));
  }
};

// Reads one word of a dictionary of 20,000, from its frames to the ten best sentences.
void ReadWord(benchmark::State& run) {
  constexpr float kNoise = 1.5f;
  static std::vector<std::u16string> words;
  static const Decoder* decoder = [] {
    Decoder* made = new Decoder;
    for (const std::string& word : EnglishWords(20000)) words.emplace_back(word.begin(), word.end());
    made->learn(words, u"abcdefghijklmnopqrstuvwxyz'I-", kNoise);
    return made;
  }();
  decoder->bind();
  Hand hand = decoder->hand;
  static HwrHmmLineResult result;
  size_t next = 0, letters = 0;
  int right = 0;
  for (auto _ : run) {
    run.PauseTiming();
    // 1009 shares no factor with 20,000, so in a list of that size each word has its turn before
    // one returns.
    const std::u16string& word = words[next = (next + 1009) % words.size()];
    std::vector<DecoderFrame> frames;
    std::vector<int16_t> bounds;
    for (char16_t code : word) {
      hand.write(code, kNoise, &frames);
      // A bound is the index of a letter's last frame: letters of 9 and 12 frames give 8 and 20.
      bounds.push_back(static_cast<int16_t>(frames.size() - 1));
    }
    // One made-up point per frame, then a closing pair. The count handed to ProcessLattice is in
    // pairs, hence half the size.
    std::vector<uint16_t> ink(2 * frames.size(), 100);
    ink.insert(ink.end(), {0xFFFF, 0});
    result.rowCount = 0;
    letters += word.size();
    run.ResumeTiming();
    DecodeHWRDecMod(frames[0].data(), static_cast<int32_t>(frames.size()), bounds.data(),
                    static_cast<int32_t>(bounds.size()), kHwrLineStart | kHwrLineEnd);
    const int32_t count = ProcessLattice(ink.data(), static_cast<int32_t>(ink.size() / 2), &result);
    std::u16string read;
    // Only a best sentence of a single word can count as right; otherwise `read` stays empty. The
    // word holds indices into result.rows, not the letters themselves.
    if (count > 0 && result.sentences[0].wordCount == 1) {
      for (uint32_t row = 0; row < result.sentences[0].words[0].rowCount; ++row) {
        read += static_cast<char16_t>(result.rows[result.sentences[0].words[0].rows[row]].code);
      }
    }
    right += read == word;
  }
  run.counters["letters"] = benchmark::Counter(static_cast<double>(letters), benchmark::Counter::kAvgIterations);
  run.counters["right"] = benchmark::Counter(right, benchmark::Counter::kAvgIterations);
}
BENCHMARK(ReadWord)->Unit(benchmark::kMillisecond);

// A hundred frames with as many letters in the beam as it lets in: all words of two letters, and letters that look
// alike.
void CrowdedFrames(benchmark::State& run) {
  constexpr float kNoise = 12;
  static const Decoder* decoder = [] {
    Decoder* made = new Decoder;
    std::u16string letters;
    std::vector<std::u16string> words;
    for (char16_t c = 0; c < 80; ++c) letters += static_cast<char16_t>(0x100 + c);
    for (char16_t a : letters) {
      for (char16_t b : letters) words.push_back({a, b});
    }
    made->learn(words, letters, kNoise);
    return made;
  }();
  decoder->bind();
  Hand hand = decoder->hand;
  std::vector<DecoderFrame> frames;
  std::vector<int16_t> bounds;
  // Letters are added whole, so the last may run past the mark: with 8 to 17 frames each, the
  // total is 100 to 116.
  while (frames.size() < 100) {
    hand.write(static_cast<char16_t>(0x100 + frames.size() % 80), kNoise, &frames);
    bounds.push_back(static_cast<int16_t>(frames.size() - 1));
  }
  HwrDecInst* inst = const_cast<HwrDecInst*>(BoundHWRDecMod()->inst);
  const auto decode = [&](size_t count) {
    StreamDecodeStart(inst);
    StreamDecodeProcFeaBlk(inst, frames[0].data(), static_cast<int32_t>(count), bounds.data(),
                           static_cast<int32_t>(bounds.size()));
  };
  for (auto _ : run) decode(frames.size());

  const double count = static_cast<double>(frames.size());
  run.counters["frame"] =
      benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  double active = 0;  // on average, from every tenth frame
  // Each length is decoded from the first frame again, and the nodes listed afterwards are
  // counted. Ten lengths at 0.1 a node make the average.
  for (size_t i = 10; i <= 100; i += 10) {
    decode(i);
    for (const HwrNodeInst* node = inst->hmmNodes; node; node = node->next) active += 0.1;
  }
  run.counters["active"] = active;
}
BENCHMARK(CrowdedFrames)->Unit(benchmark::kMillisecond);

}  // namespace
