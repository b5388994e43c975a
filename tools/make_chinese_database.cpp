// Makes a Chinese language database of a list of readings and words.
//
//   make_chinese_database WORDS OUT [MOST [NUMBER [CATEGORY]]]
//
// WORDS is UTF-8, the most frequent first, one of these a line:
//   好 hao34 12000       a character, a reading with its tones, the main one first, and how often it was counted
//   你好 ni'hao 725      a word, its syllables, its count
//   = 国 國              a simplified character and its traditional form
//   < 髮 发              a traditional character that only leads to its simplified form
//   / 你 3235234         how a character is written; another line gives another order
//   + ⺅ 32 你他们        a component, its strokes, the characters that have it
//   [ 你 ONF             a Cangjie code
//   @ 李 1200            a character of names, and how often it was counted in them
//   ! 好 ！，            marks that may follow a character
//   > 的是在             what is frequent after some text
//   ^ 我你这             what is frequent at the beginning of one
//   ~ 西湖 xi'hu 20      a word of a category
//   hello 300            an English word
// Lines that begin with # are passed over, and so are words after the first MOST. With a CATEGORY, a number from 256
// on, its words take the place of all others. Databases 224 and 226 are also spelled in bopomofo, 225 in double pinyin.
// chinese_words.txt and chinese_characters.txt are small lists, get_chinese_words.sh and get_chinese_characters.sh make
// large ones.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>
#include <string>

#include "tests/support/cdb_builder.h"
#include "tests/support/files.h"
#include "tests/support/utf8.h"

namespace {

constexpr double kTopFrequency = 255;
constexpr double kStep = 13.5;  // what half of a frequent word's count costs is 9 of 255

constexpr double kMostNames = 80000;     // how often the most frequent character of names is counted
constexpr double kMostEnglish = 100000;  // and the most frequent English word

double FrequencyOf(double count, double highest) {
  return std::clamp(kTopFrequency - kStep * std::log(highest / std::max(count, 1.0)), 1.0, kTopFrequency);
}

// The list orders what may begin a long input by frequency. Phrases that do would stand behind dozens of characters.
double ListedFrequency(double frequency) {
  constexpr double kLead = 60;
  return std::max(frequency - kLead, frequency / 2);  // rare ones keep their order
}

// A syllable in small letters, then the digits of its tones.
bool IsReading(const std::string& text) {
  const size_t letters = text.find_first_not_of("abcdefghijklmnopqrstuvwxyz");
  return letters != 0 && !text.empty() && text.find_first_not_of("12345", letters) == std::string::npos;
}

// Lines that say something about characters. False for any other line.
bool ReadCharacterLine(const std::string& sign, const std::string& first, const std::string& second,
                       const std::string& third, Cdb* cdb) {
  const std::u16string text = Utf16(first);
  const char16_t character = text.empty() ? char16_t{0} : text[0];
  if (sign == "=") {
    cdb->variant(character, Utf16(second)[0]);
  } else if (sign == "<") {
    cdb->simplified(character, Utf16(second)[0]);
  } else if (sign == "/") {
    cdb->strokes(character, second);
  } else if (sign == "+") {
    cdb->component(character, second, Utf16(third));
  } else if (sign == "[") {
    cdb->cangjie(character, second);
  } else if (sign == "!") {
    cdb->punctuation(character, Utf16(second));
  } else {
    return false;
  }
  return true;
}

int Fail(const char* what, const char* name) {
  std::fprintf(stderr, "make_chinese_database: %s %s\n", what, name);
  return 1;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return Fail("usage: WORDS OUT [MOST [NUMBER [CATEGORY]]]", "");
  std::ifstream in(argv[1]);
  if (!in) return Fail("can't read", argv[1]);
  const size_t most = argc > 3 ? std::strtoul(argv[3], nullptr, 10) : SIZE_MAX;
  const uint32_t number = argc > 4 ? static_cast<uint32_t>(std::strtoul(argv[4], nullptr, 10)) : 225;

  const uint16_t category = argc > 5 ? static_cast<uint16_t>(std::strtoul(argv[5], nullptr, 10)) : uint16_t{0};

  Cdb cdb(number);
  if (category != 0) cdb.category(category);
  std::u16string frequent[2];  // after a text, and at its beginning
  number == 225 ? cdb.doublePinyin() : cdb.bopomofo();
  size_t characters = 0;
  std::set<std::u16string> words;
  double highest = 0;
  for (std::string line; std::getline(in, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream fields(line);
    std::string first, second, third, fourth;
    fields >> first >> second >> third >> fourth;
    const bool ofCategory = first == "~";
    if (ofCategory) first = second, second = third, third = fourth;
    const std::u16string word = Utf16(first);
    if (first == "=" || first == "<") {
      if (Utf16(second).size() != 1 || Utf16(third).size() != 1) return Fail("no pair of characters:", line.c_str());
    }
    if (ReadCharacterLine(first, second, third, fourth, &cdb)) continue;
    if (first == ">" || first == "^") {
      frequent[first == "^"] = Utf16(second);
      continue;
    }
    if (first == "@") {
      cdb.name(Utf16(second)[0], static_cast<uint8_t>(FrequencyOf(std::strtod(third.c_str(), nullptr), kMostNames)));
      continue;
    }
    if (word[0] < 0x80) {
      cdb.english(first, static_cast<uint8_t>(FrequencyOf(std::strtod(second.c_str(), nullptr), kMostEnglish)));
      continue;
    }
    if (word.size() > 1 && ofCategory != (category != 0)) continue;
    const double count = std::max(1.0, std::strtod(third.c_str(), nullptr));
    highest = std::max(highest, count);
    const double frequency = FrequencyOf(count, highest);
    if (word.size() == 1) {
      if (!IsReading(second)) return Fail("no reading of a character:", line.c_str());
      cdb.character(word[0], second, frequency, ListedFrequency(frequency));
      ++characters;
    } else if (words.size() < most || words.count(word) != 0) {
      words.insert(word);
      for (char& c : second) c = c == '\'' ? ' ' : c;
      cdb.phrase(word, frequency, second);
    }
  }
  const std::vector<uint8_t> image = cdb.commonCharacters(frequent[0], frequent[1]).bytes();
  if (!WriteFile(argv[2], image)) return Fail("can't write", argv[2]);
  std::printf("%zu readings, %zu words, %zu bytes\n", characters, words.size(), image.size());
  return 0;
}
