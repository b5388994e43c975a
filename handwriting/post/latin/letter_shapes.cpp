// Letters that were mistaken for others, told by the way they were written.
#include <cstdlib>

#include "base/numbers.h"
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/ink/fast_sqrt.h"
#include "handwriting/post/latin/diacritics.h"
#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/words.h"

namespace {

// The length of the steps of a stroke that run to the right and that `counts` takes, in 16 bits.
template <typename Test>
int LengthRight(std::span<const HmmPoint> points, Test counts) {
  uint16_t length = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    const HmmPoint from = points[i - 1], to = points[i];
    if (from.y == 0xFFFF || to.y == 0xFFFF || to.x <= from.x || !counts(from, to)) continue;
    const int64_t dx = to.x - from.x, dy = to.y - from.y;
    length = static_cast<uint16_t>(length + FastSqrt2(Clamp<uint32_t>(dx * dx + dy * dy)));
  }
  return length;
}

// The foot of an L, at the start of a text.
void ReadFoot(const HcrLatinText& t) {
  // The first l becomes L when its single stroke goes down and then right along the bottom. With a
  // height of 40 it must be wider than 10 and end more than 20 below its start. The pen must be
  // lifted behind it, since a line drawn on to the next letter runs right as well.
  if (t.wordCount() < 2) return;
  HwrHmmCharRow& letter = t.letter(0, 0);
  if (letter.code != 'l' || t.strokeCount(letter) != 1) return;
  const HcrLatinStrokeBox& stroke = t.strokes(letter)[0];
  const int height = HeightOf(stroke) + 1, width = WidthOf(stroke) + 1;
  if (width <= 0.25 * height || stroke.endY - stroke.startY <= 0.5 * height) return;
  if (!IsPenUp(t.point(stroke.startIndex + stroke.pointCount))) return;
  const std::span<const HmmPoint> secondHalf = t.points(stroke).subspan(stroke.pointCount / 2);
  const int foot = LengthRight(secondHalf, [&](HmmPoint from, HmmPoint to) {
    return static_cast<int16_t>(to.y) >= CentreY(stroke) && std::abs(to.y - from.y) < to.x - from.x;
  });
  if (0.3 * HeightOf(stroke) < foot) letter.code = 'L';
}

// A 6 has only one line in its upper half.
void ReadSix(const HcrLatinText& t, HwrHmmCharRow* letter) {
  constexpr int kRows = 100;
  if (letter->code != '0' || letter->maxY >= kRows || t.strokeCount(*letter) != 1) return;
  const HcrLatinStrokeBox& stroke = t.strokes(*letter)[0];
  const std::span<const HmmPoint> ink = t.ink(*letter);
  // A 0 closes near its start, while a 6 ends far below it. The letter must also be drawn apart
  // from its neighbours, so that no joining line is counted as part of it.
  if (stroke.endY - stroke.startY <= 0.4 * HeightOf(stroke) || t.continuesInk(*letter) || !IsPenUp(ink.back())) return;
  int crossings[kRows] = {};
  int top = kRows, bottom = -1, last = -1;
  for (HmmPoint point : ink) {
    if (IsPenUp(point) || point.y >= kRows) break;
    const int y = point.y;
    if (last < 0) ++crossings[y];
    // Counts how often the pen passes each row. The row it comes from was counted by the step
    // before and is left out: from 3 down to 5 adds to rows 4 and 5, back up to 3 adds to 4 and 3.
    for (int row = last + 1; last >= 0 && row <= y; ++row) ++crossings[row];
    for (int row = y; row < last; ++row) ++crossings[row];
    top = std::min(top, y);
    bottom = std::max(bottom, y);
    last = y;
  }
  if (last < 0) return;
  // The round of a 0 passes its rows twice, a 6 passes its upper ones once. With ink from row 10
  // to 50, rows 10 to 29 are looked at and more than 12 of them must have a single pass.
  const int single = static_cast<int>(std::count(crossings + top, crossings + top + (bottom - top) / 2, 1));
  if (single > 0.3 * (bottom - top)) letter->code = '6';
}

bool HasLetter(const HcrLatinText& t, int word) {
  for (int i = 0; i < t.length(word); ++i) {
    const uint16_t code = t.letter(word, i).code;
    if (hcrLatinIsUpper(t.language(), code) || hcrLatinIsLower(t.language(), code)) return true;
  }
  return false;
}

// Digits and strokes among letters.
void ReadAmongLetters(const HcrLatinText& t, int word) {
  const int n = t.length(word);
  const bool hasLetter = HasLetter(t, word);
  const auto isLower = [&](int i) { return hcrLatinIsLower(t.language(), t.letter(word, i).code); };
  for (int i = 0; i < n; ++i) {
    HwrHmmCharRow& letter = t.letter(word, i);
    if (letter.code == '.' && WidthOf(letter) > 0 && HeightOf(letter) / WidthOf(letter) > 30) letter.code = 'I';
    if (letter.code == 'I') {
      if (i > 0 && isLower(i - 1) && (i == n - 1 || isLower(i + 1))) letter.code = 'l';
    } else if (letter.code >= '0' && letter.code <= '2' && n >= 2 && hasLetter) {
      const uint16_t before = i > 0 ? t.letter(word, i - 1).code : 0;
      const uint16_t behind = i + 1 < n ? t.letter(word, i + 1).code : 0;
      // A digit beside it, or a sign that goes with numbers, keeps it a digit. In "b0ok" the 0
      // becomes o, but in "b00k" each 0 protects the other.
      if (IsDigit(before) || before == '-' || before == ':' || IsDigit(behind) || behind == '%') continue;
      letter.code = static_cast<uint16_t>(u"olz"[letter.code - '0']);
    }
  }
}

// The arm of a 7.
void ReadSeven(const HcrLatinText& t, HwrHmmCharRow* letter) {
  // With a width of 20 and a height of 40, the arm must be longer than 10. It is made of steps
  // that start in the upper half and go right more than twice as far as they go up or down.
  if (letter->code != '1' || t.strokeCount(*letter) != 1) return;
  const HcrLatinStrokeBox& stroke = t.strokes(*letter)[0];
  if (WidthOf(stroke) <= 0.25 * HeightOf(stroke)) return;
  const int arm = LengthRight(t.points(stroke), [&](HmmPoint from, HmmPoint to) {
    return static_cast<int16_t>(from.y) < CentreY(stroke) && 2 * std::abs(to.y - from.y) < to.x - from.x;
  });
  if (arm > 0.5 * WidthOf(stroke)) letter->code = '7';
}

void ReadStrokes(HcrLatinText* text) {
  HcrLatinText& t = *text;
  t.forEachLetter([&](int w, int i, HwrHmmCharRow& letter) {
    ReadDiacritics(text, w, i);
    if (letter.code == '5' && t.strokeCount(letter) == 1 && HasLetter(t, w) &&
        !(i > 0 && IsDigit(t.letter(w, i - 1).code)) && !(i + 1 < t.length(w) && IsDigit(t.letter(w, i + 1).code))) {
      letter.code = 'S';
    }
    // The digits among letters have been read by now, so a 1 that was turned into l is no longer
    // tested for an arm.
    if (IsEnglish(t.language())) ReadSeven(t, &letter);
  });
}

// Bowl and stem of a P that stand apart.
void ReadLoneP(HcrLatinText* text) {
  HcrLatinText& t = *text;
  const HcrHmmLineGeom& prepared = *t.line.geom;
  if (t.wordCount() != 1 || t.line.lineCount >= 2 || prepared.strokeCount != 2) return;
  constexpr std::u16string_view kReadings[] = {u"#", u"D", u",", u"Pl", u"PI", u"PP", u"Pi", u"of", u"31"};
  if (std::none_of(std::begin(kReadings), std::end(kReadings), [&](auto reading) { return t.reads(0, reading); })) {
    return;
  }
  const HcrHmmStroke &bowl = prepared.strokes[0], &stem = prepared.strokes[1];
  const int n = bowl.pointCount;
  int far = 0;  // the last point at the bowl's right edge
  for (int i = 1; i < n; ++i) {
    if (t.point(i).x == bowl.right) far = i;
  }
  if (far == 0) return;
  const HmmPoint first = t.point(0), out = t.point(far), last = t.point(n - 1);
  const int middle = (bowl.left + bowl.right) / 2;
  // The bowl must start on the left, swing out to the right and come back lower down: its first
  // point lies above the turning point and its last one below.
  if (first.x >= middle || last.x > 1.3 * middle || out.x <= middle || first.y >= out.y || last.y <= out.y) return;
  const int stemWidth = stem.right - stem.left, stemHeight = stem.bottom - stem.top;
  const int halfBowl = (bowl.right - bowl.left) / 2, bowlHeight = bowl.bottom - bowl.top;
  if (stemHeight < 4 * stemWidth || stem.right - stemWidth / 2 >= bowl.left + halfBowl ||
      bowl.left >= stem.right + halfBowl) {
    return;
  }
  // For a bowl from 20 to 40, the stem must be longer than 28, start between 10 and 40 and end
  // below 40.
  if (stemHeight <= 1.4 * bowlHeight || bowl.bottom >= stem.bottom || stem.top <= bowl.top - bowlHeight / 2 ||
      bowl.bottom <= stem.top) {
    return;
  }
  t.letter(0, 0).code = 'P';
  if (t.length(0) == 2) RemoveLetter(text, 0, 1);
}

// A dot that is nothing else on the page.
void ReadLoneDot(const HcrLatinText& t) {
  if (t.wordCount() != 1 || !t.isLone(0, '-') || t.line.pageStrokeCount != 1) return;
  const HcrStrokeInfo& stroke = t.line.pageStrokes[0];
  // A fifth of refSize, but at least 6: a size of 50 gives 10, while 20 would give 4 and is raised
  // to 6.
  const int limit = std::max(6, static_cast<int>(0.2 * t.line.state->refSize));
  if (stroke.w <= limit && stroke.h <= limit) t.letter(0, 0).code = '.';
}

}  // namespace

void hcrLatinLetterShapeRule(HcrLatinText* text) {
  HcrLatinText& t = *text;
  if (t.wordCount() == 0) return;
  ReadFoot(t);
  // Must run before the digits among letters are read: that step can turn a 0 into o, and only a 0
  // is tested for a 6.
  for (int w = 0; w < t.wordCount(); ++w) {
    for (int i = 0; i < t.length(w); ++i) ReadSix(t, &t.letter(w, i));
  }
  for (int w = 0; w < t.wordCount(); ++w) ReadAmongLetters(t, w);
  for (int w = 0; w < t.wordCount(); ++w) TakeAccentsOfNext(text, w);
  ReadStrokes(text);
  ReadLoneVowel(text);
  ReadLoneP(text);
  ReadLoneDot(t);
}
