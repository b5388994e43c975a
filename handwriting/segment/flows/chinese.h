// What is done with the paths of a Chinese line: the search knows gaps and readings, these rules know characters.
//
// Before the paths are read: chinese_cuts.cpp and chinese_whole.cpp. Behind it: chinese_parts.cpp decides between one
// character and its parts, chinese_splits.cpp takes off letters and full stops.
#pragma once

struct HcrSegLineInfo;

// Looks again at the cuts of a short line's first path, and may put one with fewer of them first.
void ReconsiderCuts(HcrSegLineInfo* line);

// Adds the paths of one character and of one character a stroke where the search left them out.
void CompletePaths(HcrSegLineInfo* line);
// 川 and 州 are strokes side by side, which nothing else in the line tells from so many characters.
void PutSpecialCharactersFirst(HcrSegLineInfo* line);

// Both compare the first path with the one that reads the line as one character.
void DecideByComponents(HcrSegLineInfo* line);
void DecideByWidth(HcrSegLineInfo* line);

void hcrSegSplitLatinPairs(const HcrSegLineInfo& line);
void hcrSegSplitTrailingCircle(const HcrSegLineInfo& line);
