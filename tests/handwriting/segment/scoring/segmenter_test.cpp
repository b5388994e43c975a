// What a run of groups scores as a character.
#include "handwriting/segment/scoring/segmenter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "handwriting/segment/grouping/groups.h"
#include "tests/support/hwr_image.h"
#include "tests/support/text_line.h"

namespace {

// A cut model of simplified Chinese. All mixtures are out of reach until one is set.
struct CutModel {
  GmmSize size = GmmSizeOf(0, 0);
  std::vector<float> values;

  // bytes() counts bytes and a value takes four, hence the division.
  explicit CutModel(float everywhere = 0) : values(size.bytes() / 4, everywhere) {
    // The model begins with a row of zeros and a row of 1/64, a value each for every feature.
    // prefer divides its centres by 64 to suit them.
    std::fill_n(at(0), size.features, 0.f);
    std::fill_n(at(size.features), size.features, 1.f / 64);
    // The constants get 1e8 on top of the common value. That keeps mixtures out of reach until
    // prefer lowers the first one of either class.
    std::fill_n(constants(0), size.mixtures, everywhere + 1e8f);
    std::fill_n(constants(1), size.mixtures, everywhere + 1e8f);
  }
  float* at(size_t i) { return values.data() + i; }
  // Of a class: weights, means, inverse variances, constants.
  float* classAt(size_t c) {
    // Skips the two leading rows, then whole classes. A class holds two values for each mixture,
    // its weight and constant, and two for each mixture and feature.
    return at(2 * size.features + c * (2 * size.mixtures + 2 * size.mixtures * size.features));
  }
  float* constants(size_t c) { return classAt(c) + size.mixtures + 2 * size.mixtures * size.features; }
  // The first mixture of class B has its centre at these features, class A is equally far from everything.
  void prefer(const int16_t* features) {
    // The inverse variances of class A stay zero in a model made without a value, so no feature
    // moves it and its constant of 50 decides. Class B has 0 here and loses ground only with
    // distance from its centre.
    constants(0)[0] = 50;
    constants(1)[0] = 0;
    for (size_t d = 0; d < size.features; ++d) {
      // A feature of 128 gives a centre of 2, but 10000 gives 0 rather than 156.25.
      classAt(1)[size.mixtures + d] = features[d] == 10000 ? 0 : static_cast<float>(features[d]) / 64;
      classAt(1)[size.mixtures + size.mixtures * size.features + d] = 10;
    }
  }
  std::vector<uint8_t> bytes() const {
    std::vector<uint8_t> bytes(4 * values.size());
    std::memcpy(bytes.data(), values.data(), bytes.size());
    return bytes;
  }
};

class Segmenter : public testing::Test {
 protected:
  // Upright bars at these places.
  std::vector<int32_t> score(const std::vector<int>& places, const std::vector<uint8_t>& model = {}) {
    EXPECT_EQ(engine_.load(HwrImage(0).section(3, model).bytes()), 0);
    HwrSetRect(2000, 500, 60, engine_.block());
    ink_ = {};
    for (int x : places) ink_.line(x, 100, x + 10, 180).up();
    TextLine text(state(), ink_.end());
    hcrPreSegmentChnKorJap(&text.line, 0);
    // A test may score more than once, and the runs of an earlier call would shift the places in
    // runs_.
    runs_.clear();
    // It captures nothing, so that it can be passed as a plain function; the list to fill comes in
    // through who.
    const auto see = [](void* who, const ScoredRun& run) { static_cast<std::vector<ScoredRun>*>(who)->push_back(run); };
    EXPECT_EQ(SegmentAndShow(text.line, see, &runs_), 0);
    int32_t* scores = text.line.candScores;
    // Copies the scores up to their end mark, since the line they lie in is gone after the return.
    return {scores, std::find(scores, scores + 100, kScoresEnd)};
  }
  HwrEngineState* state() { return static_cast<HwrEngineState*>(engine_.block()); }

  HwrEngine engine_{1965328};
  Ink ink_;
  std::vector<ScoredRun> runs_;
};

TEST_F(Segmenter, ScoresEveryRunThatMayBeACharacter) {
  using Scores = std::vector<int32_t>;
  EXPECT_EQ(score({40}), Scores()) << "a single group needs no score";
  EXPECT_EQ(score({40, 100}), Scores({0, 0, 0})) << "without a model";
  // Runs are listed by first group, then by last: 1, 1-2, 1-3, 2, 2-3, 3. The three zeros are the
  // single groups, and the joined ones get -20000.
  EXPECT_EQ(score({40, 340, 640}), Scores({0, -20000, -20000, 0, -20000, 0})) << "too wide for one character";
}

TEST_F(Segmenter, TheModelTellsAWholeCharacter) {
  // A first pass without a model, just to learn the features of the runs. Run 1 joins the bars at
  // 40 and 80, and the model is then centred on it.
  score({40, 80, 240});
  ASSERT_FALSE(runs_[1].isTooWide);
  CutModel model;
  model.prefer(runs_[1].features);
  const std::vector<int32_t> scores = score({40, 80, 240}, model.bytes());
  EXPECT_EQ(std::max_element(scores.begin(), scores.end()) - scores.begin(), 1);
  EXPECT_NEAR(scores[1], 5000, 2);
}

TEST_F(Segmenter, AMadModelStaysWithinLimits) {
  // The value goes into weights, means, variances and constants alike, so sums may overflow or
  // become NaN before they are turned into whole numbers.
  for (float value : {NAN, INFINITY, -INFINITY, 3e38f, -3e38f}) {
    CutModel model(value);
    for (int32_t s : score({40, 80, 240}, model.bytes())) EXPECT_LE(std::abs(s), 5000000) << value;
  }
}

TEST_F(Segmenter, AModelThatIsTooShortIsRefused) {
  std::vector<uint8_t> model = CutModel().bytes();
  // Short by a single value.
  model.resize(model.size() - 4);
  EXPECT_EQ(engine_.load(HwrImage(0).section(3, model).bytes()), kHwrBadDatabase);
  EXPECT_EQ(engine_.load(HwrImage(0, 44).section(9, model).bytes(), {}, 1), kHwrBadDatabase);
}

TEST_F(Segmenter, TheCallerCanStop) {
  engine_.load(HwrImage(0).bytes());
  Ink ink = Ink().line(40, 100, 40, 180).up().line(80, 100, 80, 180).up().line(300, 100, 300, 180).up();
  TextLine text(state(), ink.end());
  hcrPreSegmentChnKorJap(&text.line, 0);
  // A mark to show that a stopped call leaves the scores alone. The flag is set only after
  // grouping, so it is the scoring that meets it.
  text.line.candScores[0] = 77;
  state()->stopFlag = 1;
  EXPECT_EQ(hcrGmmSegment(text.line), kHwrStopped);
  EXPECT_EQ(text.line.candScores[0], 77);
}

}  // namespace
