// The compiled model of the character recogniser: one section of a handwriting database, read where it lies.
//
// Classes are characters; each has one or more prototypes, points in a space of D signed bytes. Clusters of prototypes
// shorten the search. Type A refines the best classes by a quadratic discriminant, type B by a mixture of Gaussians.
#pragma once

#include <cstdint>

#include "base/bytes.h"

constexpr int kWTFeatureCount = 784;

// The section's header and the addresses of its arrays. Arrays of the refinement that the model lacks are null.
struct WTModel {
  uint32_t kind;  // 1 to 8: which rules may follow the matcher
  int32_t classCount, protoCount;
  int32_t projDim;     // D: length of a projected character and of a prototype
  int32_t clusterDim;  // leading entries that cluster centres have
  int32_t refineDim;   // eigenvectors a class; 0 < refineDim < projDim makes it type A
  const uint16_t* classCodes;
  const uint32_t* classMasks;
  const uint16_t* protoClass;
  const int8_t* protoVectors;
  const int16_t* projMatrix;  // a row of kWTFeatureCount weights for each of the D outputs
  int32_t projShift;

  int32_t clusterCount;
  uint32_t memberCount;
  const int8_t* clusterCentres;
  const uint32_t* clusterMasks;
  const uint32_t* clusterStarts;
  const uint16_t* clusterMembers;

  const int8_t* mqdfMeans;
  const int16_t* mqdfEigenValues;
  const int8_t* mqdfEigenVectors;
  const int16_t* mqdfClassConst;
  uint16_t mqdfScaleA, mqdfScaleB;
  float mqdfDivisor;

  int32_t gmmDim, gmmCompTotal;
  const uint16_t* gmmCompCount;
  const uint16_t* gmmCompStart;
  const int16_t* gmmMeans;
  const int16_t* gmmDeviations;
  const int16_t* gmmWeights;
  const int8_t* gmmTransforms;
  const int16_t* gmmDivisors;

  bool isTypeA() const { return refineDim > 0 && refineDim < projDim; }
};

// Finds the arrays of a section, each inside it; false when they don't fill its stated size exactly.
bool LayOutModel(Bytes section, WTModel* model);

// The same, and checks every rule that recognition relies on. 100 for a sound model, 0 for none or a misaligned one,
// below 0 for a broken one.
int32_t PrepareRecogLibrary(Bytes section, WTModel* model);
