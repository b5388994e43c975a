// Writes lines of text with the strokes of a font and prints the ink: x and y in turn, 65535 0 where the pen is lifted.
//
//   write_text FONT.svg HAND SIZE LINE...
//
// HAND is apart, late (dots and bars behind each word) or joined. SIZE is the height of the small letters.
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "tests/support/handwriter.h"

int main(int argc, char** argv) {
  if (argc < 5) {
    std::fprintf(stderr, "usage: %s FONT.svg apart|late|joined SIZE LINE...\n", argv[0]);
    return 2;
  }
  const StrokeFont font(argv[1]);
  if (font.empty()) {
    std::fprintf(stderr, "no font in %s\n", argv[1]);
    return 1;
  }
  const Handwriter writer(font);
  Hand hand;
  hand.size = std::atof(argv[3]);
  hand.step = 0.14 * hand.size;
  hand.joined = argv[2] == std::string_view("joined");
  hand.marksLast = argv[2] == std::string_view("late");
  hand.wobble = 0.5;
  std::mt19937 random(1);
  for (int i = 4; i < argc; ++i) {
    const double baseLine = hand.size * (2.5 + 4 * (i - 4));
    const Ink ink = Handwriter::inkOf(writer.write(Utf16(argv[i]), hand, 30, baseLine, random));
    for (uint16_t value : ink.words()) std::printf("%d ", value);
  }
  std::printf("\n");
  return 0;
}
