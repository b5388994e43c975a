// Checks a text against a store that knows how its writer goes on.
#include "engine/alpha/choice/smart_editor.h"

#include <gtest/gtest.h>

#include "engine/alpha/database/image.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/ngram_model.h"
#include "tests/support/store_typist.h"

namespace {

// A language model that knows one pair, so that there is one.
std::vector<uint8_t> Database() {
  const auto model = [](uint32_t at) { return NgramModel(at, 6, {{{{u"the"}, 255, {{1, 200}}}}}); };
  return Ldb().words({"the", "horse", "house", "went", "to", "we"}).module(kLdbNgramModel, model).bytes();
}

class SmartEditor : public testing::Test {
 protected:
  // A slip between two words: the engine takes the more frequent one. Only then it gets to know its writer.
  SmartEditor() {
    typist.write("hoese");
    EXPECT_EQ(typist.chosen(), "horse");
    EXPECT_EQ(RN5AWSelLstSelWord(typist.ling(), typist.defaultIndex, 0), kRn5Ok);
    for (int i = 0; i < 30; ++i) typist.read(u"we went to the house");
  }

  uint32_t check(const std::u16string& checked) {
    text = checked;
    return RN5AWSmartEditorCheckText(typist.ling(), units(), static_cast<uint32_t>(text.size()), 0);
  }
  uint32_t next() {
    return RN5AWSmartEditorFindNextError(typist.ling(), typist.kdb(), &start, &length, &candidates, &confidence,
                                         &replaced);
  }
  const uint16_t* units() { return Units(text); }

  StoreTypist typist{Database()};
  std::u16string text;
  uint32_t start = 0;
  uint32_t length = 0;
  uint32_t candidates = 0;
  uint32_t confidence = 0;
  uint8_t replaced = 0;
};

TEST_F(SmartEditor, ProposesWhatTheWriterUsuallyWrites) {
  ASSERT_FALSE(_RN5AWLdbLmUnavailable(typist.ling()));
  RN5AWCandWord word;
  EXPECT_EQ(next(), kRn5NotInitialised);
  ASSERT_EQ(check(u"we went to the house"), kRn5Ok);
  EXPECT_EQ(next(), kRn5IndexPastEnd);
  ASSERT_EQ(check(u"horse"), kRn5Ok);
  EXPECT_EQ(next(), kRn5IndexPastEnd) << "a slip that was corrected is none";

  ASSERT_EQ(check(u"we went to the horse"), kRn5Ok);
  ASSERT_EQ(next(), kRn5Ok);
  EXPECT_EQ(text.substr(start, length), u"horse");
  EXPECT_EQ(replaced, 1);
  EXPECT_GT(confidence, 0u);
  ASSERT_EQ(RN5AWSmartEditorSelListGetWord(typist.ling(), 0, &word), kRn5Ok);
  EXPECT_EQ(std::string(word.symbols, word.symbols + word.wordLen), "house");
  EXPECT_EQ(RN5AWSmartEditorSelListGetWord(typist.ling(), candidates, &word), kRn5IndexPastEnd);
  EXPECT_EQ(next(), kRn5IndexPastEnd);

  uint8_t defaultIndex = 0;
  uint8_t best = 0;
  ASSERT_EQ(RN5AWSmartReselect(typist.ling(), typist.kdb(), units(), static_cast<uint32_t>(text.size()), start, length,
                               &defaultIndex, &best),
            kRn5Ok);
  EXPECT_EQ(typist.at(best), "house");
}

TEST_F(SmartEditor, LeavesATextAloneWithoutAModel) {
  RN5AWDLMInit(typist.ling(), nullptr, 0);
  ASSERT_EQ(check(u"we went to the horse"), kRn5Ok);
  EXPECT_EQ(next(), kRn5IndexPastEnd);
}

TEST(SmartEditorWithoutADatabase, SaysSo) {
  AwEngine engine(std::vector<uint8_t>{});
  const uint16_t text[] = {'a'};
  EXPECT_EQ(RN5AWSmartEditorCheckText(engine.ling(), text, 1, 0), kRn5DatabaseNotReady);
}

}  // namespace
