// What the engine knows of every stroke, and the scan that finds it out.
//
// One record a stroke serves the page, the line, the segmentation and the rules behind the recogniser.
// The scan fills the most of it; the pre-segmentation adds the adjusted box and refines the kind.
//
// This room holds what every step of handwriting shares of the ink, and knows nothing of the steps themselves.
#pragma once

#include <cstdint>

struct HcrStrokeInfo {
  uint16_t x0, x1, y0, y1;      // the box: both ends belong to it
  uint16_t h, w;                // of the box, so a tap is 1 by 1
  uint16_t ax0, ax1, ay0, ay1;  // the adjusted box, of the pre-segmentation
  uint16_t aw;                  // its width
  uint16_t cx, cy;              // middle of the box
  uint16_t meanX, meanY;        // mean of the points
  uint16_t pageFirstPoint;      // index of the first point in the ink of the page
  uint16_t lineFirstPoint;      // and in the ink of the line
  uint16_t pointCount;          // without the pair that ends the stroke
  uint16_t firstX, firstY;
  uint16_t lastX, lastY;
  uint16_t reserved[8];
  uint16_t kind;  // its shape: 3 dot, 0 flat, 1 upright, 2 unknown, 7 to 25 by direction
  uint16_t flag;  // 26 marks an accent that belongs to a neighbour, else 0
};
static_assert(sizeof(HcrStrokeInfo) == 64);

constexpr uint16_t kStrokeKindScanned = 2;

// Sizes of the strokes of a page or of a line. The scan adds to it, so whoever scans clears it first.
struct HcrStrokeStats {
  int32_t sumWideW;  // widths of the strokes that are wider than tall
  int32_t sumTallH;  // heights of those that are taller than wide
  int32_t sumGap;    // gaps between strokes, from the third stroke on
  uint16_t wideCount, tallCount, gapCount;
  uint16_t rightEdge;  // of all strokes scanned so far
  uint16_t maxH, maxW;
  uint16_t avgGap;
  uint16_t reserved[2];
  uint16_t avgTallH, avgWideW;
  // The rest belongs to the pre-segmentation.
  uint16_t meanTop, meanBottom;
  uint16_t reserved2[2];
  uint16_t vGapAvg;
  uint16_t reserved3;
  uint16_t segWSum, segHSum, segWMax, segHMax;
  uint16_t dMeanX, dMeanY;
  uint16_t segGap;
  uint16_t ptsAvg;
};
static_assert(sizeof(HcrStrokeStats) == 64);

void hcrClearStrokeStats(HcrStrokeStats* stats);

// Ink and the records of its strokes, as the scan takes them.
struct HcrInkSet {
  uint16_t* points;  // (x, y) pairs; x = 0xFFFF ends a stroke
  HcrStrokeInfo* strokes;
  int16_t pointCount;
  uint16_t strokeCount;  // written by the scan
};

enum class InkScan { kPage, kLine };  // which of the two first-point fields the scan writes

constexpr int16_t kHcrTooManyStrokes = 1002;
constexpr int16_t kHcrEmptyStroke = 1004;

// Describes every stroke and adds to the statistics. `capacity` counts the record behind the last stroke too.
int16_t hcrScanStrokeBoxes(HcrInkSet* ink, HcrStrokeStats* stats, int16_t capacity, InkScan scan);
