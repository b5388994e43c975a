/*
 * Finds places where strokes can be cut and lists them as signed boundaries beside the ink.
 * Without a late stroke, ink and records are copied unchanged and ListBounds writes the boundaries
 * directly. With one, the cuts are split into kept and rejected: the strokes are really parted at
 * the kept ones, ReorderDelayedStrokes arranges the pieces, and Joiner puts together again those
 * that still follow on. Rejected cuts don't part the ink; Joiner finds them by their coordinates
 * and only notes a boundary.
 */
#include "handwriting/hmm/line/over_segment.h"

#include <algorithm>

#include "handwriting/hmm/line/cut_filter.h"
#include "handwriting/hmm/line/cut_list.h"
#include "handwriting/hmm/line/late_strokes.h"

namespace {

bool AddBound(int position, HmmSegments* out) {
  if (out->boundCount == kMaxBounds) return false;
  out->bounds[out->boundCount++] = static_cast<int16_t>(position);
  return true;
}

// One place may be cut twice.
bool AddBoundOnce(int position, HmmSegments* out) {
  // Only the entry before is compared, and without its sign: after -12, a 12 is not added and the
  // negative entry stays.
  const bool isKnown = out->boundCount && std::abs(out->bounds[out->boundCount - 1]) == std::abs(position);
  return isKnown || AddBound(position, out);
}

// Without late marks the ink stays as it is.
bool ListBounds(const HcrHmmStroke* strokes, int strokeCount, const HmmCutList& cuts, HmmSegments* out) {
  // One pointer runs through the cuts, so they have to be sorted by stroke. A first stroke of 10
  // points, cut at point 4 and followed by another stroke, gives -4, 9 and 10: the cut, the
  // stroke's last point and the next one's first.
  const HmmCutCand* cut = cuts.cuts;
  const HmmCutCand* end = cut + cuts.count;
  int position = 0;  // of the stroke's first point
  for (int s = 0; s < strokeCount; ++s) {
    for (; cut < end && cut->stroke == s; ++cut) {
      if (!AddBound(-(position + cut->point), out)) return false;
    }
    position += strokes[s].pointCount;
    if (!AddBound(position - 1, out) || (s + 1 < strokeCount && !AddBound(position, out))) return false;
  }
  return true;
}

// Strokes cut into pieces: a cut point ends one and begins the next.
struct Pieces {
  HcrHmmStroke* strokes;  // kMaxPieces
  HmmPoint* points;
  int count = 0, pointCount = 0;

  bool add(const HmmPoint* ink, const HcrHmmStroke& stroke, int first, int last) {
    if (count == kMaxPieces) return false;
    HcrHmmStroke& piece = strokes[count++];
    piece = stroke;
    // The record began as a copy of the whole stroke's, so the source stroke stays known; the
    // measures and the places below become the piece's own. sourceOffset keeps where the piece
    // began in its stroke.
    MeasureStroke(ink + stroke.firstPoint + first, last - first + 1, &piece);
    std::copy_n(ink + stroke.firstPoint + first, piece.pointCount, points + pointCount);
    piece.firstPoint = static_cast<uint16_t>(pointCount);
    piece.sourceOffset = static_cast<uint16_t>(first);
    pointCount += piece.pointCount;
    points[pointCount++] = kStrokeEnd;
    return true;
  }
};

bool CutAtKept(const HmmPoint* points, const HcrHmmStroke* strokes, int strokeCount, const HmmCutList& kept,
               Pieces* pieces) {
  const HmmCutCand* cut = kept.cuts;
  const HmmCutCand* end = cut + kept.count;
  for (int s = 0; s < strokeCount; ++s) {
    // A cut point goes into both neighbours: 12 points cut at 4 and 9 give 0 to 4, 4 to 9 and 9 to
    // 11, which is 14 points.
    int first = 0;
    for (; cut < end && cut->stroke == s; ++cut) {
      if (!pieces->add(points, strokes[s], first, cut->point)) return false;
      first = cut->point;
    }
    if (!pieces->add(points, strokes[s], first, strokes[s].pointCount - 1)) return false;
  }
  pieces->points[pieces->pointCount++] = kInkEnd;
  return true;
}

// Joins the pieces again where the next one goes on, and notes every cut.
class Joiner {
 public:
  Joiner(const HmmCutList& rejected, HmmSegments* out) : rejected_(rejected), out_(*out) {}

  bool run(const Pieces& pieces) {
    const HmmPoint* ink = pieces.points;
    int pieceCount = pieces.count;
    for (int i = 0; i < pieces.count; ++i) {
      const HcrHmmStroke& piece = pieces.strokes[i];
      if (!open_) begin(piece);
      const HmmPoint* p = ink + piece.firstPoint;
      const int last = piece.pointCount - 1;
      // Tested on the new order: if another stroke's piece now stands between two halves, the
      // first half is finished and the shared point is written again at the start of a later
      // stroke.
      const bool goesOn = i + 1 < pieces.count && pieces.strokes[i + 1].sourceStroke == piece.sourceStroke &&
                          ink[pieces.strokes[i + 1].firstPoint] == p[last];
      for (int k = 0; k <= last; ++k) {
        if (isRejected(p[k])) {
          // Rejected cuts count as pieces too, so kMaxPieces limits both together.
          if (++pieceCount > kMaxPieces || !AddBoundOnce(-position_, &out_)) return false;
        }
        if (k == last && goesOn) break;  // the next piece begins with this point
        if (!add(p[k])) return false;
        ++position_;
      }
      if (!(goesOn ? AddBoundOnce(-position_, &out_) : finish())) return false;
    }
    return add(kInkEnd);
  }

 private:
  // By its coordinates, so a place that the pen passes again is cut again.
  bool isRejected(HmmPoint point) const {
    return std::any_of(rejected_.cuts, rejected_.cuts + rejected_.count,
                       [point](const HmmCutCand& cut) { return cut.at == point; });
  }
  bool add(HmmPoint point) {
    if (out_.count == out_.capacity) return false;
    out_.points[out_.count++] = point;
    return true;
  }
  void begin(const HcrHmmStroke& piece) {
    HcrHmmStroke& stroke = out_.strokes[out_.strokeCount];
    // A joined stroke takes its record from its first piece; finish() measures it anew over all of
    // its points.
    stroke = piece;
    stroke.order = static_cast<uint16_t>(out_.strokeCount);
    stroke.firstPoint = static_cast<uint16_t>(out_.count);
    open_ = true;
  }
  bool finish() {
    HcrHmmStroke& stroke = out_.strokes[out_.strokeCount++];
    MeasureStroke(out_.points + stroke.firstPoint, out_.count - stroke.firstPoint, &stroke);
    open_ = false;
    return add(kStrokeEnd) && AddBoundOnce(position_, &out_);
  }

  const HmmCutList& rejected_;
  HmmSegments& out_;
  int position_ = 0;
  bool open_ = false;
};

bool HasLateStroke(const HcrHmmStroke* strokes, int count) {
  return std::any_of(strokes, strokes + count, [](const HcrHmmStroke& stroke) { return Has(stroke, kLate); });
}

}  // namespace

bool HmmOverSeg(const HmmPoint* points, int count, const HcrHmmStroke* strokes, int strokeCount,
                const HcrLineRect& rect, HwrMemStack* scratch, HmmSegments* out) {
  out->count = out->strokeCount = out->boundCount = 0;
  HmmCutList found;
  FindCutCands(points, strokes, strokeCount, &found);
  if (!HasLateStroke(strokes, strokeCount)) {
    DropUselessCuts(strokes, &found);
    if (count > out->capacity) return false;
    std::copy_n(points, count, out->points);
    std::copy_n(strokes, strokeCount, out->strokes);
    out->count = count;
    out->strokeCount = strokeCount;
    return ListBounds(strokes, strokeCount, found, out);
  }

  // Copied before useless cuts are dropped, so FilterCuts sees the full list.
  HmmCutList kept = found;
  FilterCuts(points, strokes, rect, &kept);
  DropUselessCuts(strokes, &kept);
  DropUselessCuts(strokes, &found);
  // This leaves only the rejected cuts in found; Joiner notes a kept one by itself at the seam
  // between two pieces.
  DeleteCutsIf(&found, [&kept](const HmmCutCand& cut) {
    return std::any_of(kept.cuts, kept.cuts + kept.count, [&cut](const HmmCutCand& other) {
      return other.stroke == cut.stroke && other.point == cut.point;
    });
  });

  HwrScratch cutting(scratch, kMaxPieces * sizeof(HcrHmmStroke));
  // Each cut costs two more pairs, the repeated point and a pen lift.
  HwrScratch ink(scratch, (static_cast<uint32_t>(count) + 2 * kMaxCuts) * sizeof(HmmPoint));
  if (!cutting || !ink) return false;
  Pieces pieces{cutting.as<HcrHmmStroke>(), ink.as<HmmPoint>()};
  return CutAtKept(points, strokes, strokeCount, kept, &pieces) &&
         ReorderDelayedStrokes(pieces.points, pieces.pointCount, pieces.strokes, pieces.count, rect, scratch) &&
         Joiner(found, out).run(pieces);
}
