// Trains a model of the character recogniser from drawn characters:
//
//   WTTrainer trainer;
//   trainer.add(u'A', ink);            // once or many times for each character
//   std::vector<uint8_t> section = trainer.train().bytes();
//
// The projection keeps the directions in which the characters' means differ most. Each character gets up to two
// prototypes, and, from a few samples on, the directions in which its writing varies: the quadratic refinement forgives
// distance along those.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <vector>

#include "handwriting/characters/api.h"
#include "handwriting/characters/matcher.h"
#include "tests/support/ink_builder.h"
#include "tests/support/wt_model_image.h"

class WTTrainer {
 public:
  explicit WTTrainer(int projDim = 64, int refineDim = 8) : dim_(projDim), refineDim_(refineDim) {}

  void add(uint16_t code, Ink ink, uint32_t mask = 0xFFFFFFFF) {
    Character& character = characters_[code];
    character.mask = mask;
    character.features.push_back(featuresOf(ink));
  }

  static std::vector<uint8_t> featuresOf(Ink ink) {
    alignas(4) uint8_t memory[kWTRamSize] = {};
    WTInkWork work;
    WTNormData(ink.data(), ink.pairs(), reinterpret_cast<WTRecogState*>(memory));
    NormalizeOnlineCharacter(reinterpret_cast<uint8_t*>(ink.data()), ink.pairs(), 0, &work);
    ExtractCharacterFeatures(&work);
    return {work.features, work.features + kWTFeatureCount};
  }

  WTModelImage train() {
    WTModelImage m;
    m.projDim = dim_;
    m.clusterDim = std::min(dim_, 24);
    m.refineDim = refineDim_;
    findProjection(&m);
    std::vector<std::vector<Vector>> samples;  // projected, by class
    for (const auto& [code, character] : characters_) {
      m.classCodes.push_back(code);
      m.classMasks.push_back(character.mask);
      samples.emplace_back();
      for (const auto& features : character.features) samples.back().push_back(project(m, features));
    }
    for (size_t c = 0; c < samples.size(); ++c) addPrototypes(samples[c], static_cast<uint16_t>(c), &m);
    cluster(&m);
    refine(samples, &m);
    return m;
  }

 private:
  using Vector = std::vector<float>;
  struct Character {
    uint32_t mask = 0;
    std::vector<std::vector<uint8_t>> features;
  };

  static float dot(const float* a, const float* b, int n) {
    float sum = 0;
    for (int i = 0; i < n; ++i) sum += a[i] * b[i];
    return sum;
  }
  static void normalise(Vector& v) {
    const float length = std::sqrt(dot(v.data(), v.data(), static_cast<int>(v.size())));
    for (float& x : v) x /= std::max(length, 1e-20f);
  }
  static void removeDirection(Vector& v, const Vector& unit) {
    const float along = dot(v.data(), unit.data(), static_cast<int>(v.size()));
    for (size_t i = 0; i < v.size(); ++i) v[i] -= along * unit[i];
  }
  static Vector meanOf(const std::vector<Vector>& vectors) {
    Vector mean(vectors[0].size());
    for (const Vector& v : vectors) {
      for (size_t i = 0; i < v.size(); ++i) mean[i] += v[i] / static_cast<float>(vectors.size());
    }
    return mean;
  }
  static float distance(const Vector& a, const Vector& b, size_t n) {
    float sum = 0;
    for (size_t i = 0; i < n; ++i) sum += (a[i] - b[i]) * (a[i] - b[i]);
    return sum;
  }
  static int8_t toByte(float value) { return static_cast<int8_t>(std::lround(std::clamp(value, -127.f, 127.f))); }

  // The leading eigenvectors of a set of vectors' scatter, all at right angles to `apart`, with their eigenvalues.
  static std::vector<Vector> leadingDirections(const std::vector<Vector>& vectors, int count, const Vector* apart,
                                               std::vector<float>* values) {
    const size_t n = vectors[0].size();
    std::vector<Vector> basis(static_cast<size_t>(count), Vector(n));
    uint32_t seed = 1;
    for (Vector& b : basis) {
      for (float& x : b) x = static_cast<float>((seed = seed * 1664525 + 1013904223) >> 8) / (1 << 23) - 1;
    }
    values->assign(basis.size(), 0);
    constexpr int kRounds = 12;
    for (int round = 0; round <= kRounds; ++round) {
      for (size_t k = 0; k < basis.size(); ++k) {
        if (apart) removeDirection(basis[k], *apart);
        for (size_t j = 0; j < k; ++j) removeDirection(basis[k], basis[j]);
        normalise(basis[k]);
      }
      if (round == kRounds) break;
      for (size_t k = 0; k < basis.size(); ++k) {
        Vector next(n);
        for (const Vector& v : vectors) {
          const float along = dot(v.data(), basis[k].data(), static_cast<int>(n));
          for (size_t i = 0; i < n; ++i) next[i] += along * v[i] / static_cast<float>(vectors.size());
        }
        (*values)[k] = std::sqrt(dot(next.data(), next.data(), static_cast<int>(n)));
        basis[k] = next;
      }
    }
    return basis;
  }

  void findProjection(WTModelImage* m) const {
    std::vector<Vector> means;
    for (const auto& [code, character] : characters_) {
      std::vector<Vector> samples;
      for (const auto& f : character.features) samples.emplace_back(f.begin(), f.end());
      means.push_back(meanOf(samples));
    }
    // Directions at right angles to the overall mean give outputs around 0.
    Vector centre = meanOf(means);
    for (Vector& mean : means) {
      for (size_t i = 0; i < mean.size(); ++i) mean[i] -= centre[i];
    }
    normalise(centre);
    std::vector<float> variances;
    const std::vector<Vector> directions = leadingDirections(means, dim_, &centre, &variances);
    const float scale = std::min(40 / std::sqrt(std::max(variances[0], 1.f)), 1.f) * 32767;
    for (const Vector& direction : directions) {
      for (float x : direction) m->projMatrix.push_back(static_cast<int16_t>(std::lround(x * scale)));
    }
  }

  Vector project(const WTModelImage& m, const std::vector<uint8_t>& features) const {
    Vector out;
    for (int d = 0; d < dim_; ++d) {
      const int16_t* weights = m.projMatrix.data() + d * kWTFeatureCount;
      double sum = 0;
      for (int i = 0; i < kWTFeatureCount; ++i) sum += features[i] * weights[i];
      out.push_back(static_cast<float>(std::clamp(sum / 32768, -128., 127.)));
    }
    return out;
  }

  // Splits samples into groups around centres that start as some of them.
  static std::vector<Vector> groupCentres(const std::vector<Vector>& samples, size_t count, size_t dim) {
    std::vector<Vector> centres;
    for (size_t k = 0; k < count; ++k) centres.push_back(samples[k * samples.size() / count]);
    for (int round = 0; round < 6; ++round) {
      std::vector<std::vector<Vector>> groups(count);
      for (const Vector& s : samples) groups[nearest(centres, s, dim)[0]].push_back(s);
      for (size_t k = 0; k < count; ++k) {
        if (!groups[k].empty()) centres[k] = meanOf(groups[k]);
      }
    }
    return centres;
  }
  // The nearest centre and the next.
  static std::vector<size_t> nearest(const std::vector<Vector>& centres, const Vector& v, size_t dim) {
    size_t one = 0, two = 0;
    float best = INFINITY, next = INFINITY;
    for (size_t k = 0; k < centres.size(); ++k) {
      const float d = distance(centres[k], v, dim);
      if (d < best) {
        two = one;
        next = best;
        one = k;
        best = d;
      } else if (d < next) {
        two = k;
        next = d;
      }
    }
    return {one, two};
  }

  void addPrototypes(const std::vector<Vector>& samples, uint16_t c, WTModelImage* m) const {
    const size_t count = samples.size() < 4 ? 1 : 2;
    for (const Vector& prototype : groupCentres(samples, count, static_cast<size_t>(dim_))) {
      m->protoClass.push_back(c);
      for (float x : prototype) m->protoVectors.push_back(toByte(x));
    }
  }

  // Every prototype belongs to its two nearest clusters, so that a character near a border is found from both sides.
  void cluster(WTModelImage* m) const {
    const auto dim = static_cast<size_t>(dim_), clusterDim = static_cast<size_t>(m->clusterDim);
    std::vector<Vector> prototypes;
    for (size_t p = 0; p < m->protoClass.size(); ++p) {
      prototypes.emplace_back(m->protoVectors.begin() + static_cast<ptrdiff_t>(p * dim),
                              m->protoVectors.begin() + static_cast<ptrdiff_t>((p + 1) * dim));
    }
    const size_t count = std::clamp<size_t>(prototypes.size() / 16, 1, 400);
    const std::vector<Vector> centres = groupCentres(prototypes, count, clusterDim);
    std::vector<std::vector<uint16_t>> members(count);
    for (size_t p = 0; p < prototypes.size(); ++p) {
      const std::vector<size_t> two = nearest(centres, prototypes[p], clusterDim);
      members[two[0]].push_back(static_cast<uint16_t>(p));
      if (two[1] != two[0]) members[two[1]].push_back(static_cast<uint16_t>(p));
    }
    m->clusterStarts = {0};
    for (size_t k = 0; k < count; ++k) {
      if (members[k].empty()) continue;
      for (size_t i = 0; i < clusterDim; ++i) m->clusterCentres.push_back(toByte(centres[k][i]));
      m->clusterMembers.insert(m->clusterMembers.end(), members[k].begin(), members[k].end());
      m->clusterStarts.push_back(static_cast<uint32_t>(m->clusterMembers.size()));
    }
    m->maskClusters();
  }

  // d' = sum of d_i^2 / variance_i along the class's own directions, and over one common variance along the others.
  void refine(const std::vector<std::vector<Vector>>& samples, WTModelImage* m) const {
    constexpr float kScaleA = 30000, kScaleB = 127, kUnitsPerSigma = 20;
    std::vector<std::vector<Vector>> directions;
    std::vector<std::vector<float>> variances;
    float common = 0;
    for (const auto& ofClass : samples) {
      const Vector mean = meanOf(ofClass);
      for (float x : mean) m->means.push_back(toByte(x));
      std::vector<Vector> offsets = ofClass;
      float total = 0;
      for (Vector& v : offsets) {
        for (size_t i = 0; i < v.size(); ++i) v[i] -= mean[i];
        total += dot(v.data(), v.data(), dim_) / static_cast<float>(offsets.size());
      }
      variances.emplace_back();
      directions.push_back(leadingDirections(offsets, refineDim_, nullptr, &variances.back()));
      common += total / static_cast<float>(dim_ * static_cast<int>(samples.size()));
    }
    common = std::max(common, 1.f);
    for (size_t c = 0; c < samples.size(); ++c) {
      float logs = 0;
      for (size_t k = 0; k < directions[c].size(); ++k) {
        const float variance = std::max(variances[c][k], common);
        m->eigenValues.push_back(static_cast<int16_t>(std::max(kScaleA * (1 - common / variance), 1.f)));
        logs += std::log(variance / common);
        for (float x : directions[c][k]) m->eigenVectors.push_back(toByte(x * kScaleB));
      }
      m->classConst.push_back(static_cast<int16_t>(std::min(logs * kUnitsPerSigma, 32000.f)));
    }
    m->scaleA = static_cast<int>(kScaleA);
    m->scaleB = static_cast<int>(kScaleB);
    m->divisor = std::max(common / kUnitsPerSigma, 0.1f);
  }

  int dim_, refineDim_;
  std::map<uint16_t, Character> characters_;
};
