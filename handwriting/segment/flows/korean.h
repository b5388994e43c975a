// A short Korean line may be letters that were written one by one.
#pragma once

struct HcrSegLineInfo;

// Adds the path that takes each group for a character, and puts it first where the search joined letters that are too
// far apart for a syllable.
void AddPathOfGroups(HcrSegLineInfo* line);
