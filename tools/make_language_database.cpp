// Makes an alphabetic language database of a list of words.
//
//   make_language_database WORDS OUT [MOST [NUMBER]]
//
// WORDS is UTF-8, one word a line, the most frequent first; lines that begin with # are passed over. Words over 32
// letters and those with characters that the library doesn't know are left out, and the list ends after MOST words. A
// database has room for 132 different letters, capitals counted by themselves: those that most words need. NUMBER is
// the database's: 265 for English, which may also hold another language, 274 and 1810 for the two Korean keyboards,
// whose words are written in keys. Behind the words a list may have pairs of them, with how often the second follows
// the first: "thank you 73". There is room for some 1,100,000, the second one of the first 65,536 words. Where words
// take many endings, these may stand behind them, the most frequent first: "lern -en -t". There is room for 2,055
// different ones, as long as words at most and of the same 132 letters. english_words.txt, german_words.txt and
// korean_words.txt are small lists, get_english_words.sh and get_korean_words.sh make large ones.
#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "engine/alpha/records/database_state.h"
#include "engine/core/symbols/class.h"
#include "tests/support/files.h"
#include "tests/support/korean_words.h"
#include "tests/support/utf8.h"

namespace {

constexpr uint32_t kWordsPerSkip = 128;
constexpr size_t kMostLetters = kLdbMaxCodes - 4;  // four entries of the table are no letters
constexpr size_t kLargestDatabase = 0xFFFFFF;      // offsets have three bytes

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
  const auto isKnown = [](char16_t letter) { return letter != 0 && _RN5_GetSymbolClass(letter) != kSymbolOther; };
  return !text.empty() && text.size() <= kLdbMaxPositions && std::all_of(text.begin(), text.end(), isKnown);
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

struct Pair {
  std::u16string first;
  std::u16string second;
  uint32_t times;
};

struct WordList {
  std::vector<std::u16string> words;
  std::map<std::u16string, std::vector<std::u16string>> endings;  // that some of them take, spelled backwards
  std::vector<Pair> pairs;
};

WordList ReadList(std::istream& in, uint32_t number) {
  const bool korean = number == kKorean || number == kKoreanKeypad;
  const auto textOf = [&](const std::string& word) {
    return korean ? KoreanKeys(Utf16(word), number == kKoreanKeypad) : Utf16(word);
  };
  WordList list;
  for (std::string line; ReadLine(in, &line);) {
    std::istringstream text(line);
    const std::vector<std::string> fields{std::istream_iterator<std::string>(text), {}};
    if (fields.size() == 3 && fields[2].find_first_not_of("0123456789") == std::string::npos) {
      const unsigned long times = std::strtoul(fields[2].c_str(), nullptr, 10);
      list.pairs.push_back({textOf(fields[0]), textOf(fields[1]), static_cast<uint32_t>(times)});
    } else if (fields.size() > 1 && fields[1].starts_with('-')) {
      list.words.push_back(textOf(fields[0]));
      for (size_t i = 1; i < fields.size(); ++i) {
        const std::u16string ending = textOf(fields[i].substr(1));
        list.endings[list.words.back()].emplace_back(ending.rbegin(), ending.rend());
      }
    } else {
      list.words.push_back(textOf(line));
    }
  }
  return list;
}

// The first ones, each once.
std::vector<std::u16string> WordsOf(const std::vector<std::u16string>& list, size_t most) {
  std::vector<std::u16string> words;
  std::set<std::u16string> seen;
  size_t leftOut = 0;
  for (const std::u16string& word : list) {
    if (words.size() == most) break;
    if (!CanBeWord(word)) {
      ++leftOut;
    } else if (seen.insert(word).second) {
      words.push_back(word);
    }
  }
  const std::set<char16_t> letters = MostNeededLetters(words);
  leftOut += std::erase_if(words, [&](const std::u16string& word) {
    return !std::all_of(word.begin(), word.end(), [&](char16_t letter) { return letters.contains(letter); });
  });
  if (leftOut > 0) std::printf("%zu words left out: too long, or with rare letters\n", leftOut);
  return words;
}

// Tags ascend. A byte has the step from the one before and, in its lower half, how common the word is; of large steps a
// second byte has the eights.
constexpr uint32_t kLargeStep = 8;
constexpr uint32_t kLargestStep = 2 * kLargeStep - 1 + 255 * kLargeStep;
Ldb::Bytes TagBytes(const std::set<uint32_t>& tags, uint32_t commonness) {
  ByteWriter out;
  uint32_t before = 0;
  for (const uint32_t tag : tags) {
    const uint32_t step = tag - std::exchange(before, tag);
    const bool large = step >= kLargeStep;
    out.u8((large ? kLargeStep + step % kLargeStep : step) << 4 | commonness);
    if (large) out.u8(step / kLargeStep - 1);
  }
  return out.take();
}

// Each ending has a tag of its own, which the words that take it have, too. With tag 0 they also stand by themselves.
void AddEndings(const std::vector<std::u16string>& words, WordList list, Ldb* ldb) {
  constexpr uint32_t kMostCommon = 14;  // of the first 392 forms; one less is half as common
  constexpr size_t kForms = 10;         // that a word has, more or less
  constexpr size_t kFormsMostCommon = 392;
  std::vector<std::u16string> endings;
  std::set<std::u16string> leftOut;
  std::set<char16_t> letters;
  for (const std::u16string& word : words) letters.insert(word.begin(), word.end());
  const auto take = [&](const std::u16string& ending) {
    std::set<char16_t> all = letters;
    all.insert(ending.begin(), ending.end());
    if (!CanBeWord(ending) || all.size() > kMostLetters || endings.size() == kLargestStep) {
      leftOut.insert(ending);
      return false;
    }
    letters = all;
    endings.push_back(ending);
    return true;
  };
  Ldb::Tags ofWords, ofEndings;
  for (size_t place = 0; place < words.size(); ++place) {
    std::set<uint32_t> tags = {0};
    for (const std::u16string& ending : list.endings[words[place]]) {
      const auto known = static_cast<uint32_t>(std::find(endings.begin(), endings.end(), ending) - endings.begin());
      if (known < endings.size() || take(ending)) tags.insert(known + 1);
    }
    const auto halvings = static_cast<uint32_t>(std::bit_width(place * kForms / kFormsMostCommon));
    ofWords.push_back(TagBytes(tags, kMostCommon - std::min(kMostCommon, halvings)));
  }
  for (uint32_t tag = 1; tag <= endings.size(); ++tag) ofEndings.push_back(TagBytes({tag}, 0));
  ldb->endings(endings, ofWords, ofEndings);
  if (!leftOut.empty()) std::printf("%zu endings left out: too long, with rare letters, or too many\n", leftOut.size());
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return Fail("usage: WORDS OUT [MOST [NUMBER]]", "");
  std::ifstream in(argv[1]);
  if (!in) return Fail("can't read", argv[1]);
  const size_t most = argc > 3 ? std::strtoul(argv[3], nullptr, 10) : SIZE_MAX;
  const uint32_t number = argc > 4 ? static_cast<uint32_t>(std::strtoul(argv[4], nullptr, 10)) : 265;

  const WordList list = ReadList(in, number);
  WordDatabase database;
  database.ldb().language(static_cast<uint8_t>(number), static_cast<uint8_t>(number >> 8));
  const std::vector<std::u16string> words = WordsOf(list.words, most);
  for (const std::u16string& word : words) database.word(word);
  if (!list.endings.empty()) AddEndings(words, list, &database.ldb());
  database.ldb().byteCodes().skips(kWordsPerSkip);
  size_t pairs = 0;
  for (const Pair& pair : list.pairs) {
    if (pairs < kMostSuccessors && database.next(pair.first, pair.second, pair.times)) ++pairs;
  }
  if (pairs < list.pairs.size()) {
    std::printf("%zu pairs left out: too many, or without their second word\n", list.pairs.size() - pairs);
  }
  const std::vector<uint8_t> image = database.bytes();
  if (image.size() > kLargestDatabase) return Fail("16 MB don't hold so many words; give MOST for", argv[1]);
  if (!WriteFile(argv[2], image)) return Fail("can't write", argv[2]);
  std::printf("%zu words, %zu bytes\n", database.size(), image.size());
  return 0;
}
