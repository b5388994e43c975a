// A database of the school font and a few words, trained once a program, and lines that are written with it.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "tests/support/european_trainer.h"
#include "tests/support/files.h"

class WrittenEnglish {
 public:
  static WrittenEnglish& get() {
    static WrittenEnglish english;
    return english;
  }

  const std::vector<uint8_t>& database() const { return database_; }

  // Lines one below the other, without the end pair.
  Ink write(std::initializer_list<std::u16string_view> lines, const Hand& hand = {}) {
    Ink page;
    double y = 2.5 * hand.size;
    for (std::u16string_view line : lines) {
      page.add(Handwriter::inkOf(writer_.write(line, hand, 30, y, random_)));
      y += 4 * hand.size;
    }
    return page;
  }
  std::vector<WrittenStroke> strokes(std::u16string_view line) { return writer_.write(line, {}, 30, 150, random_); }

 private:
  WrittenEnglish() {
    const std::vector<std::u16string> words = {u"the",   u"I",    u"to",     u"it",    u"we",    u"go",    u"home",
                                               u"want",  u"late", u"little", u"night", u"white", u"in",    u"at",
                                               u"train", u"said", u"with",   u"moon",  u"under", u"never", u"light"};
    EuropeanTrainer trainer(2);
    for (int i = 0; i < 300; ++i) {
      std::u16string line;
      for (int k = 0; k <= i % 3; ++k) line += (k ? u" " : u"") + words[random_() % words.size()];
      if (i % 4 == 0) line += u'.';
      trainer.learn(writer_.write(line, Hand::any(random_, i % 2), 30, 200, random_), line);
    }
    database_ = trainer.database(words);
  }

  StrokeFont font_{SourcePath("tests/support/school.svg")};
  Handwriter writer_{font_};
  std::mt19937 random_{1};
  std::vector<uint8_t> database_;
};
