// Shortcuts: the user's own, and those that a language database brings.
#include "engine/alpha/learned/substitutions.h"

#include <gtest/gtest.h>

#include "tests/support/ldb_builder.h"
#include "tests/support/learner.h"

namespace {

using Entries = std::vector<std::pair<std::u16string, std::u16string>>;

std::vector<uint8_t> Database(const Entries& entries) {
  ByteWriter list;
  list.u8(1).u8(0).be16(static_cast<uint32_t>(entries.size()));
  for (const auto& [shortcut, substitution] : entries) {
    list.u8(static_cast<uint32_t>(shortcut.size())).be16s(shortcut);
    list.u8(static_cast<uint32_t>(substitution.size())).be16s(substitution);
  }
  return Ldb().words({"the", "to", "i", "an", "and", "today", "tech"}).module(2, list.take()).bytes();
}

uint32_t Add(Learner& learner, const std::u16string& shortcut, const std::u16string& substitution) {
  return RN5AWASDBAddEntry(learner.ling(), Units(shortcut), Units(substitution), Learner::Length(shortcut),
                           Learner::Length(substitution));
}
uint32_t Delete(Learner& learner, const std::u16string& shortcut) {
  return RN5AWASDBDeleteEntry(learner.ling(), Units(shortcut), Learner::Length(shortcut));
}
std::u16string Find(Learner& learner, const std::u16string& shortcut) {
  uint16_t text[64];
  uint16_t length = 0;
  const uint32_t status =
      RN5AWASDBFindEntry(learner.ling(), Units(shortcut), Learner::Length(shortcut), text, 64, &length);
  return status == kRn5Ok ? std::u16string(text, text + length) : u"";
}
uint32_t Count(Learner& learner) {
  uint16_t count = 0;
  EXPECT_EQ(RN5AWASDBGetEntryCount(learner.ling(), &count), kRn5Ok);
  return count;
}
uint32_t Bind(Learner& learner, std::vector<uint8_t>& buffer) {
  return RN5AWASDBInit(learner.ling(), buffer.data(), static_cast<uint16_t>(buffer.size()), nullptr);
}

TEST(Substitutions, AreOfferedForWhatIsTyped) {
  Learner learner(Database({{u"teh", u"the"}, {u"tmw", u"see you tomorrow"}}));
  ASSERT_EQ(Add(learner, u"omw", u"on my way"), kRn5Ok);
  EXPECT_EQ(learner.write("omw").chosen(), "on my way");
  EXPECT_EQ(learner.write("tmw").chosen(), "see you tomorrow");
  learner.write("teh");
  EXPECT_EQ(learner.chosen(), "the");
  EXPECT_LT(learner.find("the"), learner.find("tech")) << "the word keeps its frequency";
  ASSERT_EQ(Delete(learner, u"TMW"), kRn5Ok) << "in any case";
  EXPECT_LT(learner.write("tmw").find("see you tomorrow"), 0);
  ASSERT_EQ(Delete(learner, u"omw"), kRn5Ok);
  EXPECT_LT(learner.write("omw").find("on my way"), 0);

  RN5ClearAllSymbs(&learner.info());
  RN5AWClearExpandAutoSubstitutions(learner.ling());
  Add(learner, u"brb", u"be right back");
  learner.write("brb");
  const RN5AWCandWord* word = nullptr;
  RN5AWSelLstGetWord(learner.ling(), &word, learner.defaultIndex);
  EXPECT_EQ(std::u16string(word->substSymbols, word->substSymbols + word->substLen), u"be right back");
}

TEST(Substitutions, LeaveForetoldWordsAsTheyAre) {
  Learner learner(Database({{u"teh", u"the"}, {u"tech", u"technical"}}));
  for (const char* word : {"and", "the", "tech", "and"}) ASSERT_TRUE(learner.writeAndChoose(word)) << word;
  EXPECT_EQ(learner.write("teh").chosen(), "the");
  ASSERT_TRUE(learner.choose("the"));
  EXPECT_EQ(learner.at(0), "tech");
}

TEST(Substitutions, RefuseWhatTheyCantKeep) {
  Learner learner(Database({}));
  const std::u16string long64(64, u'a');
  const struct {
    std::u16string shortcut, substitution;
    uint32_t status;
  } kCases[] = {
      {long64, long64, kRn5Ok},
      {u"omw", u"on my way", kRn5Ok},
      {u"OMW", u"x", kRn5ShortcutPresent},
      {u"", u"x", kRn5OutOfRange},
      {long64 + u"a", u"x", kRn5OutOfRange},
      {u"x", u"", kRn5OutOfRange},
      {u"x", long64 + u"a", kRn5OutOfRange},
      {u"a b", u"x", kRn5SymbolNotAllowed},
      {u"x", {u'x', 0}, kRn5SymbolNotAllowed},
  };
  for (const auto& c : kCases) {
    EXPECT_EQ(Add(learner, c.shortcut, c.substitution), c.status)
        << c.shortcut.size() << " for " << c.substitution.size();
  }
  RN5AWClearUserDefinedAutoSubstitution(learner.ling());
  EXPECT_EQ(Add(learner, u"off", u"x"), kRn5SubstitutionsOff);
  RN5AWSetUserDefinedAutoSubstitution(learner.ling());

  uint32_t status = kRn5Ok;
  uint32_t added = 2;
  for (; status == kRn5Ok; ++added)
    status = Add(learner, u"n" + std::u16string(1, static_cast<char16_t>(0x4E00 + added)), long64);
  EXPECT_EQ(status, kRn5SubstitutionsFull);
  EXPECT_EQ(Count(learner), added - 1);
  EXPECT_GT(added, 60u) << "the whole ring is used, whatever the length of the shortcuts";
  EXPECT_EQ(Find(learner, u"omw"), u"on my way");
}

TEST(Substitutions, OfTheDatabaseCanBeTakenOut) {
  Entries entries;
  for (char16_t i = 0; i < 300; ++i) entries.push_back({{u'x', static_cast<char16_t>(0x4E00 + i)}, u"text"});
  Learner learner(Database(entries));
  EXPECT_EQ(Count(learner), 300u);
  EXPECT_EQ(Delete(learner, entries[10].first), kRn5Ok);
  EXPECT_EQ(Delete(learner, entries[10].first), kRn5NoWord) << "twice";
  EXPECT_EQ(Delete(learner, entries[255].first), kRn5Ok);
  EXPECT_EQ(Delete(learner, entries[256].first), kRn5NoWord) << "the buffer has no place to remember that";
  EXPECT_EQ(Find(learner, entries[10].first), u"");
  EXPECT_EQ(Find(learner, entries[256].first), u"text");

  Learner next(Database(entries));
  EXPECT_EQ(Bind(next, learner.shortcuts), kRn5AlreadyAttached);
  EXPECT_EQ(Find(next, entries[10].first), u"") << "stored with the buffer";
  EXPECT_EQ(Count(next), 298u);
}

TEST(Substitutions, AreListedBothWays) {
  Learner learner(Database({{u"brb", u"be right back"}, {u"teh", u"the"}}));
  Add(learner, u"omw", u"on my way");
  Add(learner, u"brb", u"big red box");  // in place of the database's
  uint16_t shortcut[64];
  uint16_t text[64];
  uint16_t length = 0;
  uint16_t textLength = 0;
  std::vector<std::u16string> listed;
  const auto next = [&](uint8_t backwards) {
    const uint32_t status = RN5AWASDBGetEntry(learner.ling(), shortcut, 64, &length, text, 64, &textLength, backwards);
    if (status == kRn5Ok) listed.emplace_back(text, text + textLength);
    return status;
  };
  while (next(0) == kRn5Ok) {
  }
  EXPECT_EQ(next(1), kRn5Ok);
  EXPECT_EQ(next(1), kRn5Ok);
  EXPECT_EQ(next(1), kRn5NoWord);
  EXPECT_EQ(listed, (std::vector<std::u16string>{u"on my way", u"big red box", u"the", u"big red box", u"on my way"}));
}

TEST(Substitutions, SurviveDamage) {
  Learner learner(Database({{u"teh", u"the"}}));
  Add(learner, u"omw", u"on my way");
  Add(learner, u"brb", u"be right back");
  std::vector<uint8_t> sound = learner.shortcuts;
  for (size_t at = 0; at < sound.size(); at += at < 80 || (at >= 472 && at < 480) ? 1 : 29) {
    for (uint32_t flip : {0x01, 0x10, 0x80, 0xFF}) {
      std::vector<uint8_t> damaged = sound;
      damaged[at] = static_cast<uint8_t>(damaged[at] ^ flip);
      // With a checksum that fits: adding what the byte changed is all it takes.
      const uint32_t change = (damaged[at] - sound[at]) << (at < 32 && at % 2 ? 8 : 0);
      const uint32_t checksum = (sound[2] | sound[3] << 8) + change;
      if (at >= 4) damaged[2] = static_cast<uint8_t>(checksum), damaged[3] = static_cast<uint8_t>(checksum >> 8);
      Bind(learner, damaged);
      learner.write("omw");
      Delete(learner, u"brb");
      ASSERT_EQ(Add(learner, u"new", u"entry"), kRn5Ok) << at;
      ASSERT_EQ(Find(learner, u"new"), u"entry") << at;
    }
  }
  Bind(learner, sound);
  EXPECT_EQ(Count(learner), 3u);
}

}  // namespace
