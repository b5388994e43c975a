// How far the writer leans.
#pragma once

struct HcrSegLineInfo;

struct Slant {
  int angle = 0;   // degrees
  int weight = 0;  // how sure that is, up to 100
};

// From the strokes of the line's groups, which must be made. False when the line has none.
bool hcrSegEstimateSlant(const HcrSegLineInfo& line, Slant* slant);
