// Points and commas that were read as a part of the letter beside them.
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/marks.h"
#include "handwriting/post/latin/words.h"

namespace {

bool DrawnLeft(const HcrLatinStrokeBox& stroke) { return stroke.endX < stroke.startX; }
bool IsSmall(const HcrLatinStrokeBox& stroke, int limit) { return WidthOf(stroke) < limit && HeightOf(stroke) < limit; }
bool IsSpeck(const HcrLatinStrokeBox& stroke) { return WidthOf(stroke) < 4 && HeightOf(stroke) < 6; }
bool IsCapital(uint16_t code) { return code >= 'A' && code <= 'Z'; }
bool IsDottedLetter(uint16_t code) { return code == 'i' || code == 'j'; }

// The edges of a word, as they are before anything is taken away.
struct WordEdges {
  HcrWordStrokes strokes;
  HcrLatinStrokeBox first, last;
  HcrLatinBox butFirst, butLast;

  // Needs at least two strokes. With just two, `butFirst` is the box of the last and `butLast`
  // that of the first.
  explicit WordEdges(const HcrWordStrokes& of) : strokes(of), first(of[0]), last(of.last()) {
    butFirst = BoxOf(of[1]);
    butLast = BoxOf(of[0]);
    for (int i = 2; i < of.count; ++i) WidenBox(&butFirst, of[i]);
    for (int i = 1; i + 1 < of.count; ++i) WidenBox(&butLast, of[i]);
  }
};

class EdgeMarks {
 public:
  explicit EdgeMarks(HcrLatinText* text) : t(*text), band_(t.metrics().band()), mid_(t.metrics().mid()) {}

  void place() {
    for (int w = 0; w < t.wordCount(); ++w) {
      const HcrWordStrokes strokes = t.strokes(w);
      if (strokes.count < 2) continue;
      const WordEdges edges(strokes);
      // The first word has no previous letter to measure from. Taking a mark away can change w, so
      // it goes by pointer: takeLast and the loop go on from where it was left, while `edges`
      // still describes the whole word.
      if (w > 0) takeFirst(&w, edges);
      takeLast(&w, edges);
    }
  }

 private:
  // How far below the top of a letter something begins, in parts of its height.
  static bool beginsLow(const HcrLatinStrokeBox& stroke, const HwrHmmCharRow& letter) {
    // For a letter 40 high, that is more than 16 below its top.
    return stroke.minY - letter.minY > 0.4 * HeightOf(letter);
  }

  void takeFirst(int* w, const WordEdges& edges) {
    const HcrLatinStrokeBox& first = edges.first;
    const HwrHmmCharRow &letter = t.letter(*w, 0), &previous = t.last(*w - 1);
    const uint16_t code = letter.code;
    const bool isMark = Contains(u"!',-.:;?\u2026", code);
    // A stroke that passes these tests is settled here, even when takeSmallFirst decides to leave
    // it.
    if (!isMark && first.pointCount <= 10 && first.startX > previous.maxX - 0.6 * WidthOf(previous) &&
        first.startY - first.minY < 0.25 * HeightOf(first) && isSmallFirst(*w, edges)) {
      takeSmallFirst(w, edges);
      return;
    }
    uint16_t mark = 0;
    // Two chances remain. The stroke begins in the lowest quarter of the letter (below 130 for one
    // from 100 to 140) and the rest of the word stands well away from the previous word. Or it
    // begins below the middle, in a word of two or more letters, with a gap behind it that is
    // wider than the band.
    if (first.minY > letter.maxY - HeightOf(letter) / 4) {
      if (!Contains(kPunctuation, code) && first.maxX < edges.butFirst.minX &&
          edges.butFirst.minX - previous.maxX > 2 * HeightOf(letter) / 3 && t.standsAlone(first)) {
        mark = lowFirstMark(*w, edges);
      }
    } else if (edges.butFirst.minX - first.maxX > band_ && first.minY > mid_ && t.length(*w) >= 2) {
      mark = farFirstMark(letter, previous, first);
    }
    if (mark) hcrLatinSplitChar(&t, w, mark, SplitAt::kStart);
  }

  bool isSmallFirst(int w, const WordEdges& edges) const {
    const HcrLatinStrokeBox& first = edges.first;
    const int size = std::max(WidthOf(first), HeightOf(first)), rest = HeightOf(edges.butFirst);
    const int least = std::min<int>(rest, t.metrics().base);
    if (size < 0.25 * least && first.maxX < edges.butFirst.minX) {
      const int n = t.length(w);
      if (n == 1 ? first.minY - edges.butFirst.minY > 0.4 * rest
                 : beginsLow(first, t.last(w)) || beginsLow(first, t.letter(w, n - 2))) {
        return true;
      }
    }
    // A stroke far from the rest may be larger. With a base of 40 and a rest 50 high, one close by
    // must stay under 10, but one more than 30 away under 14.
    return edges.butFirst.minX - first.maxX > 0.6 * std::max<int>(t.metrics().base, rest) && size < 0.35 * least;
  }

  void takeSmallFirst(int* w, const WordEdges& edges) {
    const HcrLatinStrokeBox& first = edges.first;
    const HwrHmmCharRow& letter = t.letter(*w, 0);
    // An i or j of fewer than three strokes has none to spare: the first may be its dot.
    if (!t.standsAlone(first) || (IsDottedLetter(letter.code) && t.strokeCount(letter) < 3)) return;
    uint16_t mark = t.reads(*w, u"com") || IsCapital(letter.code) || first.pointCount < 4 ? '.' : ',';
    // This overrules the comma: a speck, or a flat stroke that isn't drawn to the left, is a full
    // stop however many points it has.
    if (IsSpeck(first) || (!DrawnLeft(first) && HeightOf(first) <= 0.2 * HeightOf(edges.butFirst))) mark = '.';
    hcrLatinSplitChar(&t, w, mark, SplitAt::kStart);
  }

  uint16_t lowFirstMark(int w, const WordEdges& edges) const {
    const HcrLatinStrokeBox& first = edges.first;
    if (t.reads(w, u"com") || IsCapital(t.letter(w, 0).code) || first.pointCount <= 3) return '.';
    if (DrawnLeft(first)) return ',';
    // Zero leaves the stroke with its letter. One that isn't drawn to the left must be small, or
    // clear of the next stroke, to be a full stop.
    return IsSmall(first, band_ / 2) || edges.strokes[1].minX > first.maxX + 1 ? '.' : 0;
  }

  uint16_t farFirstMark(const HwrHmmCharRow& letter, const HwrHmmCharRow& previous,
                        const HcrLatinStrokeBox& first) const {
    // The mark must be the lesser part of its run: in a run of 30 points, a mark of 8 leaves 21
    // once the pen lift behind it is taken off, and 8 is fewer. The letter must also begin later
    // in the ink than the first letter of the text.
    if (letter.run[0] <= t.letter(0, 0).run[0] || !IsPenUp(t.point(first.startIndex + first.pointCount)) ||
        previous.maxX >= first.minX || first.pointCount >= letter.runLength[0] - first.pointCount - 1) {
      return 0;
    }
    if (DrawnLeft(first) && first.pointCount > 3) return ',';
    return IsSmall(first, band_ / 2) || first.pointCount < 4 ? '.' : 0;
  }

  void takeLast(int* w, const WordEdges& edges) {
    // Keeps the small-stroke path from making a mark of a colon's upper dot; lowLastMark is still
    // tried.
    const bool isColon = isUpperDotOfColon(*w, edges.last);
    if (t.last(*w).code == '!' && edges.strokes.count == 2 && followsDigit(*w)) {
      takePointOfOne(w, edges);
      return;
    }
    if (!isColon && isSmallLast(*w, edges)) {
      takeSmallLast(w, edges);
    } else if (const uint16_t mark = lowLastMark(*w, edges)) {
      hcrLatinSplitChar(&t, w, mark, SplitAt::kEnd);
    }
  }

  // The next word is the lower dot of a colon, and this stroke the upper one.
  bool isUpperDotOfColon(int w, const HcrLatinStrokeBox& last) const {
    if (w + 1 >= t.wordCount()) return false;
    const HwrHmmCharRow& next = t.letter(w + 1, 0);
    if (next.code != ':' || t.strokeCount(next) != 1 || hcrLatinSlotStrokeCount(t, next) != 1 ||
        !t.followsPenUp(next) || !IsPenUp(t.point(last.startIndex - 1))) {
      return false;
    }
    const HcrLatinStrokeBox& dot = t.strokes(next)[0];
    const int dx = dot.startX - last.startX, dy = dot.startY - last.startY, height = HeightOf(dot);
    // The lower dot must start at least twice its height below the other and hardly to the right
    // of it: with a height of 6, 12 or more down and at most 3 across.
    return dx < std::max(dy, 2) && dx <= std::max(height / 2, 2) && 2 * height <= dy;
  }

  bool followsDigit(int w) const {
    const int n = t.length(w);
    if (n < 2 && w == 0) return false;
    const uint16_t code = n >= 2 ? t.letter(w, n - 2).code : t.last(w - 1).code;
    return IsDigit(code);
  }

  // "1." was read as an exclamation mark, or its point alone was.
  void takePointOfOne(int* w, const WordEdges& edges) {
    if (edges.last.minX <= edges.first.maxX + 3 || edges.last.maxY >= edges.first.maxY) return;
    HwrHmmCharRow& mark = t.last(*w);
    // A mark of two strokes holds both: its point is split off, and what stays becomes the 1, but
    // only if the split worked. A mark of one stroke is just the point, with a digit already
    // before it, so it moves to a word of its own and w moves along.
    if (t.strokeCount(mark) > 1) {
      if (hcrLatinSplitChar(&t, w, '.', SplitAt::kEnd)) mark.code = '1';
      return;
    }
    if (!MoveEndToNewWord(&t, *w, 1)) return;
    mark.code = '.';
    ++*w;
  }

  bool isSmallLast(int w, const WordEdges& edges) const {
    const HcrLatinStrokeBox& last = edges.last;
    const HwrHmmCharRow& letter = t.last(w);
    const int size = std::max(WidthOf(last), HeightOf(last)), rest = HeightOf(edges.butLast), n = t.length(w);
    // With a rest 50 high and a base of 40, anything over 10 is too large.
    if (size > 0.25 * std::min<int>(rest, t.metrics().base)) return false;
    if (n == 1) {
      if (last.minY - edges.butLast.minY <= 0.4 * rest) return false;
    } else {
      const HwrHmmCharRow& before = t.letter(w, n - 2);
      if (HeightOf(last) >= 0.7 * std::min(HeightOf(letter), HeightOf(before))) return false;
      if (!beginsLow(last, letter) && !beginsLow(last, before)) return false;
    }
    return last.startX > letter.maxX - 0.6 * WidthOf(letter) && WidthOf(last) < 0.3 * WidthOf(edges.butLast) &&
           letter.code != u'а' && !Contains(u"!%',-.:;?\u2026", letter.code);
  }

  void takeSmallLast(int* w, const WordEdges& edges) {
    const HcrLatinStrokeBox& last = edges.last;
    if (!t.standsAlone(last) || belongsToLetter(*w, edges)) return;
    uint16_t mark = last.pointCount >= 4 ? ',' : '.';
    if (IsSpeck(last) || (!DrawnLeft(last) && HeightOf(last) <= 0.2 * HeightOf(edges.butLast))) mark = '.';
    hcrLatinSplitChar(&t, w, mark, SplitAt::kEnd);
  }

  // The dot of an i, or of an exclamation mark that follows.
  bool belongsToLetter(int w, const WordEdges& edges) const {
    const HcrLatinStrokeBox &last = edges.last, &before = edges.strokes[edges.strokes.count - 2];
    const HwrHmmCharRow& letter = t.last(w);
    if (IsDottedLetter(letter.code) && t.strokeCount(letter) < 3) {
      const int height = HeightOf(before);
      // The taller of the last two strokes is the stem. The last one stays if it is the dot above
      // the stem, or the stem itself, drawn after its dot.
      if (height > HeightOf(last) ? before.minY > last.maxY : before.minY < last.maxY && height < HeightOf(last)) {
        return true;
      }
    }
    if (w + 1 >= t.wordCount()) return false;
    const HwrHmmCharRow& next = t.letter(w + 1, 0);
    // An exclamation mark of one stroke, wholly above this much smaller one, still lacks its dot,
    // and this is it.
    return next.code == '!' && t.strokeCount(next) == 1 && next.maxY < last.minY && HeightOf(last) < HeightOf(next) / 5;
  }

  uint16_t lowLastMark(int w, const WordEdges& edges) const {
    const HcrLatinStrokeBox &last = edges.last, &before = edges.strokes[edges.strokes.count - 2];
    const HwrHmmCharRow& letter = t.last(w);
    const int height = HeightOf(letter);
    // Letters such as Ц end in a tail at the lower right, just where a comma would be.
    if (last.minY <= letter.maxY - height / 4 || Contains(kPunctuation, letter.code) ||
        edges.butLast.maxX - height / 4 >= last.minX || Contains(u"ДЦШдцш", letter.code)) {
      return 0;
    }
    // The mark needs room behind it: with a letter 60 high, the next word has to begin more than
    // 40 to the right of the other strokes.
    if (w + 1 < t.wordCount() && t.letter(w + 1, 0).minX - edges.butLast.maxX <= 2 * height / 3) return 0;
    if (!t.standsAlone(last) || edges.butLast.maxX >= last.startX) return 0;
    if (last.pointCount <= 3) return '.';
    if (DrawnLeft(last)) return ',';
    return IsSmall(last, band_ / 2) || last.minX > before.maxX + 1 ? '.' : 0;
  }

  HcrLatinText& t;
  int band_, mid_;
};

}  // namespace

void TakeEdgeMarks(HcrLatinText* text) { EdgeMarks(text).place(); }
