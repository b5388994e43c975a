// Makes the dictionary that handwritten lines are read with, from a list of words: a table of character pairs for
// Chinese, the words themselves for Korean and Japanese.
//
//   make_line_dictionary chinese_words.txt Handwriting_ZHsbUNps_dict.dict
//   make_line_dictionary korean_words.txt Handwriting_KOusUN_dict.dict ko
//   make_line_dictionary chinese_words.txt Handwriting_ZHsbUNps_dict.dict zh DATABASE STROKE_DATA_FOLDER
//
// A row is a word and, behind whatever else stands there, its count; without counts the first words are the most
// frequent. The last form also tries the dictionary: it writes lines of frequent words in haste and tells what the
// database reads of them without and with it.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <sstream>

#include "handwriting/ground/char_pairs.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/text_post.h"
#include "handwriting/segment/recognition/recogniser.h"
#include "tests/support/char_pairs.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/files.h"
#include "tests/support/hwr_image.h"
#include "tests/support/line_trial.h"
#include "tests/support/post_unit.h"

namespace {

constexpr double kNat = 500;       // what a cost grows by when a pair is e times rarer
constexpr double kLargest = 4500;  // of all that are too rare to be listed
constexpr char16_t kLineStart = 0xFEFF;

using Words = std::map<std::u16string, double>;

int CostOf(double share) { return static_cast<int>(std::lround(std::min(kLargest, -kNat * std::log(share)))); }

// Chinese characters, syllables or kana and nothing else.
bool IsWord(const std::u16string& word) {
  return !word.empty() && word.size() <= 8 && std::all_of(word.begin(), word.end(), [](char16_t c) {
    return (c >= 0x3041 && c <= 0x30FE) || (c >= 0x4E00 && c <= 0x9FFF) || (c >= 0xAC00 && c <= 0xD7A3);
  });
}

Words ReadWords(const char* name) {
  Words words;
  std::ifstream file(name);
  double rank = 0;
  for (std::string row; std::getline(file, row);) {
    std::istringstream fields(row);
    std::string word, last, field;
    fields >> word;
    while (fields >> field) last = field;
    if (const std::u16string text = Utf16(word); IsWord(text)) {
      const double count = std::atof(last.c_str());
      words[text] += count > 0 ? count : 100000 / ++rank;
    }
  }
  return words;
}

// Lists of words leave out marks, digits and Latin letters. What no text may have is read into the character beside it,
// so each of these stands for a part of the words.
void AddSigns(Words* words, std::u16string_view digits) {
  struct Signs {
    std::u16string_view codes;
    double share;    // of all words, for each
    bool areJoined;  // in words of their own
  };
  const Signs signs[] = {
      {u",\uFF0C", 0.1, false},                       // marks as the keyboard has them, and wide ones
      {u".\u3002", 0.05, false},                      //
      {u"?\uFF1F!\uFF01\u3001", 0.01, false},         //
      {u":\uFF1A;\uFF1B", 0.005, false},              //
      {digits, 0.003, true},                          //
      {u"abcdefghijklmnopqrstuvwxyz", 0.0005, true},  //
  };
  double total = 0;
  for (const auto& [word, count] : *words) total += count;
  for (const Signs& row : signs) {
    const double count = row.share * total, each = count / static_cast<double>(row.codes.size());
    for (const char16_t first : row.codes) {
      (*words)[{first}] += count;
      if (!row.areJoined) continue;
      for (const char16_t second : row.codes) (*words)[{first, second}] += each;
    }
  }
}

// Characters follow one another within words, and where any word follows any other.
std::vector<uint8_t> PairSection(const Words& words) {
  constexpr double kCommonStart = 0.001;  // rarer words begin behind every character alike
  std::map<char16_t, double> all, ends, starts;
  std::map<char16_t, std::map<char16_t, double>> pairs;
  double total = 0;
  for (const auto& [word, count] : words) {
    for (size_t i = 0; i < word.size(); ++i) {
      all[word[i]] += count;
      if (i > 0) pairs[word[i - 1]][word[i]] += count;
    }
    starts[word.front()] += count;
    ends[word.back()] += count;
    total += count;
  }
  all[kLineStart] = ends[kLineStart] = total;
  for (const auto& [last, count] : ends) {
    for (const auto& [first, starting] : starts) {
      if (starting / total > kCommonStart) pairs[last][first] += count * starting / total;
    }
  }
  CharPairs table(static_cast<uint32_t>(kLargest));
  for (const auto& [first, seconds] : pairs) {
    for (const auto& [second, count] : seconds) {
      const int cost = CostOf(count / all[first]);
      if (cost < kLargest) table.pair(first, second, static_cast<uint32_t>(cost));
    }
  }
  return table.bytes();
}

// Japanese is read in parts of one or two characters.
Words PartsOf(const Words& words) {
  Words parts;
  for (const auto& [word, count] : words) {
    for (size_t i = 0; i < word.size(); ++i) {
      parts[word.substr(i, 1)] += count / 10;
      if (i + 1 < word.size()) parts[word.substr(i, 2)] += count;
    }
  }
  return parts;
}

std::vector<uint8_t> WordSection(const Words& words) {
  double total = 0;
  for (const auto& [word, count] : words) total += count;
  DictionaryImage dictionary;
  for (const auto& [word, count] : words) dictionary.word(word, CostOf(count / total));
  // The worst pair tells what an absent word costs.
  dictionary.pair(u"", words.begin()->first, static_cast<int>(kLargest)).buckets(12);
  constexpr uint32_t kPlainLetters = 200;
  const std::vector<uint8_t> image = dictionary.wide(kPlainLetters);
  return ByteWriter().le32(static_cast<uint32_t>(image.size())).add(image).take();
}

// Lines of 4 to 10 characters, of words that the database can read.
class HastyWriter {
 public:
  HastyWriter(const Words& words, const std::vector<DrawnCharacter>& characters) {
    for (const DrawnCharacter& c : characters) characters_[static_cast<char16_t>(c.code)] = c;
    for (const auto& [word, count] : words) {
      const bool isKnown = std::all_of(word.begin(), word.end(), [&](char16_t c) { return characters_.count(c) != 0; });
      if (word.size() < 2 || !isKnown) continue;
      words_.push_back(word);
      counts_.push_back(count);
    }
  }
  DrawnLine write(std::u16string* text) {
    std::discrete_distribution<size_t> choice(counts_.begin(), counts_.end());
    text->clear();
    while (text->size() < 4) *text += words_[choice(random_)];
    std::vector<DrawnCharacter> drawn;
    for (char16_t c : *text) drawn.push_back(characters_[c]);
    LineHand hand;
    hand.shake = kHaste;
    return DrawLine(drawn, hand, random_);
  }
  bool hasWords() const { return !words_.empty(); }

 private:
  static constexpr double kHaste = 2.65;  // the recogniser alone misreads one character in ten

  std::map<char16_t, DrawnCharacter> characters_;
  std::vector<std::u16string> words_;
  std::vector<double> counts_;
  std::mt19937 random_{1};
};

// Reads the characters of hasty lines one by one, and tells how many are right then, and how many when the line's texts
// are chosen.
void Try(HastyWriter writer, const std::vector<uint8_t>& database, const std::vector<uint8_t>& dictionary) {
  constexpr int kTestLines = 1000;
  constexpr uint16_t kChineseOnly = 0x20;
  HwrEngine engine(1965328);
  engine.load(database);
  auto* recogniser = static_cast<HwrEngineState*>(engine.block());
  PostUnit unit(0, kChineseOnly, 45, 4000, dictionary);
  unit.input().recogKind = 2;
  unit.state().candCount = 1;
  unit.state().charInfoOut = nullptr;
  unit.state().lineContextChar = 0;
  LineTrial alone, chosen;
  std::u16string text;
  for (int i = 0; i < kTestLines; ++i) {
    const DrawnLine line = writer.write(&text);
    unit.clear();
    std::u16string best;
    const uint16_t* at = line.ink.words().data();
    for (int stroke = 0, character = 0; character < static_cast<int>(text.size()); ++character) {
      Ink ink;
      for (; stroke < line.ends[static_cast<size_t>(character)]; ++at) {
        ink.point(at[0], at[1]);
        stroke += *at++ == 0xFFFF;
      }
      Ink own = ink;
      uint16_t codes[kMaxCandidates], distances[kMaxCandidates];
      ReadCharacter(recogniser, own.end().data(), own.pairs(), codes, distances);
      const size_t count = static_cast<size_t>(std::find(codes, codes + kMaxCandidates, 0xFFFF) - codes);
      unit.character(ink, {codes, codes + count}, {distances, distances + count});
      best += static_cast<char16_t>(codes[0]);
    }
    hcrPostprocForTextCK(&unit.input());
    const uint16_t* read = LineRecordOf(&unit.state(), 0)->cand[0];
    alone.add(text, best);
    chosen.add(text, {read, read + LengthOf(read)});
  }
  std::printf("of hasty lines %.1f %% of the characters are read right, %.1f %% with the dictionary\n",
              alone.percentRight(), chosen.percentRight());
}

}  // namespace

int main(int argc, char** argv) {
  const std::string language = argc > 3 ? argv[3] : "zh";
  const uint16_t id = language == "ko" ? 1 : language == "ja" ? 83 : 0;
  if (argc < 3 || argc == 5 || (id == 0 && language != "zh")) {
    std::fprintf(stderr, "usage: %s WORDS DICTIONARY [zh|ko|ja [DATABASE STROKE_DATA_FOLDER]]\n", argv[0]);
    return 2;
  }
  const Words words = ReadWords(argv[1]);
  if (words.empty()) {
    std::fprintf(stderr, "no words in %s\n", argv[1]);
    return 1;
  }
  Words listed = id == 83 ? PartsOf(words) : words;
  AddSigns(&listed, id == 0 ? kNumerals : u"0123456789");  // a Chinese digit is looked up as its numeral
  HwrImage image(id);
  id == 0 ? image.section(1, PairSection(listed)) : image.section(2, WordSection(listed));
  const std::vector<uint8_t> dictionary = image.bytes();
  if (!WriteFile(argv[2], dictionary)) {
    std::fprintf(stderr, "can't write %s\n", argv[2]);
    return 1;
  }
  std::printf("%zu words in %zu KB\n", words.size(), dictionary.size() / 1024);
  if (argc < 6) return 0;

  const std::vector<uint8_t> database = ReadFile(argv[4]);
  const HastyWriter writer(words, KnownCharacters(argv[5], database));
  if (!writer.hasWords()) {
    std::fprintf(stderr, "%s reads none of the words\n", argv[4]);
    return 1;
  }
  Try(writer, database, dictionary);
  return 0;
}
