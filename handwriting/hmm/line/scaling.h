// Brings a line to size, moves it to the origin and drops repeated points.
#pragma once

#include "handwriting/hmm/line/points.h"
#include "handwriting/hmm/records/line.h"

// The zone of the small letters becomes 100 units high and the line's corner lies at (offset, offset). Long strokes and
// lines stay small enough for what follows.
void ResizeHeightByBaseLine(HmmPoint* points, int count, HcrLineRect* rect, int offset);

// Moves the ink to (0, 0), and the rectangle with it.
void hcrMoveToOrigin(HmmPoint* points, int count, HcrLineRect* rect);

// Removes points equal to the one before them. False, and nothing changes, when the ink begins with the end of a
// stroke.
bool DelDupliPoints(HmmPoint* points, int* count);
