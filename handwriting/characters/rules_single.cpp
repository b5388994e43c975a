// Rules for ranges of one kind of characters: letters, digits or symbols.
#include <algorithm>
#include <cstdlib>

#include "handwriting/characters/rules.h"

namespace {

int32_t AreaHeight() { return g_WTWritingArea.bottom - g_WTWritingArea.top; }

// The box of the first stroke that is a dot; false when none is.
bool FindDot(const WTAreaInk& ink, int32_t size, WTBox* box) {
  for (int32_t k = 0; k < ink.strokes; ++k) {
    if (!IsDotStroke(GetStroke(ink, k), size)) continue;
    *box = GetStrokeRect(ink, k);
    return true;
  }
  return false;
}

// How near the later half of the writing comes to its first point.
int32_t ClosestReturn(const WTAreaInk& ink) {
  int32_t closest = 255;
  for (int32_t i = ink.count / 2; i <= ink.last(); ++i) {
    if (ink.isMark(i)) continue;
    const WTPoint p = ink.at(i);
    closest = std::min(closest, std::max(std::abs(p.x - ink.first.x), std::abs(p.y - ink.first.y)));
  }
  return closest;
}

void SettleColonByStrokes(WTCodeList& list, int32_t n, const WTAreaInk& ink) {
  const WTBox a = GetStrokeRect(ink, 0), b = GetStrokeRect(ink, 1);
  const int32_t w0 = a.width(), h0 = a.height(), w1 = b.width(), h1 = b.height();
  if (w0 < 0 || h0 < 0 || w1 < 0 || h1 < 0) return;
  const bool firstIsLong = h0 / (w0 + 1) > 2 && h0 / (h1 + 1) > 3;
  const bool secondIsLong = h1 / (w1 + 1) >= 3 && h1 / (h0 + 1) >= 4;
  if (firstIsLong || secondIsLong) Demote(list, n, u":");
}

void SymbolFilteringResult(WTCodeList& list, int32_t n, const WTAreaInk& ink) {
  static constexpr const char16_t* kSmallMarks = u"\u3002\u3001\":'\u2026\u00B7.`";
  static constexpr const char16_t* kByStrokes[] = {
      u",\u3002\u3001'(\u3008\u00B7\u3009)-./>_<@&~`\\|^{}\u02CA][\r\x1E \b",
      u"?!\":;\u300A\u300B=$][+\u00D7\uFFE1&@^{}\u2026*\u00F7\u00B1\u20AC%$@\uFFE5#*%",
      u"\u2026*\u00F7\u00B1\u20AC%$@\uFFE5#*%", u"\uFFE5#*%"};

  if (list.top() == ',' && ink.isFlatLine()) Promote(list, n, u" ");
  Demote(list, n, ink.height > ink.width ? u"-_\u2026~\b" : u"()|{}!:][");
  if (ink.longestStroke < g_WTShortStrokeLen) Promote(list, n, kSmallMarks);
  Demote(list, n,
         ink.longestStroke > g_WTLongStrokeLen ? kSmallMarks : u"()/\\|{}!$][\x1E\u00D7\uFFE1\u20AC\u00F7\u00B1");
  if (ink.strokes >= 1 && ink.strokes <= 4) Promote(list, n, kByStrokes[ink.strokes - 1]);

  switch (SymbolWritePosition(ink.box)) {
    case WTHeight::kHigh:
      Demote(list, n, u"_\u3001\u3002\u2026.,");
      break;
    case WTHeight::kLow:
      Demote(list, n, u"`\"'^~\u2026\u2018\u201C\u201D");
      break;
    case WTHeight::kMiddle:
      if (list.top() == '_') Promote(list, n, u"-");
      break;
  }
  if (ink.strokes == 2 && list.top() == ':') SettleColonByStrokes(list, n, ink);
}

}  // namespace

void SettleCaseByHeight(WTCodeList& list, int32_t n, const WTAreaInk& ink) {
  static constexpr const char16_t* kAlikeInBothCases = u"cosuvwxz";
  const int32_t area = AreaHeight();
  if (ink.height < static_cast<int32_t>(0.4 * area + 0.5)) {
    SmallLettersFirst(list, n, kAlikeInBothCases);
  } else if (ink.height > static_cast<int32_t>(0.66 * area + 0.5)) {
    CapitalsFirst(list, n, kAlikeInBothCases);
  }
}

void SettleDots(WTCodeList& list, const WTAreaInk& ink) {
  constexpr uint16_t kFullStop = '.', kMiddleDot = 0x00B7;
  if (ink.isDot()) {
    const bool low = ink.first.y - g_WTWritingArea.top > 2 * AreaHeight() / 3;
    MoveTo(list, 0, low ? kFullStop : kMiddleDot);
    return;
  }
  Demote(list, list.count, u".");
  Demote(list, list.count, u"\u00B7");
}

void AbcCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  if (ink.strokes == 1 && list.topIn(u"nA,") && ink.isFlatLine()) {
    Promote(list, close, u" ");
    return;
  }
  SettleCaseByHeight(list, close, ink);

  const int32_t longest = ink.longestStroke, shortLength = g_WTShortStrokeLen;
  if (longest > 0 && longest < shortLength) Promote(list, close, u"Ooead");
  if (longest > shortLength) Demote(list, close, u"Oo");
  if (longest > 0 && 2 * longest > 3 * shortLength) Demote(list, close, u"ABDEFHIJKLMPRSTUVWXYZbhjmnuz\x1E ");

  if (ink.strokes == 1) {
    Promote(list, close, u"abcdefghklmnopqrstuvwxyzABCDGIJKLMNOPQRSTUVWXYZ\r\x1E \b");
  } else if (ink.strokes == 2) {
    Promote(list, close, u"BDGKMNPQRTXYZfijkptxdVJzabghnuyqAEFGHIKkYNBR");
  } else if (ink.strokes == 3) {
    Promote(list, close, u"AEFGHIKkYNBR");
  }
  ConfuseAbcProc(list, close, ink);
}

void ConfuseAbcProc(WTCodeList& list, int32_t n, const WTAreaInk& ink) {
  n = std::max(n, 5);
  const int32_t shortLength = g_WTShortStrokeLen, down = ink.end.y - ink.first.y;
  if (list.top() == 'c' && 3 * ClosestReturn(ink) < shortLength) Promote(list, n, u"o");

  if (list.top() == 't' && ink.strokes == 1) Promote(list, n, u"l6");
  if (list.topIn(u"VvU") && down > shortLength) Promote(list, n, u"l");
  if (list.top() == 'w' && down >= shortLength) Promote(list, n, u"u");

  WTBox dot;
  const bool dotted = FindDot(ink, g_WTDotSize + 5, &dot) && dot.minY == ink.box.minY;
  if (list.topIn(u"zZt") && dotted) Promote(list, n, u"i");
  if (list.top() == 'i' && !dotted) Promote(list, n, u"t");
  if (list.top() == 'e' && ink.height > 4 * ink.width) Promote(list, n, u"l");
  if (list.topIn(u"cC") && ink.height > 3 * ink.width && ink.first.y == ink.box.minY) Promote(list, n, u"l");
}

void NumberCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  if (ink.longestStroke < g_WTShortStrokeLen) Promote(list, close, u"80");
  if (ink.longestStroke > g_WTLongStrokeLen) Demote(list, close, u"80");
  if (ink.strokes > 1) Promote(list, close, u"457");
  if (list.top() == '1' && IsNotEqualYWay(ink, ink.box)) Promote(list, close, u"76");
}

void SymbolCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  SettleDots(list, ink);
  if (ink.isTwoTaps()) MoveTo(list, 0, ':');
  SymbolFilteringResult(list, close, ink);
  AcrossCharProc(list, ink);
}

void AcrossCharProc(WTCodeList& list, const WTAreaInk& ink) {
  const int32_t n = list.count;
  if (list.topIn(u"\\/_-\b")) {
    Promote(list, n, ink.first.x > ink.end.x ? u"/\b" : u"\\-_");
    Promote(list, n, ink.first.y <= ink.end.y ? u"/\b\\-_" : u"\b-_");
  }
  if (list.topIn(u",e") && ink.end.y < ink.first.y && ink.end.x < ink.first.x) Promote(list, n, u"\b");
}
