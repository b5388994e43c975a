// Shows how somebody draws words over a phone's keyboard.
//
//   draw_words NOISE SEED [RISE [WIDTH HEIGHT]] < WORDS
//
// NOISE says how far the finger misses the middle of a key, RISE how high a thumb's ways rise in their middle; see
// tests/support/finger.h. WIDTH and HEIGHT are the keyboard's. First comes the keyboard, "key", its edges, its type and
// its character, then for each word of the input the points of the finger: "x,y x,y ...".
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>
#include <vector>

#include "tests/support/finger.h"

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: draw_words NOISE SEED [RISE [WIDTH HEIGHT]] < WORDS\n");
    return 1;
  }
  const double rise = argc > 3 ? std::atof(argv[3]) : 0;
  const int width = argc > 5 ? std::atoi(argv[4]) : kDrawnWidth, height = argc > 5 ? std::atoi(argv[5]) : kDrawnHeight;
  std::vector<DrawnKey> keys = PhoneKeys();
  for (DrawnKey& key : keys) {
    key.left = static_cast<uint16_t>(key.left * width / kDrawnWidth);
    key.right = static_cast<uint16_t>((key.right + 1) * width / kDrawnWidth - 1);
    key.top = static_cast<uint16_t>(key.top * height / kDrawnHeight);
    key.bottom = static_cast<uint16_t>((key.bottom + 1) * height / kDrawnHeight - 1);
    std::printf("key %d %d %d %d %d %d\n", key.left, key.top, key.right, key.bottom, key.javaType, key.letter);
  }
  Finger finger(keys, std::atof(argv[1]), static_cast<uint32_t>(std::atol(argv[2])), 0.25, rise);
  for (std::string word; std::getline(std::cin, word);) {
    for (const auto& [x, y] : finger.draw(word)) std::printf("%d,%d ", x, y);
    std::printf("\n");
  }
  return 0;
}
