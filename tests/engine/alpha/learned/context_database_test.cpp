// The words before the cursor, and the log of what the user wrote.
#include "engine/alpha/learned/context_database.h"

#include <gtest/gtest.h>

#include "engine/alpha/learned/context_log.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/learner.h"

namespace {

void Fill(Learner& learner, const std::u16string& text) {
  EXPECT_EQ(RN5AWFillContextBuffer(learner.ling(), Units(text), Learner::Length(text)), kRn5Ok);
}

// Newest first, with a space behind each.
std::u16string Context(Learner& learner) {
  std::u16string all;
  for (const RN5AWContextWord& word : learner.cmn().context.words) {
    if (word.length != 0) all += std::u16string(word.symbols, word.symbols + word.length) + u' ';
  }
  return all;
}

// The end of the log.
std::u16string Logged(Learner& learner, uint32_t symbols) {
  const ContextLog log(learner.ling());
  std::u16string text;
  for (uint32_t back = symbols; back > 0; --back) text += static_cast<char16_t>(log.before(back));
  return text;
}

TEST(ContextDatabase, CutsTheLastWordsOffAText) {
  const std::u16string long64(64, u'x');
  const struct {
    std::u16string text, words;
  } kCases[] = {
      {u"", u""},
      {u"one two three", u"three two one "},
      {u"one two ", u"two one "},
      {u"one two  ", u""},
      {u"one\n", u""},
      {u"one\ntwo three", u"three two "},
      {u"one  two three", u"three two "},
      {u"1 2 3 4 5 6 7 8", u"8 7 6 5 4 3 "},
      {u"one " + long64, long64 + u" one "},
      {u"one " + long64 + u"x two", u"two "},
  };
  Learner learner;
  for (const auto& c : kCases) {
    Fill(learner, c.text);
    EXPECT_EQ(Context(learner), c.words) << std::string(c.text.begin(), c.text.end());
  }
  Fill(learner, std::u16string(1000, u'.') + u" end");
  EXPECT_EQ(learner.cmn().context.textLength, kAwContextText);
  EXPECT_EQ(RN5AWFillContextBuffer(learner.ling(), nullptr, 1), kRn5NullArgument);
}

TEST(ContextDatabase, OffersTheWordThatFollowedBefore) {
  Learner learner(Ldb().words({"the", "to", "good", "morning", "more", "most", "money", "evening"}).bytes());
  EXPECT_LT(learner.find("morning"), 0);
  for (const char* word : {"good", "evening", "more", "good", "morning", "good"}) {
    ASSERT_TRUE(learner.writeAndChoose(word)) << word;
  }
  EXPECT_GE(learner.find("morning"), 0) << "before anything is typed";
  EXPECT_GE(learner.find("evening"), 0);
  EXPECT_LT(learner.find("more"), 0);
  Fill(learner, u"nothing of the kind ");
  learner.build();
  EXPECT_LT(learner.find("morning"), 0);
  Fill(learner, u"Good ");
  learner.build();
  EXPECT_GE(learner.find("morning"), 0) << "in any case";
  Fill(learner, u"nothing of the kind ");
  EXPECT_EQ(RN5AWNoteWordDone(learner.ling(), Units(u"good "), 5, 5), kRn5Ok);
  learner.build();
  EXPECT_GE(learner.find("morning"), 0) << "also with the space written";

  learner.add(u"morning");
  learner.remove(u"Morning");
  Fill(learner, u"good ");
  learner.build();
  EXPECT_LT(learner.find("morning"), 0) << "a deleted word is gone from here, too";
}

TEST(ContextDatabase, DoesNotKeepCapsLock) {
  Learner learner(Ldb().words({"we", "will", "meet", "in", "Paris", "Will", "well"}).bytes());
  RN5SetCapsLock(&learner.info());
  for (const char* word : {"WE", "WILL", "MEET", "IN", "PARIS", "WE"}) {
    std::string keys = word;
    for (char& key : keys) key = static_cast<char>(key + 'a' - 'A');
    learner.write(keys);
    ASSERT_TRUE(learner.choose(word)) << word;
  }
  EXPECT_EQ(learner.at(0), "WILL") << "as long as it is on";
  RN5SetUnShift(&learner.info());
  learner.build();
  EXPECT_EQ(learner.at(0), "will");
  learner.writeAndChoose("in");
  EXPECT_EQ(learner.at(0), "Paris");
}

TEST(ContextDatabase, GoesRound) {
  Learner learner;
  const uint32_t size = ContextLog(learner.ling()).size();
  Fill(learner, u"somewhat-longer-words here");
  for (uint32_t i = 0; i < 3 * size / 10; ++i) {
    Fill(learner, i % 2 ? u"alpha beta" : u"gamma delta-epsilon");
    ASSERT_EQ(Logged(learner, 13), i % 2 ? u"  alpha beta " : u"elta-epsilon ") << i;
  }
  // Nothing but whole words is left anywhere, also where the newest word was written over an old one.
  const ContextLog log(learner.ling());
  uint16_t word[64];
  for (uint32_t back = 0; back < size;) {
    const uint32_t length = log.wordBefore(back, word);
    const std::u16string text(word, word + length);
    const bool whole =
        text.empty() || text == u"alpha" || text == u"beta" || text == u"gamma" || text == u"delta-epsilon";
    EXPECT_TRUE(whole) << std::string(text.begin(), text.end());
    back += length + 1;
  }
}

TEST(ContextDatabase, TakesAStoredBufferBack) {
  Learner learner;
  Fill(learner, u"alpha beta");
  std::vector<uint8_t> stored = learner.context;
  const auto bind = [&](uint32_t size) {
    return RN5AWCDBInit(learner.ling(), stored.data(), static_cast<uint16_t>(size), nullptr);
  };
  EXPECT_EQ(bind(kCdbMinSize - 2), kRn5SizeWrong);
  EXPECT_EQ(bind(kCdbMinSize + 1), kRn5SizeWrong);
  EXPECT_EQ(bind(0), kRn5NullArgument);
  EXPECT_EQ(bind(kCdbMinSize), kRn5AlreadyAttached);
  EXPECT_EQ(Logged(learner, 12), u"alpha beta  ");
  stored[5] = 0xFF;  // would write behind the end
  EXPECT_EQ(bind(kCdbMinSize), kRn5Ok);
  EXPECT_EQ(Logged(learner, 14), u"  alpha beta  ") << "emptied, but the context still holds";
  EXPECT_EQ(RN5AWCDBInit(learner.ling(), nullptr, 0, nullptr), kRn5Ok);
  EXPECT_EQ(RN5AWCDBReset(learner.ling()), kRn5NoContextDatabase);
  Fill(learner, u"without a log");
}

}  // namespace
