// One character from ink to candidates, through the engine's calls.
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "tests/support/drawn_character.h"
#include "tests/support/hwr_image.h"
#include "tests/support/khw_trainer.h"
#include "tests/support/wt_trainer.h"

namespace {

const std::vector<DrawnCharacter> kCharacters = {
    {u'^', {{{200, 600}, {500, 200}, {800, 600}}}},
    {u'一', {{{100, 500}, {900, 490}}}},
    {u'十', {{{100, 330}, {900, 330}}, {{500, 100}, {500, 900}}}},
    {u'口', {{{200, 200}, {200, 800}}, {{200, 200}, {800, 200}, {800, 800}}, {{200, 800}, {800, 800}}}},
    {u'人', {{{500, 100}, {450, 500}, {100, 900}}, {{480, 400}, {900, 900}}}},
};

class CharacterDriver : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    std::mt19937 random(7);
    WTTrainer trainer(16, 4);
    for (const DrawnCharacter& c : kCharacters) {
      for (int i = 0; i < 12; ++i) trainer.add(c.code, Draw(c, random));
    }
    model_ = trainer.train().bytes();
  }

  void open(uint16_t language, uint16_t range, std::vector<uint8_t> lookAlikes = {}) {
    ASSERT_EQ(engine_.load(HwrImage(language).section(1, model_).section(2, lookAlikes).bytes()), kHwrOk);
    ASSERT_EQ(HwrSetRange(range, engine_.block()), kHwrOk);
    ASSERT_EQ(HwrSetRect(1000, 1000, 100, engine_.block()), kHwrOk);
  }
  std::u16string read(Ink ink, uint16_t count = 10) {
    uint16_t result[251] = {};
    status_ = HwrRecogChar(ink.data(), static_cast<uint16_t>(ink.pairs()), engine_.block(), result, count, nullptr, 0);
    std::u16string codes;
    for (const uint16_t* at = result; *at; at += 2) codes += at[1] == 0xFFFF ? static_cast<char16_t>(*at) : u'?';
    return codes;
  }
  static Ink drawn(char16_t code) {
    std::mt19937 random(3);
    for (const DrawnCharacter& c : kCharacters) {
      if (c.code == code) return Draw(c, random, 0.5);
    }
    return {};
  }

  static std::vector<uint8_t> model_;
  HwrEngine engine_{1965328};
  int16_t status_ = -1;
};
std::vector<uint8_t> CharacterDriver::model_;

TEST_F(CharacterDriver, ReadsInEveryLanguageThatUsesTheRecogniser) {
  for (uint16_t language : {0, 1, 2, 3, 83, 84, 85}) {
    for (uint16_t range : {0x0200, 0xFFFF}) {  // Chinese characters, and all that there is
      open(language, range);
      for (char16_t code : {u'一', u'十', u'口', u'人'}) {
        if (code == u'一' && range == 0xFFFF) continue;  // may be a space
        const std::u16string codes = read(drawn(code));
        EXPECT_EQ(codes.substr(0, 1), std::u16string(1, code)) << language << ", range " << range;
      }
    }
  }
}

TEST_F(CharacterDriver, AFingerMayRest) {
  // It trembles, and a quick screen sends that.
  const auto rest = [](int x, int y) {
    Ink ink;
    for (int i = 0; i < 120; ++i) ink.point(x + i % 3, y + i / 2 % 3);
    return ink;
  };
  open(0, 0x0200);
  Ink person = Ink().line(35, 7, 31, 35).line(31, 35, 7, 63).add(rest(7, 63)).up();
  person.line(33, 28, 63, 63).add(rest(63, 63)).up().end();
  EXPECT_EQ(read(person)[0], u'人');

  open(0, 0xFFFF);
  EXPECT_EQ(read(rest(300, 300).up().end()), read(Ink().point(300, 300).up().end()));
}

TEST_F(CharacterDriver, AFailureIsAnEmptyResult) {
  open(0, 0x0200);
  ASSERT_FALSE(read(drawn(u'口')).empty());
  ASSERT_EQ(HwrSetRange(0, engine_.block()), kHwrOk);
  EXPECT_EQ(read(drawn(u'口')), u"");
  EXPECT_EQ(status_, kHwrOk);

  ASSERT_EQ(engine_.load(HwrImage(0).bytes()), kHwrOk);  // without a model
  EXPECT_EQ(read(drawn(u'口')), u"");
  EXPECT_EQ(status_, kHwrOk);
}

TEST_F(CharacterDriver, ACaretAloneIsASpaceWhereGesturesAreOn) {
  // Drawn in two strokes, which is no gesture.
  const Ink caret = Ink().line(200, 600, 500, 200).up().line(500, 200, 800, 600).up().end();
  open(0, 0x0201);
  ASSERT_EQ(read(caret)[0], u'^');
  open(0, 0x0281);
  EXPECT_EQ(read(caret)[0], u' ');
}

TEST_F(CharacterDriver, LookAlikesOfTheRange) {
  const auto table = ByteWriter().le16(u'口').le16(u'ロ').le16(0x0200).le16(0).bytes();
  open(0, 0x0200, table);
  EXPECT_EQ(read(drawn(u'口'))[0], u'ロ');
  open(0, 0x0400, table);
  EXPECT_EQ(read(drawn(u'口')).find(u'口'), std::u16string::npos);
}

// By shape 가 and 나 are the same here: the model learned both from one drawing.
TEST_F(CharacterDriver, KoreanLookAlikesByTheirStrokes) {
  std::mt19937 random(1);
  const Ink written = Draw(HangulWriter::syllable(u'나'), random);
  WTTrainer shapes(16, 4);
  KhwTrainer strokes;
  for (int i = 0; i < 12; ++i) {
    shapes.add(u'가', written);
    shapes.add(u'나', written);
    for (char16_t c : std::u16string(u"가나다라마바사아")) strokes.add(c, Draw(HangulWriter::syllable(c), random));
  }
  HwrImage image(1);
  image.section(1, shapes.train().bytes());
  const auto readIn = [&](uint16_t range) {
    EXPECT_EQ(engine_.load(image.bytes()), kHwrOk);
    HwrSetRect(1000, 1000, 100, engine_.block());
    HwrSetRange(range, engine_.block());
    return read(written);
  };
  EXPECT_EQ(readIn(0x0600), u"가나");
  image.section(6, strokes.train().bytes());
  EXPECT_EQ(readIn(0x0600), u"나가");
  EXPECT_EQ(readIn(0x0001), u"가나") << "not among Latin letters";
}

// More strokes than the rules have room for.
TEST_F(CharacterDriver, AnyNumberOfStrokes) {
  for (uint16_t language : {0, 2, 3, 83}) {
    open(language, 0x0207);
    for (int strokes : {32, 33, 192, 193, 767}) {
      Ink ink;
      for (int i = 0; i < strokes; ++i) ink.point(10 + i, 500).point(20 + i, 500 + i % 7).up();
      EXPECT_NE(read(ink.end()), u"") << language << ", " << strokes;
      EXPECT_EQ(status_, kHwrOk) << strokes;
    }
  }
}

}  // namespace
