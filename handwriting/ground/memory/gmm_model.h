// The two Gaussian mixtures that tell a whole character from any other run of groups.
#pragma once

#include <cstdint>

#include "base/bytes.h"

// Where the arrays of the bound model lie, in bytes from the start of the database image; all 0 when none is
// bound. Class B is a whole character, class A anything else.
struct HcrGmmModel {
  uint32_t offset, scale;
  uint32_t weightB, meanB, invVarB, constB;
  uint32_t weightA, meanA, invVarA, constA;
  uint32_t reserved;
};
static_assert(sizeof(HcrGmmModel) == 44);

// Features of a run, and mixtures of each class. They follow from the language: a model doesn't say.
struct GmmSize {
  uint32_t features, mixtures;

  uint32_t bytes() const { return 4 * (2 * features + 4 * mixtures + 4 * mixtures * features); }
};
GmmSize GmmSizeOf(uint16_t language, uint16_t olMode);

// Binds a section of the database image, which begins at `start`. False, and nothing is bound, when it is too short.
bool hcrLoadGmmModel(Bytes section, uint32_t start, uint16_t language, uint16_t olMode, HcrGmmModel* model);
inline void hcrReleaseGmmModel(HcrGmmModel* model) { *model = {}; }
