#include "handwriting/post/structural/letter_case.h"

#include <algorithm>

#include "handwriting/post/structural/letter_sets.h"

namespace {

bool IsCasePair(const uint16_t* codes) { return std::abs(codes[0] - codes[1]) == 0x20; }

void PutCapitalFirst(uint16_t* codes) {
  if (codes[0] > codes[1]) std::swap(codes[0], codes[1]);
}
void PutSmallFirst(uint16_t* codes) {
  if (codes[0] < codes[1]) std::swap(codes[0], codes[1]);
}

// The line's height comes from a capital: this one is as tall.
bool IsCapitalByBand(const CharMeasures& c) {
  const int band = c.bandBottom - c.bandTop, depth = c.top - c.extentTop;
  if (c.bandHeight == -1) return 4 * depth < band && 13 * band < 20 * c.height && 3 * c.extent < 5 * c.height;
  return c.bandHeight == -2 && 11 * band < 20 * c.height && 11 * c.extent < 20 * c.height && 5 * depth < 2 * band;
}

// The taller of the two strokes decides, since the other one may be an accent.
void OrderCaseUnderMark(const CharMeasures& c, uint16_t* codes) {
  if (c.strokes != 2 || !IsCasePair(codes)) return;
  const int tallest = std::max(c.first.height, c.second.height), band = c.bandBottom - c.bandTop;
  if (c.bandHeight == -1) {
    if (tallest > band) PutCapitalFirst(codes);
    if (5 * tallest < 3 * band) PutSmallFirst(codes);
  } else if (c.bandHeight == -2) {
    if (4 * tallest > 3 * band) PutCapitalFirst(codes);
    if (5 * tallest < 2 * band) PutSmallFirst(codes);
  } else if (c.bandHeight > 0) {
    if (4 * tallest > 7 * band) PutCapitalFirst(codes);
    if (tallest < band) PutSmallFirst(codes);
  }
}

}  // namespace

void OrderCase(const CharMeasures& c, int place, int topMarks) {
  if (place >= c.seg.candCount - 1) return;
  uint16_t* codes = c.codes + place;
  if (c.bandHeight < 0 && codes[1] == codes[0] - 0x20 && IsIn(u"cmnopsuvwxzóúüñíçïîôùûòìийлмосуфхцъыьэя", c.codes[0]) &&
      IsCapitalByBand(c) && (c.place == 0 || hcrIsCapitalLetter(c.codeAt(0)))) {
    PutCapitalFirst(codes);
  }
  if (topMarks != 0) OrderCaseUnderMark(c, codes);
}

void OrderLoneCase(const CharMeasures& c, uint16_t above) {
  if (!c.isWholeUnit() || !IsCasePair(c.codes) || std::min(c.codes[0], c.codes[1]) <= above) return;
  const int area = c.areaHeight;
  if (3 * area < 4 * c.height || (2 * area < 3 * c.height && 10 * c.seg.top < area)) PutCapitalFirst(c.codes);
  if (4 * c.height < area) PutSmallFirst(c.codes);
}

bool IsSmallInBand(const CharMeasures& c) {
  const int band = c.bandHeight;
  if (band < 1) return 5 * c.first.height < 3 * c.previous.height;
  return 2 * c.height < band || (c.height <= band && (3 * band < 5 * (c.bandBottom - c.first.bottom) ||
                                                      3 * band < 5 * (c.first.top - c.bandTop)));
}

bool IsAtHead(const CharMeasures& c) { return 20 * (c.first.top - c.previous.top) < c.previous.height; }
bool IsAtFoot(const CharMeasures& c) { return 20 * (c.previous.bottom - c.first.bottom) < c.previous.height; }

bool IsMarkBesidePrevious(const CharMeasures& c) {
  if (!IsAtHead(c) && !IsAtFoot(c) && !(std::min(c.extent, 100) > 10 * c.height && c.width > 3 * c.height))
    return false;
  return 2 * c.first.height < c.extent && IsSmallInBand(c);
}

bool IsMarkAmongLetters(const CharMeasures& c) {
  if (c.strokes != 1 || 4 * c.height >= c.extent || c.pathLength < 2) return false;
  if (4 * (c.top - c.extentTop) > c.extent && 4 * (c.extentBottom - c.bottom) > c.extent && c.width <= 3 * c.height) {
    return false;
  }
  auto isTaller = [&](const Neighbour& n) { return !n || 13 * n.height > 20 * c.first.height; };
  return isTaller(c.previous) && isTaller(c.next) && IsMarkBesidePrevious(c);
}

bool IsTallPoint(const CharMeasures& c, uint16_t code) {
  const Stroke& s = c.first;
  return code == '.' && c.range & (kRangeSmallLetters | kRangeToSmall) && c.seg.candCount == 1 && c.bandHeight > 0 &&
         c.bandHeight < s.height && 2 * s.width < s.height && std::min(s.end.y, s.start.y) < c.bandTop;
}

bool IsBackspace(const CharMeasures& c, uint16_t code) {
  return (IsIn(u"_-", code) || code == kReturn) && c.range & kRangeEditing && c.unitStrokes == 1 &&
         4 * c.first.height < c.first.width && 4 * c.first.width < -5 * c.first.dx();
}

void WriteMarkBesidePrevious(const CharMeasures& c, int turns) {
  const bool atHead = IsAtHead(c), atFoot = IsAtFoot(c);
  if (!c.previous || !(c.range & (kRangeSymbols | kRangeMoreSymbols)) || turns != 0 || !(atHead || atFoot) ||
      2 * c.first.height >= c.extent || !IsSmallInBand(c)) {
    return;
  }
  auto isThere = [&](uint16_t code) {
    return std::find(c.codes, c.codes + kMaxSegCands, code) != c.codes + kMaxSegCands;
  };
  if (atHead && isThere('\'')) {
    c.codes[0] = '\'';
  } else if (atFoot) {
    if (c.first.runsLeft() && isThere(',')) {
      c.codes[0] = ',';
    } else if (isThere('.')) {
      c.codes[0] = '.';
    }
  } else if (3 * c.first.height < c.first.width) {
    c.codes[0] = '-';
  }
}

void FillScores(HcrPathSeg* seg) {
  for (int i = 1; i < seg->candCount; ++i) {
    if (seg->candDist[i] == 1000) seg->candDist[i] = static_cast<uint16_t>(std::min(seg->candDist[i - 1] + 1, 0xFFFF));
  }
}
