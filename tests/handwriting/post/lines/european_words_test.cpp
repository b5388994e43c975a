// English lines that were cut into characters: their words come from the dictionary, or from the letters alone.
#include "handwriting/post/lines/european_words.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/text_post.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/post_unit.h"

namespace {

constexpr uint16_t kEnglish = 3, kAllRanges = 0x001F;

std::vector<uint8_t> WordFile() {
  const std::vector<uint8_t> words =
      DictionaryImage().word(u"hello", 1).word(u"go", 1).word(u"we", 1).word(u"dont", 1).word(u"in", 1).narrow();
  return HwrImage(kEnglish)
      .section(2, ByteWriter().le32(static_cast<uint32_t>(words.size())).add(words).take())
      .bytes();
}

// The first text of a line. Letters are upright strokes; a space is one that is left out.
std::u16string Read(const std::vector<std::u16string>& characters, const std::vector<uint8_t>& dictionary) {
  PostUnit line(kEnglish, kAllRanges, 100, 4000, dictionary);
  EXPECT_EQ(line.status, 0);
  line.input().recogKind = 2;
  line.state().candCount = 10;
  line.state().charInfoOut = nullptr;
  int x = 10;
  for (const std::u16string& codes : characters) {
    if (codes != u" ") line.character(Ink().line(x, 100, x + 40, 180).line(x + 40, 180, x, 180).up(), codes);
    x += codes == u" " ? 150 : 50;
  }
  EXPECT_EQ(hcrPostprocForTextEur(&line.input()), 0);
  const HcrSegCandRecord& record = *LineRecordOf(&line.state(), 0);
  return record.candCount ? std::u16string(record.cand[0], record.cand[0] + LengthOf(record.cand[0])) : u"";
}

TEST(EuropeanWords, FollowTheDictionary) {
  const std::vector<std::u16string> hello = {u"h", u"ae", u"l", u"1l", u"o"};
  EXPECT_EQ(Read(hello, WordFile()), u"hello");
  EXPECT_EQ(Read({u"w", u"ae", u" ", u"g", u"ao"}, WordFile()), u"we go");
  EXPECT_NE(Read(hello, {}), u"hello") << "only the dictionary knows";
  EXPECT_NE(Read(hello, HwrImage(kEnglish).bytes()), u"hello") << "a dictionary file without words";
}

TEST(EuropeanWords, KnowWhereTheirLettersWereWritten) {
  PostUnit line(kEnglish, kAllRanges, 100, 4000);
  HwrCharInfo places[kMaxPathSegs] = {};
  line.state().charInfoOut = places;
  line.state().candCount = 10;
  line.state().pageCounters[0] = 0;
  for (int i = 0; i < 4; ++i) line.character(Ink().line(10 + 50 * i, 100, 10 + 50 * i, 180).up(), {u"dont"[i]});
  EXPECT_EQ(hcrPostprocForTextEur(&line.input()), 0);
  EXPECT_EQ(LineRecordOf(&line.state(), 0)->cand[0][3], '\'');
  ASSERT_EQ(line.state().pageCounters[0], 5);
  for (int i = 0; i < 5; ++i) EXPECT_EQ(places[i].runCount, i != 3) << i;
  EXPECT_EQ(places[4].inkRun[0], line.input().strokePoints + 2 * line.input().strokes[3].lineFirstPoint);
}

TEST(EuropeanWords, GetTheirApostrophes) {
  struct Row {
    std::u16string_view text, result;
  };
  constexpr Row kRows[] = {
      {u"Im", u"I'm"},
      {u"dont", u"don't"},
      {u"Dont", u"Don't"},
      {u"Hes", u"He's"},
      {u"youre what", u"you're what"},
      {u"dontt cant", u"dontt cant"},
      {u"Im dont", u"I'm dont"},                               // the end is where it was
      {u"id id id id id id id", u"i'd i'd i'd i'd id id id"},  // no more than 24
      {u"a line that is longer", u"a line that is longer"},
  };
  for (const Row& row : kRows) {
    uint16_t text[kMaxPathSegs + 1];
    std::fill(std::copy(row.text.begin(), row.text.end(), text), std::end(text), uint16_t{0xFFFF});
    RestoreApostrophes(text);
    EXPECT_EQ(std::u16string(text, text + LengthOf(text)), row.result);
  }
}

TEST(EuropeanWords, OfLettersAndDigitsFallBack) {
  PostUnit line(kEnglish);
  line.character(Ink().point(0, 0).up(), u"a4")
      .character(Ink().point(9, 0).up(), u"b")
      .character(Ink().point(18, 0).up(), u"1l");
  HcrWordCand memory[HcrWordCandList::capacity + 1];
  HcrWordCandList list(memory);
  const auto add = [&list](int score, uint8_t last) {
    *list.current = {score, {0, 0, last}, 3, 0, kOriginCandidates, 0};
    hcrPostInsertCandWord(&list);
  };
  add(1000, 0);  // ab1
  add(1100, 1);  // abl
  PenaliseMixedWords(line.input(), &list);
  EXPECT_EQ(list.at(0).score, 1100);
  EXPECT_EQ(list.at(1).score, 1000 + 800 / 3);
}

}  // namespace
