// What is added to a European line when its letters stand already: dots, bars and commas.
#pragma once

struct HcrHmmLineRec;

// Dots, bars, commas and hyphens of the line that began with stroke `start`. Small letters are none.
bool IsLateMark(const HcrHmmLineRec& page, int start, int stroke);
// Commas and full stops go where they would have been written in their turn. Dots of an i, accents and bars are left
// to hmm/line/late_strokes.h.
void PutLateMarksBack(HcrHmmLineRec* page, int start, int end);
