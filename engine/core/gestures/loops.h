// Where a finger came around between two events without turning sharply.
#pragma once

#include "engine/core/gestures/path.h"

// For a finished path, after its circles were folded. Each loop becomes an event. `keyWidth` in trace units.
void FindLoops(VkPathState* path, float keyWidth);
