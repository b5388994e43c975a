// Where a line of a page ends: one rule for each family of scripts.
//
// A rule walks from the line's first stroke, asks of each further one whether it starts the next line, and returns
// the first that does; the page's number of strokes when none does.
#pragma once

struct HcrPrepPageInfo;

int hcrFindLineEndCJ(const HcrPrepPageInfo& page, int firstStroke);
int FindLineEndKorean(const HcrPrepPageInfo& page, int firstStroke);
int hcrFindLineEndOther(const HcrPrepPageInfo& page, int firstStroke);
