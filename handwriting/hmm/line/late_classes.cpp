// What a late mark looks like, and where its shape puts it.
#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/line/late_places.h"
#include "handwriting/hmm/line/late_tests.h"

namespace {

constexpr int kPlacePoints = 30;

// Along a diagonal, whichever end was written first. A strict one is neither flat nor upright.
bool Rises(HmmPoint first, HmmPoint last) {
  // y grows downwards, so the end further to the right has the smaller y. Flat and upright marks
  // pass here as well.
  return !(first == last) && ((last.y >= first.y && last.x <= first.x) || (last.y <= first.y && last.x >= first.x));
}
bool RisesStrictly(HmmPoint first, HmmPoint last) {
  return (last.x < first.x && last.y > first.y) || (last.x > first.x && last.y < first.y);
}
bool FallsStrictly(HmmPoint first, HmmPoint last) {
  return (last.x > first.x && last.y > first.y) || (last.x < first.x && last.y < first.y);
}

}  // namespace

// The highest point of `size` pieces from `index` on; among equally high ones the first written
// wins.
HmmPoint LatePlaces::apexOf(int index, int size) const {
  HmmPoint apex = FirstOf(points_, pieces_[index]);
  for (int i = index; i < index + size; ++i) {
    const HmmPoint* p = points_ + pieces_[i].firstPoint;
    for (int k = 0; k < pieces_[i].pointCount; ++k) {
      if (p[k].y < apex.y) apex = p[k];
    }
  }
  return apex;
}

// The bits are tested one by one and may add up, such as kRising with kHat. `apex` is written only
// for a hat.
int LatePlaces::classOfOne(const HcrHmmStroke& piece, HmmPoint* apex) const {
  const int core = CoreHeight(rect_), w = WidthOf(piece), h = HeightOf(piece), size = std::max(w, h);
  const HmmPoint first = FirstOf(points_, piece), last = LastOf(points_, piece);
  const bool high = LiesAboveMiddle(piece, rect_);
  const auto reaches = [&](int side) { return std::min(std::abs(first.x - side), std::abs(last.x - side)) <= 4; };
  // The mark has to begin or end within 4 of each side of its box, so a curl that bulges beyond
  // its ends doesn't count as a diagonal.
  const bool spans = high && h >= 3 && reaches(piece.left) && reaches(piece.right);
  int found = 0;
  // With a core of 40, a mark of up to 10 in both directions.
  if (4 * size <= core && high) found |= kSmall;
  if (spans && size >= 5 && piece.pointCount >= 4 && Rises(first, last)) found |= kRising | kShaped;
  if (spans && size >= 9 && piece.pointCount >= 5 && FallsStrictly(first, last)) found |= kFalling | kShaped;
  // The index comes from the address, so `piece` must be an element of pieces_ and not a copy.
  const HmmPoint top = apexOf(static_cast<int>(&piece - pieces_), 1);
  // The top must be near the middle, less than 5 away for a width of 40, and the ends may differ
  // by at most half the height.
  if (4 * h > core && w > 8 && piece.pointCount > 4 && piece.top < rect_.upperLine &&
      4 * std::abs(2 * top.x - (piece.left + piece.right)) < w && 2 * std::abs(first.y - last.y) <= h) {
    found |= kHat | kShaped;
    *apex = top;
  }
  return found;
}

// Judges pieces that continue one another as a single mark. Widths and points are added up, but
// each piece has to run the same way, so one flat piece rules out both diagonals.
int LatePlaces::classOfJoined(int index, int size, HmmPoint* apex) const {
  int width = 0, count = 0, bottom = 0;
  bool rising = true, falling = true;
  for (int i = index; i < index + size; ++i) {
    const HcrHmmStroke& piece = pieces_[i];
    const HmmPoint first = FirstOf(points_, piece), last = LastOf(points_, piece);
    width += WidthOf(piece);
    count += piece.pointCount;
    bottom = std::max<int>(bottom, piece.bottom);
    rising &= RisesStrictly(first, last);
    falling &= FallsStrictly(first, last);
  }
  int found = 0;
  if (rising && count > 3 && width > 4) found |= kRising | kShaped;
  if (falling && count > 4 && width > 8) found |= kFalling | kShaped;
  const HmmPoint top = apexOf(index, size);
  const int ends = FirstOf(points_, pieces_[index]).y - LastOf(points_, pieces_[index + size - 1]).y;
  const int height = bottom - top.y;
  if (width > 8 && count > 4 && 4 * height > CoreHeight(rect_) && 2 * std::abs(ends) <= height &&
      top.y < rect_.upperLine) {
    found |= kHat | kShaped;
    *apex = top;
  }
  return found;
}

// A hat written as two strokes: the first rises, the second falls, their outer ends are about
// level and their centres are less than a quarter of the core apart. The apex is sought in two
// pieces from `a` on, so `b` must directly follow it.
int LatePlaces::classOfPair(const HcrHmmStroke& a, const HcrHmmStroke& b, HmmPoint* apex) const {
  const HmmPoint a0 = FirstOf(points_, a), a1 = LastOf(points_, a), b0 = FirstOf(points_, b), b1 = LastOf(points_, b);
  if (SizeOf(a) < 5 || SizeOf(b) < 5 || !RisesStrictly(a0, a1) || !FallsStrictly(b0, b1)) return 0;
  if (2 * std::abs(a0.y - b1.y) > std::max(HeightOf(a), HeightOf(b))) return 0;
  if (4 * std::abs(CentreX(a) - CentreX(b)) >= CoreHeight(rect_)) return 0;
  *apex = apexOf(static_cast<int>(&a - pieces_), 2);
  return kHat | kShaped;
}

// One break between the pieces is enough to keep them from being judged as joined; then only a
// mark of exactly two can still get a class.
int LatePlaces::HatClassification(int index, int size, HmmPoint* apex) const {
  if (size <= 1) return classOfOne(pieces_[index], apex);
  for (int i = index + 1; i < index + size; ++i) {
    if (!Continues(points_, pieces_[i - 1], pieces_[i])) {
      return size == 2 ? classOfPair(pieces_[index], pieces_[index + 1], apex) : 0;
    }
  }
  return classOfJoined(index, size, apex);
}

// A mark above the letters goes to the stroke that it stands over. False when there is none.
bool LatePlaces::placeUnderHighMark(const HcrHmmStroke& mark) {
  const HcrHmmStroke* strokes = ordered_.strokes;
  const int n = ordered_.count, centre = CentreX(mark);
  if (mark.bottom > CoreMiddle(rect_)) return false;
  if (mark.right <= strokes[0].left) {
    // A score at i speaks for the place before stroke i, and the one at n for the place behind the
    // last stroke.
    scores_[0] += kPlacePoints;
    return true;
  }
  if (strokes[n - 1].right <= mark.left) {
    scores_[n] += kPlacePoints;
    return true;
  }
  bool found = false;
  for (int i = 0; i < n; ++i) {
    const HcrHmmStroke& stroke = strokes[i];
    if (stroke.left > mark.left || stroke.right < mark.right || stroke.top <= mark.top) continue;
    const int before = std::abs(centre - stroke.left), behind = std::abs(stroke.right - centre);
    // Over the left 39 percent or so of the stroke the mark goes before it, else behind. For a
    // stroke from 100 to 150, a centre at 118 gives 374 and place i, one at 120 gives 413 and
    // place i + 1. Each stroke that covers the mark scores.
    scores_[1024 * (before + 1) / (before + behind + 2) <= 399 ? i : i + 1] += kPlacePoints;
    found = true;
  }
  return found;
}

// False when the class says nothing about the place.
bool LatePlaces::placeByClass(const HcrHmmStroke& mark, int markClass, HmmPoint apex) {
  const HcrHmmStroke* strokes = ordered_.strokes;
  const int n = ordered_.count, core = CoreHeight(rect_);
  // The mark belongs to stroke j when it is near, else to the one before.
  const auto placeNear = [&](int j, int distance) {
    const int place = 2 * distance < core ? j : j - 1;
    // Place 0 gets no points, yet the question counts as settled and XOrderInsert looks no
    // further.
    if (place > 0) scores_[place] += kPlacePoints;
    return place >= 0;
  };
  // The order of the tests decides when several bits are set: a diagonal goes before a hat.
  if (markClass & kRising) {
    if (strokes[0].left > mark.left) return true;
    int j = 1;
    while (j < n && strokes[j].left <= mark.left) ++j;
    // With a core of 40 and a mark from 50 to 70, a stroke starting at 76 is 6 away and takes the
    // mark. One starting at 95 is 25 away, so the place is j - 1.
    return j < n && placeNear(j, std::min(std::abs(strokes[j].left - mark.right), strokes[j].left - mark.left));
  }
  if (markClass & kFalling) {
    int j = 0;
    while (j < n && strokes[j].right < mark.right) ++j;
    // Here j can be 0. If that stroke is too far off, the place would be -1, and the result is
    // false.
    return j < n && placeNear(j, std::min(strokes[j].right - mark.left, std::abs(strokes[j].left - mark.left)));
  }
  bool found = false;
  if (markClass & kHat) {
    for (int i = 0; i < n; ++i) {
      // The stroke must reach beyond the apex on both sides and lie lower.
      if (strokes[i].left >= apex.x || strokes[i].right <= apex.x || strokes[i].top <= apex.y) continue;
      scores_[i] += kPlacePoints;
      found = true;
    }
    return found;
  }
  // Marks that are neither diagonal nor hat get here, small ones included.
  if (mark.bottom > rect_.upperLine) {
    for (int i = 1; i < n; ++i) {
      if (strokes[i - 1].right >= mark.right || strokes[i].right < mark.right) continue;
      // A following stroke that ends left of the mark's right edge shows that the strokes go back
      // there, so this isn't a clear boundary.
      if (i + 1 < n && strokes[i + 1].right < mark.right) continue;
      scores_[i] += kPlacePoints;
      found = true;
    }
    return found;
  }
  // Allows a little slack: a mark 64 wide that ends at 200 is compared at 198.
  const int edge = mark.right - WidthOf(mark) / 32;
  for (int i = 0; i < n; ++i) {
    if (CentreX(strokes[i]) <= edge) continue;
    scores_[i] += kPlacePoints;
    return true;
  }
  return false;
}

// Tries the position above a stroke, then the class, and last the right edge alone, so that a mark
// which both turn down still scores one place. Needs at least one ordered stroke.
void LatePlaces::XOrderInsert(const HcrHmmStroke& mark, int markClass, HmmPoint apex) {
  if (placeUnderHighMark(mark) || placeByClass(mark, markClass, apex)) return;
  const HcrHmmStroke* strokes = ordered_.strokes;
  const int n = ordered_.count;
  int place = 0;
  if (strokes[n - 1].right <= mark.right) {
    place = n;
  } else if (strokes[0].right < mark.right) {
    while (place < n && strokes[place].left <= mark.right) ++place;
  }
  scores_[place] += kPlacePoints;
}
