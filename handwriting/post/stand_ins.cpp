// Takes the first candidate of each character as the text, until the passes over whole lines are there.
#include <algorithm>

#include "handwriting/front/memory/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/text_post.h"
#include "handwriting/segment/records/seg_path.h"

namespace {

constexpr int kMaxLines = 4;
constexpr int kMaxPageUnits = 96;
constexpr uint16_t kScore = 1000;

struct LineText {
  uint16_t units[kMaxPathSegs];
  uint16_t length;
};

LineText* TextOf(HwrEngineState* state, int line) { return AreaOf<LineText>(state, kAreaLineResults) + line; }

}  // namespace

void hcrPostGetLastCharOfLastLine(HwrEngineState* state) { state->lineContextChar = state->contextChar; }

int16_t hcrPostprocForTextCK(HcrPostInput* input) {
  LineText* text = TextOf(input->engine, std::min<int>(input->lineIndex, kMaxLines - 1));
  text->length = 0;
  const HcrWordPath* end = input->paths + input->pathCount;
  const HcrWordPath* path =
      std::find_if<const HcrWordPath*>(input->paths, end, [](const HcrWordPath& p) { return p.segCount > 0; });
  if (path == end) return kHwrOk;
  for (int i = 0; i < path->segCount; ++i) {
    const HcrPathSeg& seg = path->segs[i];
    if (seg.candCount > 0 && seg.candCode[0] != 0xFFFF) text->units[text->length++] = seg.candCode[0];
  }
  return kHwrOk;
}

int16_t hcrPostprocForTextEur(HcrPostInput* input) { return hcrPostprocForTextCK(input); }

int16_t hcrPostprocForLines(HwrEngineState* state, int16_t lineCount) {
  const bool hasSpaces = !IsCjkLanguage(state->language) || state->language == kLanguageKorean;
  uint16_t* out = state->resultBuffer;
  int length = 0;
  for (int line = 0; line < lineCount; ++line) {
    const LineText& text = *TextOf(state, line);
    if (text.length == 0) continue;
    const int taken = std::min<int>(text.length, kMaxPageUnits - length);
    std::copy_n(text.units, taken, out + length);
    length += taken;
    if (hasSpaces && line + 1 < lineCount && length < kMaxPageUnits) out[length++] = ' ';
  }
  state->charInfoCount = 0;
  state->candScores[0] = kScore;
  if (length) out[length++] = 0xFFFF;
  out[length] = 0;
  return kHwrOk;
}
