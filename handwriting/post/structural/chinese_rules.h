// Tells Chinese characters from the letters, digits and marks that look like them.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

void hcrChnStruRules(const StruChar& character);
