// Shapes that can be drawn round sides from elsewhere than `CalPrimaryContour`: tests hand in readable ones.
#pragma once

#include "beautify/styles_chinese/brush_ends.h"

namespace cb {

StrokeShape shapeCursivePie, shapeLiShuShu, shapeLiShuNa;

}  // namespace cb
