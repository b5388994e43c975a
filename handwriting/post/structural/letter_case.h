// Capitals and small letters of the same shape, which only their size tells apart, and small marks beside a letter.
#pragma once

#include "handwriting/post/structural/char_measures.h"

// What else the range may allow: letters by their case, and that a letter is turned into the other case.
constexpr uint16_t kRangeSmallLetters = 0x01, kRangeCapitals = 0x02;
constexpr uint16_t kRangeEditing = 0x20, kRangeToSmall = 0x40, kRangeToCapital = 0x80;

// Puts a capital and its small letter, next to each other in the list, in order by the height of the line's letters.
void OrderCase(const CharMeasures& c, int place, int topMarks);
// The first two candidates of a character that stands alone, by the writing area. The smaller code must be above
// `above`.
void OrderLoneCase(const CharMeasures& c, uint16_t above);

// The first stroke is level with the head of the previous character, or with its foot.
bool IsAtHead(const CharMeasures& c);
bool IsAtFoot(const CharMeasures& c);
// Too small for a letter beside the line's small letters, or beside the previous character when none are known.
bool IsSmallInBand(const CharMeasures& c);
// One stroke that is too small for a letter beside the previous character.
bool IsMarkBesidePrevious(const CharMeasures& c);
// The same, asked only of a stroke near the head or the foot of the line whose neighbours are all taller.
bool IsMarkAmongLetters(const CharMeasures& c);
// A point that is the only candidate, but rises above the small letters: an "l", where letters are allowed.
bool IsTallPoint(const CharMeasures& c, uint16_t code);
// A bar drawn to the left, and nothing else: the gesture, where editing is allowed.
bool IsBackspace(const CharMeasures& c, uint16_t code);
// When no candidate is left: writes a mark over the first one, by its place beside the previous character. The mark
// must be among the 15 codes, counted or not.
void WriteMarkBesidePrevious(const CharMeasures& c, int turns);

// A score of 1000 in the midst of a list tells nothing: one worse than the score before it takes its place.
void FillScores(HcrPathSeg* seg);
