/*
 * Takes strokes out of characters of the first path where they are better read on their own. The
 * candidates for this are two letters written side by side that were read as one character, and a
 * circle at the end of a line that was taken into the last character. In both cases the strokes
 * are copied into new segments, measured and recognised again, and only if the new readings hold
 * up does the path get one character more. Each works only if its range of characters is switched
 * on in the engine and the path has room.
 */
#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/segment/flows/chinese.h"
#include "handwriting/segment/flows/evaluation.h"
#include "handwriting/segment/flows/path_list.h"
#include "handwriting/segment/records/runs.h"

namespace {

// The segment needs at least one stroke, whose box is the start. Width and height are plain
// differences, one less than the columns and rows covered.
void hcrSegUpdateSegBox(HcrPathSeg* seg, const HcrStrokeInfo* strokes) {
  const HcrStrokeInfo& first = strokes[seg->prims[0]];
  int left = first.x0, right = first.x1, top = first.y0, bottom = first.y1;
  for (int i = 1; i < seg->primCount; ++i) {
    const HcrStrokeInfo& s = strokes[seg->prims[i]];
    left = std::min<int>(left, s.x0);
    right = std::max<int>(right, s.x1);
    top = std::min<int>(top, s.y0);
    bottom = std::max<int>(bottom, s.y1);
  }
  seg->left = static_cast<int16_t>(left);
  seg->right = static_cast<int16_t>(right);
  seg->top = static_cast<int16_t>(top);
  seg->bottom = static_cast<int16_t>(bottom);
  seg->height = static_cast<int16_t>(bottom - top);
  seg->width = static_cast<int16_t>(right - left);
}

// Some of a character's strokes, read as a character of their own.
HcrPathSeg ReadPart(const HcrSegLineInfo& line, const HcrPathSeg& whole, const uint16_t* first, int count) {
  // Starts as a copy, so whatever the steps below don't set is taken over from the whole.
  HcrPathSeg part = whole;
  std::copy_n(first, count, part.prims);
  part.primCount = static_cast<int16_t>(count);
  hcrSegUpdateSegBox(&part, line.prims);
  ClearCandidates(&part);
  hcrSegRecognizeSeg(line, 0, &part);
  return part;
}

void Split(HcrWordPath* path, int at, const HcrPathSeg& first, const HcrPathSeg& second) {
  // Moves the characters behind this one up by one place, from the back so that none is
  // overwritten. The caller must have checked that there is room.
  std::copy_backward(path->segs + at + 1, path->segs + path->segCount, path->segs + path->segCount + 1);
  path->segs[at] = first;
  path->segs[at + 1] = second;
  ++path->segCount;
}

// How far the seventh candidate, or the last if there are fewer, lies behind the first: distances
// of 200 and 500 give 250. No candidate at all ranks below everything else.
int ConfidenceOf(const HcrPathSeg& seg) {
  if (seg.candCount == 0) return -10000;
  return 100 * seg.candDist[std::min(seg.candCount - 1, 6)] / std::max<int>(seg.candDist[0], 1);
}

// Letters and digits of one stroke or of a simple shape.
bool IsSimpleLetter(uint16_t code) { return IsListed(code, u"abcdeghklmnopqrsuvwyz01CLOSUVW"); }
bool IsBar(uint16_t code) { return IsListed(code, u"l1L"); }

int RowCount(const HcrStrokeInfo& s) { return s.y1 + 1 - s.y0; }

// The circle reaches back into the character: its stroke belongs there.
bool IsInsideCharacter(const HcrSegLineInfo& line, const HcrStrokeInfo& circle, const HcrPathSeg& rest) {
  // Begins left of the middle and above it, so it can't be a full stop at the lower right.
  if (circle.x0 < (rest.left + rest.right) / 2 && circle.y0 < (rest.top + rest.bottom) / 2) return true;
  for (int i = 0; i < rest.primCount; ++i) {
    const HcrStrokeInfo& stroke = line.prims[rest.prims[i]];
    const uint16_t* point = line.primPoints + 2 * stroke.lineFirstPoint;
    for (int k = 0; k < stroke.pointCount; ++k, point += 2) {
      // Ink to the right of the circle's left edge, in the same rows, means that the character
      // goes on beside it or around it.
      if (point[0] > circle.x0 && point[1] >= circle.y0 && point[1] <= circle.y1) return true;
    }
  }
  return false;
}

}  // namespace

void hcrSegSplitLatinPairs(const HcrSegLineInfo& line) {
  constexpr uint16_t kLatinRange = 0x0003;
  if (!(line.engine->rangeFlags & kLatinRange) || line.primCount < 1) return;
  int tallest = 0;
  for (int i = 0; i < line.primCount; ++i) tallest = std::max(tallest, RowCount(line.prims[i]));
  HcrWordPath& path = line.paths[0];
  for (int i = 0; i < path.segCount && path.segCount < kMaxPathSegs; ++i) {
    const HcrPathSeg& seg = path.segs[i];
    if (seg.primCount != 2) continue;
    const HcrStrokeInfo &p = line.prims[seg.prims[0]], &q = line.prims[seg.prims[1]];
    const bool overlap = p.x0 <= q.x1 && q.x0 <= p.x1;
    // Strokes above one another belong together, and a very short one is more likely a dot or a
    // mark than a letter.
    if (overlap || std::min(RowCount(p), RowCount(q)) <= tallest / 4) continue;
    const HcrPathSeg first = ReadPart(line, seg, seg.prims, 1), second = ReadPart(line, seg, seg.prims + 1, 1);
    const uint16_t a = first.candCode[0], b = second.candCode[0];
    // Two bars are left alone: side by side they are as likely parts of one character.
    if (!IsSimpleLetter(a) || !IsSimpleLetter(b) || (IsBar(a) && IsBar(b))) continue;
    // The mean of both parts must beat the whole: 180 and 130 against 150 gives 310 > 300 and
    // splits. The extra step of i passes over the second half, which needs no look.
    if (2 * ConfidenceOf(seg) < ConfidenceOf(first) + ConfidenceOf(second)) Split(&path, i++, first, second);
  }
}

void hcrSegSplitTrailingCircle(const HcrSegLineInfo& line) {
  constexpr uint16_t kFullStopRange = 0x0008;
  HcrWordPath& path = line.paths[0];
  if (!(line.engine->rangeFlags & kFullStopRange) || path.segCount < 1 || path.segCount >= kMaxPathSegs) return;
  const HcrPathSeg& seg = path.segs[path.segCount - 1];
  const uint16_t* end = seg.prims + seg.primCount;
  const auto lastStroke = static_cast<uint16_t>(line.strokeCount - 1);
  const uint16_t* place = std::find(seg.prims, end, lastStroke);
  // Only the stroke written last counts, and it must leave at least one other behind.
  if (seg.primCount < 2 || place == end) return;
  uint16_t others[kMaxSegStrokes];
  std::remove_copy(seg.prims, end, others, lastStroke);
  HcrPathSeg rest = seg;
  std::copy_n(others, --rest.primCount, rest.prims);
  // This box serves only the test of position, which comes before the recogniser is asked at all.
  hcrSegUpdateSegBox(&rest, line.prims);
  if (IsInsideCharacter(line, line.prims[lastStroke], rest)) return;
  const HcrPathSeg circle = ReadPart(line, seg, &lastStroke, 1);
  if (!IsListed(circle.candCode[0], u"O0o。")) return;
  const HcrPathSeg character = ReadPart(line, seg, others, rest.primCount);
  // What remains must still be a Chinese character; otherwise the circle was part of it.
  if (character.candCode[0] >= 0x4E00 && character.candCode[0] <= 0x9FFF) {
    Split(&path, path.segCount - 1, character, circle);
  }
}
