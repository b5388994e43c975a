// What the last build left in the record, and how it is forgotten.
//
// A build keeps what still holds of the one before. Whoever changes something that the list depends on calls
// RN5_CP_Invalidate.
#pragma once

#include "engine/chinese/state/record.h"

// Forgets the last build: its spelling, its list, its lattice.
void RN5_CP_ClearBuildCache(RN5CPLingInfo* ling);
// That, and the list must be built again.
void RN5_CP_Invalidate(RN5CPLingInfo* ling);
void RN5_CP_ClearSelectionHist(RN5CPLingInfo* ling);
// Forgets what was looked up in the databases: one of them is another now, or has another number.
void ForgetLookups(RN5CPLingInfo* ling);
// The stroke keys changed: dictionaries are searched from their first stroke zone again.
void RN5_CP_StrokeKeysChangeInit(RN5CPLingInfo* ling);

// ---- The lattice ----

void RN5_CS_ResetSBI(RN5CSSbiInfo* sbi);
// Forgets the spelling prefixes and which of them is active.
void RN5_CS_ClearPrefixBuf(RN5CSSbiInfo* sbi);
void _RN5_CS_ClearColumn(RN5CSColumn* column);
