// Edits of a text that keep its words, its letters and their ink together.
#pragma once

#include "handwriting/post/latin/text.h"

// Appends the word to the one before it, unless that gets too long. The index then names the longer word.
bool hcrLatinMergeWords(HcrLatinText* text, int* word);

enum class SplitAt { kStart, kEnd };

// Takes the first stroke of a word's first letter, or the last of its last, and makes it a word of its own, before or
// behind the old one. The index then names the later of the two. False, and nothing changes: no stroke would be left,
// or there is no room.
bool hcrLatinSplitChar(HcrLatinText* text, int* word, uint16_t code, SplitAt at);

// Makes the last letters of a word the next word.
bool MoveEndToNewWord(HcrLatinText* text, int word, int letters);

// Frees the letter, and takes away a word that is left without one.
void RemoveLetter(HcrLatinText* text, int word, int place);

// Moves the ink of a letter's first stroke to the end of a run of another. The layout stays as it is.
void MoveFirstStroke(const HcrLatinText& text, HwrHmmCharRow* from, HwrHmmCharRow* to, int run);

// How many pen lifts the ink of a letter holds.
int hcrLatinSlotStrokeCount(const HcrLatinText& text, const HwrHmmCharRow& letter);
