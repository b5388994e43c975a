// Which keys a tap may have meant, and how likely each of them is.
#pragma once

#include "engine/core/buffer/tap_records.h"
#include "engine/core/symbols/status.h"

struct RN5KDBInfo;

// Judges a tap on the current page; 19 when it is near no key.
RN5Status _RN5KDB_FindTapCandidates(RN5KDBInfo* kdb, const RN5TapRecord& tap, RN5KeyCandidates* found);
