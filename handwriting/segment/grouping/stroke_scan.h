// The strokes of a line as the grouping sees them.
#pragma once

#include <cstdint>

struct HcrSegLineInfo;

// Describes the prepared strokes again. Their adjusted boxes leave out half of the empty side that a stroke has where
// it is heavier on the other.
int16_t ScanStrokes(HcrSegLineInfo* line);
// Gives each its kind, from its size and direction.
void ClassifyStrokes(HcrSegLineInfo* line);
