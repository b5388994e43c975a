// What a finger draws beside the way from key to key: a small circle over a key wants its letter twice, a way above the
// keys and back a capital.
#pragma once

#include "engine/core/gestures/path.h"

// Finds the circles of a finished path. Each becomes one point in its middle with an event of its own, as if the finger
// had only passed there.
void FoldCircles(VkPathState* path);
// A finger that went above the keys and came back counts as having gone straight, from where it began to rise over the
// first row to where it ceased to sink. The events of leaving stay. Sizes in trace units.
void FoldExcursions(VkPathState* path, float keyWidth, float keyHeight);
