// Chains runs of groups to whole ways of cutting the line, and keeps the ten best.
//
// beam.h follows the line from group to group, structure_rules.h corrects the scores of Chinese runs, path_order.h
// ranks what the search found.
#pragma once

#include <cstdint>

struct HcrSegLineInfo;

// Needs the scores and readings of the runs. kHwrStopped when the caller stopped the recognition meanwhile; the line's
// paths then stay as they were.
int16_t CreateMultiPath(HcrSegLineInfo* line);
