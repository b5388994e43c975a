// A shortcut of the database that the user took out stays out from one start to the next.
#include <gtest/gtest.h>

#include <cstdio>
#include <string>
#include <vector>

#include "bridge/alpha/alphabetic.h"
#include "bridge/files/databases.h"
#include "engine/alpha/records/engine.h"
#include "tests/support/byte_writer.h"
#include "tests/support/ldb_builder.h"

namespace {

// Types a shortcut, takes it out by changing two bytes of the exported words, and checks that
// later starts leave the typed letters alone. Typed starts the service and asks for the default
// phrase; Exported gives the words back as bytes. The changed bytes go in after PYM_ENG_Exit and
// before the next PYM_ENG_Init, so that the new start finds them.
constexpr const char* kDatabase = "removed_shortcuts_test.ldb";
constexpr const char* kWords = "removed_shortcuts_test.words";

// Starts the service, types a shortcut and returns what a space would take.
std::u16string Typed(const std::u16string& shortcut) {
  PYM_ENG_Init();
  PYM_ENG_SetLanguage(false);
  for (char16_t letter : shortcut) PYM_ENG_AddOneChar(letter);
  const RN5AWCandWord* word = nullptr;
  PYM_ENG_GetPhrase(PYM_ENG_DefaultIndex(), &word);
  return word ? std::u16string(word->symbols, word->symbols + word->wordLen) : u"";
}

std::vector<uint8_t> Exported() {
  Image file;
  EXPECT_EQ(ENG_ExportUdbToFile(kWords), kRn5Ok);
  EXPECT_TRUE(ReadDataFromFile(kWords, &file));
  return {file.data.get(), file.data.get() + file.size};
}

TEST(RemovedShortcuts, StayOutAfterAStart) {
  // Each text follows its length in 16-bit units: 3 for omw, 3 for way.
  const std::vector<uint8_t> list = ByteWriter().u8(1).u8(0).be16(1).u8(3).be16s(u"omw").u8(3).be16s(u"way").take();
  const std::vector<uint8_t> database = Ldb().words({"the", "way"}).module(2, list).bytes();
  ASSERT_TRUE(WriteFile(kDatabase, Bytes(database.data(), database.size())));
  PYM_LDB_setDBFileName(false, kDbAlphabetic, kDatabase);
  EXPECT_EQ(Typed(u"omw"), u"way");

  std::vector<uint8_t> words = Exported();
  ASSERT_EQ(words.size(), 53u) << "one bit for each shortcut, and how many there are";
  words[17] = 0;
  words[21] = 0;
  PYM_ENG_Exit();
  ASSERT_TRUE(PYM_ENG_Load_ExportUdb(Bytes(words.data(), words.size())));
  // The second round starts again without another load. In both rounds the export must equal the
  // changed bytes, so a start may not put the shortcut back.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(Typed(u"omw"), u"omw");
    EXPECT_EQ(Exported(), words);
  }
  PYM_LDB_Exit();
  PYM_ENG_Exit();
  std::remove(kDatabase);
  std::remove(kWords);
}

}  // namespace
