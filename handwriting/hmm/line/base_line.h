// Finds where the small letters of a line stand and how high they reach.
//
// The strokes drawn downwards give a first answer, and straighten a line that climbs or falls. The rows that the pen
// crosses most often give a better one where there is enough writing.
#pragma once

#include "handwriting/ground/memory/stack.h"
#include "handwriting/hmm/line/points.h"
#include "handwriting/hmm/records/line.h"

// Moves the ink to the origin and fills the rectangle. `crossings` becomes the number of letters that the crossings
// tell of, or stays when there is too little writing.
void FindBaseLine(HmmPoint* points, int count, HcrLineRect* rect, int* crossings, HwrMemStack* scratch);
