// The pens and brushes of `CbBeautifyTraj`.
//
// They draw ink that is still being written: each call looks at the newest points of the last stroke and draws the
// piece between the last two. The faster the pen, the thinner the line; its width goes on from call to call in the
// `penWords` of the engine's state when `goOn` is not 0.
//
// The result has `kCbResultSize` bytes. Only the writing brush and the pen tip take its size from `bytes`. They
// return 0.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/records/types.h"

using CbPenTool = int(uint16_t* points, int n, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes);

// 20, the width and the last four points, the newest first: 20 bytes. Without a point 2 and 0: 2 bytes.
CbPenTool SimulatePen;
// 0, the width, then points one pixel apart. `bytes` counts the points alone, as room and as result.
CbPenTool SimulateWritingBrush;
// Points of chalk, in batches of 50.
CbPenTool SimulateCrayon;
// A contour list: one nib after the other, a pixel apart.
CbPenTool SimulatePenTip;
// Lines, each as two points, in batches of 50.
CbPenTool SimulateZenBrush;

// The outline of a nib whose first corner lies on a point.
void MakePenTipShape(CbPoint out[6], CbPoint point, uint16_t width);

constexpr int kCbBatch = 50;

// Steps from the middle of a crayon to its grains: x and y in turn.
void MakeCrayonGrain(int16_t out[2 * kCbBatch], uint16_t radius);
// The bristles of a brush that moves from one point to the next: their middles, x and y in turn, and their angles.
void MakeBristleCentres(int x0, int y0, int x1, int y1, int16_t out[2 * kCbBatch]);
void MakeBristleAngles(int x0, int y0, int x1, int y1, double out[kCbBatch]);
// The ends of one bristle, a quarter of the width long.
void MakeBristleStroke(uint16_t width, int16_t cx, int16_t cy, double angle, uint16_t* x1, uint16_t* y1, uint16_t* x2,
                       uint16_t* y2);
