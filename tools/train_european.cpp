// Trains a handwriting database for English on fonts of single lines, and tries it on words written anew.
//
//   tools/get_pen_fonts.sh fonts
//   tools/get_english_words.sh words.txt
//   train_european fonts words.txt Handwriting_ENubUN_curve_big_db.dat [WORDS [LINES]]
//
// Of a folder, it learns six fonts under the SIL Open Font License and tries a seventh; a single font can be named,
// too. WORDS of the list are known in the end. Neither the fonts nor the database belong in this tree.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "handwriting/front/hwr_api.h"
#include "tests/support/european_trainer.h"
#include "tests/support/files.h"
#include "tests/support/utf8.h"

namespace {

constexpr const char* kLearnt[] = {"Readability", "Tech", "Elfin", "Nixish", "Allure", "Felix"};
constexpr const char* kUnseen = "Osmotron";
constexpr int kTests = 500;

std::string FontName(const std::string& folder, const char* name) { return folder + "/EMS" + name + ".svg"; }

std::vector<std::u16string> ReadWords(const char* name, size_t most) {
  std::vector<std::u16string> words;
  std::ifstream in(name);
  for (std::string line; words.size() < most && std::getline(in, line);) {
    const bool isWord = !line.empty() && line.find_first_of("# ") == std::string::npos;  // no comment, no pair of words
    if (isWord) words.push_back(Utf16(line));
  }
  return words;
}

Hand AnyHand(const Handwriter& writer, std::mt19937& random) {
  return Hand::any(random, writer.joins() && random() % 2);
}

// One to three words, some with a capital or a mark, or a number.
std::u16string AnyLine(const std::vector<std::u16string>& words, std::mt19937& random) {
  std::u16string line;
  for (uint32_t count = 1 + random() % 3; count > 0; --count) {
    std::u16string word = words[random() % words.size()];
    if (random() % 8 == 0 && word[0] >= 'a' && word[0] <= 'z') word[0] = static_cast<char16_t>(word[0] - 'a' + 'A');
    if (random() % 12 == 0) {
      const std::string number = std::to_string(random() % 1000);
      word.assign(number.begin(), number.end());
    }
    if (random() % 6 == 0) word += EuropeanTrainer::kMarks[random() % EuropeanTrainer::kMarks.size()];
    line += word + (count > 1 ? u" " : u"");
  }
  return line;
}

// How many of some words are read right at first place.
int ReadAnew(const Handwriter& writer, const std::vector<std::u16string>& words, int tests, void* block,
             std::mt19937& random) {
  int right = 0;
  for (int i = 0; i < tests;) {
    const std::u16string& word = words[random() % words.size()];
    if (!writer.knows(word)) continue;
    Ink ink = Handwriter::inkOf(writer.write(word, AnyHand(writer, random), 40, 200, random));
    ink.end();
    uint16_t texts[974] = {};
    HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 1, block, texts, 1, nullptr, nullptr, nullptr, 0);
    right += std::equal(word.begin(), word.end(), texts) && texts[word.size()] == 0xFFFF;
    ++i;
  }
  return right;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) {
    std::fprintf(stderr, "usage: %s FONTS WORDS DATABASE [WORDS [LINES]]\n", argv[0]);
    return 2;
  }
  const std::string fontsAt = argv[1];
  std::vector<StrokeFont> fonts;
  if (std::filesystem::is_directory(fontsAt)) {
    for (const char* name : kLearnt) fonts.emplace_back(FontName(fontsAt, name));
  } else {
    fonts.emplace_back(fontsAt);
  }
  std::vector<Handwriter> writers;
  for (const StrokeFont& font : fonts) {
    if (font.empty()) {
      std::fprintf(stderr, "no font in %s\n", argv[1]);
      return 1;
    }
    writers.emplace_back(font);
  }
  const std::vector<std::u16string> words = ReadWords(argv[2], argc > 4 ? std::strtoul(argv[4], nullptr, 10) : 5000);
  if (words.empty()) {
    std::fprintf(stderr, "no words in %s\n", argv[2]);
    return 1;
  }

  std::mt19937 random(1);
  EuropeanTrainer trainer;
  const int lines = argc > 5 ? std::atoi(argv[5]) : 9000;
  for (int i = 0; i < lines; ++i) {
    const Handwriter& writer = writers[static_cast<size_t>(i) % writers.size()];
    const std::u16string line = AnyLine(words, random);
    if (writer.knows(line)) trainer.learn(writer.write(line, AnyHand(writer, random), 40, 200, random), line);
  }
  const std::vector<uint8_t> database = trainer.database(words);
  if (!WriteFile(argv[3], database)) {
    std::fprintf(stderr, "can't write %s\n", argv[3]);
    return 1;
  }

  HwrEngine engine(1965328);
  if (const int status = engine.load(database)) {
    std::fprintf(stderr, "the database is refused: %d\n", status);
    return 1;
  }
  HwrSetRange(0x07, engine.block());
  HwrSetRect(1000, 1000, 100, engine.block());
  int right = 0;
  const int each = kTests / static_cast<int>(writers.size());
  for (const Handwriter& writer : writers) right += ReadAnew(writer, words, each, engine.block(), random);
  std::printf("%zu words, %zu bytes; written anew, %.1f %% are read right", words.size(), database.size(),
              100. * right / (each * static_cast<int>(writers.size())));
  const StrokeFont unseen(FontName(fontsAt, kUnseen));
  if (!unseen.empty()) {
    const int found = ReadAnew(Handwriter(unseen), words, kTests, engine.block(), random);
    std::printf(", %.1f %% in a font that it never saw", 100. * found / kTests);
  }
  std::printf("\n");
  return 0;
}
