// Joins the outlines of two consecutive segments of a stroke.
//
// An outline is the run of Beziers that the style table's renderer left: the start run, the upper side, the end run,
// and last the lower side from the segment's end back to its start. The upper side stands at the index that the top
// four bits of the segment's flags tell.
//
// A joint cuts the sides of both outlines near the shared end and bridges the gaps with two Beziers: joint 0 from A's
// upper side to B's, joint 1 from B's lower side back to A's.
#pragma once

#include "beautify/engine/records/types.h"

constexpr int CbUpperSideIndex(const CbSegment& s) { return s.flags >> 12; }

using CbJointOperation = int16_t(CbBezier* outlineA, CbBezier* outlineB, int countA, int countB, const CbSegment* segA,
                                 const CbSegment* segB, CbBezier joint[2], double widthThird);

// The joint follows a curve fitted through the centre line round the shared end. Where the stroke turns back by more
// than 120 degrees the other operation does it. `widthThird` is a third of the pen width.
CbJointOperation CalJointContour_new;
// Cuts only what overlaps, by a fixed length, and bridges along the tangents of the sides.
CbJointOperation CalJointContour;

int IsSharpCornerBetweenStrokeSegment(const CbSegment* segA, const CbSegment* segB);

// Which part of two centre curves a joint takes: A's after `ratioA`, B's before `ratioB`. The second also fits a curve
// through these parts; it returns 1, without the curve, when the pool is full.
void CalJointRegionRatio(float* ratioA, float* ratioB, const CbBezier& centreA, const CbBezier& centreB);
int CalJointRegionRatioFromStrokes(float* ratioA, float* ratioB, CbBezier* reference, const CbBezier& centreA,
                                   const CbBezier& centreB);

// Lays the shape of `reference` between two points and turns its arms into the given unit directions.
void DeformCubicBezier(CbBezier* out, const CbBezier& reference, CbPoint start, CbPoint end, float d0x, float d0y,
                       float d1x, float d1y);
// Takes the loop out of a curve whose arms cross.
void RemoveXShapeBezier(CbBezier* bezier);
