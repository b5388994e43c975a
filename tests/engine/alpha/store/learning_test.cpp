// What the store makes of somebody's writing: words come, are offered, and go.
#include <gtest/gtest.h>

#include "engine/alpha/setup/options.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/changed_words.h"
#include "engine/alpha/store/explicit_words.h"
#include "engine/alpha/store/prediction.h"
#include "engine/alpha/store/tables.h"
#include "engine/alpha/store/validation.h"
#include "engine/alpha/store/words.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/store_typist.h"

namespace {

std::vector<uint8_t> Words() {
  return Ldb().words({"the", "house", "garden", "green", "of", "is", "we", "went"}).bytes();
}

class StoreLearning : public testing::Test {
 protected:
  StoreTypist typist{Words()};

  bool choose(const std::string& word) {
    const int index = typist.find(word);
    if (index < 0) return false;
    return RN5AWSelLstSelWord(typist.ling(), static_cast<uint32_t>(index), 0) == kRn5Ok;
  }
  const StoredWord& first() { return StoreOf(&typist.cmn()).words[0]; }
};

TEST_F(StoreLearning, ANewWordIsOfferedOnceItWasTypedAgain) {
  EXPECT_FALSE(typist.offers(u"zorb", "zorbling"));
  typist.typed(u"we zorbling");
  EXPECT_FALSE(typist.has(u"zorbling")) << "it may be a slip";
  EXPECT_FALSE(typist.offers(u"zorb", "zorbling"));
  typist.typed(u"we zorbling");
  EXPECT_TRUE(typist.has(u"zorbling"));
  EXPECT_TRUE(typist.offers(u"zorb", "zorbling"));
  EXPECT_TRUE(typist.offers(u"we ", "zorbling"));
}

TEST_F(StoreLearning, ADeletedWordStaysAwayUntilItIsTypedAgain) {
  typist.add(u"zorbling");
  typist.typed(u"we went");
  for (const char16_t* word : {u"zorbling", u"went"}) {
    const std::string name(word, word + std::u16string(word).size());
    EXPECT_TRUE(typist.offers(word, name));
    EXPECT_EQ(typist.remove(word), kRn5Ok);
    EXPECT_FALSE(typist.has(word));
  }
  EXPECT_FALSE(typist.offers(u"we ", "went")) << "nor does it follow any more";
  const std::u16string received = u"we went";
  RN5AWDLMScanBuf(typist.ling(), Units(received), 7, 0, 7, 0, 0, 0, 0, 0);
  EXPECT_FALSE(typist.offers(u"we ", "went")) << "somebody else wrote it";
  typist.typed(u"we went");
  EXPECT_TRUE(typist.offers(u"we ", "went"));
}

TEST_F(StoreLearning, ADeletedWordCorrectsNothing) {
  EXPECT_EQ(typist.write("gardne").chosen(), "garden");
  typist.remove(u"garden");
  EXPECT_EQ(typist.write("gardne").chosen(), "gardne");
}

TEST_F(StoreLearning, AWordThatIsPassedOverIsForgotten) {
  typist.typed(u"we housf");
  const auto isStored = [this] {
    const uint16_t word[] = {'h', 'o', 'u', 's', 'f'};
    return _RN5AW_DLM_FindWordByHash(&typist.cmn(), _RN5AW_DLM_HashWord(word, 5), kUserCategory, 265) != kNone;
  };
  ASSERT_TRUE(isStored());
  int refusals = 0;
  for (; refusals < 20 && isStored(); ++refusals) {
    typist.write("housf");
    ASSERT_TRUE(choose("house"));
  }
  EXPECT_EQ(refusals, 10);
}

TEST_F(StoreLearning, AChosenWordCountsOnce) {
  typist.write("zorbling");
  ASSERT_TRUE(choose("zorbling"));
  typist.typed(u"zorbling");
  EXPECT_EQ(first().count, 1u);
}

TEST_F(StoreLearning, AsksBeforeItLearnsWhenItIsToldTo) {
  struct Host {
    RN5AWLingInfo* ling;
    uint32_t answer;
    std::vector<std::u16string> asked;
    static uint32_t Ask(void* self, RN5AWStoreRequest* request, RN5AWStoreState*) {
      Host* host = static_cast<Host*>(self);
      EXPECT_EQ(RN5AWDLMInit(host->ling, nullptr, 0), kRn5Failed) << "the answer is waited for";
      host->asked.emplace_back(request->text, request->text + request->length);
      request->answer = host->answer;
      return kRn5Ok;
    }
  } host = {typist.ling(), 0, {}};
  RN5AWSetExplicitLearning(typist.ling(), 1, 0);
  ASSERT_EQ(RN5AWDLMRegisterForRequests(typist.ling(), Host::Ask, &host), kRn5Ok);
  typist.typed(u"we zorbling");
  EXPECT_EQ(host.asked, std::vector<std::u16string>{u"zorbling"});
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, 0u);
  EXPECT_EQ(RN5AWDLMExplicitLearningAddRecentWord(typist.ling(), 99), kRn5OutOfRange);
  EXPECT_EQ(RN5AWDLMExplicitLearningAddLastWord(typist.ling()), kRn5Ok) << "the user thought better of it";
  EXPECT_TRUE(typist.has(u"zorbling"));
  host.answer = 1;
  typist.typed(u"we quorble");
  EXPECT_TRUE(typist.has(u"quorble"));
  typist.typed(u"the house");
  EXPECT_EQ(host.asked.size(), 2u) << "nobody has to be asked about words of the database";
  const auto addAtOnce = [](void* ling, RN5AWStoreRequest* request, RN5AWStoreState*) {
    request->answer = 1;
    return RN5AWDLMExplicitLearningAddRecentWord(static_cast<RN5AWLingInfo*>(ling), request->sequence);
  };
  RN5AWDLMRegisterForRequests(typist.ling(), addAtOnce, typist.ling());
  const uint32_t before = StoreOf(&typist.cmn()).wordCount;
  typist.typed(u"we vlimmer");
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, before + 1);
}

TEST_F(StoreLearning, LearnsTheChosenWordThoughAnotherListIsMadeBeforeTheAnswer) {
  const auto writeOn = [](void* host, RN5AWStoreRequest* request, RN5AWStoreState*) -> uint32_t {
    static_cast<StoreTypist*>(host)->write("the");
    request->answer = 1;
    return kRn5Ok;
  };
  RN5AWSetExplicitLearning(typist.ling(), 1, 0);
  RN5AWDLMRegisterForRequests(typist.ling(), writeOn, &typist);
  typist.write("zorbling");
  ASSERT_TRUE(choose("zorbling"));
  EXPECT_TRUE(typist.has(u"zorbling"));
}

TEST_F(StoreLearning, FollowsWordsThatWereChanged) {
  for (int i = 0; i < 3; ++i) typist.read(u"we went green");
  const std::u16string text = u"we went green";
  const auto note = [&](uint32_t position, uint32_t oldLength, const std::u16string& word) {
    return RN5AWNoteWordChanged(typist.ling(), Units(text), static_cast<uint32_t>(text.size()), position, oldLength,
                                Units(word), nullptr, static_cast<uint32_t>(word.size()));
  };
  EXPECT_EQ(note(3, 11, u"house"), kRn5IndexPastEnd);
  EXPECT_EQ(note(3, 4, u"!!"), kRn5SymbolNotAllowed);
  EXPECT_EQ(note(4, 0, u"house"), kRn5OutOfRange) << "inside a word";
  EXPECT_FALSE(typist.offers(u"we ", "house"));
  for (int i = 0; i < 3; ++i) EXPECT_EQ(note(3, 4, u"house"), kRn5Ok);
  const std::vector<std::string> next = typist.offersFor(u"we ");
  ASSERT_GE(next.size(), 2u);
  EXPECT_EQ(next[0], "house");
  EXPECT_EQ(typist.offersFor(u"we house ").front(), "green");
}

TEST_F(StoreLearning, ExpectsAWordLessThatWasDoubted) {
  for (int i = 0; i < 3; ++i) typist.read(u"we went green");
  const std::u16string text = u"we went green";
  const uint16_t* units = Units(text);
  const auto score = [&] {
    RN5AWFillContextBuffer(typist.ling(), units, 8);
    return _RN5AW_DLM_ScoreWordInContext(typist.ling(), typist.cmn().context.words, units + 8, 5).score;
  };
  const auto note = [&](uint32_t start, uint32_t length) {
    return RN5AWSmartEditorNoteWordsUncorrected(typist.ling(), units, 13, &start, &length, 1);
  };
  const float before = score();
  EXPECT_EQ(note(8, 6), kRn5IndexPastEnd);
  EXPECT_EQ(note(7, 1), kRn5SymbolNotAllowed);
  EXPECT_EQ(note(8, 5), kRn5Ok);
  EXPECT_LT(score(), before);
}

TEST_F(StoreLearning, KeepsApartWhatIsWrittenInDifferentPlaces) {
  RN5AWApplicationContext place = {};
  place.count = 1;
  place.entries[0].length = 1;
  place.entries[0].data[0] = 'a';
  RN5AWSetApplicationContext(typist.ling(), &place);
  typist.sent();
  typist.typed(u"we went");
  const std::vector<uint8_t> events = typist.sent();
  EXPECT_EQ(events[10 + 2 * 4], kSyncFirstApplicationLink) << "behind the word itself";
  EXPECT_EQ(first().category, kApplicationCategory);
  EXPECT_TRUE(typist.offers(u"we ", "went"));
  place.entries[0].data[0] = 'b';
  RN5AWSetApplicationContext(typist.ling(), &place);
  EXPECT_FALSE(typist.offers(u"we ", "went"));
}

// Its links count half with it, or the word would be expected more than ever.
TEST_F(StoreLearning, AFullCountMakesRoomForMore) {
  for (int i = 0; i < 20; ++i) typist.read(u"we went");
  const uint16_t text[] = {'w', 'e', ' ', 'w', 'e', 'n', 't'};
  const auto expected = [&] {
    RN5AWFillContextBuffer(typist.ling(), text, 3);
    return _RN5AW_DLM_ScoreWordInContext(typist.ling(), typist.cmn().context.words, text + 3, 4).score;
  };
  const float before = expected();
  StoreOf(&typist.cmn()).words[0].count = 65535;
  typist.read(u"we went");
  EXPECT_EQ(first().count, 65535 / 2 + 1);
  EXPECT_LT(expected(), before * 0.6f);
}

TEST_F(StoreLearning, AFullStoreForgetsWhatWasUsedLongestAgo) {
  typist.add(u"marzipan");
  typist.read(u"we went");
  std::u16string text;
  for (uint32_t i = 0; i < 15000; ++i) {
    for (uint32_t rest = i, k = 0; k < 3 + i % 6; ++k, rest /= 26) text += static_cast<char16_t>(u'a' + rest % 26);
    text += i % 50 == 49 ? u'\n' : u' ';
  }
  typist.read(text);
  const StoreBuffer& store = StoreOf(&typist.cmn());
  EXPECT_GT(store.wordCount, 12000u);
  EXPECT_TRUE(typist.has(u"marzipan")) << "what was added stays";
  EXPECT_FALSE(typist.offers(u"we ", "went"));
  uint32_t faults[kStoreFaults];
  EXPECT_EQ(_RN5AW_DLM_ValidateAllContent(typist.ling(), faults, 0, nullptr), 0u);
}

// Sequences that were met once hold no block, so none of them goes when blocks are short.
TEST_F(StoreLearning, LearnsSequencesWhenAllBlocksAreInUse) {
  typist.read(u"green garden");
  const StoreBuffer& store = StoreOf(&typist.cmn());
  const uint32_t id = first().id;
  for (uint32_t hash = 1; store.blockCount < kStoreBlocks; ++hash) {
    ASSERT_TRUE(LearnLink(typist.ling(), id, ContextKind(1), hash, 2, false));
  }
  typist.read(u"of");
  EXPECT_LT(store.blockCount, kStoreBlocks - 90);
  EXPECT_GT(store.blockCount, kStoreBlocks - 110);
  EXPECT_TRUE(typist.offers(u"green ", "garden"));
}

TEST_F(StoreLearning, TellsHowItIsWhenItIsAsked) {
  typist.read(u"we went");
  typist.write(std::string(32, 'w'));
  std::string report;
  for (const std::string& line : typist.words()) report += line;
  EXPECT_NE(report.find("DLM V+ UC."), std::string::npos) << report;
  EXPECT_NE(report.find("WC.2 PC2.2 PC3.1"), std::string::npos) << report;
}

// While a text is read its language is the only one, though the list before it was made of two.
TEST_F(StoreLearning, KnowsTheWordsOfBothLanguages) {
  typist.give(12, Ldb().words({"le", "maison", "jardin", "vert"}).language(12).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), 9, 12), kRn5Ok);
  const auto read = [&](const std::u16string& word, uint32_t language) {
    typist.write("ma");
    const uint32_t length = static_cast<uint32_t>(word.size());
    return RN5AWDLMScanBuf(typist.ling(), Units(word), length, 0, length, language, 1, 0, 0, 0);
  };
  read(u"jardin", 12);
  EXPECT_EQ(first().kind, kDatabaseWord);
  read(u"garden", 9);
  EXPECT_EQ(first().kind, kDatabaseWord);
}

class StoreCategories : public StoreLearning {
 protected:
  uint32_t make(uint32_t flags) { return RN5AWDLMAddCategoryInfo(typist.ling(), 300, 1, flags, 1, kName, 1, kName, 1); }
  uint32_t put(const std::u16string& word, uint32_t language = 265) {
    return RN5AWDLMAddCategoryWord(typist.ling(), 300, language, Units(word), static_cast<uint32_t>(word.size()), 1,
                                   kPredictPlainly);
  }
  static constexpr uint16_t kName[] = {'x'};
};

TEST_F(StoreCategories, AreOfferedWhileTheyAreOn) {
  ASSERT_EQ(make(0), kRn5Ok);
  ASSERT_EQ(put(u"zorb"), kRn5Ok);
  EXPECT_TRUE(typist.offers(u"zor", "zorb"));
  RN5AWDLMSetCategoryState(typist.ling(), 300, 0);
  EXPECT_FALSE(typist.offers(u"zor", "zorb"));
}

// Words that the host would rather not see written.
TEST_F(StoreCategories, MayHoldWordsToBePassedOver) {
  ASSERT_EQ(make(1), kRn5Ok);
  ASSERT_EQ(put(u"greem"), kRn5Ok);
  EXPECT_FALSE(typist.offers(u"gree", "greem"));
  ASSERT_TRUE(typist.offers(u"greem", "greem")) << "it was typed";
  EXPECT_EQ(typist.chosen(), "green");
  ASSERT_EQ(put(u"zorb"), kRn5Ok);
  for (const char* typed : {"zorb", "zor"}) EXPECT_EQ(typist.write(typed).chosen(), typed) << "nothing else fits";
  ASSERT_EQ(put(u"house"), kRn5Ok);
  EXPECT_FALSE(typist.offers(u"hou", "house")) << "the database has it, too";
  typist.add(u"greem");
  EXPECT_TRUE(typist.offers(u"gree", "greem")) << "the user wants it";
  EXPECT_EQ(typist.write("greem").chosen(), "greem");
}

TEST_F(StoreCategories, TakeLanguagesWithoutTheirVariant) {
  ASSERT_EQ(make(0), kRn5Ok);
  ASSERT_EQ(put(u"zorb", 9), kRn5Ok);
  EXPECT_TRUE(typist.has(u"zorb"));
  EXPECT_EQ(RN5AWDLMSwapLanguage(typist.ling(), 9, 12), kRn5Ok);
  EXPECT_EQ(first().language, 256 + 12);
  EXPECT_EQ(RN5AWDLMSwapLanguage(typist.ling(), 9, 265), kRn5OutOfRange);
  EXPECT_EQ(RN5AWDLMDeleteCategoryLanguage(typist.ling(), 300, 12), kRn5Ok);
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, 0u);
}

TEST_F(StoreCategories, TellWhenTheyAreFull) {
  ASSERT_EQ(make(0), kRn5Ok);
  const auto word = [](uint32_t i) {
    std::u16string text(4, u'a');
    for (char16_t& unit : text) unit = static_cast<char16_t>(unit + i % 26), i /= 26;
    return text;
  };
  for (uint32_t i = 0; i < 7000; ++i) ASSERT_EQ(put(word(i)), kRn5Ok) << i;
  EXPECT_EQ(put(word(7000)), kRn5Failed);
  EXPECT_EQ(put(word(17)), kRn5Ok) << "it is there";
  const auto makeRoom = [](void* ling, RN5AWStoreRequest* request, RN5AWStoreState*) {
    request->answer = 1;
    return RN5AWDLMDeleteCategoryLanguage(static_cast<RN5AWLingInfo*>(ling), request->category, request->language);
  };
  RN5AWDLMRegisterForRequests(typist.ling(), makeRoom, typist.ling());
  EXPECT_EQ(put(word(7000)), kRn5Ok);
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, 1u);
}

}  // namespace
