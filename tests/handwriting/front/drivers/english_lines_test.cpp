// English that the character recogniser reads letter by letter: a dictionary makes words of it.
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>

#include "tests/support/cut_lessons.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/files.h"
#include "tests/support/hwr_image.h"
#include "tests/support/stroke_font.h"
#include "tests/support/wt_trainer.h"

namespace {

constexpr uint16_t kEnglish = 3;

std::vector<DrawnCharacter> Letters(std::u16string_view codes) {
  const StrokeFont font(SourcePath("tests/support/school.svg"));
  std::vector<DrawnCharacter> letters;
  for (char16_t code : codes) {
    letters.push_back({code, {}});
    for (const FontStroke& stroke : font.find(code)->strokes) {
      letters.back().strokes.emplace_back();
      for (const FontPoint& p : stroke) letters.back().strokes.back().push_back({200 + 4 * p.x, 750 + 4 * p.y});
    }
  }
  return letters;
}

TEST(EnglishLines, AreReadWithTheirDictionary) {
  const std::vector<DrawnCharacter> letters = Letters(u"adeghlmnorstuw");
  std::mt19937 random(1);
  WTTrainer trainer;
  for (const DrawnCharacter& letter : letters) {
    for (int i = 0; i < 12; ++i) trainer.add(letter.code, Draw(letter, random));
  }
  HwrImage image(kEnglish);
  image.section(1, trainer.train().bytes());
  HwrEngine engine(1965328);
  const auto open = [&](const std::vector<uint8_t>& dictionary) {
    ASSERT_EQ(engine.load(image.bytes(), dictionary), 0);
    HwrSetRange(0x07, engine.block());
    HwrSetRect(2000, 1000, 60, engine.block());
  };
  open({});
  image.section(3, TrainCuts({letters, false}, static_cast<HwrEngineState*>(engine.block()), 40));

  const std::u16string words[] = {u"hello", u"water", u"under", u"storm", u"mouse", u"small", u"ghost", u"dream"};
  DictionaryImage dictionary;
  for (const std::u16string& word : words) dictionary.word(word, 1);
  const std::vector<uint8_t> tables = dictionary.narrow();
  const auto section = ByteWriter().le32(static_cast<uint32_t>(tables.size())).add(tables).take();
  LineHand hand;  // a quick one
  hand.mostGap = 0.2;
  hand.shake = 2.5;
  const auto countRight = [&] {
    random.seed(9);
    int right = 0;
    for (int i = 0; i < 40; ++i) {
      const std::u16string& word = words[i % std::size(words)];
      std::vector<DrawnCharacter> characters;
      for (char16_t code : word) {
        characters.push_back(*std::find_if(letters.begin(), letters.end(), [&](auto& l) { return l.code == code; }));
      }
      DrawnLine line = DrawLine(characters, hand, random);
      uint16_t result[974];
      EXPECT_EQ(HwrRecogText(line.ink.data(), static_cast<uint16_t>(line.ink.pairs()), 0, engine.block(), result, 10,
                             nullptr, nullptr, nullptr, 0),
                0);
      right += std::equal(word.begin(), word.end(), result) && result[word.size()] == 0xFFFF;
    }
    return right;
  };
  open({});
  const int alone = countRight();
  open(HwrImage(kEnglish).section(2, section).bytes());
  EXPECT_GT(countRight(), alone + 3) << "of 40 words";
  EXPECT_GT(alone, 15);
}

}  // namespace
