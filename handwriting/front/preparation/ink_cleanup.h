// Drops stray strokes at the edges of a text: the pen that touched the screen before or after writing.
#pragma once

#include <cstdint>

// Works in place. Returns the number of strokes dropped; when it isn't 0, the ink starts `skippedUnits` 16-bit values
// later and `pairCount` is the new count.
int RemoveNPoint(uint16_t* ink, uint16_t* pairCount, uint16_t* skippedUnits, uint16_t refSize, uint16_t language);
