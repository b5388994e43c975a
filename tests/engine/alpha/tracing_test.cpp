// Words that are drawn instead of typed.
#include <gtest/gtest.h>

#include "engine/alpha/choice/word_history.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/tracing.h"

namespace {

TEST(Tracing, TheWordThatWasDrawnComesFirst) {
  EnglishTracer tracer(
      Ldb().words({"the", "that", "to", "too", "this", "hello", "help", "hero", "don't", "down"}).bytes());
  Finger finger(PhoneKeys(), 0.15, 3);
  for (const char* word : {"hello", "help", "this", "that", "don't", "down", "to"}) {
    ASSERT_EQ(tracer.draw(finger.draw(word)), kRn5Ok) << word;
    EXPECT_EQ(tracer.at(0), word);
  }
  EXPECT_NE(tracer.find("too"), -1);
}

// What was drawn comes back as it was, and can be gone on with.
TEST(Tracing, ADrawnWordIsTakenBackWithItsPath) {
  EnglishTracer tracer(Ldb().words({"hello", "help", "hero"}).bytes());
  ASSERT_EQ(tracer.draw(Finger(PhoneKeys(), 0, 1).draw("hello")), kRn5Ok);
  const uint32_t symbols = tracer.info().count;
  ASSERT_EQ(RN5AWSelLstSelWord(tracer.ling(), static_cast<uint32_t>(tracer.find("hello")), 0), kRn5Ok);
  RN5ClearAllSymbs(&tracer.info());
  tracer.build();
  const std::u16string word = u"hello";
  uint8_t found = 0;
  ASSERT_EQ(RN5AWReselectWord(tracer.ling(), tracer.kdb(), Units(word), 5, &tracer.count, &tracer.defaultIndex, nullptr,
                              &found),
            kRn5Ok);
  EXPECT_EQ(found, 1);
  EXPECT_EQ(tracer.info().count, symbols);
  EXPECT_NE(tracer.info().symbols[0].trace, 0);
  EXPECT_EQ(tracer.chosen(), "hello");
}

}  // namespace
