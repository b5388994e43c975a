/*
 * Picks the points at which a stroke can be cut into smooth runs. A first pass over the ink yields
 * each stroke's ends and its turns in height, in writing order. A second pass copies these keys
 * and looks between two neighbours of one stroke for a sharp turn that height alone didn't show.
 * It depends on the order and the stroke numbers of the first.
 */
#include "handwriting/hmm/line/key_points.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Walks one stroke, which begins at `first`, and returns the position behind its last key.
HcrKeyPoint* FindTurns(const HmmPoint* points, int first, int count, uint16_t stroke, HcrKeyPoint* out) {
  const auto add = [&](int at, KeyKind kind) { *out++ = {static_cast<uint16_t>(at), stroke, kind}; };
  const int last = first + count - 1;
  add(first, KeyKind::kFirst);
  int highest = -1, lowest = -1;  // candidates, known to be turns once the pen goes the other way
  for (int i = first + 1; i <= last; ++i) {
    // y grows downwards, and a level step counts as going up. Heights 5, 3, 1, 4, 6 give keys at
    // points 0, 2 and 4: point 2 is added when point 3 goes down again.
    if (points[i].y > points[i - 1].y) {
      if (highest >= 0) add(highest, KeyKind::kInner);
      highest = -1;
      lowest = i;
    } else {
      if (lowest >= 0) add(lowest, KeyKind::kInner);
      lowest = -1;
      highest = i;
    }
  }
  // Fails only for a stroke of a single point, which gets kFirst alone.
  if (out[-1].point < last) add(last, KeyKind::kLast);
  return out;
}

bool TurnsSharply(const HmmPoint* at) {
  const int ex = at[-2].x - at[0].x, ey = at[-2].y - at[0].y;
  const int fx = at[0].x - at[2].x, fy = at[0].y - at[2].y;
  if ((ex == 0 && ey == 0) || (fx == 0 && fy == 0)) return true;
  // Both differences point backwards along the pen's path, so a negative product means a turn of
  // more than 90 degrees.
  return int64_t{ex} * fx + int64_t{ey} * fy < 0;
}

// The last sharp turn between two keys that stands out from both in height; 0 without one.
int FindSharpTurn(const HmmPoint* points, int from, int to, int inkHeight) {
  const int length = to - from + 1;
  const int y0 = points[from].y, y1 = points[to].y;
  const int height = std::abs(y0 - y1) + 1;
  if (length <= 4 || height <= 4) return 0;
  const int fifth = length / 5;
  // At least 2, because TurnsSharply reads two points on either side. It also means that a found
  // turn is never 0. For 23 points the offsets run 4, 6, up to 18.
  const int start = fifth == 1 ? 2 : fifth;
  const int stride = fifth == 1 ? 1 : fifth / 2;
  int found = 0;
  for (int offset = start; offset < length - start; offset += stride) {
    const int y = points[from + offset].y;
    const int apart = std::min(std::abs(y - y0), std::abs(y - y1));
    // In a run 40 high within ink 100 high, the point has to be at least 13 away from both keys.
    if (5 * apart < height || apart <= 2 || inkHeight >= 8 * apart) continue;
    if (TurnsSharply(points + from + offset)) found = from + offset;
  }
  return found;
}

}  // namespace

int KeyPntDetection_YExtreme(const HmmPoint* points, int count, HcrKeyPoint* keys) {
  HcrKeyPoint* out = keys;
  uint16_t stroke = 0;
  int first = 0;
  for (int i = 0; i < count && !IsInkEnd(points[i]); ++i) {
    if (!IsPenUp(points[i])) continue;
    if (i > first) out = FindTurns(points, first, i - first, stroke, out);
    // Counts pen-ups, so a stroke without points uses up a number too.
    ++stroke;
    first = i + 1;
  }
  return static_cast<int>(out - keys);
}

int InsertKeyPointByAngle(const HmmPoint* points, int count, const HcrKeyPoint* keys, int keyCount, HcrKeyPoint* out) {
  const HmmBox box = GetBoundary(points, count);
  const int inkHeight = box.bottom - box.top;
  int n = 0;
  for (int k = 0; k < keyCount; ++k) {
    out[n++] = keys[k];
    if (k + 1 == keyCount || keys[k + 1].stroke != keys[k].stroke) continue;
    if (const int turn = FindSharpTurn(points, keys[k].point, keys[k + 1].point, inkHeight)) {
      out[n++] = {static_cast<uint16_t>(turn), keys[k].stroke, KeyKind::kInner};
    }
  }
  return n;
}
