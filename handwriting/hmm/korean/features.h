// What the search sees of the ink: for each point a frame of 23 features, of the pen's way and of the ink around it.
//
// Each feature is set against its mean and spread over the character, then becomes one of the model's 64 levels.
#pragma once

#include <cstdint>

struct KhwHmmModel;

struct KhwInk {
  const uint16_t* points;  // (x, y) pairs; x = 0xFFFF lifts the pen
  uint32_t count;
};

// Writes kKhwDimensions values a frame, each a row of the output tables; returns the number of frames. `dense` is the
// same ink with points one unit apart.
uint32_t KhwHmmExtractFixedFeature(const KhwInk& ink, const KhwInk& dense, const KhwHmmModel& model, int16_t* frames);
