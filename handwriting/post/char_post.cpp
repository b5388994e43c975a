#include "handwriting/post/char_post.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/rescoring.h"
#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/language_rules.h"

namespace {

int Find(const uint16_t* codes, int count, uint16_t code) {
  return static_cast<int>(std::find(codes, codes + count, code) - codes);
}

// Where digits are allowed, a plain stroke must offer "1": behind "l" or "I", before "|". The list keeps its length,
// so the last candidate may have to go.
void OfferDigitOne(HcrPathSeg* seg, int count) {
  uint16_t* codes = seg->candCode;
  if (Find(codes, count, '1') == count) {
    const int letter = std::min(Find(codes, count, 'l'), Find(codes, count, 'I'));
    if (letter + 1 < count) {
      ShiftDown(seg, letter + 1, count - 1);
      codes[letter + 1] = '1';
      ++seg->candDist[letter + 1];
    }
  }
  const int bar = Find(codes, count, '|');
  const int one = Find(codes, count, '1');
  if (bar == count || one < bar) return;
  ShiftDown(seg, bar, std::min(one, count - 1));
  codes[bar] = '1';
  if (seg->candDist[bar]) --seg->candDist[bar];
}

}  // namespace

void hcrPostprocForChar(HcrPostInput* input) {
  const HwrEngineState& state = *input->engine;
  hcrPostRecogRescoring(input);
  JudgeStrokes(input);

  HcrPathSeg* seg = input->paths[0].segs;
  const int count = Find(seg->candCode, kMaxCandidates, 0xFFFF);
  if (count >= 2 && state.rangeFlags & kRangeDigits) OfferDigitOne(seg, count);
  uint16_t* out = state.resultBuffer;
  for (int i = 0; i < count; ++i) {
    *out++ = seg->candCode[i];
    *out++ = 0xFFFF;
  }
  *out = 0;
}
