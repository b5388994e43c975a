// How good a way to cut a line is: the higher the better.
#pragma once

#include <cstdint>

struct HcrWordPath;
struct HwrEngineState;

// From the cuts, from how sure the recogniser is of the characters, and from how well they follow one another.
int32_t GetWordPathScore(const HcrWordPath& path, const HwrEngineState& state);
// Without the last.
int32_t GetWordPathScore_Eur(const HcrWordPath& path, const HwrEngineState& state);

// A path's sum of cut scores, or the readings of its characters, on the scale of the path scores.
float CutTerm(float score, const HwrEngineState& state);
float ReadingTerm(float score, const HwrEngineState& state);
