// Tokens and the readings that they keep.
#pragma once

#include <algorithm>
#include <cstdint>

#include "handwriting/hmm/korean/records.h"

// Scores of damaged models stay within bounds.
constexpr int32_t AddScores(int32_t a, int32_t b) {
  constexpr int64_t kMost = 1000000000;
  return static_cast<int32_t>(std::clamp(int64_t{a} + b, -kMost, kMost));
}

inline void ClearToken(KhwHmmToken* token) {
  token->score = kKhwNoScore;
  token->path = {};
  token->readingCount = 0;
}

// Makes `to` a copy of `from` with another score.
void CopyToken(KhwHmmSearch* search, const KhwHmmToken& from, int32_t score, KhwHmmToken* to);
// Lets `from`, with another score, into the state that `to` is in: the better one stays, and readings of both.
void MergeToken(KhwHmmSearch* search, const KhwHmmToken& from, int32_t score, KhwHmmToken* to);
