// Other threads may go on calling while a process ends and destroys its variables. This one calls when it is done.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "bridge/alpha/alphabetic.h"
#include "bridge/files/databases.h"
#include "engine/alpha/records/engine.h"
#include "tests/support/ldb_builder.h"

namespace {

// Checks in a child process that the English service can still type and select its database once
// exit has destroyed static objects; the child reports through its exit code.
constexpr const char* kDatabase = "words_of_the_ending_test.ldb";

std::u16string TypedWord() {
  PYM_ENG_Reset();
  for (char16_t letter : std::u16string(u"helo")) PYM_ENG_AddOneChar(letter);
  const RN5AWCandWord* word = nullptr;
  PYM_ENG_GetPhrase(PYM_ENG_DefaultIndex(), &word);
  return word ? std::u16string(word->symbols, word->symbols + word->wordLen) : u"";
}

void (*lastCall)() = [] {};

// What is registered first comes last.
[[gnu::constructor(101)]] void Register() {
  // Exit handlers run in reverse order of registration. Priority 101 runs this before ordinary
  // static initialisers, so the call comes after their destructors.
  std::atexit([] { lastCall(); });
}

void TypeAndReadAgain() {
  const bool works = TypedWord() == u"hello" && PYM_ENG_SetLanguage(true) == kRn5Ok && TypedWord() == u"hello";
  // Ends the process at once with its own code; if this were never reached, the code would be the
  // 2 given to std::exit.
  _exit(works ? 0 : 1);
}

TEST(Ending, LeavesEverythingToOtherThreads) {
  const std::vector<uint8_t> database = Ldb().words({"hello", "help"}).bytes();
  ASSERT_TRUE(WriteFile(kDatabase, Bytes(database.data(), database.size())));
  PYM_LDB_setDBFileName(false, kDbAlphabetic, kDatabase);
  PYM_ENG_Init();
  ASSERT_EQ(PYM_ENG_SetLanguage(true), kRn5Ok);
  ASSERT_EQ(TypedWord(), u"hello");
  const auto end = [] {
    lastCall = TypeAndReadAgain;
    std::exit(2);
  };
  // Only the child sets lastCall, so the test program itself ends with the empty lambda.
  EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
  std::remove(kDatabase);
}

}  // namespace
