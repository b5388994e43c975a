// Tells Russian letters and marks by size, accents and the course of their strokes.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

void hcrRusCharRules(const StruChar& character);
