// How far the ink on both sides of a boundary between groups is apart, row by row rather than box from box.
#pragma once

struct HcrPreSegRecord;
struct HcrSegLineInfo;

// Between groups `boundary` and `boundary` + 1 of `groupCount`; below 0 where the two sides reach into one another.
int GetShapeDis(const HcrSegLineInfo& line, const HcrPreSegRecord* groups, int boundary, int groupCount,
                int coreHeight);
// A stricter variant, for characters written over one another: rows without ink count as if ink stood a quarter of the
// group's width from its edge, not half.
int GetQuarterShapeDis(const HcrSegLineInfo& line, const HcrPreSegRecord* groups, int boundary, int groupCount,
                       int coreHeight);
