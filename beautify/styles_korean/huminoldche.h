// The HuminOldChe hand: brush strokes that reach past both of their ends.
//
// Strokes of less than five pens have outlines of their own, one for each direction.
#pragma once

#include "beautify/engine/renderers/styles.h"

CbRendererFunction CalHuminOldCheShortHeng, CalHuminOldCheShortShu, CalHuminOldCheShortPie, CalHuminOldCheShortNa;

// A dot as the short stroke that it resembles. The style table draws the dots of this hand as capsules instead.
CbRendererFunction CalHuminOldCheDian;
