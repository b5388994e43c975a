// Judges the candidates of every character by its strokes, by the rules of the language.
#pragma once

struct HcrPostInput;

// Tests leave the rules out by a function of their own in this one's place, so nothing else may be defined beside it.
void JudgeStrokes(HcrPostInput* input);
