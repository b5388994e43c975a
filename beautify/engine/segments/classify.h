// The kind of brush or pen stroke that a segment is.
#pragma once

#include "beautify/engine/records/types.h"

// Judges by the control points and the current style, whose script decides the rules. Sets `strokeType`, for the Latin
// styles also the direction bits of `flags`.
void ClassifyStroke(CbSegment* segment);
