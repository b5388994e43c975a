// What speaks against a letter or digit that was written with one stroke: its course, its ends, its proportions.
#pragma once

#include "handwriting/post/structural/char_measures.h"

// `turns` is how often the stroke turns up and down.
bool IsMisdrawnInOneStroke(const CharMeasures& c, int place, int turns);
