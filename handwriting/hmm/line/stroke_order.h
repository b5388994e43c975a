// Puts the strokes of a line from left to right and tells what each may be.
#pragma once

#include "handwriting/hmm/line/stroke_records.h"

// Sorts the records by where their strokes end and flags those that were written out of turn.
void OrderStrokes(const HmmPoint* points, HcrHmmLineGeom* geom);
// Sets the other flags, but not those of small marks.
void ClassifyStrokes(HcrHmmLineGeom* geom);

// Takes small low marks that stand alone (full stops, commas) out of the ink: they are put back into the text by its
// rules. `unit` is the height of the small letters before they were brought to 32, or 0.
void SetMarksAside(HcrHmmLineRec* line, HmmPoint* points, int* count, int unit);
