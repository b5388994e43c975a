/*
 * Reads the strokes of the characters in a line's paths and stores the candidates in the paths
 * themselves. hcrSegRecognizeSeg does this for one character: it copies the ink, reads it if there
 * is no candidate yet and, for Korean, lets SettleKorean choose between close ones.
 * hcrSegEvaluatePaths goes through the paths in rising order, because SettleKorean takes over
 * results from paths with a lower index. ReadMissingCharacters calls the same reader for unread
 * characters alone and changes neither the length nor the rank of a path.
 */
#include "handwriting/segment/flows/evaluation.h"

#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/look_alikes.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/segment/recognition/recogniser.h"
#include "handwriting/segment/records/path_edits.h"

namespace {

// The strokes of one character, in a buffer of their own: reading them spoils them.
struct CharacterInk {
  // Room for kMaxInkPairs + 1 pairs. The strokes with their lifts fill at most kMaxInkPairs of
  // them, and the last is for the end mark.
  uint16_t points[2 * kMaxInkPairs + 2];
  int count = 0;  // pairs, with the one that ends the ink

  CharacterInk(const HcrSegLineInfo& line, const HcrPathSeg& seg) {
    for (int i = 0; i < seg.primCount; ++i) {
      const HcrStrokeInfo& stroke = line.prims[seg.prims[i]];
      // The first stroke that doesn't fit ends the copy, so later ones are left out even if they
      // are short. The >= keeps a pair free for the lift behind the stroke.
      if (count + stroke.pointCount >= kMaxInkPairs) break;
      std::copy_n(line.primPoints + 2 * stroke.lineFirstPoint, 2 * stroke.pointCount, points + 2 * count);
      count += stroke.pointCount;
      // The pair (0xFFFF, 0) ends a stroke, and (0xFFFF, 0xFFFF) ends the ink.
      put(0);
    }
    put(0xFFFF);
  }
  void put(uint16_t mark) {
    points[2 * count] = 0xFFFF;
    points[2 * count++ + 1] = mark;
  }
};

bool IsRead(const HcrPathSeg& seg) { return seg.candCount > 0 && seg.candCode[0] != 0xFFFF; }

const HcrPathSeg* FindSameStrokes(const HcrSegLineInfo& line, int pathCount, const HcrPathSeg& seg) {
  for (const HcrWordPath* path = line.paths; path < line.paths + pathCount; ++path) {
    for (const HcrPathSeg* other = path->segs; other < path->segs + path->segCount; ++other) {
      // The strokes must be the same ones in the same order.
      if (other->primCount == seg.primCount && std::equal(seg.prims, seg.prims + seg.primCount, other->prims)) {
        return other;
      }
    }
  }
  return nullptr;
}

// Candidates that are nearly as good as the first; 0 when that stands alone.
int CountClose(const HcrPathSeg& seg) {
  // Close means up to 1.24 times the first distance: for 100 the bound is 124, so 100, 120, 130
  // gives 2, while 100, 125 gives 1 and thus 0.
  const int bound = seg.candDist[0] * 31 / 25;
  const uint16_t* end = seg.candDist + seg.candCount;
  // Counts up to the first distance beyond the bound, which relies on the distances rising.
  const auto close = std::find_if(seg.candDist, end, [=](uint16_t dist) { return dist > bound; }) - seg.candDist;
  return close < 2 ? 0 : static_cast<int>(close);
}

// Close Korean candidates are told apart by the recogniser of Korean characters.
void SettleKorean(const HcrSegLineInfo& line, int pathIndex, HcrPathSeg* seg) {
  if (line.pathCount > 0 && pathIndex > 0) {
    // Searches only the paths before this one. Those have been read already, and the character
    // can't find itself.
    if (const HcrPathSeg* same = FindSameStrokes(line, std::min<int>(pathIndex, line.pathCount), *seg)) {
      seg->candCount = same->candCount;
      std::copy_n(same->candCode, kMaxSegCands, seg->candCode);
      std::copy_n(same->candDist, kMaxSegCands, seg->candDist);
      return;
    }
  }
  auto closeCount = static_cast<uint16_t>(CountClose(*seg));
  if (closeCount == 0) return;
  // A fresh copy of the strokes, since the caller's has been spoilt if it was just read.
  CharacterInk ink(line, *seg);
  auto pairCount = static_cast<uint16_t>(ink.count);
  if (KhwHmmPreproc(ink.points, &pairCount, line.engine) != 0) return;
  if (KhwHmmApiRecog(line, ink.points, pairCount, seg->candCode, &closeCount) == kKhwFailed) {
    // After a failure the recogniser's state is set up anew, and the count below is still taken
    // from the codes.
    hcrResetHmm(line.engine->dbImage, line.engine);
  }
  // New candidates have no distance and don't count. The list may be shorter, too, since each code is left only once.
  seg->candCount = std::min(seg->candCount, static_cast<int16_t>(CountCandidates(seg->candCode)));
}

bool IsWideHalf(const HcrPathSeg& seg, int refSize) { return seg.width > refSize && seg.width > 0.6 * seg.height; }

bool AreTwoCharacters(const HcrSegLineInfo& line) {
  const HcrWordPath &one = line.paths[0], &two = line.paths[1];
  // A path that lost its characters because one was unreadable has segCount 0 and fails here.
  if (line.pathCount != 2 || one.segCount != 1 || two.segCount != 2) return false;
  const HcrPathSeg &whole = one.segs[0], &left = two.segs[0], &right = two.segs[1];
  const int refSize = line.engine->refSize, gap = right.left - left.right;
  // With a refSize of 50, both halves must be wider than 50 and the whole wider than 100, and the
  // halves may overlap by up to 4.
  if (IsWideHalf(left, refSize) && IsWideHalf(right, refSize) && whole.width > 2 * refSize &&
      whole.width > 1.36 * whole.height && gap > -(refSize / 10)) {
    return true;
  }
  const int height = std::max(left.bottom - left.top, right.bottom - right.top);
  return line.engine->language == kLanguageKorean && line.primCount == 2 && gap > 1.5 * height;
}

// The search measured groups; marks of a letter may reach further.
void WidenToStrokes(const HcrSegLineInfo& line, HcrPathSeg* seg) {
  for (int i = 0; i < seg->primCount; ++i) {
    const HcrStrokeInfo& stroke = line.prims[seg->prims[i]];
    seg->left = std::min(seg->left, static_cast<int16_t>(stroke.x0));
    seg->right = std::max(seg->right, static_cast<int16_t>(stroke.x1));
    seg->top = std::min(seg->top, static_cast<int16_t>(stroke.y0));
    seg->bottom = std::max(seg->bottom, static_cast<int16_t>(stroke.y1));
  }
  seg->height = static_cast<int16_t>(seg->bottom - seg->top);
  seg->width = static_cast<int16_t>(seg->right - seg->left);
}

}  // namespace

void hcrSegRecognizeSeg(const HcrSegLineInfo& line, int pathIndex, HcrPathSeg* seg) {
  CharacterInk ink(line, *seg);
  const int pairCount = ink.count;
  // A character that the search has read keeps its candidates, but still goes through the count
  // and the Korean step below.
  if (!IsRead(*seg)) {
    ClearCandidates(seg);
    ReadCharacter(line.engine, ink.points, ink.count, seg->candCode, seg->candDist);
    hcrInsertSimilarCandChar(line.engine, seg->candCode, seg->candDist);
  }
  seg->candCount = static_cast<int16_t>(CountCandidates(seg->candCode));
  const HwrEngineState& state = *line.engine;
  // The pair count includes lifts and the end mark: one stroke of 14 points makes 16 pairs and is
  // too short, one of 15 is long enough.
  if (state.language == kLanguageKorean && state.rangeFlags & kRangeKorean && IsHangul(seg->candCode[0]) &&
      pairCount > 16) {
    SettleKorean(line, pathIndex, seg);
  }
}

void hcrSegEvaluatePaths(const HcrSegLineInfo& line) {
  const HwrEngineState& state = *line.engine;
  for (int p = 0; p < line.pathCount; ++p) {
    HcrWordPath& path = line.paths[p];
    for (int i = 0; i < path.segCount; ++i) {
      HcrPathSeg& seg = path.segs[i];
      if (!IsCjkLanguage(state.language)) {
        if (seg.primCount >= state.segPathLimit) continue;  // no letter has as many strokes
        WidenToStrokes(line, &seg);
      }
      hcrSegRecognizeSeg(line, p, &seg);
      // This also ends the inner loop. The emptied path stays in the list, so the indices of the
      // others still hold.
      if (seg.candCount == 0) path.segCount = 0;
    }
  }
  if (AreTwoCharacters(line)) MovePath(line.paths, 1, 0);
}

void ReadMissingCharacters(const HcrSegLineInfo& line) {
  for (int p = 0; p < line.pathCount; ++p) {
    HcrWordPath& path = line.paths[p];
    for (int i = 0; i < path.segCount; ++i) {
      if (!IsRead(path.segs[i])) hcrSegRecognizeSeg(line, p, &path.segs[i]);
    }
  }
}
