// Finds the strokes that are no letters of their own: dots, accents, bars over a letter.
#pragma once

struct HcrSegLineInfo;

constexpr int kSmallMark = 26;  // in the stroke's `flag`

void FindSmallMarks(const HcrSegLineInfo& line);
