// Writers of the contour list: cubic Beziers and marks as 16-bit words.
//
// `position` is how many bytes the list has; each writer appends there and moves it on. The caller sees to the room.
//
// This room makes and changes such lists without a brush: smoothing.h fits curves to strokes, offset.h draws a second
// contour beside each. The contours of the brush come from joints/stroke_contours.h. Beside the way: refit.h,
// flatten.h, merge.h.
#pragma once

#include <cstdint>

#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/status.h"

constexpr uint32_t kCbBezierBytes = 16;
constexpr uint32_t kCbMarkBytes = 4;

// Whether a list of `kCbResultSize` takes one more Bezier and the two marks that close it.
constexpr bool HasRoomForBezier(uint32_t position) {
  return position + kCbBezierBytes + 2 * kCbMarkBytes <= kCbResultSize;
}

void AddBezier(uint16_t* list, uint32_t* position, const CbBezier& bezier);
void AddFloatBezier(uint16_t* list, uint32_t* position, const CbFloatBezier& bezier);
void Add0xFFFF0000(uint16_t* list, uint32_t* position);  // closes a contour
void Add0xFFFFFFFF(uint16_t* list, uint32_t* position);  // ends the list

// A straight Bezier from p, 20 long along a unit direction; and one across it, with p in the middle.
void CreateLineShapeBezier(uint16_t* list, uint32_t* position, CbPoint p, float dx, float dy);
void CreateCrossShapeBezier(uint16_t* list, uint32_t* position, CbPoint p, float dx, float dy);

// A stroke of one to four points as one Bezier. The range [first, last) has the stroke's mark at its end; any other
// length writes nothing.
void GenerateSingleBezier(uint16_t* list, uint32_t* position, const CbPoint* points, int count, int first, int last);

// The index after the next stroke's end from `start` on; `start` itself when no stroke ends before n.
void GetNextStroke(const CbPoint* points, uint32_t n, uint32_t start, uint32_t* end);

// Moves the points between `first` and `last` onto the curve, each to its parameter; u[0] belongs to `first`.
void SmoothPointsByCubicBezierWidthRatio(CbPoint* points, int first, int last, const CbFloatBezier& bezier,
                                         const float* u);
