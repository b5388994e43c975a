/*
 * Changes the segments of the paths in place: cut candidates come back, wide gaps get a segment
 * that stands for a space, and narrow spaces between Hangul syllables go. The candidates of a
 * segment lie in fixed arrays, of which candCount marks the part in use; cut ones may still lie
 * behind it, up to the code 0xFFFF. Gaps are measured on the path before spaces go in, so the
 * measures and the indexes refer to the same segments.
 */
#include "handwriting/post/lines/cand_passes.h"

#include <algorithm>
#include <functional>

#include "handwriting/characters/candidates.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"

namespace {

constexpr int kFewReadings = 9;
constexpr uint32_t kWorstScore = 0xF000;
constexpr uint16_t kSpaceScore = 1000;

// In how many ways a line can be read, until they are too many.
struct Readings {
  int64_t path = 1, line = 0;

  bool areMany() const { return path > kFewReadings || line > kFewReadings; }
  // Choices within a path multiply: three characters with 2 candidates give 8 readings, a fourth
  // gives 16 and is too many. A test after each step keeps the product small.
  void add(int count) { path *= count; }
  void endPath() {
    // Paths are alternatives, so their readings add up: 6 and 4 give 10, which is over the limit.
    line += path;
    path = 1;
  }
};

bool HasFewReadings(const HcrPostInput& input) {
  Readings readings;
  for (const HcrWordPath* path = input.paths; path < input.paths + input.pathCount; ++path) {
    for (int i = 0; i < path->segCount; ++i) {
      readings.add(path->segs[i].candCount);
      if (readings.areMany()) return false;
    }
    readings.endPath();
    if (readings.areMany()) return false;
  }
  return true;
}

void TakeCutCandidates(HcrPathSeg* seg) {
  const int count = seg->candCount;
  // Nothing is taken when there is no candidate, no room behind them, or the last one in use
  // already has the worst score.
  if (count < 1 || count >= kMaxSegCands || seg->candDist[count - 1] >= kWorstScore) return;
  // The first one taken back gets its old score plus 2000, and those behind it rise by 1 to keep
  // their order: 500 becomes 2500, then 2501. The start is held at 0xF000.
  const uint32_t first = std::min(seg->candDist[count] + 2000u, kWorstScore);
  int end = count;
  for (; end < kMaxSegCands && seg->candCode[end] != 0xFFFF; ++end) {
    seg->candDist[end] = static_cast<uint16_t>(first + static_cast<uint32_t>(end - count));
  }
  seg->candCount = static_cast<int16_t>(end);
}

// The gaps of a line, and how wide its letters are.
class Gaps {
 public:
  // A limit of 0 means that there is none, as for the CJK languages. Otherwise it is 65 hundredths
  // of the character size.
  Gaps(const HcrWordPath& path, const HwrEngineState& state)
      : path_(path), isCjk_(IsCjkLanguage(state.language)), limit_(isCjk_ ? 0 : state.refSize * 65 / 100) {
    int widths = 0, letters = 0, gapCount = 0;
    int gaps[kMaxPathSegs];
    for (int i = 0; i < path.segCount; ++i) {
      const HcrPathSeg& seg = path.segs[i];
      if (isMark(seg)) continue;
      // Flat and very thin shapes would distort the mean width, so they are left out. Their gaps
      // still count.
      if (heightOf(seg) > 8 && heightOf(seg) < 4 * widthOf(seg)) {
        widths += widthOf(seg);
        ++letters;
      }
      if (i > 0 && gapBefore(i) > 0) gaps[gapCount++] = gapBefore(i);
    }
    // Without a fitting letter the width stays at 32.
    if (letters) letter_ = std::max(widths / letters / (isCjk_ ? 2 : 1), 10);
    std::sort(gaps, gaps + gapCount, std::greater<>());
    // The gaps are sorted from wide to narrow, and the usual one is taken about a third of the way
    // down the number of segments: with 9 segments, the fourth widest. If fewer gaps are above 0,
    // it falls to the lower bound of 6.
    const int place = state.language == kLanguageKorean ? 2 * path.segCount / 5 : path.segCount / 3;
    usual_ = std::max(place < gapCount ? gaps[place] : 0, 6);
  }

  // Whether a word begins with this character.
  bool isSpaceBefore(int i) const {
    const HcrPathSeg &seg = path_.segs[i], &before = path_.segs[i - 1];
    // Next to a hyphen the gap has to be a letter wider to count as a space.
    const int hyphen = seg.candCode[0] == '-' || before.candCode[0] == '-' ? letter_ : 0;
    int gap = gapBefore(i) - hyphen;
    // Thin characters have more room around them, so a gap of 40 counts as 30.
    if (isThin(seg) || isThin(before)) gap = gap * 3 / 4;
    // With a letter width of 20 and a usual gap of 10, a gap of 21 is enough.
    if (gap > letter_ && 2 * gap > 3 * usual_) return true;
    if (gap > 3 * usual_ || gap > 2 * letter_ || (limit_ && gap > limit_)) return true;
    const int middles = (seg.left + seg.right - before.right - before.left) / 2 - hyphen;
    // Catches gaps that are somewhat too narrow for the tests above when the middles lie far
    // apart. With a letter width of 30 and a usual gap of 10, a gap of 25 makes a space if the
    // middles are more than 40 apart.
    return middles > usual_ + letter_ && 4 * gap > 9 * usual_;
  }

 private:
  static int widthOf(const HcrPathSeg& seg) { return seg.right - seg.left + 1; }
  static int heightOf(const HcrPathSeg& seg) { return seg.bottom - seg.top + 1; }
  static bool isThin(const HcrPathSeg& seg) { return heightOf(seg) > 8 && 4 * widthOf(seg) < heightOf(seg); }
  static bool isMark(const HcrPathSeg& seg) {
    const uint16_t code = seg.candCode[0];
    return code == ',' || code == '\'' || code == '.' || code == '-';
  }
  int gapBefore(int i) const { return path_.segs[i].left - path_.segs[i - 1].right; }

  const HcrWordPath& path_;
  bool isCjk_;
  int limit_;
  int letter_ = 32;
  int usual_;
};

void InsertSpace(HcrWordPath* path, int at) {
  HcrPathSeg* space = path->segs + at;
  // Copies from the back because the ranges overlap. The caller has to leave a free segment. The
  // space keeps the box of the character that stood here.
  std::copy_backward(space, path->segs + path->segCount, path->segs + path->segCount + 1);
  ++path->segCount;
  std::fill_n(space->candCode, kMaxSegCands, uint16_t{0xFFFF});
  std::fill_n(space->candDist, kMaxSegCands, uint16_t{0xFFFF});
  space->candCode[0] = ' ';
  space->candDist[0] = kSpaceScore;
  space->candCount = 1;
  space->primCount = 0;
}

}  // namespace

void hcrPostWidenCands(HcrPostInput* input) {
  // Counts all the paths before the first change, so an input with many readings stays untouched.
  if (!HasFewReadings(*input)) return;
  Readings readings;
  for (HcrWordPath* path = input->paths; path < input->paths + input->pathCount; ++path) {
    for (int i = 0; i < path->segCount; ++i) {
      TakeCutCandidates(path->segs + i);
      readings.add(path->segs[i].candCount);
      // Counts the widened lists. The character that passes the limit keeps what it got, and the
      // rest stay cut.
      if (readings.areMany()) return;
    }
    readings.endPath();
    if (readings.areMany()) return;
  }
}

int16_t hcrPostInsertSpaces(HcrPostInput* input) {
  int16_t changed = 0;
  for (HcrWordPath* path = input->paths; path < input->paths + input->pathCount; ++path) {
    if (path->segCount < 2 || path->segCount >= kMaxPathSegs) continue;
    const Gaps gaps(*path, *input->engine);
    int places[kMaxPathSegs], count = 0;
    // Stops when the free segments of the path are used up.
    for (int i = 1; i < path->segCount && count < kMaxPathSegs - path->segCount; ++i) {
      if (gaps.isSpaceBefore(i)) places[count++] = i;
    }
    // Counts the path once, however many spaces it gets. They go in from the last to the first, so
    // the places still to come keep their indexes.
    changed = static_cast<int16_t>(changed + (count > 0));
    while (count > 0) InsertSpace(path, places[--count]);
  }
  return changed;
}

void RemoveNarrowSpaces(HcrPostInput* input) {
  for (HcrWordPath* path = input->paths; path < input->paths + input->pathCount; ++path) {
    // The first and the last segment are left out, so both neighbours exist.
    for (int i = 1; i + 1 < path->segCount; ++i) {
      HcrPathSeg* seg = path->segs + i;
      if (seg->candCode[0] != ' ' || !IsHangul(seg[-1].candCode[0]) || !IsHangul(seg[1].candCode[0])) continue;
      if (seg[1].left - seg[-1].right >= input->engine->refSize) continue;
      std::copy(seg + 1, path->segs + path->segCount, seg);
      // The syllable behind the space moves to i and is stepped over, which loses nothing since it
      // isn't a space itself.
      --path->segCount;
    }
  }
}
