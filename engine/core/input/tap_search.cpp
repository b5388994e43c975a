// A box around the tap, twice as large as a usual key, is laid over the keyboard: a key is likely as far as the box
// covers it. With a touch model the distance to the key's middle takes the place of the box.

#include "engine/core/input/tap_search.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/keyboards/geometry.h"
#include "engine/core/keyboards/keyboard.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr float kTiny = 0.00001f;
constexpr float kDegrees = 57.29578f;
constexpr uint32_t kMaxCharsBesideOthers = 16;

// A finger on its way slips along it, not across: the box gets narrower there. But it may have come down on the key
// beside the one that it means.
RN5KDBRect SearchBox(const RN5KDBPage& page, const RN5TapRecord& tap, float* area) {
  uint32_t width = page.regionalBoxWidth;
  uint32_t height = page.regionalBoxHeight;
  if (tap.hasDirection()) {
    const float dx = static_cast<float>(int64_t{tap.x2} - tap.x1);
    const float dy = static_cast<float>(int64_t{tap.y2} - tap.y1);
    const float angle = std::fabs(_RN5_atan2(dy, dx) * kDegrees);
    if (angle <= 30 || angle >= 150) height = static_cast<uint32_t>(static_cast<float>(height) * 0.6f);
    const bool comesDown = tap.x1 == tap.x && tap.y1 == tap.y;
    if (angle >= 60 && angle <= 120 && !comesDown) width = static_cast<uint32_t>(static_cast<float>(width) * 0.6f);
  }
  width = std::max(width, 1u);
  height = std::max(height, 1u);
  *area = static_cast<float>(width) * static_cast<float>(height);
  return BoxAround(tap.x, tap.y, width, height);
}

float DistanceToCentre(const RN5TapRecord& tap, const RN5KDBSegment& centre) {
  const auto beyond = [](uint32_t value, uint32_t low, uint32_t high) {
    return static_cast<float>(value < low ? low - value : value > high ? value - high : 0);
  };
  const float dx = beyond(tap.x, centre.x1, centre.x2);
  const float dy = beyond(tap.y, centre.y1, centre.y2);
  return _RN5_sqrt(dx * dx + dy * dy);
}

// Finds the keys in question, those the tap lies on first.
class Collector {
 public:
  Collector(RN5KeyCandidates* found, bool byDistance) : found_(found), byDistance_(byDistance) {}

  void add(const RN5KeyCandidate& key) {
    uint32_t place = 0;
    while (place < found_->count && !beats(key, found_->keys[place])) ++place;
    if (place == kMaxKeyCandidates) return;
    if (found_->count < kMaxKeyCandidates) ++found_->count;
    std::move_backward(found_->keys + place, found_->keys + found_->count - 1, found_->keys + found_->count);
    found_->keys[place] = key;
  }

 private:
  bool beats(const RN5KeyCandidate& a, const RN5KeyCandidate& b) const {
    if (a.tapClass != b.tapClass) return a.tapClass > b.tapClass;
    return byDistance_ ? a.distance < b.distance : a.overlap > b.overlap;
  }

  RN5KeyCandidates* found_;
  bool byDistance_;
};

void CollectKeys(const RN5KDBPage& page, const RN5TapRecord& tap, const RN5KDBRect& box, bool byDistance,
                 RN5KeyCandidates* found) {
  Collector collector(found, byDistance);
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBKey& key = page.keys[i];
    RN5KeyCandidate candidate = {};
    candidate.key = &key;
    candidate.overlap = Clamp<uint32_t>(OverlapArea(box, key.rect));
    if (tap.keyHint != kNoKey && key.id == tap.keyHint) {
      candidate.tapClass = kTapHinted;
    } else if (key.touchArea.contains(tap.x, tap.y)) {
      candidate.tapClass = kTapOnKey;
    } else if (candidate.overlap <= page.minKeyOverlap) {
      continue;
    }
    candidate.isFunctionKey = key.kind == kKeyFunction;
    if (byDistance) candidate.distance = DistanceToCentre(tap, key.centreSegment);
    collector.add(candidate);
  }
}

void WeighGeometry(const RN5KDBPage& page, float boxArea, bool byDistance, RN5KeyCandidates* found) {
  float covered = 0;
  for (uint32_t i = 0; i < found->count; ++i) {
    RN5KeyCandidate& key = found->keys[i];
    if (byDistance) {
      const float near = page.neighbourDistance - key.distance;
      key.geometry = near > 0 ? _RN5_pow(near, 2.5f) : kTiny;
    } else {
      covered += static_cast<float>(key.overlap);
      key.geometry = key.overlap ? static_cast<float>(key.overlap) : kTiny;
    }
  }
  if (!byDistance && covered < boxArea) found->residual.geometry = boxArea - covered;

  float sum = 0;
  ForEachShare(found, [&sum](RN5KeyCandidate& key) { sum += key.geometry; });
  if (sum == 0) sum = 1;
  ForEachShare(found, [sum](RN5KeyCandidate& key) { key.geometry /= sum; });
}

// The word engine foresees letters; a key gains by them when the tap is not clearly on another one.
void AddPredictions(RN5KDBInfo* kdb, const RN5TapRecord& tap, RN5KeyCandidates* found) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  const RN5NextLetters& next = buffer->touch.nextLetters;
  if ((kdb->mode & kModeMultitap) || next.symbolCount != buffer->count + 1) return;
  for (uint32_t i = 0; i < std::min<uint32_t>(next.count, kMaxNextLetters); ++i) {
    const RN5KDBKey* key = _RN5KDBFindKeyForChar(buffer, next.symbols[i]);
    if (!key || !key->neighbourLimits.contains(tap.x, tap.y)) continue;
    for (uint32_t k = 0; k < found->count; ++k) {
      if (found->keys[k].key->id == key->id) found->keys[k].predicted += next.probabilities[i];
    }
  }
}

struct Shares {
  float learned, geometry, predicted;
};
constexpr Shares kFirstSymbol = {0.61875f, 0.28125f, 0.1f};
constexpr Shares kLaterSymbol = {0.55f, 0.25f, 0.2f};

void Combine(RN5WordSymbInfo* buffer, bool learned, RN5KeyCandidates* found) {
  const Shares& shares = buffer->count == 0 ? kFirstSymbol : kLaterSymbol;
  if (learned) buffer->touch.learnedShare = shares.learned;
  ForEachShare(found, [&](RN5KeyCandidate& key) {
    key.combined = key.score = key.geometry;
    if (learned) {
      key.combined = shares.learned * key.learnedBias + shares.geometry * key.geometry;
      key.score = key.combined + shares.predicted * key.predicted;
    }
    if (key.combined <= 0) key.combined = kTiny;
    if (key.score <= 0) key.score = kTiny;
  });
  float sum = 0;
  ForEachShare(found, [&sum](RN5KeyCandidate& key) { sum += key.combined; });
  ForEachShare(found, [sum](RN5KeyCandidate& key) {
    key.weight = static_cast<uint8_t>(std::clamp(key.combined / sum * 255 + 0.5f, 1.0f, 255.0f));
  });
}

bool RanksBefore(const RN5KeyCandidate& a, const RN5KeyCandidate& b) {
  if (a.tapClass != b.tapClass) return a.tapClass > b.tapClass;
  if (a.isFunctionKey != b.isFunctionKey) return !a.isFunctionKey;
  return a.score > b.score;
}

// Equal keys keep their places.
void Order(RN5KeyCandidates* found) {
  for (uint32_t i = 1; i < found->count; ++i) {
    for (uint32_t k = i; k > 0 && RanksBefore(found->keys[k], found->keys[k - 1]); --k) {
      std::swap(found->keys[k], found->keys[k - 1]);
    }
  }
}

// A tap that lies on the touch area of a neighbour of the best key, or past it, can't have meant the best key.
void PreferReachableKey(const RN5TapRecord& tap, RN5KeyCandidates* found) {
  const auto reachable = [&tap](const RN5KeyCandidate& key) { return key.key->neighbourLimits.contains(tap.x, tap.y); };
  if (found->count < 2 || reachable(found->keys[0])) return;
  for (uint32_t i = 1; i < found->count; ++i) {
    if (found->keys[i].isFunctionKey || !reachable(found->keys[i])) continue;
    std::swap(found->keys[0], found->keys[i]);
    return;
  }
}

bool MayStandBesideOthers(const RN5KDBKey& key) {
  return key.kind != kKeyString && key.chars.count <= kMaxCharsBesideOthers &&
         key.shiftedChars.count <= kMaxCharsBesideOthers;
}

bool SuggestsNeighbours(const RN5KDBKey& key) { return key.regional && key.kind != kKeySmartPunctuation; }

void Prune(const RN5KDBInfo* kdb, const RN5TapRecord& tap, RN5KeyCandidates* found) {
  if (!tap.replay && (kdb->mode & (kModeMultitap | kModeDiscrete))) {
    found->count = 1;
    return;
  }
  const RN5KDBKey& best = *found->keys[0].key;
  for (uint32_t i = 1; i < found->count;) {
    RN5KeyCandidate& candidate = found->keys[i];
    const RN5KDBKey& key = *candidate.key;
    if (MayStandBesideOthers(best) && MayStandBesideOthers(key) &&
        (SuggestsNeighbours(best) || SuggestsNeighbours(key))) {
      candidate.kindDiffers = key.kind != best.kind;
      ++i;
    } else {
      candidate = found->keys[--found->count];
    }
  }
}

}  // namespace

RN5Status _RN5KDB_FindTapCandidates(RN5KDBInfo* kdb, const RN5TapRecord& tap, RN5KeyCandidates* found) {
  *found = {};
  const RN5KDBPage& page = *kdb->currentPage;
  const bool learned = _RN5_WordSymbHasActiveBuffer(kdb->buffer) && !tap.hasDirection();
  const bool byDistance = learned && !tap.replay;
  float boxArea = 0;
  const RN5KDBRect box = SearchBox(page, tap, &boxArea);
  CollectKeys(page, tap, box, byDistance, found);
  if (found->count == 0) return kRn5NoKey;

  WeighGeometry(page, boxArea, byDistance, found);
  const bool biased = learned && found->count > 1 && _RN5_KLN_BiasCandidates(kdb->buffer, tap, found);
  AddPredictions(kdb, tap, found);
  Combine(kdb->buffer, biased, found);
  Order(found);
  PreferReachableKey(tap, found);
  Prune(kdb, tap, found);
  return kRn5Ok;
}
