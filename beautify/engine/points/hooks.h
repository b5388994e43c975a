// Cuts off the little hooks that a pen leaves where it touches down and lifts off, and offers other work on raw ink.
//
// Nothing here depends on the pixel density: distances are in units of the ink. `words` counts 16-bit words, two for
// each point.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/geometry/beziers.h"

// Copies the ink without its hooks and closes a stroke for each mark. `out` has room for one pair more than the ink,
// which may lack its last mark. Returns 0, or `kCbPointsFull` when the list would outgrow its count.
int CbeRemoveHookAtHeadAndTail(const CbPoint* points, int n, CbPoint* out, uint16_t* outCount);

// Trims one stroke in place and returns how many points it has left. A hook lies within `reach` of an end.
int removeHook(CbPoint* stroke, int words, int reach);
// Points of a stroke from its start, or legs from its end, until the way is at least `length` long; all its points when
// it is shorter.
int getPointNumLongerThanBefore(const CbPoint* stroke, int n, int length);
int getPointNumLongerThanAfter(const CbPoint* stroke, int n, int length);
// The corner of a hook among the first, or the last, k points; -1 without one.
int checkHeadHook(const CbPoint* stroke, int words, int k);
int checkTailHook(const CbPoint* stroke, int words, int k);

// Length of the way through the points, each leg truncated.
int GetTotalLength(const CbPoint* stroke, int n);
// The distance of c from the line a-b times the length of a-b.
float calPointDistanceToLine(float ax, float ay, float bx, float by, float cx, float cy);
// Closes the gap that the points `from` to `to` leave, both included. The caller keeps the count.
void RemoveElementAt(CbPoint* points, int from, int to, int n);
// The index of the first mark from i on; n without one.
int GetNxtPrefixFlagIdx(const CbPoint* points, int n, int i);

// Fill gaps with straight runs of points; see resample.h for what they keep. `out` has room for
// `kCbMaxPoints`; the third argument is not used.
int InterpolatePointsDirect(const CbPoint* points, int n, int, CbPoint* out, uint16_t* outCount);
void InterpolateStrokeDirect(const CbPoint* stroke, int n, uint16_t drop, uint16_t step, CbPoint* out, uint16_t* count);
// The same, of ink twice as large when `scale` is above 0; it tells the size that was used. Returns 1, with nothing
// written and the scale 1, when there is no memory to enlarge the ink.
int PreProc2(const CbPoint* points, int n, int, float* scale, CbPoint* out, uint16_t* outCount);
// Scales n pairs, marks aside, and closes the list with a pair that `count` leaves out.
void ScalePointList(const CbPoint* points, int n, double scale, CbPoint* out, uint16_t* count);

// Of a control polygon: the turns at its inner points in radians, the lengths of its legs, and the unit vectors halfway
// between the directions of neighbouring legs. Its coordinates are signed.
void GetRotateAngleAndLengthOfBezier(float turn[2], float length[3], Vector2f bisector[2], const CbBezier& polygon);
// Leads a stroke that ends where it began on by one more point, for which there must be room. Strokes of other shapes
// stay as they are. `width` is the pen's.
void AddExtraPoints(CbPoint* stroke, int words, int* outWords, int width);
