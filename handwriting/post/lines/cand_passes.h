// What is done to the candidates of a line's characters before they are put together.
#pragma once

#include <cstdint>

struct HcrPostInput;

// Brings candidates back that were cut, when the line can be read in few ways.
void hcrPostWidenCands(HcrPostInput* input);

// Puts a space between characters that stand far apart. Returns the number of paths that got one.
int16_t hcrPostInsertSpaces(HcrPostInput* input);
// Takes those out again that part Hangul syllables less than a character's size apart.
void RemoveNarrowSpaces(HcrPostInput* input);
