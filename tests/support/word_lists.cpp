#include "tests/support/word_lists.h"

#include <fstream>
#include <set>

#include "tests/support/files.h"

std::vector<std::string> EnglishWords(size_t count) {
  std::ifstream in(SourcePath("tools/english_words.txt"));
  std::vector<std::string> words;
  std::set<std::string> seen;
  const auto add = [&](const std::string& word) {
    if (words.size() < count && word.size() <= 24 && seen.insert(word).second) words.push_back(word);
  };
  for (std::string line; std::getline(in, line);) {
    const bool isWord = !line.empty() && line.find_first_of("# ") == std::string::npos;  // no comment, no pair of words
    if (isWord) add(line);
  }
  const std::vector<std::string> base = words;
  for (const char* ending : {"s", "ed", "ing", "er", "ly", "ness", "less", "able", "ment", "ful", "ish", "ation"}) {
    for (const std::string& word : base) {
      if (word.size() > 3) add(word + ending);
    }
  }
  for (size_t step = 1; words.size() < count && step < base.size(); ++step) {
    for (size_t i = 0; i < base.size(); ++i) add(base[i] + base[(i * 7 + step * 131) % base.size()]);
  }
  return words;
}
