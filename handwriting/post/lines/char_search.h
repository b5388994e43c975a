// Reads Chinese lines by which character follows which.
#pragma once

#include "handwriting/post/lines/readings.h"

struct HcrPostInput;

// Adds the best readings of the first paths to an empty list. Nothing without a record for the table of pairs; without
// the table itself, the recogniser alone decides.
void hcrPostCharLm(const HcrPostInput& input, HcrWordCandList* list);
