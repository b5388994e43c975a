// Teaches a handwriting database where characters begin and end in a line, and tries it on fresh lines.
//
//   train_characters package Handwriting_ZHsbUNps_db.dat 300
//   train_cuts package Handwriting_ZHsbUNps_db.dat [LINES]
//
// The lines are made of the characters that the database knows, side by side, and then once more written over one
// another, for the mode of small screens: the database serves both.
#include <cstdio>
#include <cstdlib>
#include <string>

#include "tests/support/cut_lessons.h"
#include "tests/support/files.h"
#include "tests/support/hwr_image.h"
#include "tests/support/line_trial.h"

namespace {

constexpr int kTestLines = 100;
constexpr int kModeTable = 44;  // bytes of a table of offsets that has a section for the second mode

double PercentRight(LineWriter writer, void* block) {
  writer.random.seed(2);
  LineTrial trial;
  std::u16string text;
  for (int i = 0; i < kTestLines; ++i) {
    const DrawnLine drawn = writer.write(&text);
    trial.read(drawn, text, block);
  }
  return trial.percentRight();
}

// The sections that a database has, to be put together anew.
HwrImage TakeApart(const std::vector<uint8_t>& database) {
  const Bytes bytes(database.data(), database.size());
  HwrImage image(bytes.le16(bytes.le32(0)), kModeTable);
  for (uint32_t i = 1; i < 9; ++i) {
    const uint32_t start = bytes.le32(4 * i), end = bytes.le32(4 * i + 4);
    if (start < end && bytes.has(start, end - start)) {
      image.section(static_cast<int>(i), {database.begin() + start, database.begin() + end});
    }
  }
  return image;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: %s STROKE_DATA_FOLDER DATABASE [LINES]\n", argv[0]);
    return 2;
  }
  const std::vector<uint8_t> database = ReadFile(argv[2]);
  LineWriter writer{KnownCharacters(argv[1], database), false};
  if (writer.characters.empty()) {
    std::fprintf(stderr, "no characters for %s in %s\n", argv[2], argv[1]);
    return 1;
  }
  const int lineCount = argc > 3 ? std::atoi(argv[3]) : 1500;

  HwrImage image = TakeApart(database);
  const uint16_t language =
      Bytes(database.data(), database.size()).le16(Bytes(database.data(), database.size()).le32(0));
  double right[2] = {};
  for (uint16_t olMode = 0; olMode < 2; ++olMode) {
    writer.staysInPlace = olMode;
    const int section = olMode ? 9 : 3;
    HwrEngine engine(1965328);
    image.section(section, std::vector<uint8_t>(GmmSizeOf(language, olMode).bytes()));
    if (const int status = engine.load(image.bytes(), {}, olMode)) {
      std::fprintf(stderr, "the database is refused: %d\n", status);
      return 1;
    }
    const auto open = [&] {
      HwrSetRange(0xFFFF, engine.block());
      HwrSetRect(1600, 1000, 45, engine.block());
    };
    open();
    image.section(section, TrainCuts(writer, static_cast<HwrEngineState*>(engine.block()), lineCount));
    engine.load(image.bytes(), {}, olMode);
    open();
    right[olMode] = PercentRight(writer, engine.block());
  }

  const std::vector<uint8_t> trained = image.bytes();
  if (!WriteFile(argv[2], trained)) {
    std::fprintf(stderr, "can't write %s\n", argv[2]);
    return 1;
  }
  std::printf(
      "%d lines of %zu characters; of fresh lines %.1f %% of the characters are read right, %.1f %% when written "
      "over one another\n",
      lineCount, writer.characters.size(), right[0], right[1]);
  return 0;
}
