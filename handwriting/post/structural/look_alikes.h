// Decides between letters, digits and marks that look alike, and between letters with and without accents.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// May take a character of two strokes apart (see StruChar).
void CharComSymPost(StruChar* character);
