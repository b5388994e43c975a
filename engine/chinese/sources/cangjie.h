// Characters by their Cangjie code: up to five letters, or the first and the last one.
#pragma once

#include "engine/chinese/state/record.h"

// Read the input and fill the main list. kRn5NoTableForMode without a table, kRn5InputNotBuildable when no code fits.
RN5Status RN5_CP_CangJieBuildSpellings(RN5CPLingInfo* ling);
RN5Status RN5_CP_QuickCangJieBuildSpellings(RN5CPLingInfo* ling);
