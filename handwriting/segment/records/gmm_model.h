// The two Gaussian mixtures that tell a cut between characters from a gap inside one.
#pragma once

#include <cstdint>

// Where the arrays of the bound model lie, in bytes from the start of the database image; all 0 when none is
// bound. Class A is a whole character, class B anything else.
struct HcrGmmModel {
  uint32_t offset, scale;
  uint32_t weightB, meanB, invVarB, constB;
  uint32_t weightA, meanA, invVarA, constA;
  uint32_t reserved;
};
static_assert(sizeof(HcrGmmModel) == 44);
