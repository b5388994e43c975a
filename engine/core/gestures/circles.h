// Small circles: somebody who draws one over a key wants its letter twice.
#pragma once

#include "engine/core/gestures/path.h"

// Finds the circles of a finished path. Each becomes one point in its middle with an event of its own, as if the finger
// had only passed there.
void FoldCircles(VkPathState* path);
