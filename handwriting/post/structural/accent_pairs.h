// Accents of two strokes, at the top of a letter: its first two strokes or its last two.
#pragma once

#include "handwriting/post/structural/char_measures.h"

// Brings the letter with the accent that they draw to the place of `code`, where the language has it.
void hcrHatShapeRules(const StruChar& character, int place, uint16_t code);

// Two dots side by side at the top: the first two strokes of the character or its last two.
bool HasTwoDots(const CharMeasures& c);
