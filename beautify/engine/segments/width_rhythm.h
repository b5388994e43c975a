// Lets the pen grow thinner along a stroke.
#pragma once

#include "beautify/engine/records/types.h"

// Sets the four width percentages of every segment. `mean` is the mean length of `AnalyzeSegment`, `degree` tells how
// much of the width a stroke loses; the style chooses the rules. Returns 0.
int TransformParamYY(CbSegment* segments, int n, double mean, uint16_t degree, uint16_t style);
