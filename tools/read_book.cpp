// Shows what the learning word store makes of a book.
//
//   read_book DATABASE BOOK [SENTENCE...]
//
// DATABASE is an English language database, BOOK a text with a paragraph a line; without it the readme of the checkout
// serves. The store reads nine tenths of it and is asked for each next word of the last tenth. Then it foretells how
// the sentences go on: one that ends with a space shows next words, any other one what its last letters may become.
#include <chrono>
#include <cstdio>
#include <fstream>
#include <string>
#include <vector>

#include "tests/support/files.h"
#include "tests/support/store_typist.h"
#include "tests/support/utf8.h"

namespace {

using Clock = std::chrono::steady_clock;

std::string Narrow(const std::u16string& text) {
  std::string bytes;
  for (char16_t unit : text) bytes += Utf8(unit);
  return bytes;
}

std::vector<std::u16string> Paragraphs(const char* name) {
  std::ifstream file(name);
  std::vector<std::u16string> paragraphs;
  for (std::string line; std::getline(file, line);) paragraphs.push_back(Utf16(line));
  return paragraphs;
}

size_t CountWords(const std::u16string& text) {
  return static_cast<size_t>(std::count(text.begin(), text.end(), u' ')) + 1;
}

struct Guesses {
  size_t asked = 0;
  size_t right = 0;
};

void Guess(StoreTypist* reader, const std::u16string& paragraph, Guesses* guesses) {
  constexpr size_t kShown = 3;
  for (size_t at = paragraph.find(u' '); at != paragraph.npos;) {
    const size_t next = paragraph.find(u' ', at + 1);
    std::string word = Narrow(paragraph.substr(at + 1, next == paragraph.npos ? next : next - at - 1));
    while (!word.empty() && std::string(".,;:!?()\"").find(word.back()) != std::string::npos) word.pop_back();
    std::vector<std::string> offered = reader->offersFor(paragraph.substr(0, at + 1));
    offered.resize(std::min(offered.size(), kShown));
    ++guesses->asked;
    guesses->right += std::find(offered.begin(), offered.end(), word) != offered.end();
    at = next;
  }
}

void Show(StoreTypist* reader, const std::string& sentence) {
  constexpr size_t kShown = 5;
  std::vector<std::string> offered = reader->offersFor(Utf16(sentence));
  std::printf("  %s...", sentence.c_str());
  for (size_t i = 0; i < std::min(offered.size(), kShown); ++i) std::printf("  %s", offered[i].c_str());
  std::printf("\n");
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: read_book DATABASE BOOK [SENTENCE...]\n");
    return 2;
  }
  const std::vector<uint8_t> database = ReadFile(argv[1]);
  std::vector<std::u16string> book = Paragraphs(argv[2]);
  if (book.empty()) {
    std::printf("no %s: the readme serves\n", argv[2]);
    book = Paragraphs(SourcePath("README.md").c_str());
  }
  StoreTypist reader(database);
  RN5AWDLMRegisterForEvents(reader.ling(), nullptr, nullptr);  // nobody follows
  if (reader.status != kRn5Ok || book.empty()) {
    std::fprintf(stderr, "read_book: can't read %s\n", argv[reader.status != kRn5Ok ? 1 : 2]);
    return 1;
  }

  size_t all = 0;
  for (const std::u16string& paragraph : book) all += CountWords(paragraph);
  size_t words = 0;
  size_t next = 0;
  const Clock::time_point start = Clock::now();
  for (; next < book.size() && words < all / 10 * 9; ++next) {
    reader.read(book[next]);
    words += CountWords(book[next]);
  }
  const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
  std::printf("read %zu words in %.1f s, %.0f a second\n", words, seconds, static_cast<double>(words) / seconds);
  Guesses guesses;
  for (; next < book.size(); ++next) Guess(&reader, book[next], &guesses);
  std::printf("of the next %zu words, %.0f %% were among the first three offered\n", guesses.asked,
              100.0 * static_cast<double>(guesses.right) / static_cast<double>(std::max<size_t>(guesses.asked, 1)));
  for (int i = 3; i < argc; ++i) Show(&reader, argv[i]);
  return 0;
}
