// What the Chinese adapter asks of the engine, in which order, and what it makes of the answers. An engine that writes
// down its calls stands in for the real one; input buffer and keyboards are real.
#include <gtest/gtest.h>
#include <signal.h>

#include <cstdio>
#include <cstring>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "bridge/chinese/instance.h"
#include "bridge/files/databases.h"
#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/context.h"
#include "engine/chinese/system.h"
#include "tests/support/screen.h"

namespace {

// Defines the engine's functions anew, so that the adapter under test links against a recorder.
// Most of them go through Call, which appends name and arguments to calls and returns the next
// status queued under that name in answers. A test queues failures, drives the adapter through its
// PYM_CHN and CHN functions, and compares the text from TakeCalls with the order it expects. Both
// variables are shared by all tests, so the fixture empties them before each one.
std::string calls;
std::map<std::string, std::deque<RN5Status>> answers;  // of the next calls; kRn5Ok when there is none left

// A name without queued statuses gets an empty queue from operator[] and answers kRn5Ok. Each
// status serves one call: after answers["Build"] = {kRn5ListStale} the first Build is stale and
// the second succeeds. The call is recorded whatever it answers.
RN5Status Call(const std::string& name, const std::string& arguments = "") {
  calls += (calls.empty() ? "" : ", ") + name + (arguments.empty() ? "" : " " + arguments);
  std::deque<RN5Status>& waiting = answers[name];
  if (waiting.empty()) return kRn5Ok;
  const RN5Status status = waiting.front();
  waiting.pop_front();
  return status;
}

// Empties the record as it reads it, so an expectation covers just the calls since the last
// TakeCalls; tests also call it to drop what their preparation recorded.
std::string TakeCalls() { return std::exchange(calls, ""); }

std::string Text(const RN5CPPhrase& phrase) { return std::to_string(phrase.count) + " characters"; }

// Judges by the first byte alone, so an image meant to count as content must not begin with zero.
RN5Status Attach(const char* name, uint8_t* buffer, uint32_t size) {
  const char* state = buffer[0] != 0 ? "with content" : "empty";
  return Call(name, std::to_string(size) + " " + state);
}

// Fills the whole buffer, even if the queued answer is a failure. A size of 70000 gives 69997
// times w, then tab, newline and E; the size must be at least 3.
RN5Status Export(const char* name, uint8_t* buffer, uint32_t size, uint32_t* written) {
  std::memset(buffer, 'w', size);
  std::memcpy(buffer + size - 3, "\t\nE", 3);
  *written = 1;
  return Call(name);
}

}  // namespace

RN5Status RN5CPSysInit(RN5CPLingInfo* ling, RN5WordSymbInfo* info, void*) {
  RN5WordSymbInit(info, 0);
  ling->systemMark = kRn5InitMarker;
  return kRn5Ok;
}
// Reads through the adapter's callback first and records the call even when that read fails, which
// is why a missing file still shows as LdbInit 225. The mark depends on the read alone: a queued
// failure is returned but leaves the database marked as ready. A failed read wins over a queued
// answer, yet uses it up.
RN5Status RN5CPLdbInit(RN5CPLingInfo* ling, uint32_t number, RN5CPLdbReadCallback read) {
  const uint8_t* image = nullptr;
  uint32_t size = 0;
  ling->ldbNumber = number;
  const RN5Status status = read(ling, &image, &size);
  ling->databaseMark = status == kRn5Ok ? kRn5InitMarker : uint16_t{0};
  const RN5Status answer = Call("LdbInit", std::to_string(number));
  return status != kRn5Ok ? status : answer;
}
void _RN5CPLdbForget(RN5CPLingInfo* ling) { ling->databaseMark = 0; }
RN5Status RN5CPSetInputMode(RN5CPLingInfo* ling, uint32_t mode) {
  ling->inputMode = mode;
  return Call("SetInputMode", std::to_string(mode));
}
RN5Status RN5CPBuildSelectionList(RN5CPLingInfo*, uint16_t*) { return Call("Build"); }
RN5Status RN5CPReadInput(RN5CPLingInfo*, uint16_t*) { return Call("Read"); }
RN5Status RN5CPSetPartialSpell(RN5CPLingInfo*) { return Call("SetPartialSpell"); }
RN5Status RN5CPSetFullSentence(RN5CPLingInfo*) { return Call("SetFullSentence"); }
RN5Status RN5CPClearFullSentence(RN5CPLingInfo*) { return Call("ClearFullSentence"); }
RN5Status RN5CPSetContext(RN5CPLingInfo*, const uint16_t*, uint32_t count) {
  return Call("SetContext", std::to_string(count));
}
RN5Status RN5CPClearContext(RN5CPLingInfo*) { return Call("ClearContext"); }

// Every index yields the same single character, filled in before the queued status is returned; a
// failing answer therefore comes with a phrase that the adapter has to ignore.
RN5Status RN5CPGetPhrase(RN5CPLingInfo*, uint32_t index, RN5CPPhrase* phrase, RN5CPExternalSpell*, uint32_t* source) {
  *phrase = {};
  phrase->chars[0] = 0x4F60;
  phrase->count = 1;
  if (source) *source = kCpFromSelection;
  return Call("GetPhrase", std::to_string(index));
}
RN5Status RN5CPSelectPhrase(RN5CPLingInfo*, uint32_t index, RN5CPExternalSpell*) {
  return Call("SelectPhrase", std::to_string(index));
}
RN5Status RN5CPUnselectPhrase(RN5CPLingInfo*) { return Call("UnselectPhrase"); }
// Reports an empty history whatever was passed to RN5CPSelectPhrase, as this engine keeps no
// selections.
RN5Status RN5CPGetSelection(RN5CPLingInfo*, RN5CPPhrase*, RN5CPExternalSpell*, uint8_t*) { return kRn5HistoryEmpty; }
RN5Status RN5CPCommitSelection(RN5CPLingInfo*) { return Call("CommitSelection"); }
RN5Status RN5CPGetSpell(RN5CPLingInfo*, RN5CPExternalSpell*) { return Call("GetSpell"); }
RN5Status RN5CPDoublePinyinToPinyin(RN5CPLingInfo*, const RN5CPExternalSpell*, RN5CPExternalSpell*) { return kRn5Ok; }
RN5Status RN5CPGetCharSpell(RN5CPLingInfo*, uint16_t, uint32_t, bool, RN5CPExternalSpell*) { return kRn5Ok; }
RN5Status RN5CPSimplifiedToTraditional(RN5CPLingInfo*, uint16_t*, uint32_t) { return kRn5Ok; }
RN5Status RN5CPTraditionalToSimplified(RN5CPLingInfo*, uint16_t*, uint32_t) { return kRn5Ok; }

uint32_t RN5CPGetPrefixCount(const RN5CPLingInfo*) { return 3; }
RN5Status RN5CPGetPrefix(const RN5CPLingInfo*, uint32_t, RN5CPExternalSpell*) { return kRn5Ok; }
// The last of the three prefixes counts as active, so an adapter that restores the prefix after a
// rebuild shows up as SetActivePrefix 2.
RN5Status RN5CPGetActivePrefixIndex(const RN5CPLingInfo*, uint8_t* index) {
  *index = 2;
  return kRn5Ok;
}
uint8_t RN5CPHasBilingualPrefix(const RN5CPLingInfo*) { return 1; }
RN5Status RN5CPSetActivePrefix(RN5CPLingInfo*, uint32_t index) {
  return Call("SetActivePrefix", std::to_string(index));
}
RN5Status RN5CPClearActivePrefix(RN5CPLingInfo*) { return Call("ClearActivePrefix"); }

uint8_t RN5CPIsComponent(const RN5CPLingInfo*, uint16_t) { return 0; }
RN5Status RN5CPTraceInit(RN5CPLingInfo*, RN5AWLingInfo*) { return kRn5Ok; }
RN5Status RN5CPActivateCatDB(RN5CPLingInfo*, uint32_t, uint16_t) { return kRn5Ok; }
RN5Status RN5CPDeactivateCatDB(RN5CPLingInfo*, uint32_t, uint16_t) { return kRn5Ok; }

RN5Status RN5CPUdbActivate(RN5CPLingInfo*, RN5CPUdbWrite, uint8_t* buffer, uint32_t size) {
  return Attach("UdbActivate", buffer, size);
}
RN5Status RN5CPMdbActivate(RN5CPLingInfo*, RN5CPUdbWrite, uint8_t* buffer, uint32_t size) {
  return Attach("MdbActivate", buffer, size);
}
RN5Status RN5CPMdbReset(RN5CPLingInfo*) { return Call("MdbReset"); }
uint32_t RN5_CP_UdbUpdateCounter(const RN5CPUdbInfo&) { return 0; }
// A null buffer leaves no entry, so tests see Forget only when there was a buffer to let go of.
void _RN5CPForgetDictionary(RN5CPLingInfo*, const void* buffer) {
  if (buffer) Call("Forget");
}
RN5Status RN5CPUdbGetPhraseCount(RN5CPLingInfo*, uint32_t, uint32_t* count) {
  *count = 1;
  return kRn5Ok;
}
RN5Status RN5CPUdbDeletePhrase(RN5CPLingInfo*, const RN5CPPhrase* p) { return Call("UdbDelete", Text(*p)); }
RN5Status RN5CPMdbDeletePhrase(RN5CPLingInfo*, const RN5CPPhrase* p) { return Call("MdbDelete", Text(*p)); }
// Letters appear in the record only if a spelling was passed, and an exclamation mark stands for
// force.
RN5Status RN5CPMdbAddPhrase(RN5CPLingInfo*, const RN5CPPhrase* p, const RN5CPExternalSpell* spell, bool force) {
  return Call("MdbAdd", Text(*p) + (spell ? " " + std::to_string(spell->count) + " letters" : "") + (force ? "!" : ""));
}
// 70000 is more than 16 bits can hold, so a length cut short on its way through the adapter would
// show in the expected texts.
RN5Status RN5CPUdbGetExportSize(RN5CPLingInfo* ling, uint32_t* size) {
  *size = 70000;
  return IsReady(ling) ? kRn5Ok : kRn5NotInitialised;
}
RN5Status RN5CPMdbGetExportSize(RN5CPLingInfo*, uint32_t* size) { return *size = 9, kRn5Ok; }
RN5Status RN5CPUdbExport(RN5CPLingInfo*, uint8_t* buffer, uint32_t size, uint32_t, uint32_t* written) {
  return Export("UdbExport", buffer, size, written);
}
RN5Status RN5CPMdbExport(RN5CPLingInfo*, uint8_t* buffer, uint32_t size, uint32_t, uint32_t* written) {
  return Export("MdbExport", buffer, size, written);
}
// Without a ready database it returns before Call, so such an attempt is not recorded. The
// comparison yields 1 or 0 rejected lines: a text containing "unknown" counts one, while the
// status still says success.
RN5Status RN5CPUdbImport(RN5CPLingInfo* ling, const uint8_t* text, uint32_t length, uint32_t*, uint32_t* rejected) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  *rejected = std::string_view(reinterpret_cast<const char*>(text), length).find("unknown") != std::string_view::npos;
  return Call("UdbImport", std::to_string(length));
}
RN5Status RN5CPMdbImport(RN5CPLingInfo*, const uint8_t*, uint32_t length, uint32_t*, uint32_t*, bool) {
  return Call("MdbImport", std::to_string(length));
}

namespace {

class ChineseCalls : public testing::Test {
 protected:
  void SetUp() override {
    answers.clear();
    PYM_LDB_Init();
    PYM_LDB_resetDBFileNameInfo();
    // All three databases may share one file because the recording engine never looks into the
    // image; only reading it has to succeed.
    for (int32_t number : {kDbMainland, kDbTaiwan, kDbHongKong}) PYM_LDB_setDBFileName(false, number, kFile);
    WriteFile(kFile, Bytes("database", 8));
    PYM_CHN_FreeUdbBuf();
    PYM_CHN_Init();
    // Drops what the start recorded, so that each test begins with an empty text.
    TakeCalls();
  }
  void TearDown() override {
    PYM_CHN_Exit();
    PYM_LDB_Exit();
    std::remove(kFile);
  }

  // Both keep the input as long as the engine takes it.
  static void Type(const char* keys) {
    // A failed ASSERT leaves only this helper, not the test that called it; the test goes on with
    // fewer symbols.
    for (; *keys; ++keys) ASSERT_EQ(PYM_CHN_AddOneChar(static_cast<uint8_t>(*keys)), kRn5Ok) << *keys;
  }
  static uint32_t Symbols() { return sCPIME.input.count; }

  static constexpr const char* kFile = "chinese_calls_test.ldb";
};

// What the record shows after each dictionary that was attached: the list is built again and the
// context dropped.
const std::string kCleared = "Build, ClearContext";

// What Java loads.
const std::string kText = "01\n\n\na\tline\nE";
// The length counts the heading too: 5 characters of "01" and three newlines, 7 of the line and 1
// for E make UdbImport 13.
const std::string kImport = "UdbImport " + std::to_string(kText.size());
uint32_t Load(const std::string& text = kText) {
  return PYM_CHN_Load_ExportUdb(kDbMainland, Bytes(text.data(), text.size()));
}

TEST_F(ChineseCalls, SelectingADatabaseAttachesItsDictionaries) {
  sCPIME.ling.options = 0;
  PYM_CHN_SetLanguage(kDbMainland, false);
  EXPECT_EQ(TakeCalls(), "LdbInit 225, SetPartialSpell, UdbActivate 8192 empty, " + kCleared +
                             ", MdbActivate 57344 empty, " + kCleared);
  // Selecting the same database again skips LdbInit but attaches both dictionaries anew, whereas
  // an unknown number is refused before the engine hears of it.
  PYM_CHN_SetLanguage(kDbMainland, false);
  EXPECT_EQ(TakeCalls(), "UdbActivate 8192 empty, " + kCleared + ", MdbActivate 57344 empty, " + kCleared);
  EXPECT_EQ(PYM_CHN_SetLanguage(227, false), kRn5DatabaseNumber);
  EXPECT_EQ(TakeCalls(), "");
}

TEST_F(ChineseCalls, TheLastDatabasesDictionaryDoesNotStopTheNext) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  TakeCalls();
  // Each status is used once. LdbInit complains about the dictionary's language, yet the selection
  // goes on; the first UdbActivate is refused and the second, again with an empty buffer,
  // succeeds. The export stands before LdbInit because the engine must still have the old database
  // when its words are saved.
  answers["LdbInit"] = {kRn5DictionaryLanguage};
  answers["UdbActivate"] = {kRn5DictionaryLanguage};
  PYM_CHN_SetLanguage(kDbTaiwan, false);
  EXPECT_EQ(TakeCalls(), "UdbExport, LdbInit 224, SetPartialSpell, UdbActivate 8192 empty, UdbActivate 8192 empty, " +
                             kCleared + ", MdbActivate 16384 empty, " + kCleared);
  PYM_CHN_SetLanguage(kDbMainland, false);
  // 70005 is the 70000 exported bytes and 5 more, as many as the heading of kText has.
  EXPECT_NE(TakeCalls().find("UdbImport 70005"), std::string::npos) << "what was learned comes back, however much";
}

TEST_F(ChineseCalls, WithoutADatabaseWhatJavaLoadedWaits) {
  EXPECT_EQ(Load(), kText.size());
  std::remove(kFile);
  // The read fails, so no import is tried and the loaded text has to be kept; once the file is
  // back, the next selection imports it.
  EXPECT_EQ(PYM_CHN_SetLanguage(kDbMainland, false), kRn5Failed);
  EXPECT_EQ(TakeCalls(), "LdbInit 225");
  WriteFile(kFile, Bytes("database", 8));
  PYM_CHN_SetLanguage(kDbMainland, false);
  EXPECT_NE(TakeCalls().find(kImport), std::string::npos);
}

TEST_F(ChineseCalls, WhatJavaLoadedLateJoinsTheDictionaryBeforeThatIsExported) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  // Throws away the calls made while loading, so an import seen afterwards was done by the export
  // or by the exit.
  const auto load = [] {
    Load();
    TakeCalls();
  };
  load();
  EXPECT_EQ(CHN_ExportUdb(kDbMainland, kFile), kRn5Ok);
  EXPECT_EQ(TakeCalls(), kImport + ", UdbExport");
  load();
  // Letting go of the databases saves the words as well. The import has to come first, or the
  // export would lack the lines that were loaded late.
  PYM_LDB_Exit();
  EXPECT_EQ(TakeCalls(), kImport + ", UdbExport");
}

TEST_F(ChineseCalls, WordsOutliveADatabaseThatCannotBeRead) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  PYM_LDB_setDBFileName(false, kDbTaiwan, "nowhere");
  EXPECT_EQ(PYM_CHN_SetLanguage(kDbTaiwan, false), kRn5Failed);
  // The export overwrites the database's own file. That does no harm here, since the mainland
  // image has been read already.
  EXPECT_EQ(CHN_ExportUdb(kDbMainland, kFile), kRn5Ok);
}

TEST_F(ChineseCalls, WhatJavaLoadedDoesNotReplaceWhatWasLearned) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  PYM_CHN_SetLanguage(kDbTaiwan, false);
  // Mainland is not active now, so its words lie in the adapter's keeping and the text is merged
  // there. Loading it twice must add the line once: the kept E gives way to the line without its
  // heading, followed by a single E.
  for (int i = 0; i < 2; ++i) Load();
  EXPECT_EQ(CHN_ExportUdb(kDbMainland, kFile), kRn5Ok);
  Image written;
  ASSERT_TRUE(ReadDataFromFile(kFile, &written));
  EXPECT_EQ(std::string(written.data.get(), written.data.get() + written.size),
            std::string(69997, 'w') + "\t\na\tline\nE");
  TakeCalls();
  PYM_CHN_SetLanguage(kDbMainland, false);
  EXPECT_NE(TakeCalls().find("UdbImport 70005, " + kImport), std::string::npos);
}

TEST_F(ChineseCalls, ALineThatADatabaseRefusesWaitsForAnotherOne) {
  Load("01\n\n\nunknown\tline\nE");
  // Tells whether a selection offered the text to the engine; 19 is 5 for the heading, 13 for the
  // line with its newline and 1 for E.
  const auto isTried = [] {
    TakeCalls();
    PYM_CHN_SetLanguage(kDbMainland, true);
    return TakeCalls().find("UdbImport 19") != std::string::npos;
  };
  EXPECT_TRUE(isTried());
  EXPECT_FALSE(isTried());
  // Same name and same length, but other content: that is enough to count as another database, so
  // the refused line gets one more try.
  WriteFile(kFile, Bytes("Database", 8));
  EXPECT_TRUE(isTried());
  EXPECT_FALSE(isTried());
}

TEST_F(ChineseCalls, ABufferIsLetGoBeforeItIsFreed) {
  const uint8_t image[100] = {1};
  EXPECT_EQ(PYM_CHN_InitUdb(kDbHongKong, Bytes(image, sizeof(image))), 100u);
  PYM_CHN_SetLanguage(kDbHongKong, false);
  EXPECT_NE(TakeCalls().find("UdbActivate 8192 with content"), std::string::npos);
  // The engine still works on the first buffer when a second image arrives, so it must be told to
  // forget it before the memory goes. The calls after that show that an unknown number or an empty
  // image takes 0 bytes.
  EXPECT_EQ(PYM_CHN_InitUdb(kDbHongKong, Bytes(image, sizeof(image))), 100u);
  EXPECT_EQ(TakeCalls(), "Forget");
  EXPECT_EQ(PYM_CHN_InitUdb(7, Bytes(image, sizeof(image))), 0u);
  EXPECT_EQ(PYM_CHN_InitUdb(kDbHongKong, {}), 0u);
}

TEST_F(ChineseCalls, AnExportThatCannotBeMadeIsNoSuccess) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  EXPECT_EQ(CHN_ExportUdb(kDbMainland, "nowhere/words.txt"), kRn5Failed);
  EXPECT_EQ(CHN_ExportMdb("nowhere/words.txt"), kRn5Failed);
  EXPECT_EQ(CHN_ExportUdb(kDbTaiwan, kFile), kRn5Failed) << "nothing was kept of that database";
  // Queued for one call only, so the export after it also proves that a failure does not spoil the
  // next attempt.
  answers["UdbExport"] = {kRn5NotAttached};
  EXPECT_EQ(CHN_ExportUdb(kDbMainland, kFile), kRn5Failed);
  EXPECT_EQ(CHN_ExportUdb(kDbMainland, kFile), kRn5Ok);
}

TEST_F(ChineseCalls, AMakersPhraseIsTakenWithoutASpellingThatDoesNotFit) {
  const uint16_t units[300] = {0x4F60};
  answers["MdbAdd"] = {kRn5OutOfRange};
  // 257 units are cut to 32 characters and 224 letters. The engine refuses the spelling, so the
  // phrase is added again without it, and that second answer is the result. The array holds 300
  // units, enough for the length claimed.
  EXPECT_EQ(CHN_MdbAddPhrase(units, 257, units, 257), kRn5Ok);
  EXPECT_EQ(TakeCalls(), "MdbAdd 32 characters 224 letters!, MdbAdd 32 characters!");
  // Without characters the adapter fails before asking the engine, so the next record holds the
  // deletion alone.
  EXPECT_EQ(CHN_MdbAddPhrase(units, 0, units, 1), kRn5Failed);
  CHN_MdbDeletePhrase(units, 257);
  EXPECT_EQ(TakeCalls(), "MdbDelete 32 characters");
}

TEST_F(ChineseCalls, TheLogDoesNotTellWhatWasWritten) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  // Takes the character by value, as the conversions work in place. Equal logs for two different
  // characters mean that neither of them was written out.
  const auto logOf = [](uint16_t character) {
    RN5CPExternalSpell spelling;
    testing::internal::CaptureStderr();
    PYM_CHN_GetSpelling(character, 0, &spelling);
    PYM_CHN_SimplifiedToTraditional(&character, 1);
    PYM_CHN_TraditionalToSimplified(&character, 1);
    return testing::internal::GetCapturedStderr();
  };
  EXPECT_EQ(logOf(u'国'), logOf(u'家'));
}

TEST_F(ChineseCalls, AFingersInputOfWhichNothingComesIsGivenUp) {
  struct Case {
    std::deque<RN5Status> built;
    std::deque<RN5Status> phrase;
    RN5Status drawn;
  };
  // In the second case the first Build is stale, the repeated one cannot be built, and the stroke
  // fails with that status. In the third the repetition succeeds. In the last the list is built,
  // but fetching a phrase fails, which counts as not buildable.
  const Case cases[] = {
      {{kRn5InputNotBuildable}, {}, kRn5InputNotBuildable},
      {{kRn5ListStale, kRn5InputNotBuildable}, {}, kRn5InputNotBuildable},
      {{kRn5ListStale}, {}, kRn5Ok},
      {{kRn5NoTableForMode}, {}, kRn5NoTableForMode},
      {{}, {kRn5IndexPastEnd}, kRn5InputNotBuildable},  // read, but there is no such phrase
  };
  PYM_CHN_SetLanguage(kDbMainland, false);
  PYM_CHN_SetInputMode(kJavaPinyin, false);
  const Screen keyboard({u"n", u"i", u"h", u"a", u"o"}, 5);
  for (const Case& c : cases) {
    PYM_CHN_Reset();
    EXPECT_EQ(keyboard.tap(u"n"), kRn5Ok);
    // Set after the tap, so that the tap itself succeeds and the first queued status meets the
    // stroke.
    answers = {{"Build", c.built}, {"GetPhrase", c.phrase}};
    EXPECT_EQ(keyboard.draw(u"no"), c.drawn);
    // A failed stroke leaves just the tapped n. After one that worked, a single backspace takes
    // back the whole stroke and the n remains; after a failed one it removes the n.
    EXPECT_EQ(Symbols() == 1, c.drawn != kRn5Ok);
    answers.clear();
    PYM_CHN_ProcessBackspace();
    EXPECT_EQ(Symbols(), c.drawn == kRn5Ok ? 1u : 0u);
  }
  answers["Build"] = {kRn5InputNotBuildable};
  EXPECT_EQ(keyboard.tap(u"n"), kRn5Ok) << "like a key that fits nowhere";
  EXPECT_EQ(Symbols(), 0u);
}

// Letters of Cangjie lie three or four on a key of the phone; pressing it again within a second changes the letter.
class CangjieKeypad : public ChineseCalls {
 protected:
  void SetUp() override {
    ChineseCalls::SetUp();
    PYM_CHN_SetLanguage(kDbTaiwan, false);
  }
};

TEST_F(CangjieKeypad, TheSameKeyChangesTheLetterUntilTheSecondIsOver) {
  ASSERT_EQ(PYM_CHN_SetInputMode(kJavaCangjie, true), kRn5Ok);
  Type("2");
  const uint16_t first = sCPIME.input.symbols[0].alternatives[0].lower[0];
  Type("2");
  ASSERT_EQ(Symbols(), 1u);
  EXPECT_NE(sCPIME.input.symbols[0].alternatives[0].lower[0], first);
  // Stands for the end of the second without waiting: raise returns only after the handler has
  // run. Without a handler installed, SIGALRM would end the test program.
  raise(SIGALRM);
  Type("2");
  EXPECT_EQ(Symbols(), 2u);
  EXPECT_EQ(sCPIME.input.symbols[1].alternatives[0].lower[0], first);
}

TEST_F(CangjieKeypad, TakesTapsLikeKeys) {
  const auto last = [] { return sCPIME.input.symbols[Symbols() - 1].alternatives[0].lower[0]; };
  ASSERT_EQ(PYM_CHN_SetInputMode(kJavaCangjie, true), kRn5Ok);
  const Screen keypad({u"abc", u"def"}, 2);
  keypad.tap(u"a");
  keypad.tap(u"a");
  EXPECT_EQ(Symbols(), 1u);
  EXPECT_EQ(last(), u'b');
  raise(SIGALRM);
  keypad.tap(u"a");
  EXPECT_EQ(Symbols(), 2u);
  EXPECT_EQ(last(), u'a');
  // The key offers d, e and f in turn; two refusals use up d and e. The three refusals further
  // down use up the whole key, so nothing is added and the tap still counts as handled.
  answers["Build"] = {kRn5InputNotBuildable, kRn5InputNotBuildable};
  EXPECT_EQ(keypad.tap(u"d"), kRn5Ok);
  EXPECT_EQ(Symbols(), 3u);
  EXPECT_EQ(last(), u'f') << "the first letter that fits";
  // Ends the letter before, so that the next tap on this key is a new symbol and does not change
  // the f.
  raise(SIGALRM);
  answers["Build"] = {kRn5InputNotBuildable, kRn5InputNotBuildable, kRn5InputNotBuildable};
  EXPECT_EQ(keypad.tap(u"d"), kRn5Ok);
  EXPECT_EQ(Symbols(), 3u);
}

TEST_F(CangjieKeypad, TakesAsManyLettersAsACodeHas) {
  // Five keys fill a Cangjie code and two a quick one; any key after that must fail and leave the
  // input as it was.
  for (const auto& [mode, keys] : {std::pair{kJavaCangjie, "23456"}, std::pair{kJavaQuickCangjie, "23"}}) {
    ASSERT_EQ(PYM_CHN_SetInputMode(mode, true), kRn5Ok);
    Type(keys);
    const uint32_t letters = Symbols();
    for (char refused : {'7', '1', '0'}) {
      EXPECT_NE(PYM_CHN_AddOneChar(static_cast<uint8_t>(refused)), kRn5Ok) << refused;
      EXPECT_EQ(Symbols(), letters) << refused;
    }
    EXPECT_EQ(PYM_CHN_AddOneChar('z'), kRn5Failed);
  }
}

TEST_F(CangjieKeypad, AKeyWhoseLettersAllLeadNowhereIsTakenBack) {
  ASSERT_EQ(PYM_CHN_SetInputMode(kJavaCangjie, true), kRn5Ok);
  Type("2");
  TakeCalls();
  answers["Build"] = {kRn5InputNotBuildable};
  EXPECT_EQ(PYM_CHN_AddOneChar('3'), kRn5Ok);
  EXPECT_EQ(TakeCalls(), "Build, Build");
  EXPECT_EQ(Symbols(), 2u) << "its second letter fits";
  // One refusal for each letter of the key: the key is taken back and the call still succeeds. Any
  // other failure, such as kRn5NoTableForMode below, is passed on to the caller, but the key goes
  // as well.
  answers["Build"] = {kRn5InputNotBuildable, kRn5InputNotBuildable, kRn5InputNotBuildable};
  EXPECT_EQ(PYM_CHN_AddOneChar('4'), kRn5Ok) << "the list of the letters before stands again";
  EXPECT_EQ(Symbols(), 2u);
  answers["Build"] = {kRn5NoTableForMode};
  EXPECT_EQ(PYM_CHN_AddOneChar('4'), kRn5NoTableForMode);
  EXPECT_EQ(Symbols(), 2u);
}

TEST_F(ChineseCalls, AStaleListIsBuiltAgain) {
  ChineseText text;
  uint32_t type = 0;
  answers["GetPhrase"] = {kRn5ListStale};
  // Only the low 16 bits of the index reach the engine, so 65536 + 3 asks for phrase 3. After a
  // stale answer the list is built but the phrase is not asked for again; the caller gets success
  // with an empty text.
  EXPECT_EQ(PYM_CHN_GetPhrase(65536 + 3, &text, &type), kRn5Ok);
  EXPECT_EQ(text.length, 0);
  EXPECT_EQ(TakeCalls(), "GetPhrase 3, Build");

  const uint16_t context[] = {0x6211};
  answers["GetPhrase"] = {kRn5ListStale};
  EXPECT_EQ(PYM_CHN_PreparePrediction(context, 1), kRn5Ok);
  EXPECT_EQ(TakeCalls(), "SetContext 1, GetPhrase 0, Build");
  EXPECT_EQ(PYM_CHN_PreparePrediction(context, 0), kRn5Failed);
}

TEST_F(ChineseCalls, TheToneKeyTriesTonesWithoutAListForEach) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  Type("hao");
  TakeCalls();
  // The first press reads all five tones and finds that 3 and 5 fit. The presses then go 3, 5 and
  // back to 3 without reading again, each with one Build, which is why all Reads stand before the
  // Builds. A new tone replaces the one before, so there are still four symbols.
  answers["Read"] = {kRn5InputNotBuildable, kRn5InputNotBuildable, kRn5Ok, kRn5InputNotBuildable, kRn5Ok};
  for (const uint32_t tone : {3u, 5u, 3u}) {
    EXPECT_EQ(PYM_CHN_AddOneChar('*'), kRn5Ok);
    ASSERT_EQ(Symbols(), 4u);
    EXPECT_EQ(sCPIME.input.symbols[3].alternatives[0].lower[0], kCpFirstTone + tone - 1);
  }
  EXPECT_EQ(TakeCalls(), "Read, Read, Read, Read, Read, Build, Build, Build");
}

TEST_F(ChineseCalls, APrefixSurvivesAToneThatDoesNotFit) {
  PYM_CHN_SetLanguage(kDbMainland, false);
  Type("hao");
  TakeCalls();
  // The first Build refuses the tone, the second restores the list without it. Building loses the
  // chosen prefix, so the one that was active, index 2, is set again.
  answers["Build"] = {kRn5InputNotBuildable};
  PYM_CHN_AddOneChar(0x02C7);
  EXPECT_EQ(TakeCalls(), "Build, Build, SetActivePrefix 2");
  EXPECT_EQ(Symbols(), 3u);

  answers["SetActivePrefix"] = {kRn5IndexPastEnd};
  EXPECT_EQ(PYM_CHN_SetActivePrefix(9), kRn5Ok);
  EXPECT_EQ(TakeCalls(), "SetActivePrefix 9, SetActivePrefix 254") << "the English reading stands behind the last";
}

}  // namespace
