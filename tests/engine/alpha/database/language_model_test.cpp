// Which words follow which, by the model that a database brings.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/search/next_words.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/ngram_model.h"

namespace {

using Image = std::vector<uint8_t>;

constexpr float kOne = 4294967296.0f;

enum Word : uint32_t { kThe, kCat, kSat, kDog, kEnd, kOn, kWords };
Ldb Words() { return Ldb().words({"the", "cat", "sat", "dog", ".", "on"}); }

Image WithModel() {
  return Words()
      .module(5,
              [](uint32_t at) {
                return NgramModel(at, kWords,
                                  {{{{u"the"}, 223, {{kCat, 191}, {kDog, 223}}},
                                    {{u"cat"}, 255, {{kSat, 255}}},
                                    {{u"Dog"}, 255, {{kOn, 255}}},
                                    {{u"."}, 255, {{kThe, 255}}}},
                                   {{{u"the", u"on"}, 255, {{kCat, 255}}}}});
              })
      .bytes();
}

void SetContext(AwEngine& engine, const std::vector<std::u16string>& newestFirst) {
  for (uint32_t i = 0; i < kAwContextWords; ++i) {
    RN5AWContextWord& word = engine.cmn().context.words[i];
    word = {};
    if (i >= newestFirst.size()) continue;
    word.length = static_cast<uint16_t>(newestFirst[i].size());
    std::copy(newestFirst[i].begin(), newestFirst[i].end(), word.symbols);
  }
}

std::vector<std::u16string> Predict(AwEngine& engine) {
  _RN5AWSelLstClear(engine.ling());
  engine.cmn().build.maxCompletionLength = kAwMaxWord;
  _RN5AWLdbPredictNextWords(engine.ling(), 9, 0);
  std::vector<const RN5AWCandWord*> words;
  for (uint32_t i = 0; i < engine.cmn().selList->count; ++i) words.push_back(&engine.cmn().selList->records[i]);
  std::sort(words.begin(), words.end(), [](auto* a, auto* b) { return a->contextOrder > b->contextOrder; });
  std::vector<std::u16string> texts;
  for (const RN5AWCandWord* word : words) texts.emplace_back(word->symbols, word->symbols + word->wordLen);
  return texts;
}

TEST(DatabaseLanguageModel, PredictsWhatFollowsTheContext) {
  AwEngine engine(WithModel());
  ASSERT_EQ(engine.status, kRn5Ok);
  using Texts = std::vector<std::u16string>;
  SetContext(engine, {u"cat"});
  EXPECT_EQ(Predict(engine), Texts{u"sat"});
  SetContext(engine, {u"the", u"on"});
  EXPECT_EQ(Predict(engine), (Texts{u"cat", u"dog"})) << "the longer context first";
  SetContext(engine, {u"The"});
  EXPECT_EQ(Predict(engine), (Texts{u"cat", u"dog"})) << "a capital begins a sentence";
  SetContext(engine, {u"Dog"});
  EXPECT_EQ(Predict(engine), Texts{u"on"}) << "or is meant, as in a name";
  SetContext(engine, {});
  EXPECT_EQ(Predict(engine), Texts{u"the"}) << "as at the start of a sentence";
  SetContext(engine, {u"qwerty"});
  EXPECT_EQ(Predict(engine), Texts{});
  engine.cmn().options.contextBasedPrediction = 0;
  SetContext(engine, {u"cat"});
  EXPECT_EQ(Predict(engine), Texts{});
}

TEST(DatabaseLanguageModel, TagsTheWordsOfASearch) {
  AwEngine engine(WithModel());
  SetContext(engine, {u"the", u"on"});
  _RN5AWLdbPredictNextWords(engine.ling(), 9, 1);
  EXPECT_EQ(engine.cmn().selList->count, 0u);
  const uint8_t kTags[] = {0, 4, 0, 3, 0, 0};
  for (uint32_t word = 0; word < 6; ++word) EXPECT_EQ(_RN5AWLmTagWord(engine.ling(), word), kTags[word]) << word;
}

TEST(DatabaseLanguageModel, SplitsUnknownWordsAtTheirPunctuation) {
  AwEngine engine(WithModel());
  SetContext(engine, {u"qwerty.cat", u"12", u"on"});
  ASSERT_EQ(_RN5AWLmPrepareContext(engine.ling(), 9, nullptr), kRn5Ok);
  const RN5AWLmContextWord* words = engine.cmn().ldb.lm.context;
  EXPECT_EQ(words[0].index, kCat + 1u);
  EXPECT_EQ(words[1].index, kLdbUnknownWord);
  EXPECT_EQ(std::u16string(words[1].symbols, words[1].symbols + words[1].length), u"<UNK>");
}

TEST(DatabaseLanguageModel, WeighsPairsOfWords) {
  struct Case {
    uint32_t first, second;
    float probability;
    uint8_t order;
  };
  const auto check = [](AwEngine& engine, std::initializer_list<Case> cases) {
    for (const Case& c : cases) {
      float probability = -1;
      uint8_t order = 9;
      const uint32_t found =
          _RN5AWLdbIsLMEntriesByIndex(engine.ling(), 9, nullptr, c.first, c.second, &probability, &order);
      EXPECT_EQ(found, c.probability > 0) << c.first << " " << c.second;
      EXPECT_FLOAT_EQ(probability, c.probability) << c.first << " " << c.second;
      EXPECT_EQ(order, c.order);
    }
  };
  AwEngine plain(Words().bytes());
  check(plain, {{0, 0, kOne, 0}, {1, 1, kOne / 4, 0}, {kLdbUnknownWord, 0, 0, 0}, {0, 6, 0, 0}});

  AwEngine model(WithModel());
  const float e = 2.7182817f;
  check(model,
        {{kThe, kCat, kOne / e / e, 2}, {kThe, kDog, kOne / e, 2}, {kCat, kSat, kOne / 2, 2}, {kDog, kCat, 0, 0}});
}

TEST(DatabaseLanguageModel, WeighsAWordByTwoWordsBeforeIt) {
  const auto model = [](uint32_t at) {
    return NgramModel(at, kWords,
                      {{{{u"the"}, 255, {{kCat, 191}}}},
                       {{{u"the", u"on"}, 255, {{kCat, 223}}}},
                       {{{u"the", u"on", u"sat"}, 255, {{kCat, 255}}}}});
  };
  AwEngine engine(Words().module(5, model).bytes());
  SetContext(engine, {u"the", u"on", u"sat"});
  ASSERT_EQ(_RN5AWLmPrepareContext(engine.ling(), 9, nullptr), kRn5Ok);
  uint8_t order = 0;
  EXPECT_FLOAT_EQ(LmWordProbability(engine.ling(), kCat, 0, &order), kOne / 2.7182817f);
  EXPECT_EQ(order, 3);
}

TEST(DatabaseLanguageModel, SurvivesDamage) {
  const Image image = WithModel();
  AwEngine engine(image);
  for (size_t at = 700; at < image.size(); ++at) {
    Image damaged = image;
    damaged[at] ^= 0xFF;
    engine.give(9, at % 2 ? damaged : Image(image.begin(), image.begin() + static_cast<ptrdiff_t>(at)));
    if (RN5AWLdbSetLanguage(engine.ling(), 9, 0) != kRn5Ok) continue;
    SetContext(engine, {u"the", u"on"});
    Predict(engine);
  }
}

TEST(DatabaseLanguageModel, RefusesModelsItDoesNotKnow) {
  struct {
    uint8_t type;
    Image content;
    uint32_t status;
  } kCases[] = {
      {3, {3, 0}, 14}, {3, {2, 0}, 14}, {3, {1, 0}, 0}, {5, {2, 0}, 14}, {8, {2}, 14}, {8, {1}, 22}, {7, {9}, 0},
  };
  for (const auto& c : kCases) {
    AwEngine engine(Words().module(c.type, c.content).bytes());
    EXPECT_EQ(engine.status, c.status) << int{c.type} << " " << int{c.content[0]};
    // Without prediction from the context nobody reads the model.
    RN5AWClearContextBasedPrediction(engine.ling());
    EXPECT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 0), c.type == 8 ? c.status : kRn5Ok);
  }
}

}  // namespace
