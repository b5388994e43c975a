// Makes an alphabetic language database of a list of words.
//
//   make_language_database WORDS OUT [MOST [NUMBER]]
//
// WORDS is UTF-8, one word a line, the most frequent first; lines that begin with # are passed over. Words with
// characters beyond 16 bits, words over 32 letters and repeated ones are left out, and the list ends after MOST words.
// NUMBER is the database's: 265 for English, 274 and 1810 for the two Korean keyboards, whose words are written in
// keys. Behind the words a Korean list may have pairs of them, with how often the second follows the first: "나무 아래
// 12". english_words.txt and korean_words.txt are small lists, get_english_words.sh and get_korean_words.sh make large
// ones.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>
#include <string>

#include "tests/support/files.h"
#include "tests/support/korean_words.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/utf8.h"

namespace {

constexpr size_t kLongestWord = 32;
constexpr uint32_t kWordsPerSkip = 128;

int Fail(const char* what, const char* name) {
  std::fprintf(stderr, "make_language_database: %s %s\n", what, name);
  return 1;
}

constexpr uint32_t kKorean = 274;
constexpr uint32_t kKoreanKeypad = 1810;

std::vector<uint8_t> English(std::istream& in, size_t most, uint32_t number, size_t* count) {
  Ldb ldb;
  ldb.language(static_cast<uint8_t>(number), static_cast<uint8_t>(number >> 8));
  std::set<std::u16string> seen;
  std::string line;
  while (seen.size() < most && std::getline(in, line)) {
    if (line.empty() || line[0] == '#') continue;
    const std::u16string word = Utf16(line);
    if (word.empty() || word.size() > kLongestWord || !seen.insert(word).second) continue;
    ldb.word(word);
  }
  *count = seen.size();
  return ldb.byteCodes().skips(kWordsPerSkip).bytes();
}

std::vector<uint8_t> Korean(std::istream& in, size_t most, bool trikey, size_t* count) {
  KoreanDatabase database(trikey);
  std::string line;
  while (std::getline(in, line)) {
    if (line.empty() || line[0] == '#') continue;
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
