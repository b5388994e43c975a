// Characters drawn by hand are told apart by a model trained on others like them.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "handwriting/characters/matcher.h"
#include "handwriting/ground/ink/fast_sqrt.h"
#include "tests/support/drawn_character.h"
#include "tests/support/wt_trainer.h"

namespace {

// Strokes as corner points in a square of 1000. Tests pick characters by position, the L as 0 and
// the cross as 2, so new ones belong at the end.
const std::vector<DrawnCharacter> kCharacters = {
    {u'L', {{{200, 100}, {200, 900}, {700, 900}}}},
    {u'N', {{{200, 900}, {200, 100}, {800, 900}, {800, 100}}}},
    {u'十', {{{100, 500}, {900, 500}}, {{500, 100}, {500, 900}}}},
    {u'口', {{{200, 200}, {200, 800}}, {{200, 200}, {800, 200}, {800, 800}}, {{200, 800}, {800, 800}}}},
    {u'人', {{{500, 100}, {450, 500}, {100, 900}}, {{480, 400}, {900, 900}}}},
};
constexpr uint32_t kLatin = 0x0003, kSymbols = 0x0008, kHan = 0x0200;

// What one call of the recogniser gave. codes ends before the first 0xFFFF, while scores keeps its
// ten places, with 0xFFFF in those that weren't filled.
struct Answer {
  int16_t status;
  std::u16string codes;
  std::vector<uint16_t> scores;
};

class WTRecogniser : public testing::Test {
 protected:
  void load(const WTModelImage& image) {
    // The bytes stay in a member, as a later test passes them to the recogniser again. A failed
    // ASSERT leaves just this method; the calling test goes on.
    model_ = image.bytes();
    ASSERT_EQ(WTRecognizeInit(memory_, kWTRamSize, Bytes(model_.data(), model_.size())), kWTOk);
  }
  void loadCharacters(const std::vector<DrawnCharacter>& characters = kCharacters) {
    // The fixed seed gives the same model each time. The tests draw with other seeds, so what they
    // read isn't what was trained.
    std::mt19937 random(7);
    WTTrainer trainer(16, 4);
    for (const DrawnCharacter& c : characters) {
      // Codes below 128 are in the ranges of letters and of symbols, so kSymbols alone admits the
      // L as well as the '-'.
      for (int i = 0; i < 12; ++i) trainer.add(c.code, Draw(c, random), c.code < 128 ? kLatin | kSymbols : kHan);
    }
    load(trainer.train());
  }
  // With the area ink when the place matters.
  Answer read(Ink ink, int wanted = 10, bool placed = false) {
    // Both normalisations write over their ink, so the copy has to be made before either runs.
    // Being passed by value, the caller's ink stays as drawn and can be read again.
    Ink area = ink;
    if (placed) {
      EXPECT_EQ(WTNormDataEx2(area.data(), area.pairs(), state()), kWTOk);
    }
    EXPECT_EQ(WTNormData(ink.data(), ink.pairs(), state()), kWTOk);
    // Filled beforehand so that the end of the answer can be seen. There is room for ten, so
    // wanted must not be larger.
    std::vector<uint16_t> codes(10, 0xFFFF), scores(10, 0xFFFF);
    Answer answer;
    answer.status = WTRecognizeEx2(ink.data(), placed ? area.data() : nullptr, ink.pairs(), wanted, codes.data(),
                                   scores.data(), nullptr, 0, state());
    for (size_t i = 0; i < codes.size() && codes[i] != 0xFFFF; ++i) answer.codes += static_cast<char16_t>(codes[i]);
    answer.scores = scores;
    return answer;
  }
  WTRecogState* state() { return reinterpret_cast<WTRecogState*>(memory_); }

  // Cleared, because a test recognises before a model is loaded and expects to be told so.
  alignas(8) uint8_t memory_[kWTRamSize] = {};
  std::vector<uint8_t> model_;
};

TEST_F(WTRecogniser, ReadsCharactersThatItHasNotSeenInThisHand) {
  loadCharacters();
  std::mt19937 random(99);
  for (const DrawnCharacter& c : kCharacters) {
    for (int i = 0; i < 20; ++i) {
      const Answer answer = read(Draw(c, random));
      EXPECT_EQ(answer.status, kWTOk);
      ASSERT_EQ(answer.codes.size(), kCharacters.size());
      EXPECT_EQ(answer.codes[0], c.code) << "drawing " << i;
      // Here a smaller score is better. The unfilled places hold 0xFFFF, the largest value, and
      // don't disturb the order.
      EXPECT_TRUE(std::is_sorted(answer.scores.begin(), answer.scores.end()));
    }
  }
}

TEST_F(WTRecogniser, AnswersWhatTheRangeAndTheNumberWantedAdmit) {
  loadCharacters();
  std::mt19937 random(3);
  const Ink cross = Draw(kCharacters[2], random);
  EXPECT_EQ(read(cross, 2).codes.size(), 2u);
  WTSetRange(kLatin, state());
  std::u16string letters = read(cross).codes;
  // Which of the two is more like a cross doesn't matter, so the order is taken out.
  std::sort(letters.begin(), letters.end());
  EXPECT_EQ(letters, u"LN");
  // What can't be read is an empty result, not a failure.
  WTSetRange(0, state());
  const Answer none = read(cross);
  EXPECT_EQ(none.status, kWTOk);
  EXPECT_EQ(none.codes, u"");
  EXPECT_EQ(none.scores[0], 0xFFFF);
}

TEST_F(WTRecogniser, RefusesWhatItCantRead) {
  Ink cross = Ink().line(0, 50, 100, 50).up().end(), none = Ink().end();
  uint16_t codes[10], scores[10];
  // Doesn't check the normalisation, as the status of the recognition is the one under test.
  const auto recognise = [&](Ink& ink) {
    WTNormData(ink.data(), ink.pairs(), state());
    return WTRecognizeEx2(ink.data(), nullptr, ink.pairs(), 10, codes, scores, nullptr, 0, state());
  };
  // Has to come before loadCharacters, as does the next check: so far there is neither a model nor
  // a write area.
  EXPECT_EQ(recognise(cross), kWTNoModel) << "cleared memory";
  EXPECT_EQ(WTNormDataEx2(cross.data(), cross.pairs(), state()), kWTNoWriteArea);
  loadCharacters();
  // Ink that holds nothing but its end mark is empty; a length of 0, as below, is a wrong
  // argument.
  EXPECT_EQ(recognise(none), kWTEmptyInk);
  EXPECT_EQ(WTRecognizeEx2(cross.data(), nullptr, 0, 10, codes, scores, nullptr, 0, state()), kWTBadArgument);

  const Bytes model(model_.data(), model_.size());
  // From here on each call has one fault and is otherwise like the one in load.
  EXPECT_EQ(WTRecognizeInit(memory_, kWTRamSize - 1, model), kWTMemoryTooSmall);
  EXPECT_EQ(WTRecognizeInit(memory_ + 1, kWTRamSize, model), kWTMisaligned);
  EXPECT_EQ(WTRecognizeInit(memory_, kWTRamSize, Bytes()), kWTBadArgument);
  EXPECT_EQ(WTRecognizeInitEx(memory_, kWTRamSize, model, 0, 0, 10, 0), kWTBadArgument);
}

TEST_F(WTRecogniser, FindsTheSlantOfTiltedWriting) {
  std::vector<DrawnCharacter> characters = kCharacters;
  // Gives the tilted cross a rival that it resembles.
  characters.push_back({u'X', {{{200, 200}, {800, 800}}, {{800, 200}, {200, 800}}}});
  loadCharacters(characters);
  DrawnCharacter tilted = kCharacters[2];  // a cross half way to an X
  for (auto& stroke : tilted.strokes) {
    for (DrawnPoint& p : stroke) {
      // Turns the point by 25 degrees about the centre: (900, 500) goes to (863, 331). x and y are
      // taken first, since both new coordinates need both old ones.
      const double x = p.x - 500, y = p.y - 500, angle = 25 * 3.14159265 / 180;
      p = {500 + x * std::cos(angle) + y * std::sin(angle), 500 - x * std::sin(angle) + y * std::cos(angle)};
    }
  }
  std::mt19937 random(5);
  const Ink ink = Draw(tilted, random, 0);
  const Answer upright = read(ink);
  ASSERT_EQ(WTSetSlantAngle(20, 0, state()), kWTOk);
  const Answer turned = read(ink);
  EXPECT_EQ(turned.codes[0], u'十');
  // The same ink was read twice, so the better, that is smaller, score comes from the slant alone.
  EXPECT_LT(turned.scores[0], upright.scores[0]);
  // The limits are tested from both sides: -51 and 101 are refused here, 50 and 100 are accepted
  // below.
  EXPECT_EQ(WTSetSlantAngle(-51, 0, state()), kWTBadArgument);
  EXPECT_EQ(WTSetSlantAngle(0, 101, state()), kWTBadArgument);
  ASSERT_EQ(WTSetSlantAngle(50, 100, state()), kWTOk);
  EXPECT_FALSE(read(ink).codes.empty()) << "a slant beyond what the matcher turns";
}

TEST_F(WTRecogniser, TellsAlikeShapesByTheirPlaceAndKeepsTheScores) {
  loadCharacters({{u'-', {{{300, 510}, {700, 490}}}},
                  {u'一', {{{100, 500}, {500, 520}, {900, 500}}}},
                  {u'L', {{{200, 100}, {200, 900}, {700, 900}}}}});
  WTSetWriteArea(0, 0, 1000, 1000, state());
  WTSetRange(kLatin | kSymbols | kHan, state());
  // Two nearly level lines, 800 and 160 wide. Scaled to their own size they look alike; the area
  // ink keeps the difference.
  const Ink wide = Ink().line(100, 500, 900, 504).up().end(), narrow = Ink().line(400, 500, 560, 501).up().end();
  for (const auto& [ink, first] : {std::pair{wide, u'一'}, std::pair{narrow, u'-'}}) {
    const Answer shape = read(ink), place = read(ink, 10, true);
    EXPECT_EQ(place.codes[0], first);
    for (size_t i = 0; i < place.codes.size(); ++i) {
      // The place changes the order, not the scores: each code still has the one it got by shape.
      // The scores of a placed answer therefore need not ascend.
      EXPECT_EQ(place.scores[i], shape.scores[shape.codes.find(place.codes[i])]) << i;
    }
  }
  // A dot is no character of this model: it comes in front and takes half the score of the next place, or of the last.
  const Ink dot = Ink().point(500, 500).up().end();
  WTSetRange(kSymbols, state());
  // The dot is found only with the area ink. With one place wanted it takes that place itself, and
  // half the score that stood there.
  const Answer shape = read(dot), place = read(dot, 10, true), alone = read(dot, 1, true);
  EXPECT_EQ(place.codes, u"·-");
  EXPECT_EQ(place.scores[0], shape.scores[shape.codes.find(u'-')] / 2);
  EXPECT_EQ(alone.codes, u"·");
  EXPECT_EQ(alone.scores[0], shape.scores[0] / 2);
}

TEST_F(WTRecogniser, AGestureAmongTheCandidatesLeavesTheListWithItsScore) {
  std::vector<DrawnCharacter> characters = kCharacters;
  std::mt19937 random(5);
  const Ink drawing = Draw(kCharacters[0], random);
  // Trains the same drawings twice, with '\b' or 'N' as the code of the second character.
  // loadCharacters starts from the same seed, so the models differ in that code alone. 'N' is then
  // erased by hand, whereas '\b' must have gone by itself. A score left behind would shift those
  // of the other codes, and the maps would differ.
  const auto scores = [&](char16_t second) {
    characters[1].code = second;
    loadCharacters(characters);
    const Answer answer = read(drawing);
    std::map<char16_t, uint16_t> scores;
    for (size_t i = 0; i < answer.codes.size(); ++i) scores[answer.codes[i]] = answer.scores[i];
    scores.erase('N');
    return scores;
  };
  EXPECT_EQ(scores('\b'), scores('N'));
}

TEST_F(WTRecogniser, ReadsInkOfAnyLength) {
  loadCharacters();
  // 4,000 points of an L; thinned out for the matcher.
  const Ink slow = Ink().line(100, 100, 100, 2100, 1).line(100, 2100, 2100, 2100, 1).up().end();
  EXPECT_EQ(read(slow).codes[0], u'L');
  // With a slant set, the long ink has to be read as well.
  WTSetSlantAngle(10, 0, state());
  EXPECT_EQ(read(slow).codes[0], u'L');
  // Taps beyond the 128th stroke don't matter.
  Ink taps;
  // Taps in rows of 17, 10 apart: number 18 lies at (10, 10). They mean nothing as a character, so
  // just the status is checked.
  for (int i = 0; i < 300; ++i) taps.point(i % 17 * 10, i / 17 * 10).up();
  EXPECT_EQ(read(taps.end()).status, kWTOk);
}

TEST_F(WTRecogniser, RanksByMixtureScores) {
  WTTrainer trainer(16, 4);
  std::mt19937 random(4);
  for (const DrawnCharacter& c : kCharacters) trainer.add(c.code, Draw(c, random, 0));
  WTModelImage model = trainer.train();
  model.useMixture();
  load(model);
  for (const DrawnCharacter& c : kCharacters) {
    const Answer answer = read(Draw(c, random));
    ASSERT_FALSE(answer.codes.empty());
    EXPECT_EQ(answer.codes[0], c.code);
    for (size_t i = 1; i < answer.codes.size(); ++i) {  // here the larger score is the better one
      // Mixture scores are signed numbers in unsigned places: -1 is stored as 0xFFFF. So they are
      // compared after a cast, and the end of the list is taken from the codes.
      EXPECT_LE(static_cast<int16_t>(answer.scores[i]), static_cast<int16_t>(answer.scores[i - 1]));
    }
  }
}

TEST(WTFeatures, OfADotAreExact) {
  Ink dot = Ink().point(5, 5).up().end();
  const std::vector<uint8_t> features = WTTrainer::featuresOf(dot);
  // The point lands in the grid's corner and counts 200 towards "down and right", the last of eight directions.
  // Blurred, that is 800, 67, 67 and 5 in the four cells around; the features are the roots.
  std::vector<uint8_t> expected(kWTFeatureCount);
  // Each half has 8 directions of 7 * 7 cells, so the last direction starts at 343 in the first
  // half and at 735 in the second. One cell to the right is + 1, one row down + 7. The roots are
  // cut, not rounded: that of 800 is 28.28 and gives 28.
  for (size_t half : {0, 392}) {
    const size_t plane = half + 7 * 49;
    expected[plane] = 28;
    expected[plane + 1] = expected[plane + 7] = 8;
    expected[plane + 8] = 2;
  }
  EXPECT_EQ(features, expected);
}

TEST(WTArea, IsScaledAndGivesTheLengthsOfTheRules) {
  alignas(8) uint8_t memory[kWTRamSize] = {};
  auto* state = reinterpret_cast<WTRecogState*>(memory);
  // Up to 254 the area is stored as it is. A larger one is scaled by its longer side: 1000 by 500
  // becomes 254 by 127. The four lengths are globals, so the latest area set counts for them,
  // whichever state it was set in.
  const struct {
    uint16_t right, bottom, storedRight, storedBottom, fullScreen, dot, delta, shortLen, longLen;
  } kCases[] = {
      {200, 60, 200, 60, 0, 5, 1, 6, 15},
      {254, 254, 254, 254, 0, 9, 5, 18, 45},
      {1000, 500, 254, 127, 1, 6, 3, 12, 31},
  };
  for (const auto& c : kCases) {
    EXPECT_EQ(WTSetWriteArea(0, 0, c.right, c.bottom, state), kWTOk);
    EXPECT_EQ(state->areaRight, c.storedRight);
    EXPECT_EQ(state->areaBottom, c.storedBottom);
    // The longer side before scaling, so 1000 in the last case.
    EXPECT_EQ(state->areaMax, std::max(c.right, c.bottom));
    EXPECT_EQ(state->fullScreen, c.fullScreen);
    EXPECT_EQ(g_WTDotSize, c.dot);
    EXPECT_EQ(g_WTDeltaValue, c.delta);
    EXPECT_EQ(g_WTShortStrokeLen, c.shortLen);
    EXPECT_EQ(g_WTLongStrokeLen, c.longLen);
  }
  // An area without width is refused, and the one from the last case stays in force for the ink
  // below.
  EXPECT_EQ(WTSetWriteArea(10, 0, 10, 5, state), kWTBadArgument);

  // Outside the area ink lies on its border: 255 would read as a mark.
  Ink ink = Ink().point(500, 250).point(5000, 1004).up().end();
  EXPECT_EQ(WTNormDataEx2(ink.data(), ink.pairs(), state), kWTOk);
  // 500 gives 127, and 250 * 254 / 1000 = 63.5 is cut to 63. 1004 would just reach 255 and is held
  // at 254. The pair 255, 0 ends the stroke and 255, 255 the ink.
  const uint8_t expected[] = {127, 63, 254, 254, 255, 0, 255, 255};
  EXPECT_TRUE(std::equal(std::begin(expected), std::end(expected), reinterpret_cast<uint8_t*>(ink.data())));
}

TEST(WTNormData, KeepsProportions) {
  alignas(8) uint8_t memory[kWTRamSize] = {};
  // The box of the ink and where its far corner ends up; the near one goes to 0, 0. Small ink
  // isn't enlarged. 255 by 2 shows the cut: 2 * 254 / 255 = 1.99 becomes 1.
  const struct {
    int width, height, x, y;
  } kCases[] = {{100, 40, 100, 40}, {600, 300, 254, 127}, {255, 2, 254, 1}, {0, 0, 0, 0}};
  for (const auto& c : kCases) {
    Ink ink = Ink().point(70, 3000).point(70 + c.width, 3000 + c.height).up().end();
    EXPECT_EQ(WTNormData(ink.data(), ink.pairs(), reinterpret_cast<WTRecogState*>(memory)), kWTOk);
    const auto* pairs = reinterpret_cast<uint8_t*>(ink.data());
    const int values[] = {pairs[0], pairs[1], pairs[2], pairs[3], pairs[4], pairs[5], pairs[6], pairs[7]};
    const int expected[] = {0, 0, c.x, c.y, 255, 0, 255, 255};
    EXPECT_TRUE(std::equal(std::begin(values), std::end(values), std::begin(expected))) << c.width;
  }
}

TEST(FastSqrt2, IsTheNearestIntegerAndNeverFarOff) {
  // Pairs around the points where rounding changes: 2.5 * 2.5 = 6.25 lies between 6 and 7, and
  // 119.5 * 119.5 = 14280.25 between 14280 and 14281. Below 14400 the result has to be exact; from
  // there on it may be off by 1.
  for (uint32_t n : {0u, 1u, 2u, 3u, 6u, 7u, 14280u, 14281u, 14399u}) {
    EXPECT_EQ(FastSqrt2(n), std::lround(std::sqrt(n))) << n;
  }
  for (uint32_t n = 14400; n < 4200000000u; n += n / 7) EXPECT_NEAR(FastSqrt2(n), std::sqrt(n), 1) << n;
}

TEST(WTRemoveControlCodes, ClosesTheGapsAndKeepsTheFirst) {
  // The space in front stays because it is the first code, while the later one goes along with
  // '\r'. 'B' moves up, and the freed places are filled with 0xFFFF.
  uint16_t codes[] = {0x20, 'A', '\r', ' ', 'B'};
  WTRemoveControlCodes(codes, 5);
  const uint16_t expected[] = {0x20, 'A', 'B', 0xFFFF, 0xFFFF};
  EXPECT_TRUE(std::equal(std::begin(codes), std::end(codes), expected));
}

}  // namespace
