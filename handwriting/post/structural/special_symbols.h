// Tells brackets, bars, operators and the marks of two strokes by how many strokes they took, which way those ran and
// where they ended. Runs the rules for the common marks as well.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

void SpecSymPost(const StruChar& character);
