// Where the letters and the words of the answer were written.
#pragma once

#include "handwriting/post/latin/texts.h"

// For each character of the text: its ranges in the caller's ink. 1, and no ranges: the text isn't its whole sentence,
// or its ink isn't that of the page.
int16_t GetInputRangeForChar(const HcrHmmLineRec& line, const HcrWrittenText& text);

// The boxes and the line ink of the words of the first sentence. False without such words.
bool GetWrodRect(const HcrHmmLineRec& line);
