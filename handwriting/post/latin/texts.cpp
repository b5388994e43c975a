/*
 * Turns the words of a recognised text into a flat string of codes and edits a list of such
 * strings in place. WriteText fills one string and decides where spaces go, and FixCase evens out
 * its case. The list passes keep the order of the entries: an earlier one wins over a later equal
 * one, and the first is treated apart when numbers are kept. What falls out is closed up by moving
 * later entries forward.
 */
#include "handwriting/post/latin/texts.h"

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/post/input/word_case.h"
#include "handwriting/post/latin/letter_sets.h"

namespace {

bool NeedsSpace(const HcrLatinText& t, int w) {
  const HwrHmmCharRow &before = t.last(w - 1), &first = t.letter(w, 0);
  // A lone mark such as a comma joins the word before it, but a lone $, opening bracket or euro
  // sign keeps its space, since it belongs to what follows.
  if (t.length(w) == 1 && Contains(kPunctuation, first.code) && !Contains(u"$([\u20AC", first.code)) return false;
  // Behind a lone opening bracket the space is dropped if the gap is narrower than the bracket
  // itself.
  return !((t.isLone(w - 1, '(') || t.isLone(w - 1, '[')) && first.minX - before.maxX < WidthOf(before));
}

// What a single character may have been instead.
struct LookAlikes {
  char16_t code;
  std::u16string_view others;
};
constexpr LookAlikes kLookAlikes[] = {
    {'\'', u","}, {',', u"'"}, {'-', u"_"}, {'0', u"oO"}, {'1', u"|"}, {'2', u"zZ"}, {'C', u"c"},
    {'O', u"o0"}, {'P', u"p"}, {'S', u"s"}, {'U', u"u"},  {'V', u"v"}, {'W', u"w"},  {'X', u"x"},
    {'Z', u"2z"}, {'_', u"-"}, {'c', u"C"}, {'o', u"0O"}, {'p', u"P"}, {'s', u"S"},  {'u', u"U"},
    {'v', u"V"},  {'w', u"W"}, {'x', u"X"}, {'z', u"2Z"}, {'|', u"1"},
};

}  // namespace

void HcrWrittenTexts::write(uint16_t* out) const {
  for (int i = 0; i < count; ++i) {
    // The buffer needs a cell more than its length for each text, and one for the final 0.
    out = std::copy_n(at[i].codes, at[i].length, out);
    *out++ = 0xFFFF;
  }
  *out = 0;
}

bool WriteText(const HcrLatinText& t, int limit, HcrWrittenText* out) {
  out->length = 0;
  const auto add = [out, limit](uint16_t code) {
    // The length still grows by one when the limit is passed, so a failed text has the length
    // limit + 1 but holds limit codes.
    if (out->length < limit) out->codes[out->length] = code;
    return ++out->length <= limit;
  };
  for (int w = 0; w < t.wordCount(); ++w) {
    if (w > 0 && NeedsSpace(t, w) && !add(' ')) return false;
    for (int i = 0; i < t.length(w); ++i) {
      if (!add(t.letter(w, i).code)) return false;
    }
  }
  return out->length > 0;
}

void FixCase(uint16_t language, HcrWrittenText* text) {
  FollowWordCase(text->codes, text->length, 1, [language](uint16_t code) {
    return hcrLatinIsUpper(language, code) ? 1 : hcrLatinIsLower(language, code) ? 2 : 0;
  });
}

void AddLookAlikes(HcrWrittenTexts* texts) {
  HcrWrittenText* at = texts->at;
  const auto isSingle = [](const HcrWrittenText& text) { return text.length == 1; };
  for (int i = 0; i < kMaxCandidates - 1 && i < texts->count; ++i) {
    if (!isSingle(at[i])) continue;
    const auto row = std::find_if(std::begin(kLookAlikes), std::end(kLookAlikes),
                                  [&](const LookAlikes& r) { return r.code == at[i].codes[0]; });
    if (row == std::end(kLookAlikes)) continue;
    uint16_t others[2];
    int added = 0;
    for (char16_t other : row->others) {
      const bool stands = std::any_of(at, at + texts->count,
                                      [&](const HcrWrittenText& t) { return isSingle(t) && t.codes[0] == other; });
      // Entry i and those before it stay, so what is added must fit behind it.
      if (!stands && added < kMaxCandidates - 1 - i) others[added++] = other;
    }
    // A full list loses its last entries to make room: two additions push out the last two.
    texts->count = std::min(texts->count, kMaxCandidates - added);
    std::copy_backward(at + i + 1, at + texts->count, at + texts->count + added);
    for (int k = 0; k < added; ++k) {
      HcrWrittenText& text = at[i + 1 + k];
      text.codes[0] = others[k];
      text.length = 1;
      text.source = at[i].source;
    }
    texts->count += added;
    // Steps over the new entries, so they don't get look-alikes of their own.
    i += added;
  }
}

void KeepNumbers(HcrWrittenTexts* texts) {
  int kept = 0;
  for (int i = 0; i < texts->count; ++i) {
    HcrWrittenText text = texts->at[i];
    uint16_t* end = text.codes + text.length;
    if (text.length == 0 || !std::all_of(text.codes, end, [](uint16_t c) { return IsDigit(c) || c == ' '; })) continue;
    // The first text keeps its spaces and later ones lose them: "1 2" stays as it is at place 0
    // and becomes "12" at place 1.
    if (i > 0) text.length = static_cast<int>(std::remove(text.codes, end, ' ') - text.codes);
    texts->at[kept++] = text;
  }
  texts->count = kept;
}

void RemoveRepeated(HcrWrittenTexts* texts) {
  int kept = 0;
  for (int i = 0; i < texts->count; ++i) {
    const HcrWrittenText& text = texts->at[i];
    // Compares with the kept texts alone, so the first of equal texts stays, along with its
    // source.
    const bool repeats = std::any_of(texts->at, texts->at + kept, [&text](const HcrWrittenText& other) {
      return std::equal(text.codes, text.codes + text.length, other.codes, other.codes + other.length);
    });
    if (repeats) continue;
    if (kept != i) texts->at[kept] = text;
    ++kept;
  }
  texts->count = kept;
}
