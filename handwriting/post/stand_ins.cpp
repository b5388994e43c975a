// Takes the first candidate of each character as the text, until the words of European lines are looked up.
#include <algorithm>

#include "handwriting/front/memory/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/text_post.h"

// Uses the first path that has segments, which passes over those that rescorePath emptied. Its
// codes go to the record's first text, closed by 0xFFFF; characters without a candidate are left
// out. Without such a path the record stays cleared, and the result is still kHwrOk.
int16_t hcrPostprocForTextEur(HcrPostInput* input) {
  constexpr uint16_t kScore = 1000;
  HcrSegCandRecord* record = LineRecordOf(input->engine, input->lineIndex);
  ClearLineRecord(record);
  const HcrWordPath* end = input->paths + input->pathCount;
  const HcrWordPath* path =
      std::find_if<const HcrWordPath*>(input->paths, end, [](const HcrWordPath& p) { return p.segCount > 0; });
  if (path == end) return kHwrOk;
  uint16_t* out = record->cand[0];
  for (const HcrPathSeg* seg = path->segs; seg < path->segs + path->segCount; ++seg) {
    if (seg->candCount > 0 && seg->candCode[0] != 0xFFFF) *out++ = seg->candCode[0];
  }
  *out = 0xFFFF;
  record->candScore[0] = kScore;
  // Becomes 1 if at least one code was written, otherwise 0.
  record->candCount = out > record->cand[0];
  record->candPath = static_cast<int16_t>(path - input->paths);
  return kHwrOk;
}
