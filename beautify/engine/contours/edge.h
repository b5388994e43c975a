// Ink that goes over the left or the top edge of the area.
//
// Its coordinates are below 0 there, and no stage of the engine knows such: each holds what it computes at 0, which
// bends a stroke or loses it. So this ink is drawn further inside, and the contours are moved back.
#pragma once

#include "beautify/engine/records/types.h"

// How far ink was moved to the right and down.
struct CbInset {
  int x = 0, y = 0;

  explicit operator bool() const { return x != 0; }
};

// Reads the coordinates with their sign. Ink that lies in the area stays as it is.
CbInset MoveInkInside(CbPoint* ink, int n);

// Moves a contour list back, in its buffer of `kCbResultSize` bytes. What lies outside ends at the edge: curves that
// cross it are cut there, so the list may grow.
void MoveContoursBack(CbInset inset, uint16_t* list, uint32_t* bytes);
