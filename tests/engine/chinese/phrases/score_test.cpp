// What a phrase and a word are worth without a spelling to compare them with.
#include "engine/chinese/phrases/score.h"

#include <gtest/gtest.h>

namespace {

TEST(PhraseScores, OfPhrases) {
  const struct {
    const char* what;
    int32_t frequency;
    uint32_t exponent;
    bool fromDictionary;
    uint32_t weight, length, reference, priority;
    uint16_t score;
  } cases[] = {
      {"as many characters as asked for", 100, 3, false, 0, 2, 2, 3, 100 + (4096 << 3)},
      {"one more", 100, 3, false, 0, 3, 2, 3, 100 + 2048},
      {"fewer", 100, 3, false, 0, 1, 2, 3, 100},
      {"learned", 100, 0, true, 0, 2, 2, 3, 100 + 224 + 4096},
      {"first database", 100, 0, false, 0, 2, 0, 1, 140},
      {"last database", 101, 0, false, 0, 2, 0, 5, 60},
      {"a character is the same in all", 100, 0, false, 0, 1, 0, 1, 100},
      {"after a context", 100, 0, false, 2, 3, 5, 3, 100 + 512 - 384},
      {"never below nothing", 1, 0, false, 1, 6, 0, 3, 0},
      {"nor above everything", 60000, 3, false, 0, 1, 1, 3, 65535},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(RN5_CP_ScorePhrase(test.frequency, test.exponent, test.fromDictionary, test.weight, test.length,
                                 test.reference, test.priority),
              test.score)
        << test.what;
  }
}

TEST(PhraseScores, OfWords) {
  const struct {
    const char* what;
    RN5CPWordMatch match;
    bool severalLetters;
    uint16_t score;
  } cases[] = {
      {"the whole input", {5, 5, 5, 5, 0, false}, false, 20480 + 100 - 6144},
      {"on a keypad", {5, 5, 5, 5, 0, false}, true, 16384 + 100 - 6144},
      {"its first segment", {5, 5, 5, 9, 0, false}, false, 13568 + 100 - 6144},
      {"a longer word", {6, 5, 5, 5, 0, true}, false, 20480 + 100 - 6144 - 4096},
      {"a corrected key", {5, 5, 5, 5, 1, false}, false, 20480 + 100 - 6144 - 4096},
      {"nothing to speak for it", {5, 3, 4, 9, 0, false}, false, 0},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(RN5_CP_ScoreWord(100, 0, 3, test.match, test.severalLetters), test.score) << test.what;
  }
  // The 44 is added before the priority scales the sum: 14480 times 140 percent is 20272.
  EXPECT_EQ(RN5_CP_ScoreWord(100, 44, 1, cases[0].match, false), (20480 + 100 - 6144 + 44) * 140 / 100);
}

}  // namespace
