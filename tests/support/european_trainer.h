// Trains a database of European writing from lines that a Handwriter wrote:
//
//   EuropeanTrainer trainer;
//   trainer.learn(writer.write(u"two words", hand, 40, 200, random), u"two words");   // some thousand times
//   std::vector<uint8_t> database = trainer.database({u"two", u"words"});
//
// The library's own preparation describes the lines, so the model learns what it will be asked.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "handwriting/hmm/line/frame_features.h"
#include "handwriting/hmm/line/gap_features.h"
#include "tests/support/decoder_trainer.h"
#include "tests/support/european_line.h"
#include "tests/support/gap_model.h"
#include "tests/support/handwriter.h"
#include "tests/support/hwr_image.h"

class EuropeanTrainer {
 public:
  static constexpr std::u16string_view kMarks = u".,?!:;";
  static constexpr float kRareWord = -10;

  explicit EuropeanTrainer(int components = 6) : letters_(components) {}

  // False when the line can't be used: it wasn't prepared, or a mark went to another letter. Where marks are wanted,
  // small low ones are taken out of the ink before it is read, so such a line is learnt with and without them.
  bool learn(const std::vector<WrittenStroke>& strokes, std::u16string_view text) {
    const bool isLearnt = learnAsFor(0, strokes, text);
    return learnAsFor(kRangeSymbols, strokes, text) || isLearnt;
  }

  // Knows the words, most frequent first, also with a capital; and single letters, numbers and marks.
  std::vector<uint8_t> database(const std::vector<std::u16string>& words, uint16_t language = 10) {
    constexpr uint32_t kVersion = 20302;
    return HwrImage(language)
        .section(1, lineModel(words))
        .section(2, gapModel())
        .section(5, ByteWriter().le32(kVersion).take())
        .bytes();
  }

 private:
  struct Gap {
    std::array<float, kGapFeatures> features;
    bool partsWords;
  };

  bool learnAsFor(uint16_t range, const std::vector<WrittenStroke>& strokes, std::u16string_view text) {
    EuropeanLine line(Handwriter::inkOf(strokes));
    line.state.rangeFlags = range;
    if (line.prepare() != kLineReady || (range != 0 && line.record.setAsideAdded == 0)) return false;
    const HcrHmmLineRec& record = line.record;
    const std::vector<int> owners = ownersOf(line, strokes);
    if (!std::is_sorted(owners.begin(), owners.end())) return false;
    std::vector<float> observed(static_cast<size_t>(record.inkPointCount) * kFeatures);
    const HmmFeatureInk ink{line.points.data(), record.pointCount, line.dense.data(), record.denseCount};
    if (!ObserveLine(ink, line.geom.rect, FeatureSettingsFor(10), line.block.stack(), observed.data())) return false;
    for (size_t from = 0; from < owners.size();) {
      const size_t to =
          static_cast<size_t>(std::upper_bound(owners.begin(), owners.end(), owners[from]) - owners.begin());
      std::vector<DecoderFrame> frames(to - from);
      for (size_t f = from; f < to; ++f) {
        // A line of one short stroke has values far beyond all others.
        const auto limited = [](float value) { return std::clamp(value, -6.0f, 6.0f); };
        std::transform(&observed[f * kObservation], &observed[(f + 1) * kObservation], frames[f - from].begin(),
                       limited);
      }
      letters_.add(text[static_cast<size_t>(owners[from])], std::move(frames));
      from = to;
    }
    learnGaps(line, owners, text);
    return true;
  }

  // The letter of each frame. Inside a stroke it changes only where the line may be cut.
  static std::vector<int> ownersOf(const EuropeanLine& line, const std::vector<WrittenStroke>& strokes) {
    const HcrHmmLineRec& record = line.record;
    std::vector<int> lengths(strokes.size());  // in prepared points
    for (int i = 0; i < record.overSegRecCount; ++i) {
      const HcrHmmStroke& piece = line.pieces[static_cast<size_t>(i)];
      int& length = lengths[piece.sourceStroke];
      length = std::max(length, piece.sourceOffset + piece.pointCount);
    }
    std::vector<int> owners;
    for (int i = 0; i < record.overSegRecCount; ++i) {
      const HcrHmmStroke& piece = line.pieces[static_cast<size_t>(i)];
      const WrittenStroke& written = strokes[piece.sourceStroke];
      const int first = static_cast<int>(owners.size());
      for (int k = 0; k < piece.pointCount; ++k) {
        const double share = (piece.sourceOffset + k + 0.5) / lengths[piece.sourceStroke];
        owners.push_back(written[static_cast<size_t>(share * static_cast<double>(written.size()))].letter);
      }
      const std::vector<int> exact(owners.begin() + first, owners.end());
      for (int k = 1; k < piece.pointCount; ++k) {
        if (exact[static_cast<size_t>(k)] == exact[static_cast<size_t>(k - 1)]) continue;
        const int cut = nearestCut(record, first + k, first + 1, first + piece.pointCount - 1);
        for (int f = std::min(cut, first + k); f < std::max(cut, first + k); ++f) {
          owners[static_cast<size_t>(f)] = exact[static_cast<size_t>(cut < first + k ? k : k - 1)];
        }
      }
    }
    return owners;
  }

  static int nearestCut(const HcrHmmLineRec& record, int frame, int first, int last) {
    int nearest = frame, distance = 1 << 20;
    for (int i = 0; i < record.overSegEntryCount; ++i) {
      const int cut = std::abs(record.overSegEntries[i]);
      if (cut < first || cut > last || std::abs(cut - frame) >= distance) continue;
      nearest = cut;
      distance = std::abs(cut - frame);
    }
    return nearest;
  }

  void learnGaps(const EuropeanLine& line, const std::vector<int>& owners, std::u16string_view text) {
    HcrGapLine gaps;
    if (!FindGapStrokes(line.points.data(), line.record.pointCount, &gaps)) return;
    GroupGapStrokes(&gaps);
    if (gaps.groupCount < 2) return;
    ExtractGmmFeature(line.points.data(), line.geom.rect, line.geom.letterCrossings, &gaps);
    int frame = 0;  // behind the strokes up to here
    for (int k = 0, stroke = 0; k + 1 < gaps.groupCount; ++k) {
      for (; stroke < gaps.groups[k + 1].firstStroke; ++stroke) frame += gaps.strokes[stroke].pointCount;
      const auto left = static_cast<size_t>(owners[static_cast<size_t>(frame - 1)]);
      const auto right = static_cast<size_t>(owners[static_cast<size_t>(frame)]);
      Gap gap;
      std::copy_n(gaps.gaps[k].features, kGapFeatures, gap.features.begin());
      gap.partsWords = text.substr(left, right - left).find(u' ') != text.npos;
      gaps_.push_back(gap);
    }
  }

  std::vector<uint8_t> lineModel(const std::vector<std::u16string>& words) {
    const TrainedLetters trained = letters_.train();
    DecoderImage image;
    trained.addTo(&image);
    std::u16string marks;
    for (char16_t mark : kMarks) {
      if (!trained.states.count(mark)) continue;
      image.word({mark}, kRareWord);
      marks += mark;
    }
    std::set<std::u16string> known;
    const auto add = [&](const std::u16string& word, float logProbability) {
      const bool writable = std::all_of(word.begin(), word.end(), [&](char16_t c) { return trained.states.count(c); });
      if (!writable || !known.insert(word).second) return;
      image.word(word, logProbability);
      // Where a mark follows at once, its probability takes the place of the word's.
      for (char16_t mark : marks) image.pair(word, {mark}, logProbability - 3);
    };
    // The word at place n of such a list is about 1 / n as frequent as the first.
    const auto frequency = [](size_t place) { return -std::log(static_cast<float>(place + 10)); };
    for (size_t i = 0; i < words.size(); ++i) add(words[i], frequency(i));
    for (size_t i = 0; i < words.size(); ++i) {
      std::u16string word = words[i];
      if (word[0] >= 'a' && word[0] <= 'z') word[0] = static_cast<char16_t>(word[0] - 'a' + 'A');
      add(word, frequency(i) - 2);
    }
    for (char16_t c = 'A'; c <= 'z'; ++c) add({c}, kRareWord);
    for (int i = 0; i < 100; ++i) {
      const std::string number = std::to_string(i);
      add({number.begin(), number.end()}, -8);
    }
    for (char16_t first : marks) {
      for (char16_t second : marks) image.pair({first}, {second}, -25);
    }
    return image.mayFollow(marks).bytes(trained.tables);
  }

  // Weights by which a sum over the measures parts the two kinds of gaps.
  std::vector<uint8_t> gapModel() const {
    GapModel model;
    if (gaps_.empty()) return model.bytes();
    std::array<float, kGapFeatures> means{}, scales{}, weights{};
    for (int i = 0; i < kGapFeatures; ++i) {
      double sum = 0, squares = 0, count = 0;
      for (const Gap& gap : gaps_) {
        if (gap.features[i] == kGapLimit) continue;
        sum += gap.features[i];
        squares += double{gap.features[i]} * gap.features[i];
        ++count;
      }
      const double mean = sum / std::max(count, 1.);
      means[i] = static_cast<float>(mean);
      scales[i] = static_cast<float>(1 / std::sqrt(std::max(squares / std::max(count, 1.) - mean * mean, 1.)));
    }
    float bias = 0;
    for (int round = 0; round < 300; ++round) {
      std::array<double, kGapFeatures> steps{};
      double biasStep = 0;
      for (const Gap& gap : gaps_) {
        std::array<float, kGapFeatures> z;
        float sum = bias;
        for (int i = 0; i < kGapFeatures; ++i) {
          z[i] = gap.features[i] == kGapLimit ? 0 : (gap.features[i] - means[i]) * scales[i];
          sum += weights[i] * z[i];
        }
        const double off = (gap.partsWords ? 1 : 0) - 1 / (1 + std::exp(-double{sum}));
        for (int i = 0; i < kGapFeatures; ++i) steps[i] += off * z[i];
        biasStep += off;
      }
      const double rate = 1.0 / static_cast<double>(gaps_.size());
      for (int i = 0; i < kGapFeatures; ++i) weights[i] += static_cast<float>(rate * steps[i]);
      bias += static_cast<float>(rate * biasStep);
    }
    for (size_t i = 0; i < kGapFeatures; ++i) model.feature(i, means[i], scales[i], weights[i]);
    return model.threshold(-bias).bytes();
  }

  DecoderTrainer letters_;
  std::vector<Gap> gaps_;
};
