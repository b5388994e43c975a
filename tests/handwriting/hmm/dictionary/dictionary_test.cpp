// Words and pairs of words, found in both formats of a dictionary.
#include "handwriting/hmm/dictionary/dictionary.h"

#include <gtest/gtest.h>

#include <random>

#include "handwriting/hmm/dictionary/closest_words.h"
#include "handwriting/hmm/dictionary/letter_codes.h"
#include "handwriting/hmm/dictionary/word_correction.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/word_lists.h"

namespace {

// Keeps an image and the dictionary bound to it together. The bytes are moved into the member
// before kBind sees them, so dict is bound to bytes that live as long as it does; kBind picks the
// narrow or the wide format.
template <typename Dictionary, int32_t (*kBind)(Dictionary*, Bytes)>
struct Bound {
  explicit Bound(std::vector<uint8_t> bytes) : image(std::move(bytes)) {
    status = kBind(&dict, Bytes(image.data(), image.size()));
  }
  std::vector<uint8_t> image;
  Dictionary dict;
  int32_t status;
};
using Narrow = Bound<HcrDictStruct, InitDictStruct>;
using Wide = Bound<HcrDictStructW, InitDictStructW>;

const uint16_t* Units(const std::u16string& text) { return reinterpret_cast<const uint16_t*>(text.data()); }
int32_t Length(const std::u16string& text) { return static_cast<int32_t>(text.size()); }

// A word comes with its value and, where a third argument is given, its back-off. Indexes run by
// length and then by code: I 1, a 2, be 3, by 4, bee 5, beer 6. The expected numbers in the tests
// rest on this order, so a new word can shift them.
DictionaryImage Words() {
  DictionaryImage image;
  return image.word(u"a", 7).word(u"I", 8).word(u"be", 20, 2).word(u"by", 21).word(u"bee", 30, 3).word(u"beer", 40);
}

TEST(Dictionary, FindsWordsAndTheirBeginnings) {
  const Narrow narrow(Words().narrow());
  const Wide wide(Words().wide());
  ASSERT_EQ(narrow.status, static_cast<int32_t>(narrow.image.size()));
  ASSERT_EQ(wide.status, static_cast<int32_t>(wide.image.size()));
  // matched counts the letters that could be followed: bex gives 2, as no word goes on with x
  // behind be. Mode 1 wants a whole word, so b gives 0; mode 0 takes a beginning too, and b
  // answers with be, the first word behind it. In mode 0 beex gives 3 but beers gives 0, as there
  // is no longer word behind beer.
  const struct {
    const char16_t* word;
    int32_t mode, matched, index, value;
  } kCases[] = {
      {u"a", 1, 1, 2, 7},    {u"I", 1, 1, 1, 8},
      {u"x", 1, 0, 0, 0},    {u"be", 1, 2, 3, 20},
      {u"bee", 1, 3, 5, 30}, {u"beer", 0, 4, 6, 40},
      {u"bex", 1, 2, 0, 0},  {u"bx", 1, 1, 0, 0},
      {u"b", 1, 0, 0, 0},    {u"b", 0, 1, 3, 20},
      {u"beex", 0, 3, 0, 0}, {u"beers", 0, 0, 0, 0},
      {u"", 1, 0, 0, 0},     {u"\u00FF\u00FF", 1, 0, 0, 0},
  };
  for (const auto& c : kCases) {
    const std::u16string word = c.word;
    int32_t index = 0, value = 0;
    EXPECT_EQ(DictLookupEx2(narrow.dict, Units(word), Length(word), c.mode, &index, &value), c.matched) << index;
    EXPECT_EQ(index, c.index) << c.matched;
    EXPECT_EQ(value, c.value);
    // Cleared in between, or what the narrow dictionary found could pass for an answer of the wide
    // one.
    index = value = 0;
    EXPECT_EQ(DictLookupWEx2(wide.dict, Units(word), Length(word), c.mode, &index, &value), c.matched) << index;
    EXPECT_EQ(index, c.index);
    EXPECT_EQ(value, c.value);
  }
}

TEST(Dictionary, PairsWithAndWithoutBuckets) {
  for (uint32_t shift : {0, 1, 2}) {
    DictionaryImage image =
        Words().pair(u"a", u"bee", 5).pair(u"a", u"beer", 6).pair(u"be", u"by", 9).pair(u"", u"I", 3);
    // The shift changes how the pairs are laid out, not what is found. The pair with an empty
    // first word belongs to the line's start and is looked up by lineStartIndex.
    const Wide wide(image.buckets(shift).wide());
    ASSERT_EQ(wide.status, static_cast<int32_t>(wide.image.size()));
    const auto score = [&](uint32_t first, const char16_t* second) {
      uint16_t found = 0;
      return LookUpBiGramModelByIndexW(wide.dict, first, image.indexOf(second), &found) == 0 ? found : -1;
    };
    EXPECT_EQ(score(image.indexOf(u"a"), u"bee"), 5);
    EXPECT_EQ(score(image.indexOf(u"a"), u"beer"), 6);
    EXPECT_EQ(score(image.indexOf(u"be"), u"by"), 9);
    EXPECT_EQ(score(image.indexOf(u"by"), u"be"), -1);
    EXPECT_EQ(score(wide.dict.lineStartIndex, u"I"), 3);
    EXPECT_EQ(score(100000, u"I"), -1);
    EXPECT_EQ(GetMaxBiGramFreqW(wide.dict), 9);
  }
  const Wide plain(Words().wide());
  uint16_t score;
  EXPECT_EQ(LookUpBiGramModelByIndexW(plain.dict, 1, 2, &score), -1);
  EXPECT_EQ(GetMaxBiGramFreqW(plain.dict), 0);
}

TEST(Dictionary, WordsWithoutValuesCountAsAbsent) {
  // bus has neither value nor back-off, both being 0xFFFF, and shares its index with a word that
  // isn't there. For car the back-off of 1 is enough to count.
  const DictionaryImage image = Words().word(u"bus", 0xFFFF, 0xFFFF).word(u"car", 0xFFFF, 1);
  const Wide wide(image.wide());
  const auto index = [&](const std::u16string& word) {
    return DictGetUnigramIndexW(wide.dict, Units(word), Length(word));
  };
  EXPECT_EQ(index(u"bee"), image.indexOf(u"bee"));
  EXPECT_EQ(index(u"car"), image.indexOf(u"car"));
  EXPECT_EQ(index(u"bus"), image.absentIndex());
  EXPECT_EQ(index(u"tram"), image.absentIndex());
  EXPECT_EQ(DictBackOffW(wide.dict, image.indexOf(u"bee")), 3);
  EXPECT_EQ(DictBackOffW(wide.dict, image.absentIndex()), 0xFFFF);
}

// The candidates of each letter, best first; the words come as text.
template <typename Dictionary, typename Correct>
std::vector<std::u16string> Spelled(const Dictionary& dict, Correct correct, const std::vector<std::u16string>& letters,
                                    int32_t capacity = 20, uint32_t workSize = 68 * 24) {
  constexpr int32_t kStride = 15;
  std::vector<uint16_t> candidates(letters.size() * kStride);
  std::vector<int16_t> counts;
  for (const std::u16string& list : letters) {
    std::copy(list.begin(), list.end(), candidates.begin() + static_cast<ptrdiff_t>(counts.size() * kStride));
    counts.push_back(static_cast<int16_t>(list.size()));
  }
  const int32_t n = static_cast<int32_t>(letters.size());
  // There is room for 20 words, so capacity may not be larger. work is 68 * 24 = 1632 bytes,
  // counted in int32_t here and in bytes by workSize.
  std::vector<int32_t> chosen(letters.size() * 20), values(20), work(68 * 24 / 4);
  int32_t found = capacity;
  const int32_t result = correct(dict, candidates.data(), counts.data(), n, kStride, chosen.data(), &found,
                                 values.data(), work.data(), workSize);
  EXPECT_EQ(result, found > 0 ? 1 : -1);
  std::vector<std::u16string> words;
  for (size_t i = 0; i < static_cast<size_t>(found); ++i) {
    words.emplace_back();
    for (size_t p = 0; p < letters.size(); ++p) {
      // chosen holds places in the candidate lists, not letters: with three letters, the second
      // word's first letter is at chosen[3]. The text thus has the case of the candidates, not of
      // the dictionary.
      words.back() += letters[p][static_cast<size_t>(chosen[i * letters.size() + p])];
    }
  }
  return words;
}

TEST(Dictionary, SpellsWordsWithCandidates) {
  using Words = std::vector<std::u16string>;
  DictionaryImage image;
  for (const char16_t* word : {u"cat", u"cot", u"dot", u"eat", u"oat"}) image.word(word, word[0] == u'd' ? 1 : 5);
  const Narrow narrow(image.narrow());
  const Wide wide(image.wide());
  const Words letters = {u"cdoe", u"oa", u"lt"};
  // The narrow format goes by the places of the candidates: cot has 0, 0, 1 and leads, eat has 3,
  // 1, 1 and comes last. The value of dot, 1 against 5, doesn't matter here.
  EXPECT_EQ(Spelled(narrow.dict, hcrCorrectWordbyDict, letters), (Words{u"cot", u"dot", u"cat", u"oat", u"eat"}));
  EXPECT_EQ(Spelled(narrow.dict, hcrCorrectWordbyDict, letters, 2), (Words{u"cot", u"dot"}));
  // By value, and without regard to case.
  EXPECT_EQ(Spelled(wide.dict, hcrCorrectWordbyDictW, {u"CD", u"o", u"t"}), (Words{u"Dot", u"Cot"}));
  EXPECT_EQ(Spelled(wide.dict, hcrCorrectWordbyDictW, letters, 1), (Words{u"dot"}));

  EXPECT_EQ(Spelled(narrow.dict, hcrCorrectWordbyDict, {u"c", u"", u"t"}), Words());
  EXPECT_EQ(Spelled(narrow.dict, hcrCorrectWordbyDict, {u"x", u"o", u"t"}), Words());
  // 100 bytes of working memory are too few, which is answered with no words, not with some.
  EXPECT_EQ(Spelled(narrow.dict, hcrCorrectWordbyDict, letters, 20, 100), Words());
}

// Collects what hcrDictDTW finds. The words stand one behind the other in buffer, each ended by
// 0xFFFF, and starts tells where each begins. starts and distances have five places, so the search
// must not return more than five words.
std::vector<std::u16string> Closest(const HcrDictStruct& dict, const std::u16string& word, int32_t tolerance = 0,
                                    uint16_t capacity = 512) {
  std::vector<uint16_t> buffer(capacity);
  uint16_t starts[5], distances[5], fill = 0;
  const int32_t count =
      hcrDictDTW(dict, Units(word), Length(word), tolerance, starts, distances, buffer.data(), &fill, capacity);
  std::vector<std::u16string> words;
  for (int32_t i = 0; i < count; ++i) {
    const auto start = buffer.begin() + starts[i];
    words.emplace_back(start, std::find(start, buffer.end(), 0xFFFF));
  }
  return words;
}

TEST(Dictionary, ClosestWords) {
  using Words = std::vector<std::u16string>;
  DictionaryImage image;
  for (const char16_t* word : {u"a", u"i", u"in", u"house", u"horse", u"mouse", u"houses", u"elephant"})
    image.word(word, 1);
  const Narrow narrow(image.narrow());
  EXPECT_EQ(Closest(narrow.dict, u"house"), (Words{u"house", u"horse", u"mouse", u"houses"}));
  EXPECT_EQ(Closest(narrow.dict, u"hause"), (Words{u"house"}));
  EXPECT_EQ(Closest(narrow.dict, u"elefant"), (Words{u"elephant"}));
  EXPECT_EQ(Closest(narrow.dict, u"zzzzz"), Words());
  // Each word of one letter by that letter.
  EXPECT_EQ(Closest(narrow.dict, u"ia"), (Words{u"a", u"i", u"in"}));
  EXPECT_EQ(Closest(narrow.dict, u"h"), Words());
  // house and horse take five units and an end mark each, 12 in all, so mouse no longer fits.
  EXPECT_EQ(Closest(narrow.dict, u"house", 0, 12), (Words{u"house", u"horse"}));
}

TEST(Dictionary, LetterCodes) {
  const struct {
    char16_t letter;
    int code;
  } kCases[] = {{u'A', 'A'},       {u'z', 'z'},       {u'1', -1},      {u'\u00A1', 0},
                {u'\u00E9', 0x2A}, {u'\u0401', 0},    {u'\u0430', 47}, {u'\u040D', -1},
                {u'\u04EF', 238},  {u'\u1EF9', 0xEB}, {u'\uAC00', -1}};
  for (const auto& c : kCases) {
    uint8_t code = 0;
    EXPECT_EQ(CharSetMapW(c.letter, &code) > 0 ? code : -1, c.code) << std::hex << int{c.letter};
    uint16_t letter = 0;
    if (c.code >= 0) {
      // Codes are shared between scripts: 0 is both U+00A1 and U+0401. The last argument settles
      // which is meant, and is false for the Cyrillic letters from 0x400 to 0x500.
      EXPECT_EQ(CharSetMap(&letter, &code, 0, c.letter < 0x400 || c.letter > 0x500), 1);
      EXPECT_EQ(letter, c.letter);
    }
  }
}

TEST(Dictionary, OfRealSize) {
  const std::vector<std::string> words = EnglishWords(20000);
  DictionaryImage image;
  for (size_t i = 0; i < words.size(); ++i) {
    image.word({words[i].begin(), words[i].end()}, static_cast<int>(i % 256));
    if (i > 0 && i < 2000)
      image.pair({words[i - 1].begin(), words[i - 1].end()}, {words[i].begin(), words[i].end()}, 7);
  }
  const Narrow narrow(image.narrow());
  const Wide wide(image.buckets(10).wide());
  ASSERT_GT(narrow.status, 0);
  ASSERT_GT(wide.status, 0);
  // No pair starts at index 0, so the first lookup must miss; from then on each word was paired
  // with the one before it.
  uint32_t last = 0;
  std::mt19937 random(1);
  for (size_t i = 0; i < 2000; ++i) {
    const std::u16string word(words[i].begin(), words[i].end());
    const uint32_t index = DictGetUnigramIndexW(wide.dict, Units(word), Length(word));
    EXPECT_EQ(index, image.indexOf(word));
    uint16_t score = 0;
    EXPECT_EQ(LookUpBiGramModelByIndexW(wide.dict, last, index, &score), i > 0 ? 0 : -1);
    last = index;
    if (i % 40 || word.size() < 4 || word.size() > 12 || word.find(u'\'') != word.npos) continue;
    // The right letter among others, and a word with a slip.
    std::vector<std::u16string> letters;
    // The right letter stands second each time, so a word of 12 letters is one of up to 4096
    // combinations. The generator's fixed seed makes the letters the same in each run.
    for (char16_t c : word) letters.push_back({static_cast<char16_t>('a' + random() % 26), c});
    const std::vector<std::u16string> spelled = Spelled(narrow.dict, hcrCorrectWordbyDict, letters);
    EXPECT_NE(std::find(spelled.begin(), spelled.end(), word), spelled.end()) << words[i];
    EXPECT_EQ(Closest(narrow.dict, word)[0], word);
  }
}

// Looks up what there is, whatever the tables say.
template <typename Dictionary>
void UseAll(const Dictionary& bound) {
  // The answers are ignored: what counts is that lookups in a damaged image that was accepted come
  // to an end within its bytes.
  for (const char16_t* text : {u"a", u"b", u"bee", u"beer"}) {
    const std::u16string word = text;
    int32_t value;
    // The functions take different types, so the branch for the other format must not be compiled.
    if constexpr (std::is_same_v<Dictionary, Narrow>) {
      DictLookupEx(bound.dict, Units(word), Length(word), 0, &value);
      Closest(bound.dict, word);
    } else {
      DictLookupWEx(bound.dict, Units(word), Length(word), 0, &value);
      const uint32_t index = DictGetUnigramIndexW(bound.dict, Units(word), Length(word));
      uint16_t score;
      for (uint32_t first = 0; first < 9; ++first) LookUpBiGramModelByIndexW(bound.dict, first, index, &score);
    }
  }
}

template <typename Dictionary>
void Damage(const std::vector<uint8_t>& whole) {
  const auto refused = [](std::vector<uint8_t> image) {
    const Dictionary bound(std::move(image));
    if (bound.status >= 0) UseAll(bound);
    return bound.status < 0;
  };
  int changed = 0, cut = 0;
  for (size_t at = 0; at < whole.size(); ++at) {
    for (uint8_t bits : {0x01, 0x80, 0xFF}) {
      std::vector<uint8_t> image = whole;
      image[at] ^= bits;
      changed += refused(std::move(image));
    }
    cut += refused({whole.begin(), whole.begin() + static_cast<ptrdiff_t>(at)});
  }
  EXPECT_GT(changed, 100);
  // Cuts of 0 to size - 1 bytes make size images, one of which is accepted.
  EXPECT_EQ(cut, static_cast<int>(whole.size()) - 1);  // the words alone are a dictionary
}

TEST(Dictionary, DamagedImages) {
  const DictionaryImage image = Words().pair(u"a", u"bee", 5).pair(u"be", u"by", 9).buckets(2);
  Damage<Narrow>(image.narrow());
  Damage<Wide>(image.wide());
}

}  // namespace
