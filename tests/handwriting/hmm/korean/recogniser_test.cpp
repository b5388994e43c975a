// The recogniser of Korean strokes: from ink to an order of candidates, and with models that it has to refuse.
#include <gtest/gtest.h>

#include <functional>

#include "handwriting/ground/records/seg_line.h"
#include "handwriting/hmm/korean/candidates.h"
#include "handwriting/hmm/korean/carver.h"
#include "handwriting/hmm/korean/model.h"
#include "handwriting/hmm/korean/recognition.h"
#include "handwriting/hmm/korean/search.h"
#include "tests/support/khw_trainer.h"

namespace {

const std::u16string kSyllables = u"가나다라마바사아";

const std::vector<uint8_t>& Trained() {
  static const std::vector<uint8_t> model = [] {
    std::mt19937 random(1);
    KhwTrainer trainer;
    for (char16_t c : kSyllables) {
      for (int i = 0; i < 12; ++i) trainer.add(c, Draw(HangulWriter::syllable(c), random));
    }
    return trainer.train().bytes();
  }();
  return model;
}

Ink Written(char16_t syllable) {
  std::mt19937 random(2);
  return Draw(HangulWriter::syllable(syllable), random);
}

// The list after the recogniser has seen the ink.
std::u16string Ranked(KhwRecogniser& recogniser, const Ink& ink, const std::u16string& candidates, uint16_t close) {
  EXPECT_EQ(recogniser.prepare(ink), 0);
  uint16_t codes[kKhwMaxCandidates + 1];
  std::fill(std::copy(candidates.begin(), candidates.end(), codes), std::end(codes), 0xFFFF);
  HcrSegLineInfo line = {};
  line.engine = recogniser.engine();
  EXPECT_EQ(KhwHmmApiRecog(line, recogniser.points.data(), recogniser.count, codes, &close), kKhwOk);
  EXPECT_EQ(recogniser.state()->busy, 0);
  return {codes, std::find(codes, std::end(codes), 0xFFFF)};
}

TEST(KoreanStrokes, NameTheSyllable) {
  KhwRecogniser recogniser;
  ASSERT_EQ(recogniser.bind(Trained()), kKhwOk);
  for (char16_t c : kSyllables) {
    EXPECT_EQ(Ranked(recogniser, Written(c), u"", 0)[0], c);
    // Close candidates are ranked again, the others stay behind them.
    const std::u16string ranked = Ranked(recogniser, Written(c), std::u16string(u"하") + c + u"차", 2);
    EXPECT_EQ(ranked[0], c);
    EXPECT_NE(ranked.find(u'하'), ranked.npos);
    EXPECT_NE(ranked.find(u'차'), ranked.npos);
  }
  EXPECT_EQ(Ranked(recogniser, Ink().point(10, 10).up().point(10, 30).up().end(), u"가나", 2), u"가나");
  EXPECT_EQ(Ranked(recogniser, Ink().line(10, 10, 10, 400).up().end(), u"가나", 2), u"가나") << "half a syllable";
}

TEST(KoreanStrokes, NothingIsRankedWithoutAModel) {
  KhwRecogniser recogniser;
  ASSERT_EQ(recogniser.bind(Trained()), kKhwOk);
  ASSERT_EQ(recogniser.bind({}), kKhwBadModel);
  EXPECT_EQ(Ranked(recogniser, Written(u'나'), u"가나", 2), u"가나");
}

TEST(KoreanStrokes, AStateMayKeepOneReading) {
  KhwRecogniser recogniser;
  const std::vector<uint8_t>& model = Trained();
  ASSERT_EQ(recogniser.bind(model), kKhwOk);
  KhwHmmState* state = recogniser.state();
  KhwCarver carve(state->search.in(state), KhwHmmApiGetConstRamSize());
  auto* search = carve.take<KhwHmmSearch>();
  ASSERT_EQ(KhwHmmLoadModel({model.data(), model.size()}, search, &carve), kKhwOk);
  state->keptReadings = 1;
  KhwHmmInitRecognizer(*state, search, &carve);
  for (char16_t c : kSyllables) EXPECT_EQ(Ranked(recogniser, Written(c), u"", 0)[0], c);
}

// Coordinates after the scaling to a height of 64.
TEST(KoreanStrokes, Preparation) {
  using Points = std::vector<uint16_t>;
  const struct {
    const char* what;
    Ink ink;
    int status;
    Points prepared;
  } kCases[] = {
      {"nine units high", Ink().point(5, 5).point(5, 14).up().end(), 1009, {}},
      {"no points", Ink().up().end(), 1009, {}},
      {"ten units high", Ink().point(5, 5).point(6, 15).up().end(), 0, {0, 0,  0, 7,  1,      14, 2,      21,
                                                                        2, 28, 3, 35, 4,      42, 4,      49,
                                                                        5, 56, 6, 64, 0xFFFF, 0,  0xFFFF, 0xFFFF}},
      {"steps of 8 and 9",
       Ink().point(0, 0).point(8, 0).point(17, 0).up().point(0, 64).up().end(),
       0,
       {0, 0, 8, 0, 12, 0, 17, 0, 0xFFFF, 0, 0, 64, 0xFFFF, 0, 0xFFFF, 0xFFFF}},
      {"short steps join",
       Ink().point(0, 0).point(1, 0).point(2, 0).point(3, 0).point(4, 0).up().point(0, 64).up().end(),
       0,
       {0, 0, 3, 0, 4, 0, 0xFFFF, 0, 0, 64, 0xFFFF, 0, 0xFFFF, 0xFFFF}},
      {"far too wide", Ink().point(0, 0).point(40000, 10).up().end(), 1000, {}},
  };
  KhwRecogniser recogniser;
  for (const auto& c : kCases) {
    EXPECT_EQ(recogniser.prepare(c.ink), c.status) << c.what;
    if (c.status == 0) {
      EXPECT_EQ(Points(recogniser.points.begin(), recogniser.points.begin() + 2 * recogniser.count), c.prepared)
          << c.what;
    }
  }
}

TEST(KoreanStrokes, OrderOfCandidates) {
  const struct {
    const char16_t *recognised, *listed;
    int close;
    const char16_t* ranked;
  } kCases[] = {
      {u"yz", u"xy", 2, u"yx"},   // both name y
      {u"y", u"xyz", 2, u"yxz"},  // the list loses nobody
      {u"yy", u"xy", 2, u"yx"},   // and has each once
      {u"yxy", u"", 0, u"yx"},    //
      {u"x", u"abcdefghij", 9, u"xabcdefghi"},
      {u"xy", u"abcdefghij", 8, u"abcdefghij"},
  };
  for (const auto& c : kCases) {
    const std::u16string recognised = c.recognised, listed = c.listed;
    uint16_t syllables[kKhwMaxPaths], codes[kKhwMaxCandidates + 1];
    std::copy(recognised.begin(), recognised.end(), syllables);
    std::fill(std::copy(listed.begin(), listed.end(), codes), std::end(codes), 0xFFFF);
    const int32_t count = KhwHmmUpdateCandidates(syllables, static_cast<int32_t>(recognised.size()), c.close, codes);
    EXPECT_EQ(std::u16string(codes, codes + count), c.ranked) << count;
    EXPECT_EQ(codes[count], 0xFFFF);
  }
}

KhwModelImage OneLetter() { return KhwModelImage().withOneLetter(); }

TEST(KoreanStrokes, ModelsThatDontHoldTogether) {
  using Change = std::function<void(KhwModelImage&)>;
  const struct {
    const char* what;
    int status;
    Change change;
  } kCases[] = {
      {"whole", 2000, [](KhwModelImage&) {}},
      {"a codeword too high", 2107, [](KhwModelImage& m) { m.components[0][3] = 64; }},
      {"a component without a weight", 2107, [](KhwModelImage& m) { m.weights.clear(); }},
      {"more components than there are", 2107, [](KhwModelImage& m) { m.hmms[0].componentCounts[0] = 2; }},
      {"no state", 2107,
       [](KhwModelImage& m) {
         m.hmms[0] = {"a", {}, KhwModelImage::row(0)};
       }},
      {"too many states", 2107,
       [](KhwModelImage& m) {
         m.hmms[0] = {"a", std::vector<int>(9), KhwModelImage::row(9)};
       }},
      {"a matrix of another size", 2107, [](KhwModelImage& m) { m.hmms[0].moves = KhwModelImage::row(2); }},
      {"a weight that is no number", 2107, [](KhwModelImage& m) { m.hmms[0].moves[1][1] = NAN; }},
      {"a name without an end", 2107, [](KhwModelImage& m) { m.hmms[0].name = "abcd"; }},
      {"too many phones", 2107, [](KhwModelImage& m) { m.words[0].phones.resize(7); }},
      {"a word that isn't there", 2108, [](KhwModelImage& m) { m.nodes[1].word = "b"; }},
      {"a state model that isn't there", 2107, [](KhwModelImage& m) { m.nodes[0].hmm = 2; }},
      {"a circle without a state model", 2107, [](KhwModelImage& m) { m.nodes[1].links = {2}; }},
      {"a circle with one", 2000,
       [](KhwModelImage& m) {
         m.nodes[1].links = {1, KhwModelImage::kExit};
       }},
      {"a syllable of 17 units", 2107, [](KhwModelImage& m) { m.syllables[std::vector<uint16_t>(17)] = 1; }},
      {"more letters than there is room", 2009,
       [](KhwModelImage& m) {
         for (uint32_t i = 0; i < 20000; ++i) m.words.push_back({i, "w" + std::to_string(i), {}});
       }},
      {"a second model of a name", 2000,
       [](KhwModelImage& m) {
         m.hmms.insert(m.hmms.begin(), {"a", std::vector<int>(3), KhwModelImage::row(3)});
         m.nodes[0].hmm = 2;
       }},
  };
  KhwRecogniser recogniser;
  for (const auto& c : kCases) {
    KhwModelImage model = OneLetter();
    c.change(model);
    EXPECT_EQ(recogniser.bind(model.bytes()), c.status) << c.what;
    if (c.status == kKhwOk) {
      EXPECT_EQ(Ranked(recogniser, Written(u'나'), u"나", 0)[0], u'가') << c.what;
    }
  }
}

// Layers of nodes that only pass tokens on: there are more ways through them than could ever be followed.
TEST(KoreanStrokes, ManyWaysWithinAFrame) {
  KhwModelImage model = OneLetter();
  constexpr uint32_t kLayers = 40;
  for (uint32_t i = 0; i < 2 * kLayers; ++i) {
    const uint32_t next = 100 + (i / 2 + 1) * 2;
    model.nodes.push_back({0, 100 + i, 0, "", {next, next + 1}});
  }
  model.nodes[1].links = {100, 101};
  KhwRecogniser recogniser;
  ASSERT_EQ(recogniser.bind(model.bytes()), kKhwOk);
  EXPECT_EQ(Ranked(recogniser, Written(u'나'), u"나", 0)[0], u'가');
}

TEST(KoreanStrokes, DamagedModels) {
  const std::vector<uint8_t>& whole = Trained();
  constexpr size_t kTablesEnd = 4 + 2 * 23 * 64 * 64;  // any value is a value there
  const Ink ink = Written(u'나');
  KhwRecogniser recogniser;
  std::mt19937 random(1);
  int refused = 0, used = 0;
  for (size_t at = 0; at < whole.size(); at += at < 4 || at >= kTablesEnd ? 1 + random() % 12 : kTablesEnd - 4) {
    std::vector<uint8_t> model = whole;
    model[at] = static_cast<uint8_t>(random());
    if (recogniser.bind(std::move(model)) == kKhwOk) {
      uint16_t codes[kKhwMaxCandidates + 1] = {0xFFFF}, close = 0;
      HcrSegLineInfo line = {};
      line.engine = recogniser.engine();
      ASSERT_EQ(recogniser.prepare(ink), 0);
      KhwHmmApiRecog(line, recogniser.points.data(), recogniser.count, codes, &close);
      ++used;
    } else {
      ++refused;
    }
    EXPECT_NE(recogniser.bind({whole.begin(), whole.begin() + static_cast<ptrdiff_t>(at)}), kKhwOk);
  }
  EXPECT_GT(refused, 10);
  EXPECT_GT(used, 10);
}

}  // namespace
