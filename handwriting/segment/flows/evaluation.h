// Reads the characters of the paths that were found.
#pragma once

#include <cstdint>

struct HcrPathSeg;
struct HcrSegLineInfo;

// Reads a character that has no candidates yet. `pathIndex` is that of its path: in Korean, an earlier path may have
// read the same strokes.
void hcrSegRecognizeSeg(const HcrSegLineInfo& line, int pathIndex, HcrPathSeg* seg);

// Reads every character of every path. A path with one that can't be read loses all its characters. Then settles
// whether a line of two halves is one character.
void hcrSegEvaluatePaths(const HcrSegLineInfo& line);
// Reads what the search had to close unread, and leaves the rest as it is.
void ReadMissingCharacters(const HcrSegLineInfo& line);
