// Measures of strokes that the structural rules share.
#pragma once

#include <cstdint>

#include "handwriting/post/structural/stroke_boxes.h"

// The longer side of the largest stroke box.
int16_t hcrGetMaxStrokeLen(const HcrPathSeg& seg, const HcrStrokeBox* boxes);
int hcrDotNum(const HcrStrokeBox* boxes, const HcrPathSeg& seg);

// A run of `count` pairs ends with a stroke's end mark and an end pair.
bool hcrIsDotStroke(const uint16_t* points, int count, int size);

enum class WritePosition { kHigh = 1, kLow = 2, kMiddle = 3 };
WritePosition hcrSymbolWritePosition(const HcrPathSeg& seg, int bandTop, int bandBottom);

enum class Axis { kX = 0, kY = 1 };
// How often a run turns back along an axis; turns close to the one before don't count.
int TempInflectionPointCal(const uint16_t* points, int count, Axis axis);
// The same up and down: over the whole character when it is one stroke, else over the given stroke.
int hcrVertExtremeNum(const StruChar& character, int strokeIndex);
// And left and right.
int hcrHoriExtremeNum(const uint16_t* points, int count);

// True when two strokes touch or cross; given one stroke twice, when it crosses itself.
bool CalCrossPoint(const StruUnit& unit, int strokeA, int strokeB);
// How often a stroke comes back to itself over most of its length, or over a fifth of it.
int FarCrossPoint(const StruUnit& unit, int stroke);
int NearCrossPoint(const StruUnit& unit, int stroke);

// Finds the strokes that lie apart above the rest of a character, and marks them kTopMark. `positions` takes their
// places in the stroke list. Returns their number, but 1 for two of them that make one mark.
int hcrTopMarkStrokes(HcrStrokeBox* boxes, const HcrPathSeg& seg, int16_t* positions);
