/*
 * Holds one reading of a page while a second overwrites the state, then either puts it back or
 * sorts both into one list. A list is a run of candidates, each ended by 0xFFFF, with a 0 after
 * the last, and lower scores stand first. Saving must come before the second reading, and merging
 * after it, since merging takes the later candidates from the state's result buffer and writes the
 * outcome over them.
 */
#include "handwriting/front/drivers/text_merge.h"

#include <algorithm>
#include <new>

#include "base/numbers.h"

namespace {

// A list of candidates that is walked from the best on.
struct Candidates {
  const uint16_t* text;
  int count = 0;

  explicit Candidates(const uint16_t* list) : text(list) {
    for (const uint16_t* at = list; *at && count < kMaxCandidates; ++count) at = endOf(at);
  }
  static const uint16_t* endOf(const uint16_t* candidate) {
    while (*candidate != 0xFFFF && *candidate != 0) ++candidate;
    // Steps past the mark but not past the 0, so a walk from candidate to candidate comes to rest
    // on the end of the list.
    return candidate + (*candidate == 0xFFFF);
  }
};

// Copies whole candidates while they fit, and closes the list.
struct TextWriter {
  uint16_t* out;
  int used = 0;

  bool put(const uint16_t* candidate) {
    const auto length = static_cast<int>(Candidates::endOf(candidate) - candidate);
    // The buffers hold one unit more than this limit, which leaves room for the closing 0.
    if (used + length > kResultUnits) return false;
    std::copy_n(candidate, length, out + used);
    used += length;
    return true;
  }
  void close() { out[used] = 0; }
};

// The scores of two readings can't be compared. Those of the later one are scaled so that its first candidate stands
// behind the first of the earlier one and before the second.
float ScaleOf(const uint16_t* earlier, int earlierCount, const uint16_t* later) {
  if (later[0] == 0 || earlierCount == 0) return 1;
  if (earlierCount == 1) return static_cast<float>(earlier[0] + 1) / later[0];
  // With earlier scores 20 and 41 and a later best of 80 the scale is 40 / 80 = 0.5, which puts
  // that candidate at 40.
  return earlier[1] == 0 ? 0 : static_cast<float>(earlier[1] - 1) / later[0];
}

}  // namespace

TextResult* TextResult::save(const HwrEngineState& state) {
  auto* result = new (std::nothrow) TextResult;
  if (!result) return nullptr;
  TextWriter writer{result->text};
  const uint16_t* candidate = state.resultBuffer;
  while (*candidate && writer.put(candidate)) candidate = Candidates::endOf(candidate);
  writer.close();
  std::copy_n(state.candScores, kMaxCandidates, result->scores);
  // Without an output array the count is 0, so the copies here and in restore don't touch the null
  // pointer.
  result->characterCount = state.charInfoOut ? std::min<uint16_t>(state.charInfoCount, kResultCharacters) : uint16_t{0};
  std::copy_n(state.charInfoOut, result->characterCount, result->characters);
  return result;
}

void TextResult::restore(HwrEngineState* state) const {
  TextWriter writer{state->resultBuffer};
  for (const uint16_t* candidate = text; *candidate; candidate = Candidates::endOf(candidate)) writer.put(candidate);
  writer.close();
  std::copy_n(scores, kMaxCandidates, state->candScores);
  std::copy_n(characters, characterCount, state->charInfoOut);
  state->charInfoCount = characterCount;
}

void MergeResults(const TextResult& earlier, HwrEngineState* state) {
  Candidates old(earlier.text), fresh(state->resultBuffer);
  uint16_t oldScores[kMaxCandidates], freshScores[kMaxCandidates];
  std::copy_n(earlier.scores, kMaxCandidates, oldScores);
  const float scale = ScaleOf(oldScores, old.count, state->candScores);
  for (int i = 0; i < fresh.count; ++i) {
    freshScores[i] = Saturate<uint16_t>(static_cast<float>(state->candScores[i]) * scale);
  }
  // On equal scores the fresh candidate goes first. Scores 20 and 21 scale the fresh best to 20,
  // and only the 19 made here keeps the old best ahead. The scale has to be taken before this.
  if (oldScores[0] > 0) --oldScores[0];

  // The fresh candidates are still read from the result buffer, so the merged list can't be built
  // in place.
  uint16_t merged[kResultUnits + 1];
  TextWriter writer{merged};
  int oldTaken = 0, freshTaken = 0;
  bool isFirstOld = false;
  while (oldTaken + freshTaken < state->candCount && (oldTaken < old.count || freshTaken < fresh.count)) {
    const bool takesOld =
        freshTaken == fresh.count || (oldTaken < old.count && freshScores[freshTaken] > oldScores[oldTaken]);
    Candidates& from = takesOld ? old : fresh;
    if (!writer.put(from.text)) break;
    const int place = oldTaken + freshTaken;
    if (place == 0) isFirstOld = takesOld;
    state->candScores[place] = takesOld ? oldScores[oldTaken++] : freshScores[freshTaken++];
    from.text = Candidates::endOf(from.text);
  }
  writer.close();
  std::copy_n(merged, writer.used + 1, state->resultBuffer);
  if (!isFirstOld) {
    state->wordRegionCount = state->placedWordCount = 0;  // they were found in the earlier text
    return;
  }
  // The places belong to the leading candidate, so they return with the earlier text.
  std::copy_n(earlier.characters, earlier.characterCount, state->charInfoOut);
  state->charInfoCount = earlier.characterCount;
}
