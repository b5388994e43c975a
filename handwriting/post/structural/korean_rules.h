// Tells Korean syllables by the strokes of their letters, and from the digits, letters and marks that look like them.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// May take a "이" between digits apart (see StruChar), and empties the path of a speck that is no character.
void hcrKorStruRules(StruChar* character);
