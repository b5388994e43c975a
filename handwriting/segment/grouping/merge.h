// Joins the groups of a line once more, by their boxes.
#pragma once

struct HcrPreSegTable;
struct HcrSegLineInfo;

// Joins what lies in one another or side by side, centres each box on the group's ink, and replaces the line's
// statistics by those of its groups.
void MergeGroups(const HcrSegLineInfo& line, HcrPreSegTable* table);
