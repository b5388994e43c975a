// Cuts the strokes of a page into the lines that they were written in.
//
// Strokes stay in the order in which they were written, so a line is a run of strokes, and all that is to be found is
// where each run ends. A page has at most four lines; the fourth takes whatever is left.
#pragma once

#include <cstdint>

struct HcrPrepPageInfo;
enum class PageSplit;

constexpr int16_t kHcrLineTooLong = 1007;  // more strokes than a line can hold, whichever way the page is split
constexpr int16_t kHcrNoLineRule = 1008;

// Fills the ends and counts of the page's lines from its strokes and their statistics. Where it sees one line, it may
// offer a second split into two.
int16_t hcrLineSegment(HcrPrepPageInfo* page);

// Makes two lines of one that is too long to be read at once, cut at the widest gap in its middle. False when it has
// none, or when the page has no room for another line.
bool HalveLine(HcrPrepPageInfo* page, PageSplit split, int line);
void JoinHalves(HcrPrepPageInfo* page, PageSplit split, int line);
