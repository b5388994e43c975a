// Latin words in a Chinese text, read once more with the European model.
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/decoder/module.h"
#include "tests/support/hwr_image.h"
#include "tests/support/written_english.h"

namespace {

struct ChineseText : HwrEngine {
  ChineseText() : HwrEngine(kBlockSize) {
    load(HwrImage(0).bytes());
    HwrSetRange(0x1F, block());
    HwrSetRect(1000, 1000, 100, block());
  }
  ~ChineseText() { HwrReleaseDB(block()); }

  HwrEngineState& state() { return *static_cast<HwrEngineState*>(block()); }

  // What post-processing leaves of a word that it found.
  void addWord(Ink ink, uint16_t start, uint16_t span) {
    ink.end();
    HwrEngineState& s = state();
    const uint32_t at = s.memMap[kAreaTextWork] + 4 * used_;
    s.wordRegions[s.wordRegionCount++] = {{at}, static_cast<uint16_t>(ink.pairs()), 0, start, span};
    std::copy(ink.words().begin(), ink.words().end(), Ref<uint16_t>{at}.in(block()));
    used_ += static_cast<uint32_t>(ink.pairs());
  }

  std::u16string correct(const std::vector<uint8_t>& database, std::u16string text) {
    std::replace(text.begin(), text.end(), u'|', u'\xFFFF');
    text.resize(974);
    auto* units = reinterpret_cast<uint16_t*>(text.data());
    std::vector<HwrCharInfo> places(96);
    status = HwrRecogEngWords({database.data(), database.size()}, block(), units, places.data(), &placeCount);
    text.resize(text.find(u'\0'));
    std::replace(text.begin(), text.end(), u'\xFFFF', u'|');
    return text;
  }

  int16_t status = -1;
  uint16_t placeCount = 0;

 private:
  static constexpr uint32_t kBlockSize = 1965328;
  uint32_t used_ = 0;
};

TEST(EnglishWords, AreReadAsWords) {
  WrittenEnglish& english = WrittenEnglish::get();
  ChineseText text;
  text.addWord(english.write({u"little"}), 1, 6);
  text.addWord(english.write({u"night"}), 8, 5);
  EXPECT_EQ(text.correct(english.database(), u"看1itt1e和n19ht|看litt1e和night|看1|"),
            u"看little和night|看1itt1e和n19ht|看litt1e和night|");
  EXPECT_EQ(text.status, 0);
  EXPECT_EQ(text.placeCount, 13);
  EXPECT_EQ(text.state().language, kLanguageSimplified) << "the Chinese database is back";
  EXPECT_EQ(text.state().rangeFlags, 0x1F);
  EXPECT_EQ(BoundHWRDecMod(), nullptr) << "the European database may go";
}

TEST(EnglishWords, StayWithoutABetterReading) {
  WrittenEnglish& english = WrittenEnglish::get();
  ChineseText text;
  EXPECT_EQ(text.correct(english.database(), u"看1itt1e|"), u"看1itt1e|") << "there is no Latin word";
  text.addWord(english.write({u"little"}), 1, 6);
  EXPECT_EQ(text.correct(HwrImage(0).bytes(), u"看1itt1e|"), u"看1itt1e|");
  EXPECT_EQ(text.status, kHwrUnsupported);
  const std::vector<uint8_t> damaged(english.database().begin(), english.database().begin() + 5000);
  EXPECT_EQ(text.correct(damaged, u"看1itt1e|"), u"看1itt1e|");
  EXPECT_NE(text.status, 0);
  EXPECT_EQ(text.state().language, kLanguageSimplified);
}

}  // namespace
