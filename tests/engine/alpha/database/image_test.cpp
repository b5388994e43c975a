// A language database from its bytes to its words.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <random>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"

namespace {

using Image = std::vector<uint8_t>;

Ldb FiveWords() { return Ldb().words({"the", "to", "i", "an", "and"}); }

std::u16string Text(const uint16_t* symbols, uint32_t length) { return std::u16string(symbols, symbols + length); }

// Every word of the list, through the masks of a search without input.
std::vector<std::u16string> AllWords(AwEngine& engine) {
  RN5AWLdbMasks& masks = engine.cmn().ldb.masks;
  masks = {};
  std::vector<std::u16string> words;
  uint16_t symbols[64];
  uint16_t length = 0;
  for (_RN5AWLdbStartWalk(engine.ling(), symbols, &length, 0); !LdbWalkEnded(&engine.cmn());
       _RN5AWLdbNextWord(engine.ling())) {
    EXPECT_EQ(LdbWalkIndex(&engine.cmn()), words.size());
    words.push_back(Text(symbols, length));
  }
  return words;
}

struct Found {
  uint32_t result, index;
  uint8_t exact, allLower;
  bool operator==(const Found&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Found& f) {
  return out << f.result << " " << f.index << " " << int{f.exact} << " " << int{f.allLower};
}

Found Find(AwEngine& engine, std::u16string word, uint32_t mode = kLookupMainList, uint32_t language = 9) {
  Found found{};
  found.result =
      _RN5AWLdbFindWordCached(engine.ling(), language, mode, reinterpret_cast<uint16_t*>(word.data()),
                              static_cast<uint32_t>(word.size()), &found.exact, &found.allLower, &found.index, 0);
  return found;
}

// The bytes of five words, worked out by hand.
TEST(LanguageDatabase, ReadsTheSmallestImage) {
  ByteWriter out;
  out.zeros(32).u8(3).u8(2).zeros(17).be16(1).u8(1).u8(2).u8(3).u8(4).u8(9).u8(1).zeros(2);
  out.be16(0x754E).be16(0xFE54).u8(3).u8(0).u8(1).u8(2).zeros(9).be16(12);
  out.be16s({0, 0x16FD, 0x16FE, 0x16FF, 'a', 'd', 'e', 'h', 'i', 'n', 'o', 't'}).zeros(510);
  out.be24(626).be24(637).be24(651).be24(662);
  out.be24(0xFF0B02).be24(0xFF0801).be24(0xFF0402).be16(0xFF01);
  out.be24(0xFF0701).be24(0xFF0A01).be24(0xFF0001).be24(0xFF0902).be16(0xFF01);
  out.be24(0xFF0601).be24(0xFF0003).be24(0xFF0501).be16(0xFF01);
  ASSERT_EQ(out.size(), 662u);
  EXPECT_EQ(FiveWords().bytes(), out.bytes());

  AwEngine engine(out.bytes());
  ASSERT_EQ(engine.status, kRn5Ok);
  EXPECT_EQ(AllWords(engine), (std::vector<std::u16string>{u"the", u"to", u"i", u"an", u"and"}));
  EXPECT_EQ(RN5AWLdbValidate(engine.ling(), 9, AwEngine::Read), kRn5Ok);
}

std::vector<std::u16string> ManyWords(size_t count) {
  std::vector<std::u16string> words;
  std::mt19937 random(1);
  for (size_t i = 0; i < count; ++i) {
    std::u16string word;
    // A stretch of words that share their letters gives runs of every length.
    const bool alike = i / 700 % 2 == 1;
    for (uint32_t length = alike ? 4 : 1 + random() % 9; length > 0; --length) {
      word += alike ? u'x' : static_cast<char16_t>(u'a' + random() % 5);
    }
    words.push_back(word);
  }
  return words;
}

TEST(LanguageDatabase, ReadsWhatLargeDatabasesUse) {
  const std::vector<std::u16string> words = ManyWords(5000);
  struct Form {
    bool byteCodes;
    uint32_t skip;
  } kForms[] = {{false, 0}, {true, 0}, {true, 100}, {false, 1000}};
  for (const Form& form : kForms) {
    SCOPED_TRACE(form.skip);
    Ldb ldb;
    for (const std::u16string& word : words) ldb.word(word);
    if (form.byteCodes) ldb.byteCodes();
    AwEngine engine(ldb.skips(form.skip).searchOrder({2, 0, 1, 3, 4, 5, 6, 7, 8}).bytes());
    ASSERT_EQ(engine.status, kRn5Ok);
    EXPECT_EQ(engine.cmn().ldb.lists[0].wordCount, words.size());
    EXPECT_EQ(AllWords(engine), words);
    uint16_t symbols[64];
    for (uint32_t index : {0u, 1u, 699u, 700u, 1400u, 4999u, 350u}) {
      EXPECT_EQ(Text(symbols, _RN5AWLdbWordAt(engine.ling(), index, symbols)), words[index]) << index;
    }
    EXPECT_EQ(_RN5AWLdbWordAt(engine.ling(), 5000, symbols), 0u);
    const auto last = std::find(words.rbegin(), words.rend(), words[4990]);
    EXPECT_EQ(Find(engine, words[4990]).index, std::find(words.begin(), words.end(), *last) - words.begin() + 1u);
  }
}

TEST(LanguageDatabase, FindsWordsInAnyCase) {
  AwEngine engine(Ldb().words({"us", "polish", "Polish", "US", "Us", "iPhone"}).bytes());
  const Found missing{kRn5NoWord, kLdbUnknownWord, 0, 0};
  struct {
    const char16_t* word;
    Found found;
  } kCases[] = {
      {u"us", {kRn5WordFound, 1, 1, 1}},
      {u"Polish", {kRn5WordFound, 3, 1, 0}},  // an exact word beats an earlier case variant
      {u"uS", {kRn5WordFound, 5, 0, 0}},      // else the last variant counts
      {u"IPHONE", {kRn5WordFound, 6, 0, 0}},
      {u"u", missing},
      {u"usa", missing},
      {u"abcdefghijklmnopqrstuvwxyzabcdefgh", missing},
  };
  for (const auto& c : kCases) {
    EXPECT_EQ(Find(engine, c.word), c.found);
    EXPECT_EQ(Find(engine, c.word), c.found) << "the second time";
  }
  EXPECT_EQ(Find(engine, u"us", kLookupMainList, 0), missing);

  // A text at the start of a sentence takes the form that the database has.
  uint16_t typed[] = {'I', 'P', 'H', 'O', 'N', 'E'};
  uint8_t exact, allLower;
  uint32_t index;
  EXPECT_EQ(_RN5AWLdbLookupWord(engine.ling(), 9, typed, 6, &exact, &allLower, &index, 0, 1), 1u);
  EXPECT_EQ(Text(typed, 6), u"iPhone");
  EXPECT_EQ(index, 5u);
}

TEST(LanguageDatabase, ForgetsAnswersWithTheDatabase) {
  AwEngine engine(FiveWords().bytes());
  EXPECT_EQ(Find(engine, u"an").index, 4u);
  engine.give(9, Ldb().words({"an", "the"}).bytes());
  EXPECT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 0), kRn5Ok);
  EXPECT_EQ(Find(engine, u"an").index, 1u);
}

// Two languages take turns at every key, and what was read of the other one is kept.
TEST(LanguageDatabase, KeepsNothingOfReplacedDatabases) {
  using Words = std::vector<std::u16string>;
  const auto french = [](std::initializer_list<const char*> words) { return Ldb().words(words).language(12).bytes(); };
  AwEngine engine(FiveWords().bytes());
  const auto words = [&engine](uint32_t language) {
    EXPECT_EQ(_RN5AWLdbEnsureLanguage(engine.ling(), language), kRn5Ok);
    return AllWords(engine);
  };
  engine.give(12, french({"le", "un"}));
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 12), kRn5Ok);
  EXPECT_EQ(Find(engine, u"un", kLookupMainList, 12).index, 2u);
  for (int turn = 0; turn < 2; ++turn) {
    EXPECT_EQ(words(9), (Words{u"the", u"to", u"i", u"an", u"and"}));
    EXPECT_EQ(words(12), (Words{u"le", u"un"}));
  }
  words(9);
  engine.give(12, french({"un", "le"}));
  EXPECT_EQ(words(12), (Words{u"un", u"le"})) << "replaced while the other language was in force";
  words(9);
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 12), kRn5Ok);
  EXPECT_EQ(Find(engine, u"un", kLookupMainList, 12).index, 1u);

  // A single language takes all the room.
  Ldb large;
  for (uint32_t i = 0; i < 20000; ++i) large.word(std::string(31, 'a') + static_cast<char>('a' + i % 26));
  engine.give(7, large.language(7).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 7, 0), kRn5Ok);
  EXPECT_EQ(words(7).size(), 20000u);
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 7, 12), kRn5Ok);
  EXPECT_EQ(words(12), (Words{u"un", u"le"}));
}

TEST(LanguageDatabase, BuildsWordsOfStemsAndEndings) {
  // "lern" goes with "en", "haus" with "ung".
  AwEngine engine(
      Ldb().words({"haus", "lern"}).endings({u"ne", u"gnu"}, {{0x01, 0x33}, {0x25}}, {{0x21}, {0x31}}).bytes());
  ASSERT_EQ(engine.status, kRn5Ok);
  EXPECT_EQ(Find(engine, u"haus", kLookupEndings).result, kRn5WordFound);
  EXPECT_EQ(Find(engine, u"lern", kLookupEndings).result, kRn5NoWord) << "a stem is no word";
  EXPECT_EQ(Find(engine, u"lernen", kLookupEndings), (Found{kRn5WordFound, 2, 1, 1}));
  EXPECT_EQ(Find(engine, u"Lernen", kLookupEndings), (Found{kRn5WordFound, 2, 0, 1}));
  EXPECT_EQ(Find(engine, u"lernung", kLookupEndings).result, kRn5NoWord);
  EXPECT_EQ(Find(engine, u"hausung", kLookupEndings).result, kRn5WordFound);
  EXPECT_EQ(Find(engine, u"lernen", kLookupWhole).result, kRn5NoWord);
}

TEST(LanguageDatabase, RefusesWhatItCantRead) {
  struct Case {
    const char* what;
    uint32_t status;
    std::function<void(Image&)> damage;
  } kCases[] = {
      {"another layout", 14, [](Image& b) { b[32] = 4; }},
      {"the first fault counts", 23,
       [](Image& b) {
         b[33] = 1;
         b[57] = 8;
         b[61] = 0;
       }},
      {"the encoding", 12, [](Image& b) { b[52] = 4; }},
      {"the mark", 13,
       [](Image& b) {
         b[61] = 0;
         b[58] = 2;
       }},
      {"another variant", 16, [](Image& b) { b[58] = 2; }},
      {"no positions", 22, [](Image& b) { b[65] = 0; }},
      {"33 positions", 22, [](Image& b) { b[65] = 33; }},
      {"137 symbols", 22, [](Image& b) { b[79] = 137; }},
      {"a missing mark in the symbol table", 22, [](Image& b) { b[87] = 0xFE; }},
      {"an unassigned symbol", 12,
       [](Image& b) {
         b[88] = 0x03;
         b[89] = 0x78;
       }},
      {"a word list outside", 22,
       [](Image& b) {
         b[615] = 0x02;
         b[616] = 0x96;
       }},
      {"modules outside", 22, [](Image& b) { b[625] = 0x97; }},
      {"a short file", 22, [](Image& b) { b.resize(620); }},
      {"an empty file", 14, [](Image& b) { b.resize(1); }},
  };
  for (const Case& c : kCases) {
    Image image = FiveWords().bytes();
    c.damage(image);
    AwEngine engine(image);
    EXPECT_EQ(engine.status, c.status) << c.what;
    EXPECT_EQ(engine.ling()->ldbMarker, 0) << c.what;
    EXPECT_EQ(Find(engine, u"the").result, engine.cmn().options.enabledDatabases ? c.status : kRn5NoWord) << c.what;
  }
}

TEST(LanguageDatabase, ChecksTheSum) {
  AwEngine engine;
  const Image image = FiveWords().bytes();
  for (size_t at : {0u, 62u, 63u, 64u, 65u, 661u}) {
    Image damaged = image;
    damaged[at] ^= 1;
    engine.give(9, damaged);
    EXPECT_EQ(RN5AWLdbValidate(engine.ling(), 9, AwEngine::Read), kRn5DatabaseDamaged) << at;
  }
  engine.give(9, Image(image.begin(), image.begin() + 64));
  EXPECT_EQ(RN5AWLdbValidate(engine.ling(), 9, AwEngine::Read), kRn5DatabaseDamaged);
  EXPECT_EQ(RN5AWLdbValidate(engine.ling(), 0x100, AwEngine::Read), kRn5DatabaseLanguage);
  EXPECT_EQ(RN5AWLdbValidate(engine.ling(), 8, AwEngine::Read), AwEngine::kNoImage);
}

// Everything that reads the image, on images that somebody damaged: poorer answers, no crash, no endless walk.
void ReadAll(AwEngine& engine, const Image& image) {
  engine.give(9, image);
  if (RN5AWLdbSetLanguage(engine.ling(), 9, 0) != kRn5Ok) return;
  uint16_t symbols[64];
  uint16_t length = 0;
  engine.cmn().ldb.masks = {};
  uint32_t words = 0;
  for (_RN5AWLdbStartWalk(engine.ling(), symbols, &length, 0); !LdbWalkEnded(&engine.cmn());
       _RN5AWLdbNextWord(engine.ling())) {
    ++words;
  }
  for (const char16_t* word : {u"the", u"lernen", u"and"}) Find(engine, word, kLookupEndings);
  _RN5AWLdbWordAt(engine.ling(), 3, symbols);
  uint16_t text[300];
  RN5AWLdbGetVersion(engine.ling(), text, 300, &length);
}

TEST(LanguageDatabase, SurvivesDamage) {
  Ldb ldb = FiveWords().word("lern").byteCodes().skips(2);
  ldb.module(3, ByteWriter().u8(1).zeros(30).take()).endings({u"ne"}, {{0x21}}, {{0x21}});
  const Image image = ldb.bytes();
  AwEngine engine(image);
  ASSERT_EQ(engine.status, kRn5Ok);
  for (size_t at = 0; at < image.size(); ++at) {
    for (uint8_t flip : {0x01, 0xFF}) {
      Image damaged = image;
      damaged[at] ^= flip;
      ReadAll(engine, damaged);
    }
    ReadAll(engine, Image(image.begin(), image.begin() + static_cast<ptrdiff_t>(at)));
  }
}

TEST(LanguageDatabase, NamesItsVersion) {
  AwEngine engine;
  uint16_t text[300];
  uint16_t length = 0;
  EXPECT_EQ(RN5AWLdbGetVersion(engine.ling(), text, 99, &length), kRn5TextBufferTooSmall);
  ASSERT_EQ(RN5AWLdbGetVersion(engine.ling(), text, 100, &length), kRn5Ok);
  EXPECT_EQ(Text(text, length), u"PYM LDB none");

  Ldb ldb = FiveWords();
  ldb.module(2, ByteWriter().u8(0x1A).zeros(5).take())
      .module(9, Image(3))
      .module(3, ByteWriter().u8(1).zeros(20).take());
  engine.give(9, ldb.bytes());
  engine.give(7, FiveWords().language(7, 2).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 0x207), kRn5Ok);
  ASSERT_EQ(RN5AWLdbGetVersion(engine.ling(), text, 300, &length), kRn5Ok);
  EXPECT_EQ(Text(text, length), u"PYM LDB T02.03 L09.01 V01.02.03.04 ASv1A LMv01 T02.03 L07.02 V01.02.03.04");

  // A hundred units are the least, and not always enough.
  for (int i = 0; i < 8; ++i) ldb.module(2, Image{0x1A, 0});
  engine.give(9, ldb.bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 0x207), kRn5Ok);
  std::fill_n(text, 300, uint16_t{7});
  EXPECT_EQ(RN5AWLdbGetVersion(engine.ling(), text, 100, &length), kRn5TextBufferTooSmall);
  EXPECT_EQ(text[100], 7);
}

}  // namespace
