// Dots of the Chinese brush.
//
// A dot is a straight band from its first to its last raw point. What continues into another segment gets a rounded or
// a straight end; a whole dot gets the shape that its family has for the direction in which it falls.
#pragma once

#include "beautify/engine/renderers/services.h"

// What falls to the right has the same shapes in the Wang and the Cursive family.
int CalWangDianDownRightShallow(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalWangDianDownRightSteep(CbSegment* segment, int penWidth, CbRendererOutput* out);

namespace cb {

constexpr double kSine45 = 0.7071067811865476;

// The shapes of one family. Each finds the band in the two sides of the record and turns it into the outline.
struct DotShapes {
  CbRenderer downLeftShallow;
  CbRenderer downLeftSteep;
  CbRenderer upRight;  // level to the right, too
  CbRenderer upLeft;   // all the rest
  CbRenderer downRightShallow = CalWangDianDownRightShallow;
  CbRenderer downRightSteep = CalWangDianDownRightSteep;  // straight down, too
  // The sine of the fall from which a dot to the right counts as steep. To the left it is that of 45 degrees.
  double steepRight = 0.8;
};

int drawDot(const DotShapes& shapes, CbSegment* segment, int penWidth, CbRendererOutput* out);

// The band as a shape finds it, with the line half-way between its sides.
struct DotBand {
  CbBezier upper, lower, centre;
};
DotBand dotBand(const CbRendererOutput& out);

// The end of steep dots to the left: the upper side is drawn in, and the run leads back to the centre. Leaves the lower
// side as it is when the upper side keeps no length there.
void drawnInDotEnd(const DotBand& band, CbRendererOutput* out);

}  // namespace cb
