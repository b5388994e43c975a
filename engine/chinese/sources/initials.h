// Phrases typed as the first letters of their syllables alone.
#pragma once

#include "engine/chinese/state/record.h"

// Adds those of the input to the main list. kRn5InputNotBuildable when the list is empty then.
RN5Status RN5_CP_JianpinFillSelList(RN5CPLingInfo* ling);
