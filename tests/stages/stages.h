// What one step makes of a case: each step registers itself here under its area and name, and the program answers the
// cases that it reads.
//
//   static const Stage groups("segment", "groups", [](const StageCase& c) {
//     ... c.ink() ... printf("status %d\n", status);
//   });
//
// A case is lines of a key and its value between `case NAME` and `end`; the program repeats these two itself.
#pragma once

#include <cstdint>
#include <cstdio>
#include <string>
#include <utility>
#include <vector>

#include "tests/support/ink_builder.h"

// A character of a path: its strokes, and its candidates with their distances.
struct StageCharacter {
  std::vector<int> strokes;
  std::vector<std::pair<uint16_t, uint16_t>> candidates;
};

struct StageCase {
  std::string name;
  std::vector<std::pair<std::string, std::string>> lines;  // keys and values, in their order

  // The first line with this key; null without one.
  const std::string* find(const std::string& key) const;
  std::string text(const std::string& key, const std::string& missing = "") const;
  int number(const std::string& key, int missing = 0) const;
  // All numbers of a line, whatever parts them.
  std::vector<int> numbers(const std::string& key) const;
  // Each `;` gives a pen lift. The end pair is left to the step. The key `raw` falls back to the prepared ink.
  Ink ink(const std::string& key = "ink") const;
  std::vector<std::vector<StageCharacter>> paths() const;
};

std::vector<int> StageNumbers(const std::string& text, int base = 10);
// The file NAME.image that a case names, from the folder that the program was given.
std::vector<uint8_t> StageImage(const std::string& name);
const std::string& StageFolder();

struct Stage {
  using Answer = void (*)(const StageCase&);
  using Program = void (*)();  // reads standard input itself

  Stage(const char* area, const char* name, Answer answer);
  Stage(const char* area, const char* name, Program program);

  const char* area;
  const char* name;
  Answer answer = nullptr;
  Program program = nullptr;
};
