// What becomes of the paths behind the search. The recogniser is one that knows nothing but what a test tells it.
#include "handwriting/segment/flows/finish.h"

#include <gtest/gtest.h>

#include <map>

#include "handwriting/segment/recognition/recogniser.h"
#include "handwriting/segment/records/path_edits.h"
#include "tests/support/cut_line.h"

namespace {

// By the left edge of the ink and its number of strokes.
std::map<std::pair<int, int>, std::u16string> readings;

}  // namespace

// Takes the place of the library's.
void ReadCharacter(HwrEngineState*, uint16_t* ink, int pairCount, uint16_t* codes, uint16_t* dists) {
  // The unread mark's x, 0xFFFF, is also the start value, so it can't lower the left edge. The
  // loop leaves out the last pair: an end mark of 0xFFFF there isn't counted as one more stroke.
  int left = 0xFFFF, strokes = 0;
  for (int i = 0; i + 1 < pairCount; ++i) {
    left = std::min<int>(left, ink[2 * i]);
    strokes += ink[2 * i] == 0xFFFF;
  }
  // Everything starts out as no candidate. Ink that a test hasn't named finds an empty string in
  // readings and so leaves these ten as they are.
  std::fill_n(codes, 10, uint16_t{0xFFFF});
  std::fill_n(dists, 10, uint16_t{0xFFFF});
  const std::u16string& read = readings[{left, strokes}];
  for (size_t i = 0; i < read.size(); ++i) {
    codes[i] = read[i];
    // Candidates get worse by 100 a place: u"ab" answers a at 500 and b at 600.
    dists[i] = static_cast<uint16_t>(500 + 100 * i);
  }
}

namespace {

// Adds a path that joins these numbers of groups to characters.
HcrWordPath& AddPath(CutLine& line, const std::vector<int>& spans, int32_t sum, const std::u16string& read) {
  // The groups are taken in order over all spans, so the spans may not add up to more than
  // runs.count. read needs one character for each span.
  const SegRuns runs(line.line());
  HcrWordPath& path = line.line().paths[line.line().pathCount++];
  path.segCount = 0;
  path.groupCount = static_cast<int16_t>(runs.count);
  path.gmmSum = sum;
  int group = 0;
  for (int span : spans) {
    HcrPathSeg& seg = path.segs[path.segCount];
    ClearSegment(&seg);
    for (int i = 0; i < span; ++i) AddPreSegTempl(&seg, runs.groups[group++]);
    seg.groupSpan = static_cast<int16_t>(span);
    seg.recScore = 130;
    seg.candCode[0] = read[static_cast<size_t>(path.segCount++)];
    seg.candDist[0] = 500;
    // A question mark stands for a segment still unread: no candidates, and 0xFFFF as its code.
    seg.candCount = seg.candCode[0] != u'?';
    if (seg.candCount == 0) seg.candCode[0] = 0xFFFF;
  }
  return path;
}

const std::vector<std::pair<int, int>> kTwo = {{40, 75}, {80, 115}};

TEST(Finish, UnreadCharactersAreRead) {
  for (uint16_t language : {1, 3, 83}) {
    // Only the second group, whose ink begins at 80, can be read. Joined ink begins at 40 and
    // finds nothing, so the second path is emptied although its sum is the lower one.
    readings = {{{80, 1}, u"目"}};
    CutLine line(language, kTwo);
    AddPath(line, {1, 1}, 900, u"木?");
    AddPath(line, {2}, 100, u"?");
    FinishPaths(&line.line());
    EXPECT_EQ(line.textOf(0), u"木目") << language;
    EXPECT_EQ(line.line().paths[1].segCount, 0) << "nothing is read in both together";
  }
}

TEST(Finish, PartsOfAChineseCharacterAreJoined) {
  readings = {};
  CutLine line(0, kTwo);
  AddPath(line, {1, 1}, 4000, u"木目");
  AddPath(line, {2}, 1000, u"相");
  FinishPaths(&line.line());
  EXPECT_EQ(line.textOf(0), u"相");

  // Here 30 lie between the groups, against 5 in kTwo. The sums are the same as above, so only the
  // place of the ink can change the outcome.
  CutLine apart(0, {{40, 110}, {140, 210}});  // the same readings, but with a gap
  AddPath(apart, {1, 1}, 4000, u"木目");
  AddPath(apart, {2}, 1000, u"相");
  FinishPaths(&apart.line());
  EXPECT_EQ(apart.textOf(0), u"木目");
}

TEST(Finish, TwoLettersThatWereReadAsOneAreParted) {
  readings = {{{40, 1}, u"ab"}, {{80, 1}, u"on"}};
  // 0xFFFC lacks the two lowest bits, and without them the character must stay whole. With all
  // bits set, the first reading of either half is taken: a from u"ab" and o from u"on".
  for (uint16_t range : {0xFFFF, 0xFFFC}) {
    CutLine line(0, {{40, 75}, {80, 115}, {200, 270}});
    line.state().rangeFlags = range;
    AddPath(line, {2, 1}, 4000, u"似山");
    line.line().paths[0].segs[0].candCode[1] = u'以';
    line.line().paths[0].segs[0].candDist[1] = 510;
    line.line().paths[0].segs[0].candCount = 2;
    FinishPaths(&line.line());
    EXPECT_EQ(line.textOf(0), range == 0xFFFF ? u"ao山" : u"似山");
  }
}

TEST(Finish, ShortKoreanLinesMayBeLetters) {
  // The syllable covers the groups at 40 and 80, which have readings of their own as l and i. The
  // letters come as a second path behind the first, with a sum 100 higher: 4000 becomes 4100.
  readings = {{{40, 1}, u"l"}, {{80, 1}, u"i"}, {{150, 1}, u"o"}};
  CutLine line(1, {{40, 60}, {80, 100}, {150, 190}});
  AddPath(line, {2, 1}, 4000, u"니o");
  FinishPaths(&line.line());
  // Must hold before paths[1] is looked at.
  ASSERT_EQ(line.line().pathCount, 2);
  EXPECT_EQ(line.textOf(1), u"lio");
  EXPECT_EQ(line.line().paths[1].gmmSum, 4100);
}

}  // namespace
