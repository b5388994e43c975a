// What speaks against a letter or digit that was written with several strokes: how they lie to each other.
#pragma once

#include "handwriting/post/structural/char_measures.h"

// `topMarks` is the number of strokes that lie apart above the rest.
bool IsMisdrawnInSeveralStrokes(const CharMeasures& c, int place, int topMarks);
