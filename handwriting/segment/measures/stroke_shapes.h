// Whether a stroke is a dot, an upright or a flat one, compared with the line's usual strokes.
#pragma once

#include <cstdint>

struct HcrSegLineInfo;

// The strokes as they were written, or as they were prepared for recognition.
enum SegStrokes : int16_t { kPreparedStrokesOfLine = 0, kWrittenStrokesOfLine = 1 };

bool hcrIsDot(const HcrSegLineInfo& line, int index, SegStrokes of);
bool hcrIsVert(const HcrSegLineInfo& line, int index, SegStrokes of);
bool hcrIsHori(const HcrSegLineInfo& line, int index, SegStrokes of);
