/*
 * Reads one character with the Windows-independent recogniser state of the engine: the ink is
 * normalised in place first, then matched, over lists prefilled with 0xFFFF so that unused entries
 * close them.
 */
#include "handwriting/segment/recognition/recogniser.h"

#include <algorithm>

#include "handwriting/characters/api.h"
#include "handwriting/ground/engine_state.h"

void ReadCharacter(HwrEngineState* state, uint16_t* ink, int pairCount, uint16_t* codes, uint16_t* dists) {
  auto* recogniser = AreaOf<WTRecogState>(state, kAreaRecogniser);
  std::fill_n(codes, kMaxCandidates, uint16_t{0xFFFF});
  std::fill_n(dists, kMaxCandidates, uint16_t{0xFFFF});
  WTNormData(ink, pairCount, recogniser);
  WTRecognizeEx2(ink, nullptr, pairCount, kMaxCandidates, codes, dists, nullptr, 0, recogniser);
}
