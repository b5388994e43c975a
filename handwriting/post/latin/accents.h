// Which accent a stroke above a letter is, and what the language makes of letter and accent.
#pragma once

#include "handwriting/post/latin/text.h"

enum HcrAccent : int16_t { kNoAccent, kGrave, kAcute, kCircumflex, kTilde };

// The points are those of the stroke, without a pen lift.
HcrAccent hcrLatinClassifyAccentStroke(const HcrLatinStrokeBox& stroke, std::span<const HmmPoint> points);
// The letter with the accent, where French, Portuguese or Spanish has it; else the letter. In Spanish every mark is an
// acute accent.
uint16_t hcrLatinApplyAccent(uint16_t language, uint16_t code, HcrAccent accent);
// The direction of a step in whole degrees, from -180 to 180.
int16_t hcrIntAtan2Deg(int dx, int dy);
