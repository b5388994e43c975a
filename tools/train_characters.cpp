// Trains a handwriting database for a few hundred common Chinese characters and tries it on fresh drawings of them.
//
//   npm pack hanzi-writer-data && tar xzf hanzi-writer-data-*.tgz
//   train_characters package Handwriting_ZHsbUNps_db.dat [CHARACTERS]
//
// CHARACTERS is how many of the common ones, or the characters themselves. The stroke data are openly licensed (the
// package holds the terms); neither they nor the database belong in this tree. tests/support/strokes has a few simple
// characters in the same form.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "handwriting/characters/api.h"
#include "tests/support/files.h"
#include "tests/support/stroke_data.h"
#include "tests/support/wt_trainer.h"

namespace {

constexpr int kTrainingCopies = 24, kTestCopies = 10;

// A number of common characters, or the text itself.
std::u16string Wanted(const std::string& argument) {
  if (argument.find_first_not_of("0123456789") != std::string::npos) return Utf16(argument);
  return std::u16string(kCommonCharacters.substr(0, std::strtoul(argument.c_str(), nullptr, 10)));
}

// A database of simplified Chinese that holds the model and nothing else: 10 offsets, the language, the model.
std::vector<uint8_t> DatabaseOf(const std::vector<uint8_t>& model) {
  constexpr uint32_t kLanguageAt = 40, kModelAt = 44;
  ByteWriter w;
  w.le32(kLanguageAt).le32(kModelAt);
  for (int section = 2; section < 10; ++section) w.le32(static_cast<uint32_t>(kModelAt + model.size()));
  return w.le16(0).align(4).add(model).take();
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: %s STROKE_DATA_FOLDER DATABASE [CHARACTERS]\n", argv[0]);
    return 2;
  }
  const std::u16string wanted = argc > 3 ? Wanted(argv[3]) : std::u16string(kCommonCharacters);
  std::vector<DrawnCharacter> characters;
  for (char16_t c : wanted) {
    characters.push_back(ReadStrokeData(argv[1], c));
    if (characters.back().strokes.empty()) {
      std::fprintf(stderr, "no strokes for %s in %s\n", Utf8(c).c_str(), argv[1]);
      return 1;
    }
  }

  if (characters.empty()) {
    std::fprintf(stderr, "no characters to learn\n");
    return 1;
  }

  std::mt19937 random(1);
  WTTrainer trainer;
  for (const DrawnCharacter& c : characters) {
    for (int i = 0; i < kTrainingCopies; ++i) trainer.add(c.code, Draw(c, random));
  }
  const std::vector<uint8_t> model = trainer.train().bytes();

  alignas(8) static uint8_t memory[kWTRamSize];
  auto* recogniser = reinterpret_cast<WTRecogState*>(memory);
  if (const int status = WTRecognizeInit(memory, kWTRamSize, Bytes(model.data(), model.size()))) {
    std::fprintf(stderr, "the model is refused: %d\n", status);
    return 1;
  }
  int right = 0, listed = 0, total = 0;
  for (const DrawnCharacter& c : characters) {
    for (int i = 0; i < kTestCopies; ++i, ++total) {
      Ink ink = Draw(c, random);
      uint16_t codes[10], scores[10];
      std::fill(codes, codes + 10, uint16_t{0xFFFF});
      WTNormData(ink.data(), ink.pairs(), recogniser);
      WTRecognizeEx2(ink.data(), nullptr, ink.pairs(), 10, codes, scores, nullptr, 0, recogniser);
      right += codes[0] == c.code;
      listed += std::find(codes, codes + 10, c.code) != codes + 10;
    }
  }

  const std::vector<uint8_t> database = DatabaseOf(model);
  if (!WriteFile(argv[2], database)) {
    std::fprintf(stderr, "can't write %s\n", argv[2]);
    return 1;
  }
  std::printf("%zu characters, %zu bytes; of %d fresh drawings %.1f %% read right, %.1f %% among the first ten\n",
              characters.size(), database.size(), total, 100. * right / total, 100. * listed / total);
  return 0;
}
