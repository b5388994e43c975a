/*
 * Finds the record of a line in the block and lays out the working memory of the dictionary search
 * as offsets, one area behind the other.
 */
#include "handwriting/post/lines/line_records.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"

namespace {

constexpr uint32_t kSearchBytes = 68;
// These sizes must follow the arrays and structures that european_words.cpp places there.
constexpr uint32_t kCandBytes = 2 * kMaxSegCands;
constexpr uint32_t kChainEntryBytes = 8;
constexpr uint32_t kFoundBytes = 4 * 20;
constexpr uint32_t kMatrixBytes = 1896;

}  // namespace

HcrSegCandRecord* LineRecordOf(HwrEngineState* state, int lineIndex) {
  return AreaOf<HcrSegCandRecord>(state, kAreaLineResults) + std::clamp(lineIndex, 0, kMaxLines - 1);
}

uint32_t hcrPostInitGlobalDs(HcrPostState* state, uint32_t start, uint32_t slots) {
  uint32_t end = start;
  const auto add = [&](uint32_t size) {
    const uint32_t at = end;
    // Sizes are rounded up to four bytes, 30 to 32, so the offsets stay aligned if the start is.
    end += (size + 3) & ~3u;
    return at;
  };
  HcrPostState layout = {};
  layout.letterWork1Size = kSearchBytes * slots;
  layout.letterChainCap = static_cast<uint16_t>(2 * slots);
  layout.letterWork1 = add(layout.letterWork1Size);
  layout.letterCands = add(kCandBytes * slots);
  layout.letterChain = add(kChainEntryBytes * layout.letterChainCap);
  layout.letterWork2 = add(kFoundBytes * slots);
  layout.wordMatrix = add(kMatrixBytes);
  if (state) *state = layout;
  return end - start;
}
