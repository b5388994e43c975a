// Dots that were taken out of the ink before it was read, and dots that belong together.
#pragma once

#include "handwriting/post/latin/text.h"

// Puts them back as points, each where it was written.
void PutBackDots(HcrLatinText* text);
// Two dots one above the other are a colon, three in a row an ellipsis.
void JoinDots(HcrLatinText* text);
