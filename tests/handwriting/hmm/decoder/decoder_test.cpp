// Lines of poses are read: the way from frames to words, and what the decoder answers when something is amiss.
#include "handwriting/hmm/decoder/decoder.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "handwriting/hmm/decoder/module.h"
#include "handwriting/hmm/decoder/stream.h"
#include "tests/support/decoder_line.h"

namespace {

std::vector<uint8_t> Dictionary(const std::vector<std::u16string>& words) {
  return PoseLetters(5).words(words).bytes();
}

TEST(Decoder, ReadsWordsOfALineInOnePieceOrMore) {
  BoundDecoder decoder(Dictionary({u"ab", u"abc", u"b", u"cab", u"de"}));
  ASSERT_TRUE(decoder.hasTables());
  PoseLine line;
  line.write(u"ab").write(u"cab").write(u"de");
  // At four frames a letter, ab fills frames 0 to 7, cab 8 to 19 and de 20 to 27, so both cuts
  // fall between words.
  const size_t end = line.frames.size(), second = 8, third = 20;
  EXPECT_EQ(decoder.read(line), "ab cab de");

  EXPECT_EQ(decoder.decode(line, 0, second, kHwrLineStart), 0);
  EXPECT_EQ(decoder.decode(line, second, end, kHwrLineEnd), 0);
  EXPECT_EQ(decoder.sentences(line)[0], "ab cab de");

  // A second start on the same decoder must drop what the line before it left behind, or its words
  // would show up in front of these.
  EXPECT_EQ(decoder.decode(line, 0, second, kHwrLineStart), 0);
  EXPECT_EQ(decoder.decode(line, second, third, kHwrLineGoesOn), 0);
  EXPECT_EQ(decoder.decode(line, third, end, kHwrLineEnd), 0);
  EXPECT_EQ(decoder.path(line), "ab cab de");
  EXPECT_EQ(decoder.sentences(line)[0], "ab cab de");
}

TEST(Decoder, TenSentencesOwnTheInkOfTheirLetters) {
  PoseLetters letters(5, 400);  // so alike that many words come into question
  BoundDecoder decoder(letters.words({u"ab", u"a", u"b", u"ac", u"c", u"bc", u"ad", u"dc"}).bytes());
  PoseLine line;
  line.write(u"abac");
  ASSERT_EQ(decoder.decode(line), 0);
  const std::vector<std::string> texts = decoder.sentences(line);
  ASSERT_EQ(texts.size(), 10u);
  EXPECT_EQ(std::count(texts.begin(), texts.end(), "ab ac"), 1);
  // The letters of a sentence tile the ink: runLength[1] is where a letter starts, runLength[2]
  // where it ends, and runLength[0] their difference. Carrying the end over in at shows a gap or
  // an overlap between letters, across words too.
  for (int i = 0; i < 10; ++i) {
    const HwrHmmSentence& sentence = decoder.result->sentences[i];
    int at = 0;
    for (uint32_t w = 0; w < sentence.wordCount; ++w) {
      for (uint32_t k = 0; k < sentence.words[w].rowCount; ++k) {
        const HwrHmmCharRow& row = decoder.result->rows[sentence.words[w].rows[k]];
        EXPECT_EQ(row.runLength[1], at);
        EXPECT_EQ(row.runLength[0], row.runLength[2] - row.runLength[1]);
        at = row.runLength[2];
      }
    }
    EXPECT_EQ(at, line.points()) << i;
  }
  // In the best path each letter is a stroke of four points and its lift.
  ASSERT_EQ(decoder.path(line), "ab ac");
  for (int i = 0; i < 4; ++i) EXPECT_EQ(decoder.result->rows[i].runLength[2], 5 * (i + 1));
}

// Each word has a twin that is written alike: there are more equally good sentences than could ever be followed.
TEST(Decoder, ALongLineOfAlikesIsReadSoon) {
  PoseLetters letters(3);
  letters.image.letter(u'A', {3, 4}).letter(u'B', {5, 6});
  BoundDecoder decoder(letters.words({u"ab", u"AB", u"Ab", u"c"}).bytes());
  PoseLine line;
  // Three spellings of ab at 60 places make 3^60 sentences, far too many to list before choosing
  // ten.
  for (int i = 0; i < 60; ++i) line.write(u"ab").write(u"c");
  ASSERT_EQ(decoder.decode(line), 0);
  const std::vector<std::string> texts = decoder.sentences(line);
  ASSERT_EQ(texts.size(), 10u);
  // A round takes five characters, two for ab, one for c and two spaces, and the last space is
  // missing: 60 * 5 - 1 = 299.
  for (const std::string& text : texts) EXPECT_EQ(text.size(), 60u * 5 - 1);
}

TEST(Decoder, AMarkBehindAWordBelongsToIt) {
  PoseLetters letters(3);
  // The comma is in the word list like the others; mayFollow lets it stand behind a word without a
  // space between them.
  letters.words({u"ab", u"c", u","}).image.mayFollow(u",");
  BoundDecoder decoder(letters.bytes());
  PoseLine line;
  line.write(u"c").write(u"ab,").write(u"c");
  ASSERT_EQ(decoder.decode(line), 0);
  EXPECT_EQ(decoder.path(line), "c ab, c");
  EXPECT_EQ(decoder.sentences(line)[0], "c ab, c");
}

TEST(Decoder, ALetterEndsOnlyAtABound) {
  BoundDecoder decoder(Dictionary({u"a", u"b", u"c"}));
  PoseLine apart, joined, dotted;
  apart.letter(u'c').up().letter(u'a').bound().letter(u'b').up();
  // Here a and b share a stroke with no bound inside, so one letter has to take all of it.
  joined.letter(u'c').up().letter(u'a').letter(u'b').up();
  // A stroke of one point has the same bound twice.
  dotted.letter(u'c').up().bound().letter(u'a').letter(u'b').up();
  decoder.decode(apart);
  EXPECT_EQ(decoder.path(apart), "c a b");
  for (const PoseLine& line : {joined, dotted}) {
    decoder.decode(line);
    // Whether a or b wins isn't fixed, so the length is checked: c, a space and one letter make
    // three.
    EXPECT_EQ(decoder.path(line).size(), 3u) << "one letter behind c, whichever: " << decoder.path(line);
  }
}

TEST(Decoder, AWordWrittenInOneStrokeIsRead) {
  BoundDecoder decoder(Dictionary({u"ab"}));
  PoseLine line;
  // No lift parts the two letters; the bound alone lets a end and b begin within the word.
  line.letter(u'a').bound().letter(u'b').up();
  EXPECT_EQ(decoder.read(line), "ab");
}

TEST(Decoder, WhatFollowsALineEndIsKeptWhenNoMoreInkComes) {
  BoundDecoder decoder(Dictionary({u"ab", u"cd"}));
  PoseLine line;
  line.write(u"ab").write(u"c");  // breaks off within a word
  ASSERT_EQ(decoder.decode(line, 0, 8, kHwrLineStart), 0);
  ASSERT_EQ(decoder.decode(line, 8, 12, kHwrLineGoesOn), 0);
  // An empty range with the end flag closes the line without adding a frame.
  ASSERT_EQ(decoder.decode(line, 0, 0, kHwrLineEnd), 0);
  EXPECT_EQ(decoder.path(line), "ab c");
}

TEST(Decoder, PairsOfWordsDecideBetweenAlikes) {
  PoseLetters letters(4);
  letters.words({u"a", u"b", u"c", u"d"});
  // Behind a the word c costs 0.1 and d goes by the back-off of -5; behind b it is the other way
  // round.
  letters.image.pair(u"a", u"c", -0.1f).pair(u"b", u"d", -0.1f).backOff(u"a", -5).backOff(u"b", -5);
  BoundDecoder decoder(letters.bytes());
  for (const auto& [first, text] : {std::pair{u'a', "a c"}, {u'b', "b d"}}) {
    PoseLine line;
    line.letter(first).up().letter(u'c').up();
    for (size_t i = 4; i < 8; ++i) line.frames[i] = {};  // might be c or d
    ASSERT_EQ(decoder.decode(line), 0);
    EXPECT_EQ(decoder.path(line), text);
  }
}

TEST(Decoder, TheBestLetterSurvivesEveryBeam) {
  BoundDecoder decoder(Dictionary({u"a", u"b"}));
  // The settings belong to the bound module, which is reached through a const pointer, and they
  // have to be changed after the binding.
  HwrDecInst* inst = const_cast<HwrDecInst*>(BoundHWRDecMod()->inst);
  inst->config.beamStep = inst->config.beamStepFloor = -500;  // takes away more than the beam is wide
  PoseLine line;
  for (int i = 0; i < 20; ++i) line.letter(u'a');
  line.up();
  ASSERT_EQ(decoder.decode(line), 0);
  EXPECT_EQ(decoder.path(line), "a");
}

TEST(Decoder, AStopEndsTheLineAndTheNextOneIsRead) {
  BoundDecoder decoder(Dictionary({u"ab"}));
  PoseLine line;
  line.write(u"ab");
  // A raised flag gives 2017 and no path; once it is lowered, the same decoder reads the line from
  // its start.
  decoder.stopFlag = 1;
  EXPECT_EQ(decoder.decode(line), 2017);
  EXPECT_EQ(decoder.path(line), "nothing");
  decoder.stopFlag = 0;
  EXPECT_EQ(decoder.read(line), "ab");
}

TEST(Decoder, IsBoundAnewForTheSameLanguage) {
  BoundDecoder decoder(Dictionary({u"ab"}));
  PoseLine line;
  line.write(u"ab");
  const std::vector<uint8_t> image = Dictionary({u"cd"});
  const Bytes bytes(image.data(), image.size());
  uint32_t consumed = 0;
  // The module keeps the address of this flag, so its value at the time of decoding counts: 1
  // stops the first attempt with complete tables, 0 lets the next one through. It has to outlive
  // those calls.
  uint16_t stopped = 1;
  ASSERT_EQ(InitHWRDecModFromBuffer(bytes, &consumed, 11, &stopped), kDecBound);
  EXPECT_EQ(decoder.decode(line), 2) << "its tables aren't bound yet";
  ASSERT_TRUE(BindHwrGaussTables(bytes.from(consumed)));
  EXPECT_EQ(decoder.decode(line), 2017);
  stopped = 0;
  EXPECT_EQ(decoder.read(PoseLine().write(u"cd")), "cd");
}

TEST(Decoder, TheImageIsNeverWrittenTo) {
  const std::vector<uint8_t> image = Dictionary({u"ab", u"b"});
  PoseLine line;
  line.write(u"ab");
  BoundDecoder first(image);
  EXPECT_EQ(first.read(line), "ab");
  EXPECT_EQ(first.image(), image);
  const float score = first.result->sentences[0].lmScore;
  // An image with the flag 1 has scores that are scaled already, by 9 for this language.
  std::vector<uint8_t> prepared = image;
  prepared[0] = 1;
  BoundDecoder second(prepared);
  EXPECT_EQ(second.read(line), "ab");
  // A part of -13 stays unscaled: a score of -4 from the first image goes with (-4 + 13) / 9 - 13
  // = -12 from the second.
  EXPECT_NEAR(second.result->sentences[0].lmScore + 13, (score + 13) / 9, 0.01);
}

TEST(Decoder, NothingIsReadWhileNothingIsBound) {
  BoundDecoder decoder({});
  EXPECT_EQ(decoder.status(), kDecNoImage);
  PoseLine line;
  line.write(u"a");
  EXPECT_EQ(decoder.decode(line), 2);
  EXPECT_EQ(decoder.path(line), "nothing");
  EXPECT_TRUE(decoder.sentences(line).empty());
}

}  // namespace
