// How input is cut into phrases, and which readings of its beginning are offered.
#include "engine/chinese/segments/lattice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/spelling/spell.h"
#include "tests/support/cp_engine.h"

namespace {

// Digits from 2 on are keys of the keypad.
void Type(CpEngine& engine, const std::u16string& keys) {
  for (char16_t key : keys) {
    key >= '2' && key <= '9' ? engine.dial({key}) : engine.type({key});
  }
}

std::string Text(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count) {
  std::string text;
  for (uint32_t i = 0; i < count; ++i) {
    const uint8_t code = codes[i];
    if (ling->inputMode != kCpBopomofo || code == kCpSegmentMark) {
      text += static_cast<char>(code);
      continue;
    }
    // Bopomofo letters as two digits; what starts a syllable behind a dot.
    const uint32_t letter = code & 0x3F;
    if (IsBopomofoStart(code)) text += '.';
    text += static_cast<char>('0' + letter / 10);
    text += static_cast<char>('0' + letter % 10);
  }
  return text;
}

// The readings of the whole input, best first.
std::string Cuts(CpEngine& engine) {
  std::string text;
  RN5CSPath path;
  const RN5CSSbiInfo* sbi = &engine.ling()->sbi;
  for (uint32_t i = 0; const uint32_t kind = RN5_CS_GetCandidate(sbi, i, &path); ++i) {
    text += (i == 0 ? "" : " ") + Text(engine.ling(), path.spell, path.spellLength) + (kind == kCsPartial ? "-" : "");
  }
  return text;
}

std::string Prefixes(CpEngine& engine) {
  std::string text;
  const RN5CPLingInfo* ling = engine.ling();
  for (uint32_t i = 0; i < RN5CPGetPrefixCount(ling); ++i) {
    RN5CSPrefix prefix;
    EXPECT_EQ(RN5_CS_GetPrefix(&ling->sbi, ling->prefixGroups[i].prefix, &prefix), kRn5Ok);
    text += (i == 0 ? "" : " ") + Text(ling, prefix.spell, prefix.length);
  }
  return text;
}

// "cuts | prefixes", or the status.
std::string Read(CpEngine& engine) {
  const RN5Status status = RN5CPBuildSelectionList(engine.ling(), nullptr);
  return status == kRn5Ok ? Cuts(engine) + " | " + Prefixes(engine) : std::to_string(status);
}

std::string ReadKeys(CpEngine& engine, const std::u16string& keys) {
  RN5ClearAllSymbs(&engine.info());
  Type(engine, keys);
  return Read(engine);
}

Cdb Words(uint32_t number = 225) {
  Cdb cdb = SmallCdb(number);
  cdb.character(u'种', "zhong34", 150).character(u'果', "guo3", 140).character(u'总', "zong3", 180);
  return cdb;
}

TEST(CsLattice, CutsAndPrefixes) {
  CpEngine engine(Words().doublePinyin().bytes());
  const struct {
    std::u16string keys;
    std::string read;
  } cases[] = {
      {u"ni", "Ni | Ni"},
      {u"nihao", "NiHao Ni~Hao | Ni"},
      {u"nh", "NH N~H | N"},
      {u"nih", "NiH Ni~H | Ni"},
      {u"xian", "Xian | Xian Xi"},  // one syllable leaves no room for two
      {u"xi'an", "XiAn Xi~An | Xi"},
      {u"xian'", "Xian | Xian Xi"},
      {u"x'a", "XA X~A | X"},
      {u"zhongguoren", "ZhongGuoRen ZhongGuo~Ren Zhong~Guo~Ren | Zhong"},
      {u"nihaoshijie", "NiHao~ShiJie Ni~Hao~ShiJie NiHao~Shi~Jie Ni~Hao~Shi~Jie | Ni"},
      {u"64426", "NiHao Ni~Hao Ni~Han- | Ni"},  // a keypad
      {u"nihk", "43"},                          // nothing begins with k
      {u"'ni", "43"},
      {u"ni''hao", "43"},
      {std::u16string(33, u'n'), "43"},
  };
  for (const auto& test : cases) EXPECT_EQ(ReadKeys(engine, test.keys), test.read);

  ASSERT_EQ(RN5CPSetInputMode(engine.ling(), kCpDoublePinyin), kRn5Ok);
  EXPECT_EQ(ReadKeys(engine, u"\xF23D\xF25A\xF238\xF254"), "=Z8T =Z~8T | =Z") << "ni, hao";
  EXPECT_EQ(ReadKeys(engine, u"\xF23D'"), "43");
}

TEST(CsLattice, EnglishAndDigitsBetweenChinese) {
  CpEngine engine(Words().spelled("hello", 120).spelled("help", 100).spelled("nih", 90).bytes());
  EXPECT_EQ(ReadKeys(engine, u"hellonihao"), "43");
  engine.ling()->options |= kCpOptionBilingual;
  const struct {
    std::u16string keys;
    std::string best;
  } cases[] = {{u"hellonihao", "hello~NiHao"}, {u"nihaohel", "NiHao~hel-"}, {u"nihao", "NiHao"}, {u"nih", "NiH"}};
  for (const auto& test : cases) EXPECT_EQ(ReadKeys(engine, test.keys).substr(0, test.best.size()), test.best);
  RN5ClearAllSymbs(&engine.info());
  engine.type(u"ni24hao");
  EXPECT_EQ(Read(engine).substr(0, 9), "Ni~24~Hao");
}

TEST(CsLattice, TonesRuleOutReadings) {
  CpEngine engine(Words(224).bopomofo().bytes(), 224);
  const std::u16string ni = u"\x310B\x3127";
  const std::u16string hao = u"\x310F\x3120";
  const std::u16string third = u"\x00B3";
  EXPECT_EQ(ReadKeys(engine, ni + hao), ".0634.1027 .0634~.1027 | .0634");
  EXPECT_EQ(ReadKeys(engine, ni + third + hao + third), ".0634.1027 .0634~.1027 | .0634");
  EXPECT_EQ(ReadKeys(engine, ni + u"\x00B1"), "43") << "nothing sounds like this";
  EXPECT_EQ(ReadKeys(engine, ni + third + third), "43");
}

TEST(CsLattice, FuzzyPairsReadWhatWasMeant) {
  CpEngine engine(Words().bytes());
  EXPECT_EQ(ReadKeys(engine, u"zongguo"), "Zong~Guo | Zong");
  ASSERT_EQ(RN5CPSetMohuPairs(engine.ling(), kCpMohuZZh | kCpMohuNL | kCpMohuAnAng), kRn5Ok);
  EXPECT_EQ(ReadKeys(engine, u"zongguo").substr(0, 7), "ZongGuo");
  EXPECT_EQ(ReadKeys(engine, u"zhong").substr(0, 5), "Zhong");
  EXPECT_EQ(ReadKeys(engine, u"lihao"), "LiHao Li~Hao | Li") << "spelled as typed";
  EXPECT_EQ(ReadKeys(engine, u"yinhan").substr(0, 6), "YinHan") << "the bank, yinhang";
}

// Whatever was typed and deleted before, the readings are those of the input.
TEST(CsLattice, EditsLeaveNoTrace) {
  const std::vector<uint8_t> image = Words().english("a", 200).english("hi", 150).english("hat", 90).bytes();
  const std::u16string words[] = {u"ni", u"hao", u"xi'an", u"zhong", u"guo", u"shijie",   u"zh",
                                  u"r",  u"64",  u"x",     u"a",     u"hi",  u"ni\x00B3", u"hao\x00B3"};
  for (const bool bilingual : {false, true}) {
    CpEngine engine(image);
    CpEngine fresh(image);
    if (bilingual) RN5CPSetBilingual(engine.ling()), RN5CPSetBilingual(fresh.ling());
    std::u16string keys;
    std::mt19937 random(1);
    uint32_t readable = 0;
    for (int step = 0; step < 1000; ++step) {
      if (keys.size() > 12 || (random() % 4 == 0 && !keys.empty())) {
        const size_t count = std::min<size_t>(1 + random() % 8, keys.size());
        keys.resize(keys.size() - count);
        RN5DeleteSymbs(&engine.info(), static_cast<uint32_t>(keys.size()), static_cast<uint32_t>(count));
      } else {
        const std::u16string& word = words[random() % std::size(words)];
        keys += word;
        Type(engine, word);
      }
      if (keys.empty() || random() % 4 == 0) continue;  // several edits between two builds
      const std::string read = Read(engine);
      readable += read != "43";
      ASSERT_EQ(read, ReadKeys(fresh, keys)) << std::string(keys.begin(), keys.end());
    }
    EXPECT_GT(readable, 100u);
  }
}

TEST(CsLattice, WhatSpellsAllKeysStaysInFrontWhenAKeyBehindADelimiterIsDeleted) {
  Cdb cdb = Words();
  cdb.character(u'拆', "chai1", 60).character(u'此', "ci3", 50).character(u'次', "ci4", 50).phrase(u"此次", 150);
  CpEngine engine(cdb.bytes());
  const std::string read = ReadKeys(engine, u"2424'");
  EXPECT_EQ(read.substr(0, 9), "CiCi Chai");
  ReadKeys(engine, u"2424'2");
  RN5ClearOneSymb(&engine.info());
  EXPECT_EQ(Read(engine), read);
}

TEST(CsLattice, AChosenPrefixBindsTheRest) {
  CpEngine engine(Words().bytes());
  RN5CPLingInfo* ling = engine.ling();
  ASSERT_EQ(ReadKeys(engine, u"xianhao"), "Xian~Hao | Xian Xi");
  ASSERT_EQ(RN5CPSetActivePrefix(ling, 1), kRn5Ok);
  EXPECT_EQ(Cuts(engine), "XiAn~Hao Xi~An~Hao");
  Type(engine, u"r");
  EXPECT_EQ(Read(engine).substr(0, 10), "XiAn~Hao~R") << "and what is typed later";
  uint8_t index = 0;
  EXPECT_EQ(RN5CPGetActivePrefixIndex(ling, &index), kRn5Ok);
  EXPECT_EQ(index, 1);
  ASSERT_EQ(RN5CPClearActivePrefix(ling), kRn5Ok);
  EXPECT_EQ(Cuts(engine).substr(0, 10), "Xian~Hao~R");
  EXPECT_EQ(RN5CPGetActivePrefixIndex(ling, &index), kRn5HistoryEmpty);
  EXPECT_EQ(RN5_CS_SetCondition(&ling->sbi, reinterpret_cast<const uint8_t*>("Ni"), 2, 0, 0), kRn5InputNotBuildable);
  EXPECT_EQ(RN5_CS_SetCondition(&ling->sbi, nullptr, 0, 0, 0), kRn5NothingToDo);
}

TEST(CsLattice, OtherPrefixesStayOnOfferBesideTheChosenOne) {
  CpEngine engine(Words().character(u'米', "mi3", 150).bytes());
  ASSERT_EQ(ReadKeys(engine, u"64"), "Ni Mi | Ni Mi N M");
  ASSERT_EQ(RN5CPSetActivePrefix(engine.ling(), 1), kRn5Ok);
  Type(engine, u"426");
  EXPECT_EQ(Read(engine), "Mi~Hao Mi~Han- | Ni Mi N M");
}

TEST(CsLattice, AChosenPrefixMayEndBeforeAMark) {
  CpEngine pinyin(Words().bytes());
  ASSERT_EQ(ReadKeys(pinyin, u"xi'anhao"), "XiAn~Hao Xi~An~Hao | Xi");
  ASSERT_EQ(RN5CPSetActivePrefix(pinyin.ling(), 0), kRn5Ok);
  EXPECT_EQ(Cuts(pinyin), "XiAn~Hao Xi~An~Hao");
  CpEngine toned(Words(224).bopomofo().bytes(), 224);
  ASSERT_EQ(ReadKeys(toned, u"\x310B\x3127\x00B3\x310F\x3120\x00B3"), ".0634.1027 .0634~.1027 | .0634");
  ASSERT_EQ(RN5CPSetActivePrefix(toned.ling(), 0), kRn5Ok);
  EXPECT_EQ(Cuts(toned), ".0634.1027 .0634~.1027");
}

TEST(CsLattice, CategoriesCountByTheirPriority) {
  CpEngine engine(Words().bytes());
  RN5CPLingInfo* ling = engine.ling();
  constexpr uint16_t kCategory = 300;
  engine.give(kCategory, Cdb()
                             .character(u'银', "yin2", 150)
                             .character(u'人', "ren2", 200)
                             .phrase(u"银人", 100)
                             .category(kCategory)
                             .bytes());
  ASSERT_EQ(RN5CPActivateCatDB(ling, 225, kCategory), kRn5Ok);
  const int32_t frequency = 100 * 16;
  for (const auto& [priority, percent] :
       {std::pair(1u, 130), std::pair(2u, 115), std::pair(5u, 70), std::pair(3u, 100)}) {
    ASSERT_EQ(RN5CPSetPriorityCatDB(ling, 225, kCategory, priority), kRn5Ok);
    ReadKeys(engine, u"yinren");
    RN5CSPath path;
    ASSERT_EQ(RN5_CS_GetCandidate(&ling->sbi, 0, &path), kCsComplete);
    EXPECT_EQ(Text(ling, path.spell, path.spellLength), "YinRen");
    EXPECT_EQ(path.score, frequency * percent / 100);
  }
}

// A phrase that no database has, as a user's dictionary holds it.
TEST(CsLattice, LearnedPhrasesAreReadLikeOthers) {
  CpEngine engine(Words().bytes());
  RN5CPLingInfo* ling = engine.ling();
  ASSERT_EQ(ReadKeys(engine, u"haoren"), "Hao~Ren | Hao");
  constexpr uint16_t kSize = 8192;
  constexpr uint32_t kArea = 192;
  std::vector<uint8_t> image(kSize);
  const auto word = [&](uint32_t at, uint32_t value) {
    image[at] = static_cast<uint8_t>(value >> 8);
    image[at + 1] = static_cast<uint8_t>(value);
  };
  const uint32_t zone = 'H' - 'A';
  word(16 + 2 * zone, 100);
  word(104 + 2 * zone, 1);
  image[kArea + 100] = 0x82;  // two free bytes before it
  image[kArea + 102] = 1 << 5 | 1;
  word(kArea + 103, 60);
  word(kArea + 105, RN5_CP_CharToPids(ling, 0, u'好').pids[0]);
  word(kArea + 107, RN5_CP_CharToPids(ling, 0, u'人').pids[0]);
  ling->udb.buffer = image.data();
  ling->udb.size = kSize;
  EXPECT_EQ(ReadKeys(engine, u"haoren").substr(0, 6), "HaoRen");
  EXPECT_EQ(ReadKeys(engine, u"hr").substr(0, 2), "HR");
  ling->udb.buffer = nullptr;
}

}  // namespace
