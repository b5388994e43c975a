// Editing gestures: one stroke that means a key, not a character.
#pragma once

#include <cstdint>

struct HwrEngineState;

// True where the language and the range of the state let gestures through.
bool GesturesApply(const HwrEngineState& state);

// A recognised gesture becomes the whole result: space, backspace, return, tab or 0x02. Otherwise the result is empty.
int16_t hcrRecogGesture(HwrEngineState* state);

// One step of the stroke: its direction and where it starts. From 0, down, in steps of 45 degrees against the clock:
// 2 is right, 4 up, 6 left.
struct HcrGestureDir {
  int16_t code;
  int16_t x, y;
};

bool hcrIsBackspaceStroke(const HcrGestureDir* steps, int count);
