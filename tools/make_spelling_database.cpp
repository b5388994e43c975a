// Makes the database in which words drawn over the pinyin keyboard are looked up.
//
//   make_spelling_database WORDS OUT [MOST]
//
// WORDS is what make_chinese_database reads, and the two databases belong together. This one has the spellings of its
// characters and words, "Hao" and "NiHao", each once and the most frequent first; it ends after MOST of them.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>
#include <string>

#include "tests/support/files.h"
#include "tests/support/ldb_builder.h"

namespace {

constexpr uint8_t kMainland = 225, kPinyin = 5;
constexpr size_t kLongest = 32;
constexpr uint32_t kWordsPerSkip = 128;

int Fail(const char* what, const char* name) {
  std::fprintf(stderr, "make_spelling_database: %s %s\n", what, name);
  return 1;
}

// "ni'hao" and "hao34" begin their syllables with capitals instead.
std::string Spelling(const std::string& reading) {
  std::string spelling;
  bool begins = true;
  for (const char c : reading) {
    if (c >= 'a' && c <= 'z') spelling += begins ? static_cast<char>(c - 'a' + 'A') : c;
    begins = c == '\'';
  }
  return spelling;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return Fail("usage: WORDS OUT [MOST]", "");
  std::ifstream in(argv[1]);
  if (!in) return Fail("can't read", argv[1]);
  const size_t most = argc > 3 ? std::strtoul(argv[3], nullptr, 10) : SIZE_MAX;

  Ldb ldb;
  ldb.language(kMainland, kPinyin);
  std::set<std::string> seen;
  for (std::string line; seen.size() < most && std::getline(in, line);) {
    std::istringstream fields(line);
    std::string text, reading;
    fields >> text >> reading;
    const bool isReading = !reading.empty() && reading[0] >= 'a' && reading[0] <= 'z';
    if (text.empty() || static_cast<uint8_t>(text[0]) < 0x80 || !isReading) continue;  // pairs, comments, English
    const std::string spelling = Spelling(reading);
    if (spelling.size() <= kLongest && seen.insert(spelling).second) ldb.word(spelling);
  }
  const std::vector<uint8_t> image = ldb.byteCodes().skips(kWordsPerSkip).bytes();
  if (!WriteFile(argv[2], image)) return Fail("can't write", argv[2]);
  std::printf("%zu spellings, %zu bytes\n", seen.size(), image.size());
  return 0;
}
