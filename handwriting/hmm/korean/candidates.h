// From rows of letters to the list of candidates.
//
// Lists of candidates take ten codes and the end mark 0xFFFF.
#pragma once

#include <cstdint>

#include "handwriting/hmm/korean/lattice.h"

constexpr int32_t kKhwMaxCandidates = 10;

// The syllables of the rows that are some: up to one for each row. Returns their number.
int32_t KhwHmmPostproc(const KhwHmmDictStruct& syllables, const KhwHmmNBestEntry* entries, int32_t count,
                       uint16_t* codes);

// Ranks two lists together: what both name early comes first. Writes as many codes as the second has, each once, and
// returns their number.
int32_t KhwHmmMergeCand(const uint16_t* first, int32_t firstCount, const uint16_t* second, int32_t secondCount,
                        uint16_t* merged);

// Puts the recognised syllables into a list whose first `close` candidates they are ranked with. The others follow.
// Returns the length of the list.
int32_t KhwHmmUpdateCandidates(const uint16_t* syllables, int32_t count, int32_t close, uint16_t* codes);
