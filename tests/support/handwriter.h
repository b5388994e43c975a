// Writes text with the strokes of a font, as different hands would: upright or slanted, apart or joined, with the dots
// and bars in their turn or after the word. Each point knows its letter.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "tests/support/ink_builder.h"
#include "tests/support/stroke_font.h"

struct Hand {
  double size = 60;      // height of the small letters
  double slant = 0;      // to the right, a unit of height
  double slope = 0;      // of the line, downwards
  double spacing = 0;    // between letters, in heights of the small ones
  double wordSpace = 1;  // between words, the same
  double wobble = 0;     // 1: a quick hand
  double step = 8;       // between points
  bool joined = false;
  bool marksLast = false;

  static Hand any(std::mt19937& random, bool joined) {
    const auto between = [&random](double low, double high) {
      return low + (high - low) * (static_cast<double>(random()) / 4294967296.);
    };
    Hand hand;
    hand.size = between(35, 75);
    hand.slant = between(-0.1, 0.35);
    hand.slope = between(-0.05, 0.05);
    hand.spacing = joined ? 0 : between(-0.04, 0.12);
    hand.wordSpace = between(0.8, 1.5);
    hand.wobble = 1;
    hand.step = hand.size * between(0.1, 0.2);
    hand.joined = joined;
    hand.marksLast = random() % 2;
    return hand;
  }
};

struct WrittenPoint {
  double x, y;
  int letter;  // index in the text
};
using WrittenStroke = std::vector<WrittenPoint>;

class Handwriter {
 public:
  explicit Handwriter(const StrokeFont& font) : font_(font) {
    double top = 0;
    if (const FontGlyph* x = font.find('x')) {
      for (const FontStroke& stroke : x->strokes) {
        for (const FontPoint& point : stroke) top = std::min(top, point.y);
      }
    }
    height_ = top < 0 ? -top : 1;
  }

  bool knows(std::u16string_view text) const {
    return std::all_of(text.begin(), text.end(), [this](char16_t c) { return c == ' ' || font_.find(c); });
  }

  // Whether most letters end where the next one begins.
  bool joins() const {
    const FontGlyph* next = font_.find('n');
    int joined = 0, letters = 0;
    for (char16_t c = 'a'; c <= 'z'; ++c) {
      const FontGlyph* glyph = font_.find(c);
      if (!next || !glyph) continue;
      const FontPoint &end = glyph->strokes[bodyOf(c, *glyph)].back(), &start = next->strokes[0].front();
      joined += std::hypot(glyph->advance + start.x - end.x, start.y - end.y) < 0.5 * height_;
      ++letters;
    }
    return 2 * joined > letters;
  }

  // The base line begins at (x, y).
  std::vector<WrittenStroke> write(std::u16string_view text, const Hand& hand, double x, double y,
                                   std::mt19937& random) const {
    std::vector<WrittenStroke> line, late;
    const auto off = [&](double most) {
      return most * hand.wobble * (static_cast<double>(random()) / 2147483648. - 1);
    };
    const auto endWord = [&] {
      line.insert(line.end(), late.begin(), late.end());
      late.clear();
    };
    double at = 0;
    bool joins = false;  // the last stroke goes on
    for (size_t i = 0; i < text.size(); ++i) {
      if (text[i] == ' ') {
        endWord();
        joins = false;
        at += hand.wordSpace;
        continue;
      }
      const FontGlyph* glyph = font_.find(text[i]);
      if (!glyph) continue;
      const bool capital = text[i] >= 'A' && text[i] <= 'Z';
      const double high = (capital ? 1.25 : 1) * (1 + off(0.07)) / height_, wide = (1 + off(0.07)) / height_;
      const double lift = off(0.04);
      const size_t body = bodyOf(text[i], *glyph);
      for (size_t k = 0; k < glyph->strokes.size(); ++k) {
        const size_t s = k == 0 ? body : k <= body ? k - 1 : k;  // the body first
        WrittenStroke stroke;
        const double dx = k ? off(0.04) : 0, dy = k ? off(0.04) : 0;
        for (const FontPoint& p : glyph->strokes[s]) {
          const double px = at + dx + wide * p.x + off(0.015), py = lift + dy + high * p.y + off(0.015);
          stroke.push_back(
              {x + hand.size * (px - hand.slant * py), y + hand.size * (py + hand.slope * px), static_cast<int>(i)});
        }
        if (startsAtFoot(stroke)) std::reverse(stroke.begin(), stroke.end());
        const bool isMark = k > 0 && hasMarks(text[i]);
        if (joins && !isMark && isNear(line.back().back(), stroke.front(), 0.5 * hand.size)) {
          line.back().insert(line.back().end(), stroke.begin(), stroke.end());
        } else if (isMark && (hand.marksLast || hand.joined)) {
          late.push_back(stroke);
        } else {
          line.push_back(stroke);
        }
        joins = hand.joined;
      }
      at += glyph->advance * wide + hand.spacing;
    }
    endWord();
    for (WrittenStroke& stroke : line) stroke = inSteps(stroke, hand.step);
    return line;
  }

  // x = -1 would lift the pen.
  static Ink inkOf(const std::vector<WrittenStroke>& strokes) {
    Ink ink;
    for (const WrittenStroke& stroke : strokes) {
      for (const WrittenPoint& p : stroke) {
        const int x = static_cast<int>(std::lround(p.x)), y = static_cast<int>(std::lround(p.y));
        ink.point(x == -1 ? 0 : x, y);
      }
      ink.up();
    }
    return ink;
  }

 private:
  // Letters whose other strokes are dots or bars.
  static bool hasMarks(char16_t letter) {
    return std::u16string_view(u"ijtf").find(letter) != std::u16string_view::npos;
  }
  static size_t bodyOf(char16_t letter, const FontGlyph& glyph) {
    if (!hasMarks(letter)) return 0;
    const auto height = [](const FontStroke& stroke) {
      const auto [top, bottom] = std::minmax_element(stroke.begin(), stroke.end(),
                                                     [](const FontPoint& a, const FontPoint& b) { return a.y < b.y; });
      return bottom->y - top->y;
    };
    const auto tallest =
        std::max_element(glyph.strokes.begin(), glyph.strokes.end(),
                         [&](const FontStroke& a, const FontStroke& b) { return height(a) < height(b); });
    return static_cast<size_t>(tallest - glyph.strokes.begin());
  }

  static bool isNear(const WrittenPoint& a, const WrittenPoint& b, double distance) {
    return std::hypot(a.x - b.x, a.y - b.y) < distance;
  }

  // Fonts draw some strokes upwards that a hand draws down.
  static bool startsAtFoot(const WrittenStroke& stroke) {
    const auto [top, bottom] = std::minmax_element(
        stroke.begin(), stroke.end(), [](const WrittenPoint& a, const WrittenPoint& b) { return a.y < b.y; });
    return &*bottom == &stroke.front() && &*top == &stroke.back() && stroke.size() > 1;
  }

  static WrittenStroke inSteps(const WrittenStroke& stroke, double step) {
    WrittenStroke out = {stroke.front()};
    double left = step;  // until the next point
    for (size_t i = 1; i < stroke.size(); ++i) {
      const WrittenPoint &a = stroke[i - 1], &b = stroke[i];
      const double length = std::hypot(b.x - a.x, b.y - a.y);
      double at = left;
      for (; at < length; at += step) {
        out.push_back({a.x + (b.x - a.x) * at / length, a.y + (b.y - a.y) * at / length, b.letter});
      }
      left = at - length;
    }
    if (stroke.size() > 1 && !isNear(out.back(), stroke.back(), 0.3 * step)) out.push_back(stroke.back());
    return out;
  }

  const StrokeFont& font_;
  double height_;  // of the small letters, in the font's units
};
