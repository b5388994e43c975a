// The record of a European page, from its lines to its texts.
//
// It lives on the text driver's stack for one page. The driver, the preparation of a line, the recogniser and the
// letter rules each fill their part.
#pragma once

#include <cstdint>

#include "handwriting/ground/ink/strokes.h"

struct HwrEngineState;
struct HwrHmmLineResult;

constexpr int kPreparedStrokes = 768;
constexpr int kMostReadLines = 16;

// A stroke of a prepared line, or a piece that one was cut into.
struct HcrHmmStroke {
  uint16_t left, right, top, bottom;
  uint16_t pointCount;
  uint16_t order;  // in which the strokes are read
  uint16_t firstPoint;
  uint16_t flags;
  uint16_t sourceStroke;  // the written stroke that it comes from
  uint16_t sourceOffset;  // and where on it
};
static_assert(sizeof(HcrHmmStroke) == 20);

struct HcrLineRect {
  int16_t bottom, top, right, left;
  int16_t upperLine, baseLine;  // of the small letters
};

struct HcrHmmLineGeom {
  HcrHmmStroke strokes[kPreparedStrokes];
  HcrLineRect rect;
  uint16_t strokeCount;
  uint16_t isSingleDot;
  int letterCrossings;  // letters that the crossings of rows tell of; 0: too little writing
};

// A small mark that was taken out of the ink before recognition.
struct HcrSetAsideMark {
  int16_t minX, maxX, minY, maxY;
  int16_t line;
  uint16_t stroke;
};

// A line that is nothing but a dot.
struct HcrDotLine {
  int16_t stroke;
  int16_t point;
  int16_t line;
};

struct HcrHmmLineRec {
  HwrEngineState* state;
  HcrHmmLineGeom* geom;
  HwrHmmLineResult* lineResult;

  // The page as written.
  uint16_t* pageInk;
  HcrStrokeInfo* pageStrokes;
  HcrStrokeStats* stats;
  uint16_t pagePointCount;
  int16_t pageStrokeCount;

  // The prepared lines, one behind the other, and the current one among them.
  uint16_t* resultInk;
  uint16_t* points;
  uint16_t* densePoints;  // one unit apart
  uint16_t resultInkCount;
  uint16_t pointCount;
  uint16_t denseCount, denseCapacity;
  int16_t inkPointCount;  // without the marks that end strokes
  int16_t lineStrokeCount;
  uint16_t lineStrokeCounts[kMostReadLines];
  bool lineGoesOn[kMostReadLines];  // in the next one: it was too long to be read at once
  uint16_t lineCount;               // lines that went to the recogniser

  // Where a letter may end: the pieces of the strokes, and the points between them.
  HcrHmmStroke* overSegRecs;
  int16_t* overSegEntries;
  int16_t overSegIndex;     // pieces of the lines before
  int16_t overSegRecCount;  // and of this one
  uint16_t overSegEntryCount;

  int16_t wordFrames[32];
  int16_t wordEntries[32];
  int16_t wordCount;

  HcrSetAsideMark setAside[16];
  int16_t setAsideBefore;  // of the lines before
  int16_t setAsideAdded;   // of this one
  HcrDotLine dotLines[4];
  uint16_t dotLineCount;
  uint16_t frameCount;     // of this line, as the decoder got it; 0 when it can't be described
  uint16_t sentenceCount;  // 0: no word was recognised
};
