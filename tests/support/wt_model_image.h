// The model of the character recogniser, field by field, and its compiled form. A test spoils a field and sees the
// model refused; a trainer fills them all.
#pragma once

#include <cstdint>
#include <cstring>
#include <vector>

#include "tests/support/byte_writer.h"

struct WTModelImage {
  uint32_t kind = 1;
  int rawDim = 784, projDim = 0, clusterDim = 0, refineDim = 1;
  std::vector<uint16_t> classCodes;
  std::vector<uint32_t> classMasks;
  std::vector<uint16_t> protoClass;
  std::vector<int8_t> protoVectors;
  std::vector<int16_t> projMatrix;
  int projShift = 0;

  std::vector<int8_t> clusterCentres;
  std::vector<uint32_t> clusterMasks;
  std::vector<uint32_t> clusterStarts;
  std::vector<uint16_t> clusterMembers;

  // Type A, written when 0 < refineDim < projDim.
  std::vector<int8_t> means;
  std::vector<int16_t> eigenValues;
  std::vector<int8_t> eigenVectors;
  std::vector<int16_t> classConst;
  int scaleA = 256, scaleB = 127;
  float divisor = 1;

  // Type B, written otherwise.
  int gmmDim = 0;
  std::vector<uint16_t> compCount, compStart;
  std::vector<int16_t> gmmMeans, gmmDeviations, gmmWeights;
  std::vector<int8_t> gmmTransforms;
  std::vector<int16_t> gmmDivisors;

  std::vector<uint8_t> bytes() const {
    ByteWriter w;
    w.le32(0).le32(kind);
    for (int number : {rawDim, projDim, clusterDim, refineDim}) w.le16(static_cast<uint32_t>(number));
    w.le16(static_cast<uint32_t>(classCodes.size())).le16(static_cast<uint32_t>(protoClass.size()));
    put(w, classCodes);
    put(w, classMasks);
    put(w, protoClass);
    put(w, protoVectors);
    put(w, projMatrix);
    w.le16(static_cast<uint32_t>(projShift)).align(4);
    w.le16(static_cast<uint32_t>(clusterMasks.size())).align(4);
    w.le32(static_cast<uint32_t>(clusterMembers.size()));
    put(w, clusterCentres);
    put(w, clusterMasks);
    put(w, clusterStarts);
    put(w, clusterMembers);
    refineDim > 0 && refineDim < projDim ? putTypeA(w) : putTypeB(w);
    w.setLe32(0, static_cast<uint32_t>(w.size()));
    return w.take();
  }

  // Fills the cluster masks from the classes of the members.
  void maskClusters() {
    clusterMasks.assign(clusterStarts.size() - 1, 0);
    for (size_t k = 0; k + 1 < clusterStarts.size(); ++k) {
      for (uint32_t i = clusterStarts[k]; i < clusterStarts[k + 1]; ++i) {
        clusterMasks[k] |= classMasks[protoClass[clusterMembers[i]]];
      }
    }
  }

  // Makes it a type B model: for each class a component at its mean, and one far away.
  void useMixture() {
    const size_t dim = static_cast<size_t>(projDim), classes = classCodes.size();
    refineDim = gmmDim = projDim;
    for (size_t c = 0; c < classes; ++c) {
      compCount.push_back(2);
      compStart.push_back(static_cast<uint16_t>(2 * c));
      gmmDivisors.push_back(127);
      gmmMeans.insert(gmmMeans.end(), dim, 3000);
      for (size_t i = 0; i < dim; ++i) gmmMeans.push_back(static_cast<int16_t>(10 * means[c * dim + i]));
      gmmDeviations.insert(gmmDeviations.end(), dim, 1);
      gmmDeviations.insert(gmmDeviations.end(), dim, 20);
      gmmWeights.insert(gmmWeights.end(), {0, -100});
      for (size_t i = 0; i < dim * dim; ++i) gmmTransforms.push_back(i % (dim + 1) == 0 ? 127 : 0);  // unchanged
    }
  }

 private:
  template <typename Number>
  static void put(ByteWriter& w, const std::vector<Number>& numbers) {
    std::vector<uint8_t> raw(numbers.size() * sizeof(Number));  // the host's order, which is the model's
    if (!raw.empty()) std::memcpy(raw.data(), numbers.data(), raw.size());
    w.add(raw).align(4);
  }
  void putTypeA(ByteWriter& w) const {
    put(w, means);
    put(w, eigenValues);
    put(w, eigenVectors);
    put(w, classConst);
    w.le16(static_cast<uint32_t>(scaleA)).le16(static_cast<uint32_t>(scaleB));
    put(w, std::vector<float>{divisor});
  }
  void putTypeB(ByteWriter& w) const {
    w.le16(static_cast<uint32_t>(gmmDim)).le16(static_cast<uint32_t>(gmmWeights.size()));
    put(w, compCount);
    put(w, compStart);
    put(w, gmmMeans);
    put(w, gmmDeviations);
    put(w, gmmWeights);
    put(w, gmmTransforms);
    put(w, gmmDivisors);
  }
};
