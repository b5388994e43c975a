// Replaces strokes by smooth curves that follow the pen, without any brush: the smoothing mode.
//
// A stroke is fitted with one cubic Bezier; where that misses the points by too much the stroke is split, and both
// parts are fitted with one tangent at the split.
#pragma once

#include "beautify/engine/geometry/beziers.h"

// Fits each stroke that has an end and writes the curves as a contour list: `bytes` long, at most `kCbResultSize`.
// Returns 0; 2 without pool memory; `kCbSegmentsFull` when the curves outgrow the list.
int FitCurveEx(uint16_t* out, uint32_t* bytes, float tolerance, const CbPoint* points, int n);

// One stroke to fit, and what to note on the way.
struct CbStrokeFit {
  uint16_t* out;
  uint32_t* bytes;
  CbPoint* points;
  int last;                    // index of the stroke's last point
  float tolerance;             // in pixels, squared where it is compared with an error
  float length;                // of the stroke
  uint16_t* breaks = nullptr;  // where it was split, with their count; or both null
  uint16_t* breakCount = nullptr;
  bool snap = false;          // move the points onto the curves
  int minSplit = 0;           // don't split within so many points
  bool freeTangents = false;  // least squares alone decides the tangents
};
// Fits the points `first` to `last` of the stroke. The tangents point into the range. False when the list is full.
bool FitCurveRecursive(const CbStrokeFit& stroke, int first, int last, Vector2f startTangent, Vector2f endTangent);
// Fits the whole stroke and notes both its ends, too.
bool FitStroke(const CbStrokeFit& stroke);
// Adds an index to the breaks, if there are any.
void NoteBreak(uint16_t* breaks, uint16_t* count, int index);

// Strokes that keep their points: at most four, close together. The entries are the points and the mark.
bool IsTinyStroke(int length, int entries);

// The tolerance for a stroke of so many pixels: short strokes are followed more closely.
float StrokeTolerance(float tolerance, int length);

// Tangents at the ends of a stroke, over ten points.
void CalStartTangent(Vector2f* tangent, const CbPoint* points, int last);
void CalEndTangent(Vector2f* tangent, const CbPoint* points, int last);
// Tangents of both sides of a split. Returns 1 at a corner, which keeps one for each side.
int CalSplitTangents(Vector2f* left, Vector2f* right, const CbPoint* points, int split, int strokeLast);

float Modu(float x, float y);
// Scales a vector to a length; one too short to have a direction stays as it is.
void ReScale2f(Vector2f* out, float x, float y, float length);
