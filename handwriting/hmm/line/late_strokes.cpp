/*
 * Moves late marks into the order of the letters and rewrites pieces and ink to match.
 * ReorderDelayedStrokes first has the late flags checked again and stops early when none are left.
 * Reordering then lists the ordinary pieces in their written order, gathers late ones into groups
 * and inserts each group into the same list, so later marks see the earlier ones. Only when that
 * has succeeded are the points copied aside and written back; a failure leaves the ink unchanged,
 * though late flags may already be cleared.
 */
#include "handwriting/hmm/line/late_strokes.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/line/late_places.h"
#include "handwriting/hmm/line/late_tests.h"

// place runs from 0 to count. The tail is moved from its end because source and target overlap.
bool StrokeList::insert(const HcrHmmStroke& stroke, int place) {
  if (count == kMaxPieces) return false;
  std::move_backward(strokes + place, strokes + count, strokes + count + 1);
  strokes[place] = stroke;
  ++count;
  return true;
}

namespace {

// A group holds only late pieces that follow one another, and the loop skips what it has inserted.
// So each piece enters the list exactly once, and a full run ends with pieceCount entries.
class Reordering {
 public:
  Reordering(const HmmPoint* points, HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect, StrokeList* ordered)
      : points_(points), pieces_(pieces), pieceCount_(pieceCount), rect_(rect), ordered_(*ordered) {}

  bool run() {
    for (int s = 0; s < pieceCount_; ++s) {
      if (!Has(pieces_[s], kLate) && !ordered_.insert(pieces_[s], ordered_.count)) return false;
    }
    LatePlaces places(points_, pieces_, pieceCount_, rect_, ordered_);
    for (int s = 0; s < pieceCount_; ++s) {
      if (!Has(pieces_[s], kLate)) continue;
      const int size = SuccPointDetec(s);
      // CombineSuccPoints widens this piece in place for the searches. The copy is put back before
      // the insertion, so the list gets each piece with its own box.
      const HcrHmmStroke own = pieces_[s];
      CombineSuccPoints(s, size);
      const int special = SpecialProcess(s), place = special < 0 ? places.find(s, size) : special;
      pieces_[s] = own;
      const int placed = special < 0 ? size : 1;  // the others behind a special one come up by themselves
      if (!insertGroup(s, placed, place)) return false;
      s += placed - 1;
    }
    return true;
  }

 private:
  bool isLate(int s) const { return Has(pieces_[s], kLate); }

  // How many pieces from s on are one mark.
  int SuccPointDetec(int s) const {
    int size = 1;
    if (IsDot(pieces_[s], rect_)) {
      size = dotsFrom(s);
    } else if (LiesAboveMiddle(pieces_[s], rect_)) {
      size = joinedFrom(s);
    }
    // Leaning strokes need not lie above the middle, so a piece that stayed alone is still tried
    // as an accent.
    return size < 2 ? accentFrom(s) : size;
  }

  int dotsFrom(int s) const {
    const HcrHmmStroke& first = pieces_[s];
    int size = 1;
    for (int i = s + 1; i < pieceCount_; ++i) {
      const HcrHmmStroke& next = pieces_[i];
      // Measured against the first dot and not the previous one, so a row of dots cannot creep
      // along the line as one mark.
      if (!isLate(i) || !IsDot(next, rect_) || std::abs(CentreX(next) - CentreX(first)) > CoreHeight(rect_) ||
          !AreAlikeInArea(next, first, 15) || areParted(first, next)) {
        break;
      }
      const int a = SizeOf(first), b = SizeOf(next), larger = std::max(a, b);
      if (next.left >= first.left || larger <= 6 * std::min(a, b) || 2 * (first.left - next.left) <= larger) ++size;
    }
    return size;
  }

  // Whether a stroke passes between two dots.
  bool areParted(const HcrHmmStroke& a, const HcrHmmStroke& b) const {
    HcrHmmStroke both = a;
    ExtendBox(b, &both);
    return std::any_of(ordered_.strokes, ordered_.strokes + ordered_.count,
                       [&](const HcrHmmStroke& stroke) { return StrokeCrossDec(points_, stroke, both); });
  }

  int joinedFrom(int s) const {
    int end = s + 1;
    while (end < pieceCount_ && isLate(end) && LiesAboveMiddle(pieces_[end], rect_) &&
           Continues(points_, pieces_[end - 1], pieces_[end]) && !goesToAnotherLetter(end)) {
      ++end;
    }
    return end - s;
  }

  // A bar may cross several letters; it ends where it drops from one to the next.
  bool goesToAnotherLetter(int i) const {
    const HcrHmmStroke &before = pieces_[i - 1], &here = pieces_[i];
    // These are positions in the growing list, where marks inserted earlier count as strokes, too.
    const int a = CrossDetection(points_, ordered_.strokes, ordered_.count, before);
    const int b = CrossDetection(points_, ordered_.strokes, ordered_.count, here);
    if (a < 0 || b < 0 || a == b) return false;
    const auto [low, high] = std::minmax(a, b);
    // The height that the bar has to stay above: the start of the later letter when the two are
    // neighbours, otherwise the middle of what lies between. For positions 2 and 5 that is the box
    // around 3 and 4.
    int height = FirstOf(points_, ordered_.strokes[high]).y;
    if (high - low > 1) {
      HcrHmmStroke between = ordered_.strokes[low + 1];
      for (int k = low + 2; k < high; ++k) ExtendBox(ordered_.strokes[k], &between);
      height = (between.top + between.bottom) / 2;
    }
    const int middle = (std::min(before.top, here.top) + std::max(before.bottom, here.bottom)) / 2;
    return middle < height && std::abs(here.top - ordered_.strokes[b].top) > 2;
  }

  // Two strokes that lean towards each other.
  int accentFrom(int s) const {
    const HcrHmmStroke& first = pieces_[s];
    const auto slope = [this](const HcrHmmStroke& piece) {  // 1 for the rising diagonal, -1 for the other
      const HmmPoint from = FirstOf(points_, piece), to = LastOf(points_, piece);
      // y grows downwards: from (0, 10) to (8, 2) gives 8 * -8 = -64, the rising diagonal. Drawn
      // the other way both factors change sign, so the direction of the pen does not matter. A
      // level or upright stroke gives 0 and starts no accent.
      const int product = (to.x - from.x) * (to.y - from.y);
      return product < 0 ? 1 : product > 0 ? -1 : 0;
    };
    if (SizeOf(first) < 5 || slope(first) == 0) return 1;
    int end = s + 1;
    while (end < pieceCount_ && isLate(end) && SizeOf(pieces_[end]) >= 5 && slope(pieces_[end]) == -slope(first) &&
           4 * std::abs(CentreX(pieces_[end]) - CentreX(first)) <= CoreHeight(rect_)) {
      ++end;
    }
    return end - s;
  }

  // Only the box grows; points, order and flags remain those of the first piece.
  void CombineSuccPoints(int s, int size) {
    for (int i = 1; i < size; ++i) ExtendBox(pieces_[s + i], &pieces_[s]);
  }

  // The end of a late stroke stays behind its beginning, unless it crosses a letter of its own. -1 for any other piece.
  int SpecialProcess(int s) const {
    const HcrHmmStroke& piece = pieces_[s];
    if (s == 0 || pieces_[s - 1].order != piece.order || !isLate(s - 1)) return -1;
    if (s + 1 < pieceCount_ && pieces_[s + 1].order == piece.order) return -1;
    int place = -1;
    for (int i = 0; i < ordered_.count; ++i) {
      const HcrHmmStroke& stroke = ordered_.strokes[i];
      // The box is narrowed by a tenth of its width on each side, so a width of 35 loses 3 twice.
      // The loop goes on after the place is found, because one crossing anywhere sends the piece
      // to the ordinary search.
      if (PassesThrough(points_, stroke, piece, -static_cast<int>(0.1 * WidthOf(piece)))) return -1;
      if (stroke.order == piece.order && stroke.firstPoint == pieces_[s - 1].firstPoint) place = i + 1;
    }
    return place;
  }

  // The sum of both edges stands for the centre without rounding. When at least half of the other
  // pieces lie left of the first, the group goes in backwards: with three pieces and one on the
  // left, 2 < 2 fails and the order is reversed.
  bool insertGroup(int s, int size, int place) {
    int left = 0;
    for (int i = 1; i < size; ++i) {
      left += pieces_[s + i].left + pieces_[s + i].right < pieces_[s].left + pieces_[s].right;
    }
    const bool inOrder = 2 * left < size - 1 || size == 1;
    for (int i = 0; i < size; ++i) {
      if (!ordered_.insert(pieces_[inOrder ? s + i : s + size - 1 - i], place + i)) return false;
    }
    return true;
  }

  const HmmPoint* points_;
  HcrHmmStroke* pieces_;
  int pieceCount_;
  const HcrLineRect& rect_;
  StrokeList& ordered_;
};

}  // namespace

bool ReorderDelayedStrokes(HmmPoint* points, int count, HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect,
                           HwrMemStack* scratch) {
  ResureDelayStroke(points, pieces, pieceCount, rect);
  if (std::none_of(pieces, pieces + pieceCount, [](const HcrHmmStroke& piece) { return Has(piece, kLate); })) {
    return true;
  }
  HwrScratch ordering(scratch, sizeof(StrokeList));
  HwrScratch written(scratch, static_cast<uint32_t>(count) * sizeof(HmmPoint));
  if (!ordering || !written) return false;
  StrokeList& ordered = *ordering.as<StrokeList>();
  ordered.count = 0;
  if (!Reordering(points, pieces, pieceCount, rect, &ordered).run()) return false;

  // The listed pieces still refer to positions in the old ink, so it is read from a copy while
  // points is overwritten.
  std::copy_n(points, count, written.as<HmmPoint>());
  HmmPoint* out = points;
  // Each piece becomes a stroke of its own, numbered by its place in the list and closed by its
  // own end marker. Flags are kept, kLate included.
  for (int i = 0; i < ordered.count; ++i) {
    const HcrHmmStroke& stroke = ordered.strokes[i];
    pieces[i] = stroke;
    pieces[i].order = static_cast<uint16_t>(i);
    pieces[i].firstPoint = static_cast<uint16_t>(out - points);
    out = std::copy_n(written.as<HmmPoint>() + stroke.firstPoint, stroke.pointCount, out);
    *out++ = kStrokeEnd;
  }
  *out = kInkEnd;
  return true;
}
