// The records of a prepared line's strokes, or of the pieces that they are cut into.
#pragma once

#include "handwriting/hmm/line/points.h"
#include "handwriting/hmm/records/line.h"

// What is known of a stroke from its place and its shape.
enum HmmStrokeFlag : uint16_t {
  kOutOfOrder = 0x0001,  // clearly left of an earlier stroke
  kLate = 0x0002,        // and so a mark that was added later
  kHigh = 0x0004,        // in order, but ends above the middle of the small letters
  kWideMark = 0x0008,    // a high or flat stroke
  kNarrow = 0x0010,      // any other stroke
  kWide = 0x0020,        //
  kSmallMark = 0x0040,   // a high or flat stroke, mostly a dot
  kLowMark = 0x0200,     // small, alone, low: taken out of the ink
  kDash = 0x0800,        // flat and alone
};

inline bool Has(const HcrHmmStroke& stroke, int flag) { return stroke.flags & flag; }
inline int WidthOf(const HcrHmmStroke& stroke) { return stroke.right - stroke.left; }
inline int HeightOf(const HcrHmmStroke& stroke) { return stroke.bottom - stroke.top; }

// Fills a record's box from its points.
void MeasureStroke(const HmmPoint* first, int pointCount, HcrHmmStroke* stroke);

// Describes the strokes of the ink. False when there are more than kPreparedStrokes.
bool hcrGetStroStruInfo(const HmmPoint* points, HcrHmmStroke* strokes, uint16_t* strokeCount);
