// Characters and phrases by their strokes: keys 1 to 5 are strokes, 6 is any of them, an apostrophe stands between
// characters. Instead of its first strokes a character may have a component, which was chosen from the list.
#pragma once

#include "engine/chinese/state/record.h"

// Reads the unselected input and fills the main list. kRn5InputNotBuildable when nothing is written like this,
// kRn5InputFull for more strokes than a character can have.
RN5Status RN5_CP_StrokeBuildSpellings(RN5CPLingInfo* ling);
// How many symbols of the unselected input a candidate takes. A component joins the input instead: it is learned, takes
// the place of all these symbols, and the answer is kRn5ComponentChosen.
RN5Status RN5_CP_StrokeSelect(RN5CPLingInfo* ling, const RN5CPSelItem& item, uint32_t* consumed);
// The length of a stroke spelling that ends with its `characters`-th character.
uint32_t RN5_CP_TrimStrokeSpellLength(const uint8_t* codes, uint32_t count, uint32_t characters);
