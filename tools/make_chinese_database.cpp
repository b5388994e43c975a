// Makes a Chinese language database of a list of readings and words.
//
//   make_chinese_database WORDS OUT [MOST [NUMBER]]
//
// WORDS is UTF-8, the most frequent first, one of these a line:
//   好 hao34 12000       a character, a reading with its tones, the main one first, and how often it was counted
//   你好 ni'hao 725      a word, its syllables, its count
//   = 国 國              a simplified character and its traditional form
//   < 髮 发              a traditional character that only leads to its simplified form
// Lines that begin with # are passed over, and so are words after the first MOST. Databases 224 and 226 are also
// spelled in bopomofo, 225 in double pinyin. chinese_words.txt is a small list, get_chinese_words.sh makes a large one.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>
#include <string>

#include "tests/support/cdb_builder.h"
#include "tests/support/utf8.h"

namespace {

constexpr double kTopFrequency = 255;
constexpr double kStep = 13.5;  // what half of a frequent word's count costs is 9 of 255

// A syllable in small letters, then the digits of its tones.
bool IsReading(const std::string& text) {
  const size_t letters = text.find_first_not_of("abcdefghijklmnopqrstuvwxyz");
  return letters != 0 && !text.empty() && text.find_first_not_of("12345", letters) == std::string::npos;
}

int Fail(const char* what, const char* name) {
  std::fprintf(stderr, "make_chinese_database: %s %s\n", what, name);
  return 1;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return Fail("usage: WORDS OUT [MOST [NUMBER]]", "");
  std::ifstream in(argv[1]);
  if (!in) return Fail("can't read", argv[1]);
  const size_t most = argc > 3 ? std::strtoul(argv[3], nullptr, 10) : SIZE_MAX;
  const uint32_t number = argc > 4 ? static_cast<uint32_t>(std::strtoul(argv[4], nullptr, 10)) : 225;

  Cdb cdb(number);
  number == 225 ? cdb.doublePinyin() : cdb.bopomofo();
  size_t characters = 0;
  std::set<std::u16string> words;
  double highest = 0;
  for (std::string line; std::getline(in, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream fields(line);
    std::string first, second, third;
    fields >> first >> second >> third;
    const std::u16string word = Utf16(first);
    if (first == "=" || first == "<") {
      const std::u16string from = Utf16(second);
      const std::u16string to = Utf16(third);
      if (from.size() != 1 || to.size() != 1) return Fail("no pair of characters:", line.c_str());
      first == "=" ? cdb.variant(from[0], to[0]) : cdb.simplified(from[0], to[0]);
      continue;
    }
    const double count = std::max(1.0, std::strtod(third.c_str(), nullptr));
    highest = std::max(highest, count);
    const double frequency = std::max(1.0, kTopFrequency - kStep * std::log(highest / count));
    if (word.size() == 1) {
      if (!IsReading(second)) return Fail("no reading of a character:", line.c_str());
      cdb.character(word[0], second, frequency);
      ++characters;
    } else if (words.size() < most || words.count(word) != 0) {
      words.insert(word);
      for (char& c : second) c = c == '\'' ? ' ' : c;
      cdb.phrase(word, frequency, second);
    }
  }
  const std::vector<uint8_t> image = cdb.bytes();
  std::ofstream out(argv[2], std::ios::binary);
  out.write(reinterpret_cast<const char*>(image.data()), static_cast<std::streamsize>(image.size()));
  if (!out.flush()) return Fail("can't write", argv[2]);
  std::printf("%zu readings, %zu words, %zu bytes\n", characters, words.size(), image.size());
  return 0;
}
