// Analyses closed contours and joins two that overlap.
//
// A contour is a run of Beziers closed by (0xFFFF, 0). Indices count points: Bezier j begins at point 4j. Only contours
// that both run counter-clockwise are merged; splitting curves where they cross each other is left to the caller.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/geometry/beziers.h"

// Places of a contour's outermost points.
struct CbExtremes {
  uint32_t left, right, top, bottom;
};
CbExtremes GetLRBTMostPointIndex(const CbPoint* contour);
void GetLRBTBezierIndex(CbExtremes* extremes);  // from the points to the Beziers they belong to
void GetReasonableMostPointIdx(uint32_t* out, const CbExtremes& extremes);
// Beziers from the first one with the smallest x to the end, of n - 1 in all; -1 without any.
int GetLeftMostCPIdxInContour(const CbPoint* contour, int n);
// 1 for a contour that runs counter-clockwise with y upwards, else 2; 1 when all outermost points are the first one.
int GetLoopOrderOfContour(const CbExtremes& extremes, const CbPoint* contour);
// Returns 0 and the index of the Bezier that starts at the point, 1 when none does.
int IsInterpolatingPoint(uint32_t* index, CbPoint point, const CbPoint* contour);
int IsOverlapOfBoundingBox(const CbBox& a, const CbBox& b);

// Where the lines A and B cross: the point of A nearest to there; the middle of all four points for parallel lines.
void CalInterpolatePoint(CbPoint* out, CbPoint a0, CbPoint a1, CbPoint b0, CbPoint b1);
// 1 and the crossing when the lines cross or touch, else 0.
int IsInterpolateOfTwoLine(CbPoint* out, CbPoint a0, CbPoint a1, CbPoint b0, CbPoint b1);
// Cut a line of n points where it first, or last, crosses B, and return how many points are left.
int RemoveTailPartOfLinesByInterpolatedLine(CbPoint* line, int n, CbPoint b0, CbPoint b1);
int RemoveHeadPartOfLinesByInterpolatedLine(CbPoint* line, int n, CbPoint b0, CbPoint b1);
// Makes one straight line of two consecutive curves whose control polygons cross.
void RemoveBezierOverlapPart(CbBezier* a, CbBezier* b);

void CopyBezier(CbBezier* to, const CbBezier& from);
void AddBezier(CbPoint* list, uint32_t* points, const CbBezier& bezier);
// Cuts each curve into pieces about ten pixels long.
void ResamplingContour(CbPoint* out, uint32_t* count, const CbPoint* points, int n);
// Turns a contour, and a flag for each of its points, so that point `index` comes first.
void ReorderContourBeginWithIdx(uint32_t index, CbPoint* contour, uint8_t* flags);

// Walks along contour A and goes over to the other one wherever that has a curve starting at the same point.
void MergeTwoContours_CCW_CCW(CbPoint* out, uint32_t* points, const CbPoint* a, const CbPoint* b, const uint8_t* flagsA,
                              const uint8_t* flagsB);
// Starts both contours at their leftmost curve and merges them. Returns 1, and writes nothing, unless both run
// counter-clockwise.
int MergeTwoContours(CbPoint* out, uint32_t* points, CbPoint* a, CbPoint* b, uint8_t* flagsA, uint8_t* flagsB);
