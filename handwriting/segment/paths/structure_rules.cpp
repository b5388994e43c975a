/*
 * Works out how much to add to the score of a run of groups, from its shape and from what it and
 * the runs inside and beside it were read as. amountFor gathers the run in a Whole, tries the
 * rules for marks, dots and a lone radical, and hands runs of two or more groups to AmountOfParts.
 * The first rule with an answer wins, so amounts are not added up. A positive amount favours
 * keeping the groups together as one character, a negative one favours cutting.
 */
#include "handwriting/segment/paths/structure_rules.h"

#include <cstdlib>

#include "handwriting/characters/candidates.h"
#include "handwriting/segment/paths/component_tables.h"
#include "handwriting/segment/paths/components.h"
#include "handwriting/segment/paths/confidence.h"
#include "handwriting/segment/paths/structure_lists.h"

namespace {

bool IsLetterOrDigit(uint16_t code) { return (code >= 'a' && code <= 'z') || (code >= '0' && code <= '9'); }

// A run of groups and what was read in it and in the runs around it.
struct Whole {
  const StructureRules& rules;
  const SegRuns& runs;
  int i, e, k;  // first and last group, and how many follow the first
  const HcrSegCandRecog& reading;
  uint16_t c;                  // what it was read as
  const HcrStrokeInfo* prims;  // its strokes
  int n;
  // The box starts inside out, so that the first group sets all four sides.
  int left = 0x7FFF, right = -0x8000, top = 0x7FFF, bottom = -0x8000;

  // Members are set in the order of their declaration, so runs must stay above reading and prims,
  // which use it. The strokes of the groups must follow one another in the line, as prims and n
  // describe them as one stretch.
  Whole(const StructureRules& rules, int first, int last)
      : rules(rules),
        runs(rules.runs),
        i(first),
        e(last),
        k(last - first),
        reading(runs.reading(first, last)),
        c(reading.codes[0]),
        prims(runs.line.prims + runs.groups[first].firstStroke),
        n(0) {
    for (int a = first; a <= last; ++a) {
      const HcrPreSegRecord& group = g(a);
      n += group.strokeCount;
      left = std::min<int>(left, group.x0);
      right = std::max<int>(right, group.x1);
      top = std::min<int>(top, group.y0);
      bottom = std::max<int>(bottom, group.y1);
    }
  }
  const HcrPreSegRecord& g(int a) const { return runs.groups[a]; }
  int width() const { return right - left; }
  int height() const { return bottom - top; }
  // Negative when the boxes overlap; needs a group before a.
  int gap(int a) const { return g(a).x0 - g(a - 1).x1; }
  int quarter() const { return rules.coreHeight >> 2; }
  // The first or second candidate of a run; 0xFFFF for a run that doesn't exist.
  uint16_t read(int first, int last, int place = 0) const {
    // Lets the rules ask for runs past either end of the line or longer than were read: 0xFFFF
    // matches no listed character.
    const bool exists = first >= 0 && first <= last && last < runs.count && last - first < runs.longest;
    return exists ? runs.reading(first, last).codes[place] : uint16_t{0xFFFF};
  }
  bool has(int first, int last, uint16_t code) const {
    return read(first, last) == code || read(first, last, 1) == code;
  }
  bool strokeCountsAre(int first, int second, int third) const {
    return g(i).strokeCount == first && g(i + 1).strokeCount == second && g(i + 2).strokeCount == third;
  }
  // An end of the line counts as enough room.
  bool standsApart() const {
    return (i == 0 || quarter() < left - g(i - 1).x1) && (e == runs.count - 1 || quarter() < g(e + 1).x0 - right);
  }
};

// A letter or mark of a dot and a stroke: i, j, and the like.
bool IsDottedPair(const Whole& w) {
  if (w.n != 2 || !w.standsApart()) return false;
  const HcrStrokeInfo &p0 = w.prims[0], &p1 = w.prims[1];
  // With a refSize of 50, a dot must be under 20 both ways. The second stroke may start less than
  // 20 to the right of the first, but may lie up to 49 to its left.
  const int reference = w.rules.refSize, t = 2 * reference / 5;
  const auto isSmall = [=](const HcrStrokeInfo& p) { return p.h < t && p.aw < t; };
  const bool areClose = (p1.x0 <= p0.x1 || p1.x0 - p0.x1 < t) && (p0.x0 <= p1.x1 || p0.x0 - p1.x1 < reference);
  if (!areClose) return false;
  // The dot was written first here; the return below takes the marks whose dot comes second.
  if ((t <= p1.h || t <= p1.w) && isSmall(p0)) {
    if (IsListed(w.c, u"ij") && 2 * p1.aw < p1.h) return true;
    if (IsListed(w.c, u"ij：:；;") && p1.aw < t) return true;
  }
  return isSmall(p1) && ((IsListed(w.c, u"！!") && p0.h > 2 * p0.aw) || (IsListed(w.c, u"?:？：") && p0.aw < t));
}

bool IsTripleOfDots(const Whole& w) {
  if (w.n != 3 || !w.standsApart()) return false;
  const int reference = w.rules.refSize;
  for (int p = 0; p < 3; ++p) {
    // With a refSize of 60, each dot must be under 40 high and under 40 wide; the middle one may
    // be up to 49 wide.
    if (3 * w.prims[p].h >= 2 * reference || 3 * w.prims[p].aw >= (p == 1 ? 2.5 : 2) * reference) return false;
  }
  // Neighbours are compared, not the outer two, so a row of dots may slope.
  const auto areLevel = [&](int a, int b) { return std::abs(w.prims[a].cy - w.prims[b].cy) < reference >> 1; };
  return areLevel(0, 1) && areLevel(1, 2);
}

// Only the three dots of water: the character follows.
bool IsLoneWaterRadical(const Whole& w) {
  const bool looksSo = (w.n == 3 && w.c == u'三') || (w.n == 2 && w.c == 'i');
  if (!looksSo || w.e + 1 >= w.runs.count || 3 * w.width() >= w.rules.coreHeight ||
      6 * w.gap(w.e + 1) >= w.rules.coreHeight) {
    return false;
  }
  // A character that isn't listed gives the end of the list, which lies behind every found place.
  // That also covers a run that doesn't exist: it can't come before the other one, so its reading
  // isn't fetched below.
  const auto placeOf = [&](int last) {
    const char16_t* place = kWaterLeft;
    for (const uint16_t code = w.read(w.i, last); *place && *place != code;) ++place;
    return place;
  };
  // The longer extension only counts when its character stands earlier in the list.
  const char16_t *one = placeOf(w.e + 1), *two = placeOf(w.e + 2);
  if (!*one && !*two) return false;
  const HcrSegCandRecog& extension = w.runs.reading(w.i, two < one ? w.e + 2 : w.e + 1);
  // The radical counts as alone when the extension's third candidate is at least as far behind its
  // best. Distances of 100 and 150 against 100 and 180 give 15000 <= 18000, so it does.
  return int64_t{w.reading.dists[2]} * extension.dists[0] <= int64_t{w.reading.dists[0]} * extension.dists[2];
}

// Three or four single strokes side by side, each read as a small letter or digit, are more likely
// a word or number than one character. One overlap is enough to end the rule.
int AmountOfLetterRun(const Whole& w) {
  if (w.k != 2 && w.k != 3) return 0;
  for (int a = w.i; a <= w.e; ++a) {
    if (w.g(a).strokeCount != 1 || !IsLetterOrDigit(w.read(a, a)) || (a > w.i && w.gap(a) < 0)) return 0;
  }
  return w.k == 2 ? -375 : -500;
}

// The first group must be a small dot and the next must begin with an upright stroke at least
// twice as high as it is wide. Needs a second group.
bool HasHeartLeft(const Whole& w) {
  const HcrPreSegRecord& dot = w.g(w.i);
  const HcrStrokeInfo& p = w.runs.line.prims[w.g(w.i + 1).firstStroke];
  return dot.strokeCount == 1 && 2 * dot.height < w.height() && 3 * dot.width < w.width() && 2 * dot.width < p.h &&
         3 * dot.height < 2 * p.h && 2 * p.aw < p.h && SpreadOf(w.reading) > 120 && w.width() < 2 * w.height() &&
         IsListed(w.c, kHeartLeft);
}

bool HasWaterLeft(const Whole& w) {
  if (w.n < 4 || !IsListed(w.c, kWaterLeft)) return false;
  const HcrStrokeInfo* s = w.prims;
  const auto isDot = [](const HcrStrokeInfo& stroke) { return stroke.kind == 22 || stroke.kind == 3; };
  // y grows downwards, so a stroke that ends at a smaller y rises.
  const bool rises = (s[2].kind == 1 || s[2].kind == 3 || s[2].kind == 25) && s[2].lastY < s[2].firstY;
  const int middle = (w.left + w.right) >> 1;
  return isDot(s[0]) && isDot(s[1]) && rises && s[0].x1 < middle && s[1].x1 < middle && s[2].cx < middle &&
         SpreadOf(w.reading) > 125;
}

// Both sides of a character, each read alone.
int AmountOfSides(const Whole& w) {
  // A row holds the character, its left side and its right side. Both sides found at one cut give
  // 3000, one side alone 600, and a wide run without them loses 428.
  if (w.width() > 2 * w.rules.coreHeight) return 0;
  const char16_t* row = FindComponents(g_LRCh, 3, w.c);
  if (!row) return 0;
  const int i = w.i, e = w.e;
  const auto splitsAt = [&](int lastOfLeft, int firstOfRight) {
    return w.has(i, lastOfLeft, row[1]) && w.has(firstOfRight, e, row[2]);
  };
  // The cuts tried depend on the number of groups: two are cut 1+1, three 1+2 or 2+1, four 2+2,
  // 1+3 or 3+1, and five 2+3 or 3+2. Longer runs have no such test.
  switch (w.k) {
    case 1:
      if (splitsAt(i, e)) return 3000;
      break;
    case 2:
      if (splitsAt(i, i + 1) || splitsAt(i + 1, e)) return 3000;
      break;
    case 3:
      if (splitsAt(i + 1, e - 1) || splitsAt(i, i + 1) || splitsAt(i + 2, e)) return 3000;
      break;
    case 4:
      if (splitsAt(i + 1, e - 2) || splitsAt(i + 2, e - 1)) return 3000;
      break;
  }
  // One side is weaker evidence, so the reading must be clear as well: the fifth candidate more
  // than a quarter farther than the best, and the run narrower than one and a half times its
  // height.
  if (4 * w.reading.dists[4] > 5 * w.reading.dists[0] && 3 * w.height() > 2 * w.width() &&
      (w.read(e, e) == row[2] || w.read(e - 1, e) == row[2] || w.read(i, i) == row[1] || w.read(i, i + 1) == row[1])) {
    return 600;
  }
  if (w.width() <= 1.2 * w.height()) return 0;
  if (w.k == 1) return w.read(i, i) != row[1] && w.c != row[2] ? -428 : 0;
  // k is at least 2 here, so these runs of one to three groups stay inside the whole. A side found
  // even as second candidate spares it the deduction.
  for (int a = 0; a < 3; ++a) {
    if (w.has(i, i + a, row[1]) || w.has(e - a, e, row[2])) return 0;
  }
  return -428;
}

// One side, of one to `k` groups. The other one is no character of its own.
template <typename Read>
int AmountOfSide(int k, uint16_t part, Read read) {
  if (k > 3) return 0;
  // The outer loop goes by candidate, so a best reading at any length beats a second one at a
  // shorter length. As a stays below k, at least one group is left for the other side.
  for (int place = 0; place < 2; ++place) {
    for (int a = 0; a < k; ++a) {
      if (read(a, place) == part) return place == 0 ? 1500 : 600;
    }
  }
  return 0;
}

int AmountOfRightPart(const Whole& w) {
  const char16_t* row = FindComponents(kRightParts, 2, w.c);
  if (!row || w.k > 3) return 0;
  // A gap of a quarter of the core height or more speaks against one character.
  for (int a = w.i + 1; a <= w.e; ++a) {
    if (w.gap(a) >= w.quarter()) return 0;
  }
  const uint16_t part = row[1];
  const int e = w.e;
  if (w.k == 1) return w.read(e, e) == part ? 1500 : 0;
  // For three groups the part may be the last one or two; for four groups, the last two or three.
  const int shortest = w.k - 2;  // of the two runs at the end that may be the part
  if (w.read(e - shortest, e) == part || w.read(e - shortest - 1, e) == part) return 1500;
  return w.read(e - shortest - 1, e, 1) == part ? 600 : 0;
}

int AmountOfLastDot(const Whole& w) {
  const HcrPreSegRecord& dot = w.g(w.e);
  const int core = w.rules.coreHeight;
  if (dot.strokeCount != 1) return 0;
  if (3 * dot.height < core && 3 * dot.width < core && w.gap(w.e) < w.quarter()) {
    // A foot dot must start below the top of the run. The characters of kDotted also need
    // something that reaches lower than the dot.
    if (w.top < dot.y0) {
      if (IsListed(w.c, kHeartBelow)) return 1000;
      if (dot.y1 < w.bottom && IsListed(w.c, kDotted)) return 1000;
    }
    if (dot.y1 < (w.top + w.bottom) / 2 && IsListed(w.c, kDotUpperRight)) return 1500;
  }
  // A last group read as a full stop and clear of the rest is better cut off.
  return w.read(w.e, w.e) == u'。' && w.gap(w.e) > 0 ? -750 : 0;
}

// An amount of 0 means that a rule has nothing to say and the next is asked; any other ends the
// search, a deduction included. The order thus decides which rule speaks for a character that
// several lists hold.
int AmountOfParts(const Whole& w) {
  const int i = w.i, e = w.e, k = w.k;
  const uint16_t c = w.c;
  if (k == 2) {
    if (IsListed(c, u"扪们") && w.read(e - 1, e) == u'门' && w.g(i + 1).strokeCount == 2 &&
        w.g(i + 2).strokeCount == 1) {
      return 3000;
    }
    if (c == u'心' && w.strokeCountsAre(1, 2, 1)) return 3000;
  }
  if ((k == 2 || k == 3) && IsListed(c, u"斑班") && w.has(i, i, u'王') && w.has(e, e, u'王')) return 3000;
  if (const int amount = AmountOfLetterRun(w)) return amount;
  if (w.rules.hasRadicals && (HasHeartLeft(w) || HasWaterLeft(w))) return 3000;
  if (k == 1 && w.g(i).strokeCount == 2 && IsListed(c, kGates)) return 1500;
  if (const int amount = AmountOfSides(w)) return amount;
  if (const char16_t* row = FindComponents(g_LCh, 2, c)) {
    const auto left = [&](int a, int place) { return w.read(i, i + a, place); };
    if (const int amount = AmountOfSide(k, row[1], left)) return amount;
  }
  if (const char16_t* row = FindComponents(g_RCh, 2, c)) {
    const auto right = [&](int a, int place) { return w.read(e - a, e, place); };
    if (const int amount = AmountOfSide(k, row[1], right)) return amount;
  }
  if (const int amount = AmountOfRightPart(w)) return amount;
  return AmountOfLastDot(w);
}

}  // namespace

int StructureRules::amountFor(int first, int last) const {
  const Whole w(*this, first, last);
  if (w.c == 0xFFFF) return 0;
  // A run marked as too wide, or with too many strokes for a segment, gets nothing, so that no
  // bonus can bring it back. Single groups are let through to the rules for marks.
  if (w.k >= 1 && (runs.score(first, last) <= kTooWide || w.width() > 2 * coreHeight || w.n > kMaxSegStrokes)) return 0;
  if (w.n == 1 && IsListed(w.c, u"O0o。")) return 1500;
  if (IsDottedPair(w) || IsTripleOfDots(w)) return 1500;
  if (hasRadicals && IsLoneWaterRadical(w)) return -3000;
  // The rules for parts look at the group after the first, so a single group must not reach them.
  return w.k >= 1 ? AmountOfParts(w) : 0;
}
