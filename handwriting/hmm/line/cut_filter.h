// Drops cuts that are no ends of letters: in loops, hooks and tails, or too near one another.
#pragma once

#include "handwriting/hmm/line/cut_list.h"

// A place can be listed once, and not at either end of its stroke.
void DropUselessCuts(const HcrHmmStroke* strokes, HmmCutList* list);

// What is left are places where a late mark may be put between two letters.
void FilterCuts(const HmmPoint* points, const HcrHmmStroke* strokes, const HcrLineRect& rect, HmmCutList* list);
