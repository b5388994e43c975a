// Prepares one line of a European page, from its written strokes to all that the recogniser needs.
//
// This room is what happens between the pen and the decoder. A line is brought to one size and spacing (prepare.h), cut
// wherever a letter may end, its late marks put in their places (over_segment.h), and its words told apart
// (word_gaps.h). Then it is described point by point (frame_features.h) and read (recogniser.h).
#pragma once

#include <cstdint>

#include "handwriting/hmm/line/prepare.h"
#include "handwriting/hmm/records/line.h"

constexpr int kMaxLinesInk = 4096;  // pairs of all prepared lines of a page

// Beside those of HmmLineStatus: the page has too much ink for this line and those behind it.
constexpr int16_t kLineLeftOut = -1;

// The line is `lineStrokeCount` strokes from `firstStroke` on. Its ink goes to `points`, behind the lines before it.
int16_t hcrPreprocOneLine(HcrHmmLineRec* line, int firstStroke);

// Copies the strokes and ends the ink. What was written left of the area or above it moves to its edge, and the line
// with it: from here on coordinates have no sign. Returns the number of pairs; `out` takes one a point, one a stroke
// and one more.
int CopyLineInk(const uint16_t* pageInk, const HcrStrokeInfo* strokes, int strokeCount, HmmPoint* out);
