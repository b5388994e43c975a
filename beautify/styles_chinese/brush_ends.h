// How the Chinese brush begins and ends its strokes: what more than one renderer draws.
//
// Nearly every rounded end is the same construction. Each side is given up half-way between its inner point and a
// corner, and the run across the end is drawn towards the two corners. Only the corners differ: the old ends of the
// sides give a square end, the end of the centre curve a slanted or a narrower one.
#pragma once

#include "beautify/engine/renderers/services.h"

namespace cb {

// Coordinates as a vector and back, for sums that are truncated only once.
template <typename Real = double>
constexpr Vector<Real> position(CbPoint p) {
  return {Real(p.x), Real(p.y)};
}
template <typename Real>
constexpr CbPoint pixel(Vector<Real> v) {
  return toPoint(v.x, v.y);
}

// The second half of a renderer: shapes the sides of the frame, which lie in the record, and returns `finish`.
using StrokeShape = int(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out);

// The first half: refuses other types of strokes with -1, lays the sides into the record, and draws a stroke that is
// shorter than twice its width as a dot of its family.
int drawStroke(CbStrokeType type, CbRenderer dot, StrokeShape shape, CbSegment* segment, int penWidth,
               CbRendererOutput* out);

inline bool isMain(const CbSegment& segment) { return segment.flags & kCbMain; }

// Draws a rounded end into the first piece of its run.
void roundStart(CbPoint lowerCorner, CbPoint upperCorner, CbRendererOutput* out);
void roundEnd(CbPoint upperCorner, CbPoint lowerCorner, CbRendererOutput* out);

// The lower side runs to the end of the upper one: the stroke ends in a point.
void closedEnd(CbRendererOutput* out);

// The same with a belly: the lower side swells to the right first.
void belliedEnd(double swell, CbRendererOutput* out);

// The upper side swells, and the end is drawn towards `lowerCorner`: steep right-falling strokes. Nothing changes when
// the upper side ends on the centre line.
void widenedEnd(const SideFrame& frame, CbPoint lowerCorner, CbRendererOutput* out);

// The start of short horizontal strokes runs diagonally, from `low` below the lower side to `high` above `start`, where
// the upper side began, and on by `more`. Returns the pieces.
int slantedStart(CbPoint start, double low, double high, double more, CbRendererOutput* out);
// Their end: a small step, up and down by one of so many `parts` of the half-width. Returns the pieces.
int steppedEnd(const SideFrame& frame, double parts, CbRendererOutput* out);

// The start of a hook: hangs below the sides' starts.
CbBezier saggingStart(const SideFrame& frame, const CbRendererOutput& out);
// A hook on the outside of a character.
int shapeHook(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out);

// How steeply a stroke falls: the cosine between its chord and straight down. Without a chord it is no number, and
// every comparison fails.
double fall(const SideFrame& frame);

// The part of its sides that a shaped end takes: two pens, measured in the stroke's length, or half of a stroke that is
// too short for that. `endShareOrHalf` takes the half for a pen without width, too.
double endShare(const SideFrame& frame);
double endShareOrHalf(const SideFrame& frame);

}  // namespace cb
