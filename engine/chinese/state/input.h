// What of the input is still to be read: selections take symbols from its beginning, and a build keeps what didn't
// change since the last one.
#pragma once

#include "engine/chinese/state/record.h"

// The first symbol that no selection has taken.
inline uint32_t RN5_CP_SelectionHistUnselectedStart(const RN5CPLingInfo* ling) {
  const RN5CPSelectionHist& history = ling->history;
  return history.count != 0 ? history.consumed[history.count - 1] : 0;
}

// How many leading symbols are as they were at the last build.
inline uint32_t RN5_CP_WSIValidLen(const RN5CPLingInfo* ling) {
  uint32_t length = 0;
  while (length < ling->info->count && ling->change.symbolChanged[length] == 0) ++length;
  return length;
}

// The symbols from there on.
struct RN5CPUnselected {
  const RN5SymbRecord* symbols;
  uint32_t count;
};
inline RN5CPUnselected UnselectedInput(const RN5CPLingInfo* ling) {
  const uint32_t start = RN5_CP_SelectionHistUnselectedStart(ling);
  const uint32_t count = ling->info->count;
  return {ling->info->symbols + start, count > start ? count - start : 0};
}

// Part of the input was drawn over the keyboard. A single symbol is as good as a tap.
inline bool IsTraceInput(const RN5CPLingInfo* ling) {
  return ling->info->count >= 2 && _RN5WordSymbHasFlaggedSymb(ling->info) != 0;
}
