// Trains the European decoder on a font of single lines and tries it on words drawn anew.
//
//   apt-get install hershey-fonts-data
//   tools/get_english_words.sh words.txt
//   train_decoder /usr/share/hershey-fonts/futural.jhf words.txt decoder.image [WORDS]
//
// WORDS is how many of the list the decoder knows. The words are described by the directions of the pen around each
// point, which is less than the library makes of a line: this shows the decoder alone at work.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "handwriting/hmm/decoder/decoder.h"
#include "handwriting/hmm/records/result.h"
#include "tests/support/decoder_trainer.h"
#include "tests/support/utf8.h"

namespace {

constexpr int kCopies = 200, kRounds = 10;  // of each letter to learn from
constexpr int kTests = 500;
constexpr double kStep = 3;  // between points, where a small letter is 14 high
constexpr int kAround = 10;  // steps on each side of a point
constexpr int kLanguage = 11;

struct Point {
  double x, y;
};
using Stroke = std::vector<Point>;

struct Glyph {
  double left = 0, right = 0;
  std::vector<Stroke> strokes;
};

// The printable characters from the space on, one a line: five unread characters, the number of pairs in three, then
// pairs of letters around 'R'. The first pair is the margins, " R" lifts the pen.
std::vector<Glyph> ReadFont(const char* name) {
  std::vector<Glyph> glyphs;
  std::ifstream in(name);
  for (std::string line; std::getline(in, line);) {
    const size_t pairs = line.size() > 10 ? std::strtoul(line.substr(5, 3).c_str(), nullptr, 10) : 0;
    for (std::string more; line.size() < 8 + 2 * pairs && std::getline(in, more);) line += more;
    Glyph glyph;
    glyph.strokes.emplace_back();
    for (size_t i = 8; i + 1 < line.size(); i += 2) {
      const double x = line[i] - 'R', y = line[i + 1] - 'R';
      if (i == 8) {
        glyph.left = x;
        glyph.right = y;
      } else if (line[i] == ' ') {
        glyph.strokes.emplace_back();
      } else {
        glyph.strokes.back().push_back({x, y});
      }
    }
    glyphs.push_back(glyph);
  }
  return glyphs;
}

// A word as one hand writes it: points at equal distances, and where each letter and stroke ends.
struct DrawnWord {
  std::vector<Point> points;
  std::vector<int16_t> strokeEnds;  // the last point of each
  std::vector<int> letterEnds;      // the points up to there
};

class Writer {
 public:
  explicit Writer(const std::vector<Glyph>& font) : font_(font) {}

  bool knows(const std::u16string& text) const {
    return std::all_of(text.begin(), text.end(),
                       [this](char16_t c) { return c > u' ' && static_cast<size_t>(c - u' ') < font_.size(); });
  }

  DrawnWord draw(const std::u16string& text) {
    DrawnWord word;
    const double slant = off(0.2), wide = 1 + off(0.15), high = 1 + off(0.15);
    double left = 0;
    for (char16_t code : text) {
      const Glyph& glyph = font_[code - u' '];
      const double dy = off(1.5), size = 1 + off(0.1);
      for (const Stroke& drawn : glyph.strokes) {
        if (drawn.empty()) continue;
        Stroke stroke;
        const double sx = off(0.8), sy = off(0.8);
        for (const Point& p : drawn) {
          const double x = left + (p.x - glyph.left + sx) * size + off(0.6), y = (p.y + sy) * size + dy + off(0.6);
          stroke.push_back({wide * (x - slant * y), high * y});
        }
        addStroke(stroke, &word);
      }
      left += (glyph.right - glyph.left) * size + off(1.5);
      word.letterEnds.push_back(static_cast<int>(word.points.size()));
    }
    return word;
  }

 private:
  double off(double most) { return most * (static_cast<double>(random_()) / 2147483648. - 1); }

  static void addStroke(const Stroke& stroke, DrawnWord* word) {
    word->points.push_back(stroke[0]);
    double rest = kStep;
    for (size_t i = 1; i < stroke.size(); ++i) {
      const Point a = stroke[i - 1], b = stroke[i];
      const double length = std::hypot(b.x - a.x, b.y - a.y);
      double at = rest;
      for (; at <= length; at += kStep) {
        word->points.push_back({a.x + (b.x - a.x) * at / length, a.y + (b.y - a.y) * at / length});
      }
      rest = at - length;
    }
    word->strokeEnds.push_back(static_cast<int16_t>(word->points.size() - 1));
  }

  const std::vector<Glyph>& font_;
  std::mt19937 random_{1};
};

// For each point the cosine and the sine of the twenty steps around it.
std::vector<DecoderFrame> Describe(const std::vector<Point>& points) {
  std::vector<DecoderFrame> frames(points.size());
  const int count = static_cast<int>(points.size());
  for (int i = 0; i < count; ++i) {
    for (int k = 0; k < 2 * kAround; ++k) {
      const int from = i - kAround + k;
      if (from < 0 || from + 1 >= count) continue;
      const double x = points[from + 1].x - points[from].x, y = points[from + 1].y - points[from].y;
      const double length = std::max(std::hypot(x, y), 1e-9);
      frames[i][2 * k] = static_cast<float>(x / length);
      frames[i][2 * k + 1] = static_cast<float>(y / length);
    }
  }
  return frames;
}

std::vector<std::u16string> ReadWords(const char* name, size_t most, const Writer& writer) {
  std::vector<std::u16string> words;
  std::ifstream in(name);
  for (std::string line; words.size() < most && std::getline(in, line);) {
    const std::u16string word = Utf16(line);
    if (!line.empty() && line[0] != '#' && writer.knows(word)) words.push_back(word);
  }
  return words;
}

std::vector<uint8_t> Train(const std::vector<std::u16string>& words, Writer* writer) {
  // Letters are learnt among their neighbours, for a frame sees these, too.
  DecoderTrainer trainer(3);
  std::map<char16_t, int> copies;
  for (int round = 1; round <= kRounds; ++round) {
    for (const std::u16string& text : words) {
      const auto isWanted = [&](char16_t c) { return copies[c] < round * kCopies / kRounds; };
      if (std::none_of(text.begin(), text.end(), isWanted)) continue;
      const DrawnWord word = writer->draw(text);
      const std::vector<DecoderFrame> frames = Describe(word.points);
      for (size_t i = 0, from = 0; i < text.size(); from = static_cast<size_t>(word.letterEnds[i++])) {
        trainer.add(text[i], {frames.begin() + static_cast<ptrdiff_t>(from), frames.begin() + word.letterEnds[i]});
        ++copies[text[i]];
      }
    }
  }
  const TrainedLetters letters = trainer.train();
  printf("%zu letters, %zu states\n", letters.states.size(), letters.tables.stateCount());
  DecoderImage image;
  letters.addTo(&image);
  // No counts: the word at place n of such lists is about 1 / n as frequent as the first.
  for (size_t i = 0; i < words.size(); ++i) {
    image.word(words[i], -std::log(static_cast<float>(i + 10)));
  }
  return image.bytes(letters.tables);
}

std::u16string TextOf(const HwrHmmLineResult& result, const HwrHmmSentence& sentence) {
  std::u16string text;
  for (uint32_t i = 0; i < sentence.wordCount; ++i) {
    if (i > 0) text += u' ';
    for (uint32_t k = 0; k < sentence.words[i].rowCount; ++k) {
      text += static_cast<char16_t>(result.rows[sentence.words[i].rows[k]].code);
    }
  }
  return text;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) {
    fprintf(stderr, "usage: train_decoder FONT.jhf WORDS OUT [COUNT]\n");
    return 2;
  }
  const std::vector<Glyph> font = ReadFont(argv[1]);
  Writer writer(font);
  const size_t most = argc > 4 ? std::strtoul(argv[4], nullptr, 10) : 20000;
  const std::vector<std::u16string> words = ReadWords(argv[2], most, writer);
  if (words.empty()) {
    fprintf(stderr, "no words that the font can write\n");
    return 1;
  }
  const std::vector<uint8_t> image = Train(words, &writer);
  std::ofstream(argv[3], std::ios::binary)
      .write(reinterpret_cast<const char*>(image.data()), static_cast<std::streamsize>(image.size()));

  uint32_t consumed = 0;
  const Bytes bytes(image.data(), image.size());
  const int32_t status = InitHWRDecModFromBuffer(bytes, &consumed, kLanguage, nullptr);
  if (status != kDecBound || !BindHwrGaussTables(bytes.from(consumed))) {
    fprintf(stderr, "the decoder refuses the image: %d\n", status);
    return 1;
  }
  const auto result = std::make_unique<HwrHmmLineResult>();
  int right = 0, inTen = 0;
  for (int i = 0; i < kTests; ++i) {
    const std::u16string& text = words[words.size() * static_cast<size_t>(i) / kTests];
    const DrawnWord word = writer.draw(text);
    const std::vector<DecoderFrame> frames = Describe(word.points);
    DecodeHWRDecMod(frames[0].data(), static_cast<int32_t>(frames.size()), word.strokeEnds.data(),
                    static_cast<int32_t>(word.strokeEnds.size()), kHwrLineStart | kHwrLineEnd);
    std::vector<uint16_t> ink;
    for (size_t p = 0, stroke = 0; p < word.points.size(); ++p) {
      ink.insert(ink.end(), {100, 100});
      if (static_cast<int>(p) != word.strokeEnds[stroke]) continue;
      ink.insert(ink.end(), {0xFFFF, 0});
      ++stroke;
    }
    result->rowCount = 0;
    const int32_t count = ProcessLattice(ink.data(), static_cast<int32_t>(ink.size() / 2), result.get());
    bool isRight = false, isIn = false;
    for (int32_t k = 0; k < count; ++k) {
      const bool isSame = TextOf(*result, result->sentences[k]) == text;
      isRight = isRight || (isSame && k == 0);
      isIn = isIn || isSame;
    }
    right += isRight;
    inTen += isIn;
  }
  printf("%d words in the dictionary; of %d drawn anew, %d are read rightly, %d are among the ten best\n",
         static_cast<int>(words.size()), kTests, right, inTen);
  return 0;
}
