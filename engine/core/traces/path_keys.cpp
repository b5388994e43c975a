/*
 * Tells which key a point of a path means, bending the plain hit test towards letters when the
 * path draws a word. The constructor samples the path once and keeps the answer for the lookups
 * that follow. Points between the ends go through onWay; atEnd starts from its answer and also
 * seeks a letter near a point above the letters.
 */
#include "engine/core/traces/path_keys.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/core/traces/path_list.h"

namespace {

bool IsLetter(const RN5KDBInfo* kdb, uint16_t keyId) {
  const RN5KDBKey* key = IsOnKey(keyId) ? FindKeyById(kdb, keyId) : nullptr;
  return key && key->kind == kKeyLetter;
}

// A way may cross letters where it has no points.
bool TouchesLetters(const RN5KDBInfo* kdb, const RN5KDBTraceList& path) {
  constexpr uint32_t kMostSteps = 40;
  const float half = _RN5KDB_KeyUnit(kdb, 2);
  for (uint32_t i = 0; i < path.count; ++i) {
    const RN5KDBTracePoint& from = path.points[i];
    const RN5KDBTracePoint& to = path.points[std::min(i + 1, path.count - 1)];
    // At least one sample, so the last point, which is its own neighbour here, is looked at too.
    const uint32_t steps = std::min(Saturate<uint32_t>(core::Distance(from, to) / half), kMostSteps) + 1;
    for (uint32_t k = 0; k < steps; ++k) {
      const float share = static_cast<float>(k) / static_cast<float>(steps);
      const float x = from.x + share * (to.x - from.x);
      const float y = from.y + share * (to.y - from.y);
      if (IsLetter(kdb, _RN5KDB_KeyAtPoint(kdb, x, y))) return true;
    }
  }
  return false;
}

}  // namespace

PathKeys::PathKeys(const RN5KDBInfo* kdb, const RN5KDBTraceList& path)
    : kdb_(kdb),
      drawsWord_(TouchesLetters(kdb, path)),
      lettersTop_(TopOfLetters(*kdb->currentPage)),
      slipped_(0.6f * _RN5KDB_KeyUnit(kdb, 1)) {}

uint16_t PathKeys::onWay(float x, float y) const {
  const uint16_t under = _RN5KDB_KeyAtPoint(kdb_, x, y);
  if (!drawsWord_ || !IsOnKey(under) || IsLetter(kdb_, under)) return under;
  // Other keys above the letters don't count while a word is drawn; beside or below them a letter
  // close by is taken instead.
  return y < lettersTop_ ? kAboveKeys : orLetterNear(under, x, y);
}

uint16_t PathKeys::atEnd(float x, float y) const {
  const uint16_t under = onWay(x, y);
  return drawsWord_ && under == kAboveKeys ? orLetterNear(under, x, y) : under;
}

uint16_t PathKeys::orLetterNear(uint16_t keyId, float x, float y) const {
  const RN5KDBPage& page = *kdb_->currentPage;
  float nearest = slipped_ * slipped_;
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBKey& key = page.keys[i];
    if (key.kind != kKeyLetter) continue;
    const float dx = x - std::clamp<float>(x, key.rect.left, key.rect.right);
    const float dy = y - std::clamp<float>(y, key.rect.top, key.rect.bottom);
    // Both sides are squared: with a limit of 30, a point 20 right of a letter and 10 below it
    // gives 500 against 900 and takes it.
    if (dx * dx + dy * dy >= nearest) continue;
    nearest = dx * dx + dy * dy;
    keyId = key.id;
  }
  return keyId;
}
