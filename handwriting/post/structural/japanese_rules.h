// Tells Japanese characters by their strokes, small kana by their height, and the kana that hiragana and katakana share
// by the characters next to them.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// May take a "口" or "に" beside a digit apart (see StruChar).
void hcrJpnStruRules(StruChar* character);
