// Dots and accents that the recogniser dropped, misread, or took for a part of the next letter.
#pragma once

#include "handwriting/post/latin/text.h"

// Portuguese and Spanish: marks above a vowel that were read with the letter behind it.
void TakeAccentsOfNext(HcrLatinText* text, int word);
// By the strokes of a letter. It may take in the next letter.
void ReadDiacritics(HcrLatinText* text, int word, int place);
// A vowel that is the whole text.
void ReadLoneVowel(HcrLatinText* text);
