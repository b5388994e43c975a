// How a corrected word may begin. People seldom miss the first key, so a search that trusts it has less to do.
#pragma once

#include "engine/alpha/records/engine.h"

enum RN5AWFirstSymbolRule : uint32_t {
  kFirstIsPrimary = 1,     // with a key's own character
  kFirstFromFirstKey = 2,  // with the first key; else also with the second
  kFirstFromTwoKeys = 4,
};

inline uint32_t FirstSymbolFilter(const RN5AWOptions& options) {
  return options.niceLatency && options.searchFilter != 3 ? 5 : options.searchFilter;
}
