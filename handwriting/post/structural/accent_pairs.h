// Accents of two strokes, at the top of a letter: its first two strokes or its last two.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// Brings the letter with the accent that they draw to the place of `code`, where the language has it.
void hcrHatShapeRules(const StruChar& character, int place, uint16_t code);
