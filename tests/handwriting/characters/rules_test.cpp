// Candidates that look alike are put in order by how and where the character was drawn.
#include "handwriting/characters/rules.h"

#include <gtest/gtest.h>

#include "tests/support/byte_writer.h"
#include "tests/support/ink_builder.h"

namespace {

constexpr uint32_t kMixedHan = 0x020B, kMixedHangul = 0x040B;

Ink Tap(int x, int y) { return Ink().point(x, y).up().end(); }
Ink Line(int x0, int y0, int x1, int y1) { return Ink().line(x0, y0, x1, y1).up().end(); }
Ink TwoLines(int upper, int lower) {
  return Ink().line(50, 80, 50 + upper, 80).up().line(50, 160, 50 + lower, 160).up().end();
}

// A model's kind says which script's rules apply; 1 is Chinese, 3 Korean. The writing area is 254 by 254. All
// candidates score alike unless `close` says how many do.
std::u16string Settle(uint32_t kind, uint32_t range, Ink ink, const std::u16string& candidates, size_t close = 30,
                      std::vector<uint16_t> preferred = {}, const std::vector<uint8_t>& conversion = {},
                      uint16_t conversionMode = 0) {
  alignas(8) uint8_t memory[kWTRamSize] = {};
  auto* state = reinterpret_cast<WTRecogState*>(memory);
  WTSetWriteArea(0, 0, 254, 254, state);
  WTSetRange(static_cast<int32_t>(range), state);
  state->conversionTable.set(conversion.data());
  state->conversionSize = static_cast<uint32_t>(conversion.size());
  state->conversionMode = conversionMode;
  WTNormDataEx2(ink.data(), ink.pairs(), state);

  std::vector<uint16_t> codes(candidates.begin(), candidates.end()), scores(codes.size(), 100);
  for (size_t i = close; i < scores.size(); ++i) scores[i] = 1000;
  const int32_t n = static_cast<int32_t>(codes.size());
  WTCodeList list(codes.data(), n);
  const WTAreaInk area(reinterpret_cast<uint8_t*>(ink.data()), ink.pairs());
  const WTPreference preference = {preferred.data(), static_cast<int32_t>(preferred.size())};
  (kind == 3 ? WTKoreanPostProcessBST : WTChinesePostProcessBST)(list, scores.data(), area, preference, *state);
  for (int32_t i = list.count; i < WTCodeList::kPlaces; ++i) EXPECT_EQ(list.codes[i], 0xFFFF) << i;
  return {list.codes, list.codes + list.count};
}

struct Row {
  const char* what;
  uint32_t kind, range;
  Ink ink;
  std::u16string before, after;
  size_t close = 30;
};

TEST(WTRules, OrderCandidates) {
  const Ink hookedDown = Ink().line(60, 60, 180, 60).up().line(120, 60, 120, 200).line(120, 200, 100, 190).up().end();
  const Ink branched = Ink().line(40, 60, 40, 150).line(40, 150, 100, 150).up().line(150, 40, 150, 200).up();
  const Ink openEnd = Ink().line(20, 20, 60, 60).up().line(10, 90, 10, 110).line(10, 110, 40, 110).up().end();
  const Ink ring = Ink().line(20, 20, 60, 60).up().arc(60, 120, 20, 0, 355, 4).up().end();
  Ink fiveStrokes;
  for (int x : {20, 40, 60, 80, 100}) fiveStrokes.line(x, 20, x, 90).up();
  fiveStrokes.end();
  const Row rows[] = {
      {"a code of an embedder's own", 1, kMixedHan, Tap(100, 100), u"\uF123-\u4E00", u"\uF123-\u4E00"},

      {"letters: a flat line to the left is a space", 1, 0x03,
       Ink().line(200, 100, 120, 90).line(120, 90, 50, 101).up().end(), u"nm ", u" nm"},
      {"letters: a low c is small", 1, 0x03, Ink().arc(100, 100, 15, -60, -300, 3).up().end(), u"Cc", u"cC"},
      {"letters: a tall one is a capital", 1, 0x03, Ink().arc(125, 125, 100, -60, -300).up().end(), u"cC", u"Cc"},
      {"letters: but not when it scores far worse", 1, 0x03, Ink().arc(125, 125, 100, -60, -300).up().end(), u"cC",
       u"cC", 1},
      {"letters: one stroke is no i", 1, 0x03, Line(100, 40, 104, 200), u"il", u"li"},
      {"letters: the end of T above its foot", 1, 0x0200, hookedDown, u"T\u4E01", u"\u4E01T"},

      {"digits: two strokes", 1, 0x04, TwoLines(60, 60), u"215", u"521"},
      {"digits: small rings", 1, 0x04, Ink().arc(100, 100, 5, 0, 350, 2).up().end(), u"610", u"061"},

      {"symbols: a dot on the line", 1, 0x08, Tap(100, 230), u",\u00B7.", u".\u00B7,"},
      {"symbols: a dot above it", 1, 0x08, Tap(100, 120), u",.\u00B7", u"\u00B7.,"},
      {"symbols: no dot", 1, 0x08, Line(50, 50, 60, 200), u".\u00B7/|", u"/|.\u00B7"},
      {"symbols: two taps", 1, 0x08, Ink().point(100, 60).up().point(100, 160).up().end(), u"=;:", u":=;"},

      {"calculator: signs have one name each", 1, 0x0800, Line(50, 50, 150, 200), u"7X\u00D7a", u"7*"},
      {"pinyin: a tone mark is a slash", 1, 0x1000, Line(50, 200, 150, 50), u"\u02CA/", u"/"},
      {"gestures: a stroke to the left", 1, 0x83, Line(200, 100, 60, 102), u"u\bv", u"\bvu"},

      {"mixed: a long level line", 1, kMixedHan, Line(20, 120, 220, 120), u"-_\u4E00", u"\u4E00-_"},
      {"mixed: a short one", 1, kMixedHan, Line(100, 120, 140, 120), u"\u4E00-_", u"-_\u4E00"},
      {"mixed: a short one on the line", 1, kMixedHan, Line(100, 230, 140, 230), u"\u4E00-_", u"_-\u4E00"},
      {"mixed: the lower line longer", 1, kMixedHan, TwoLines(60, 120), u"=\u4E8C", u"\u4E8C="},
      {"mixed: both alike", 1, kMixedHan, TwoLines(100, 100), u"\u4E8C=", u"=\u4E8C"},
      {"mixed: a narrow character stays", 1, kMixedHan, Line(100, 20, 102, 220), u"\u4E2Bl1", u"\u4E2Bl1"},
      {"mixed: a narrow 工 is an I", 1, kMixedHan, Line(100, 20, 104, 220), u"\u5DE5I", u"I\u5DE5"},
      {"mixed: a z with a tap beside it", 1, kMixedHan,
       Ink().line(40, 40, 160, 40).line(160, 40, 40, 200).line(40, 200, 160, 200).up().point(200, 200).up().end(),
       u"z=", u"z="},
      {"mixed: a dot in the middle", 1, kMixedHan, Tap(100, 120), u"o.\u00B7", u"\u00B7o."},

      {"Korean: a final corner", 3, 0x0400, openEnd, u"\uAC15\uAC04", u"\uAC04\uAC15"},
      {"Korean: a final ring", 3, 0x0400, ring, u"\uAC04\uAC15", u"\uAC15\uAC04"},
      {"Korean: a gesture stays first", 3, kMixedHangul, Line(20, 100, 220, 100), u" -_", u" -_"},
      {"Korean: a branch off a stem", 3, kMixedHangul, Ink(branched).line(150, 110, 190, 110).up().end(), u"A\uB098",
       u"\uB098A"},
      // Both are letters of few strokes; nothing but them may come to the front.
      {"Korean: two candidates where five are looked at", 3, kMixedHangul, fiveStrokes, u"u4", u"u4"},
      {"Korean: letters of few strokes go last", 3, kMixedHangul, fiveStrokes, u"u\uB2C84", u"\uB2C8u4"},
  };
  for (const Row& row : rows) {
    EXPECT_EQ(Settle(row.kind, row.range, row.ink, row.before, row.close), row.after) << row.what;
  }
}

TEST(WTRules, PreferredCodesComeFirst) {
  const Ink any = Line(20, 20, 200, 220);
  EXPECT_EQ(Settle(1, 0x0200, any, u"\u4E00\u4E01\u4E03\u4E08", 3, {0x4E03, 0x4E08}), u"\u4E03\u4E00\u4E01\u4E08");
  EXPECT_EQ(Settle(1, 0x0200, any, u"\u4E00\u4E01\u4E03", 3, {0x4E03, 0x4E00}), u"\u4E00\u4E01\u4E03");
}

TEST(WTRules, CandidatesAreConvertedByATable) {
  ByteWriter table;
  table.le16(0x55AA).le16(4).le32(0);
  const std::vector<std::vector<uint16_t>> lists = {
      {0x9580, 0x95E8}, {0x95E8, 0x9580}, {0x53D1, 0x767C, 0x9AEE}, {0x5E72, 0x4E7E, 0x5E79, 0x69A6}};
  const uint16_t types[] = {0x0101, 0x0201, 0x0202, 0x0203}, widths[] = {2, 2, 3, 4};
  uint32_t offset = 8 + 4 * 8;
  for (size_t i = 0; i < lists.size(); ++i) {
    table.le16(types[i]).le16(static_cast<uint32_t>(lists[i].size() / widths[i])).le32(offset);
    offset += static_cast<uint32_t>(2 * lists[i].size());
  }
  for (const auto& list : lists) {
    for (uint16_t unit : list) table.le16(unit);
  }
  const Ink any = Line(20, 20, 200, 220);
  const auto convert = [&](const std::u16string& before, uint16_t mode) {
    return Settle(1, 0x0200, any, before, 30, {}, table.bytes(), mode);
  };
  EXPECT_EQ(convert(u"\u9580\u4E8C\u95E8", 1), u"\u95E8\u4E8C") << "and repeats go";
  EXPECT_EQ(convert(u"\u95E8\u53D1", 2), u"\u9580\u767C");
  EXPECT_EQ(convert(u"\u53D1\u95E8\u4E8C", 2), u"\u767C\u9AEE\u9580") << "the best shows both";
  EXPECT_EQ(convert(u"\u5E72\u4E8C\u4E09\u4E94", 2), u"\u4E7E\u5E79\u69A6\u4E8C");
  for (size_t at = 0; at < table.size(); ++at) {  // cut anywhere it gives fewer conversions
    const std::vector<uint8_t> cut(table.bytes().begin(), table.bytes().begin() + static_cast<ptrdiff_t>(at));
    for (uint16_t mode : {1, 2}) EXPECT_FALSE(Settle(1, 0x0200, any, u"\u53D1\u95E8", 30, {}, cut, mode).empty());
  }
}

}  // namespace
