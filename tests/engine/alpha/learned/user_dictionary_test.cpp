// The words that the user taught: how they fade, what a full dictionary forgets, and what becomes of a damaged one.
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "tests/support/ldb_builder.h"
#include "tests/support/learner.h"

namespace {

uint32_t Bind(Learner& learner, std::vector<uint8_t>& buffer) {
  return RN5AWRUDBInit(learner.ling(), buffer.data(), static_cast<uint16_t>(buffer.size()), nullptr);
}

std::u16string Word(uint32_t number, size_t length) {
  std::u16string word(length, u'a');
  for (size_t i = 0; i < length && number != 0; ++i, number /= 26) word[i] = static_cast<char16_t>('a' + number % 26);
  return word;
}

TEST(UserDictionary, TakesABufferOfItsOwn) {
  Learner learner;
  std::vector<uint8_t> other(20480);
  RN5AWLingInfo* ling = learner.ling();
  EXPECT_EQ(RN5AWRUDBInit(ling, nullptr, 20480, nullptr), kRn5NullArgument);
  EXPECT_EQ(RN5AWRUDBInit(ling, other.data(), 0, nullptr), kRn5NullArgument);
  EXPECT_EQ(RN5AWRUDBInit(ling, other.data(), kRudbMinSize - 1, nullptr), kRn5SizeWrong);
  learner.add(u"zorblax");
  EXPECT_EQ(Bind(learner, other), kRn5AlreadyAttached);
  EXPECT_EQ(learner.add(u"quorble"), kRn5Ok) << "it is bound all the same";
  EXPECT_EQ(learner.userWords(), 1u);
  EXPECT_EQ(Bind(learner, other), kRn5Ok);
  EXPECT_TRUE(learner.has(u"quorble")) << "bound again it keeps its words";
  EXPECT_EQ(RN5AWRUDBInit(ling, nullptr, 0, nullptr), kRn5Ok);
  EXPECT_EQ(learner.add(u"zorblax"), kRn5NotAttached);
  Bind(learner, learner.words);
  EXPECT_TRUE(learner.has(u"zorblax"));
}

TEST(UserDictionary, RefusesWhatIsNoWord) {
  Learner learner;
  const std::u16string longest(64, u'x');
  const struct {
    std::u16string word;
    uint32_t status;
  } kCases[] = {
      {u"a", kRn5OutOfRange},
      {u"", kRn5OutOfRange},
      {u"two words", kRn5SymbolNotAllowed},
      {u"a\tb", kRn5SymbolNotAllowed},
      {longest + u"yy", kRn5Ok},
      {u"don't", kRn5Ok},
      {u"Grüße", kRn5Ok},
      {{u'a', 0}, kRn5SymbolNotAllowed},
  };
  for (const auto& c : kCases) EXPECT_EQ(learner.add(c.word), c.status) << std::string(c.word.begin(), c.word.end());
  EXPECT_TRUE(learner.has(longest)) << "longer words are cut";
  EXPECT_EQ(learner.userWords(), 3u);
}

TEST(UserDictionary, RaisesUsedWordsAndLetsThemFade) {
  Learner learner;
  const struct {
    uint32_t before, used, faded;
  } kCases[] = {
      {0, 64, 0},          {20, 84, 19},        {320, 384, 310}, {63950, 64000, 61952}, {64000, 64000, 62000},
      {64001, 224, 64001}, {64010, 224, 64009},
  };
  learner.add(u"word");
  for (const auto& c : kCases) {
    learner.setFrequency(u"word", c.before);
    learner.add(u"word");
    EXPECT_EQ(learner.frequency(u"word"), static_cast<int>(c.used));
    learner.setFrequency(u"word", c.before);
    _RN5AWRUDBMaintain(learner.ling(), 1000);
    EXPECT_EQ(learner.frequency(u"word"), static_cast<int>(c.faded));
  }
  learner.add(u"Word");
  EXPECT_EQ(learner.userWords(), 1u) << "at the start of a sentence it is the same word";
}

TEST(UserDictionary, ListsConfirmedWordsBothWays) {
  Learner learner;
  for (const char16_t* word : {u"abc", u"longest", u"five5", u"unsure"}) learner.add(word);
  learner.setFrequency(u"unsure", 64010);
  uint16_t word[65] = {};
  std::vector<std::u16string> listed;
  const auto next = [&](uint8_t backwards) {
    const uint32_t status = RN5AWUDBGetWord(learner.ling(), word, 64, backwards);
    if (status == kRn5Ok) listed.emplace_back(word + 1, word + 1 + word[0]);
    return status;
  };
  while (next(0) == kRn5Ok) {
  }
  EXPECT_EQ(next(1), kRn5Ok);
  EXPECT_EQ(listed, (std::vector<std::u16string>{u"abc", u"five5", u"longest", u"five5"}));
  EXPECT_EQ(learner.userWords(), 3u);
  EXPECT_EQ(RN5AWUDBOnlyReset(learner.ling()), kRn5Ok);
  EXPECT_EQ(RN5AWUDBOnlyReset(learner.ling()), kRn5NoWord);
  EXPECT_EQ(learner.userWords(), 0u);
}

// Words come and go until the ring has gone round many times. What is used stays, what was deleted is gone, and at any
// time the buffer could be stored and taken back.
TEST(UserDictionary, MakesRoomForNewWordsAndKeepsTheUsedOnes) {
  Learner learner;
  const std::vector<std::u16string> kept = {u"ab", u"used", u"sometimes", u"often-written", std::u16string(64, u'z')};
  for (const std::u16string& word : kept) {
    for (int i = 0; i < 30; ++i) learner.add(word);
  }
  std::mt19937 random(5);
  std::map<std::u16string, bool> deleted;
  for (uint32_t i = 0; i < 6000; ++i) {
    const std::u16string word = Word(i, 3 + random() % 18);
    ASSERT_EQ(learner.add(word), kRn5Ok) << i;
    ASSERT_TRUE(learner.has(word)) << i;
    deleted[word] = false;
    if (random() % 4 == 0) {
      const auto victim = std::next(deleted.begin(), static_cast<long>(random() % deleted.size()));
      learner.remove(victim->first);
      ASSERT_FALSE(learner.has(victim->first));
    }
    if (i % 100 != 0) continue;
    for (const std::u16string& used : kept) ASSERT_TRUE(learner.has(used)) << i;
    std::vector<uint8_t> stored = learner.words;
    const uint32_t words = learner.userWords();
    Bind(learner, stored);
    ASSERT_EQ(learner.userWords(), words) << "taken back whole";
    ASSERT_EQ(stored, learner.words) << "and unchanged";
    Bind(learner, learner.words);
  }
  EXPECT_GT(learner.userWords(), 200u);
}

// Most words are written once. Their length and the letters they begin with say nothing about how long ago that was.
TEST(UserDictionary, ForgetsWhatWasWrittenLongAgo) {
  Learner learner;
  std::mt19937 random(6);
  std::vector<std::u16string> written;
  for (uint32_t i = 0; i < 2000; ++i) {
    written.push_back(Word(i, 4 + random() % 12));
    ASSERT_EQ(learner.add(written.back()), kRn5Ok);
    learner.cmn().rudbData[kRudbUpdates] = 0;  // the words never live to see a thousand updates
    Bind(learner, learner.words);
  }
  const auto present = [&](const std::u16string& word) { return learner.has(word); };
  EXPECT_TRUE(std::all_of(written.end() - 250, written.end(), present));
  EXPECT_TRUE(std::none_of(written.begin(), written.end() - 500, present));
}

// A full dictionary has many words that were written twice or more, be it from a time when new ones were rare.
TEST(UserDictionary, KeepsNewWordsBesideThoseWrittenOften) {
  constexpr size_t kWeek = 70;  // ten new words a day
  for (uint32_t usesBefore : {0, 5, 100}) {
    Learner learner;
    std::mt19937 random(7);
    uint32_t count = 0;
    const auto newWord = [&] { return Word(count++, 4 + random() % 12); };
    for (uint32_t i = 0; i < 350; ++i) {
      const std::u16string word = newWord();
      for (uint32_t use = 0; use < usesBefore; ++use) learner.add(word);
    }
    std::vector<std::u16string> once;
    std::vector<std::u16string> often;
    while (once.size() < 1000) {
      once.push_back(newWord());
      if (once.size() % 3 == 0) often.push_back(newWord());
      learner.add(once.back());  // chosen
      learner.add(once.back());  // and left standing
      for (size_t age = 1; age <= often.size() && age <= 64; age *= 2) learner.add(often[often.size() - age]);
      const auto lately = once.size() < kWeek ? once.begin() : once.end() - kWeek;
      ASSERT_TRUE(std::all_of(lately, once.end(), [&](const std::u16string& word) { return learner.has(word); }))
          << once.size() << " words after those written " << usesBefore << " times";
    }
  }
}

// Words of one's own that come back every two weeks or so, beside ten new ones a day.
TEST(UserDictionary, KeepsWordsThatComeBackBesideNewOnes) {
  Learner learner;
  std::mt19937 random(8);
  std::vector<std::u16string> own;
  for (uint32_t i = 0; i < 250; ++i) own.push_back(Word(i, 4 + random() % 6));
  uint32_t missing = 0;
  for (uint32_t i = 0; i < 4000; ++i) {
    const std::u16string newWord = Word(1000 + i, 4 + random() % 6);
    const std::u16string& first = own[random() % own.size()];
    const std::u16string& second = own[random() % own.size()];
    if (i > 1000) missing += !learner.has(first) + !learner.has(second);
    for (const std::u16string& word : {newWord, first, second}) {
      learner.add(word);
      learner.add(word);
    }
  }
  EXPECT_LT(missing, 6u) << "of 6000";
}

TEST(UserDictionary, ForgetsWordsThatArePassedOver) {
  Learner learner(Ldb().words({"the", "to"}).bytes());
  RN5AWSetUDBDelayedReorder(learner.ling(), 1, 1);
  learner.write("zorb");
  RN5AWSelLstSelWord(learner.ling(), 0, 0);
  EXPECT_EQ(learner.frequency(u"zorb"), 64010) << "used once, not confirmed";
  learner.add(u"Quorb");
  learner.setFrequency(u"Quorb", 64010);
  for (int left = 9; left >= 0; --left) {
    learner.write("quorb");
    ASSERT_GE(learner.find("Quorb"), 0);
    RN5AWSelLstSelWord(learner.ling(), 0, 0);
    EXPECT_EQ(learner.frequency(u"Quorb"), left > 0 ? 64000 + left : -1);
  }
  EXPECT_EQ(learner.frequency(u"zorb"), 64010) << "not in sight";
}

// Every byte of the head and of the records takes other values, with the checksum made to fit, so that nothing but the
// checks of the structure stands in the way.
TEST(UserDictionary, SurvivesDamage) {
  Learner learner(Ldb().words({"the", "to"}).bytes());
  for (const char16_t* word : {u"abc", u"four", u"sixsix", u"a-rather-long-word"}) learner.add(word);
  _RN5AWRUDBAddLanguageWord(learner.ling(), Units(u"the"), 3, 100, 9);
  const std::vector<uint8_t> sound = learner.words;
  uint32_t kept = 0;
  for (size_t at = 2; at < sound.size(); at += at < 80 ? 1 : 37) {
    for (uint32_t value : {0x00, 0x01, 0x20, 0x40, 0x80, 0x81, 0x9F, 0xA0, 0xBF, 0xC0, 0xFF}) {
      std::vector<uint8_t> damaged = sound;
      damaged[at] = static_cast<uint8_t>(value);
      learner.cmn().rudbData = damaged.data();
      WordRing ring = UserDictionary(learner.ling());
      if (ring.isSound()) ring.seal();
      Bind(learner, damaged);
      kept += learner.userWords() != 0;
      learner.write("a");
      ASSERT_EQ(learner.add(u"new-word"), kRn5Ok) << at;
      ASSERT_TRUE(learner.has(u"new-word")) << at;
      learner.remove(u"abc");
    }
  }
  EXPECT_GT(kept, 100u) << "most damage leaves the words";
  std::vector<uint8_t> unsealed = sound;
  unsealed[2] ^= 1;
  Bind(learner, unsealed);
  EXPECT_EQ(learner.userWords(), 0u) << "the checksum is another one";

  Bind(learner, learner.words = sound);
  WordRing ring = UserDictionary(learner.ling());
  ring.setField(kRudbUserWords, 77);
  ring.setField(kRudbFreeBytes, 1);
  ring.seal();
  Bind(learner, learner.words);
  EXPECT_EQ(learner.words, sound) << "wrong counts are counted again";
}

}  // namespace
