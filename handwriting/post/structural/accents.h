// Letters with accents, compared with the marks that were written above a character.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// `topMarks` is the number of strokes that lie apart above the rest; their boxes say which.
void SortByAccents(const StruChar& character, int topMarks);
