// Measures the gaps of a line, to tell those between words from those between letters.
#pragma once

#include "handwriting/hmm/line/points.h"
#include "handwriting/hmm/records/line.h"

constexpr int kMaxGapStrokes = 191;
constexpr int kGapFeatures = 24;
constexpr int kGapLimit = 10000;  // a measure that has no value

struct HcrGapStroke {
  int minX, maxX, minY, maxY;
  int meanX, meanY;
  int firstPoint, pointCount;
};

// Strokes that lie over one another.
struct HcrGapGroup {
  int minX, maxX, minY, maxY;
  int meanX, meanY;  // of the points
  int firstStroke, strokeCount;
};

// Behind one group and before the next.
struct HcrGap {
  int16_t features[kGapFeatures];
  float ratio;       // how it compares with the gaps around it
  bool looksNarrow;  // whatever the features say
};

struct HcrGapLine {
  HcrGapStroke strokes[kMaxGapStrokes];
  int strokeCount;
  HcrGapGroup groups[kMaxGapStrokes];
  int groupCount;
  HcrGap gaps[kMaxGapStrokes];  // one fewer than groups
  int characters;               // about as many are written in the line
};

// False when there is no stroke, or more than kMaxGapStrokes.
bool FindGapStrokes(const HmmPoint* points, int count, HcrGapLine* line);
void GroupGapStrokes(HcrGapLine* line);
// `crossings` are the letters that the base line's search counted.
void ExtractGmmFeature(const HmmPoint* points, const HcrLineRect& rect, int crossings, HcrGapLine* line);
