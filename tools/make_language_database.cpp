// Makes an alphabetic language database of a list of words.
//
//   make_language_database WORDS OUT [MOST [NUMBER]]
//
// WORDS is UTF-8, one word a line, the most frequent first; lines that begin with # are passed over. Words over 32
// letters and those with characters that the library doesn't know are left out, and the list ends after MOST words. A
// database has room for 132 different letters, capitals counted by themselves: those that most words need. NUMBER is
// the database's: 265 for English, which may also hold another language, 274 and 1810 for the two Korean keyboards,
// whose words are written in keys. Behind the words a Korean list may have pairs of them, with how often the second
// follows the first: "나무 아래 12". english_words.txt and korean_words.txt are small lists, get_english_words.sh and
// get_korean_words.sh make large ones.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "engine/alpha/records/database_state.h"
#include "engine/core/symbols/class.h"
#include "tests/support/files.h"
#include "tests/support/korean_words.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/utf8.h"

namespace {

constexpr size_t kLongestWord = 32;
constexpr uint32_t kWordsPerSkip = 128;
constexpr size_t kMostLetters = kLdbMaxCodes - 4;  // four entries of the table are no letters

int Fail(const char* what, const char* name) {
  std::fprintf(stderr, "make_language_database: %s %s\n", what, name);
  return 1;
}

constexpr uint32_t kKorean = 274;
constexpr uint32_t kKoreanKeypad = 1810;

// The next line that says something, without what some editors put around it. False at the end.
bool ReadLine(std::istream& in, std::string* line) {
  while (std::getline(in, *line)) {
    if (line->starts_with("\xEF\xBB\xBF")) line->erase(0, 3);
    line->erase(line->find_last_not_of(" \t\r") + 1);
    if (!line->empty() && line->front() != '#') return true;
  }
  return false;
}

bool CanBeWord(const std::u16string& text) {
  const auto isKnown = [](char16_t letter) { return _RN5_GetSymbolClass(letter) != kSymbolOther; };
  return !text.empty() && text.size() <= kLongestWord && std::all_of(text.begin(), text.end(), isKnown);
}

// Of letters that as many words need, those of more frequent words come first.
std::set<char16_t> MostNeededLetters(const std::vector<std::u16string>& words) {
  std::map<char16_t, size_t> uses;
  std::u16string letters;
  for (const std::u16string& word : words) {
    for (char16_t letter : std::set<char16_t>(word.begin(), word.end())) {
      if (uses[letter]++ == 0) letters += letter;
    }
  }
  std::stable_sort(letters.begin(), letters.end(), [&](char16_t a, char16_t b) { return uses[a] > uses[b]; });
  const auto end = letters.begin() + static_cast<ptrdiff_t>(std::min(letters.size(), kMostLetters));
  return std::set<char16_t>(letters.begin(), end);
}

std::vector<uint8_t> English(std::istream& in, size_t most, uint32_t number, size_t* count) {
  std::vector<std::u16string> words;
  std::set<std::u16string> seen;
  size_t leftOut = 0;
  for (std::string line; words.size() < most && ReadLine(in, &line);) {
    const std::u16string word = Utf16(line);
    if (!CanBeWord(word)) {
      ++leftOut;
    } else if (seen.insert(word).second) {
      words.push_back(word);
    }
  }
  const std::set<char16_t> letters = MostNeededLetters(words);
  Ldb ldb;
  ldb.language(static_cast<uint8_t>(number), static_cast<uint8_t>(number >> 8));
  *count = 0;
  for (const std::u16string& word : words) {
    if (std::all_of(word.begin(), word.end(), [&](char16_t letter) { return letters.contains(letter); })) {
      ldb.word(word);
      ++*count;
    }
  }
  leftOut += words.size() - *count;
  if (leftOut > 0) std::printf("%zu words left out: too long, or with rare letters\n", leftOut);
  return ldb.byteCodes().skips(kWordsPerSkip).bytes();
}

std::vector<uint8_t> Korean(std::istream& in, size_t most, bool trikey, size_t* count) {
  KoreanDatabase database(trikey);
  for (std::string line; ReadLine(in, &line);) {
    std::istringstream fields(line);
    std::string first;
    std::string second;
    uint32_t times = 0;
    if (fields >> first >> second >> times) {
      database.next(Utf16(first), Utf16(second), times);
    } else if (database.size() < most) {
      database.word(Utf16(first));
    }
  }
  *count = database.size();
  database.ldb().byteCodes().skips(kWordsPerSkip);
  return database.bytes();
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return Fail("usage: WORDS OUT [MOST [NUMBER]]", "");
  std::ifstream in(argv[1]);
  if (!in) return Fail("can't read", argv[1]);
  const size_t most = argc > 3 ? std::strtoul(argv[3], nullptr, 10) : SIZE_MAX;
  const uint32_t number = argc > 4 ? static_cast<uint32_t>(std::strtoul(argv[4], nullptr, 10)) : 265;

  size_t count = 0;
  const bool korean = number == kKorean || number == kKoreanKeypad;
  const std::vector<uint8_t> image =
      korean ? Korean(in, most, number == kKoreanKeypad, &count) : English(in, most, number, &count);
  if (!WriteFile(argv[2], image)) return Fail("can't write", argv[2]);
  std::printf("%zu words, %zu bytes\n", count, image.size());
  return 0;
}
