/*
 * Corrects letter codes by the shape and place of the strokes above a letter's body.
 * TakeAccentsOfNext gives a vowel the mark that was read into the letter behind it, ReadDiacritics
 * settles one letter from its own strokes, and ReadLoneVowel acts only on a text of one letter.
 * Each result goes straight into the row's `code`, so a later step sees what an earlier one wrote.
 * JoinAE changes more than codes: it removes a letter, and with it the counts a caller may loop
 * over. Y grows downwards, so a smaller y is higher.
 */
#include "handwriting/post/latin/diacritics.h"

#include <cstdlib>

#include "handwriting/post/latin/accents.h"
#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/words.h"

namespace {

constexpr HcrCodeSet kSpanishMarked = u"ÁÉÍÑÓÚÜáéíñóúü";
constexpr HcrCodeSet kPortugueseMarked = u"ÀÁÂÃÉÊÍÓÔÕÚÜàáâãéêíóôõúü";

// The letter that stands for `code` in the second row; `code` when it isn't in the first.
uint16_t Exchange(uint16_t code, HcrCodeSet from, std::u16string_view to) {
  // The rows pair up by place, so a letter added to one must be added to the other at the same
  // place. With u"Uu" and u"Úú", 'u' is found at place 1 and gives 'ú'.
  const int place = hcrLatinBinSearch(from, code);
  return place < 0 ? code : to[place];
}

// A mark and the letter under it.
struct MarkAndBody {
  const HcrLatinStrokeBox *mark, *body;

  // Needs at least two strokes, looks at the first two only and keeps pointers into them. The one
  // with the lower centre becomes the body, whichever was drawn first.
  explicit MarkAndBody(std::span<const HcrLatinStrokeBox> strokes) : mark(&strokes[0]), body(&strokes[1]) {
    if (CentreY(*body) < CentreY(*mark)) std::swap(mark, body);
  }
  bool isOnTop() const {
    const int x = CentreX(*mark);
    return x > body->minX && x < body->maxX && mark->maxY < body->minY;
  }
  bool drawnUp() const { return mark->endY < mark->startY; }
  bool drawnDown() const { return mark->endY > mark->startY; }
  bool drawnRight() const { return mark->endX > mark->startX; }
  bool drawnLeft() const { return mark->endX < mark->startX; }
};

// Expects exactly three strokes. The one that reaches lowest is the body. The others must end no
// lower than its top, begin at heights that differ by less than half of its own, and have their
// common middle over it.
bool HasTwoDots(std::span<const HcrLatinStrokeBox> strokes) {
  const HcrLatinStrokeBox* body = &strokes[0];
  for (const HcrLatinStrokeBox& stroke : strokes) {
    if (stroke.maxY > body->maxY) body = &stroke;
  }
  const HcrLatinStrokeBox& a = body == &strokes[0] ? strokes[1] : strokes[0];
  const HcrLatinStrokeBox& b = body == &strokes[2] ? strokes[1] : strokes[2];
  const int centre = (std::min(a.minX, b.minX) + std::max(a.maxX, b.maxX)) / 2;
  return a.maxY <= body->minY && b.maxY <= body->minY && std::abs(a.minY - b.minY) < 0.5 * HeightOf(*body) &&
         centre >= body->minX && centre <= body->maxX;
}

uint16_t WithTwoDots(uint16_t language, uint16_t code) {
  const bool german = IsGerman(language), french = IsFrench(language);
  const bool dotsU = german || french || IsSpanish(language) || IsPortuguese(language);
  switch (code) {
    case 'a':
      return german ? u'ä' : code;
    case 'e':
      return german || french ? u'ë' : code;
    case 'o':
      return german ? u'ö' : code;
    case 'O':
      return u'Ö';
    case '0':
      return german ? u'Ö' : code;
    case 'U':
      return dotsU ? u'Ü' : code;
    case 'u':
      return dotsU ? u'ü' : code;
  }
  return code;
}

// The letters beside one, also those of the next words. Null at the ends of the text.
struct Neighbours {
  const HwrHmmCharRow *before = nullptr, *behind = nullptr;

  Neighbours(const HcrLatinText& t, int w, int i) {
    if (i > 0 || w > 0) before = i > 0 ? &t.letter(w, i - 1) : &t.last(w - 1);
    if (i + 1 < t.length(w)) {
      behind = &t.letter(w, i + 1);
    } else if (w + 1 < t.wordCount()) {
      behind = &t.letter(w + 1, 0);
    }
  }
  template <typename Test>
  bool any(Test test) const {
    return (before && test(before->code)) || (behind && test(behind->code));
  }
};

// An accent on a vowel that stands alone.
uint16_t ReadLoneAccent(const HcrLatinText& t, const HwrHmmCharRow& letter) {
  const MarkAndBody of(t.strokes(letter));
  // The slant counts in either drawing direction. In Spanish even a 0 becomes Ó, while Portuguese
  // changes only U and u.
  const bool isAcute = (of.drawnUp() && of.drawnRight()) || (of.drawnDown() && of.drawnLeft());
  if (!of.isOnTop() || !isAcute || of.mark->pointCount <= 3 || !IsPenUp(t.point(of.mark->startIndex - 1))) {
    return letter.code;
  }
  return IsSpanish(t.language()) ? Exchange(letter.code, u"0OUaeou", u"ÓÓÚáéóú") : Exchange(letter.code, u"Uu", u"Úú");
}

uint16_t ReadItalianE(const HcrLatinText& t, int w, int i) {
  const MarkAndBody of(t.strokes(t.letter(w, i)));
  // f, i, j and t have a dot or bar of their own that can reach over the e, so beside one of them
  // the mark decides nothing and a plain e stays.
  if (!of.isOnTop() || Neighbours(t, w, i).any([](uint16_t code) { return Contains(u"fijt", code); })) return 'e';
  return of.drawnUp() == of.drawnRight() ? u'é' : u'è';
}

uint16_t ReadFrenchE(const HcrLatinText& t, const HwrHmmCharRow& letter) {
  const MarkAndBody of(t.strokes(letter));
  const std::span<const HmmPoint> points = t.points(*of.mark);
  if (!of.isOnTop() || points.size() < 3) return letter.code;
  HmmPoint left = points[0], right = left, top = left;
  for (HmmPoint point : points) {
    if (point.x <= left.x) left = point;
    if (point.x >= right.x) right = point;
    if (point.y < top.y) top = point;
  }
  // A circumflex has its top between its ends and rises above the lower end by more than twice
  // their difference. With ends at (10, 20) and (30, 22) and the top at (20, 10), the drop is 12,
  // and half of it exceeds 2: ê. A straight slant has its top at one end and fails the first test.
  const int drop = std::max(left.y, right.y) - top.y;
  if (std::abs(top.x - (left.x + right.x) / 2) < 0.5 * (right.x - left.x) && 0.5 * drop > std::abs(left.y - right.y)) {
    return u'ê';
  }
  if (std::abs(of.mark->endY - of.mark->startY) <= 0.2 * HeightOf(*of.mark)) return letter.code;
  if (!of.drawnRight() && !of.drawnLeft()) return letter.code;
  // Equal answers mean up to the right or down to the left, the two ways to draw an acute.
  return of.drawnUp() == of.drawnRight() ? u'é' : u'è';
}

// A and E that nearly touch.
void JoinAE(HcrLatinText* text, int w, int i) {
  HcrLatinText& t = *text;
  HwrHmmCharRow& a = t.letter(w, i);
  const bool endsWord = i + 1 == t.length(w);
  const int nextWord = endsWord ? w + 1 : w, nextPlace = endsWord ? 0 : i + 1;
  HwrHmmCharRow& e = t.letter(nextWord, nextPlace);
  if (!t.hasInk(e) || e.minX - a.maxX >= WidthOf(a) / 3) return;
  a.code = u'Æ';
  WidenBox(&a, e);
  a.score = (a.score + e.score) / 2;
  // Flags lie one place off the runs: the first run's is in `flag`, that of run k in reserved[k -
  // 1]. If A has two runs and E one, E's run goes to run[2] and its `flag` to reserved[1]. With
  // eight or more together, A keeps just its own.
  if (a.runCount + e.runCount < 8) {
    for (int run = 0; run < e.runCount; ++run) {
      const int place = a.runCount++;
      a.run[place] = e.run[run];
      a.runLength[place] = e.runLength[run];
      if (place > 0) a.reserved[place - 1] = run == 0 ? e.flag : e.reserved[run - 1];
    }
  }
  // `ofA` is a reference, `ofE` a copy. Strokes are held as a first number and a count, so they
  // join only when E's follow directly on A's: 4 with count 3 and 7 with count 2 become 4 with
  // count 5. E goes last, as its row is read up to here.
  HcrLetterStrokes &ofA = t.strokesOf(a), ofE = t.strokesOf(e);
  if (ofA.first + ofA.count == ofE.first) ofA.count = static_cast<uint16_t>(ofA.count + ofE.count);
  RemoveLetter(text, nextWord, nextPlace);
}

bool IsStraight(std::span<const HmmPoint> points) {
  if (points.size() < 3) return false;
  int last = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    const int way = hcrIntAtan2Deg(points[i].x - points[i - 1].x, points[i].y - points[i - 1].y);
    // Each step is compared with the one before it, not with the first, so a stroke may turn
    // slowly and still pass: 80, 100, 130 degrees do, 80 followed by 130 doesn't.
    if (i > 1 && std::abs(way - last) >= 46) return false;
    last = way;
  }
  return true;
}

// A stroke with a dot above it.
void ReadDottedStroke(const HcrLatinText& t, int w, int i) {
  const MarkAndBody of(t.strokes(t.letter(w, i)));
  if (HeightOf(*of.body) <= HeightOf(*of.mark) || of.mark->maxY >= of.body->minY) return;
  if (Neighbours(t, w, i).any([&](uint16_t code) { return hcrLatinIsUpper(t.language(), code); })) return;
  if (!IsEnglish(t.language()) || IsStraight(t.points(*of.body))) t.letter(w, i).code = 'i';
}

}  // namespace

void TakeAccentsOfNext(HcrLatinText* text, int w) {
  const HcrLatinText& t = *text;
  const uint16_t language = t.language();
  if (!IsSpanish(language) && !IsPortuguese(language)) return;
  for (int i = 0; i + 1 < t.length(w); ++i) {
    HwrHmmCharRow& vowel = t.letter(w, i);
    const HwrHmmCharRow& next = t.letter(w, i + 1);
    if (!Contains(u"AEOUaeou", vowel.code) || !t.hasInk(vowel) || t.strokeCount(next) < 2) continue;
    // The dots of i and j are their own, and a letter that was read with an accent has already
    // used its mark.
    if (next.code == 'i' || next.code == 'j') continue;
    if (Contains(IsSpanish(language) ? kSpanishMarked : kPortugueseMarked, next.code)) continue;

    const std::span<const HcrLatinStrokeBox> strokes = t.strokes(next);
    // The mark is sought in the first and then the last stroke of the next letter, and must end
    // clear above the vowel: if that is 40 high with its top at 100, a first stroke has to end at
    // 95 or higher.
    const int top = vowel.minY - HeightOf(vowel) / 8, margin = WidthOf(vowel) / 8;
    const auto startOf = [](const HcrLatinStrokeBox& mark) { return std::min(mark.endX, mark.startX); };
    const auto belongs = [&](const HcrLatinStrokeBox& mark, const HcrLatinBox& rest) {
      const int x = startOf(mark);
      return (mark.maxY < rest.minY || mark.maxX < rest.minX) && WidthOf(mark) < 2 * WidthOf(vowel) &&
             x >= vowel.minX - margin && x <= vowel.maxX + margin && x <= rest.maxX + WidthOf(rest) / 8 &&
             t.standsAlone(mark);
    };
    const HcrLatinStrokeBox* mark = nullptr;
    if (strokes.front().maxY <= top && belongs(strokes.front(), hcrLatinStrokeBoxUnion(strokes.subspan(1), 0))) {
      mark = &strokes.front();
    } else if (strokes.back().maxY < top && belongs(strokes.back(), hcrLatinStrokeBoxUnion(strokes, 1))) {
      mark = &strokes.back();
    }
    if (!mark) continue;
    const HwrHmmCharRow* before = Neighbours(t, w, i).before;
    // After a t whose ink runs on into the vowel, a stroke that begins over the t and reaches
    // below its top is taken for the t's crossbar, drawn late.
    const bool isBar = before && before->code == 't' && t.continuesInk(vowel) && startOf(*mark) <= before->maxX &&
                       before->minY < mark->maxY;
    if (isBar) continue;
    vowel.code = hcrLatinApplyAccent(language, vowel.code, hcrLatinClassifyAccentStroke(*mark, t.points(*mark)));
  }
}

void ReadDiacritics(HcrLatinText* text, int w, int i) {
  const HcrLatinText& t = *text;
  const uint16_t language = t.language();
  HwrHmmCharRow& letter = t.letter(w, i);
  const int strokes = t.strokeCount(letter);
  const bool isWord = t.length(w) == 1;
  if (strokes == 3 && HasTwoDots(t.strokes(letter))) letter.code = WithTwoDots(language, letter.code);
  if (strokes == 2) {
    const MarkAndBody of(t.strokes(letter));
    // MarkAndBody takes the lower stroke for the body, so an upright exclamation mark has its dot
    // as the body and fails the height test. Only with the dot on top does it become an i.
    if (letter.code == '!' && std::abs(CentreX(*of.mark) - CentreX(*of.body)) < 0.25 * HeightOf(*of.body) &&
        HeightOf(*of.body) > HeightOf(*of.mark)) {
      letter.code = 'i';
    }
    if (isWord && (IsSpanish(language) || IsPortuguese(language))) letter.code = ReadLoneAccent(t, letter);
    if (!isWord && letter.code == 'e' && IsItalian(language)) letter.code = ReadItalianE(t, w, i);
    if (Contains(u"èéêë", letter.code) && (language == 4 || (language == 11 && isWord))) {
      letter.code = ReadFrenchE(t, letter);
    }
  }
  if (letter.code == 'A' && IsFrench(language)) {
    const HwrHmmCharRow* next = Neighbours(t, w, i).behind;
    if (next && next->code == 'E') JoinAE(text, w, i);
  }
  if (letter.code == 'A' && IsGerman(language) && t.wordCount() == 1 && isWord && strokes > 3) letter.code = u'Ä';
  if (strokes == 2 && Contains(u"/1IL[\\]l|", letter.code)) ReadDottedStroke(t, w, i);
}

void ReadLoneVowel(HcrLatinText* text) {
  constexpr HcrCodeSet kAccented = u"ÒÓÔÕÙÚÛàáâãèéêòóôõùúû";
  const HcrLatinText& t = *text;
  if (t.wordCount() != 1 || t.length(0) != 1) return;
  HwrHmmCharRow& letter = t.letter(0, 0);
  if (t.strokeCount(letter) == 1) letter.code = Exchange(letter.code, kAccented, u"OOOOUUUaaaaeeeoooouuu");
  if (t.strokeCount(letter) < 3) return;
  int dots = 0;
  for (const HcrLatinStrokeBox& stroke : t.strokes(letter)) {
    // In a letter 40 high and 33 wide, a dot is at most 9 high and 8 wide and ends above the
    // centre. Two of them overrule the accent that was read, in any language.
    dots += stroke.maxY < CentreY(letter) && HeightOf(stroke) < HeightOf(letter) / 4 &&
            WidthOf(stroke) < static_cast<int>(0.3 * WidthOf(letter));
  }
  if (dots > 1) letter.code = Exchange(letter.code, kAccented, u"ÖÖÖÖÜÜÜääääëëëööööüüü");
}
