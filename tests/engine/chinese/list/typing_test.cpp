// Typing Chinese: from keys to candidates, piece by piece to a text.
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/chinese/segments/readings.h"
#include "engine/chinese/spelling/spell.h"
#include "tests/support/cdb_ngrams.h"
#include "tests/support/cp_typist.h"

namespace {

using Words = std::vector<std::u16string>;

// The length comes from count, not from a terminator. Narrowing each symbol to a char is enough
// for Latin spellings, not for Bopomofo.
std::string Latin(const RN5CPExternalSpell& spell) { return std::string(spell.symbols, spell.symbols + spell.count); }

TEST(CpTyping, ASentenceIsChosenPieceByPiece) {
  CpTypist typist(SmallCdb().bytes());
  RN5CPLingInfo* ling = typist.ling();
  ASSERT_EQ(typist.press(u"nihaoshijie"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"你好世界");
  EXPECT_EQ(typist.spelling(), "NiHao_ShiJie");

  RN5CPExternalSpell spell = {};
  // Selecting takes an index of the current list, and the list has to be built again before it
  // shows what the remaining symbols can be.
  ASSERT_EQ(RN5CPSelectPhrase(ling, typist.find(u"泥"), &spell), kRn5Ok);
  EXPECT_EQ(Latin(spell), "Ni");
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"好世界");
  EXPECT_EQ(typist.spelling(), "Hao_ShiJie");

  // What was chosen last comes back first.
  EXPECT_EQ(typist.choose(u"号"), kRn5Ok);
  EXPECT_EQ(typist.selected(), u"泥号");
  // Takes back one choice, not all: 号 is free again while 泥 stays selected, so the list is once
  // more the one for "haoshijie".
  EXPECT_EQ(RN5CPUnselectPhrase(ling), kRn5Ok);
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"好世界");

  // Nothing is left to read, which has a status of its own; a build after it answers the same.
  EXPECT_EQ(typist.choose(u"好世界"), kRn5AllSelected);
  EXPECT_EQ(typist.build(), kRn5AllSelected);
  RN5CPPhrase phrase = {};
  uint8_t start = 0;
  EXPECT_EQ(RN5CPGetSelection(ling, &phrase, &spell, &start), kRn5Ok);
  EXPECT_EQ(std::u16string(phrase.chars, phrase.chars + phrase.count), u"泥好世界");
  EXPECT_EQ(Latin(spell), "NiHaoShiJie");
  // All symbols are used: ni 2, hao 3, shi 3 and jie 3.
  EXPECT_EQ(start, 11);

  EXPECT_EQ(RN5CPCommitSelection(ling), kRn5Ok);
  // The first commit emptied the history, so a second one has nothing to hand over.
  EXPECT_EQ(RN5CPCommitSelection(ling), kRn5HistoryEmpty);
  EXPECT_EQ(RN5CPGetSelection(ling, &phrase, &spell, &start), kRn5HistoryEmpty);
  // All three were filled by the call above, so a sum of zero shows that a call without a
  // selection clears them.
  EXPECT_EQ(phrase.count + spell.count + start, 0);
  // The committed text has become context for what is typed next, and segments[0] holds its
  // length.
  EXPECT_EQ(std::u16string(ling->context.units, ling->context.units + ling->context.segments[0]), u"泥好世界");
  EXPECT_EQ(typist.build(), kRn5Ok);  // the input is still there, and free again
  EXPECT_EQ(typist.at(0), u"你好世界");
}

TEST(CpTyping, WordsThatFollowOneAnotherAreChosenTogether) {
  CdbNgrams model;
  // The smaller number is the likelier pair: 一号 at 1 goes before 一好 at 200.
  model.pair(u".", u"一", 1).pair(u"一", u"号", 1).pair(u"一", u"好", 200);
  for (const char16_t* word : {u"一", u"号", u"好"}) model.wordClass(word, 1, 10);
  CpTypist typist(SmallCdb().ngrams(model.bytes()).bytes());
  typist.write(u"yihao");
  EXPECT_EQ(typist.at(0), u"一号");
  // What is chosen already counts, too.
  EXPECT_EQ(typist.choose(u"一"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"号");
  EXPECT_EQ(RN5CPUnselectAll(typist.ling()), kRn5Ok);
  // After this the same keys give 一好, so the 一号 above did rest on the pairs.
  RN5CPClearALM(typist.ling());
  typist.write(u"yihao");
  EXPECT_EQ(typist.at(0), u"一好");
}

TEST(CpTyping, Readings) {
  // One image serves all three modes, so the cases differ in the mode and the keys alone.
  const std::vector<uint8_t> image = SmallCdb().bopomofo().doublePinyin().bytes();
  const struct {
    const char* what;
    uint32_t mode;
    std::u16string keys;
    Words first;  // candidates
    std::u16string piece;
    // Delimiters and tones count as well: 西 takes three symbols of "xi'an", the third being the
    // delimiter.
    uint32_t consumed;  // symbols that it takes
  } cases[] = {
      {"the whole before its beginnings", kCpPinyin, u"xian", {u"先"}, u"西", 2},
      {"a delimiter cuts", kCpPinyin, u"xi'an", {u"西安", u"西"}, u"西", 3},
      {"initials", kCpPinyin, u"zgr", {u"中国人"}, u"中国", 2},
      {"a phrase beginning", kCpPinyin, u"zhongg", {u"中国"}, u"中", 5},
      {"a cut syllable, where initials read all keys", kCpPinyin, u"niha", {u"你好", u"你"}, u"你", 2},
      {"bopomofo", kCpBopomofo, u"\u310B\u3127\u310F\u3120", {u"你好", u"你"}, u"你", 2},
      {"tones", kCpBopomofo, u"\u310B\u3127\u00B2", {u"泥"}, u"泥", 3},
      {"a tone behind each syllable", kCpBopomofo, u"\u310B\u3127\u00B3\u310F\u3120\u00B3", {u"你好"}, u"你", 3},
      {"two keys a syllable", kCpDoublePinyin, u"\uF23D\uF25A\uF238\uF254", {u"你好", u"你"}, u"你", 2},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    CpTypist typist(image, test.mode);
    ASSERT_EQ(typist.press(test.keys), kRn5Ok);
    Words offered = typist.offered();
    // Stops the test before resize could lengthen a short list with empty strings. Only the
    // leading candidates are compared, and more may follow them.
    ASSERT_GE(offered.size(), test.first.size());
    offered.resize(test.first.size());
    EXPECT_EQ(offered, test.first);
    const RN5Status status = typist.choose(test.piece);
    // The status follows from the count: 西 takes 2 of the 4 keys of "xian" and leaves a rest,
    // while 泥 takes all 3 of its keys.
    EXPECT_EQ(status, test.consumed == test.keys.size() ? kRn5AllSelected : kRn5Ok);
    uint8_t start = 0;
    // Phrase and spelling aren't wanted here, and null may be passed for them.
    RN5CPGetSelection(typist.ling(), nullptr, nullptr, &start);
    EXPECT_EQ(start, test.consumed);
  }
}

// Two keys may stand for six letters.
TEST(CpTyping, TheLongestSentenceInDoublePinyinTakesAllKeys) {
  CpTypist typist(SmallCdb().doublePinyin().bytes(), kCpDoublePinyin);
  // Sixteen pairs are 32 keys, but read as "zhong" they make 80 letters. Room that is measured in
  // keys would be too small for the spelling.
  for (int i = 0; i < 16; ++i) ASSERT_EQ(typist.press(u"\uF249\uF265"), kRn5Ok);
  const std::u16string sentence = typist.at(0);
  EXPECT_EQ(sentence, std::u16string(16, u'中'));
  EXPECT_EQ(typist.choose(sentence), kRn5AllSelected);
}

TEST(CpTyping, WhatCannotBeRead) {
  const std::vector<uint8_t> image = SmallCdb().bopomofo().doublePinyin().bytes();
  const struct {
    const char* what;
    uint32_t mode;
    std::u16string keys;
  } cases[] = {
      {"a sign", kCpPinyin, u"ni!"},
      {"no such syllable", kCpPinyin, u"vv"},
      {"two delimiters", kCpPinyin, u"xi''an"},
      {"a tone in double pinyin", kCpDoublePinyin, u"\uF23D\uF25A\u00B3"},
      {"a tone that nothing has", kCpBopomofo, u"\u310B\u3127\u00B1"},
      {"more symbols than the lattice has columns", kCpPinyin, u"yiyiyiyiyiyiyiyiyiyiyiyiyiyiyiyiy"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    CpTypist typist(image, test.mode);
    EXPECT_EQ(typist.press(test.keys), kRn5InputNotBuildable);
    // An input that can't be read leaves an empty list, not the candidates of the keys before it.
    EXPECT_EQ(typist.at(0), u"");
    // The key that was too much can be taken back.
    RN5ClearOneSymb(&typist.info());
    // The status isn't checked because it differs from case to case: "ni!" without its last key
    // can be read, "xi''an" without its last key still has two delimiters.
    typist.build();
    // Unlike press, which adds to the input, write starts a new one. Getting 你 here shows that the
    // failure left nothing behind.
    typist.write(test.mode == kCpPinyin ? u"ni" : test.mode == kCpBopomofo ? u"\u310B\u3127" : u"\uF23D\uF25A");
    EXPECT_EQ(typist.at(0), u"你");
  }
}

TEST(CpTyping, TheListIsOutOfDateUntilItIsBuilt) {
  CpTypist typist(SmallCdb().bytes());
  RN5CPLingInfo* ling = typist.ling();
  typist.press(u"ni");
  RN5CPPhrase phrase;
  RN5CPExternalSpell spell;
  uint16_t count = 0;
  uint8_t active = 0;
  // Six calls that need a current list. A braced list is evaluated from left to right, so the
  // prefix is set before it is cleared, and the selection comes last because it calls for a new
  // build. Everything is captured by reference, so that a later change of ling takes effect here.
  const auto ask = [&] {
    return std::vector<RN5Status>{RN5CPGetPhraseCount(ling, &count),
                                  RN5CPGetSpell(ling, &spell),
                                  RN5CPSetActivePrefix(ling, 0),
                                  RN5CPClearActivePrefix(ling),
                                  RN5CPGetPhrase(ling, 0, &phrase, nullptr, nullptr),
                                  RN5CPSelectPhrase(ling, 1, nullptr)};
  };
  // Adds the key without building, where press would do both.
  typist.type(u"h");
  EXPECT_EQ(ask(), std::vector<RN5Status>(6, kRn5ListStale));
  // This call returns no status, so a stale list shows as a count of zero.
  EXPECT_EQ(RN5CPGetPrefixCount(ling), 0u);
  typist.build();
  EXPECT_EQ(ask(), std::vector<RN5Status>(6, kRn5Ok));
  // The keys are the same, but a changed setting alters how they are read and makes the list stale
  // too.
  RN5CPClearPartialSpell(ling);
  EXPECT_EQ(ask(), std::vector<RN5Status>(6, kRn5ListStale));

  // An engine without a database. Its status goes before the one for a stale list.
  CpEngine empty;
  ling = empty.ling();
  EXPECT_EQ(ask(), std::vector<RN5Status>(6, kRn5NotInitialised));
  EXPECT_EQ(RN5CPBuildSelectionList(ling, nullptr), kRn5NotInitialised);
  EXPECT_EQ(RN5CPGetActivePrefixIndex(ling, &active), kRn5NotInitialised);
}

TEST(CpTyping, ABuildWithoutChangesKeepsTheList) {
  CpTypist typist(SmallCdb().bytes());
  typist.press(u"nihao");
  const Words offered = typist.offered();
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.offered(), offered);
  uint16_t count = 0;
  EXPECT_EQ(RN5CPGetPhraseCount(typist.ling(), &count), kRn5Ok);
  EXPECT_EQ(count, offered.size());
  RN5CPPhrase phrase;
  // Indices begin at 0, so the count itself is the first one past the end.
  EXPECT_EQ(RN5CPGetPhrase(typist.ling(), count, &phrase, nullptr, nullptr), kRn5IndexPastEnd);
  // The phrase must have a place to go to; the spelling and the last argument may be null, as the
  // call above shows.
  EXPECT_EQ(RN5CPGetPhrase(typist.ling(), 0, nullptr, nullptr, nullptr), kRn5OutOfRange);
  EXPECT_EQ(RN5CPGetPhraseCount(typist.ling(), nullptr), kRn5OutOfRange);
  EXPECT_EQ(RN5CPSelectPhrase(typist.ling(), count, nullptr), kRn5IndexPastEnd);
}

// What was found for the beginning of an input is kept for the next key, but not for another database.
TEST(CpTyping, PhrasesComeFromTheDatabasesInUse) {
  // Both categories are the small database with one more phrase, so a list tells by 世中 and 世国
  // which of them was asked.
  const auto places = [](uint16_t id, const std::u16string& place) {
    return SmallCdb().phrase(place, 250).category(id).bytes();
  };
  const auto offered = [](CpTypist* typist) {
    typist->write(u"shiguo");
    return typist->offered();
  };
  CpTypist typist(SmallCdb().bytes());
  typist.give(300, places(300, u"世中"));
  typist.give(301, places(301, u"世国"));
  RN5CPActivateCatDB(typist.ling(), 225, 300);
  RN5CPActivateCatDB(typist.ling(), 225, 301);
  // Its list is thrown away: the call is there to leave something found for this input while both
  // categories are active.
  offered(&typist);
  ASSERT_EQ(RN5CPDeactivateCatDB(typist.ling(), 225, 300), kRn5Ok);
  // It never had category 300, so it has nothing old to reuse and gives the list that the first
  // typist must now give as well.
  CpTypist other(SmallCdb().bytes());
  other.give(301, places(301, u"世国"));
  RN5CPActivateCatDB(other.ling(), 225, 301);
  EXPECT_EQ(offered(&typist), offered(&other)) << "the other category has its number now";

  const std::vector<uint8_t> larger = SmallCdb().phrase(u"你世", 90).phrase(u"世国", 90).bytes();
  // Number 0 is the place of the main database. The new image counts from the next RN5CPLdbInit
  // on.
  typist.give(0, larger);
  ASSERT_EQ(RN5CPLdbInit(typist.ling(), 225, CpEngine::Read), kRn5Ok);
  RN5CPDeactivateCatDB(typist.ling(), 225, 301);
  CpTypist fresh(larger);
  EXPECT_EQ(offered(&typist), offered(&fresh)) << "another main database";
}

TEST(CpTyping, TwoSyllablesMayBeginAnyNumberOfPhrases) {
  Cdb cdb = SmallCdb();
  for (char16_t i = 0; i < 100; ++i) cdb.character(0x5000 + i, "ba1", 100).character(0x5100 + i, "ma1", 100);
  // The quotient picks the first character and the remainder the second, so each of the 100 times
  // 100 pairs occurs once. Only number 9999 has frequency 200; it is made of the characters at
  // offset 99, which is 0x63, and has to come first.
  for (char16_t i = 0; i < 10000; ++i) {
    cdb.phrase({char16_t(0x5000 + i / 100), char16_t(0x5100 + i % 100)}, i == 9999 ? 200 : 100);
  }
  CpTypist typist(cdb.bytes());
  // The second round asks for the same input after another one came between, so what is kept from
  // input to input is tested as well.
  for (int time = 0; time < 2; ++time) {
    typist.write(u"bama");
    EXPECT_EQ(typist.at(0), u"\x5063\x5163");
    typist.write(u"nihao");
    EXPECT_EQ(typist.at(0), u"你好");
  }
}

// More than an image has room for: the least frequent are left out. Those of the next character lie behind.
TEST(CpTyping, OneCharacterMayBeginAnyNumberOfPhrases) {
  Cdb cdb = SmallCdb().character(u'八', "ba1", 100).character(u'巴', "ba1", 90).phrase(u"巴好", 100);
  // Three hundred characters run from 0x5000 to 0x512B, so the next row can't begin at 0x5100
  // without overlapping them.
  for (char16_t i = 0; i < 300; ++i) cdb.character(0x5000 + i, "ma1", 100).character(0x5200 + i, "da1", 100);
  // Gives 60000 phrases that all begin with 八. For each middle character one phrase has frequency
  // 200, the one that ends with offset 299, or 0x532B.
  for (char16_t i = 0; i < 200; ++i) {
    for (char16_t j = 0; j < 300; ++j) {
      cdb.phrase({u'八', char16_t(0x5000 + i), char16_t(0x5200 + j)}, j < 299 ? 100 : 200);
    }
  }
  CpTypist typist(cdb.bytes());
  typist.write(u"bamada");
  // The 200 frequent phrases are equal but for their middle character, so only the third one can
  // be foretold.
  EXPECT_EQ(typist.at(0).substr(2), u"\x532B");
  typist.write(u"bahao");
  EXPECT_EQ(typist.at(0), u"巴好");
}

TEST(CpTyping, APrefixNarrowsTheList) {
  CpTypist typist(SmallCdb().bytes());
  RN5CPLingInfo* ling = typist.ling();
  typist.press(u"xian");
  ASSERT_EQ(RN5CPGetPrefixCount(ling), 2u);  // "xian" and "xi"
  EXPECT_EQ(typist.at(0), u"先");
  EXPECT_EQ(RN5CPSetActivePrefix(ling, 1), kRn5Ok);
  // Starts at 1 so that the zero below must have been written by the call.
  uint16_t count = 1;
  RN5CPGetPhraseCount(ling, &count);
  EXPECT_EQ(count, 0);  // nobody has asked for a candidate yet
  EXPECT_EQ(typist.at(0), u"西安");
  EXPECT_EQ(typist.find(u"先"), CpTypist::kNotOffered);
  EXPECT_EQ(typist.spelling(), "XiAn");

  // It holds while the input grows.
  typist.press(u"r");
  uint8_t active = 0;
  // The number is asked for again, since the list of prefixes was built anew for the longer input;
  // what has to last is the prefix itself, "Xi".
  EXPECT_EQ(RN5CPGetActivePrefixIndex(ling, &active), kRn5Ok);
  RN5CPExternalSpell prefix = {};
  RN5CPGetPrefix(ling, active, &prefix);
  EXPECT_EQ(Latin(prefix), "Xi");
  EXPECT_EQ(typist.at(0), u"西安人");

  EXPECT_EQ(RN5CPClearActivePrefix(ling), kRn5Ok);
  // Clearing is no error when no prefix is active, though asking for the active one then is.
  EXPECT_EQ(RN5CPClearActivePrefix(ling), kRn5Ok);
  EXPECT_EQ(RN5CPGetActivePrefixIndex(ling, &active), kRn5HistoryEmpty);
  EXPECT_NE(typist.find(u"先"), CpTypist::kNotOffered);
  EXPECT_EQ(RN5CPSetActivePrefix(ling, RN5CPGetPrefixCount(ling)), kRn5IndexPastEnd);
  // This special number gets the same answer here as one past the end.
  EXPECT_EQ(RN5CPSetActivePrefix(ling, kCpBilingualPrefix), kRn5IndexPastEnd);
}

// "da" and "fb" are typed with the same keys, and "f" alone can't be chosen.
TEST(CpTyping, APrefixOffersNothingThatBeginsOtherwise) {
  Cdb cdb = SmallCdb();
  cdb.character(u'大', "da4", 230).character(u'恩', "en1", 150).character(u'佛', "fo2", 180);
  cdb.character(u'飞', "fei1", 180).character(u'奔', "ben14", 120);
  // With the 6 dialled below, the keys 3236 read as "da" and "fo", as "da" and "en", or as "f" and
  // "ben". The chosen "Da" has to keep out the last, 飞奔, although its keys fit.
  CpTypist typist(cdb.phrase(u"大佛", 200).phrase(u"大恩", 150).phrase(u"飞奔", 100).bytes());
  typist.dial(u"323");
  typist.build();
  RN5CPExternalSpell prefix = {};
  ASSERT_EQ(RN5CPGetPrefix(typist.ling(), 0, &prefix), kRn5Ok);
  ASSERT_EQ(Latin(prefix), "Da");
  ASSERT_EQ(RN5CPSetActivePrefix(typist.ling(), 0), kRn5Ok);
  typist.dial(u"6");
  typist.build();
  // Compared as a whole, because a 飞奔 further down would be just as wrong.
  EXPECT_EQ(typist.offered(), (Words{u"大佛", u"大恩", u"大"}));
}

TEST(CpTyping, APrefixThatLeavesNothingReadableIsRefused) {
  CpTypist typist(SmallCdb().character(u'下', "xia4", 200).bytes());
  // Otherwise the "n" of "nren" could pass as an initial, and the prefix "xia" would leave
  // something readable.
  RN5CPClearPartialSpell(typist.ling());
  typist.press(u"xianren");
  ASSERT_EQ(RN5CPGetPrefixCount(typist.ling()), 3u);                         // "xian", "xia", "xi"
  EXPECT_EQ(RN5CPSetActivePrefix(typist.ling(), 1), kRn5InputNotBuildable);  // "nren"
  EXPECT_EQ(typist.at(0), u"先人");
  EXPECT_EQ(RN5CPSetActivePrefix(typist.ling(), 2), kRn5Ok);
  // A refused choice changes nothing: "xi" stays active, just as no prefix was active after the
  // first refusal.
  EXPECT_EQ(RN5CPSetActivePrefix(typist.ling(), 1), kRn5InputNotBuildable);
  EXPECT_EQ(typist.at(0), u"西安人");
}

TEST(CpTyping, AChosenPrefixLeavesTheOthersAsTheyWere) {
  CpTypist typist(SmallCdb().character(u'下', "xia4", 200).bytes());
  typist.press(u"xian");
  for (uint32_t chosen : {0u, 1u, 2u}) {
    EXPECT_EQ(RN5CPSetActivePrefix(typist.ling(), chosen), kRn5Ok);
    // The input grows by one letter a round and ends as "xianrrr"; the prefixes must be the same
    // three whichever of them is active.
    typist.press(u"r");
    EXPECT_EQ(RN5CPGetPrefixCount(typist.ling()), 3u);  // "xian", "xia", "xi", and not "x": nothing goes on with "i"
  }
}

TEST(CpTyping, MarksTellHowMuchOfACharacterWasTyped) {
  CpTypist typist(SmallCdb().bytes());
  const struct {
    std::u16string keys, text;
    std::vector<uint16_t> marks;
  } cases[] = {
      {u"zhonggr", u"中国人", {kCpTypedWhole, kCpTypedInPart, kCpTypedInPart}},
      {u"nihao", u"你好", {kCpTypedWhole, kCpTypedWhole}},
      {u"zg", u"中国", {kCpTypedInPart, kCpTypedInPart}},
  };
  for (const auto& test : cases) {
    typist.write(test.keys);
    RN5CPPhrase phrase;
    RN5CPExternalSpell spell = {};
    ASSERT_EQ(RN5CPGetPhrase(typist.ling(), typist.find(test.text), &phrase, &spell, nullptr), kRn5Ok);
    // The marks share the array with the letters and begin at kCpSpellMarks, one for each
    // character of the phrase.
    const uint16_t* marks = spell.symbols + kCpSpellMarks;
    EXPECT_EQ(std::vector<uint16_t>(marks, marks + phrase.count), test.marks);
  }
}

TEST(CpTyping, WithoutPartialSpellingAKeyMeansItself) {
  CpTypist typist(SmallCdb().bytes());
  // A tap on "j" that may have meant its neighbour "h".
  typist.press(u"ni");
  // Types a "j" and then turns its record into an uncertain tap. The second alternative is copied
  // from the first before its letters and weight are set, so that its other fields are filled too.
  const auto tap = [&] {
    typist.type(u"j");
    RN5SymbRecord& symbol = typist.info().symbols[typist.info().count - 1];
    symbol.explicitSymbol = 0;
    symbol.alternativeCount = 2;
    symbol.alternatives[1] = symbol.alternatives[0];
    symbol.alternatives[1].lower[0] = 'h';
    symbol.alternatives[1].upper[0] = 'H';
    symbol.alternatives[0].weight = 130;
    symbol.alternatives[1].weight = 120;
  };
  tap();
  // Of the two letters only "h" makes a syllable with "ao", so it wins in spite of its lower
  // weight.
  EXPECT_EQ(typist.press(u"ao"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"你好");
  RN5CPClearPartialSpell(typist.ling());
  EXPECT_EQ(typist.build(), kRn5InputNotBuildable);
  // The refusal comes from how the symbol is read; its record is still the uncertain tap.
  EXPECT_EQ(typist.info().symbols[2].explicitSymbol, 0);
}

TEST(CpTyping, AFuzzyFinalMayStandBeforeADelimiter) {
  Cdb cdb = SmallCdb();
  cdb.character(u'应', "ying1", 150).character(u'该', "gai1", 150).phrase(u"应该", 200);
  CpTypist typist(cdb.bytes());
  // Lets a typed "yin" stand for "ying". The first key string can be cut as "yin" and "gai", and
  // the tone in the third is the first, which 应 has.
  RN5CPSetMohuPairs(typist.ling(), kCpMohuInIng);
  for (const char16_t* keys : {u"yingai", u"yin'gai", u"yin\u00B1gai", u"ying'gai"}) {
    typist.write(keys);
    EXPECT_EQ(typist.at(0), u"应该") << std::string(keys, keys + std::u16string(keys).size());
  }
}

TEST(CpTyping, ATypedToneBindsWhileTheLastSyllableHasNone) {
  CpTypist typist(SmallCdb().phrase(u"时界", 250).bopomofo().bytes(), kCpBopomofo);
  typist.press(u"\u3115\u3110\u3127\u311D");
  EXPECT_EQ(typist.at(0), u"时界");
  // The fourth tone rules out 时, although its phrase came first without a tone. The last syllable
  // still has none.
  typist.write(u"\u3115\u00B4\u3110\u3127\u311D");
  EXPECT_EQ(typist.at(0), u"世界");
  EXPECT_EQ(typist.find(u"时界"), CpTypist::kNotOffered);
}

TEST(CpTyping, AnEditOfWhatWasSelectedEndsTheSelection) {
  CpTypist typist(SmallCdb().bytes());
  typist.press(u"nihao");
  typist.choose(u"你");
  // Leaves "n" alone and so cuts into the two symbols that 你 had taken. The selection can't stand,
  // and 你 is offered again by its initial.
  RN5DeleteSymbs(&typist.info(), 1, 4);
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.selected(), u"");
  EXPECT_EQ(typist.at(0), u"你");
}

TEST(CpTyping, ASelectionHasRoomFor32Characters) {
  CpTypist typist(SmallCdb().bytes());
  RN5CPSelectionHist& history = typist.ling()->history;
  typist.press(u"nihao");
  history.count = 1;
  // Stands for 31 characters that took no symbols. Of the two in 你好 only one still fits, yet all
  // the symbols count as used.
  history.items[0].length = 31;
  history.consumed[0] = 0;
  EXPECT_EQ(typist.choose(u"你好"), kRn5AllSelected);
  EXPECT_EQ(typist.selected().size(), 32u);
  EXPECT_EQ(history.items[1].source & kCpSourceMask, kCpFromSelection);
  // Gives the full selection new symbols to choose for, and the next choice is refused outright.
  typist.press(u"a");
  EXPECT_EQ(typist.choose(u"安"), kRn5InputFull);
}

TEST(CpTyping, SyncEventsAreWalked) {
  CpEngine engine(SmallCdb().bytes());
  const struct {
    const char* what;
    // An event is a type, a size and its data, and the size counts all of these, so 2 is the
    // smallest that leads on. In the container of 4 bytes, the event of size 3 starts at offset 2
    // and would end at 5, beyond its container though not beyond the data.
    std::vector<uint8_t> events;
    RN5Status status;
  } cases[] = {
      {"unknown ones are passed over", {9, 2, 10, 4, 0, 0}, kRn5Ok},
      {"a size that leads nowhere", {9, 1, 0}, kRn5OutOfRange},
      {"a size beyond the end", {9, 4, 0}, kRn5OutOfRange},
      {"cut off behind the type", {9, 2, 9}, kRn5OutOfRange},
      {"inside a container", {1, 4, 9, 3, 0}, kRn5OutOfRange},
      {"an empty container", {1, 2}, kRn5Ok},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(RN5CPSyncHandleEvents(engine.ling(), test.events.data(), static_cast<uint32_t>(test.events.size())),
              test.status)
        << test.what;
  }
  EXPECT_EQ(RN5CPSyncHandleEvents(engine.ling(), nullptr, 0), kRn5NullArgument);
}

// Whatever a byte of the file says: candidates may be poor, nothing may crash or hang.
TEST(CpTyping, ADamagedDatabaseCannotHurt) {
  const CdbNgrams model = CdbNgrams().pair(u"一", u"号", 1).triple(u".", u"一", u"号", 1);
  const std::vector<uint8_t> image = SmallCdb().ngrams(model.bytes()).bytes();
  // Keeps the number of damaged images below 1500 whatever the size; the 1 added keeps the step
  // from being zero for a small image.
  const size_t step = image.size() / 1500 + 1;
  for (size_t at = 40; at < image.size(); at += step) {
    std::vector<uint8_t> damaged = image;
    // Neither mask is zero, so the byte does change: 0xFF flips all its bits, 0x81 the highest and
    // the lowest.
    damaged[at] ^= static_cast<uint8_t>(at % 3 == 0 ? 0xFF : 0x81);
    CpTypist typist(Cdb::sealed(std::move(damaged)));
    // An image that is refused at the start has passed already.
    if (typist.status != kRn5Ok) continue;
    typist.press(u"nihaozhongguor");
    // From here on no status is checked, since each call may fail on such data. The order leads
    // through selecting, building, narrowing, listing and committing.
    RN5CPSelectPhrase(typist.ling(), 1, nullptr);
    typist.build();
    RN5CPSetActivePrefix(typist.ling(), 0);
    typist.offered();
    RN5CPSelectPhrase(typist.ling(), 0, nullptr);
    RN5CPCommitSelection(typist.ling());
  }
}

}  // namespace
