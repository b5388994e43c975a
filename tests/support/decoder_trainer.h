// Trains the letters of the European decoder from described ink:
//
//   DecoderTrainer trainer;
//   trainer.add(u'a', frames);   // once for each copy of a letter, with the frames that belong to it
//   TrainedLetters letters = trainer.train();
//   letters.addTo(&image);       // then words can be added
//   image.bytes(letters.tables)
//
// A letter gets half as many states as its shortest copies have frames. Its copies are first cut into equal shares, one
// a state; then each round describes the states by what they have and cuts the copies anew where that fits best.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <map>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "tests/support/decoder_image.h"

struct TrainedLetters {
  std::map<char16_t, std::vector<uint16_t>> states;
  GaussImage tables;

  void addTo(DecoderImage* image) const {
    for (const auto& [code, letterStates] : states) image->letter(code, letterStates);
  }
};

class DecoderTrainer {
 public:
  // `weight` is what a natural logarithm counts for in the tables, whose entries the decoder multiplies by 0.005 to
  // 0.008. Neighbouring frames say much the same, so it should be far below the inverse of that.
  explicit DecoderTrainer(int components = 1, float weight = 40) : components_(components), weight_(weight) {}

  void add(char16_t code, std::vector<DecoderFrame> frames) {
    if (!frames.empty()) copies_[code].push_back({std::move(frames), {}});
  }

  TrainedLetters train(int rounds = 4) {
    TrainedLetters trained;
    uint16_t states = 0;
    for (auto& [code, copies] : copies_) {
      const int count = stateCount(code, copies);
      for (int i = 0; i < count; ++i) trained.states[code].push_back(states++);
      for (Copy& copy : copies) {
        for (size_t i = 0; i < copy.frames.size(); ++i) {
          copy.states.push_back(static_cast<int>(i * static_cast<size_t>(count) / copy.frames.size()));
        }
      }
    }
    for (int round = 0;; ++round) {
      describeStates(trained);
      if (round == rounds) break;
      for (auto& [code, copies] : copies_) {
        for (Copy& copy : copies) align(trained.states[code], &copy);
      }
    }
    writeTables(&trained.tables);
    return trained;
  }

 private:
  struct Normal {
    float mean, deviation;
  };
  struct Component {
    std::array<Normal, kFrameFeatures> normals;
    float constant;  // logarithm of its share and of its heights
  };
  struct Copy {
    std::vector<DecoderFrame> frames;
    std::vector<int> states;  // of each frame, counted within the letter
  };

  static int stateCount(char16_t code, const std::vector<Copy>& copies) {
    std::vector<size_t> lengths;
    for (const Copy& copy : copies) lengths.push_back(copy.frames.size());
    std::nth_element(lengths.begin(), lengths.begin() + static_cast<ptrdiff_t>(lengths.size() / 20), lengths.end());
    const int shortest = static_cast<int>(lengths[lengths.size() / 20]);
    // The decoder may leave these two three states early.
    const bool mayLeaveEarly = code == u'\'' || code == u',';
    return std::clamp(mayLeaveEarly ? shortest : shortest / 2, 1, 24);
  }

  static float logDensity(const Component& c, const DecoderFrame& frame) {
    float sum = c.constant;
    for (int d = 0; d < kFrameFeatures; ++d) {
      const float off = (frame[d] - c.normals[d].mean) / c.normals[d].deviation;
      sum -= 0.5f * off * off;
    }
    return sum;
  }

  // Groups the frames of each state, and describes every group.
  void describeStates(const TrainedLetters& trained) {
    states_.clear();
    for (const auto& [code, copies] : copies_) {
      std::vector<std::vector<const DecoderFrame*>> frames(trained.states.at(code).size());
      for (const Copy& copy : copies) {
        for (size_t i = 0; i < copy.frames.size(); ++i) {
          frames[static_cast<size_t>(copy.states[i])].push_back(&copy.frames[i]);
        }
      }
      for (const auto& own : frames) states_.push_back(componentsOf(own));
    }
  }

  std::vector<Component> componentsOf(const std::vector<const DecoderFrame*>& frames) {
    constexpr size_t kFramesEach = 20;
    const size_t wanted = std::clamp<size_t>(frames.size() / kFramesEach, 1, static_cast<size_t>(components_));
    std::vector<const DecoderFrame*> centres;
    for (size_t i = 0; i < wanted; ++i) centres.push_back(frames[random_() % frames.size()]);
    std::vector<Component> components;
    std::vector<std::vector<const DecoderFrame*>> groups(wanted);
    for (const DecoderFrame* frame : frames) {
      const auto distance = [frame](const DecoderFrame* centre) {
        float sum = 0;
        for (int d = 0; d < kFrameFeatures; ++d) sum += ((*frame)[d] - (*centre)[d]) * ((*frame)[d] - (*centre)[d]);
        return sum;
      };
      const auto nearest =
          std::min_element(centres.begin(), centres.end(),
                           [&](const DecoderFrame* a, const DecoderFrame* b) { return distance(a) < distance(b); });
      groups[static_cast<size_t>(nearest - centres.begin())].push_back(frame);
    }
    for (int round = 0; round < 5; ++round) {
      components.clear();
      for (const auto& group : groups) {
        if (!group.empty()) components.push_back(describe(group, frames.size()));
      }
      if (components.size() == 1) break;
      groups.assign(components.size(), {});
      for (const DecoderFrame* frame : frames) {
        const auto likeliest = std::max_element(
            components.begin(), components.end(),
            [frame](const Component& a, const Component& b) { return logDensity(a, *frame) < logDensity(b, *frame); });
        groups[static_cast<size_t>(likeliest - components.begin())].push_back(frame);
      }
    }
    return components;
  }

  Component describe(const std::vector<const DecoderFrame*>& frames, size_t all) const {
    Component c{};
    const float count = static_cast<float>(frames.size());
    c.constant = std::log(count / static_cast<float>(all));
    for (int d = 0; d < kFrameFeatures; ++d) {
      double sum = 0, squares = 0;
      for (const DecoderFrame* frame : frames) {
        sum += (*frame)[d];
        squares += double{(*frame)[d]} * (*frame)[d];
      }
      const double mean = sum / count, variance = std::max(squares / count - mean * mean, 0.);
      // A few frames look more alike than the next ones will.
      c.normals[d] = {static_cast<float>(mean), static_cast<float>(std::sqrt(variance + 0.01 + 0.5 / count))};
      c.constant -= std::log(c.normals[d].deviation);
    }
    return c;
  }

  float scoreOf(uint16_t state, const DecoderFrame& frame) const {
    float best = -std::numeric_limits<float>::infinity();
    for (const Component& c : states_[state]) best = std::max(best, logDensity(c, frame));
    return best;
  }

  // Cuts a copy into its states, in their order, each at least a frame long where there are enough.
  void align(const std::vector<uint16_t>& states, Copy* copy) const {
    const size_t n = copy->frames.size(), s = states.size();
    if (n < s) return;
    std::vector<float> best(n * s, -std::numeric_limits<float>::infinity());
    std::vector<bool> isEntered(n * s);
    for (size_t i = 0; i < n; ++i) {
      for (size_t j = 0; j < std::min(s, i + 1); ++j) {
        const float stay = i > 0 ? best[(i - 1) * s + j] : -std::numeric_limits<float>::infinity();
        const float enter = i > 0 && j > 0 ? best[(i - 1) * s + j - 1] : i == 0 && j == 0 ? 0 : stay;
        isEntered[i * s + j] = enter > stay;
        best[i * s + j] = std::max(stay, enter) + scoreOf(states[j], copy->frames[i]);
      }
    }
    for (size_t i = n, j = s - 1; i-- > 0;) {
      copy->states[i] = static_cast<int>(j);
      if (isEntered[i * s + j] && j > 0) --j;
    }
  }

  // All states share 100 normal distributions a feature.
  void writeTables(GaussImage* tables) {
    std::vector<std::array<uint8_t, kFrameFeatures>> chosen;
    std::vector<float> constants;
    for (const auto& components : states_) {
      for (const Component& c : components) constants.push_back(c.constant);
    }
    chosen.resize(constants.size());
    for (int d = 0; d < kFrameFeatures; ++d) {
      std::vector<Normal> wanted;
      for (const auto& components : states_) {
        for (const Component& c : components) wanted.push_back(c.normals[d]);
      }
      std::vector<uint8_t> shared;
      const std::vector<Normal> normals = share(wanted, &shared);
      float low = wanted[0].mean, high = low;
      for (const Normal& n : wanted) {
        low = std::min(low, n.mean - 2 * n.deviation);
        high = std::max(high, n.mean + 2 * n.deviation);
      }
      for (int q = 0; q < kGaussLevels; ++q) {
        const float value = low + (high - low) * static_cast<float>(q) / (kGaussLevels - 1);
        tables->level(d, q, value);
        for (size_t g = 0; g < normals.size(); ++g) {
          const float off = (value - normals[g].mean) / normals[g].deviation;
          tables->density(d, q, static_cast<int>(g), std::lround(-0.5f * off * off * weight_));
        }
      }
      for (size_t i = 0; i < wanted.size(); ++i) {
        chosen[i][d] = shared[i];
        constants[i] += std::log(wanted[i].deviation) - std::log(normals[shared[i]].deviation);
      }
    }
    size_t at = 0;
    for (size_t state = 0; state < states_.size(); ++state) {
      for (size_t i = 0; i < states_[state].size(); ++i, ++at) {
        tables->component(state, {static_cast<int32_t>(std::lround(constants[at] * weight_)), chosen[at]});
      }
    }
  }

  // Replaces many distributions by 100 that are nearest on average.
  std::vector<Normal> share(const std::vector<Normal>& wanted, std::vector<uint8_t>* shared) {
    const size_t count = std::min<size_t>(wanted.size(), kGaussians);
    std::vector<Normal> normals;
    for (size_t i = 0; i < count; ++i) normals.push_back(wanted[i * wanted.size() / count]);
    shared->assign(wanted.size(), 0);
    for (int round = 0; round < 10; ++round) {
      std::vector<double> means(count), logDeviations(count), members(count);
      for (size_t i = 0; i < wanted.size(); ++i) {
        float nearest = std::numeric_limits<float>::max();
        for (size_t g = 0; g < count; ++g) {
          const float off = (wanted[i].mean - normals[g].mean) / wanted[i].deviation;
          const float ratio = std::log(wanted[i].deviation / normals[g].deviation);
          const float distance = off * off + ratio * ratio;
          if (distance >= nearest) continue;
          nearest = distance;
          (*shared)[i] = static_cast<uint8_t>(g);
        }
        const size_t g = (*shared)[i];
        means[g] += wanted[i].mean;
        logDeviations[g] += std::log(wanted[i].deviation);
        ++members[g];
      }
      for (size_t g = 0; g < count; ++g) {
        if (members[g] == 0) continue;
        normals[g] = {static_cast<float>(means[g] / members[g]),
                      static_cast<float>(std::exp(logDeviations[g] / members[g]))};
      }
    }
    return normals;
  }

  int components_;
  float weight_;
  std::map<char16_t, std::vector<Copy>> copies_;
  std::vector<std::vector<Component>> states_;  // of all letters
  std::mt19937 random_{1};
};
