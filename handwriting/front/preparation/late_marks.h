// What is added to a European line when its letters stand already: dots, bars, commas, and lines under its words.
#pragma once

struct HcrHmmLineRec;

// Dots, bars, commas and hyphens of the line that began with stroke `start`. Small letters are none.
bool IsLateMark(const HcrHmmLineRec& page, int start, int stroke);
// Whether a stroke is small and has no other beside it.
bool IsSmallAndAlone(const HcrHmmLineRec& page, int stroke);

// A line under words has no text. Its stroke is dropped from the records; the ink stays.
void DropUnderlines(HcrHmmLineRec* page);
// Commas and full stops go where they would have been written in their turn. Preparing the line finds the places of
// what stands higher.
void PutLateMarksBack(HcrHmmLineRec* page, int start, int end);
