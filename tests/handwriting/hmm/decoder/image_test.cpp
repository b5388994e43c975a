// What the decoder makes of its image, a damaged one included.
#include <gtest/gtest.h>

#include <memory>
#include <random>

#include "handwriting/hmm/decoder/module.h"
#include "tests/support/decoder_line.h"

namespace {

std::vector<uint8_t> SmallImage() {
  PoseLetters letters(3);
  letters.words({u"ab", u"b", u"c", u","}).image.mayFollow(u",").pair(u"ab", u"b", -1).pair(u"b", u"c", -2);
  return letters.bytes();
}

// Behind the flag, the letters and the tree.
size_t LanguageModelAt(const std::vector<uint8_t>& image) {
  const Bytes bytes(image.data(), image.size());
  const size_t tree = 4 + bytes.le32(4);
  return tree + bytes.le32(tree);
}

TEST(DecoderImageTest, CodesOfWordsBehindOthers) {
  constexpr uint8_t kZero = DecoderImage::kZeroCode;
  PoseLetters letters(3);
  letters.words({u"a", u"b", u"c"}).image.pair(u"a", u"b", -1).backOff(u"a", -0.5f).backOff(u"b", -1000);
  BoundDecoder decoder(letters.bytes());
  ASSERT_EQ(decoder.status(), 0);
  const HwrNGramLm* lm = &BoundHWRDecMod()->nGramLm;
  const int a = 2, b = 3, c = 4;
  struct {
    int history, word;
    uint8_t code;
  } const cases[] = {
      {kHistoryLineEnd, a, 0},
      {kHistoryLineStart, 0, kZero},
      {kHistoryLineStart, a, 0},
      {kHistoryNone, a, 230},
      {a, b, 240},
      {a, c, 225},
      {b, 0, 0},  // the line's start follows nothing, whatever the back-off says
  };
  for (const auto& each : cases) {
    EXPECT_EQ(NGramTransProb(lm, each.history, each.word), each.code) << each.history << ' ' << each.word;
  }
  EXPECT_EQ(AddCodes(lm, 0, 1), 0);
  EXPECT_EQ(AddCodes(lm, 1, kZero), 1);
}

TEST(DecoderImageTest, TheVocabularyHasALimit) {
  std::vector<uint8_t> image = SmallImage();
  const size_t model = LanguageModelAt(image), end = model + Bytes(image.data(), image.size()).le32(model);
  // The codes of the words stand last in their section: lengthened, there are enough for any number of words.
  for (const auto& [count, status] : {std::pair{65499u, 0}, {65500u, kDecBadNGram + 0}}) {
    std::vector<uint8_t> large = image;
    large.insert(large.begin() + static_cast<ptrdiff_t>(end), 65500, 250);
    ByteWriter w;
    w.add(large).setLe32(model, static_cast<uint32_t>(end - model + 65500)).setLe32(model + 32, count);
    w.setLe32(model + 12, 0);  // without histories
    BoundDecoder decoder(w.take());
    EXPECT_EQ(decoder.status(), status) << count;
  }
}

// Binds an image and reads a line with it; false when it is refused. Nothing is copied: this runs thousands of times.
bool ReadWith(const std::vector<uint8_t>& image, size_t size, const PoseLine& line, HwrHmmLineResult* result) {
  uint32_t consumed = 0;
  const Bytes bytes(image.data(), size);
  ReleaseHWRDecMod();
  if (InitHWRDecModFromBuffer(bytes, &consumed, 11, nullptr) != kDecBound) return false;
  if (!BindHwrGaussTables(bytes.from(consumed))) return false;
  DecodeHWRDecMod(line.frames[0].data(), static_cast<int32_t>(line.frames.size()), line.bounds.data(),
                  static_cast<int32_t>(line.bounds.size()), kHwrLineStart | kHwrLineEnd);
  result->rowCount = 0;
  CvtResultHWRDecMod(line.ink.data(), line.points(), result, &result->sentences[0]);
  ProcessLattice(line.ink.data(), line.points(), result);
  return true;
}

// Every byte of the model, and of the tables those that lead somewhere, takes other values. What isn't refused reads
// something.
TEST(DecoderImageTest, ADamagedImageIsRefusedOrReadSomehow) {
  std::vector<uint8_t> image = SmallImage();
  const auto result = std::make_unique<HwrHmmLineResult>();
  PoseLine line;
  line.write(u"ab,").write(u"b").write(u"c");
  ASSERT_TRUE(ReadWith(image, image.size(), line, result.get()));
  ASSERT_GT(result->rowCount, 0);

  const size_t model = image.size() - PoseLetters(3).tables.bytes().size(), behindTables = image.size() - 500;
  std::mt19937 random(1);
  int refused = 0, read = 0;
  const auto damage = [&](size_t at, uint8_t change) {
    image[at] ^= change;
    ++(ReadWith(image, image.size(), line, result.get()) ? read : refused);
    image[at] ^= change;
  };
  const size_t scores = LanguageModelAt(image) + 40;
  for (size_t at = 0; at < model; ++at) {
    if (at >= scores && at < scores + 1024 && at % 29) continue;  // much of the same
    damage(at, at % 3 == 0 ? 0x01 : 0xFF);
  }
  for (size_t at = behindTables; at < image.size(); at += 3) damage(at, 0x80);
  for (int i = 0; i < 50; ++i) damage(model + random() % (image.size() - model), 0xFF);
  EXPECT_GT(refused, 100);
  EXPECT_GT(read, 100);
  for (size_t size = 0; size < image.size(); size += size < model + 8 ? 13 : 50021) {
    EXPECT_FALSE(ReadWith(image, size, line, result.get())) << size;
  }
  ReleaseHWRDecMod();
}

}  // namespace
