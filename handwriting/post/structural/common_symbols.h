// Tells the common marks (stops, commas, apostrophes, dashes) by where a small character stands and how it was drawn.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

void ComSymPost(const StruChar& character);
