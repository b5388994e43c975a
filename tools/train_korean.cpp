// Trains a Korean handwriting database, for the shapes of syllables and for their strokes, and tells how many fresh
// drawings it reads with and without the latter.
//
//   train_korean Handwriting_KOusUN_db.dat [SYLLABLES]
//
// SYLLABLES is how many of the common ones, or the syllables themselves. They are put together from drawn letters: no
// open data of written Korean is at hand.
#include <cstdio>
#include <cstdlib>

#include "tests/support/drawn_hangul.h"
#include "tests/support/files.h"
#include "tests/support/hwr_image.h"
#include "tests/support/khw_trainer.h"
#include "tests/support/utf8.h"
#include "tests/support/wt_trainer.h"

namespace {

constexpr std::u16string_view kCommon =
    u"이다는을에의가고하은도지로를한사기인리어시아대나자서정그들해부것일전수보스라게주제장여구소상면과성만"
    u"원공으비적안국경무관세신모생있동연조우미니했없반심분방선교습마되와산거내진유위말학계발화물문역용입개"
    u"재실결음오요저년월식건간러트드크르터바타카파차호회직권단강남북력업양영예활중체표감려같많때람던데합청"
    u"급금친석술속토품행설근각독논민노득배백번법변병복본봉불붙빛빠뿐살새색셔손쉬슬승씨알앞야약열였온옷왕왜"
    u"외욕운울웃응갈갑객걸검겁격견겨곳굴굳궁귀규균극글긴길깊까깨꺼껴꼭꽃꾸끝끼낌날낮났낸냄널넘넣녀놀높놓누"
    u"눈늘능늦닥닫달답당댁더덕덩덮뎌돈돌됐될두둘뒤든등디딸떤떨또뚜뛰뜨뜻랑랐래랜량렇레련렬령례론롱료루류륙"
    u"률른름릇릭린림립막맞매맥맨머먹먼멀멋메며명몇목몸못묘묵묻믿밀";

constexpr int kTrainingCopies = 48, kTestCopies = 5;
constexpr double kHaste = 2.5;         // of the hand that is read; it learns from calmer ones, too
constexpr int kMixedSyllables = 4000;  // from which the strokes of rarer letters are learned

std::u16string Wanted(const std::string& argument) {
  if (argument.find_first_not_of("0123456789") != std::string::npos) return Utf16(argument);
  return std::u16string(kCommon.substr(0, std::strtoul(argument.c_str(), nullptr, 10)));
}

// How many of the same drawings a database reads right.
int CountRight(const std::vector<uint8_t>& database, const std::vector<std::pair<char16_t, Ink>>& drawings) {
  HwrEngine engine(2000000);
  if (const int status = engine.load(database)) {
    std::fprintf(stderr, "the database is refused: %d\n", status);
    std::exit(1);
  }
  HwrSetRange(0xFFFF, engine.block());
  HwrSetRect(1000, 1000, 100, engine.block());
  int right = 0;
  for (auto [syllable, ink] : drawings) {
    uint16_t result[251] = {};
    HwrRecogChar(ink.data(), static_cast<uint16_t>(ink.pairs()), engine.block(), result, 10, nullptr, 0);
    right += result[0] == syllable;
  }
  return right;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) {
    std::fprintf(stderr, "usage: %s DATABASE [SYLLABLES]\n", argv[0]);
    return 2;
  }
  const std::u16string wanted = argc > 2 ? Wanted(argv[2]) : std::u16string(kCommon);
  std::mt19937 random(1);
  WTTrainer shapes;
  KhwTrainer strokes;
  for (char16_t c : wanted) {
    if (c < 0xAC00 || c > 0xD7A3) {
      std::fprintf(stderr, "%s is no syllable\n", Utf8(c).c_str());
      return 1;
    }
    const DrawnCharacter syllable = HangulWriter::syllable(c);
    for (int i = 0; i < kTrainingCopies; ++i) {
      const Ink ink = Draw(syllable, random, kHaste * (i % 3 + 1) / 3);
      shapes.add(c, ink);
      strokes.add(c, ink);
    }
  }
  if (wanted.empty()) {
    std::fprintf(stderr, "no syllables to learn\n");
    return 1;
  }
  for (int i = 0; argc < 3 && i < kMixedSyllables; ++i) {
    const auto c = static_cast<char16_t>(0xAC00 + random() % 11172);
    strokes.add(c, Draw(HangulWriter::syllable(c), random, kHaste));
  }

  HwrImage image(1);
  image.section(1, shapes.train().bytes());
  std::vector<std::pair<char16_t, Ink>> drawings;
  for (char16_t c : wanted) {
    for (int i = 0; i < kTestCopies; ++i) drawings.emplace_back(c, Draw(HangulWriter::syllable(c), random, kHaste));
  }
  const int byShape = CountRight(image.bytes(), drawings);
  const std::vector<uint8_t> database = image.section(6, strokes.train().bytes()).bytes();
  const int withStrokes = CountRight(database, drawings);

  if (!WriteFile(argv[1], database)) {
    std::fprintf(stderr, "can't write %s\n", argv[1]);
    return 1;
  }
  const double total = static_cast<double>(drawings.size()) / 100;
  std::printf("%zu syllables, %zu bytes; of %zu fresh drawings %.1f %% read right by shape, %.1f %% by strokes, too\n",
              wanted.size(), database.size(), drawings.size(), byShape / total, withStrokes / total);
  return 0;
}
