// A tap and the keys that it may have meant, as the search for them and the touch model share them.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"

// A tap as it is judged; all positions in layout units. Plain taps leave all but the position as it is here.
struct RN5TapRecord {
  uint32_t x = 0, y = 0;
  uint32_t x1 = 0, y1 = 0, x2 = 0, y2 = 0;  // a piece of the trace the point lies on; all 0 for none
  uint8_t replay = 0;                       // a key point of a trace
  uint16_t keyHint = kNoKey;                // the key found under the point

  bool hasDirection() const { return x1 || y1 || x2 || y2; }
};

constexpr uint32_t kMaxKeyCandidates = 16;

enum RN5TapClass : uint8_t { kTapNearKey = 0, kTapOnKey = 1, kTapHinted = 2 };

struct RN5KeyCandidate {
  uint8_t weight;        // the key's share in 255ths
  const RN5KDBKey* key;  // null for the share of no key
  uint8_t tapClass;      // RN5TapClass
  uint8_t kindDiffers;   // from the best key's
  uint8_t isFunctionKey;
  float distance;    // to the key's inner centre segment; 0 unless taps are judged by distance
  uint32_t overlap;  // of the search box with the key
  float geometry;
  float learnedBias;
  float predicted;  // how likely the word engine holds one of its letters next
  float combined;   // what the weight is made from
  float score;      // what the order is made from
};

struct RN5KeyCandidates {
  uint32_t count;
  RN5KeyCandidate keys[kMaxKeyCandidates];  // the best first
  RN5KeyCandidate residual;  // no key at all: what of the search box lies on none, and where taps are still missing
};

// All that share in a tap: the keys and, when it has a share, no key.
template <typename Visit>
void ForEachShare(RN5KeyCandidates* found, Visit visit) {
  for (uint32_t i = 0; i < found->count; ++i) visit(found->keys[i]);
  if (found->residual.geometry > 0 || found->residual.learnedBias > 0) visit(found->residual);
}
