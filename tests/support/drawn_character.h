// A character as a list of strokes, and copies of it as different hands would draw them.
#pragma once

#include <cmath>
#include <cstdint>
#include <random>
#include <vector>

#include "tests/support/ink_builder.h"

struct DrawnPoint {
  double x, y;  // 0 to 1024, y growing downwards
};

struct DrawnCharacter {
  uint16_t code = 0;
  std::vector<std::vector<DrawnPoint>> strokes;
};

// A character that nobody knows, of 3 random strokes or more.
inline DrawnCharacter Scribble(uint16_t code, std::mt19937& random, unsigned mostStrokes = 14) {
  const auto place = [&] { return 60 + static_cast<double>(random() % 900); };
  DrawnCharacter character;
  character.code = code;
  character.strokes.resize(3 + random() % (mostStrokes - 2));
  for (auto& stroke : character.strokes) {
    stroke.resize(2 + random() % 3);
    for (DrawnPoint& point : stroke) point = {place(), place()};
  }
  return character;
}

// Turned, slanted, stretched and shaken by `shake`: 0 draws it as it is, 1 as a quick hand does.
inline Ink Draw(const DrawnCharacter& character, std::mt19937& random, double shake = 1) {
  const auto off = [&](double most) { return most * shake * (static_cast<double>(random()) / 2147483648. - 1); };
  const double turn = off(0.1), slant = off(0.15), wide = 0.6 * (1 + off(0.2)), high = 0.6 * (1 + off(0.2));
  const double left = 150 + off(100), top = 150 + off(100);
  Ink ink;
  for (const auto& stroke : character.strokes) {
    const double dx = off(25), dy = off(25);
    DrawnPoint last{};
    for (size_t i = 0; i < stroke.size(); ++i) {
      const double x = stroke[i].x + dx + off(18) - 512, y = stroke[i].y + dy + off(18) - 512;
      const DrawnPoint here = {left + wide * (x - slant * y - turn * y + 512), top + high * (y + turn * x + 512)};
      const auto place = [](double value) { return static_cast<int>(std::lround(std::max(value, 0.))); };
      if (i > 0) ink.line(place(last.x), place(last.y), place(here.x), place(here.y), 9);
      if (stroke.size() == 1) ink.point(place(here.x), place(here.y));
      last = here;
    }
    ink.up();
  }
  return ink.end();
}
