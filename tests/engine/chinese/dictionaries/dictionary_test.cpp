// The dictionaries of a user and of a maker: what they learn, offer, list and forget.
#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <random>

#include "engine/alpha/records/list_state.h"
#include "engine/alpha/setup/system.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/sources/trace.h"
#include "engine/chinese/state/sel_list.h"
#include "tests/support/cp_dictionary.h"
#include "tests/support/cp_typist.h"

namespace {

using Words = std::vector<std::u16string>;
using Entry = std::map<std::u16string, std::string>;

class CpDictionary : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_EQ(RN5CPUdbActivate(ling(), nullptr, user_.data(), kCpMinDictionary), kRn5Ok);
    ASSERT_EQ(RN5CPMdbActivate(ling(), nullptr, maker_.data(), kCpMinDictionary), kRn5Ok);
  }
  RN5CPLingInfo* ling() { return typist_.ling(); }
  Entry user() { return Entries(ling(), ling()->udb); }
  Entry maker() { return Entries(ling(), ling()->mdb); }
  RN5Status add(const std::u16string& text, const std::u16string& spelling = u"") {
    const RN5CPPhrase phrase = Phrase(text);
    const RN5CPExternalSpell spell = ExternalSpell(spelling);
    return RN5CPUdbAddPhrase(ling(), &phrase, &spell, false);
  }
  RN5Status addToMaker(const std::u16string& text, bool force) {
    const RN5CPPhrase phrase = Phrase(text);
    return RN5CPMdbAddPhrase(ling(), &phrase, nullptr, force);
  }
  RN5Status remove(const std::u16string& text) {
    const RN5CPPhrase phrase = Phrase(text);
    return RN5CPUdbDeletePhrase(ling(), &phrase);
  }

  static Cdb Database() {
    Cdb cdb = SmallCdb().bopomofo().doublePinyin();
    return cdb.cangjie(u'你', "ONF").cangjie(u'好', "VND").cangjie(u'号', "RMVS");
  }

  CpTypist typist_{Database().bytes()};
  DictionaryBuffer user_ = DictionaryBuffer(kCpMinDictionary);
  DictionaryBuffer maker_ = DictionaryBuffer(kCpMinDictionary);
};

TEST_F(CpDictionary, TakesOverWhatItIsGiven) {
  const struct {
    const char* what;
    std::vector<uint8_t> database;
    uint32_t number;
    RN5Status user, maker;
  } cases[] = {
      {"the same", Database().bytes(), 225, kRn5Ok, kRn5Ok},
      {"ids of another kind", SmallCdb().bytes(), 225, kRn5UserDictionaryMismatch, kRn5MakerDictionaryMismatch},
      {"another language", SmallCdb(224).bopomofo().bytes(), 224, kRn5DictionaryLanguage, kRn5DictionaryLanguage},
  };
  Use(typist_, u"泥号");
  const DictionaryBuffer kept = user_;
  for (const auto& test : cases) {
    DictionaryBuffer buffer = kept;
    CpEngine next(test.database, test.number);
    EXPECT_EQ(RN5CPUdbActivate(next.ling(), nullptr, buffer.data(), kCpMinDictionary), test.user) << test.what;
    EXPECT_EQ(next.ling()->udb.buffer != nullptr, test.user == kRn5Ok) << test.what;
    EXPECT_EQ(RN5CPMdbActivate(next.ling(), nullptr, buffer.data(), kCpMinDictionary), test.maker) << test.what;
    EXPECT_EQ(buffer, kept) << test.what;
  }
  // A new database looks at what is attached.
  typist_.give(0, SmallCdb().bytes());
  EXPECT_EQ(RN5CPLdbInit(ling(), 225, CpEngine::Read), kRn5UserDictionaryMismatch);
  EXPECT_EQ(ling()->udb.buffer, nullptr);
  EXPECT_EQ(user_, kept);
}

TEST_F(CpDictionary, StartsEmpty) {
  EXPECT_EQ(RN5CPUdbActivate(ling(), nullptr, user_.data(), kCpMinDictionary - 1), kRn5SizeWrong);
  EXPECT_EQ(HeadOf(ling()->udb).updateCounter, 1u);
  EXPECT_EQ(HeadOf(ling()->udb).threshold, 64);
  EXPECT_EQ(HeadOf(ling()->udb).freeBytes, 8000);
  EXPECT_EQ(HeadOf(ling()->udb).zoneStarts[43], 43 * (8000 / 44));
  CpEngine pinyin(SmallCdb().bytes());
  DictionaryBuffer buffer(kCpMinDictionary, 0xAA);
  ASSERT_EQ(RN5CPUdbActivate(pinyin.ling(), nullptr, buffer.data(), kCpMinDictionary), kRn5Ok);
  EXPECT_EQ(HeadOf(pinyin.ling()->udb).zoneStarts[36], 26 * (8000 / 33)) << "pinyin has 26 initials";

  Use(typist_, u"泥号");
  EXPECT_EQ(RN5CPUdbReset(ling()), kRn5Ok);
  EXPECT_TRUE(user().empty());
  EXPECT_TRUE(RN5_CP_DictionariesChanged(ling()));
  EXPECT_EQ(RN5CPUdbActivate(ling(), nullptr, nullptr, 0), kRn5NotAttached);
  EXPECT_EQ(RN5CPUdbReset(ling()), kRn5NotAttached);
  EXPECT_FALSE(Use(typist_, u"泥号"));
}

TEST_F(CpDictionary, UseMakesFrequent) {
  const uint32_t before = RN5_CP_UdbUpdateCounter(ling()->udb);
  EXPECT_TRUE(Use(typist_, u"泥号"));
  EXPECT_TRUE(Use(typist_, u"泥"));
  EXPECT_TRUE(Use(typist_, u"世界"));
  EXPECT_TRUE(Use(typist_, u"西人", kCpSentence));
  EXPECT_EQ(user(), (Entry{{u"泥号", "A60"}, {u"泥", "R64"}, {u"世界", "R64"}, {u"西人", "A30"}}));
  EXPECT_EQ(RN5_CP_UdbUpdateCounter(ling()->udb), before + 4);

  EXPECT_TRUE(Use(typist_, u"泥号"));
  EXPECT_EQ(EntryOf(typist_, u"泥号"), "A82");
  EXPECT_TRUE(Use(typist_, u"泥号", kCpFromUserAdded, 70));
  EXPECT_EQ(EntryOf(typist_, u"泥号"), "U82");
  EXPECT_TRUE(Use(typist_, u"泥号", kCpSentence, 0xFFFF));
  EXPECT_EQ(EntryOf(typist_, u"泥号"), "U8191");
  EXPECT_EQ(RN5_CP_UdbUpdateCounter(ling()->udb), before + 4) << "the same phrases as before";

  EXPECT_TRUE(Use(typist_, std::u16string(16, u'人')));
  EXPECT_FALSE(Use(typist_, std::u16string(17, u'人')));
  EXPECT_FALSE(Use(typist_, u"泥龘"));
  EXPECT_FALSE(Use(typist_, u"西人", kCpBilingual));
}

// One of 4096.
std::u16string PhraseOf(uint32_t i) {
  constexpr std::u16string_view kChars = u"你泥好号一是时世界中国银人西安先";
  return {kChars[i & 15], kChars[i >> 4 & 15], kChars[i >> 8 & 15]};
}

// Every other one of the phrases is in the database, too. Each is written once.
TEST(CpDictionaryAge, ForgetsWhatWasWrittenLongAgo) {
  std::vector<std::u16string> written;
  Cdb cdb = SmallCdb();
  for (uint32_t i = 0; i < 3000; ++i) {
    written.push_back(PhraseOf(i));
    if (i % 2 != 0) cdb.phrase(written.back(), 100);
  }
  CpEngine engine(cdb.bytes());
  DictionaryBuffer buffer(kCpMinDictionary);
  RN5CPUdbActivate(engine.ling(), nullptr, buffer.data(), kCpMinDictionary);
  for (const std::u16string& phrase : written) {
    ASSERT_TRUE(Use(engine, phrase));
    buffer[offsetof(RN5CPDictionaryHead, useCounter)] = 0;  // no process lives to see a thousand uses
  }
  const Entry entries = Entries(engine.ling(), engine.ling()->udb);
  const auto thereAmong = [&](uint32_t youngest, uint32_t oldest) {
    uint32_t count = 0;
    for (uint32_t age = youngest; age <= oldest; age += 2) count += entries.count(written[written.size() - age]) != 0;
    return count;
  };
  EXPECT_EQ(thereAmong(2, 700), 350u) << "the user's alone";
  EXPECT_EQ(thereAmong(1, 249), 125u) << "the database's, too";
  EXPECT_EQ(thereAmong(1302, 3000), 0u);
  EXPECT_EQ(thereAmong(1201, 2999), 0u);
}

// What the database has, too, makes way for somebody who now writes phrases of his own.
TEST(CpDictionaryAge, LeavesNoRoomToWhatIsNotUsed) {
  constexpr uint32_t kKnown = 1000;
  constexpr uint32_t kOwn = 2000;
  Cdb cdb = SmallCdb();
  for (uint32_t i = 0; i < kKnown; ++i) cdb.phrase(PhraseOf(i), 100);
  CpEngine engine(cdb.bytes());
  DictionaryBuffer buffer(kCpMinDictionary);
  RN5CPUdbActivate(engine.ling(), nullptr, buffer.data(), kCpMinDictionary);
  for (uint32_t i = 0; i < kKnown + kOwn; ++i) ASSERT_TRUE(Use(engine, PhraseOf(i)));
  const Entry entries = Entries(engine.ling(), engine.ling()->udb);
  for (uint32_t age = 1; age <= 750; ++age) ASSERT_EQ(entries.count(PhraseOf(kKnown + kOwn - age)), 1u) << age;
}

// An added phrase that is never used fades like the others, but it isn't the first to go.
TEST(CpDictionaryAge, KeepsAddedPhrasesLongerThanThoseWrittenOnce) {
  constexpr uint32_t kOnce = 600;
  CpEngine engine(SmallCdb().bytes());
  DictionaryBuffer buffer(kCpMinDictionary);
  RN5CPUdbActivate(engine.ling(), nullptr, buffer.data(), kCpMinDictionary);
  Use(engine, PhraseOf(kOnce), kCpFromUserAdded);
  for (uint32_t i = 0; i < kOnce; ++i) Use(engine, PhraseOf(i));
  for (uint32_t i = 0; i < 100'000; ++i) Use(engine, u"世界");
  for (uint32_t i = 1; i <= 300; ++i) Use(engine, PhraseOf(kOnce + i));
  const Entry entries = Entries(engine.ling(), engine.ling()->udb);
  EXPECT_LT(entries.size(), kOnce + 300) << "some made way";
  EXPECT_EQ(entries.count(PhraseOf(kOnce)), 1u);
}

// Ten new phrases a day, beside few or many of the database's, and beside the user's own that are written again.
TEST(CpDictionaryAge, KeepsNewPhrasesBesideThoseWrittenOften) {
  constexpr size_t kWeek = 70;
  const std::u16string chars = u"你泥好号一是时世界中国银人西安先";
  std::mt19937 random(8);
  Cdb cdb = SmallCdb();
  std::vector<std::u16string> known;
  std::vector<std::u16string> own;
  for (uint32_t i = 0; i < 4096; ++i) {
    const std::u16string phrase = {chars[i & 15], chars[i >> 4 & 15], chars[i >> 8 & 15]};
    (i % 2 != 0 ? known : own).push_back(phrase);
    if (i % 2 != 0) cdb.phrase(phrase, 100);
  }
  // The first ones most often.
  const auto anyOf = [&](size_t count) { return static_cast<size_t>(std::pow(count, random() / 4294967296.0)) - 1; };
  for (uint32_t knownUses : {10, 30}) {
    CpEngine engine(cdb.bytes());
    DictionaryBuffer buffer(kCpMinDictionary);
    RN5CPUdbActivate(engine.ling(), nullptr, buffer.data(), kCpMinDictionary);
    for (size_t last = 0; last < 1000; ++last) {
      Use(engine, own[last]);
      for (uint32_t i = 0; i < knownUses; ++i) Use(engine, known[anyOf(known.size())]);
      for (uint32_t i = 0; i < 3; ++i) Use(engine, own[last - anyOf(last + 1)]);
      if (last % 10 != 9) continue;
      const auto isThere = [entries = Entries(engine.ling(), engine.ling()->udb)](const std::u16string& phrase) {
        return entries.count(phrase) != 0;
      };
      const auto end = own.begin() + static_cast<std::ptrdiff_t>(last) + 1;
      ASSERT_TRUE(std::all_of(end - std::min<std::ptrdiff_t>(last + 1, kWeek), end, isThere))
          << last << " " << knownUses;
    }
  }
}

TEST_F(CpDictionary, AddsWithASpelling) {
  const struct {
    uint32_t mode;
    std::u16string text, spelling;
    RN5Status status;
  } cases[] = {
      {kCpPinyin, u"好行", u"HaoHang", kRn5Ok},
      {kCpPinyin, u"好行", u"Hao'Xing", kRn5Ok},
      {kCpPinyin, u"西安", u"", kRn5Ok},
      {kCpPinyin, u"好行", u"haoXing", kRn5OutOfRange},
      {kCpPinyin, u"好行", u"Hao.Xing", kRn5OutOfRange},
      {kCpPinyin, u"好行", u"HaoXing'", kRn5OutOfRange},
      {kCpPinyin, u"好行", u"HaoXingA", kRn5OutOfRange},
      {kCpPinyin, u"好行", u"HaoNi", kRn5OutOfRange},
      {kCpPinyin, u"好龘", u"", kRn5OutOfRange},
      {kCpPinyin, u"", u"", kRn5OutOfRange},
      {kCpPinyin, std::u16string(17, u'人'), u"", kRn5OutOfRange},
      {kCpBopomofo, u"人好", u"\xF216\x3123\xB2\xF20F\x3120", kRn5Ok},
      {kCpDoublePinyin, u"中好", u"\xF249\xF265\xF238\xF254", kRn5Ok},
      {kCpDoublePinyin, u"中好", u"\xF249\xF265\xF238", kRn5OutOfRange},
      {kCpCangjie, u"好号", u"", kRn5Ok},
      {kCpCangjie, u"好号", u"HaoHao", kRn5OutOfRange},
  };
  for (const auto& test : cases) {
    ASSERT_EQ(RN5CPSetInputMode(ling(), test.mode), kRn5Ok);
    EXPECT_EQ(add(test.text, test.spelling), test.status)
        << std::string(test.spelling.begin(), test.spelling.end()) << " " << test.text.size();
  }
  const Entry expected = {
      {u"好行", "U400U400"}, {u"西安", "R64"}, {u"人好", "U400"}, {u"中好", "U400"}, {u"好号", "U400"}};
  EXPECT_EQ(user(), expected);
  EXPECT_EQ(remove(u"好行"), kRn5Ok);
  EXPECT_EQ(remove(u"好行"), kRn5NothingDeleted);
  EXPECT_EQ(remove(u"龘"), kRn5NothingDeleted);
  EXPECT_EQ(user().count(u"好行"), 0u) << "in both readings";
  EXPECT_EQ(user().size(), 4u);
}

TEST_F(CpDictionary, TheMakersTakesWhatIsNewUntilItIsFull) {
  EXPECT_EQ(addToMaker(u"世界", false), kRn5PhraseNotAdded);
  EXPECT_EQ(addToMaker(u"世界", true), kRn5Ok);
  EXPECT_EQ(addToMaker(u"泥号", false), kRn5Ok);
  EXPECT_EQ(addToMaker(u"泥号", false), kRn5Ok);
  EXPECT_EQ(maker(), (Entry{{u"世界", "R60"}, {u"泥号", "U60"}}));

  const std::u16string chars = u"你泥好号一是时世界中国银人西安先";
  RN5Status status = kRn5Ok;
  size_t added = 2;
  for (uint32_t i = 0; status == kRn5Ok; ++i) {
    std::u16string text(12, u'人');
    for (uint32_t digit = 0; digit < 3; ++digit) text[digit] = chars[i >> (4 * digit) & 15];
    status = addToMaker(text, false);
    added += status == kRn5Ok;
  }
  EXPECT_EQ(status, kRn5DictionaryFull);
  EXPECT_EQ(maker().size(), added) << "nothing made way";
  EXPECT_TRUE(RN5_CP_IsSoundDictionary(ling()->mdb));
  EXPECT_EQ(RN5CPMdbReset(ling()), kRn5Ok);
  EXPECT_TRUE(maker().empty());
}

TEST(CpDictionarySpelling, SoundsThatPeopleSpellInTwoWays) {
  CpEngine engine(SmallCdb().character(u'略', "lve4", 99).character(u'略', "lue4", 90).bytes());
  DictionaryBuffer buffer(kCpMinDictionary);
  RN5CPUdbActivate(engine.ling(), nullptr, buffer.data(), kCpMinDictionary);
  const RN5CPPhrase phrase = Phrase(u"略人略");
  EXPECT_EQ(RN5CPUdbAddPhrase(engine.ling(), &phrase, nullptr, false), kRn5Ok);
  EXPECT_EQ(EntryOf(engine, u"略人略").size(), 13u) << "once as added, three times as learned";
  EXPECT_EQ(RN5CPUdbDeletePhrase(engine.ling(), &phrase), kRn5Ok);
  EXPECT_EQ(EntryOf(engine, u"略人略"), "");
}

TEST_F(CpDictionary, ListsWhatTheUserTaught) {
  add(u"西人", u"XiRen");
  Use(typist_, u"泥号");
  Use(typist_, u"世界");
  const auto at = [&](uint32_t kinds, uint32_t index) {
    RN5CPPhrase phrase = {};
    RN5CPExternalSpell spell = {};
    const RN5Status status = RN5CPUdbGetPhrase(ling(), kinds, index, &phrase, &spell);
    return std::u16string(phrase.chars, phrase.chars + phrase.count) +
           std::u16string(spell.symbols, spell.symbols + spell.count) + static_cast<char16_t>('0' + status);
  };
  uint32_t count = 0;
  EXPECT_EQ(RN5CPUdbGetPhraseCount(ling(), kCpLearned | kCpUserAdded, &count), kRn5Ok);
  EXPECT_EQ(count, 2u);
  EXPECT_EQ(RN5CPUdbGetPhraseCount(ling(), 0, &count), kRn5OutOfRange);
  EXPECT_EQ(at(3, 0), u"泥号NiHao0");
  EXPECT_EQ(at(3, 1), u"西人XiRen0");
  EXPECT_EQ(at(3, 2), u"7");
  EXPECT_EQ(at(kCpUserAdded, 0), u"西人XiRen0");
  Use(typist_, u"人世");
  EXPECT_EQ(at(3, 2), std::u16string(u"人世RenShi") + static_cast<char16_t>('0' + kRn5DictionaryChanged));
  EXPECT_EQ(at(3, 2), u"人世RenShi0");
  RN5CPSetInputMode(ling(), kCpDoublePinyin);
  EXPECT_EQ(at(kCpUserAdded, 0),
            u"西人\xF246\xF25A\xF241\xF257"
            u"0");
  RN5CPSetInputMode(ling(), kCpCangjie);
  EXPECT_EQ(at(3, 0), u"7") << "phrases by stroke are others";
}

// Whoever lists them asks for one after the other, and now and then some come and go in between.
TEST_F(CpDictionary, ListsPhrasesThatChangeMeanwhile) {
  const std::u16string chars = u"你泥好号一是时世界中国银人西安先";
  std::mt19937 random(3);
  uint32_t index = 0;
  for (int step = 0; step < 3000; ++step) {
    const std::u16string phrase = {chars[random() % 16], chars[random() % 16], chars[random() % 16]};
    if (step < 100 || step % 20 == 0) Use(typist_, phrase, random() % 4 == 0 ? kCpFromUserAdded : kCpSentence);
    if (step % 30 == 0) remove(phrase);
    for (uint32_t kinds : {kCpUserAdded | kCpLearned, uint32_t{kCpLearned}}) {
      Words expected;
      for (uint32_t zone = 0; zone < kCpPhoneticZones; ++zone) {
        RN5CPDictionaryZone phrases(ling()->udb, zone);
        for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
          constexpr uint32_t kKinds[] = {0, kCpLearned, kCpUserAdded};
          if ((kinds & kKinds[entry.type]) == 0) continue;
          uint16_t text[kCpMaxDictPhrase];
          RN5_CP_IdsToChars(ling(), 0, entry.ids, entry.count, false, text);
          expected.emplace_back(text, text + entry.count);
        }
      }
      uint32_t count = 0;
      RN5CPUdbGetPhraseCount(ling(), kinds, &count);
      ASSERT_EQ(count, expected.size()) << step;
      RN5CPPhrase listed = {};
      RN5CPUdbGetPhrase(ling(), kinds, index, &listed, nullptr);
      ASSERT_EQ(std::u16string(listed.chars, listed.chars + listed.count), index < count ? expected[index] : u"")
          << step;
    }
    index = index > 100 ? random() % 100 : index + 1;
  }
}

TEST_F(CpDictionary, OffersWhatItLearned) {
  const auto offered = [&](const std::u16string& keys, const std::u16string& text) {
    typist_.write(keys);
    uint32_t source = 0;
    RN5CPPhrase phrase;
    const uint32_t index = typist_.find(text);
    return RN5CPGetPhrase(ling(), index, &phrase, nullptr, &source) == kRn5Ok ? source : 0;
  };
  for (uint32_t mode : {kCpPinyin, kCpBopomofo, kCpDoublePinyin}) {
    RN5CPSetInputMode(ling(), mode);
    const std::u16string keys = mode == kCpPinyin     ? u"nihao"
                                : mode == kCpBopomofo ? u"\x310B\x3127\x310F\x3120"
                                                      : u"\xF23D\xF25A\xF238\xF254";
    EXPECT_EQ(offered(keys, u"泥号"), 0u);
    Use(typist_, u"泥号");
    EXPECT_EQ(offered(keys, u"泥号"), kCpFromSelection) << mode;
    EXPECT_EQ(remove(u"泥号"), kRn5Ok);
    EXPECT_EQ(offered(keys, u"泥号"), 0u);
  }
  RN5CPSetInputMode(ling(), kCpPinyin);
  add(u"泥号人");
  EXPECT_EQ(offered(u"nihaoren", u"泥号人"), kCpFromUserAdded);
  EXPECT_EQ(offered(u"nihao", u"泥号人"), kCpFromUserPartial) << "goes on behind what was typed";
  EXPECT_EQ(offered(u"nihaoshi", u"泥号人"), 0u) << "but not when something else was typed there";
  EXPECT_EQ(offered(u"nhr", u"泥号人"), kCpFromUserAdded);

  addToMaker(u"泥好", false);
  Use(typist_, u"泥号", kCpSentence, 4000);
  EXPECT_EQ(offered(u"nihao", u"泥好"), kCpFromMaker);
  const uint32_t usual = typist_.find(u"泥好");
  EXPECT_EQ(RN5CPMdbSetPriority(ling(), 1), kRn5Ok);
  EXPECT_EQ(offered(u"nihao", u"泥好"), kCpFromMaker);
  EXPECT_LT(typist_.find(u"泥好"), usual);
}

TEST_F(CpDictionary, GoesOnBehindAContext) {
  Use(typist_, u"泥号人世");
  Use(typist_, u"泥号西");
  Use(typist_, u"泥号");
  RN5CPSelListOf<10> list;
  RN5_CP_InitSelList(&list);
  RN5CPPhraseFilter filter;
  const RN5CPPhrase context = Phrase(u"泥号");
  ASSERT_EQ(RN5_CP_UniPhraseToFilter(ling(), 0, context.chars, 2, false, &filter), 2u);
  filter.contextLength = 2;
  RN5_CP_GetUdbPhrases(ling(), &ling()->udb, &filter, nullptr, nullptr, nullptr, &list);
  ASSERT_EQ(list.count, 2);
  std::set<std::u16string> found;
  for (uint32_t i = 0; i < 2; ++i) {
    const RN5CPSelItem& item = SelItemAt(&list, i);
    found.insert(std::u16string(item.chars, item.chars + item.length));
    EXPECT_EQ(item.source, kCpFromUserPartial);
  }
  EXPECT_EQ(found, (std::set<std::u16string>{u"人世", u"西"}));
}

TEST_F(CpDictionary, KeepsPhrasesBySoundAndByStroke) {
  ling()->slots[0]->tables.stroke = 1;
  EXPECT_EQ(add(u"好号", u"HaoHao"), kRn5Ok);
  EXPECT_EQ(user(), (Entry{{u"好号", "U400"}, {u"/好号", "U400"}}));
  EXPECT_EQ(add(u"好泥"), kRn5OutOfRange) << "has no strokes";
  EXPECT_EQ(remove(u"好号"), kRn5Ok);
  EXPECT_TRUE(user().empty());
}

TEST_F(CpDictionary, KeepsCharactersByStroke) {
  ling()->slots[0]->stroke.ordinaryIds = 14;  // two to a zone
  RN5CPSetInputMode(ling(), kCpCangjie);
  for (const char16_t* text : {u"号", u"好", u"好号", u"号"}) {
    const RN5CPPhrase phrase = Phrase(text);
    uint16_t ids[kCpMaxPhrase];
    ASSERT_TRUE(RN5_CP_CharsToStrokeIds(ling(), 0, phrase.chars, phrase.count, ids));
    EXPECT_TRUE(RN5_CP_UdbUsePhrase(ling(), &ling()->udb, ids, phrase.count, kCpStrokeIds, kCpFromDatabase, 0, false));
  }
  EXPECT_EQ(user(), (Entry{{u"/号", "R86"}, {u"/好", "R64"}, {u"/好号", "R64"}}));

  RN5CPCangjieCandidate candidates[] = {{0, 0, 65535}, {1, 1, 65535}, {2, 2, 65535}};  // 你, 号, 好 by code point
  _RN5_CP_CangjieMergeUdb(ling(), candidates, 3);
  EXPECT_EQ(candidates[0].score, 65535);
  EXPECT_EQ(candidates[1].score, 86);
  EXPECT_EQ(candidates[2].score, 64);

  // Searches for the same keys go through ascending ids, and go on where the last one stood.
  RN5CPSelListOf<10> list;
  RN5CPPhraseFilter filter = {};
  filter.length = filter.strokeIds = filter.positions[0].count = 1;
  for (uint16_t id : {1, 2, 1, 0, 2}) {
    RN5_CP_InitSelList(&list);
    filter.positions[0].ranges[0] = {id, static_cast<uint16_t>(id + 1), static_cast<uint16_t>(id + 1)};
    RN5_CP_GetUdbPhrases(ling(), &ling()->udb, &filter, nullptr, nullptr, nullptr, &list);
    ASSERT_EQ(list.count, id == 0 ? 0 : 1) << id;
    if (id == 0) continue;
    EXPECT_EQ(SelItemAt(&list, 0).chars[0], id == 1 ? u'号' : u'好');
  }
  EXPECT_EQ(remove(u"号"), kRn5Ok);
  EXPECT_EQ(user().size(), 2u);
}

TEST_F(CpDictionary, OffersItsSpellingsToTraces) {
  const auto alpha = std::make_unique<RN5AWLingInfo>();
  const auto common = std::make_unique<RN5AWLingCmnInfo>();
  alpha->lingCmnInfo = common.get();
  common->wordSymbInfo = &typist_.info();
  const auto words = [&](uint32_t request, uint32_t length, uint32_t most) {
    std::string all;
    RN5AWCandWord word;
    for (uint32_t index = 0;
         RN5_CP_Trace_MDBCallback(alpha.get(), request, length, most, word.symbols, &word, &index) == 0;) {
      all += std::string(word.symbols, word.symbols + word.wordLen) + " ";
    }
    return all;
  };
  Use(typist_, u"泥号");
  Use(typist_, u"人世国");
  Use(typist_, u"你好");
  RN5CPSetInputMode(ling(), kCpPinyin);
  EXPECT_EQ(words(2, 1, 64), "NH NiHao RSG RenShiGuo ");
  EXPECT_EQ(words(2, 3, 5), "NiHao RSG ");
  EXPECT_EQ(words(1, 5, 64), "NiHao ");
}

TEST_F(CpDictionary, FollowsOtherDevices) {
  const auto handle = [&](const std::vector<uint8_t>& events) {
    return RN5CPSyncHandleEvents(ling(), events.data(), static_cast<uint32_t>(events.size()));
  };
  const auto added = [](uint32_t number, const std::u16string& text, const std::string& codes) {
    ByteWriter out;
    out.u8(60).u8(static_cast<uint32_t>(12 + 2 * text.size() + codes.size())).be16(0).be16(number).be16(1).be16(0);
    out.u8(static_cast<uint32_t>(text.size())).u8(static_cast<uint32_t>(codes.size())).be16s(text).text(codes);
    return out.take();
  };
  RN5CPSetInputMode(ling(), kCpPinyin);
  // In a container, with an event for somebody else in front.
  std::vector<uint8_t> events = added(225, u"好行", "HaoHang");
  events.insert(events.begin(), {1, static_cast<uint8_t>(events.size() + 4), 40, 2});
  EXPECT_EQ(handle(events), kRn5Ok);
  EXPECT_EQ(maker(), (Entry{{u"好行", "U60"}}));
  EXPECT_EQ(handle(added(224, u"人好", "")), kRn5DatabaseNumber);
  EXPECT_EQ(handle(added(225, std::u16string(17, u'人'), "")), kRn5SizeWrong);
  EXPECT_EQ(handle(added(225, u"人好", "RenNi")), kRn5OutOfRange);
  EXPECT_EQ(handle({60, 12, 0, 0, 0, 225, 0, 0, 0, 0, 9, 9}), kRn5EventFieldLimit);
  EXPECT_EQ(handle({42, 4, 0, 224}), kRn5DatabaseNumber);
  EXPECT_EQ(handle({43, 5, 0, 0, 0}), kRn5EventSize);
  EXPECT_EQ(maker().size(), 1u);
  for (const std::vector<uint8_t>& reset : {std::vector<uint8_t>{41, 4, 0, 9}, std::vector<uint8_t>{42, 4, 0, 225},
                                            std::vector<uint8_t>{43, 6, 0, 0, 0, 225}}) {
    addToMaker(u"泥好", false);
    EXPECT_EQ(handle(reset), kRn5Ok);
    EXPECT_TRUE(maker().empty());
  }
}

}  // namespace
