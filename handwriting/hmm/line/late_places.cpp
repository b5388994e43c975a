/*
 * Works out before which of the already ordered strokes a late mark belongs. One call of find()
 * clears a shared table with one score for each gap, lets the scoring methods add points to it,
 * shifts points out of the inside of joined strokes, and takes the gap with the highest total.
 * CrossScore has to come first because its count switches other looks off, and NewStrokeScore and
 * LastStrokeScore only raise gaps that have points by then. FixInsertPos finally corrects the
 * winner by the shape of the strokes beside it.
 */
#include "handwriting/hmm/line/late_places.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/line/direction.h"
#include "handwriting/hmm/line/late_tests.h"

int LatePlaces::find(int index, int size) {
  const HcrHmmStroke& mark = pieces_[index];
  const int n = ordered_.count;
  if (n == 0) return 0;  // a line of nothing but late strokes
  // n strokes have n + 1 gaps, the last one behind them all. Clearing on each call lets one object
  // serve a list that grows between calls.
  std::fill_n(scores_, n + 1, 0);
  const int crossings = CrossScore(mark);
  HmmPoint apex{};
  // Only a mark that crosses nothing is classed by its shape; otherwise the class is 0 and apex
  // stays zero.
  const int markClass = crossings ? 0 : HatClassification(index, size, &apex);
  XOrderInsert(mark, markClass, apex);
  if (crossings == 0) OverlapScore(mark);
  CentPointdisScore(mark);
  const int twin = TwoPointHatScore(mark);
  NewStrokeScore();
  LastStrokeScore(mark, crossings);
  EndStrokeSearch(mark);
  const int place = bestPlace();
  return FixInsertPos(mark, place, twin);
}

// The last one on ties: without any evidence a mark goes to the end.
int LatePlaces::bestPlace() const {
  int best = ordered_.count;
  for (int i = best - 1; i >= 0; --i) {
    if (scores_[i] > scores_[best]) best = i;
  }
  return best;
}

// Each crossed stroke gives points to the place before it, and fewer with each further crossing:
// 50, then 25, then 16. A bar over several letters thus leans to the first of them in the list.
int LatePlaces::CrossScore(const HcrHmmStroke& mark) {
  int crossings = 0;
  for (int i = 0; i < ordered_.count; ++i) {
    if (StrokeCrossDec(points_, ordered_.strokes[i], mark)) scores_[i] += 50 / ++crossings;
  }
  return crossings;
}

// Counts the points of the mark over each stroke and splits them at 60 percent of its width. With
// 10 points, 6 before the split and 3 behind, 18 > 13 holds and the place before the stroke gets
// 30 * 9 / 10 = 27. With 4 and 3, 12 > 13 fails and the place behind it gets 21. The points are
// those of the mark's first piece alone, though its box covers the whole group.
void LatePlaces::OverlapScore(const HcrHmmStroke& mark) {
  const HmmPoint* p = points_ + mark.firstPoint;
  for (int i = 0; i < ordered_.count; ++i) {
    const HcrHmmStroke& stroke = ordered_.strokes[i];
    const double middle = 0.6 * stroke.right + 0.4 * stroke.left;
    int before = 0, behind = 0;
    for (int k = 0; k < mark.pointCount; ++k) {
      if (p[k].x >= stroke.left && p[k].x <= stroke.right) ++(p[k].x < middle ? before : behind);
    }
    scores_[3 * before > 4 * behind + 1 ? i : i + 1] += 30 * (before + behind) / mark.pointCount;
  }
}

// Height counts half as much as width in the distance. There has to be at least one stroke, which
// the early return in find() ensures.
void LatePlaces::CentPointdisScore(const HcrHmmStroke& mark) {
  const auto distance = [&](const HcrHmmStroke& stroke) {
    return std::abs(CentreX(stroke) - CentreX(mark)) +
           std::abs((stroke.top + stroke.bottom) / 2 - (mark.top + mark.bottom) / 2) / 2;
  };
  const HcrHmmStroke* nearest =
      std::min_element(ordered_.strokes, ordered_.strokes + ordered_.count,
                       [&](const HcrHmmStroke& a, const HcrHmmStroke& b) { return distance(a) < distance(b); });
  const auto place = nearest - ordered_.strokes;
  scores_[CentreX(mark) < CentreX(*nearest) ? place : place + 1] += 10;
}

// The other dot of a diaeresis may have found its place already. Returns its position, or -1.
int LatePlaces::TwoPointHatScore(const HcrHmmStroke& mark) {
  if (!IsDot(mark, rect_)) return -1;
  // Starting one above the core height admits centres exactly that far apart; lowering it with
  // each match leaves the nearest twin.
  int twin = -1, nearest = CoreHeight(rect_) + 1;
  for (int i = 0; i < ordered_.count; ++i) {
    const HcrHmmStroke& stroke = ordered_.strokes[i];
    const int apart = std::abs(CentreX(stroke) - CentreX(mark));
    if (std::abs(stroke.order - mark.order) != 1 || !IsDot(stroke, rect_) || apart >= nearest) continue;
    if (!AreAlikeInArea(stroke, mark, 15)) continue;
    HcrHmmStroke both = mark;
    ExtendBox(stroke, &both);
    const bool parted = std::any_of(
        ordered_.strokes, ordered_.strokes + ordered_.count,
        [&](const HcrHmmStroke& other) { return &other != &stroke && StrokeCrossDec(points_, other, both); });
    if (parted) continue;
    twin = i;
    nearest = apart;
  }
  // This is the place before the twin; FixInsertPos steps behind it when the mark's centre lies
  // farther right.
  if (twin >= 0) scores_[nearest == 0 && twin > 0 ? twin - 1 : twin] += 130;
  return twin;
}

// Adds nothing where one stroke runs on into the next, so a gap between separate strokes beats a
// cut inside one when they are close. Both ends of the list count as gaps.
void LatePlaces::NewStrokeScore() {
  for (int i = 0; i <= ordered_.count; ++i) {
    const bool inner = i > 0 && i < ordered_.count;
    if (scores_[i] <= 0 || (inner && Continues(points_, ordered_.strokes[i - 1], ordered_.strokes[i]))) continue;
    scores_[i] += 10;
  }
}

void LatePlaces::LastStrokeScore(const HcrHmmStroke& mark, int crossings) {
  const int n = ordered_.count, core = CoreHeight(rect_);
  const HcrHmmStroke &first = ordered_.strokes[0], &last = ordered_.strokes[n - 1];
  // Negative when the boxes overlap sideways, so an overlapping mark passes the distance test.
  const int apart = std::max(first.left - mark.right, mark.left - first.right);
  if (scores_[0] > 29 && 4 * (HeightOf(mark) + 1) <= 5 * core && apart <= 10 * core) scores_[0] += 30;
  // With a core height of 30, the last stroke has to be less than 20 high.
  if (scores_[n] > 29 && crossings < 2 && 3 * HeightOf(last) < 2 * core) scores_[n] += 30;
}

// ordered_ holds copies, so a piece is recognised by its stroke number and its span of points, not
// by its address.
int LatePlaces::findPiece(const HcrHmmStroke& stroke) const {
  const HcrHmmStroke* found = std::find_if(pieces_, pieces_ + pieceCount_, [&](const HcrHmmStroke& piece) {
    return piece.order == stroke.order && piece.pointCount == stroke.pointCount &&
           piece.firstPoint == stroke.firstPoint;
  });
  return found == pieces_ + pieceCount_ ? -1 : static_cast<int>(found - pieces_);
}

// A place inside a written stroke would tear it apart. Points go to a place near it where a short piece ends the
// letter.
void LatePlaces::EndStrokeSearch(const HcrHmmStroke& mark) {
  const int n = ordered_.count;
  // Taken before anything moves, so later shifts do not change which total earns the bonus of 10.
  const int highest = *std::max_element(scores_, scores_ + n + 1);
  for (int p = 0; p <= n; ++p) {
    if (scores_[p] <= 0) continue;
    bool parts = false;
    if (p > 0 && p < n) {
      const int piece = findPiece(ordered_.strokes[p]);
      if (piece < 0) return;
      parts = piece > 0 && pieces_[piece - 1].order == pieces_[piece].order;
    }
    if (!parts) {
      if (scores_[p] == highest) scores_[p] += 10;
      continue;
    }
    const int q = targetFor(p, mark);
    if (q < 0 || q == p || std::abs(scores_[p] - scores_[q]) > 40) continue;
    // From 90 at p and 60 at q, 60 points move and leave 30 and 120. If no other place has points,
    // q takes the rest as well and ends with 150.
    const int moved = std::min(scores_[p], 60);
    scores_[p] -= moved;
    scores_[q] += moved;
    const auto isOther = [&](int i) { return i != p && i != q && scores_[i] > 0; };
    bool others = false;
    for (int i = 0; i <= n; ++i) others |= isOther(i);
    if (!others) {
      scores_[q] += scores_[p];
      scores_[p] = 0;
    }
  }
}

// Where the points of a place inside a written stroke may go; -1 when they stay.
int LatePlaces::targetFor(int place, const HcrHmmStroke& mark) const {
  const HcrHmmStroke* strokes = ordered_.strokes;
  const int n = ordered_.count, core = CoreHeight(rect_);
  const HcrHmmStroke& here = strokes[place];
  const int piece = findPiece(here);
  int first = piece, last = piece;  // of the written stroke
  while (first > 0 && pieces_[first - 1].order == here.order) --first;
  while (last + 1 < pieceCount_ && pieces_[last + 1].order == here.order) ++last;

  // In a stroke of five pieces, the last two search from one place before to four behind, the
  // second searches up to three places back, and the third gives -1. The first does not get here,
  // since no piece of its stroke comes before it.
  int from = place, to = place;
  if (piece + 1 >= last) {
    from = place - 1;
    to = std::min(place + 4, n);
  } else if (piece == first + 1) {
    from = std::max(place - 3, 0);
  } else {
    return -1;
  }

  int right = 0, left = 0xFFFF;
  for (int i = piece; i <= last; ++i) {
    right = std::max<int>(right, pieces_[i].right);
    left = std::min<int>(left, pieces_[i].left);
  }
  // How far the rest of the stroke reaches to the right of the mark or, failing that, to the left
  // of it. With a core height of 20, up to 28 is near enough.
  const int beyond = right > mark.right ? right - mark.right : mark.left - left;
  int target = -1;
  if (beyond > 0 && 2 * (beyond + 2) <= 3 * core) {
    for (int i = from; i <= std::min(to, n - 1); ++i) {
      const HcrHmmStroke& stroke = strokes[i];
      if (stroke.order != here.order || stroke.pointCount >= 12 || 3 * WidthOf(stroke) > 2 * core) continue;
      if (target < 0 || scores_[i] > scores_[target]) target = i;
    }
  }
  if (target >= 0) {
    if (!Has(mark, kSmallMark)) return target;
    if (WidthOf(strokes[target]) >= core) return -1;
    const int crossing = CrossDetection(points_, strokes, n, strokes[target]);
    return crossing >= 0 && crossing != target ? target + 1 : target;
  }
  const int w = WidthOf(here), h = HeightOf(here);
  if (here.pointCount > 10 || w >= core) return -1;
  if (4 * h >= 3 * core && w > 2 && !JudgeStrokeRightDown(points_, here)) return -1;
  // Only the second piece has to equal to place; it sends the points towards the beginning of the
  // stroke, a piece near the end sends them onwards.
  return to == place ? place - 1 : place + 1;
}

// Whether the piece before the place lies mostly over the one it runs into. Of 9 points the last
// is not counted, and 6 of the other 8 are enough, as 18 >= 18; 5 are not.
bool LatePlaces::FixInsertPosLongPoint(int place) const {
  if (place <= 0 || place >= ordered_.count) return false;
  const HcrHmmStroke &before = ordered_.strokes[place - 1], &here = ordered_.strokes[place];
  if (!Continues(points_, before, here)) return false;
  const HmmPoint* p = points_ + before.firstPoint;
  const int inner = before.pointCount - 1;
  const auto over = std::count_if(p, p + inner, [&](HmmPoint q) { return q.x >= here.left && q.x <= here.right; });
  return (over > 3 && 3 * over >= 2 * before.pointCount) || over == inner;
}

// Each step starts from the place that the one before it left, so a place moved to 1 here still
// gets the hook test.
int LatePlaces::FixInsertPos(const HcrHmmStroke& mark, int place, int twin) const {
  const HcrHmmStroke* strokes = ordered_.strokes;
  const int n = ordered_.count;
  if (place > 0 && place < n) {
    const HcrHmmStroke &before = strokes[place - 1], &here = strokes[place];
    if (before.order == here.order && Continues(points_, before, here) &&
        2 * (WidthOf(before) + 1) < CoreHeight(rect_)) {
      place += JudgeStrokeRightDown(points_, here) ? 1 : -1;
    }
  }
  if (place == 1 && n > 1 && Continues(points_, strokes[0], strokes[1]) && WidthOf(strokes[0]) < WidthOf(strokes[1])) {
    // The first piece may be no more than a hook: down, and up again.
    const HmmPoint* p = points_ + strokes[0].firstPoint;
    bool down = false, hook = false;
    for (int i = 1; i < strokes[0].pointCount; ++i) {
      down |= p[i].y > p[i - 1].y;
      hook |= down && p[i].y < p[i - 1].y;
    }
    const HcrHmmStroke& next = strokes[1];
    if (hook && CheckCurveSmooth1(points_ + next.firstPoint, 0, next.pointCount - 1, 45) != kSharpTurn) place = 0;
  }
  if (FixInsertPosLongPoint(place)) --place;
  // Without a twin this is -1, which no place equals, so strokes[twin] is not read then.
  if (place == twin && CentreX(strokes[twin]) < CentreX(mark)) ++place;
  return place;
}
