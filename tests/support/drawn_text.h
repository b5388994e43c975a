// A European text that was drawn with the school font and recognised somehow: what a test says of each letter.
//
//   DrawnText(u"home.", u"h0me<").text()     // 0 was read for o, and the full stop as a part of the e
//
// Each letter that was read stands for one that was drawn. Besides these, `<` and `>` say that the ink went to the
// letter before or behind, and `|` begins a word where nobody left a space.
#pragma once

#include <map>
#include <memory>
#include <random>
#include <string_view>
#include <vector>

#include "tests/support/files.h"
#include "tests/support/handwriter.h"
#include "tests/support/recognised_page.h"

class DrawnText {
 public:
  static constexpr int kSmallHeight = 32;

  DrawnText(std::u16string_view drawn, std::u16string_view read, uint16_t language = 10) {
    Ink ink;
    double x = 0;
    for (char16_t letter : drawn) {
      x = letter == ' ' ? x + 1.6 * kSmallHeight : draw(letter, x, &ink);
      ends_.push_back(ink.pairs());
    }
    page = std::make_unique<RecognisedPage>(ink, language);
    add(read);
  }

  // A further text that was read, less likely than those before.
  DrawnText& add(std::u16string_view read) {
    page->text(-1.f - page->record.sentenceCount).word();
    int first = 0;
    size_t place = 0;
    for (size_t i = 0; i < read.size(); ++i) {
      const char16_t code = read[i];
      if (code == ' ' || code == '|') page->word();
      if (code == '|') continue;
      int end = ends_[place++];
      if (code == ' ' || code == '>') continue;
      for (; i + 1 < read.size() && read[i + 1] == '<'; ++i) end = ends_[place++];
      page->letter(code, first, end - first);
      first = end;
    }
    return *this;
  }

  // The first text of the answer.
  std::u16string text() {
    if (page->correct() != 0) return u"refused";
    const std::vector<std::u16string> texts = page->texts();
    return texts.empty() ? u"" : texts[0];
  }

  std::unique_ptr<RecognisedPage> page;

 private:
  // Strokes in heights of the small letters, y up from the base line. Returns where the next letter begins.
  static double draw(char16_t letter, double x, Ink* ink) {
    using Strokes = std::vector<std::vector<std::pair<double, double>>>;
    struct Mark {
      char16_t body;  // drawn first; 0: nothing
      Strokes strokes;
    };
    static const Strokes kDots = {{{0.3, 1.4}, {0.33, 1.37}}, {{0.6, 1.4}, {0.63, 1.37}}};
    static const std::map<char16_t, Mark> kMarks = {
        {u'\'', {0, {{{0.1, 1.9}, {0.1, 1.7}, {0.05, 1.5}}}}},
        {u'-', {0, {{{0.1, 0.5}, {0.3, 0.5}, {0.5, 0.5}, {0.7, 0.5}}}}},
        {u'!', {0, {{{0.1, 1.9}, {0.1, 1.4}, {0.1, 0.9}, {0.1, 0.5}}, {{0.1, 0.1}, {0.12, 0.05}}}}},
        {u'…', {0, {{{0, 0.1}, {0.03, 0.05}}, {{0.5, 0.1}, {0.53, 0.05}}, {{1, 0.1}, {1.03, 0.05}}}}},
        {u'ä', {u'a', kDots}},
        {u'ö', {u'o', kDots}},
        {u'ü', {u'u', kDots}},
        {u'´', {0, {{{-0.6, 1.2}, {-0.5, 1.3}, {-0.4, 1.4}, {-0.3, 1.5}, {-0.2, 1.6}}}}},
    };
    const auto mark = kMarks.find(letter);
    const char16_t body = mark == kMarks.end() ? letter : mark->second.body;
    const int first = ink->pairs();
    if (body) {
      static std::mt19937 random;
      Hand hand;
      hand.size = kSmallHeight;
      hand.step = 4;
      ink->add(Handwriter::inkOf(writer().write({&body, 1}, hand, x, 3 * kSmallHeight, random)));
    }
    if (mark != kMarks.end()) {
      for (const auto& stroke : mark->second.strokes) {
        for (const auto& [dx, up] : stroke) {
          ink->point(static_cast<int>(x + kSmallHeight * dx), static_cast<int>(kSmallHeight * (3 - up)));
        }
        ink->up();
      }
    }
    double right = x;
    for (int i = first; i < ink->pairs(); ++i) {
      if (ink->words()[2 * i] != 0xFFFF) right = std::max<double>(right, ink->words()[2 * i]);
    }
    return right + 0.2 * kSmallHeight;
  }

  static const Handwriter& writer() {
    static const StrokeFont font(SourcePath("tests/support/school.svg"));
    static const Handwriter writer(font);
    return writer;
  }

  std::vector<int> ends_;  // of the ink of each letter
};
