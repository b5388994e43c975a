// Describes the strokes of a European page and cuts it into lines.
//
// A line is a run of strokes as they were written. The cut is a trained linear classifier that looks at every gap
// between two strokes; what it takes for a new line must also stand against some rules of thumb.
#pragma once

#include <cstdint>

struct HcrHmmLineRec;

constexpr int kMaxPageLines = 4;
constexpr uint16_t kNoMoreLines = 0xFFFF;

// Fills the page's stroke records and statistics. `lineEnds` takes the stroke behind the last one of each line, then
// kNoMoreLines: five entries. 1 when the page has no stroke.
int16_t hcrPreprocAllLines(HcrHmmLineRec* page, uint16_t* lineEnds);
