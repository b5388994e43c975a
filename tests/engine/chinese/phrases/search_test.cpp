// Phrases of the databases: by spelling, by tone, by known characters; how frequent a text is; texts cut into words.
#include "engine/chinese/phrases/search.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/sources/spelled_phrases.h"
#include "engine/chinese/state/sel_list.h"
#include "tests/support/cp_engine.h"

namespace {

// Looks at the text without copying it, so the text has to outlive the pointer. A temporary lasts
// until the call that it is written in has returned.
const uint16_t* Units(const std::u16string& text) { return reinterpret_cast<const uint16_t*>(text.data()); }

// The phrases of a list, sorted, a blank between them.
std::u16string Phrases(RN5CPSelList* list) {
  // Sorts the list itself and not a copy, so indices used after this call follow the sorted order.
  RN5_CP_SortSelList(list);
  std::u16string text;
  for (uint32_t i = 0; i < list->count; ++i) {
    const RN5CPSelItem& item = SelItemAt(list, i);
    text += (i == 0 ? u"" : u" ") + std::u16string(item.chars, item.chars + item.length);
  }
  return text;
}

class CpPhraseSearch : public testing::Test {
 protected:
  static Cdb Words(uint32_t number = 225) {
    Cdb cdb = SmallCdb(number);
    cdb.phrase(u"中国人是", 120).phrase(u"中国银行", 140, "zhong guo yin hang").phrase(u"中国中国中国", 90);
    // The spelling is given because 行 has two readings, "hang" and "xing", and the phrase needs
    // the second.
    return cdb.phrase(u"中人", 60).phrase(u"行人", 80, "xing ren").phrase(u"一人是", 70);
  }

  std::u16string search(const std::string& spell, bool partialAllowed = false, bool lastPartial = false) {
    // What is typed is looked for in another way, and where it was found before.
    RN5CPSpellInfo typed = {};
    typed.kind = kCpSpellTyped;
    typed.asLongAsInput = typed.coversInput = 1;
    std::u16string found[3];
    // The list is emptied for each pass but the engine stays the same. The first pass has no typed
    // spelling to go by, the second searches with one, and the third can use what the second left
    // behind.
    for (uint32_t i = 0; i < 3; ++i) {
      RN5_CP_InitSelList(&list_);
      RN5_CP_GetPhraseFromSpell(engine_.ling(), i == 0 ? nullptr : &typed,
                                reinterpret_cast<const uint8_t*>(spell.data()), static_cast<uint32_t>(spell.size()),
                                &list_, kCpSearchAll, partialAllowed, lastPartial);
      found[i] = Phrases(&list_);
    }
    EXPECT_EQ(found[1], found[0]) << spell;
    EXPECT_EQ(found[2], found[0]) << spell;
    return found[0];
  }

  CpEngine engine_{Words().bytes()};
  RN5CPSelListOf<50> list_;
};

TEST_F(CpPhraseSearch, BySpelling) {
  const struct {
    std::string spell;
    // A bare initial at the end needs neither flag, as "ZhongG" shows. An initial further forward,
    // as in "ZG", needs partialAllowed, and a last syllable that is cut, as in "YinHa", needs
    // lastPartial.
    bool partialAllowed, lastPartial;
    std::u16string found;
  } cases[] = {
      {"Hang", false, false, u"行"},
      {"Zhong", false, false, u"中"},
      {"ZhongGuo", false, false, u"中国"},
      {"ZhongGuoRen", false, false, u"中国人"},
      {"ZhongGuoYinHang", false, false, u"中国银行"},
      {"ZhongGuoYinXing", false, false, u""},
      {"YiRen", false, false, u""},  // a longer phrase begins so
      {"ZhongGuoZhongGuoZhongGuo", false, false, u"中国中国中国"},
      {"ZhongGuoZhongGuoZhongGuoRen", false, false, u""},  // longer than any phrase
      {"ZG", false, false, u""},
      {"ZG", true, false, u"中国"},
      {"ZhongG", false, false, u"中国"},
      {"ZhongGuoYinHa", false, false, u""},
      {"ZhongGuoYinHa", false, true, u"中国银行"},
      {"XRen", true, false, u"行人"},
      {"Foo", true, true, u""},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(search(test.spell, test.partialAllowed, test.lastPartial), test.found) << test.spell;
  }
}

TEST_F(CpPhraseSearch, ACutRecordHoldsNoPhrase) {
  EXPECT_EQ(search("XiAn"), u"西安");
  std::vector<uint8_t> image = Words().bytes();
  const Bytes bytes(image.data(), image.size());
  const uint32_t phrases = ReadCpLdbHeader(bytes).phrase;
  const uint32_t next = RN5_CP_CharToPids(engine_.ling(), 0, u'西').pids[0] + 1u;  // whose records begin where it ends
  // The table holds offsets of two bytes, high byte first, and the 1 added points at the low byte.
  // Making the next character's beginning one less ends the records of 西 a byte early, which cuts
  // the one for 西安.
  --image[phrases + bytes.be16(phrases + 6) + 2 * next + 1];
  engine_.give(0, image);
  ASSERT_EQ(RN5CPLdbInit(engine_.ling(), 225, CpEngine::Read), kRn5Ok);
  EXPECT_EQ(search("XiAn"), u"");
}

TEST_F(CpPhraseSearch, TonesChooseAmongReadings) {
  EXPECT_EQ(search("Ni"), u"你 泥");
  EXPECT_EQ(search("Ni\xB3"), u"你");
  // The code is a set of tones with one bit for each: 0x0A is binary 1010, the bits for the second
  // and the fourth.
  EXPECT_EQ(search("Ni\x0A"), u"泥") << "the second or the fourth";
  EXPECT_EQ(search("Ni\xB1"), u"");
  EXPECT_EQ(search("Ni\xB3Hao\xB3"), u"你好");
  EXPECT_EQ(search("Ni\xB4Hao\xB3"), u"");
  EXPECT_EQ(search("NiHao\xB4"), u"你好") << "a tone that the character has besides its main one";
}

TEST_F(CpPhraseSearch, ItemsKnowWhereTheyComeFrom) {
  constexpr uint16_t kCategory = 300;
  RN5CPLingInfo* ling = engine_.ling();
  engine_.give(
      kCategory,
      Cdb().character(u'你', "ni3", 90).character(u'号', "hao4", 80).phrase(u"你号", 70).category(kCategory).bytes());
  ASSERT_EQ(RN5CPActivateCatDB(ling, 225, kCategory), kRn5Ok);
  RN5CPSpellInfo info = {};
  info.kind = kCpSpellTyped;
  // After "Ni" stands 31, all five tone bits, so any tone will do. After "Hao" stands 4, the bit
  // for the third tone, which keeps out 你号 with its fourth.
  info.spell = {{'N', 'i', 31, 'H', 'a', 'o', 4}, 7};
  info.asLongAsInput = info.coversInput = info.coversSyllable = info.aligned = 1;
  RN5_CP_InitSelList(&list_);
  RN5_CP_GetPhraseFromSpell(ling, &info, info.spell.codes, info.spell.count, &list_, kCpSearchDatabases, false, false);
  ASSERT_EQ(Phrases(&list_), u"你好");
  const RN5CPSelItem& item = SelItemAt(&list_, 0);
  EXPECT_EQ(item.source, kCpFromDatabase);
  EXPECT_EQ(item.rank, 200);
  EXPECT_EQ(std::string(item.spell, item.spell + item.spellLength), "Ni\xB3Hao\xB3") << "the tones that it has";
  // The frequency 200 and 96 more lie below the top bit, and 1024 is added to them: 34088 in all.
  EXPECT_EQ(item.score, (0x8000 | (200 + 96)) + 1024);
  // Drops the tone behind "Hao", so that 号 fits as well. The delimiter set next takes the place of
  // the open tone behind "Ni".
  info.spell.count = 6;
  info.spell.codes[2] = '\'';
  // The list isn't emptied first: it still holds 你好 from the first search, and the phrase isn't
  // entered twice.
  RN5_CP_GetPhraseFromSpell(ling, &info, info.spell.codes, info.spell.count, &list_, kCpSearchDatabases, false, false);
  ASSERT_EQ(Phrases(&list_), u"你好 你号");
  // The number of the database lies above the lowest four bits, which tell the kind of source.
  EXPECT_EQ(SelItemAt(&list_, 1).source, 1 << 4 | kCpFromCategory);
}

TEST_F(CpPhraseSearch, WhatFollowsKnownCharacters) {
  const struct {
    std::u16string context;
    std::u16string found;
  } cases[] = {
      {u"中", u"国 国人 人 国银行 国人是 国中国中国"},
      {u"中国", u"人 银行 人是 中国中国"},
      {u"中国人", u"是"},
      {u"人", u""},
  };
  for (const auto& test : cases) {
    RN5CPPhraseFilter filter;
    const uint32_t length = static_cast<uint32_t>(test.context.size());
    ASSERT_NE(RN5_CP_UniPhraseToFilter(engine_.ling(), 0, Units(test.context), length, false, &filter), 0u);
    // With the length of the context set, items hold only what comes after it: 中 leads to 国, not
    // to 中国.
    filter.contextLength = static_cast<uint8_t>(length);
    RN5_CP_InitSelList(&list_);
    RN5_CP_GetLdbPhrases(engine_.ling(), &filter, nullptr, nullptr, nullptr, &list_);
    EXPECT_EQ(Phrases(&list_), test.found);
  }
}

TEST_F(CpPhraseSearch, FrequenciesOfBeginnings) {
  const std::u16string text = u"中国银行";
  int32_t found[kCpMaxDbPhrase];
  EXPECT_EQ(RN5_CP_SubstringFreqs(engine_.ling(), Units(text), 4, found, true, true), kRn5Ok);
  // Entry n belongs to the first n + 1 characters, and -1 marks a beginning that is no phrase,
  // such as 中国银, or one longer than the text.
  EXPECT_EQ(std::vector<int32_t>(found, found + 6), (std::vector<int32_t>{230, 220, -1, 140, -1, -1}));
  // The status speaks for the whole text: 中国 is found on the way, but 中国银 isn't a phrase.
  EXPECT_EQ(RN5_CP_SubstringFreqs(engine_.ling(), Units(text), 3, found, false, true), kRn5NotInDatabase);
  EXPECT_EQ(RN5_CP_SubstringFreqs(engine_.ling(), Units(u"行"), 1, found, false, true), kRn5Ok);
  EXPECT_EQ(found[0], 190) << "the more frequent of two readings";
  EXPECT_TRUE(RN5_CP_LdbHasPhrase(engine_.ling(), Units(text), 4, false));
  EXPECT_FALSE(RN5_CP_LdbHasPhrase(engine_.ling(), Units(text), 3, false));
}

TEST_F(CpPhraseSearch, TextsAreCutIntoWords) {
  const struct {
    std::u16string text;
    uint32_t capacity;
    RN5Status status;
    std::u16string words;
  } cases[] = {
      {u"中国人你好", 10, kRn5Ok, u"中国_人_你好"},
      {u"龘龘你好", 10, kRn5Ok, u"龘龘_你好"},
      {u"你龘", 3, kRn5Ok, u"你_龘"},
      {u"你好中国", 4, kRn5OutOfRange, u""},
      {u"你好", 1, kRn5OutOfRange, u""},
      {u"", 10, kRn5OutOfRange, u""},
  };
  for (const auto& test : cases) {
    std::vector<uint16_t> out(test.capacity);
    // Goes in as the room in the buffer and comes back as the length written. The marks between
    // words need room too: 你龘 takes exactly 3, while 你好中国 would need 5 and has 4.
    uint32_t length = test.capacity;
    EXPECT_EQ(RN5CPSegmentPhrase(engine_.ling(), Units(test.text), static_cast<uint32_t>(test.text.size()), out.data(),
                                 &length),
              test.status);
    if (test.status != kRn5Ok) continue;
    EXPECT_EQ(std::u16string(out.begin(), out.begin() + length), test.words);
  }
}

}  // namespace
