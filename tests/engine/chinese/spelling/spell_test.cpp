// Spellings: between callers' symbols and codes, double pinyin, the binary codes of syllables, and what is asked of
// them.
#include <gtest/gtest.h>

#include "engine/chinese/list/candidates.h"
#include "engine/chinese/spelling/spell.h"
#include "tests/support/cp_engine.h"

namespace {

// Points into the string itself, so the result is good only as long as the string lives. A
// temporary lasts to the end of the full expression, which is enough for a call.
const uint8_t* Codes(const std::string& text) { return reinterpret_cast<const uint8_t*>(text.data()); }
uint32_t Size(const std::string& text) { return static_cast<uint32_t>(text.size()); }
std::string Text(const RN5CPSpell& spell) { return std::string(spell.codes, spell.codes + spell.count); }
std::u16string Text(const RN5CPExternalSpell& spell) {
  return std::u16string(spell.symbols, spell.symbols + spell.count);
}

// The rest of the record stays zero. The text must fit into the symbols, and its length into the
// 8-bit count.
RN5CPExternalSpell External(const std::u16string& text) {
  RN5CPExternalSpell spell = {};
  std::copy(text.begin(), text.end(), spell.symbols);
  spell.count = static_cast<uint8_t>(text.size());
  return spell;
}

TEST(CpSpell, BinaryCodesSortLikeSyllables) {
  // Letters are numbered from 1 and stand from the top down: Z is 26 at bit 19, u is 21 at bit 12,
  // a is 1 at bit 7, n is 14 at bit 2. The h of Zh and the final g are single bits, 17 and 1. A
  // letter that is absent is 0, so a shorter syllable sorts before the longer ones that begin with
  // it.
  EXPECT_EQ(PinyinBin(Codes("Zhuang"), 6).value, 26u << 19 | 1u << 17 | 21u << 12 | 1u << 7 | 14u << 2 | 1u << 1);
  EXPECT_EQ(PinyinBin(Codes("Ai"), 2).value, 1u << 19 | 1u << 18 | 9u << 12);
  const std::string sorted[] = {"A",    "Ai",    "An",   "Ang",   "Ao",     "Ba", "Za",
                                "Zang", "Zhang", "Zhua", "Zhuan", "Zhuang", "Zi", "Zuo"};
  uint32_t last = 0;
  for (const std::string& syllable : sorted) {
    const RN5CPBin bin = PinyinBin(Codes(syllable), Size(syllable));
    EXPECT_GT(bin.value, last) << syllable;
    last = bin.value;
    uint8_t codes[8];
    // The end pointer comes from the call that fills the buffer. Arguments are evaluated before
    // the string is constructed, so it reads finished codes.
    EXPECT_EQ(std::string(codes, codes + PinyinFromBin(bin.value, codes)), syllable);
    // Whatever it begins with finds it.
    for (uint32_t length = 1; length < syllable.size(); ++length) {
      const RN5CPBin part = PinyinBin(Codes(syllable), length);
      // The mask covers only what was given. For "Z" it must leave out bit 17, or Zhuang would not
      // be found by its first letter.
      EXPECT_EQ(bin.value & part.mask, part.value) << syllable << ' ' << length;
    }
  }
  // Refused are an empty text, a small first letter, letters that go on after a complete syllable,
  // and a digit.
  for (const char* text : {"", "a", "Zhuanh", "Xiano", "Zhuangg", "N1"}) {
    EXPECT_EQ(PinyinBin(Codes(text), Size(text)).value, kCpNoBin) << text;
  }

  const std::string letters[] = {"\xC0\x95", "\xC0\xA2", "\xC0\xA2\x9C", "\xC1", "\xE2", "\xE4\x96"};
  // Starts anew, as these codes are compared only among themselves. They too are listed in the
  // order their binary codes must have.
  last = 0;
  for (const std::string& syllable : letters) {
    const RN5CPBin bin = BopomofoBin(Codes(syllable), Size(syllable));
    EXPECT_GT(bin.value, last);
    last = bin.value;
    uint8_t codes[8];
    EXPECT_EQ(std::string(codes, codes + BopomofoFromBin(bin.value, codes)), syllable);
  }
  EXPECT_EQ(BopomofoBin(Codes("\xC0\x95\x96"), 3).value, kCpNoBin) << "no medial in the middle";
}

TEST(CpSpell, DoublePinyinAndBack) {
  // Each complete syllable takes two keys: NiHao becomes =Z and 8T. One that begins with its vowel
  // gets the code 0x4A in the place of the initial, so A is 0x4A and P.
  const struct {
    std::string pinyin;
    std::string keys;
  } cases[] = {
      {"A", "\x4AP"}, {"Ang", "\x4AS"}, {"NiHao", "=Z8T"}, {"Zhuang", "Ik"}, {"Sh'An", "C'\x4AR"},
  };
  for (const auto& test : cases) {
    RN5CPSpell out;
    EXPECT_TRUE(RN5_CP_PinyinSpellToDoublePinyinSpell(Codes(test.pinyin), Size(test.pinyin), &out));
    EXPECT_EQ(Text(out), test.keys) << test.pinyin;
    // Reads the expected keys and not the result above, since out is the target again.
    EXPECT_TRUE(RN5_CP_DoublePinyinInternalSpellToPinyinSpell(Codes(test.keys), Size(test.keys), &out));
    EXPECT_EQ(Text(out), test.pinyin);
  }
  RN5CPSpell out;
  EXPECT_FALSE(RN5_CP_PinyinSpellToDoublePinyinSpell(Codes("Nix"), 3, &out));
  EXPECT_TRUE(RN5_CP_DoublePinyinInternalSpellToPinyinSpell(Codes("=Z\x4A"), 3, &out));
  EXPECT_TRUE(RN5_CP_HasOpenVowel(out.codes, out.count)) << "its vowel isn't typed yet";
  const std::string long_(200, 'k');
  EXPECT_FALSE(RN5_CP_DoublePinyinInternalSpellToPinyinSpell(Codes(long_), Size(long_), &out));
  // One mark for each segment between the separators. The first segment is converted, =Z to Ni,
  // and the second is alphabetic, so its letters PQ are copied as they are.
  const uint8_t alphabetic[] = {0, 1};
  EXPECT_TRUE(RN5_CP_DoublePinyinSegmentsToPinyin(Codes("=Z~PQ"), 5, alphabetic, 2, &out));
  EXPECT_EQ(Text(out), "Ni~PQ");
}

TEST(CpSpell, DoublePinyinForCallers) {
  CpEngine engine(SmallCdb().bytes());
  // A caller's key is the internal code plus 0xF200: the code of = is 0x3D, so it comes as 0xF23D.
  // Keys must alternate between initial and vowel within a syllable; an initial alone is accepted
  // at the end but not before a separator. One expected text is split into two literals because
  // the letter a would otherwise be read as a further hexadecimal digit.
  const struct {
    std::u16string keys;
    RN5Status status;
    std::u16string pinyin;
  } cases[] = {
      {u"", kRn5Ok, u""},
      {u"\xF23D\xF25A", kRn5Ok, u"Ni"},
      {u"\xF23D\xF25A_\xF238", kRn5Ok, u"Ni_H"},
      {u"\xF24A\xF250", kRn5Ok,
       u"\xF24A"
       u"a"},
      {u"\xF250", kRn5Ok, u"a"},
      {u"\xF23D\xF238", kRn5InputNotBuildable, u""},  // two initials
      {u"\xF23D\xF25A\xF250", kRn5InputNotBuildable, u""},
      {u"_\xF250", kRn5InputNotBuildable, u""},
      {u"\xF23D_", kRn5InputNotBuildable, u""},
      {u"\xF23D\xF25A__", kRn5InputNotBuildable, u""},
      {u"ni", kRn5InputNotBuildable, u""},
      {std::u16string(224, u'\xF250').replace(0, 112, std::u16string(112, u'\xF24A')), kRn5InputNotBuildable, u""},
  };
  for (const auto& test : cases) {
    const RN5CPExternalSpell in = External(test.keys);
    // Cleared for each case, so the empty text expected after a refusal also shows that nothing
    // was written.
    RN5CPExternalSpell out = {};
    EXPECT_EQ(RN5CPDoublePinyinToPinyin(engine.ling(), &in, &out), test.status);
    EXPECT_EQ(Text(out), test.pinyin);
  }
  RN5CPExternalSpell tooLong = {};
  // 224 symbols, as in the last case above, are refused for what they are. 225 are refused for
  // their number, with another status.
  tooLong.count = 225;
  EXPECT_EQ(RN5CPDoublePinyinToPinyin(engine.ling(), &tooLong, &tooLong), kRn5OutOfRange);
}

TEST(CpSpell, SpellingForCallersFollowsTheMode) {
  CpEngine engine(SmallCdb().bopomofo().doublePinyin().bytes());
  RN5CPLingInfo* ling = engine.ling();
  const struct {
    uint32_t mode;
    std::string codes;
    std::u16string symbols;
  } cases[] = {
      {kCpPinyin, "Ni~Hao", u"Ni_Hao"},
      {kCpBopomofo, "\xC6\xA2\xB3", u"\xF20B\x3127\xB3"},
      {kCpDoublePinyin, "=Z~8", u"\xF23D\xF25A_\xF238"},
      {kCpDoublePinyin, "?Z", u"\xF23F\xF25A"},  // P shares its code with the wildcard
  };
  for (const auto& test : cases) {
    ASSERT_EQ(RN5CPSetInputMode(ling, test.mode), kRn5Ok);
    // The codes are put in by hand, without typing. A real build would replace them, so the mark
    // is cleared by hand below as well.
    std::copy(test.codes.begin(), test.codes.end(), ling->spell.codes);
    ling->spell.count = static_cast<uint8_t>(test.codes.size());
    RN5CPExternalSpell out;
    EXPECT_EQ(RN5CPGetSpell(ling, &out), kRn5ListStale) << "the list must be built first";
    ling->change.dirty = 0;
    EXPECT_EQ(RN5CPGetSpell(ling, &out), kRn5Ok);
    EXPECT_EQ(Text(out), test.symbols);
    for (uint32_t i = 0; i < test.codes.size(); ++i) {
      // The separator comes out as an underscore and is left out of the way back.
      if (test.codes[i] == '~') continue;
      EXPECT_EQ(RN5_CP_ExternalSpellCodeToInternal(ling, out.symbols[i]), Codes(test.codes)[i]);
    }
  }
  engine.type(u"n");
  RN5CPExternalSpell out;
  EXPECT_EQ(RN5CPGetSpell(ling, &out), kRn5ListStale) << "the input changed";
}

TEST(CpSpell, Tones) {
  // The lower bits of the tone byte are the common tones, bit 0 for the first; the bits from 5 up
  // are the number of the main one. The result is 176 plus the tone, or 0 for none. With 1 and 2
  // wanted and 4 as the main tone, the main one isn't wanted, so the lowest common one wins: 177.
  const struct {
    uint8_t wanted, toneByte, tone;
  } matches[] = {
      {31, 2 | 8 | 4 << 5, 180},  // all wanted: the main one
      {2, 2 | 8 | 4 << 5, 178},   // the only common one
      {1 | 2, 1 | 2 | 4 << 5, 177},
      {4, 2 | 8 | 4 << 5, 0},
  };
  for (const auto& test : matches) EXPECT_EQ(RN5_CP_BestToneMatch(test.wanted, test.toneByte), test.tone);

  uint8_t tones[4];
  // Without any tone in the spelling the count is 0, not the number of syllables. As soon as one
  // syllable has a tone, the others are reported with all tones.
  EXPECT_EQ(RN5_CP_SpellTones(Codes("NiHao"), 5, tones, 4), 0u);
  ASSERT_EQ(RN5_CP_SpellTones(Codes("Ni\xB3Hao"), 6, tones, 4), 2u);
  // The third tone, given as 0xB3, is bit 2 of the mask and so 4. The code 0x04 is that mask
  // itself, which is why the two spellings compared at the end are the same.
  EXPECT_EQ(tones[0], 4);
  EXPECT_EQ(tones[1], kCpAllTones);
  ASSERT_EQ(RN5_CP_SpellTones(Codes("NiHao\x04"), 6, tones, 4), 2u);
  EXPECT_EQ(tones[0], kCpAllTones);
  EXPECT_EQ(tones[1], 4);
  EXPECT_TRUE(RN5_CP_SameSpell(Codes("Ni\xB3"), 3, Codes("Ni\x04"), 3));
}

TEST(CpSpell, Questions) {
  CpEngine engine(SmallCdb().bopomofo().bytes());
  RN5CPLingInfo* ling = engine.ling();
  EXPECT_TRUE(RN5_CP_HasPartialSyllable(ling, Codes("\xC6\xC7\xA2"), 3));
  EXPECT_FALSE(RN5_CP_HasPartialSyllable(ling, Codes("\xC6\xA2"), 2));
  ASSERT_EQ(RN5CPSetInputMode(ling, kCpPinyin), kRn5Ok);
  // The first answer concerns a syllable anywhere, the second only the end: NHao has an incomplete
  // N but ends in a full syllable. In NiZh' the separator closes the last syllable, so it no
  // longer counts as partial, yet it still ends with an initial.
  const struct {
    std::string spell;
    bool partial, endsWithInitial;
  } cases[] = {
      {"NiHao", false, false}, {"NHao", true, false}, {"NiH", true, true},  {"NiZh'", false, true},
      {"ANi", false, false},   {"ZhNi", true, false}, {"NiZh", true, true},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(RN5_CP_HasPartialSyllable(ling, Codes(test.spell), Size(test.spell)), test.partial) << test.spell;
    EXPECT_EQ(RN5_CP_EndsWithInitial(kCpPinyin, Codes(test.spell), Size(test.spell)), test.endsWithInitial)
        << test.spell;
  }
  EXPECT_EQ(RN5_CP_FirstSyllableLength(Codes("XianAn"), 6, false), 4u);
  // What must agree is where syllables begin, not how they are separated, and the last may be
  // incomplete. Xian and XiAn have the same letters but different beginnings. A spelling with more
  // syllables than the other doesn't fit.
  EXPECT_TRUE(RN5_CP_SyllablesAligned(kCpPinyin, Codes("Ni~Hao"), 6, Codes("Ni'H"), 4));
  EXPECT_FALSE(RN5_CP_SyllablesAligned(kCpPinyin, Codes("Xian"), 4, Codes("XiAn"), 4));
  EXPECT_FALSE(RN5_CP_SyllablesAligned(kCpPinyin, Codes("Ni"), 2, Codes("NiHao"), 5));
  EXPECT_EQ(RN5_CP_SpellDistance(Codes("Ni~Hao"), 6, Codes("Ni\xB3Hao"), 6), 0u);
  // N against L costs 1, and the three codes of Hao that have no partner cost 16 each. A separator
  // against a tone, as above, costs nothing.
  EXPECT_EQ(RN5_CP_SpellDistance(Codes("NiHao"), 5, Codes("Li"), 2), 1u + 3 * 16);
  EXPECT_EQ(RN5_CP_TapProbToSpellWeight(0, 2), 608);
}

TEST(CpSpell, CountsSymbolsThatTheKeyItselfDoesNotHave) {
  CpEngine engine(SmallCdb().bytes());
  engine.type(u"ni'hao");
  const auto corrected = [&](const std::string& spell) {
    return RN5_CP_RegionalCorrectedCount(engine.ling(), Codes(spell), Size(spell), nullptr, engine.info().symbols,
                                         engine.info().count);
  };
  EXPECT_EQ(corrected("Ni~Hao"), 0u);
  // M was typed as n, and the final i as o.
  EXPECT_EQ(corrected("Mi~Hai"), 2u);
  // A key may stand for several tones.
  constexpr uint16_t kTones[] = {0xB2, 0xB3};
  constexpr uint8_t kRanks[] = {1, 1};
  // The input is made anew because the tone key has to stand between the two syllables.
  RN5ClearAllSymbs(&engine.info());
  engine.type(u"ni");
  ASSERT_EQ(RN5AddCustomSymbolSet(&engine.info(), kTones, kRanks, 2, 0, kShiftNone, kAcceptDefault), kRn5Ok);
  engine.type(u"hao");
  // The code 0x06 is the mask of tones 2 and 3, the two that the key stands for, so no symbol
  // counts as corrected.
  EXPECT_EQ(corrected("Ni\x06Hao"), 0u);
}

// Each pair has its own bit and is looked up alone. N with L and L with R don't make N equal to R.
TEST(CpSpell, FuzzyInitialsAreNotTransitive) {
  EXPECT_TRUE(RN5_CP_SymbMohuEqual(kCpMohuNL | kCpMohuRL, 'N', 'L'));
  EXPECT_TRUE(RN5_CP_SymbMohuEqual(kCpMohuNL | kCpMohuRL, 'L', 'R'));
  EXPECT_FALSE(RN5_CP_SymbMohuEqual(kCpMohuNL | kCpMohuRL, 'N', 'R'));
  EXPECT_FALSE(RN5_CP_SymbMohuEqual(kCpMohuNL, 'F', 'H'));
}

}  // namespace
