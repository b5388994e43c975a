// What is offered while nothing is typed, and what the words before do to a list.
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/state/context.h"
#include "tests/support/cdb_ngrams.h"
#include "tests/support/cp_typist.h"

namespace {

using Words = std::vector<std::u16string>;

// The two names weigh 90 and 200, so 银 stands before 安 where the names test lists them. The first
// string of the common characters is expected after text, the second at the beginning of one.
Cdb Talk() {
  return SmallCdb().punctuation(u'好', u"！，").commonCharacters(u"是人", u"你中").name(u'安', 90).name(u'银', 200);
}

// The bank, whose second character mostly sounds otherwise.
CdbNgrams Model() {
  // A lower number ranks higher: after 你好 the tests expect 银行 (4) before 世界 (9), while 国 (81) and
  // the slash aren't offered at all. A triple goes ahead of the pairs whatever its number, as 中国
  // does with 30. The triple with the full stop is the one that applies when 你好 is the first
  // commit.
  return CdbNgrams()
      .pair(u"你好", u"世界", 9)
      .pair(u"你好", u"银行", 4)
      .pair(u"你好", u"国", 81)
      .pair(u"你好", u"/", 1)
      .triple(u".", u"你好", u"中国", 30)
      .triple(u"中国", u"你好", u"西安", 3);
}

class CpNextWords : public testing::Test {
 protected:
  explicit CpNextWords(Cdb cdb = Talk().ngrams(Model().bytes())) : typist_(cdb.bytes()), buffer_(16384) {
    RN5CPUdbActivate(ling(), nullptr, buffer_.data(), static_cast<uint32_t>(buffer_.size()));
  }
  RN5CPLingInfo* ling() { return typist_.ling(); }
  // Gives the list for empty input after the given text. The symbols are cleared and the list is
  // built again, because what is offered here depends on the context alone.
  Words after(const std::u16string& text) {
    // Text from a caller goes into the context one character at a time, so 你好 arrives as two
    // entries and the model's word 你好 isn't found.
    RN5CPSetContext(ling(), reinterpret_cast<const uint16_t*>(text.data()), static_cast<uint32_t>(text.size()));
    RN5ClearAllSymbs(&typist_.info());
    typist_.build();
    return typist_.offered();
  }

  CpTypist typist_;
  std::vector<uint8_t> buffer_;
};

TEST_F(CpNextWords, AfterTextThatTheCallerGives) {
  EXPECT_EQ(after(u""), (Words{u"你", u"中"})) << "the beginning of a text";
  EXPECT_EQ(after(u"中"), (Words{u"国", u"国人", u"是", u"人"}));
  EXPECT_EQ(after(u"你好"), (Words{u"！", u"，", u"是", u"人"})) << "no words of the model, whose phrases these aren't";
  EXPECT_EQ(after(u"，"), (Words{u"是", u"人"}));
  RN5CPClearSmartPunct(ling());
  EXPECT_EQ(after(u"好"), (Words{u"是", u"人"}));
  // With punctuation already off, the common characters were all that was left after 好, so the
  // list is now empty.
  RN5CPClearCommonChar(ling());
  EXPECT_EQ(after(u"好"), Words());
}

TEST_F(CpNextWords, AfterACommit) {
  typist_.commit(u"nihao", {u"你好"});
  EXPECT_EQ(typist_.offered(), (Words{u"！", u"，", u"中国", u"银行", u"世界", u"是", u"人"}))
      << "punctuation, what follows two words, what follows one, frequent characters";
  typist_.commit(u"zhongguo", {u"中国"});
  typist_.commit(u"nihao", {u"你好"});
  // Places 0 and 1 belong to the punctuation. The context is now 中国 and 你好, which picks the other
  // triple.
  EXPECT_EQ(typist_.at(2), u"西安");

  EXPECT_EQ(typist_.choose(u"银行"), kRn5AllSelected);
  RN5CPExternalSpell spell;
  ASSERT_EQ(RN5CPGetSelection(ling(), nullptr, &spell, nullptr), kRn5Ok);
  EXPECT_EQ(std::u16string(spell.symbols, spell.symbols + spell.count), u"YinHang") << "learned as it sounds";

  RN5CPClearALM(ling());
  typist_.commit(u"nihao", {u"你好"});
  EXPECT_EQ(typist_.offered(), (Words{u"！", u"，", u"是", u"人"}));
}

// Choosing 你好 leaves the rest of the input to be converted, hence kRn5Ok and not kRn5AllSelected.
// The rest "yi" still gives 一 first, but "yinhang" gives 银行, which the model knows after 你好.
TEST_F(CpNextWords, WordsThatWereChosenRaiseWhatFollowsThem) {
  typist_.write(u"shijie");
  typist_.write(u"nihaoyi");
  EXPECT_EQ(typist_.choose(u"你好"), kRn5Ok);
  EXPECT_EQ(typist_.at(0), u"一");
  typist_.write(u"nihaoyinhang");
  EXPECT_EQ(typist_.choose(u"你好"), kRn5Ok);
  EXPECT_EQ(typist_.at(0), u"银行");
}

TEST_F(CpNextWords, NamesGoFirstWhereTheyAreWanted) {
  ASSERT_EQ(RN5CPSetNameInput(ling()), kRn5Ok);
  // The names take the place of the common characters 是 and 人, behind the phrases that 中 begins.
  EXPECT_EQ(after(u"中"), (Words{u"国", u"国人", u"银", u"安"}));
  EXPECT_EQ(typist_.write(u"yi"), kRn5Ok);
  EXPECT_EQ(typist_.at(0), u"一");
  // Names depend on this option too: once it is off they are gone, although name input is still
  // set.
  RN5CPClearCommonChar(ling());
  EXPECT_EQ(after(u"你"), Words{u"好"});
}

}  // namespace
