// Sizes, loads, range and area, as the host calls them.
#include <gtest/gtest.h>

#include <vector>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/korean/api.h"
#include "tests/support/hwr_image.h"
#include "tests/support/khw_model_image.h"

namespace {

// The size that HwrGetRamSize reports for the languages with the largest block, so one engine of
// this size can load the databases of different languages in turn.
constexpr uint32_t kBlockSize = 1965328;

// Used for sections where the length matters and the content may be zero.
std::vector<uint8_t> Zeros(size_t count) { return std::vector<uint8_t>(count); }

// The state lies at the very start of the engine's block, which is what makes this cast valid.
HwrEngineState& StateOf(HwrEngine& engine) { return *static_cast<HwrEngineState*>(engine.block()); }

// size starts at 7 in each row to show whether it was written. An unsupported language returns 17
// and leaves the 7 alone, while languages 4 and 9 succeed with a size of 0.
TEST(HwrSizes, ByLanguage) {
  struct Row {
    uint16_t language;
    int16_t status;
    uint32_t size;
  };
  // A Chinese, Japanese or Korean block can also take the European model.
  const Row rows[] = {{0, 0, kBlockSize},  {1, 0, kBlockSize},  {83, 0, kBlockSize}, {85, 0, kBlockSize},
                      {3, 0, 617228},      {4, 0, 0},           {9, 0, 0},           {10, 0, kBlockSize},
                      {17, 0, kBlockSize}, {82, 0, kBlockSize}, {18, 17, 7},         {86, 17, 7}};
  for (const Row& row : rows) {
    uint32_t size = 7;
    EXPECT_EQ(HwrGetRamSize(&size, row.language), row.status) << row.language;
    EXPECT_EQ(size, row.size) << row.language;
  }
}

TEST(HwrLoad, Statuses) {
  const auto korean = [] { return HwrImage(1).bytes(); };
  struct Row {
    const char* what;
    std::vector<uint8_t> database, dictionary;
    uint16_t olMode;
    int16_t status;
  };
  // Section 4 is the last one with content, and the file loses its final 8 bytes, so the table
  // promises more than there is.
  std::vector<uint8_t> cutShort = HwrImage(0).section(4, Zeros(14)).bytes();
  cutShort.resize(cutShort.size() - 8);
  std::vector<uint8_t> cutDictionary = HwrImage(0).section(1, Zeros(40)).bytes();
  cutDictionary.resize(60);
  // The table has 12 offsets of 4 bytes, 48 bytes in all. Writing 48 into the lowest byte of
  // offsets 1 to 11 makes them all point just behind the table. The row before it in the list
  // shows that the same table size is refused when section 0 has content.
  std::vector<uint8_t> emptyLanguage = HwrImage(0, 48).bytes();
  for (int i = 1; i < 12; ++i) emptyLanguage[4 * i] = 48;  // section 0 ends where it starts
  // Exactly as many bytes as the traditional model needs. That is enough with a dictionary of
  // language 84, but with one of language 0 the load asks for a larger model and ends with 4.
  const std::vector<uint8_t> cuts = Zeros(GmmSizeOf(kLanguageTraditional, 0).bytes());
  const Row rows[] = {
      {"a plain database", HwrImage(0).bytes(), {}, 0, 0},
      {"a table of another size", HwrImage(0, 48).bytes(), {}, 0, 4},
      {"the same without a section 0", emptyLanguage, {}, 0, 0},
      {"shorter than its table", Zeros(20), {}, 0, 4},
      {"a section behind the end", cutShort, {}, 0, 4},
      {"a broken model", HwrImage(0).section(1, Zeros(100)).bytes(), {}, 0, 40},
      {"a Korean model elsewhere", HwrImage(0).section(6, Zeros(4)).bytes(), {}, 0, 1008},
      {"a language that nobody knows", HwrImage(86).bytes(), {}, 0, 17},
      {"a language without a recogniser", HwrImage(5).bytes(), {}, 0, 17},
      {"a European line model", HwrImage(10).section(1, Zeros(4)).bytes(), {}, 0, 4},
      {"OL mode in Korean", korean(), {}, 1, 17},
      {"OL mode without its table", HwrImage(0).bytes(), {}, 1, 4},
      {"OL mode without its model", HwrImage(0, 44).bytes(), {}, 1, 4},
      {"a dictionary", HwrImage(0).bytes(), HwrImage(0).bytes(), 0, 0},
      {"a dictionary of another language", HwrImage(0).bytes(), korean(), 0, 9},
      {"a dictionary cut short", HwrImage(0).bytes(), cutDictionary, 0, 9},
      {"a traditional database with simplified words", HwrImage(2).bytes(), HwrImage(0).bytes(), 0, 0},
      {"a traditional database with its cut model", HwrImage(2).section(3, cuts).bytes(), HwrImage(84).bytes(), 0, 0},
      {"which is too small for simplified Chinese", HwrImage(2).section(3, cuts).bytes(), HwrImage(0).bytes(), 0, 4},
      {"a traditional database with Korean words", HwrImage(2).bytes(), korean(), 0, 9},
  };
  // One engine takes all rows in turn, so a row that loads after a refused one also shows that a
  // failure leaves nothing behind that would block the next load.
  HwrEngine engine(kBlockSize);
  for (const Row& row : rows) {
    EXPECT_EQ(engine.load(row.database, row.dictionary, row.olMode), row.status) << row.what;
    // A refused load must not leave a half-filled engine in use: language becomes 86, a number
    // without a recogniser, and later calls such as HwrSetRange answer kHwrUnsupported.
    if (row.status != 0) {
      EXPECT_EQ(StateOf(engine).language, 86) << row.what;
      EXPECT_EQ(HwrSetRange(1, engine.block()), kHwrUnsupported) << row.what;
    }
  }
  EXPECT_EQ(HwrLoadDB({}, {}, engine.block(), 0), kHwrNull);
  EXPECT_EQ(HwrSetRange(1, engine.block()), kHwrUnsupported);
}

TEST(HwrLoad, KoreanModelNeedsNoCutModel) {
  // A Korean database loads with its model in section 6 alone. The second load gives the same
  // engine a model of 8 zero bytes, which must also undo the first, successful load.
  HwrEngine engine(kBlockSize);
  EXPECT_EQ(engine.load(HwrImage(1).section(6, KhwModelImage().withOneLetter().bytes()).bytes()), kHwrOk);
  EXPECT_EQ(engine.load(HwrImage(1).section(6, Zeros(8)).bytes()), kKhwBadModel);
  EXPECT_EQ(StateOf(engine).language, 86);
}

TEST(HwrLoad, ADictionaryTellsTheKindOfTraditionalChinese) {
  // The database says 2 and the dictionary 84, and the dictionary wins. The letter threshold
  // follows the kind: 125 with this dictionary, 130 without one. The load without a dictionary
  // therefore also has to put back what the first load set.
  HwrEngine engine(kBlockSize);
  ASSERT_EQ(engine.load(HwrImage(2).bytes(), HwrImage(84).bytes()), kHwrOk);
  EXPECT_EQ(StateOf(engine).language, 84);
  EXPECT_EQ(StateOf(engine).postParams.letterThreshold, 125);

  // Without one, the range tells it.
  ASSERT_EQ(engine.load(HwrImage(2).bytes()), kHwrOk);
  EXPECT_EQ(StateOf(engine).postParams.letterThreshold, 130);
  // Bit 0x2000 of the range brings the threshold from 130 to 125, the value that the dictionary
  // gave, without another load.
  ASSERT_EQ(HwrSetRange(0x2000, engine.block()), kHwrOk);
  EXPECT_EQ(StateOf(engine).postParams.letterThreshold, 125);
}

TEST(HwrLoad, ShortSectionsReadAsZero) {
  HwrEngine engine(kBlockSize);
  // Three numbers take 6 bytes, while the 13 steps need 26. The other ten must be zero and not
  // whatever follows in the file. The 12 bytes of section 2 make one look-alike record.
  const auto steps = ByteWriter().le16(5).le16(6).le16(7).bytes();
  ASSERT_EQ(engine.load(HwrImage(0).section(2, Zeros(12)).section(4, steps).exact(4).bytes()), kHwrOk);
  EXPECT_EQ(StateOf(engine).lookAlikeCount, 1);
  const std::vector<uint16_t> expected = {5, 6, 7, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
  EXPECT_EQ(std::vector<uint16_t>(StateOf(engine).rescoreSteps, StateOf(engine).rescoreSteps + 13), expected);
}

TEST(HwrVersion, IsASectionOfOneNumber) {
  // length must be at least 4, since length - 4 is unsigned and would wrap round. A section of 8
  // bytes starts with the same number, but its length is wrong for a version and the answer is 0.
  const auto stamped = [](size_t length) {
    const auto bytes = HwrImage(10).section(5, ByteWriter().le32(20205).zeros(length - 4).bytes()).bytes();
    return HwrGetDbVersion({bytes.data(), bytes.size()});
  };
  EXPECT_EQ(stamped(4), 20205u);
  EXPECT_EQ(stamped(8), 0u);
}

TEST(HwrRect, LimitsInTheirOrder) {
  HwrEngine engine(kBlockSize);
  ASSERT_EQ(engine.load(HwrImage(0).bytes()), kHwrOk);
  EXPECT_EQ(HwrSetRect(31, 100, 5, engine.block()), kHwrAreaTooSmall);
  EXPECT_EQ(HwrSetRect(4097, 100, 5, engine.block()), kHwrAreaTooLarge);
  // Too wide and too low at once: the lower limits of both sides are checked before the upper
  // ones, so the answer is kHwrAreaTooSmall.
  EXPECT_EQ(HwrSetRect(5000, 31, 5, engine.block()), kHwrAreaTooSmall);
  EXPECT_EQ(HwrSetRect(300, 200, 50, engine.block()), kHwrOk);
  // The area is stored before the missing reference size is reported: the width is already 100
  // afterwards, while refSize keeps the 50 of the call before.
  EXPECT_EQ(HwrSetRect(100, 90, 0, engine.block()), kHwrNoReferenceSize);
  EXPECT_EQ(StateOf(engine).areaWidth, 100);
  EXPECT_EQ(StateOf(engine).refSize, 50);
  HwrReleaseDB(engine.block());
  EXPECT_EQ(HwrSetRect(300, 200, 50, engine.block()), kHwrNoRecogniser);
}

// Whatever a file says, a load ends with a status, and the engine can be used afterwards.
TEST(HwrLoad, SurvivesDamage) {
  const std::vector<uint8_t> whole =
      HwrImage(2, 44).section(2, Zeros(24)).section(4, Zeros(14)).section(5, Zeros(4)).section(9, Zeros(40)).bytes();
  HwrEngine engine(kBlockSize);
  uint16_t result[256];
  // No status is checked here, because damage may or may not be noticed; the test fails by a crash
  // or a hang. The mode is the lowest bit of the file's length, so the shortened files alternate
  // between both modes.
  const auto use = [&](const std::vector<uint8_t>& database, const std::vector<uint8_t>& dictionary) {
    engine.load(database, dictionary, database.size() % 2);
    HwrSetRange(0xFFFF, engine.block());
    HwrSetRect(400, 400, 60, engine.block());
    // Eight pairs: a stroke of three points and one of two, each closed by 0xFFFF, 0, and then the
    // end pair 0xFFFF, 0xFFFF.
    uint16_t ink[] = {10, 10, 200, 20, 200, 300, 0xFFFF, 0, 20, 20, 90, 220, 0xFFFF, 0, 0xFFFF, 0xFFFF};
    HwrRecogChar(ink, 8, engine.block(), result, 10, nullptr, 0);
  };
  // For each byte the file is cut off before it, then the byte has its lowest bit, its highest bit
  // or all bits flipped, once as database and once as dictionary. That makes seven loads per byte,
  // all on the same engine.
  for (size_t i = 0; i < whole.size(); ++i) {
    use({whole.begin(), whole.begin() + static_cast<long>(i)}, {});
    for (uint8_t flip : {0x01, 0x80, 0xFF}) {
      std::vector<uint8_t> damaged = whole;
      damaged[i] ^= flip;
      use(damaged, {});
      use(whole, damaged);
    }
  }
}

}  // namespace
