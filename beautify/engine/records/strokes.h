// Walks the strokes of a point list.
//
// The list may come from outside without its last mark: a run that reaches the end of the list ends there.
//
//   for (CbStroke s = NextStroke(points, n, 0); s; s = NextStroke(points, n, s.next)) use(points + s.first, s.count);
#pragma once

#include "beautify/engine/records/types.h"

struct CbStroke {
  int first = 0;  // index of the first point
  int count = 0;  // its points, the mark not counted
  int next = 0;   // index after the mark

  explicit operator bool() const { return count > 0; }
};

constexpr bool IsMark(CbPoint p) { return p.x == kCbMark; }
constexpr bool IsStrokeEnd(CbPoint p) { return p == kCbStrokeEnd; }

// The next run of points that are no marks. Most of the engine takes every pair with x = 0xFFFF for a mark, some stages
// only a stroke's end; these pass `IsStrokeEnd`.
template <typename Test = bool (*)(CbPoint)>
CbStroke NextStroke(const CbPoint* points, int n, int from, Test isMark = IsMark) {
  while (from < n && isMark(points[from])) ++from;
  int end = from;
  while (end < n && !isMark(points[end])) ++end;
  return {from, end - from, end + 1};
}

// Strokes among n pairs, and points before the first stroke's end.
uint16_t CbeGetStrokeNum(const CbPoint* points, int n);
uint16_t CbeGetStrokePointNum(const CbPoint* points);
