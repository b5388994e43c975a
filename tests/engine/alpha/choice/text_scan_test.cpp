// New words and slips in a text that is already written.
#include "engine/alpha/choice/text_scan.h"

#include <gtest/gtest.h>

#include "tests/support/ldb_builder.h"
#include "tests/support/learner.h"
#include "tests/support/store_typist.h"

namespace {

Learner Writer() { return Learner(Ldb().words({"the", "to", "i", "met", "hello", "world", "there"}).bytes()); }

uint32_t Learn(Learner& learner, const std::u16string& text, uint32_t start, uint32_t end) {
  return RN5AWScanBufForCustomWords(learner.ling(), Units(text), Learner::Length(text), start, end, 0, 0);
}

TEST(TextScan, LearnsNewWordsBetweenTwoPlaces) {
  Learner learner = Writer();
  const std::u16string text =
      u"Before i met Zorblax ;-) there www.zorb.example 12:30 " + std::u16string(70, u'q') + u" quorble behind";
  EXPECT_EQ(Learn(learner, text, 3, Learner::Length(text) - 2), kRn5Ok);
  EXPECT_EQ(learner.frequency(u"Zorblax"), 64010);
  EXPECT_EQ(learner.frequency(u"quorble"), 64010);
  for (const char16_t* other : {u"Before", u"there", u"www.zorb.example", u"12:30", u"behind"}) {
    EXPECT_LT(learner.frequency(other), 0);
  }
  EXPECT_EQ(Learn(learner, text, 9, 8), kRn5OutOfRange);
  EXPECT_EQ(Learn(learner, text, 5000, 6000), kRn5OutOfRange);
  RN5AWRUDBInit(learner.ling(), nullptr, 0, nullptr);
  EXPECT_EQ(Learn(learner, text, 0, 10), kRn5NothingLearns);
}

TEST(TextScan, LearnsIntoAStore) {
  StoreTypist typist(Ldb().words({"we", "met"}).bytes());
  const std::u16string text = u"we met Zorblax";
  EXPECT_EQ(RN5AWScanBufForCustomWords(typist.ling(), Units(text), 14, 0, 14, 0, 1), kRn5Ok);
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, 1u);
}

TEST(TextScan, FindsSlips) {
  Learner learner = Writer();
  const std::u16string text = u"Hello 2024 teh wrold";
  const uint16_t* next = Units(text);
  uint32_t left = Learner::Length(text);
  std::vector<std::string> found;
  for (;;) {
    uint8_t count = 0;
    const RN5AWCandWord* correction = nullptr;
    const uint16_t* start = nullptr;
    uint32_t length = 0;
    if (RN5AWScanBufForNextSpellCorrection(learner.ling(), next, left, &count, &correction, &start, &length) != 0)
      break;
    EXPECT_GT(count, 1);
    found.push_back(std::string(start, start + length) + " for " +
                    std::string(correction->symbols, correction->symbols + correction->wordLen));
    left -= static_cast<uint32_t>(start + length - next);
    next = start + length;
  }
  EXPECT_EQ(found, (std::vector<std::string>{"teh for the", "wrold for world"}));
  EXPECT_EQ(learner.info().count, 0);
}

}  // namespace
