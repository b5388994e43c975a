// Draws a second contour at a fixed distance beside every contour of a finished list.
#pragma once

#include <cstdint>

struct CbEngineState;

// Whether the style or the host wants these contours.
bool WantsOffsetContours(const CbEngineState& state);

// Appends the new contours behind a section mark (0xFFFF, 7), as many as fit into `kCbResultSize`. Returns 0. The block
// is the bound one, and nothing is reserved.
int CbAnalyzeDengJuOutline(void* block, uint16_t* list, uint32_t* bytes, int reserved);
