// Small looks at strokes and their places, which tell marks that were added later from letters.
//
// A record's points are looked up in the ink; its box may be the union of several. Records that were cut from one
// written stroke have the same order and follow one another.
#pragma once

#include "handwriting/hmm/line/stroke_records.h"

inline int CoreHeight(const HcrLineRect& rect) { return rect.baseLine - rect.upperLine; }
inline int CoreMiddle(const HcrLineRect& rect) { return (rect.upperLine + rect.baseLine) / 2; }
inline bool LiesAboveMiddle(const HcrHmmStroke& stroke, const HcrLineRect& rect) {
  return stroke.bottom < CoreMiddle(rect);
}
inline int CentreX(const HcrHmmStroke& stroke) { return (stroke.left + stroke.right) / 2; }
inline int SizeOf(const HcrHmmStroke& stroke) { return std::max(WidthOf(stroke), HeightOf(stroke)); }
inline HmmPoint FirstOf(const HmmPoint* points, const HcrHmmStroke& stroke) { return points[stroke.firstPoint]; }
inline HmmPoint LastOf(const HmmPoint* points, const HcrHmmStroke& stroke) {
  return points[stroke.firstPoint + stroke.pointCount - 1];
}
// Whether b begins where a ends: one movement of the pen.
inline bool Continues(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b) {
  return LastOf(points, a) == FirstOf(points, b);
}
// Whether the boxes' areas differ by less than this factor.
bool AreAlikeInArea(const HcrHmmStroke& a, const HcrHmmStroke& b, int factor);
// Takes in the box of another stroke.
void ExtendBox(const HcrHmmStroke& other, HcrHmmStroke* stroke);

// Whether stroke a passes through the middle of b's box, which is made an eighth wider or narrower on each side, or
// by any width.
bool TwoStrokeCross(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b);
bool StrokeCrossDec(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b);
bool PassesThrough(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b, int widening);
// The first of the strokes that passes through the box; -1 without one. Those that start right of it end the search.
int CrossDetection(const HmmPoint* points, const HcrHmmStroke* strokes, int count, const HcrHmmStroke& box);

// Whether strokes `index` and `index + 1` are a pair of dots over an earlier stroke.
bool TwoPointDetc(const HmmPoint* points, const HcrHmmStroke* strokes, int index, int count, const HcrLineRect& rect);
// By how much a stroke that is out of order overlaps the first stroke in its way; 0 for any other stroke.
int IsStrOvlp(const HcrHmmStroke* strokes, int count, int index);

// Whether the pen comes back to where it was.
bool LoopDetection(const HmmPoint* points, const HcrHmmStroke& stroke);
// Whether piece i, which goes on from the piece before, is a wide bow below the mark.
bool CurveDec(const HmmPoint* points, const HcrHmmStroke* pieces, const HcrLineRect& rect, int i,
              const HcrHmmStroke& mark);
// A dot that is long enough to be a stroke.
bool IsLongPoint(const HcrHmmStroke& stroke, const HcrLineRect& rect);
inline bool IsDot(const HcrHmmStroke& stroke, const HcrLineRect& rect) {
  return Has(stroke, kSmallMark) && !IsLongPoint(stroke, rect);
}
// Whether the stroke mostly runs down to the right.
bool JudgeStrokeRightDown(const HmmPoint* points, const HcrHmmStroke& stroke);
