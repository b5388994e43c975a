// A recogniser and a model of character pairs that answer by simple sums. They take the place of the library's own, so
// that the steps of the segmentation show and nothing else.
#include "tests/stages/segment_stand_ins.h"

#include <algorithm>

#include "handwriting/characters/state.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/segment/recognition/pair_cost.h"
#include "handwriting/segment/recognition/recogniser.h"

// Readings come from three sources in a fixed order: a queued reading, which is used up, then an
// exact match of the ink, then a sum over its points. Slots that nothing fills stay 0xFFFF. Pair
// costs need no state but the language.
std::map<std::vector<uint16_t>, HcrSegCandRecog> knownInk;
std::vector<HcrSegCandRecog> nextReadings;

void ReadCharacter(HwrEngineState* state, uint16_t* ink, int pairCount, uint16_t* codes, uint16_t* dists) {
  std::fill_n(codes, kReadingCands, uint16_t{0xFFFF});
  std::fill_n(dists, kReadingCands, uint16_t{0xFFFF});
  if (!nextReadings.empty()) {
    std::copy_n(nextReadings.front().codes, kReadingCands, codes);
    std::copy_n(nextReadings.front().dists, kReadingCands, dists);
    nextReadings.erase(nextReadings.begin());
    return;
  }
  uint32_t sum = 0;
  // Leaves out the last pair. A lone point (10, 20) gives 10 + 60 = 70, and a pen lift adds 7.
  for (int i = 0; i + 1 < pairCount; ++i) sum += ink[2 * i] == 0xFFFF ? 7 : ink[2 * i] + 3u * ink[2 * i + 1];
  uint8_t* header = WorkArea(AreaOf<WTRecogState>(state, kAreaRecogniser));
  for (uint32_t b = 0; b < 8; ++b) header[b] = static_cast<uint8_t>(sum * (b + 3) % 256 - 128);

  const auto known = knownInk.find({ink, ink + 2 * (pairCount - 1)});
  if (known != knownInk.end()) {
    std::copy_n(known->second.codes, kReadingCands, codes);
    std::copy_n(known->second.dists, kReadingCands, dists);
    return;
  }
  if (sum % 17 == 0) return;
  // At most ten candidates, and steps of 5 through 16 characters don't repeat one. A sum of 70
  // gives just 's' at distance 60 + 70 = 130.
  for (uint32_t i = 0; i < 1 + sum % 10; ++i) {
    codes[i] = u"l1o0Oasw3x。一二木あか"[(sum + 5 * i) % 16];
    dists[i] = static_cast<uint16_t>(i * (sum % 90) + (sum % 23 ? 60 + sum % 1000 : 0));
  }
}

uint32_t PairCost(const HwrEngineState& state, uint16_t previous, uint16_t code, int16_t cap) {
  // 'a' before 'b' gives 3007 + 1666 = 4673, which the cap lowers to 4500.
  const uint32_t cost = (31u * previous + 17u * code) % 7000;
  return state.language == kLanguageSimplified && cap >= 1 && cap <= 9 ? std::min(cost, 4500u) : cost;
}
