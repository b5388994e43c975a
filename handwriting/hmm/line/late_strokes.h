// Puts marks that were written after the letters (dots of i, bars of t, accents) back to where they belong.
//
// The decoder reads the ink as one way of the pen. So each mark goes right behind or before the letter that it belongs
// to, even into a joined word: the strokes come cut into pieces where a letter may end.
#pragma once

#include "handwriting/ground/memory/stack.h"
#include "handwriting/hmm/line/stroke_records.h"

constexpr int kMaxPieces = 400;

// Pieces in an order that is being made.
struct StrokeList {
  HcrHmmStroke strokes[kMaxPieces];
  int count = 0;

  // False when there is no room.
  bool insert(const HcrHmmStroke& stroke, int place);
};

// Reorders pieces and ink in place. False when there is too little memory.
bool ReorderDelayedStrokes(HmmPoint* points, int count, HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect,
                           HwrMemStack* scratch);

// The first step of it: clears kLate on pieces that were written in their turn after all.
void ResureDelayStroke(const HmmPoint* points, HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect);
