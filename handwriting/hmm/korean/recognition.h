// One character from its prepared ink to rows of letters.
#pragma once

#include "handwriting/hmm/korean/features.h"
#include "handwriting/hmm/korean/lattice.h"

struct KhwHmmState;

// Up to kKhwMaxPaths rows of units that fit the ink, the best first; none is no failure. A KhwHmmStatus.
int16_t KhwHmmRecog(KhwHmmState* state, const KhwInk& ink, const KhwInk& dense, KhwHmmNBestEntry* entries,
                    int32_t* entryCount);
