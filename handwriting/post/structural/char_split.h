// Two characters that the segmentation took for one.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// Gives each of the two strokes of a character one of its own, read as `left` and `right`. The path must have room.
// `secondFirst`: the left one was written last.
void SplitCharacter(StruChar* character, uint16_t left, uint16_t right, bool secondFirst = false);
