// Trains the model that tells a whole character from any other run of groups in a line.
//
// Each class is a mixture of Gaussians with diagonal covariance. What the engine compares are their logarithms; how far
// they are stretched decides what the cuts weigh against the readings.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <random>
#include <vector>

#include "handwriting/ground/memory/gmm_model.h"
#include "handwriting/segment/measures/trajectory.h"

// Collects feature vectors of whole characters and of other runs of groups, fits a Gaussian
// mixture to each class and lays both out as the bytes of one float array. Samples go in first;
// train() then brings them to a common scale in place, runs expectation and maximisation on each
// class, and appends offsets, scales, the block of the others and the block of the characters, in
// that order. Since training rewrites the samples and adds to the scales, one object serves for
// one call. A class without samples gives a block whose mixtures can't win.
class CutTrainer {
 public:
  CutTrainer(const GmmSize& size, bool olMode) : size_(size), stretch_(olMode ? 14.f : 1.5f) {}

  void add(const int16_t* features, bool isCharacter) {
    (isCharacter ? characters_ : others_).emplace_back(features, features + size_.features);
  }

  // The section of a database.
  std::vector<uint8_t> train() {
    findScales();
    std::vector<float> values = offsets_;
    values.insert(values.end(), scales_.begin(), scales_.end());
    constexpr float kDoubt = 20;  // what a whole character must be ahead by
    append(fit(others_), 0, &values);
    append(fit(characters_), kDoubt, &values);
    std::vector<uint8_t> bytes(4 * values.size());
    std::memcpy(bytes.data(), values.data(), bytes.size());
    return bytes;
  }

 private:
  using Vector = std::vector<float>;
  struct Gaussian {
    float weight = 0;
    Vector mean, variance;

    // Leaves out the term for 2π: it is the same for Gaussians over the same features and cancels
    // in the shares of improve().
    float logOf(const Vector& v) const {
      float sum = std::log(weight);
      for (size_t d = 0; d < v.size(); ++d) {
        sum -= ((v[d] - mean[d]) * (v[d] - mean[d]) / variance[d] + std::log(variance[d])) / 2;
      }
      return sum;
    }
  };

  void findScales() {
    for (size_t d = 0; d < size_.features; ++d) {
      // The tiny count keeps a feature that is missing throughout from dividing by zero: it gets
      // offset 0 and scale 1.
      double sum = 0, squares = 0, count = 1e-9;
      for (const auto* samples : {&characters_, &others_}) {
        for (const Vector& v : *samples) {
          if (v[d] == kMissingFeature) continue;
          sum += v[d];
          squares += double{v[d]} * v[d];
          ++count;
        }
      }
      const double mean = sum / count;
      offsets_.push_back(static_cast<float>(mean));
      // Values 10 and 30 have mean 20 and variance 100, so the scale is 0.1 and 30 becomes 1. A
      // variance below 1 counts as 1, so that nearly constant features aren't blown up.
      scales_.push_back(static_cast<float>(1 / std::sqrt(std::max(squares / count - mean * mean, 1.))));
    }
    for (auto* samples : {&characters_, &others_}) {
      for (Vector& v : *samples) {
        for (size_t d = 0; d < v.size(); ++d) {
          // A missing value becomes 0, which is the mean after scaling, and so speaks for neither
          // class by itself.
          v[d] = v[d] == kMissingFeature ? 0 : (v[d] - offsets_[d]) * scales_[d];
        }
      }
    }
  }

  // Expectation and maximisation, from a few of the samples on.
  std::vector<Gaussian> fit(const std::vector<Vector>& samples) const {
    constexpr int kRounds = 12;
    constexpr size_t kMostGaussians = 24, kLeastSamples = 80;
    if (samples.empty()) return {};
    // One Gaussian for each 80 samples: 400 samples give 5, and from 1920 on it stays at 24.
    // size_.mixtures must be at least that many, since append() gives each a row.
    std::vector<Gaussian> mixture(std::clamp<size_t>(samples.size() / kLeastSamples, 1, kMostGaussians));
    std::mt19937 random(1);
    for (Gaussian& g : mixture) {
      g.weight = 1 / static_cast<float>(mixture.size());
      g.mean = samples[random() % samples.size()];
      g.variance.assign(size_.features, 1);
    }
    for (int round = 0; round < kRounds; ++round) improve(samples, &mixture);
    return mixture;
  }
  void improve(const std::vector<Vector>& samples, std::vector<Gaussian>* mixture) const {
    constexpr float kLeastVariance = 0.02f;
    std::vector<Gaussian> next(mixture->size());
    for (Gaussian& g : next) {
      g.mean.assign(size_.features, 0);
      g.variance.assign(size_.features, 0);
    }
    Vector shares(mixture->size());
    for (const Vector& v : samples) {
      for (size_t k = 0; k < shares.size(); ++k) shares[k] = (*mixture)[k].logOf(v);
      // Such low logarithms would vanish in exp(). Measured from the best, -1000 and -1001 become
      // 1 and 0.37, which makes shares of 0.73 and 0.27, and the total is at least 1.
      const float best = *std::max_element(shares.begin(), shares.end());
      float total = 0;
      for (float& share : shares) total += share = std::exp(share - best);
      for (size_t k = 0; k < shares.size(); ++k) {
        const float share = shares[k] / total;
        if (share < 1e-4f) continue;
        next[k].weight += share;
        for (size_t d = 0; d < v.size(); ++d) {
          next[k].mean[d] += share * v[d];
          next[k].variance[d] += share * v[d] * v[d];
        }
      }
    }
    for (size_t k = 0; k < next.size(); ++k) {
      Gaussian& g = next[k];
      if (g.weight < 2) {  // nobody's: stays as it was, with next to no weight
        g = (*mixture)[k];
        g.weight = 1e-6f;
        continue;
      }
      for (size_t d = 0; d < size_.features; ++d) {
        g.mean[d] /= g.weight;
        // The weight is still a sum of shares here, so it must be divided by the number of samples
        // only after this loop. The floor keeps the variance of samples that coincide away from 0,
        // by which logOf() and append() divide.
        g.variance[d] = std::max(g.variance[d] / g.weight - g.mean[d] * g.mean[d], kLeastVariance);
      }
      g.weight /= static_cast<float>(samples.size());
    }
    *mixture = next;
  }

  // Weights, means, inverse variances and constants of a class. Mixtures that aren't needed never win.
  void append(const std::vector<Gaussian>& mixture, float doubt, std::vector<float>* values) const {
    constexpr float kNever = 1e9f;
    const size_t count = size_.mixtures, rows = count * size_.features;
    Vector weights(count), means(rows), inverses(rows), constants(count, kNever);
    for (size_t k = 0; k < mixture.size(); ++k) {
      const Gaussian& g = mixture[k];
      weights[k] = stretch_ * std::log(g.weight);
      constants[k] = doubt;
      for (size_t d = 0; d < size_.features; ++d) {
        means[k * size_.features + d] = g.mean[d];
        // The factors of the logarithm, worked out beforehand: with a stretch of 14 and a variance
        // of 0.5, the inverse is 14 and the constant gets 7 · log 0.5, about -4.9. Constants count
        // as costs, which is why the doubt is added.
        inverses[k * size_.features + d] = stretch_ / 2 / g.variance[d];
        constants[k] += stretch_ / 2 * std::log(g.variance[d]);
      }
    }
    for (const Vector* part : {&weights, &means, &inverses, &constants}) {
      values->insert(values->end(), part->begin(), part->end());
    }
  }

  GmmSize size_;
  float stretch_;
  std::vector<Vector> characters_, others_;
  Vector offsets_, scales_;
};
