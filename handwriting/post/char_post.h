// The last step of recognising one character: its candidates are rescored, corrected by the shape of the strokes, and
// written to the result buffer.
#pragma once

struct HcrPostInput;

void hcrPostprocForChar(HcrPostInput* input);
