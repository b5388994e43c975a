// Writes lines for the decoder and reads them: letters whose states are poses (see GaussImage::pose).
//
//   BoundDecoder decoder(PoseLetters(3).words({u"ab", u"c"}).bytes());
//   PoseLine line;
//   line.write(u"ab").write(u"c");
//   EXPECT_EQ(decoder.read(line), "ab c");
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "handwriting/hmm/decoder/decoder.h"
#include "handwriting/hmm/records/result.h"
#include "tests/support/decoder_image.h"

constexpr int kFramesPerState = 2;

// Letters from 'a' on, each of two states, and a comma of three. Up to 18 letters fit the 40 features; `price` is what
// keeps them apart.
struct PoseLetters {
  GaussImage tables;
  DecoderImage image;

  explicit PoseLetters(int letters, int32_t price = 2000) {
    for (uint16_t i = 0; i < letters; ++i) {
      const uint16_t first = static_cast<uint16_t>(2 * i + 3), second = static_cast<uint16_t>(first + 1);
      image.letter(static_cast<char16_t>(u'a' + i), {first, second});
    }
    image.letter(u',', {0, 1, 2});
    for (uint16_t state = 0; state < 2 * letters + 3; ++state) tables.pose(state, state, price);
  }
  PoseLetters& words(const std::vector<std::u16string>& words) {
    for (const std::u16string& word : words) image.word(word, -2);
    return *this;
  }
  std::vector<uint8_t> bytes() const { return image.bytes(tables); }
};

// A piece of a line, with a point for each frame.
struct PoseLine {
  std::vector<DecoderFrame> frames;
  std::vector<int16_t> bounds;
  std::vector<uint16_t> ink;

  // A comma is written so quickly that its last state doesn't show.
  PoseLine& letter(char16_t code) {
    const int first = code == u',' ? 0 : 2 * (code - u'a') + 3, last = code == u',' ? 1 : first + 1;
    for (int state = first; state <= last; ++state) {
      for (int i = 0; i < kFramesPerState; ++i) {
        frames.push_back(GaussImage::poseFrame(state));
        ink.insert(ink.end(), {100, 100});
      }
    }
    return *this;
  }
  // A letter may end here.
  PoseLine& bound() {
    bounds.push_back(static_cast<int16_t>(frames.size() - 1));
    return *this;
  }
  PoseLine& up() {
    ink.insert(ink.end(), {0xFFFF, 0});
    return bound();
  }
  // Each letter a stroke of its own.
  PoseLine& write(const std::u16string& text) {
    for (char16_t code : text) letter(code).up();
    return *this;
  }
  int32_t points() const { return static_cast<int32_t>(ink.size() / 2); }
};

// Binds an image and frees the decoder at the end.
class BoundDecoder {
 public:
  explicit BoundDecoder(std::vector<uint8_t> image, int32_t language = 11) : image_(std::move(image)) {
    uint32_t consumed = 0;
    status_ = InitHWRDecModFromBuffer(bytes(), &consumed, language, &stopFlag);
    if (status_ == kDecBound) hasTables_ = BindHwrGaussTables(bytes().from(consumed));
  }
  ~BoundDecoder() { ReleaseHWRDecMod(); }
  BoundDecoder(const BoundDecoder&) = delete;
  BoundDecoder& operator=(const BoundDecoder&) = delete;

  int32_t status() const { return status_; }
  bool hasTables() const { return hasTables_; }
  const std::vector<uint8_t>& image() const { return image_; }
  Bytes bytes() const { return Bytes(image_.data(), image_.size()); }

  // Decodes frames `from` to `to` of a line, with the bounds that lie among them.
  int32_t decode(const PoseLine& line, size_t from, size_t to, int32_t flags) {
    std::vector<int16_t> bounds;
    for (int16_t bound : line.bounds) {
      if (bound >= static_cast<int>(from) && bound < static_cast<int>(to)) bounds.push_back(bound);
    }
    return DecodeHWRDecMod(from < to ? line.frames[from].data() : nullptr, static_cast<int32_t>(to - from),
                           bounds.data(), static_cast<int32_t>(bounds.size()), flags);
  }
  int32_t decode(const PoseLine& line) { return decode(line, 0, line.frames.size(), kHwrLineStart | kHwrLineEnd); }

  // The sentences of the decoded line, as texts; the result keeps their rows.
  std::vector<std::string> sentences(const PoseLine& line) {
    *result = {};
    const int32_t count = ProcessLattice(line.ink.data(), line.points(), result.get());
    std::vector<std::string> texts;
    for (int32_t i = 0; i < count; ++i) texts.push_back(textOf(result->sentences[i]));
    return texts;
  }
  std::string read(const PoseLine& line) {
    if (decode(line) != 0) return "failed";
    const std::vector<std::string> texts = sentences(line);
    return texts.empty() ? "nothing" : texts[0];
  }
  // The best path alone.
  std::string path(const PoseLine& line) {
    *result = {};
    HwrHmmSentence* spare = &result->sentences[kHmmSentences - 1];
    return CvtResultHWRDecMod(line.ink.data(), line.points(), result.get(), spare) == 1 ? textOf(*spare) : "nothing";
  }

  std::string textOf(const HwrHmmSentence& sentence) const {
    std::string text;
    for (uint32_t i = 0; i < sentence.wordCount; ++i) {
      if (i > 0) text += ' ';
      for (uint32_t k = 0; k < sentence.words[i].rowCount; ++k) {
        text += static_cast<char>(result->rows[sentence.words[i].rows[k]].code);
      }
    }
    return text;
  }

  uint16_t stopFlag = 0;
  std::unique_ptr<HwrHmmLineResult> result = std::make_unique<HwrHmmLineResult>();

 private:
  std::vector<uint8_t> image_;
  int32_t status_ = 0;
  bool hasTables_ = false;
};
