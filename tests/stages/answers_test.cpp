// Each step answers its cases as it always has.
//
// A file below answers/ is named for its step. It holds the cases as the program `stages` reads them and, behind a line
// of dashes, what it should print. The test leaves what the program prints now in the build folder, in a file of the
// same form: where a rule was changed on purpose, compare the two, then copy the new one over the old. New cases are
// written above the dashes and get their answers in the same way. The models and dictionaries that the cases name are
// built here.
#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>
#include <sstream>

#include "tests/support/decoder_line.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/files.h"
#include "tests/support/khw_trainer.h"
#include "tests/support/ldb_builder.h"

namespace {

namespace fs = std::filesystem;

const fs::path kAnswers = SourcePath("tests/stages/answers");

// ---- What the cases name ----

// Eight letters, and words that begin alike. A comma may follow without a gap.
std::vector<uint8_t> Letters() {
  PoseLetters letters(8);
  letters.words({u"a", u"ab", u"bad", u"cab", u"dad", u"fad", u"head", u","});
  letters.image.pair(u"a", u"cab", -1).pair(u"a", u"bad", -3).pair(u"dad", u",", -0.5f).backOff(u"a", -0.7f);
  letters.image.mayFollow(u",");
  return letters.bytes();
}

// Words with their cost and, for a wide dictionary, what it costs when no pair is known.
DictionaryImage Words(const std::string& list, bool wide) {
  DictionaryImage dictionary;
  std::istringstream words(list);
  int cost, backOff = 0;
  for (std::string word; words >> word >> cost && (!wide || words >> backOff);) {
    dictionary.word({word.begin(), word.end()}, cost, backOff);
  }
  return dictionary;
}
const char kNarrowWords[] =
    "a 7 b 0 c 5 d 31 aa 226 ab 98 ad 4 ba 0 bb 5 bc 144 bd 169 ca 1 cb 144 cc 5 cd 5 da 44 db 9 dc 25 dd 1 aab 199 "
    "aac 56 aad 4 abb 158 abc 66 aca 7 acd 124 adb 25 adc 239 baa 247 bad 150 bba 67 bbb 125 bbc 32 bbd 151 bcb 21 "
    "bda 81 bdb 100 cac 5 cad 114 cba 233 cbb 96 cbd 46 cca 8 ccb 211 ccc 126 ccd 182 cda 11 cdb 170 cdd 26 daa 223 "
    "dad 170 dba 5 dbc 146 dbd 171 dcb 28 dcd 197 ddc 245 ddd 12 aabc 243 abaa 32 abac 8 adbd 72 adca 189 adda 5 "
    "addb 30 baac 112 baad 8 babc 14 bcaa 15 bcbd 8 bccc 239 bcda 214 bcdc 179 bcdd 6 bdac 33 bdcc 125 bddb 90 "
    "bddc 93 caca 93 cbcd 170 ccaa 181 cccd 2 ccda 9 ccdd 11 cdbb 0 cdcb 165 cddb 158 daab 69 daad 53 daca 36 dbbc 2 "
    "dbcd 51 dcaa 4 dcad 1 dccd 155 ddaa 8 ddbb 3 ddcc 103 dddb 11";
const char kWideWords[] =
    "* 9 17204 a 65535 65535 b 7 21340 d 11180 19199 e 10606 11348 ** 65535 10225 *d 20630 35906 a* 23829 25283 "
    "aa 11494 8763 ae 17808 26711 bb 5 28178 be 25248 55292 d* 7 33438 da 6 5602 db 51156 37312 dd 39811 49331 "
    "de 3824 36685 e* 53467 56706 ea 25433 53100 ee 4 41529 **bb 21489 26698 *aae 38599 29422 *ba* 37759 45771 "
    "*eae 56123 19658 a*bb 46916 39115 aaab 2 45101 aade 33592 31721 aae* 52001 59359 adb* 3000 16988 aead 29036 22700 "
    "b*ab 4 47086 ba*a 6 12864 baab 5877 32977 bada 5 26192 baed 36609 30503 bdae 35442 58253 bdb* 3 35584 "
    "bede 32016 18637 da*b 21849 56323 da*d 3 43027 daba 1 3096 dae* 9 41257 deda 14363 12231 dedd 33853 5496 "
    "eaeb 4 25544 ebda 8 9497 ebe* 43338 37559 ed*a 2 12300 edae 1661 53392 eeeb 65535 65535";

// Knows a few syllables by their strokes.
std::vector<uint8_t> Hangul() {
  std::mt19937 random(1);
  KhwTrainer trainer;
  for (char16_t syllable : std::u16string(u"가나다라마")) {
    for (int i = 0; i < 8; ++i) trainer.add(syllable, Draw(HangulWriter::syllable(syllable), random));
  }
  return trainer.train().bytes();
}

void WriteImages(const fs::path& folder) {
  DictionaryImage wide = Words(kWideWords, true);
  wide.pair(u"a", u"bb", 120).pair(u"a", u"dedd", 9).pair(u"dedd", u"a", 65000).pair(u"", u"ea", 300).buckets(3);
  const std::pair<const char*, std::vector<uint8_t>> images[] = {
      {"letters.image", Letters()},
      {"narrow.image", Words(kNarrowWords, false).narrow()},
      {"wide.image", wide.wide()},
      {"hangul.image", Hangul()},
      {"english.ldb", Ldb().words({"the", "to", "and", "a", "i", "of", "in", "is", "that", "it"}).bytes()},
  };
  for (const auto& [name, bytes] : images) ASSERT_TRUE(WriteFile(folder / name, bytes));
}

// ---- Comparing ----

bool IsFraction(const std::string& text) { return text.find('.') != text.npos; }

// What stands between blanks and colons must be equal, or be fractions that are close.
bool Same(const std::string& expected, const std::string& answered) {
  const auto parts = [](std::string line) {
    std::replace(line.begin(), line.end(), ':', ' ');
    std::istringstream in(line);
    return std::vector<std::string>(std::istream_iterator<std::string>(in), {});
  };
  const std::vector<std::string> left = parts(expected), right = parts(answered);
  const auto close = [](const std::string& a, const std::string& b) {
    if (a == b || !IsFraction(a) || !IsFraction(b)) return a == b;
    const double x = std::strtod(a.c_str(), nullptr), y = std::strtod(b.c_str(), nullptr);
    return std::abs(x - y) <= std::max(0.02, std::abs(x) / 100000);
  };
  return std::equal(left.begin(), left.end(), right.begin(), right.end(), close);
}

class Steps : public testing::TestWithParam<fs::path> {
 protected:
  static void SetUpTestSuite() {
    folder = fs::path(testing::TempDir()) / ("stages" + std::to_string(getpid()));
    fs::create_directories(folder);
    WriteImages(folder);
  }
  static void TearDownTestSuite() { fs::remove_all(folder); }
  static inline fs::path folder;
};

std::string Quoted(const fs::path& path) { return '"' + path.string() + '"'; }

TEST_P(Steps, AnswerAsBefore) {
  const fs::path cases = folder / "cases", kept = kAnswers / GetParam();
  const fs::path now = fs::path(ORBE_STAGES).parent_path() / "answers" / GetParam();
  SCOPED_TRACE("What it answers now is " + now.string() + "\nIf that is right, copy it over " + kept.string());

  std::ifstream should(kept);
  std::ofstream input(cases);
  std::string expected, answer, name;
  while (std::getline(should, expected) && expected != "---") input << expected << '\n';
  input << std::flush;
  fs::create_directories(now.parent_path());
  fs::copy_file(cases, now, fs::copy_options::overwrite_existing);
  std::ofstream(now, std::ios::app) << "---\n";
  const std::string command = Quoted(ORBE_STAGES) + ' ' + GetParam().parent_path().string() + ' ' +
                              GetParam().filename().string() + ' ' + Quoted(folder) + " < " + Quoted(cases) + " >> " +
                              Quoted(now);
  EXPECT_EQ(std::system(command.c_str()), 0) << "the program didn't end well";

  std::ifstream is(now);
  while (std::getline(is, answer) && answer != "---") continue;
  while (std::getline(should, expected)) {
    if (expected.starts_with("case ")) name = expected;
    if (!std::getline(is, answer)) answer = "nothing more";
    ASSERT_PRED2(Same, expected, answer) << name;
  }
  EXPECT_FALSE(std::getline(is, answer)) << "should end here, but goes on: " << answer;
}

std::vector<fs::path> Files() {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(kAnswers)) {
    if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), kAnswers));
  }
  std::sort(files.begin(), files.end());
  return files;
}
INSTANTIATE_TEST_SUITE_P(, Steps, testing::ValuesIn(Files()), [](const auto& step) {
  return step.param.parent_path().string() + '_' + step.param.filename().string();
});

}  // namespace
