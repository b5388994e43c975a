// Rules for ranges with a purpose of their own: pinyin, the calculator, letters with editing gestures.
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "handwriting/characters/rules.h"

namespace {

// Gives one code another name and takes out the second place that then has it.
void Rename(WTCodeList& list, uint16_t from, uint16_t to) {
  std::replace(list.codes, list.codes + list.count, from, to);
  const uint16_t* end = list.codes + list.count;
  const uint16_t* one = std::find<const uint16_t*>(list.codes, end, to);
  const uint16_t* two = one == end ? end : std::find(one + 1, end, to);
  if (two != end) RemoveAt(list, static_cast<int32_t>(two - list.codes));
}

// Answers how many leading candidates are still worth a look.
int32_t ReSortOrder(WTCodeList& list, const WTAreaInk& ink) {
  constexpr int32_t kNearby = 30;
  const int32_t n = list.count, w = ink.width, h = ink.height;
  const int32_t dx = ink.end.x - ink.first.x, dy = ink.end.y - ink.first.y;
  if (w / 2 > h && dx < -10) {
    MoveTo(list, 0, '\b');
    return n;
  }
  int32_t k = Demote(list, n, u".\b");
  if (ink.strokes == 1) {
    k = Demote(list, k, u"=\u00F7");
  } else if (ink.strokes == 2) {
    Promote(list, k, u"=X\u00D7+8\u00B1\u00F7*45");
  } else {
    Promote(list, k, u"\u00B1\u00F7*45");
  }

  // A writing that ends near its start is a closed shape.
  const int32_t far = std::max(w / 2, 55);
  if (std::abs(dx) > far || std::abs(dy) > far) {
    k = Demote(list, k, u"08");
  } else if (std::abs(dx) < std::min(w / 4, kNearby) && std::abs(dy) < std::min(h / 4, kNearby)) {
    Promote(list, k, u"08");
  }
  if (list.top() == '1' && IsNotEqualYWay(ink, ink.box)) Promote(list, k, u"67");
  if (list.top() == '/' && h > 2 * w + w / 2) Promote(list, k, u"1");
  return k;
}

// Keeps what a calculator takes among the first k codes, each sign under one name; answers how many are left.
int32_t PreCalCandRlt(WTCodeList& list, int32_t k) {
  int32_t kept = 0;
  bool times = false, over = false;
  for (int32_t i = 0; i < k; ++i) {
    uint16_t code = list.codes[i];
    if (IsListed(code, u"\u00D7X*")) {
      if (std::exchange(times, true)) continue;
      code = '*';
    } else if (IsListed(code, u"/\u00F7")) {
      if (std::exchange(over, true)) continue;
      code = '/';
    } else if (!IsListed(code, u"0123456789+=-\b\u00B1)(.")) {
      continue;
    }
    list.codes[kept++] = code;
  }
  return kept;
}

bool RunsLeftwards(const WTAreaInk& ink) {
  for (int32_t i = 1; i <= ink.last(); ++i) {
    if (ink.at(i).x > ink.at(i - 1).x) return false;
  }
  return true;
}

}  // namespace

void PinyinFilteringResult(WTCodeList& list) {
  Rename(list, 0x02CA, '/');
  Rename(list, '.', 0x00B7);
  Promote(list, list.count, u"abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ-/V\\\u00B7\b\u02CA");
}

void CalFilteringResult(WTCodeList& list, const WTAreaInk& ink) {
  const bool isDot = ink.height < g_WTDotSize && ink.width < g_WTDotSize;
  if (isDot) MoveTo(list, 0, '.');
  const int32_t k = isDot ? list.count : ReSortOrder(list, ink);
  CutBehind(list, PreCalCandRlt(list, std::min(k, 5)));
}

void DistinguishEngCharwithBack(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  if (ink.strokes != 1 || !RunsLeftwards(ink)) return;
  if (list.topIn(u"xXe") || ink.width > 2 * ink.height) Promote(list, close, u"\b\r");
}

// Characters that differ in whether the last stroke ends in a hook, above the lowest point.
void PublicPostProc(WTCodeList& list, const WTAreaInk& ink) {
  static constexpr struct { uint16_t straight, hooked; } kPairs[] = {{0x5E72, 0x4E8E}, {'T', 0x4E01}};
  const int32_t rise = ink.box.maxY - ink.end.y;
  for (const auto& pair : kPairs) {
    const char16_t straight[] = {pair.straight, 0}, hooked[] = {pair.hooked, 0};
    if (list.top() == pair.straight && rise >= 3) {
      Promote(list, list.count, hooked);
    } else if (list.top() == pair.hooked && rise == 0) {
      Promote(list, list.count, straight);
    }
  }
}
