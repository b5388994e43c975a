// The size of a line's characters and the centre of its ink.
#pragma once

#include <cstdint>

struct HcrStrokeInfo;

// How high the line's characters are, at least 1. A slope or a tall stroke here and there doesn't count: the height is
// taken within a few windows.
int hcrSegGetCoreHeight(const HcrStrokeInfo* strokes, int count);

// Mean of all points; 0 without any.
int hcrSegGetCenterX(const HcrStrokeInfo* strokes, int count);
int hcrSegGetCenterY(const HcrStrokeInfo* strokes, int count);
