// Ranks the model's classes for one character: projects its features to a few dozen bytes, looks up the nearest
// clusters of prototypes, then the nearest prototypes in them, and refines the order of the leading classes.
#include "handwriting/characters/matcher.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/numbers.h"

namespace {

constexpr int32_t kMaxProbes = 128;

// Cuts arrays off the work area from its start, each at a multiple of 4.
class WorkCut {
 public:
  WorkCut(uint8_t* area, int32_t size) : area_(area), left_(size) {}

  template <typename Item>
  Item* take(int32_t count) {
    const int32_t bytes = (count * static_cast<int32_t>(sizeof(Item)) + 3) & ~3;
    if (bytes > left_) return nullptr;
    Item* items = reinterpret_cast<Item*>(area_);
    area_ += bytes;
    left_ -= bytes;
    return items;
  }

 private:
  uint8_t* area_;
  int32_t left_;
};

// A list of the nearest items, at most `capacity`.
struct Nearest {
  uint16_t* indices;
  uint32_t* distances;
  int32_t capacity;
  int32_t count = 0;

  bool full() const { return count == capacity; }
  uint32_t worst() const { return distances[capacity - 1]; }
  void append(uint32_t index, uint32_t distance) {
    indices[count] = static_cast<uint16_t>(index);
    distances[count] = distance;
    if (++count == capacity) WTSortCandidates(indices, distances, count);
  }
  void finish() {
    if (count < capacity) WTSortCandidates(indices, distances, count);
  }
  // Puts an entry into the full, sorted list and drops the last. Among equal distances a short list keeps the order of
  // arrival, a long one puts the new entry before the one that the bisection meets.
  void insert(uint32_t index, uint32_t distance, int32_t bisectFrom) {
    int32_t at;
    if (capacity < bisectFrom) {
      for (at = capacity - 1; at > 0 && distances[at - 1] > distance; --at) {
      }
    } else {
      int32_t low = 0, high = capacity - 1;
      while (low <= high) {
        const int32_t middle = (low + high) / 2;
        if (distances[middle] == distance) {
          low = middle;
          break;
        }
        if (distances[middle] < distance) {
          low = middle + 1;
        } else {
          high = middle - 1;
        }
      }
      at = low;
    }
    moveTo(at, capacity - 1);
    indices[at] = static_cast<uint16_t>(index);
    distances[at] = distance;
  }
  // Entry `from` with a new, smaller distance moves forward past every strictly larger one.
  void improve(int32_t from, uint32_t distance) {
    const uint16_t index = indices[from];
    int32_t at = from;
    while (at > 0 && distances[at - 1] > distance) --at;
    moveTo(at, from);
    indices[at] = index;
    distances[at] = distance;
  }

 private:
  // Opens a gap at `at` by closing the one at `from`.
  void moveTo(int32_t at, int32_t from) {
    for (int32_t i = from; i > at; --i) {
      indices[i] = indices[i - 1];
      distances[i] = distances[i - 1];
    }
  }
};

// The inner loops below run over stretches of fixed length, in 16-bit factors: compilers turn those into vector code.

uint32_t SquaredDistanceOf(const int8_t* a, const int8_t* b, int32_t length) {
  int32_t sum = 0;
  for (int32_t i = 0; i < length; ++i) {
    const auto difference = static_cast<int16_t>(a[i] - b[i]);
    sum += difference * difference;
  }
  return static_cast<uint32_t>(sum);
}

// The sum of squared differences. With a bound above 0 it may stop anywhere past the bound.
uint32_t WTSquaredDistance(const int8_t* a, const int8_t* b, int32_t length, uint32_t bound) {
  constexpr int32_t kStretch = 32;
  uint32_t sum = 0;
  int32_t i = 0;
  for (; i + kStretch <= length; i += kStretch) {
    sum += SquaredDistanceOf(a + i, b + i, kStretch);
    if (bound != 0 && sum > bound) return sum;
  }
  return sum + SquaredDistanceOf(a + i, b + i, length - i);
}

void Project(const WTModel& model, const uint8_t* features, int8_t* projected) {
  constexpr int32_t kStretch = 112;  // short enough for the sum of a stretch to fit
  static_assert(kWTFeatureCount % kStretch == 0 && int64_t{kStretch} * 255 * 32768 <= INT32_MAX);
  int16_t wide[kWTFeatureCount];
  std::copy(features, features + kWTFeatureCount, wide);
  for (int32_t d = 0; d < model.projDim; ++d) {
    uint32_t wrapping = 0;
    for (int32_t begin = 0; begin < kWTFeatureCount; begin += kStretch) {
      const int16_t *feature = wide + begin, *weight = model.projMatrix + d * kWTFeatureCount + begin;
      int32_t part = 0;
      for (int32_t i = 0; i < kStretch; ++i) part += feature[i] * weight[i];
      wrapping += static_cast<uint32_t>(part);
    }
    const int64_t sum = static_cast<int32_t>(wrapping);
    const int64_t rounded = sum >= 0 ? (sum + 16384) >> 15 : -((16384 - sum) >> 15);  // halves away from zero
    projected[d] = static_cast<int8_t>(std::clamp<int64_t>(rounded - model.projShift, -128, 127));
  }
}

void FindClusters(const WTModel& model, uint32_t range, const int8_t* projected, Nearest* nearest) {
  for (int32_t k = 0; k < model.clusterCount; ++k) {
    if ((model.clusterMasks[k] & range) == 0) continue;
    const int8_t* centre = model.clusterCentres + k * model.clusterDim;
    const uint32_t bound = nearest->full() ? nearest->worst() : 0;
    const uint32_t distance = WTSquaredDistance(projected, centre, model.clusterDim, bound);
    if (!nearest->full()) {
      nearest->append(static_cast<uint32_t>(k), distance);
    } else if (distance < bound) {
      nearest->insert(static_cast<uint32_t>(k), distance, 9);
    }
  }
  nearest->finish();
}

// A bit for each prototype of those clusters whose class lies in the range: each counts once, in ascending order.
bool MarkPrototypes(const WTModel& model, uint32_t range, const Nearest& clusters, uint16_t* marks, int32_t words) {
  std::memset(marks, 0, static_cast<size_t>(words) * sizeof(uint16_t));
  bool any = false;
  for (int32_t i = 0; i < clusters.count; ++i) {
    const uint32_t* starts = model.clusterStarts + clusters.indices[i];
    for (uint32_t m = starts[0]; m < starts[1]; ++m) {
      const uint16_t prototype = model.clusterMembers[m];
      if ((model.classMasks[model.protoClass[prototype]] & range) == 0) continue;
      marks[prototype / 16] = static_cast<uint16_t>(marks[prototype / 16] | 1u << prototype % 16);
      any = true;
    }
  }
  return any;
}

// Ranks classes by their nearest marked prototype.
void RankClasses(const WTModel& model, const int8_t* projected, const uint16_t* marks, int32_t words,
                 Nearest* nearest) {
  const auto visit = [&](int32_t prototype) {
    const uint16_t c = model.protoClass[prototype];
    const auto distance = [&](uint32_t bound) {
      return WTSquaredDistance(projected, model.protoVectors + prototype * model.projDim, model.projDim, bound);
    };
    const uint16_t* listed = nearest->indices;
    const auto at = static_cast<int32_t>(std::find(listed, listed + nearest->count, c) - listed);
    if (at < nearest->count) {
      const uint32_t old = nearest->distances[at], d = distance(old);
      if (d >= old) return;
      if (nearest->full()) {
        nearest->improve(at, d);
      } else {
        nearest->distances[at] = d;
      }
    } else if (!nearest->full()) {
      nearest->append(c, distance(0));
    } else {
      const uint32_t worst = nearest->worst(), d = distance(worst);
      if (d < worst) nearest->insert(c, d, 8);
    }
  };
  for (int32_t w = 0; w < words; ++w) {
    for (uint32_t rest = marks[w]; rest != 0; rest &= rest - 1) visit(16 * w + std::countr_zero(rest));
  }
  nearest->finish();
}

uint32_t DiscriminantOf(const WTModel& model, uint16_t c, const int8_t* projected, int16_t* difference) {
  const int32_t dim = model.projDim;
  const int8_t* mean = model.mqdfMeans + c * dim;
  int32_t squares = 0;
  for (int32_t i = 0; i < dim; ++i) {
    difference[i] = static_cast<int16_t>(projected[i] - mean[i]);
    squares += difference[i] * difference[i];
  }
  // Single precision, step by step: the order of the sum is part of the result.
  float explained = 0;
  for (int32_t k = 0; k < model.refineDim; ++k) {
    const size_t vector = static_cast<size_t>(c) * static_cast<size_t>(model.refineDim) + static_cast<size_t>(k);
    const int8_t* direction = model.mqdfEigenVectors + vector * static_cast<size_t>(dim);
    int32_t along = 0;
    for (int32_t i = 0; i < dim; ++i) along += difference[i] * direction[i];
    const auto q = static_cast<float>(along);
    explained += static_cast<float>(model.mqdfEigenValues[vector]) * q * q;
  }
  const auto a = static_cast<float>(model.mqdfScaleA), b = static_cast<float>(model.mqdfScaleB);
  const float rest = static_cast<float>(squares) - explained / (a * (b * b));
  return Saturate<uint32_t>(rest / model.mqdfDivisor + static_cast<float>(model.mqdfClassConst[c]));
}

// Reorders the leading classes by a quadratic discriminant when the two best are close. Their distances stay in place,
// so the scores still ascend.
int32_t RefineTypeA(const WTModel& model, const int8_t* projected, WorkCut work, Nearest* classes) {
  const uint32_t* d = classes->distances;
  if (classes->count < 2 || 2 * uint64_t{d[1]} >= 3 * uint64_t{d[0]} || d[0] <= d[1] / 2) return kWTMatched;
  int32_t close = 2;
  while (close < classes->count && d[0] > d[close] / 2) ++close;

  auto* keys = work.take<uint32_t>(close);
  auto* difference = work.take<int16_t>(model.projDim);
  if (!keys || !difference) return kWTNoRoomForTypeA;
  for (int32_t i = 0; i < close; ++i) keys[i] = DiscriminantOf(model, classes->indices[i], projected, difference);
  WTSortCandidates(classes->indices, keys, close);
  return kWTMatched;
}

// How far a type B key lies below the best score there is, so that smaller is better here too.
constexpr int32_t kBestGmmScore = 32767;
constexpr int32_t kLowestGmmScore = -65536;

int32_t BestComponentOf(const WTModel& model, uint16_t c, const int32_t* z) {
  int64_t best = kLowestGmmScore;
  for (int32_t r = model.gmmCompStart[c]; r < model.gmmCompStart[c] + model.gmmCompCount[c]; ++r) {
    const int16_t* mean = model.gmmMeans + r * model.gmmDim;
    const int16_t* deviation = model.gmmDeviations + r * model.gmmDim;
    int64_t distance = 0;
    for (int32_t j = 0; j < model.gmmDim; ++j) {
      const int64_t off = z[j] - mean[j], variance = deviation[j] * deviation[j];
      distance += (variance / 2 + off * off) / variance;
    }
    best = std::max(best, model.gmmWeights[r] - distance);
  }
  return static_cast<int32_t>(best);
}

// Replaces the distances by those to the best component of each class's mixture.
int32_t RefineTypeB(const WTModel& model, const int8_t* projected, WorkCut work, Nearest* classes) {
  const int32_t dim = model.gmmDim;
  auto* z = work.take<int32_t>(dim);
  if (!z) return kWTNoRoomForTypeB;
  for (int32_t i = 0; i < classes->count; ++i) {
    const uint16_t c = classes->indices[i];
    const int8_t* transform = model.gmmTransforms + static_cast<size_t>(c) * static_cast<size_t>(dim * dim);
    const int32_t divisor = model.gmmDivisors[c];
    for (int32_t j = 0; j < dim; ++j, transform += dim) {
      int32_t sum = 0;
      for (int32_t k = 0; k < dim; ++k) sum += transform[k] * projected[k];
      z[j] = (10 * sum + (sum >= 0 ? divisor / 2 : -(divisor / 2))) / divisor;
    }
    classes->distances[i] = static_cast<uint32_t>(kBestGmmScore - BestComponentOf(model, c, z));
  }
  WTSortCandidates(classes->indices, classes->distances, classes->count);
  return kWTMatched;
}

void WriteResults(const WTModel& model, const Nearest& classes, WTRecogState* memory) {
  constexpr uint32_t kFarthestScore = 48000;
  const bool mixture = !model.isTypeA();
  const uint32_t last = mixture ? 0xFFFF : kFarthestScore;
  int32_t n = 0;
  for (; n < classes.count && classes.distances[n] <= last; ++n) {
    // A larger mixture score is better: these fall along the list.
    const uint32_t distance = classes.distances[n], score = mixture ? kBestGmmScore - distance : distance;
    memory->results[n] = {model.classCodes[classes.indices[n]], static_cast<uint16_t>(score)};
  }
  memory->resultCount = static_cast<uint16_t>(n);
  if (n < kWTResultSlots) memory->results[n] = {0, static_cast<uint16_t>(mixture ? 0x8000 : kFarthestScore)};
}

int32_t Classify(const WTModel& model, const uint8_t* features, WTRecogState* memory) {
  WorkCut work(WorkArea(memory), memory->workSize);
  auto* projected = work.take<int8_t>(model.projDim);
  Project(model, features, projected);

  const int32_t probes = std::min<int32_t>(std::max<int32_t>(memory->probeCount, 1), model.clusterCount);
  if (probes > kMaxProbes) return kWTBadClusterCount;
  Nearest clusters = {work.take<uint16_t>(probes), work.take<uint32_t>(probes), probes};
  if (!clusters.indices || !clusters.distances) return kWTNoRoomForClusters;
  FindClusters(model, memory->rangeMask, projected, &clusters);
  if (clusters.count == 0) return kWTBadClusterCount;

  const int32_t words = (model.protoCount + 15) / 16;
  auto* marks = work.take<uint16_t>(words);
  if (!marks) return kWTNoRoomForPrototypes;
  if (!MarkPrototypes(model, memory->rangeMask, clusters, marks, words)) return kWTNothingInRange;

  const int32_t wanted = std::clamp<int32_t>(memory->candNumber, 1, kWTResultSlots);
  Nearest classes = {work.take<uint16_t>(wanted), work.take<uint32_t>(wanted), wanted};
  if (!classes.indices || !classes.distances) return kWTNoRoomForClasses;
  RankClasses(model, projected, marks, words, &classes);
  if (classes.count == 0) return kWTNoClass;

  const int32_t status =
      model.isTypeA() ? RefineTypeA(model, projected, work, &classes) : RefineTypeB(model, projected, work, &classes);
  if (status == kWTMatched) WriteResults(model, classes, memory);
  return status;
}

}  // namespace

void WTSortCandidates(uint16_t* indices, uint32_t* keys, int32_t count) {
  if (count > 8) {
    for (int32_t gap = count / 2; gap > 0; gap /= 2) {
      for (int32_t i = gap; i < count; ++i) {
        const uint16_t index = indices[i];
        const uint32_t key = keys[i];
        int32_t at = i;
        for (; at >= gap && keys[at - gap] > key; at -= gap) {
          indices[at] = indices[at - gap];
          keys[at] = keys[at - gap];
        }
        indices[at] = index;
        keys[at] = key;
      }
    }
    return;
  }
  for (bool swapped = true; swapped;) {
    swapped = false;
    for (int32_t i = 0; i + 1 < count; ++i) {
      if (keys[i] <= keys[i + 1]) continue;
      std::swap(keys[i], keys[i + 1]);
      std::swap(indices[i], indices[i + 1]);
      swapped = true;
    }
  }
}

int32_t RecognizeOneCharacter(WTRecogState* memory, uint8_t* ink, int32_t pairCount, int32_t slant) {
  if (!ink || !memory || pairCount < 1 || slant < -45 || slant > 45) return kWTMatchArgument;
  WTModel model;
  if (memory->workSize < static_cast<int32_t>(sizeof(WTInkWork))) return kWTNoWorkArea;
  if (!LayOutModel(Bytes(memory->model.get(), memory->modelSize), &model)) return kWTNoWorkArea;

  auto* work = reinterpret_cast<WTInkWork*>(WorkArea(memory));
  if (NormalizeOnlineCharacter(ink, pairCount, slant, work) < 1) return kWTInkFailed;
  if (ExtractCharacterFeatures(work) < 1) return kWTFeaturesFailed;
  return Classify(model, work->features, memory);
}
