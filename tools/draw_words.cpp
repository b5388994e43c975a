// Shows how somebody draws words over a phone's keyboard.
//
//   draw_words NOISE SEED < WORDS
//
// NOISE says how far the finger misses the middle of a key, in key widths. First comes the keyboard, "key", its edges,
// its type and its character, then for each word of the input the points of the finger: "x,y x,y ...".
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>

#include "tests/support/finger.h"

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: draw_words NOISE SEED < WORDS\n");
    return 1;
  }
  for (const DrawnKey& key : PhoneKeys()) {
    std::printf("key %d %d %d %d %d %d\n", key.left, key.top, key.right, key.bottom, key.javaType, key.letter);
  }
  Finger finger(PhoneKeys(), std::atof(argv[1]), static_cast<uint32_t>(std::atol(argv[2])));
  for (std::string word; std::getline(std::cin, word);) {
    for (const auto& [x, y] : finger.draw(word)) std::printf("%d,%d ", x, y);
    std::printf("\n");
  }
  return 0;
}
