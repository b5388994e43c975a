// Trains a handwriting database for a few hundred common Chinese characters and tries it on fresh drawings of them.
//
//   npm pack hanzi-writer-data && tar xzf hanzi-writer-data-*.tgz
//   train_characters package Handwriting_ZHsbUNps_db.dat [CHARACTERS]
//
// CHARACTERS is how many of the common ones, or the characters themselves. The stroke data are openly licensed (the
// package holds the terms); neither they nor the database belong in this tree. tests/support/strokes has a few simple
// characters in the same form.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

#include "handwriting/front/characters/api.h"
#include "tests/support/drawn_character.h"
#include "tests/support/utf8.h"
#include "tests/support/wt_trainer.h"

namespace {

// The most frequent ones first.
constexpr std::u16string_view kCommon =
    u"的一是不了在人有我他这个们中来上大为和国地到以说时要就出会可也你对生能而子那得于着下自之年过发后作里用道行所然"
    u"家种事成方多经么去法学如都同现当没动面起看定天分还进好小部其些主样理心她本前开但因只从想实日军者意无力它与长把"
    u"机十民第公此已工使情明性知全三又关点正业外将两高间由问很最重并物手应战向头文体政美相见被利什二等产或新己制身果"
    u"加西斯月话合回特代内信表化老给世位次度门任常先海通教儿原东声提立及比员解水名真论处走义各入几口认条平系气题活尔"
    u"更别打女变四神总何电数安少报才结反受目太量再感建务做接必场件计管期市直德资命山金指克许统区保至队形社便空决治展"
    u"马科司五基眼书非则听白却界达光放强即像难且权思王象完设式色路记南品住告类求据程北边死张该交规万取拉格望觉术领共"
    u"确传师观清今切院让识候带导争运";

constexpr int kTrainingCopies = 24, kTestCopies = 10;

// A number of common characters, or the text itself.
std::u16string Wanted(const std::string& argument) {
  if (argument.find_first_not_of("0123456789") != std::string::npos) return Utf16(argument);
  return std::u16string(kCommon.substr(0, std::strtoul(argument.c_str(), nullptr, 10)));
}

// The file says "medians":[[[x,y],...],...], a stroke a list, with y growing upwards from -124.
DrawnCharacter ReadCharacter(const std::string& folder, char16_t code) {
  std::ifstream file(folder + "/" + Utf8(code) + ".json");
  const std::string text((std::istreambuf_iterator<char>(file)), {});
  DrawnCharacter character;
  size_t at = text.find("\"medians\"");
  if (at == std::string::npos) return character;
  character.code = code;
  at = text.find('[', at);
  int depth = 0;
  do {
    const char c = text[at];
    if (c == '[') {
      if (++depth == 2) character.strokes.emplace_back();
      if (depth == 3) {
        char* end = nullptr;
        const double x = std::strtod(text.c_str() + at + 1, &end);
        character.strokes.back().push_back({x, 900 - std::strtod(end + 1, nullptr)});
      }
    } else if (c == ']') {
      --depth;
    }
  } while (depth > 0 && ++at < text.size());
  return character;
}

// A database of simplified Chinese that holds the model and nothing else: 10 offsets, the language, the model.
std::vector<uint8_t> DatabaseOf(const std::vector<uint8_t>& model) {
  constexpr uint32_t kLanguageAt = 40, kModelAt = 44;
  ByteWriter w;
  w.le32(kLanguageAt).le32(kModelAt);
  for (int section = 2; section < 10; ++section) w.le32(static_cast<uint32_t>(kModelAt + model.size()));
  return w.le16(0).align(4).add(model).take();
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: %s STROKE_DATA_FOLDER DATABASE [CHARACTERS]\n", argv[0]);
    return 2;
  }
  const std::u16string wanted = argc > 3 ? Wanted(argv[3]) : std::u16string(kCommon);
  std::vector<DrawnCharacter> characters;
  for (char16_t c : wanted) {
    characters.push_back(ReadCharacter(argv[1], c));
    if (characters.back().strokes.empty()) {
      std::fprintf(stderr, "no strokes for %s in %s\n", Utf8(c).c_str(), argv[1]);
      return 1;
    }
  }

  if (characters.empty()) {
    std::fprintf(stderr, "no characters to learn\n");
    return 1;
  }

  std::mt19937 random(1);
  WTTrainer trainer;
  for (const DrawnCharacter& c : characters) {
    for (int i = 0; i < kTrainingCopies; ++i) trainer.add(c.code, Draw(c, random));
  }
  const std::vector<uint8_t> model = trainer.train().bytes();

  alignas(8) static uint8_t memory[kWTRamSize];
  auto* recogniser = reinterpret_cast<WTRecogState*>(memory);
  if (const int status = WTRecognizeInit(memory, kWTRamSize, Bytes(model.data(), model.size()))) {
    std::fprintf(stderr, "the model is refused: %d\n", status);
    return 1;
  }
  int right = 0, listed = 0, total = 0;
  for (const DrawnCharacter& c : characters) {
    for (int i = 0; i < kTestCopies; ++i, ++total) {
      Ink ink = Draw(c, random);
      uint16_t codes[10], scores[10];
      std::fill(codes, codes + 10, uint16_t{0xFFFF});
      WTNormData(ink.data(), ink.pairs(), recogniser);
      WTRecognizeEx2(ink.data(), nullptr, ink.pairs(), 10, codes, scores, nullptr, 0, recogniser);
      right += codes[0] == c.code;
      listed += std::find(codes, codes + 10, c.code) != codes + 10;
    }
  }

  const std::vector<uint8_t> database = DatabaseOf(model);
  std::ofstream file(argv[2], std::ios::binary);
  file.write(reinterpret_cast<const char*>(database.data()), static_cast<std::streamsize>(database.size()));
  if (!file.flush()) {
    std::fprintf(stderr, "can't write %s\n", argv[2]);
    return 1;
  }
  std::printf("%zu characters, %zu bytes; of %d fresh drawings %.1f %% read right, %.1f %% among the first ten\n",
              characters.size(), database.size(), total, 100. * right / total, 100. * listed / total);
  return 0;
}
