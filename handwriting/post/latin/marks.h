// Small marks that hang on the wrong letter, one kind after the other.
#pragma once

#include "handwriting/post/latin/text.h"

// A point or a comma at the edge of a word becomes a word of its own.
void TakeEdgeMarks(HcrLatinText* text);
// A mark that begins with the end of the letter before it gives that back; one that is nothing else joins the letter.
void PartMarksFromLetters(HcrLatinText* text);
// Three points in a row that were read as a dash.
void ReadDotsOfDash(HcrLatinText* text);
