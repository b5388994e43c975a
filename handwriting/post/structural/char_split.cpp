#include "handwriting/post/structural/char_split.h"

#include <algorithm>

namespace {

void MakeHalf(const StruUnit& unit, uint16_t stroke, uint16_t code, HcrPathSeg* seg) {
  const HcrStrokeBox& box = unit.boxes[stroke];
  seg->prims[0] = stroke;
  seg->primCount = 1;
  seg->left = static_cast<int16_t>(box.left);
  seg->right = static_cast<int16_t>(box.right);
  seg->top = static_cast<int16_t>(box.top);
  seg->bottom = static_cast<int16_t>(box.bottom);
  seg->pointCount = static_cast<int16_t>(box.pointCount);
  std::fill_n(seg->candCode, kMaxSegCands, uint16_t{0xFFFF});
  seg->candCode[0] = code;
  seg->candCount = 1;
}

}  // namespace

void SplitCharacter(StruChar* character, uint16_t left, uint16_t right, bool secondFirst) {
  HcrWordPath& path = character->unit->input->paths[character->pathIndex];
  HcrPathSeg* seg = character->seg;
  std::copy_backward(seg, path.segs + path.segCount, path.segs + path.segCount + 1);
  ++path.segCount;
  ++character->added;
  const uint16_t strokes[] = {seg->prims[0], seg->prims[1]};
  MakeHalf(*character->unit, strokes[secondFirst], left, seg);
  MakeHalf(*character->unit, strokes[!secondFirst], right, seg + 1);
  seg[1].groupSpan = 0;  // the first half keeps the groups of both
}
