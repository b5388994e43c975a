// The few best paths to one position, and the few best phrases of one span.
#pragma once

#include "engine/chinese/state/record.h"

inline int32_t Rank(const RN5CSPath& path) { return path.score + path.tapScore; }

constexpr int32_t kCsJoinCost = 5673;  // of two paths

// A path that may go into a list: two others joined, or one alone. It is written out only when it is taken.
struct RN5CSNewPath {
  const RN5CSPath* head;  // null when `tail` is the whole path
  const RN5CSPath* tail;
  int32_t joinCost;
};

// Adds a path unless the same letters are there with fewer syllables. The best five stay.
void _RN5_CS_InsertPath(const RN5CPLingInfo* ling, const RN5CSNewPath& path, RN5CSPathList* list);

// How well a span's keys fit a phrase (4 best). Corrected keys, and syllables before the last that were typed as their
// initial alone, speak against it.
enum RN5CSMatchClass : uint32_t {
  kCsCorrectedAndOpen = 0,
  kCsOpen = 1,
  kCsCorrected = 2,  // also: a digit
  kCsAlphabetic = 3,
  kCsWellMatched = 4,
};
uint32_t MatchClassOf(uint32_t correctedKeys, uint32_t exactKeys, bool openSyllables);

// Adds a phrase to the list of its span. Phrases of a much better class drive out the others.
void _RN5_CS_InsertSpanPhrase(const RN5CPLingInfo* ling, const RN5CSPath& phrase, RN5CSPathList* list);
