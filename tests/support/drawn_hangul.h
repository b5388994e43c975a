// Korean syllables as people write them: each letter in its strokes, squeezed into its part of the square.
#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

#include "tests/support/drawn_character.h"

// The letters of a syllable, numbered as Unicode does. A final of 0 is none.
struct HangulLetters {
  // From 0 to 18, 0 to 20 and 0 to 27. They index the tables of HangulWriter without a check.
  int initial, vowel, final;

  // Expects a syllable from U+AC00 to U+D7A3. Each initial covers 21 * 28 = 588 codes and each
  // vowel 28. For 한, U+D55C, the index is 10588, which gives 18 (ㅎ), 0 (ㅏ) and 4 (ㄴ).
  static HangulLetters of(char16_t syllable) {
    const int index = syllable - 0xAC00;
    return {index / 588, index / 28 % 21, index % 28};
  }
  char16_t syllable() const { return static_cast<char16_t>(0xAC00 + 588 * initial + 28 * vowel + final); }
};

// Splits a syllable into simple letters, draws each in a unit square and stretches it into its
// box. Needs no object: all is static.
class HangulWriter {
 public:
  using Strokes = std::vector<std::vector<DrawnPoint>>;
  // The left, top, right and bottom edge as shares of the whole square, y growing downwards.
  struct Box {
    double x0, y0, x1, y1;
  };

  // The strokes of each letter, in their order.
  static std::vector<Strokes> letters(HangulLetters l) {
    const bool hasFinal = l.final > 0;
    // A final begins at 0.66, so with one the initial and the vowel are squeezed into the upper
    // 0.56.
    const double bottom = hasFinal ? 0.56 : 1;
    const std::u16string_view vowel = kVowels[l.vowel];
    // The first part decides, since a vowel that has a part below the initial lists it first. ㅗㅏ
    // is both below and beside, and leaves the initial the smallest box.
    const bool below = std::u16string_view(u"ㅗㅛㅜㅠㅡ").find(vowel[0]) != std::u16string_view::npos;
    const bool beside = !below || vowel.size() > 1;
    const Box initial = {0.05, 0.05, beside ? 0.52 : 0.9, below ? 0.52 * bottom : 0.85 * bottom};
    // The vowel has its place from the start and is filled part by part, so the result is always
    // initial, vowel and, if there is one, final.
    std::vector<Strokes> drawn = {consonants(kInitials[l.initial], initial), {}};
    for (size_t i = 0; i < vowel.size(); ++i) {
      const bool isBelow = below && i == 0;
      // Parts beside the initial stand in columns 0.2 apart, counted without the part below: in
      // ㅗㅏㅣ, ㅏ begins at 0.6 and ㅣ at 0.8. For the part below, this value means nothing and isn't
      // used.
      const double left = 0.6 + 0.2 * static_cast<double>(i - (below ? 1 : 0));
      const Box box = isBelow ? Box{0.02, 0.58 * bottom, beside ? 0.58 : 0.98, 0.92 * bottom}
                              : Box{left, 0, left + 0.22, 0.95 * bottom};
      append(drawn[1], place(letter(vowel[i]), box));
    }
    // The table has no entry for "none", so final 1 is at place 0.
    if (hasFinal) drawn.push_back(consonants(kFinals[l.final - 1], {0.2, 0.66, 0.85, 1}));
    return drawn;
  }

  // Joins the strokes in writing order; where one letter ends and the next begins is lost here, so
  // use letters() for that.
  static DrawnCharacter syllable(char16_t code) {
    DrawnCharacter character;
    character.code = code;
    for (const Strokes& letter : letters(HangulLetters::of(code))) append(character.strokes, letter);
    return character;
  }

 private:
  // Double letters are written as two.
  static constexpr std::u16string_view kInitials[] = {u"ㄱ", u"ㄱㄱ", u"ㄴ", u"ㄷ",   u"ㄷㄷ", u"ㄹ", u"ㅁ",
                                                      u"ㅂ", u"ㅂㅂ", u"ㅅ", u"ㅅㅅ", u"ㅇ",   u"ㅈ", u"ㅈㅈ",
                                                      u"ㅊ", u"ㅋ",   u"ㅌ", u"ㅍ",   u"ㅎ"};
  // In the order of the vowel numbers, each split into parts that letter() can draw.
  static constexpr std::u16string_view kVowels[] = {u"ㅏ",   u"ㅏㅣ",   u"ㅑ",   u"ㅑㅣ",   u"ㅓ",   u"ㅓㅣ", u"ㅕ",
                                                    u"ㅕㅣ", u"ㅗ",     u"ㅗㅏ", u"ㅗㅏㅣ", u"ㅗㅣ", u"ㅛ",   u"ㅜ",
                                                    u"ㅜㅓ", u"ㅜㅓㅣ", u"ㅜㅣ", u"ㅠ",     u"ㅡ",   u"ㅡㅣ", u"ㅣ"};
  static constexpr std::u16string_view kFinals[] = {u"ㄱ",   u"ㄱㄱ", u"ㄱㅅ", u"ㄴ",   u"ㄴㅈ", u"ㄴㅎ", u"ㄷ",
                                                    u"ㄹ",   u"ㄹㄱ", u"ㄹㅁ", u"ㄹㅂ", u"ㄹㅅ", u"ㄹㅌ", u"ㄹㅍ",
                                                    u"ㄹㅎ", u"ㅁ",   u"ㅂ",   u"ㅂㅅ", u"ㅅ",   u"ㅅㅅ", u"ㅇ",
                                                    u"ㅈ",   u"ㅊ",   u"ㅋ",   u"ㅌ",   u"ㅍ",   u"ㅎ"};

  // In a square from 0 to 1.
  static Strokes letter(char16_t c) {
    // What has no case here is drawn as ㅣ, so a new part in the tables needs its own case.
    switch (c) {
      case u'ㄱ':
        return {{{0, 0}, {1, 0}, {0.85, 1}}};
      case u'ㄴ':
        return {{{0, 0}, {0, 1}, {1, 1}}};
      case u'ㄷ':
        return {{{0, 0}, {1, 0}}, {{0, 0}, {0, 1}, {1, 1}}};
      case u'ㄹ':
        return {{{0, 0}, {1, 0}, {1, 0.5}}, {{0, 0.5}, {1, 0.5}}, {{0, 0.5}, {0, 1}, {1, 1}}};
      case u'ㅁ':
        return {{{0, 0}, {0, 1}}, {{0, 0}, {1, 0}, {1, 1}}, {{0, 1}, {1, 1}}};
      case u'ㅂ':
        return {{{0, 0}, {0, 1}}, {{1, 0}, {1, 1}}, {{0, 0.5}, {1, 0.5}}, {{0, 1}, {1, 1}}};
      case u'ㅅ':
        return {{{0.5, 0}, {0, 1}}, {{0.45, 0.3}, {1, 1}}};
      case u'ㅇ':
        return {ring(0.5, 0.5, 0.5)};
      case u'ㅈ':
        return {{{0, 0}, {1, 0}, {0, 1}}, {{0.6, 0.4}, {1, 1}}};
      case u'ㅊ':
        return {{{0.5, 0}, {0.55, 0.15}}, {{0, 0.3}, {1, 0.3}, {0, 1}}, {{0.6, 0.6}, {1, 1}}};
      case u'ㅋ':
        return {{{0, 0}, {1, 0}, {0.85, 1}}, {{0, 0.5}, {0.9, 0.45}}};
      case u'ㅌ':
        return {{{0, 0}, {1, 0}}, {{0, 0.5}, {1, 0.5}}, {{0, 0}, {0, 1}, {1, 1}}};
      case u'ㅍ':
        return {{{0, 0}, {1, 0}}, {{0.3, 0}, {0.35, 1}}, {{0.7, 0}, {0.65, 1}}, {{0, 1}, {1, 1}}};
      case u'ㅎ':
        return {{{0.5, 0}, {0.55, 0.12}}, {{0, 0.28}, {1, 0.28}}, ring(0.5, 0.7, 0.3)};
      case u'ㅏ':
        return {{{0.3, 0}, {0.3, 1}}, {{0.3, 0.45}, {1, 0.45}}};
      case u'ㅑ':
        return {{{0.3, 0}, {0.3, 1}}, {{0.3, 0.35}, {1, 0.35}}, {{0.3, 0.6}, {1, 0.6}}};
      case u'ㅓ':
        return {{{0, 0.45}, {0.7, 0.45}}, {{0.7, 0}, {0.7, 1}}};
      case u'ㅕ':
        return {{{0, 0.35}, {0.7, 0.35}}, {{0, 0.6}, {0.7, 0.6}}, {{0.7, 0}, {0.7, 1}}};
      case u'ㅗ':
        return {{{0.5, 0}, {0.5, 1}}, {{0, 1}, {1, 1}}};
      case u'ㅛ':
        return {{{0.35, 0}, {0.35, 1}}, {{0.65, 0}, {0.65, 1}}, {{0, 1}, {1, 1}}};
      case u'ㅜ':
        return {{{0, 0}, {1, 0}}, {{0.5, 0}, {0.5, 1}}};
      case u'ㅠ':
        return {{{0, 0}, {1, 0}}, {{0.35, 0}, {0.3, 1}}, {{0.65, 0}, {0.65, 1}}};
      case u'ㅡ':
        return {{{0, 0.5}, {1, 0.5}}};
      default:
        return {{{0.5, 0}, {0.5, 1}}};  // ㅣ
    }
  }
  // Begins at the top and runs counterclockwise as seen on the page. Ten steps of 0.628 make 6.28,
  // so the last point nearly meets the first. A box that isn't square turns the ring into an oval.
  static std::vector<DrawnPoint> ring(double x, double y, double radius) {
    std::vector<DrawnPoint> points;
    for (int i = 0; i <= 10; ++i) {
      const double angle = -1.57 - i * 0.628;
      points.push_back({x + radius * std::cos(angle), y + radius * std::sin(angle)});
    }
    return points;
  }
  static Strokes place(Strokes strokes, Box box) {
    for (auto& stroke : strokes) {
      for (DrawnPoint& p : stroke) {
        // From the unit square to the 0 to 1024 of DrawnPoint: in a box from 0.6 to 0.82, x = 0.3
        // becomes 1024 * 0.666, about 682.
        p = {1024 * (box.x0 + p.x * (box.x1 - box.x0)), 1024 * (box.y0 + p.y * (box.y1 - box.y0))};
      }
    }
    return strokes;
  }
  // Takes one letter or two; two stand side by side at full height.
  static Strokes consonants(std::u16string_view pair, Box box) {
    if (pair.size() == 1) return place(letter(pair[0]), box);
    // Each gets 0.44 of the width, which leaves a gap of 0.12 between them. In a box from 0.05 to
    // 0.52 they reach from 0.05 to 0.257 and from 0.313 to 0.52.
    const double width = (box.x1 - box.x0) * 0.44;
    Strokes drawn = place(letter(pair[0]), {box.x0, box.y0, box.x0 + width, box.y1});
    append(drawn, place(letter(pair[1]), {box.x1 - width, box.y0, box.x1, box.y1}));
    return drawn;
  }
  static void append(Strokes& strokes, const Strokes& more) { strokes.insert(strokes.end(), more.begin(), more.end()); }
};
