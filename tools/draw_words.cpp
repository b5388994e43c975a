// Shows how somebody draws words over a phone's keyboard.
//
//   draw_words NOISE SEED [RISE SWING [WIDTH HEIGHT]] < WORDS
//
// tests/support/finger.h says what NOISE, RISE and SWING are; WIDTH and HEIGHT are the keyboard's. First comes the
// keyboard, "key", its edges, its type and its character, then for each word of the input the points of the finger:
// "x,y x,y ...".
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>
#include <vector>

#include "tests/support/finger.h"

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: draw_words NOISE SEED [RISE SWING [WIDTH HEIGHT]] < WORDS\n");
    return 1;
  }
  const auto number = [&](int i, double otherwise) { return i < argc ? std::atof(argv[i]) : otherwise; };
  const int width = static_cast<int>(number(5, kDrawnWidth)), height = static_cast<int>(number(6, kDrawnHeight));
  std::vector<DrawnKey> keys = PhoneKeys();
  for (DrawnKey& key : keys) {
    key.left = static_cast<uint16_t>(key.left * width / kDrawnWidth);
    key.right = static_cast<uint16_t>((key.right + 1) * width / kDrawnWidth - 1);
    key.top = static_cast<uint16_t>(key.top * height / kDrawnHeight);
    key.bottom = static_cast<uint16_t>((key.bottom + 1) * height / kDrawnHeight - 1);
    std::printf("key %d %d %d %d %d %d\n", key.left, key.top, key.right, key.bottom, key.javaType, key.letter);
  }
  Finger finger(keys, number(1, 0), static_cast<uint32_t>(std::atol(argv[2])), 0.25, number(3, 0), number(4, 0));
  for (std::string word; std::getline(std::cin, word);) {
    for (const auto& [x, y] : finger.draw(word)) std::printf("%d,%d ", x, y);
    std::printf("\n");
  }
  return 0;
}
