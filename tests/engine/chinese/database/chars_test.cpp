// Characters and readings: spellings of characters, what sounds alike, other scripts, codes.
#include <gtest/gtest.h>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/system.h"
#include "tests/support/cp_engine.h"

namespace {

// A failure comes back as a string of one character whose value is the status, so that one
// comparison serves for spellings and for refusals.
std::u16string Spell(CpEngine& engine, char16_t c, uint32_t reading = 0, bool tones = false) {
  RN5CPExternalSpell out = {};
  const RN5Status status = RN5CPGetCharSpell(engine.ling(), c, reading, tones, &out);
  if (status != kRn5Ok) return std::u16string(1, static_cast<char16_t>(status));
  return std::u16string(out.symbols, out.symbols + out.count);
}

// The characters that a filter lets through at one position, those that match in part behind a "+".
std::u16string Allowed(CpEngine& engine, const RN5CPPhraseFilter& filter, uint32_t position) {
  std::u16string exact;
  std::u16string partial;
  // One position may hold several ranges of ids. In each, the ids from start up to exactEnd match
  // the whole syllable, and those from there up to partialEnd only its beginning.
  for (uint32_t r = 0; r < filter.positions[position].count; ++r) {
    const RN5CPPidRange& range = filter.positions[position].ranges[r];
    for (uint32_t pid = range.start; pid < range.partialEnd; ++pid) {
      (pid < range.exactEnd ? exact : partial) +=
          static_cast<char16_t>(RN5_CP_PidToChar(engine.ling(), filter.slot, static_cast<uint16_t>(pid)));
    }
  }
  // Sorted by character code, since the order of the ids depends on the script that orders the
  // readings. Doubles stay: a character let through under two readings is shown twice.
  std::sort(exact.begin(), exact.end());
  std::sort(partial.begin(), partial.end());
  return partial.empty() ? exact : exact + u'+' + partial;
}

std::u16string Allowed(CpEngine& engine, const std::string& codes, uint32_t position = 0, bool partialAllowed = false,
                       bool lastPartial = false) {
  static RN5CPPhraseFilter filter;
  const uint32_t length =
      RN5_CP_SpellToFilter(engine.ling(), reinterpret_cast<const uint8_t*>(codes.data()),
                           static_cast<uint32_t>(codes.size()), 0, partialAllowed, lastPartial, &filter);
  // A spelling that makes no filter gives length 0, so it reads as an empty string, just like a
  // position behind the end. The check also keeps positions of an earlier call, left in the static
  // filter, from being read.
  return position < length ? Allowed(engine, filter, position) : u"";
}

// Each pair of characters differs in one sound only: z and zh, n and l, an and ang, in and ing,
// uan and uang, r and l. A fuzzy pair that is switched on thus adds exactly one character.
Cdb SoundsAlike() {
  Cdb cdb;
  cdb.character(u'子', "zi3", 200).character(u'只', "zhi13", 200).character(u'那', "na4", 200);
  cdb.character(u'拉', "la1", 200).character(u'安', "an1", 200).character(u'昂', "ang2", 200);
  cdb.character(u'民', "min2", 200).character(u'明', "ming2", 200).character(u'船', "chuan2", 200);
  cdb.character(u'床', "chuang2", 200).character(u'热', "re4", 200).character(u'乐', "le4", 200);
  return cdb;
}

TEST(CpChars, SpellingsOfACharacter) {
  CpEngine engine(SmallCdb().rare(u'好', "hao1", 5).name(u'行', 50).bytes());
  // The index counts syllables, not tones: 行 has Xing at 0 and Hang at 1, and nothing at 2.
  EXPECT_EQ(Spell(engine, u'行', 0), u"Xing");
  EXPECT_EQ(Spell(engine, u'行', 1), u"Hang");
  EXPECT_EQ(Spell(engine, u'行', 2), std::u16string(1, kRn5NotInDatabase));
  // All tones of one syllable come in one string behind the letters. The rare hao1 adds no mark.
  EXPECT_EQ(Spell(engine, u'好', 0, true), u"Hao\xB3\xB4") << "the main tone first";
  EXPECT_EQ(Spell(engine, u'号', 0, true), u"Hao\xB4\xB2");
  EXPECT_EQ(Spell(engine, u'好', 1), std::u16string(1, kRn5NotInDatabase)) << "rare readings have no syllable";
  EXPECT_EQ(Spell(engine, u'龘'), std::u16string(1, kRn5NotInDatabase));
  EXPECT_EQ(RN5CPGetCharSpell(engine.ling(), u'好', 0, false, nullptr), kRn5OutOfRange);
}

TEST(CpChars, SpellingsFollowTheMode) {
  CpEngine engine(SmallCdb().bopomofo().doublePinyin().cangjie(u'好', "VND").bytes());
  // No mode has been set yet. The engine came up in bopomofo, so the same call gives its symbols
  // instead of letters.
  EXPECT_EQ(Spell(engine, u'好', 0, true), u"\xF20F\x3120\xB3\xB4");
  ASSERT_EQ(RN5CPSetInputMode(engine.ling(), kCpPinyin), kRn5Ok);
  EXPECT_EQ(Spell(engine, u'中'), u"Zhong") << "though bopomofo orders the readings";
  ASSERT_EQ(RN5CPSetInputMode(engine.ling(), kCpDoublePinyin), kRn5Ok);
  EXPECT_EQ(Spell(engine, u'安'), u"\xF24A\xF252");
  // Double pinyin has no way to show tones, so asking for them is refused rather than ignored.
  EXPECT_EQ(Spell(engine, u'安', 0, true), std::u16string(1, kRn5OutOfRange));
  ASSERT_EQ(RN5CPSetInputMode(engine.ling(), kCpCangjie), kRn5Ok);
  // The image has a Cangjie code for 好, but this call doesn't give such codes. They have a call of
  // their own, RN5CPGetCharCangJieCode.
  EXPECT_EQ(Spell(engine, u'好'), std::u16string(1, kRn5NoTableForMode));
}

TEST(CpChars, SyllablesFindTheirCharacters) {
  // The same answers whichever script orders the readings.
  for (bool both : {false, true}) {
    Cdb cdb = SmallCdb();
    // With a bopomofo table the ids are numbered in another order, so a syllable covers other
    // ranges. The characters found must not change.
    if (both) cdb.bopomofo();
    CpEngine engine(cdb.bytes());
    ASSERT_EQ(RN5CPSetInputMode(engine.ling(), kCpPinyin), kRn5Ok);
    SCOPED_TRACE(both);
    EXPECT_EQ(Allowed(engine, "Ni"), u"你泥");
    EXPECT_EQ(Allowed(engine, "NiHao", 1), u"号好");
    EXPECT_EQ(Allowed(engine, "Xi"), u"西");
    // Xi is a whole syllable for 西 and also the beginning of the syllables of 先 and 行. These two
    // pass only because the last syllable may be partial.
    EXPECT_EQ(Allowed(engine, "Xi", 0, true, true), u"西+先行");
    EXPECT_EQ(Allowed(engine, "Zh"), u"+中") << "an initial alone is a beginning";
    EXPECT_EQ(Allowed(engine, "NHao", 0, true), u"+你泥");
    EXPECT_EQ(Allowed(engine, "NHao", 0, false), u"") << "but only where that is allowed";
    // The tone closes the syllable but doesn't narrow it: the answer is the same as for Ni alone.
    EXPECT_EQ(Allowed(engine, "Ni\xB3Hao", 0), u"你泥");
    EXPECT_EQ(Allowed(engine, "N\xB3Hao", 0, true), u"") << "a toned syllable is whole";
    // A capital begins each syllable, so the same letters in lower case are no spelling.
    EXPECT_EQ(Allowed(engine, "ni"), u"");
    EXPECT_EQ(Allowed(engine, "Nix"), u"");
  }
  CpEngine engine(SmallCdb(224).bopomofo().bytes(), 224);
  EXPECT_EQ(Allowed(engine, "\xC6\xA2"), u"你泥");
  // The case of NHao again, now in bopomofo codes: the first syllable is only begun and another
  // one follows it.
  EXPECT_EQ(Allowed(engine, "\xC6\xCA\x9B", 0, true), u"+你泥");
  EXPECT_EQ(Allowed(engine, "\xC6", 0, false, true), u"+你泥");
  EXPECT_EQ(Allowed(engine, "\xC6'", 0, false, true), u"") << "a delimiter closes it";
}

TEST(CpChars, FuzzyPairsFindWhatSoundsAlike) {
  const struct {
    // The pairs are bits and can be combined. Each works both ways, so Zi and Zhi find the same
    // two characters. A pair for en and eng does nothing for Min, which ends in in.
    uint16_t pairs;
    std::string syllable;
    std::u16string chars;
  } cases[] = {
      {0, "Zi", u"子"},
      {kCpMohuZZh, "Zi", u"只子"},
      {kCpMohuZZh, "Zhi", u"只子"},
      {kCpMohuNL, "Na", u"拉那"},
      {kCpMohuNL | kCpMohuRL, "Re", u"乐热"},
      {kCpMohuAnAng, "An", u"安昂"},
      {kCpMohuAnAng, "Ang", u"安昂"},
      {kCpMohuInIng, "Ming", u"明民"},
      {kCpMohuAnAng, "Chuan", u"床船"},
      {kCpMohuEnEng, "Min", u"民"},
  };
  CpEngine mainland(SoundsAlike().bytes());
  for (const auto& test : cases) {
    RN5CPSetMohuPairs(mainland.ling(), test.pairs);
    EXPECT_EQ(Allowed(mainland, test.syllable), test.chars) << test.syllable << ' ' << test.pairs;
  }
  CpEngine other(SmallCdb(224).character(u'子', "zi3", 9).character(u'只', "zhi1", 9).bytes(), 224);
  // All of the low nine bits are set, and still the database made for 224 finds only 子.
  RN5CPSetMohuPairs(other.ling(), 0x1FF);
  EXPECT_EQ(Allowed(other, "Zi"), u"子") << "only the mainland's database knows them";
}

TEST(CpChars, PhrasesBecomeFilters) {
  CpEngine engine(SmallCdb().alternate(u'龙', "long2", 9).rare(u'嗯', "en1", 9).bytes());
  RN5CPPhraseFilter filter;
  const uint16_t bank[] = {u'银', u'行'};
  // The result is the number of positions, one for each character. 行 stands at its position once
  // for each of its two readings.
  ASSERT_EQ(RN5_CP_UniPhraseToFilter(engine.ling(), 0, bank, 2, false, &filter), 2u);
  EXPECT_EQ(Allowed(engine, filter, 1), u"行行");
  // Here the filter covers the whole syllables of the character, not the character alone. In the
  // small database nothing but 行 is found under Xing and Hang, so the answer looks the same.
  ASSERT_EQ(RN5_CP_CharsToSyllableFilter(engine.ling(), 0, bank + 1, 1, &filter), 1u);
  EXPECT_EQ(Allowed(engine, filter, 0), u"行行") << "under both of its syllables";
  const uint16_t alternate[] = {u'龙'};
  // A character entered as an alternate can't be in a phrase, and the whole phrase gives 0. One
  // that has only a rare reading still can.
  EXPECT_EQ(RN5_CP_UniPhraseToFilter(engine.ling(), 0, alternate, 1, false, &filter), 0u);
  const uint16_t rare[] = {u'嗯'};
  EXPECT_EQ(RN5_CP_UniPhraseToFilter(engine.ling(), 0, rare, 1, false, &filter), 1u);
}

TEST(CpChars, PhrasesBecomeIdsBySpelling) {
  CpEngine engine(SmallCdb().bytes());
  const uint16_t bank[] = {u'银', u'行'};
  // The spelling has to cover the phrase exactly: "Yin" is a syllable short, "YinHangNi" one too
  // long, and "YinHao" doesn't fit 行. Without a spelling the main reading, Xing, is taken.
  const struct {
    std::string spell;
    RN5Status status;
    std::u16string reading;
  } cases[] = {
      {"YinHang", kRn5Ok, u"Hang"},    {"Yin'Hang\xB2", kRn5Ok, u"Hang"}, {"", kRn5Ok, u"Xing"},
      {"YinHao", kRn5OutOfRange, u""}, {"Yin", kRn5OutOfRange, u""},      {"YinHangNi", kRn5OutOfRange, u""},
  };
  for (const auto& test : cases) {
    uint16_t pids[2];
    EXPECT_EQ(RN5_CP_CharsWithSpellToIds(engine.ling(), bank, 2, reinterpret_cast<const uint8_t*>(test.spell.data()),
                                         static_cast<uint32_t>(test.spell.size()), pids, nullptr),
              test.status)
        << test.spell;
    // Ids are looked at only after success.
    if (test.status != kRn5Ok) continue;
    uint8_t codes[8];
    // The id is turned back into its syllable, because both ids of 行 give the same character and
    // only the syllable shows which one was chosen.
    const uint32_t length = RN5_CP_PidBidToSyllable(engine.ling(), 0, pids[1], codes);
    EXPECT_EQ(std::u16string(codes, codes + length), test.reading);
  }
}

TEST(CpChars, ConvertsBetweenScripts) {
  CpEngine engine(SmallCdb().variant(u'国', u'國').variant(u'爱', u'愛').variant(u'银', u'銀').bytes());
  // Converted in place, one character for one. 中 has no variant and stays as it is both ways.
  uint16_t text[] = {u'爱', u'中', u'国'};
  EXPECT_EQ(RN5CPSimplifiedToTraditional(engine.ling(), text, 3), kRn5Ok);
  EXPECT_EQ(std::u16string(text, text + 3), u"愛中國");
  EXPECT_EQ(RN5CPTraditionalToSimplified(engine.ling(), text, 3), kRn5Ok);
  EXPECT_EQ(std::u16string(text, text + 3), u"爱中国");
  EXPECT_EQ(RN5CPTraditionalToSimplified(engine.ling(), nullptr, 3), kRn5OutOfRange);
}

TEST(CpChars, CangjieCodes) {
  // The codes of 行 are entered with the longer one first, yet index 0 gives "HO" and index 1
  // "HOMMN".
  CpEngine engine(SmallCdb().cangjie(u'好', "VND").cangjie(u'行', "HOMMN").cangjie(u'行', "HO").bytes());
  RN5CPLingInfo* ling = engine.ling();
  uint8_t code[5];
  uint32_t length = 5;
  EXPECT_EQ(RN5CPGetCharCangJieCode(ling, u'好', code, &length, 0), kRn5NoTableForMode);
  // The codes can be asked for only in a Cangjie mode. The quick one will do, and it still gives
  // the full code.
  ASSERT_EQ(RN5CPSetInputMode(ling, kCpQuickCangjie), kRn5Ok);
  const struct {
    char16_t character;
    uint32_t index;
    uint32_t room;
    RN5Status status;
    std::string code;
  } cases[] = {
      {u'好', 0, 5, kRn5Ok, "VND"},          {u'行', 0, 5, kRn5Ok, "HO"},          {u'行', 1, 5, kRn5Ok, "HOMMN"},
      {u'行', 1, 4, kRn5BufferTooSmall, ""}, {u'行', 2, 5, kRn5NotInDatabase, ""}, {u'你', 0, 5, kRn5NotInDatabase, ""},
  };
  for (const auto& test : cases) {
    // The length goes in as the room and comes back as the length of the code, so it is set anew
    // for each case. "HOMMN" needs 5, and with room for 4 it is refused.
    length = test.room;
    EXPECT_EQ(RN5CPGetCharCangJieCode(ling, test.character, code, &length, test.index), test.status);
    if (test.status == kRn5Ok) {
      EXPECT_EQ(std::string(code, code + length), test.code);
    }
  }
  // A character with two readings is one character to whoever writes it.
  uint16_t ids[8];
  // The two readings have two ids for spelling but share one for writing. From the first reading
  // there is one id to find, and from that id the way back leads to both readings.
  const RN5CPCharPids readings = RN5_CP_CharToPids(ling, 0, u'行');
  ASSERT_EQ(readings.count, 2);
  ASSERT_EQ(RN5_CP_LookupID(ling, ids, readings.pids[0], 0, 8, kCpPidToStroke), 1u);
  EXPECT_EQ(RN5_CP_LookupID(ling, ids, ids[0], 0, 8, kCpStrokeToPid), 2u);

  CpEngine without(SmallCdb().bytes());
  // A database without the table has a status of its own, different from that of a wrong mode
  // above.
  EXPECT_EQ(RN5CPGetCharCangJieCode(without.ling(), u'好', code, &length, 0), kRn5NoCangjieTable);
}

}  // namespace
