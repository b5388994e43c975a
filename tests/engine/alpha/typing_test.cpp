// Somebody types; these candidates must show.
#include <gtest/gtest.h>

#include <numeric>

#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/learned/substitutions.h"
#include "engine/alpha/records/context_words.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/buffer/touch_model.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/ngram_model.h"
#include "tests/support/typist.h"
#include "tests/support/utf8.h"

namespace {

using Words = std::vector<std::string>;

Ldb English() {
  return Ldb().words({"the",   "to",     "i",       "a",       "and",   "that",  "it",    "i'm",     "this",    "come",
                      "can't", "there",  "they",    "then",    "come",  "their", "ain't", "hello",   "world",   "tea",
                      "ten",   "affair", "compare", "company", "these", "thing", "think", "compute", "complete"});
}

TEST(Typing, ListsTheWordAndClearsTheInput) {
  Typist typist(Ldb().words({"the", "to", "i", "an", "and"}).bytes());
  typist.press("th");
  EXPECT_EQ(typist.words(), (Words{"th", "the", "h"}));
  EXPECT_EQ(typist.chosen(), "the");
  ASSERT_EQ(RN5AWSelLstSelWord(typist.ling(), typist.defaultIndex, 0), kRn5Ok);
  RN5ClearAllSymbs(&typist.info());
  EXPECT_EQ(typist.build(), kRn5NoWord);
  EXPECT_EQ(typist.count, 0);
  EXPECT_EQ(typist.defaultIndex, 0);
}

struct Slip {
  const char* typed;
  const char* meant;
};

TEST(Typing, MeansTheWordBehindASlip) {
  Typist typist(English().bytes());
  for (const Slip& slip : {Slip{"teh", "the"},
                           {"th", "the"},
                           {"im", "i'm"},
                           {"aint", "ain't"},
                           {"helo", "hello"},
                           {"wprld", "world"},
                           {"hellp", "hello"},
                           {"worlld", "world"}}) {
    EXPECT_EQ(typist.write(slip.typed).chosen(), slip.meant) << slip.typed;
    EXPECT_EQ(typist.at(0), slip.typed);
  }
}

// "talo" takes "ssa" and "n", and more endings than the database has.
TEST(Typing, MendsAFormOfAWordButNotIntoAnother) {
  constexpr uint8_t kCommon = 0x1C;
  Typist typist(Ldb()
                    .words({"talo", "kissa", "ja"})
                    .endings({u"ass", u"n"}, {{kCommon}, {kCommon}, {0x0C}}, {{0x10}, {0x10}})
                    .bytes());
  for (const Slip& slip : {Slip{"taolssa", "talossa"},
                           {"atlossa", "talossa"},
                           {"tallossa", "talossa"},
                           {"talosa", "talossa"},
                           {"kissasssa", "kissassa"},
                           {"talosta", "talosta"},
                           {"taloissa", "taloissa"},
                           {"talot", "talot"}}) {
    EXPECT_EQ(typist.write(slip.typed).chosen(), slip.meant) << slip.typed;
  }
  EXPECT_GE(typist.write("jaja").find("ja ja"), 1);
  EXPECT_EQ(typist.write("talossaja").chosen(), "talossa ja");
  EXPECT_EQ(typist.write("jatalossa").chosen(), "ja talossa");
  EXPECT_EQ(typist.write("jatalo").find("ja talo"), -1) << "the stem is no word";
}

// "taloa" is rather a further form of "talo" than the rare "talo" before "a".
TEST(Typing, ANewFormIsNotParted) {
  Ldb ldb;
  ldb.words({"ja", "on", "ei", "se", "a"});
  for (char first = 'b'; first < 'z'; ++first) {
    for (char last = 'b'; last < 'n'; ++last) ldb.word(std::string{first, 'x', last});
  }
  ldb.word("talo");
  Typist typist(ldb.endings({u"n"}, Ldb::Tags(294, {0x0C}), {{0x10}}).bytes());
  EXPECT_EQ(typist.write("taloa").at(1), "talo a");
  EXPECT_EQ(typist.chosen(), "taloa");
  EXPECT_EQ(typist.write("onja").chosen(), "on ja");
}

// "mi" and "za" are words, but also what others end and begin with.
TEST(Typing, PartsOfWordsAreNoWordsInNewForms) {
  Typist typist(Ldb()
                    .words({"mi", "za", "dom", "nowy", "prosi", "bawi", "chowa", "trzyma"})
                    .words({"zabawi", "zachowa", "zatrzyma"})
                    .endings({u"im"}, Ldb::Tags(11, {0x0C}), {{0x10}})
                    .bytes());
  for (const Slip& slip : {Slip{"nowymi", "nowymi"}, {"zaprosi", "zaprosi"}, {"nowydom", "nowy dom"}}) {
    EXPECT_EQ(typist.write(slip.typed).chosen(), slip.meant) << slip.typed;
  }

  Ldb other;
  other.words({"nowy", "dom", "czas", "styl", "plan", "nowyczas", "nowystyl", "nowyplan"});
  typist.give(12, other.language(12).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), 9, 12), kRn5Ok);
  EXPECT_EQ(typist.write("nowydom").chosen(), "nowy dom") << "the second language has no endings";
}

TEST(Typing, AMarkBehindTheInputBelongsToTheCompletion) {
  Typist typist(Ldb().words({"it", "item", "it's", "itch"}).bytes());
  EXPECT_EQ(typist.write("it").words(), (Words{"it", "item", "it's", "itch", "t"}));
}

TEST(Typing, KeepsWhatIsAWord) {
  Typist typist(English().bytes());
  for (const char* word : {"the", "i", "a", "ten", "come", "hello"}) {
    EXPECT_EQ(typist.write(word).chosen(), word);
    EXPECT_EQ(typist.defaultIndex, 0) << word;
  }
  Typist other(Ldb().words({"we're", "were"}).bytes());
  EXPECT_EQ(other.write("were").chosen(), "were") << "however frequent the other is";
}

// Nobody means just its last letter, nor another number than he typed.
TEST(Typing, KeepsWhatNothingCorrects) {
  Typist typist(Ldb().words({"something", "1984"}).bytes());
  EXPECT_EQ(typist.write("gng").words(), (Words{"gng", "g"}));
  EXPECT_EQ(typist.chosen(), "gng");
  RN5ClearAllSymbs(&typist.info());
  typist.type(u"198");
  typist.build();
  EXPECT_EQ(typist.words(), (Words{"198", "1984", "8"}));
  EXPECT_EQ(typist.chosen(), "198");
}

// The user saw each of its letters, or chose the word that it goes on from.
TEST(Typing, KeepsWhatIsSettled) {
  Typist typist(English().bytes());
  EXPECT_EQ(typist.write("teh").chosen(), "the");
  typist.info().symbols[2].inputKind = kInputMultitap;
  typist.build();
  EXPECT_EQ(typist.chosen(), "teh");

  typist.write("the");
  ASSERT_EQ(RN5AWLockWord(typist.ling(), static_cast<uint32_t>(typist.find("the"))), kRn5Ok);
  EXPECT_EQ(typist.press("y").chosen(), "they");
  EXPECT_EQ(typist.press("s").chosen(), "theys");
}

// A letter key offers its letter as a word, for want of a better one.
TEST(Typing, ALetterThatIsACapitalWordIsWrittenSo) {
  Typist typist(Ldb().words({"I", "a", "it", "x", "X", "Bob", "Tom"}).bytes());
  for (const Slip& word : {Slip{"i", "I"}, {"a", "a"}, {"x", "x"}, {"b", "b"}, {"tom", "Tom"}}) {
    EXPECT_EQ(typist.write(word.typed).chosen(), word.meant) << word.typed;
  }
}

// Every large list has capital letters somewhere. "d" is still rather the beginning of "d.h.".
TEST(Typing, ALetterThatIsARareCapitalWordStaysSmall) {
  Ldb ldb;
  for (char a = 'a'; a <= 'k'; ++a) {
    for (char b = 'a'; b <= 'k'; ++b) ldb.word(std::string("e") + a + b);
  }
  Typist typist(ldb.word("D").bytes());
  EXPECT_EQ(typist.write("d").chosen(), "d");
}

// Two corrections rank above the three letters that "certainly" adds, but not above the one of "certain".
TEST(Typing, CompletesABeginningThatNoSingleSlipMakesAWord) {
  Typist typist(Ldb().words({"certainly", "certain", "curtain", "american", "america", "acerbic"}).bytes());
  RN5KDB_SetDiscreteMode(typist.kdb());
  EXPECT_EQ(typist.write("certai").words(), (Words{"certai", "certainly", "certain", "curtain"}));
  EXPECT_EQ(typist.chosen(), "certainly");
  EXPECT_EQ(typist.write("americ").chosen(), "american");
}

TEST(Typing, OffersDomainsBehindCommonWords) {
  Typist typist(English().bytes());
  for (const char* typed : {"c", "co", "compu"}) EXPECT_EQ(typist.write(typed).find(".com"), -1) << typed;
  typist.write("com");
  EXPECT_GT(typist.find(".com"), typist.find("come"));
  EXPECT_GT(typist.find(".com"), typist.find("company"));
}

TEST(Typing, FindsTheMissingSpace) {
  Typist typist(English().bytes());
  EXPECT_GE(typist.write("cometo").find("come to"), 1);
  EXPECT_GE(typist.write("helloworld").find("hello world"), 1);
}

TEST(Typing, PartsNoNounThatIsMadeOfTwo) {
  const auto write = [](Typist& typist, const std::string& keys) {  // the first of them with shift
    RN5ClearAllSymbs(&typist.info());
    RN5SetShift(&typist.info());
    return typist.press(keys).chosen();
  };
  Typist typist(Ldb().words({"die", "Wasser", "Flasche", "und", "der", "Die"}).bytes());
  EXPECT_EQ(write(typist, "wasserflasche"), "Wasserflasche");
  EXPECT_GE(typist.find("Wasser Flasche"), 1);
  EXPECT_EQ(write(typist, "dieflasche"), "Die Flasche") << "where a sentence begins";

  Ldb ldb;
  ldb.words({"Vielen", "Dank"});
  const auto addStrangers = [&ldb](char first) {
    for (char a = 'a'; a <= 'z'; ++a) {
      for (char b = 'a'; b <= 'z'; ++b) ldb.word(std::string{first, a, b});
    }
  };
  addStrangers('x');
  ldb.word("vielen");
  addStrangers('y');
  Typist cases(ldb.words({"Schuld", "schuld", "Frage"}).bytes());
  EXPECT_EQ(write(cases, "schuldfrage"), "Schuldfrage") << "\"schuld\" is rare";
  EXPECT_EQ(write(cases, "vielendank"), "Vielen Dank") << "\"vielen\" is frequent";

  constexpr uint8_t kAlone = 0x0C, kWithN = 0x1C;
  Typist forms(Ldb()
                   .words({"die", "Blume", "Vase"})
                   .endings({u"n"}, {{kAlone}, {kAlone, kWithN}, {kAlone, kWithN}}, {{0x10}})
                   .bytes());
  EXPECT_EQ(write(forms, "blumenvasen"), "Blumenvasen");
  EXPECT_EQ(write(forms, "dieblumen"), "Die Blumen");
}

// Frequent words stand before any other, so they say nothing.
TEST(Typing, PartsNoWordThatIsMadeOfTwoLikeOthers) {
  Ldb ldb;
  ldb.words({"veel"});
  for (char a = 'a'; a <= 'r'; ++a) {
    for (char b = 'a'; b <= 'r'; ++b) ldb.word(std::string("z") + a + b);
  }
  ldb.words({"vrouwen", "groep", "stem", "haar", "kleding", "vrouwenstem", "vrouwenhaar", "vrouwenkleding"});
  Typist typist(ldb.bytes());
  EXPECT_EQ(typist.write("vrouwengroep").chosen(), "vrouwengroep");
  EXPECT_GE(typist.find("vrouwen groep"), 1);
  EXPECT_EQ(typist.write("kledinggroep").chosen(), "kleding groep");
  EXPECT_EQ(typist.write("vrouwenveel").chosen(), "vrouwen veel");

  Typist both(Ldb().words({"vrouwen", "told"}).bytes());
  both.give(12, ldb.language(12).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(both.ling(), 9, 12), kRn5Ok);
  EXPECT_EQ(both.write("vrouwentold").chosen(), "vrouwen told") << "the second language has no \"told\"";
}

// Taps the keys of a word, each `dx` to the right of its middle.
void Tap(Typist* typist, const std::u16string& word, int dx) {
  RN5ClearAllSymbs(&typist->info());
  for (char16_t letter : word) {
    const RN5KDBPage& page = *typist->kdb()->currentPage;
    const RN5KDBKey* key = std::find_if(page.keys, page.keys + page.keyCount, [letter](const RN5KDBKey& k) {
      return k.chars.count && k.chars.units[0] == letter;
    });
    uint16_t functionKey = 0;
    ASSERT_EQ(
        RN5KDB_ProcessTap(typist->kdb(), static_cast<uint32_t>(key->centreX + dx), key->centreY, 0, 0, &functionKey),
        kRn5Ok);
    typist->build();
  }
}

// A tap between two keys may have meant either.
TEST(Typing, ATapBetweenKeysStillFindsTheWord) {
  Typist typist(English().bytes());
  typist.write("t");  // reads the keyboard
  Tap(&typist, u"tge", 14);
  EXPECT_EQ(typist.chosen(), "the");
}

TEST(Typing, AForgottenSpaceStandsBetweenTheLettersThatWereTapped) {
  Typist typist(Ldb().words({"in", "on", "advised", "advises"}).bytes());
  typist.write("t");  // reads the keyboard
  Tap(&typist, u"adviseson", 0);
  EXPECT_EQ(typist.chosen(), "advises on");
}

// "qu" was tapped; "wi" begins a word but is none, and neither is it what the keys say.
TEST(Typing, TapsBetweenKeysPreferWordsToTheirBeginnings) {
  Typist typist(Ldb().words({"hi", "ho", "we", "he", "my", "wide"}).bytes());
  typist.write("t");
  Tap(&typist, u"qu", 14);
  EXPECT_EQ(typist.chosen(), "wide");
}

// "iy" was tapped. Two letters may be a slip for any others, but "it" is still likelier than a longer word.
TEST(Typing, TapsBetweenKeysFindShortWords) {
  Typist typist(Ldb().words({"the", "it", "it's", "is", "you"}).bytes());
  typist.write("t");
  Tap(&typist, u"iy", -14);
  EXPECT_EQ(typist.chosen(), "it");
}

// "itemm" is "item" rather than "items". Nor is "hoouse" "blouse", for which two more keys would have been missed. But
// "wirld" repeats no letter: it is "world", not "wild".
TEST(Typing, AKeyTooManyIsOneHitTwice) {
  Typist typist(Ldb()
                    .words({"house", "to", "i", "the", "a", "item", "items", "and", "that", "it", "this", "blouse"})
                    .words({"wild", "world"})
                    .bytes());
  for (const Slip& slip : {Slip{"itemm", "item"}, {"hoouse", "house"}, {"wirld", "world"}}) {
    EXPECT_EQ(typist.write(slip.typed).chosen(), slip.meant);
    Tap(&typist, Utf16(slip.typed), 0);
    EXPECT_EQ(typist.chosen(), slip.meant) << "tapped";
  }
}

// A tap in place of another would lie beside its key.
TEST(Typing, ATapTooManyIsNoLetter) {
  Typist typist(Ldb().words({"her", "here", "not", "now", "more", "how", "home", "for"}).bytes());
  typist.write("t");  // reads the keyboard
  for (const Slip& slip : {Slip{"herk", "her"}, {"notd", "not"}, {"hown", "how"}}) {
    Tap(&typist, Utf16(slip.typed), 0);
    EXPECT_EQ(typist.chosen(), slip.meant) << slip.typed;
  }
}

struct Placement {
  uint32_t mode;
  int typedAt;
  const char* chosen;
};

TEST(Typing, PlacesTheTypedWordAsAsked) {
  Typist typist(English().bytes());
  for (const Placement& wanted : {Placement{0, -1, "the"}, {1, 0, "the"}, {3, 0, "teh"}}) {
    RN5ClearAllSymbs(&typist.info());
    typist.build();
    ASSERT_EQ(RN5AWSetExactInList(typist.ling(), wanted.mode), kRn5Ok);
    EXPECT_EQ(typist.write("teh").find("teh"), wanted.typedAt) << wanted.mode;
    EXPECT_EQ(typist.chosen(), wanted.chosen) << wanted.mode;
  }
  RN5ClearAllSymbs(&typist.info());
  typist.build();
  ASSERT_EQ(RN5AWSetExactInList(typist.ling(), 2), kRn5Ok);
  EXPECT_GT(typist.write("teh").find("teh"), typist.find("ten"));
}

// Typing a mark takes the candidate that the user was shown as chosen.
TEST(Typing, AMarkAcceptsTheCandidate) {
  Typist typist(English().bytes());
  ASSERT_EQ(RN5AWSetSelectionListMode(typist.ling(), 0), kRn5Ok);
  typist.write("teh");
  const int wanted = typist.find("tea");
  ASSERT_NE(wanted, -1);
  ASSERT_NE(wanted, typist.defaultIndex);
  ASSERT_EQ(RN5AddExplicitSymb(&typist.info(), '!', 0, kShiftNone, static_cast<uint8_t>(wanted)), kRn5Ok);
  typist.build();
  EXPECT_EQ(typist.at(0), "tea!");
}

// A locked word stays, and what follows is looked up behind it.
TEST(Typing, GoesOnBehindALockedWord) {
  Typist typist(English().bytes());
  typist.write("the");
  ASSERT_EQ(RN5AWLockWord(typist.ling(), static_cast<uint32_t>(typist.find("then"))), kRn5Ok);
  typist.build();
  EXPECT_EQ(typist.at(0), "then");
  typist.press("th");
  EXPECT_EQ(typist.at(0), "thenth");
  EXPECT_NE(typist.find("thenthe"), -1);
  for (const std::string& word : typist.words()) EXPECT_TRUE(word.starts_with("then") || word.size() == 1) << word;
}

// A mark joins what follows to the word that was proposed, not to the slip.
TEST(Typing, GoesOnBehindAMark) {
  Typist typist(English().bytes());
  typist.write("teh");
  typist.type(u".");
  typist.build();
  EXPECT_EQ(typist.at(0), "teh.");
  EXPECT_NE(typist.find("the."), -1);
  typist.press("th");
  EXPECT_NE(typist.find("teh.the"), -1);

  // One key for all marks: each is offered behind the word.
  typist.write("hello");
  typist.type(u".");
  typist.info().symbols[5].kind = kKeySmartPunctuation;
  typist.build();
  EXPECT_EQ(typist.chosen(), "hello.");
  EXPECT_NE(typist.find("hello?"), -1);
  EXPECT_EQ(typist.find("?"), -1);
}

// A shortcut of three letters says nothing about its first two.
TEST(Typing, OffersAShortcutOnceItIsWhole) {
  Typist typist(English().bytes());
  std::vector<uint8_t> buffer(10240);
  ASSERT_EQ(RN5AWASDBInit(typist.ling(), buffer.data(), static_cast<uint16_t>(buffer.size()), nullptr), kRn5Ok);
  ASSERT_EQ(RN5AWSetUserDefinedAutoSubstitution(typist.ling()), kRn5Ok);
  const uint16_t shortcut[] = {'b', 't', 'w'};
  const uint16_t text[] = {'b', 'y', ' ', 't', 'h', 'e', ' ', 'w', 'a', 'y'};
  ASSERT_EQ(RN5AWASDBAddEntry(typist.ling(), shortcut, text, 3, 10), kRn5Ok);
  EXPECT_EQ(typist.write("bt").chosen(), "bt");
  EXPECT_EQ(typist.press("w").chosen(), "by the way");
}

TEST(Typing, RepeatsNoMarkOfTheTextBefore) {
  Typist typist(English().bytes());
  for (const std::u16string before : {u"hello", u"hello."}) {
    RN5AWFillContextBuffer(typist.ling(), Units(before), static_cast<uint32_t>(before.size()));
    EXPECT_EQ(typist.write("com").find(".com") != -1, before.back() != u'.');
  }
}

TEST(Typing, PostSortBringsFormsOfAWordTogether) {
  Typist typist(Ldb().words({"com", "come", "company", "comet"}).bytes());
  typist.write("com");
  EXPECT_EQ(typist.chosen(), "com");
  EXPECT_GT(typist.find(".com"), typist.defaultIndex + 1);
  RN5ClearAllSymbs(&typist.info());
  ASSERT_EQ(RN5AWSetPostSort(typist.ling()), kRn5Ok);
  typist.write("com");
  EXPECT_EQ(typist.chosen(), "com");
  EXPECT_EQ(typist.find(".com"), typist.defaultIndex + 1);
}

TEST(Typing, ChecksAWordOfAText) {
  Typist typist(English().bytes());
  typist.write("there");
  ASSERT_EQ(RN5AWLockWord(typist.ling(), 0), kRn5Ok);
  typist.build();  // wants no shorter word; the check doesn't care
  RN5ClearAllSymbs(&typist.info());
  typist.type(u"teh");
  uint8_t count = 0;
  _RN5AWBuildScanList(typist.ling(), 9, &count);
  const RN5AWSelList& list = *typist.cmn().selList;
  ASSERT_GT(count, 1);
  const auto text = [&](uint32_t i) {
    const RN5AWCandWord& word = list.records[list.order[i]];
    return std::string(word.symbols, word.symbols + word.wordLen);
  };
  EXPECT_EQ(text(0), "teh");
  std::set<std::string> others;
  for (uint32_t i = 1; i < count; ++i) others.insert(text(i));
  EXPECT_TRUE(others.contains("the"));
  EXPECT_TRUE(others.contains("ten"));
}

// A database that knows which words follow which offers them before a letter is typed, and prefers them after.
TEST(Typing, GoesByTheWordsBefore) {
  enum Word : uint32_t { kThe, kCat, kSat, kDog, kEnd, kCome, kWords = 8 };
  const auto model = [](uint32_t at) {
    return NgramModel(at, kWords,
                      {{{{u"the"}, 223, {{kDog, 250}, {kEnd, 100}, {kCome, 1}}}, {{u"cat"}, 255, {{kSat, 255}}}}});
  };
  Typist typist(Ldb().words({"the", "cat", "sat", "dog", ".", "come", "do", "say"}).module(5, model).bytes());
  const std::u16string before = u"see the";
  _RN5AWSetContextWord(typist.ling(), Units(before), 7, 0);
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.words(), (Words{"dog", "come"}));
  ASSERT_EQ(RN5AWSetNextWordPrediction(typist.ling(), 1, 0), kRn5Ok);
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.words(), (Words{"dog", ".", "come"})) << "marks, too";
  ASSERT_EQ(RN5AWClearNextWordPrediction(typist.ling()), kRn5Ok);
  EXPECT_EQ(typist.build(), kRn5NoWord);

  typist.write("d");
  EXPECT_LT(typist.find("dog"), typist.find("do"));
  _RN5AWSetContextWord(typist.ling(), reinterpret_cast<const uint16_t*>(u"cat"), 3, 0);
  typist.write("s");
  EXPECT_LT(typist.find("sat"), typist.find("say"));
}

TEST(Typing, LongerWordsStandBeforeCorrections) {
  enum Word : uint32_t { kThe, kLate, kWords = 6 };
  const auto model = [](uint32_t at) { return NgramModel(at, kWords, {{{{u"the"}, 223, {{kLate, 250}}}}}); };
  const Ldb words = Ldb().words({"the", "late", "plate", "lathe", "later", "latest"});
  const Ldb withPairs = Ldb(words).module(5, model);
  const Ldb withEndings = Ldb(words).endings({u"s"}, Ldb::Tags(kWords, {0x0C}), {{0x10}});
  for (const auto& [database, knows] : {std::pair{withPairs, "pairs"}, {withEndings, "endings"}}) {
    Typist typist(database.bytes());
    typist.write("late");
    EXPECT_EQ((Words{typist.at(1), typist.at(2)}), (Words{"later", "latest"})) << knows;
  }
}

// A short word in capitals is an abbreviation, but not where it is two words that follow one another.
TEST(Typing, FindsTheMissingSpaceBetweenWordsThatGoTogether) {
  enum Word : uint32_t { kA, kDay, kWords = 4 };
  const auto model = [](uint32_t at) { return NgramModel(at, kWords, {{{{u"a"}, 223, {{kDay, 250}}}}}); };
  const Ldb words = Ldb().words({"a", "day", "the", "to"});
  for (const auto& [database, chosen] : {std::pair{words, "ADAY"}, std::pair{Ldb(words).module(5, model), "A DAY"}}) {
    Typist typist(database.bytes());
    RN5SetCapsLock(&typist.info());
    EXPECT_EQ(typist.press("aday").chosen(), chosen);
  }
}

TEST(Typing, KeepsAWordThatIsAlsoTwoInARow) {
  enum Word : uint32_t { kIn, kTo, kWords = 3 };
  const auto model = [](uint32_t at) { return NgramModel(at, kWords, {{{{u"in"}, 223, {{kTo, 250}}}}}); };
  Typist typist(Ldb().words({"in", "to", "into"}).module(5, model).bytes());
  typist.write("into");
  EXPECT_GT(typist.find("in to"), 0);
  EXPECT_EQ(typist.chosen(), "into");
}

// A model doesn't know all pairs that are meant, but most: other words are parted only when they are frequent.
TEST(Typing, PartsFrequentWordsThatAModelDoesNotPair) {
  std::vector<std::string> words = {"in", "to", "the"};
  for (char a = 'a'; a <= 'z'; ++a) {
    for (char b = 'a'; b < 'k'; ++b) words.push_back({'q', a, 'x', b});  // more frequent than what follows
  }
  words.insert(words.end(), {"cat", "nap"});
  const uint32_t count = static_cast<uint32_t>(words.size());
  const auto model = [count](uint32_t at) { return NgramModel(at, count, {{{{u"in"}, 223, {{2, 250}}}}}); };
  Ldb ldb;
  for (const std::string& word : words) ldb.word(word);
  Typist typist(ldb.module(5, model).bytes());
  EXPECT_EQ(typist.write("tothe").chosen(), "to the");
  EXPECT_EQ(typist.write("napin").chosen(), "nap in");
  EXPECT_EQ(typist.write("catnap").chosen(), "catnap");
}

// A database may know classes of words only: which kind of word follows which.
TEST(Typing, GoesByTheClassOfTheWordBefore) {
  const auto classes = [](uint32_t at) {
    constexpr uint32_t kHead = 23, kClasses = 256, kWords = 6;
    ByteWriter out;
    out.u8(1).u8(0).be24(at + kHead).be24(at + kHead + kWords).be24(0).be16(kClasses).be16(0).be16(0).u8(255).u8(32);
    for (uint32_t wordClass : {1, 2, 2, 0, 1, 0}) out.u8(wordClass);
    std::vector<uint8_t> pairs(kClasses * kClasses);
    pairs[1 * kClasses + 2] = 250;  // a noun behind an article
    pairs[1 * kClasses + 1] = 1;
    return out.add(pairs).take();
  };
  Typist typist(Ldb().words({"the", "cat", "dog", ".", "a", "and"}).module(3, classes).bytes());
  _RN5AWSetContextWord(typist.ling(), reinterpret_cast<const uint16_t*>(u"the"), 3, 0);
  EXPECT_EQ(typist.build(), kRn5Ok);
  EXPECT_EQ(typist.at(0), "cat");
  EXPECT_EQ(typist.at(1), "dog");
  EXPECT_EQ(typist.write("aand").find("a and"), -1) << "that a class may follow another makes no pair of two words";
}

TEST(Typing, TellsTheKeyboardWhichLettersMayFollow) {
  Typist typist(English().bytes());
  const auto model = std::make_unique<RN5KeylearnData>();
  RN5KeylearnInit(&typist.info(), model.get(), sizeof(*model));
  typist.write("th");
  const RN5NextLetters& next = typist.info().touch.nextLetters;
  EXPECT_EQ(next.symbolCount, 3);
  ASSERT_EQ(next.count, 3);
  EXPECT_EQ(std::u16string(next.symbols, next.symbols + 3), u"eia");
  EXPECT_NEAR(std::accumulate(next.probabilities, next.probabilities + next.count, 0.0f), 1, 1e-5);
}

// Deleting and typing on must not leave anything of the old list behind.
TEST(Typing, ListsDependOnTheInputAlone) {
  Typist typist(English().bytes());
  Typist other(English().bytes());
  typist.write("thex");
  RN5ClearOneSymb(&typist.info());
  typist.build();
  typist.press("re");
  EXPECT_EQ(typist.words(), other.write("there").words());

  // All keys before the first build.
  RN5ClearAllSymbs(&other.info());
  other.build();
  for (char letter : std::string("there")) {
    uint16_t functionKey = 0;
    RN5KDB_ProcessKeyBySymbol(other.kdb(), static_cast<uint8_t>(letter), 0, 0, &functionKey, 0);
  }
  other.build();
  EXPECT_EQ(typist.words(), other.words());
}

TEST(Typing, TwoLanguagesShareTheList) {
  Typist typist(English().bytes());
  typist.give(12, Ldb().language(12).words({"the", "theme", "thermal", "theatre"}).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), 9, 12), kRn5Ok);
  typist.write("the");
  EXPECT_EQ(typist.at(0), "the");
  EXPECT_NE(typist.find("there"), -1);
  EXPECT_NE(typist.find("theatre"), -1);
  const Words all = typist.words();
  EXPECT_EQ(std::count(all.begin(), all.end(), "the"), 1);
  EXPECT_EQ(typist.write("theme").chosen(), "theme");  // and not "there"

  RN5ClearAllSymbs(&typist.info());
  ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), 0, 0), kRn5Ok);
  EXPECT_EQ(typist.write("th").find("the"), -1) << "no language has no words";
}

// However common a word is in the second language, those of the first come before it.
TEST(Typing, TheSecondLanguageComesSecond) {
  Typist typist(Ldb().words({"the", "to", "and", "there", "thermos"}).bytes());
  typist.give(12, Ldb().language(12).words({"thermal", "the", "thermometre"}).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), 9, 12), kRn5Ok);
  const Words all = typist.write("ther").words();
  const Words expected = {"ther", "there", "thermos", "thermal", "thermometre"};
  ASSERT_GE(all.size(), expected.size());
  EXPECT_EQ(Words(all.begin(), all.begin() + 5), expected);
}

TEST(Typing, AWordOfTheSecondLanguageKeepsItsCase) {
  Typist typist(Ldb().words({"the", "not", "rat"}).bytes());
  typist.give(7, Ldb().language(7).words({"der", "Not", "Berlin"}).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), 7, 9), kRn5Ok);
  EXPECT_EQ(typist.write("not").chosen(), "not");
  EXPECT_EQ(typist.at(1), "Not");
  EXPECT_EQ(typist.write("berlin").chosen(), "Berlin");
}

// Large lists have the words of other languages, too, but far behind.
TEST(Typing, AWordIsAsFrequentAsInItsOwnLanguage) {
  const auto list = [](uint32_t language, Words words, const Words& foreign) {
    constexpr int kOthers = 6000;
    for (int i = 0; i < kOthers; ++i) words.push_back("qx" + std::to_string(i));
    Ldb ldb;
    ldb.language(language);
    for (const std::string& word : words) ldb.word(word);
    for (const std::string& word : foreign) ldb.word(word);
    return ldb.bytes();
  };
  const Words english = {"the", "state"};
  const Words german = {"als"};
  Typist typist(list(9, english, german));
  typist.give(7, list(7, german, english));
  for (const auto& [primary, secondary] : {std::pair{7, 9}, std::pair{9, 7}}) {
    ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), primary, secondary), kRn5Ok);
    for (const Slip& slip : {Slip{"qls", "als"}, Slip{"thw", "the"}, Slip{"thestate", "the state"}}) {
      EXPECT_EQ(typist.write(slip.typed).chosen(), slip.meant) << slip.typed << " beside language " << secondary;
    }
  }
}

Ldb WithPlurals() {
  return Ldb().words({"forum", "table", "tables", "house", "houses", "world", "worlds", "place", "places"});
}

TEST(Typing, APluralStandsInTheLanguageThatHasIt) {
  Typist typist(WithPlurals().bytes());
  typist.give(7, Ldb().language(7).words({"nicht", "immer", "sagen", "wissen"}).bytes());
  for (const auto& [primary, secondary] : {std::pair{7, 9}, std::pair{9, 7}}) {
    ASSERT_EQ(RN5AWLdbSetLanguage(typist.ling(), primary, secondary), kRn5Ok);
    EXPECT_EQ(typist.write("forums").chosen(), "forums") << "beside language " << secondary;
    EXPECT_EQ(typist.write("immers").chosen(), "immer") << "beside language " << secondary;
  }
}

// There the user's choices say how far corrections go.
TEST(Typing, ANewWordIsCorrectedWhereWholeWordsComeFirst) {
  Typist typist(WithPlurals().bytes());
  EXPECT_EQ(typist.write("forums").chosen(), "forums");
  for (uint32_t mode : {0, 1}) {
    RN5ClearAllSymbs(&typist.info());
    ASSERT_EQ(RN5AWSetSelectionListMode(typist.ling(), mode), kRn5Ok);
    EXPECT_EQ(typist.write("forums").chosen(), "forum") << "mode " << mode;
  }
}

TEST(Typing, ShowsNoMoreThanAskedFor) {
  Ldb ldb;
  for (char a = 'a'; a <= 'z'; ++a) {
    for (char b = 'a'; b <= 'z'; ++b) ldb.word(std::string("the") + a + b);
  }
  Typist typist(ldb.bytes());
  EXPECT_EQ(typist.write("th").count, 32);
  EXPECT_EQ(typist.at(0), "th");
}

TEST(Typing, LeavesTheOptionsAsTheyWere) {
  Typist typist(English().bytes());
  const RN5AWOptions before = typist.cmn().options;
  typist.write("im").press("p");
  EXPECT_EQ(std::memcmp(&before, &typist.cmn().options, sizeof(before)), 0);
  EXPECT_EQ(typist.cmn().build.searchFlags, 0);
}

TEST(Typing, TakesALineOfLetters) {
  Typist typist(English().bytes());
  const std::string line = "thequickbrownfoxjumpsoverthelazydogandthenitrunsawayfromthebigcat";
  typist.write(line);
  EXPECT_EQ(typist.info().count, kMaxInputSymbols);
  EXPECT_EQ(typist.at(0), line.substr(0, kMaxInputSymbols));
}

// Poorer lists, but lists.
TEST(Typing, SurvivesADamagedDatabase) {
  const std::vector<uint8_t> good = English().bytes();
  Typist typist(good);
  const auto type = [&](const std::vector<uint8_t>& image) {
    typist.give(9, image);
    RN5AWLdbSetLanguage(typist.ling(), 9, 0);
    for (const char* typed : {"th", "teh", "cometo"}) {
      typist.write(typed);
      ASSERT_EQ(typist.at(0), typed);
    }
  };
  for (size_t i = 0; i < good.size(); ++i) {
    std::vector<uint8_t> image = good;
    image[i] ^= 0xFF;
    type(Ldb::sealed(image));
  }
  for (size_t length = 65; length < good.size(); length += 3) {
    type(Ldb::sealed(std::vector<uint8_t>(good.begin(), good.begin() + static_cast<ptrdiff_t>(length))));
  }
  type(good);
  EXPECT_EQ(typist.write("teh").chosen(), "the");
}

}  // namespace
