// Tells the shapes of a line's strokes before the line is cut, and in which order they stand.
#pragma once

#include "handwriting/segment/measures/stroke_shapes.h"

struct HcrSegLineInfo;

// Gives the strokes their kinds, and takes them in writing order.
void hcrClassifyStrokes(const HcrSegLineInfo& line, SegStrokes of);
// For ids 3 to 9: gives the written strokes their kinds, and orders them by their right edges.
void hcrClassifyStrokesSorted(const HcrSegLineInfo& line);
