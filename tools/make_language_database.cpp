// Makes an alphabetic language database of a list of words.
//
//   make_language_database WORDS OUT [MOST [LANGUAGE]]
//
// WORDS is UTF-8, one word a line, the most frequent first; lines that begin with # are passed over. Words with
// characters beyond 16 bits, words over 32 letters and repeated ones are left out, and the list ends after MOST words.
// english_words.txt is a small list, get_english_words.sh makes a large one.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>
#include <string>

#include "tests/support/ldb_builder.h"
#include "tests/support/utf8.h"

namespace {

constexpr size_t kLongestWord = 32;
constexpr uint32_t kWordsPerSkip = 128;

int Fail(const char* what, const char* name) {
  std::fprintf(stderr, "make_language_database: %s %s\n", what, name);
  return 1;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return Fail("usage: WORDS OUT [MOST [LANGUAGE]]", "");
  std::ifstream in(argv[1]);
  if (!in) return Fail("can't read", argv[1]);
  const size_t most = argc > 3 ? std::strtoul(argv[3], nullptr, 10) : SIZE_MAX;

  Ldb ldb;
  if (argc > 4) ldb.language(static_cast<uint8_t>(std::strtoul(argv[4], nullptr, 10)));
  std::set<std::u16string> seen;
  std::string line;
  while (seen.size() < most && std::getline(in, line)) {
    if (line.empty() || line[0] == '#') continue;
    const std::u16string word = Utf16(line);
    if (word.empty() || word.size() > kLongestWord || !seen.insert(word).second) continue;
    ldb.word(word);
  }
  const std::vector<uint8_t> image = ldb.byteCodes().skips(kWordsPerSkip).bytes();
  std::ofstream out(argv[2], std::ios::binary);
  out.write(reinterpret_cast<const char*>(image.data()), static_cast<std::streamsize>(image.size()));
  if (!out.flush()) return Fail("can't write", argv[2]);
  std::printf("%zu words, %zu bytes\n", seen.size(), image.size());
  return 0;
}
