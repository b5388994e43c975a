// Trains the recogniser of Korean strokes on syllables that HangulWriter drew:
//
//   KhwTrainer trainer;
//   trainer.add(u'한', ink);            // many times, for many syllables
//   std::vector<uint8_t> section = trainer.train().bytes();
//
// The strokes tell which points belong to which letter. A letter's frames are first spread evenly over its states, then
// put where they fit best. Each state has a component for each shape of syllable that the letter stands in, and each
// dimension has 64 distributions that all components share.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <memory>
#include <vector>

#include "tests/support/drawn_hangul.h"
#include "tests/support/khw_model_image.h"
#include "tests/support/khw_recogniser.h"

class KhwTrainer {
 public:
  KhwTrainer() { recogniser_->bind(KhwModelImage().withOneLetter().bytes()); }

  void add(char16_t syllable, const Ink& ink) {
    if (recogniser_->prepare(ink) != 0) return;
    KhwFrame* frame = recogniser_->state()->frames.in(recogniser_->state());
    KhwHmmExtractFixedFeature(recogniser_->ink(), recogniser_->dense(), recogniser_->model(), frame);
    const HangulLetters letters = HangulLetters::of(syllable);
    const int shape = shapeOf(letters);
    const auto strokes = HangulWriter::letters(letters);
    const uint16_t* point = recogniser_->points.data();
    for (size_t i = 0; i < strokes.size(); ++i) {
      Sample sample = {shape, {}, {}};
      for (size_t open = strokes[i].size(); open > 0; point += 2) {
        if (point[0] == 0xFFFF) {
          --open;
          continue;
        }
        Frame& levels = sample.frames.emplace_back();
        for (size_t d = 0; d < kDimensions; ++d) levels[d] = static_cast<uint8_t>((*frame)[d] / kLevels);
        ++frame;
      }
      const int number = i == 0 ? letters.initial : i == 1 ? letters.vowel : letters.final;
      letters_[static_cast<int>(i) * kRole + number].samples.push_back(std::move(sample));
    }
  }

  KhwModelImage train() {
    for (auto& [id, letter] : letters_) {
      for (Sample& s : letter.samples) {
        for (size_t f = 0; f < s.frames.size(); ++f) s.states.push_back(f * kStates / s.frames.size());
      }
    }
    startDistributions();
    for (int round = 0; round < 3; ++round) {
      countLevels();
      for (int i = 0; i < 3; ++i) {
        chooseDistributions();
        learnDistributions();
      }
      if (round < 2) align();
    }
    return image();
  }

 private:
  static constexpr size_t kDimensions = KhwModelImage::kDimensions, kLevels = KhwModelImage::kLevels;
  static constexpr size_t kStates = 8;  // of each letter: the search keeps a pool for every length
  static constexpr int kRole = 100;     // initials from 0, vowels from 100, finals from 200 on
  using Frame = std::array<uint8_t, kDimensions>;
  using Levels = std::array<float, kLevels>;

  struct Sample {
    int shape;
    std::vector<Frame> frames;
    std::vector<size_t> states;  // of each frame
  };
  struct Component {
    float count = 0;
    std::array<Levels, kDimensions> levels{};
    std::array<uint8_t, kDimensions> codewords{};
  };
  struct Letter {
    std::vector<Sample> samples;
    std::vector<std::map<int, Component>> components;  // of each state, by shape
  };

  // Where the vowel stands, and whether there is a final.
  static int shapeOf(HangulLetters l) {
    const int place = l.vowel < 8 || l.vowel == 20                                                       ? 0
                      : l.vowel == 8 || l.vowel == 12 || l.vowel == 13 || l.vowel == 17 || l.vowel == 18 ? 1
                                                                                                         : 2;
    return 2 * place + (l.final > 0);
  }

  template <typename Visit>
  void eachComponent(Visit visit) {
    for (auto& [id, letter] : letters_) {
      for (auto& state : letter.components) {
        for (auto& [shape, component] : state) visit(component);
      }
    }
  }

  void countLevels() {
    for (auto& [id, letter] : letters_) {
      letter.components.assign(kStates, {});
      for (const Sample& s : letter.samples) {
        for (size_t f = 0; f < s.frames.size(); ++f) {
          Component& component = letter.components[s.states[f]][s.shape];
          ++component.count;
          for (size_t d = 0; d < kDimensions; ++d) ++component.levels[d][s.frames[f][d]];
        }
      }
    }
  }

  // Bells of 16 centres and 4 widths.
  void startDistributions() {
    for (auto& distributions : logs_) {
      distributions.resize(kLevels);
      for (size_t k = 0; k < kLevels; ++k) {
        const float centre = 4 * static_cast<float>(k / 4) + 2, width = std::array{1.f, 3.f, 6.f, 12.f}[k % 4];
        Levels bell;
        for (size_t level = 0; level < kLevels; ++level) {
          const float off = (static_cast<float>(level) - centre) / width;
          bell[level] = std::exp(-off * off / 2);
        }
        distributions[k] = logOf(bell);
      }
    }
  }
  static Levels logOf(const Levels& counts) {
    float sum = 0;
    for (float count : counts) sum += count;
    Levels logs;
    for (size_t i = 0; i < kLevels; ++i) logs[i] = std::log(0.99f * counts[i] / sum + 0.01f / kLevels);
    return logs;
  }

  void chooseDistributions() {
    eachComponent([&](Component& c) {
      for (size_t d = 0; d < kDimensions; ++d) {
        float best = -INFINITY;
        for (size_t k = 0; k < kLevels; ++k) {
          float fit = 0;
          for (size_t level = 0; level < kLevels; ++level) fit += c.levels[d][level] * logs_[d][k][level];
          if (fit <= best) continue;
          best = fit;
          c.codewords[d] = static_cast<uint8_t>(k);
        }
      }
    });
  }
  void learnDistributions() {
    std::vector<std::array<Levels, kLevels>> sums(kDimensions);
    eachComponent([&](const Component& c) {
      for (size_t d = 0; d < kDimensions; ++d) {
        for (size_t level = 0; level < kLevels; ++level) sums[d][c.codewords[d]][level] += c.levels[d][level];
      }
    });
    for (size_t d = 0; d < kDimensions; ++d) {
      for (size_t k = 0; k < kLevels; ++k) {
        const Levels& counts = sums[d][k];
        if (std::all_of(counts.begin(), counts.end(), [](float count) { return count == 0; })) continue;
        Levels smooth;  // what was never seen beside something seen may still come
        for (size_t i = 0; i < kLevels; ++i) {
          smooth[i] = 2 * counts[i] + (i > 0 ? counts[i - 1] : 0) + (i + 1 < kLevels ? counts[i + 1] : 0);
        }
        logs_[d][k] = logOf(smooth);
      }
    }
  }

  float scoreOf(const Component& c, const Frame& frame) const {
    float score = 0;
    for (size_t d = 0; d < kDimensions; ++d) score += logs_[d][c.codewords[d]][frame[d]];
    return score;
  }

  // Gives each sample's frames to the states in the way that scores best; every state keeps at least one.
  void align() {
    for (auto& [id, letter] : letters_) {
      for (Sample& s : letter.samples) {
        const size_t frames = s.frames.size();
        if (frames < kStates) continue;
        std::vector<std::vector<float>> best(frames, std::vector<float>(kStates, -INFINITY));
        for (size_t f = 0; f < frames; ++f) {
          for (size_t state = 0; state <= std::min(f, kStates - 1); ++state) {
            const float stay = f > 0 ? best[f - 1][state] : 0;
            const float come = f > 0 && state > 0 ? best[f - 1][state - 1] : -INFINITY;
            const auto component = letter.components[state].find(s.shape);
            const float score =
                component == letter.components[state].end() ? -200 : scoreOf(component->second, s.frames[f]);
            best[f][state] = std::max(stay, come) + score;
          }
        }
        size_t state = kStates - 1;
        for (size_t f = frames; f-- > 0;) {
          s.states[f] = state;
          if (f > 0 && state > 0 && best[f - 1][state - 1] >= best[f - 1][state]) --state;
        }
      }
    }
  }

  KhwModelImage image() {
    KhwModelImage m;
    for (size_t d = 0; d < kDimensions; ++d) {
      for (size_t k = 0; k < kLevels; ++k) {
        for (size_t level = 0; level < kLevels; ++level) {
          m.outputs[(d * kLevels + level) * kLevels + k] =
              static_cast<int16_t>(std::lround(kScale * logs_[d][k][level]));
        }
      }
    }
    // Initials lead to a hub, and so do vowels; from there a final follows, or the end.
    constexpr uint32_t kHub = 1000, kWord = 500;
    m.nodes = {{0, kHub, 0, "", {}}, {0, kHub + 1, 0, "", {KhwModelImage::kExit}}};
    for (const auto& [id, letter] : letters_) {
      const auto number = static_cast<uint32_t>(id);
      const std::string name = std::to_string(id);
      KhwModelImage::Hmm hmm = {name, {}, KhwModelImage::row(kStates)};
      for (const auto& state : letter.components) {
        hmm.componentCounts.push_back(static_cast<int>(state.size()));
        for (const auto& [shape, component] : state) {
          m.components.emplace_back(component.codewords.begin(), component.codewords.end());
          m.weights.push_back(0);
        }
      }
      m.hmms.push_back(hmm);
      m.words.push_back({number + 1, name, {name}});
      m.nodes.push_back({2, number, static_cast<uint32_t>(m.hmms.size()), "", {kWord + number}});
      const uint32_t next = id < kRole ? kHub : id < 2 * kRole ? kHub + 1 : KhwModelImage::kExit;
      m.nodes.push_back({4, kWord + number, 0, name, {next}});
      std::vector<uint32_t>& from = id < kRole ? m.entryLinks : m.nodes[id < 2 * kRole ? 0 : 1].links;
      from.push_back(number);
    }
    for (const auto& [initial, a] : letters_) {
      for (const auto& [vowel, b] : letters_) {
        if (initial >= kRole || vowel < kRole || vowel >= 2 * kRole) continue;
        std::vector<uint16_t> units = {static_cast<uint16_t>(initial + 1), static_cast<uint16_t>(vowel + 1)};
        m.syllables[units] = HangulLetters{initial, vowel - kRole, 0}.syllable();
        units.push_back(0);
        for (const auto& [final, c] : letters_) {
          if (final < 2 * kRole) continue;
          units.back() = static_cast<uint16_t>(final + 1);
          m.syllables[units] = HangulLetters{initial, vowel - kRole, final - 2 * kRole}.syllable();
        }
      }
    }
    return m;
  }

  static constexpr float kScale = 50;  // half of a true likelihood's: the features depend on one another

  std::unique_ptr<KhwRecogniser> recogniser_ = std::make_unique<KhwRecogniser>();
  std::map<int, Letter> letters_;
  std::array<std::vector<Levels>, kDimensions> logs_;  // the logarithms of the shared distributions
};
