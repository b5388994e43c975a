#include "engine/core/buffer/input_symbols.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace {

RN5SymbWord Word(std::u16string_view text, uint16_t completion = 0) {
  RN5SymbWord word{};
  word.length = static_cast<uint16_t>(text.size());
  word.completionLength = completion;
  std::copy(text.begin(), text.end(), word.symbols);
  return word;
}

std::u16string Text(const RN5SymbWord& word) { return {word.symbols, word.symbols + word.length}; }

class InputSymbols : public testing::Test {
 protected:
  InputSymbols() {
    EXPECT_EQ(RN5WordSymbInit(in, 0), kRn5Ok);
    in->modules[kSlotChinese] = &module;
  }

  void type(std::u16string_view text) {
    for (char16_t symbol : text) ASSERT_EQ(RN5AddExplicitSymb(in, symbol, 0, kShiftNone, kAcceptDefault), kRn5Ok);
  }
  void typeTrace(std::u16string_view text) {
    const uint32_t first = in->count;
    type(text);
    for (uint32_t i = first; i < in->count; ++i) in->symbols[i].trace = in->symbols[i].group = 1;
  }
  std::u16string typed() {
    RN5SymbWord word;
    return RN5GetExactWord(in, &word, nullptr, nullptr) == kRn5Ok ? Text(word) : u"";
  }

  std::unique_ptr<RN5WordSymbInfo> memory = std::make_unique<RN5WordSymbInfo>();
  RN5WordSymbInfo* in = memory.get();
  RN5LingChange module{};
};

TEST_F(InputSymbols, InitialisesOnceAndNotUnderAnEngine) {
  type(u"a");
  EXPECT_EQ(RN5WordSymbInit(in, 0), kRn5Ok);
  EXPECT_EQ(in->count, 1);
  EXPECT_EQ(RN5WordSymbInit(in, 1), kRn5Failed);
  in->modules[kSlotChinese] = nullptr;
  EXPECT_EQ(RN5WordSymbInit(in, 1), kRn5Ok);
  EXPECT_EQ(in->count, 0);

  in->marker = 0;
  EXPECT_EQ(RN5ClearAllSymbs(in), kRn5NotInitialised);
  EXPECT_EQ(RN5ClearAllSymbs(nullptr), kRn5NullArgument);
}

TEST_F(InputSymbols, ExplicitSymbolsHoldBothCases) {
  RN5SetLocale(in, 31);  // Turkish
  ASSERT_EQ(RN5AddExplicitSymb(in, 'I', 0, kShiftOnce, kAcceptDefault), kRn5Ok);
  type(u"x7,");
  EXPECT_EQ(in->symbols[0].alternatives[0].lower[0], 0x0131);
  EXPECT_EQ(in->symbols[0].alternatives[0].upper[0], 'I');
  EXPECT_EQ(in->symbols[1].alternatives[0].upper[0], 'X');
  const int kinds[] = {kKeyLetter, kKeyLetter, kKeyDigit, kKeyPunctuation};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(in->symbols[i].kind, kinds[i]);
  EXPECT_EQ(typed(), u"Ix7,");
  EXPECT_TRUE(module.changed && module.symbolChanged[3] && !module.symbolChanged[4]);

  for (uint16_t symbol : {0x0000, 0x0020, 0x000A, 0x0FDB}) {
    EXPECT_EQ(RN5AddExplicitSymb(in, symbol, 0, kShiftNone, kAcceptDefault), kRn5SymbolNotAllowed);
  }
  in->wordSymbolsOnly = 0;
  type(u" ");
  while (in->count < kMaxInputSymbols) type(u"a");
  EXPECT_EQ(RN5AddExplicitSymb(in, 'a', 0, kShiftNone, kAcceptDefault), kRn5InputFull);
  EXPECT_EQ(in->count, 64);
}

TEST_F(InputSymbols, AKeyOfSeveralLettersIsAmbiguousAndOneWithAccentsIsNot) {
  const auto add = [this](const std::u16string& key) {
    const std::string same(key.size(), '\1');
    return RN5AddCustomSymbolSet(in, reinterpret_cast<const uint16_t*>(key.data()),
                                 reinterpret_cast<const uint8_t*>(same.data()), key.size(), 0, 0, kAcceptDefault);
  };
  ASSERT_EQ(add(u"eéè3"), kRn5Ok);
  EXPECT_FALSE(_RN5WordSymbHasAltInput(in));
  ASSERT_EQ(add(u"abc"), kRn5Ok);
  EXPECT_TRUE(_RN5WordSymbHasAltInput(in));
}

TEST_F(InputSymbols, CustomSetsAreOrderedByRank) {
  const uint16_t symbols[] = {'a', 'B', 'c', 'd'};
  const uint8_t ranks[] = {5, 9, 5, 9};
  ASSERT_EQ(RN5AddCustomSymbolSet(in, symbols, ranks, 4, 0, kShiftNone, kAcceptDefault), kRn5Ok);
  const RN5SymbRecord& symbol = in->symbols[0];
  ASSERT_EQ(symbol.alternativeCount, 2);
  EXPECT_EQ(symbol.alternatives[0].weight, 9);
  EXPECT_EQ(symbol.alternatives[0].lower[0], 'b');
  EXPECT_EQ(symbol.alternatives[0].lower[1], 'd');
  EXPECT_EQ(symbol.alternatives[1].lower[1], 'c');
  EXPECT_EQ(symbol.inputKind, kInputRegional);
  EXPECT_TRUE(_RN5WordSymbHasAltInput(in));

  // More than fits: 17 alternatives of 16 forms.
  const std::u16string many(17 * 16, u'x');
  const std::string same(many.size(), '\1');
  ASSERT_EQ(RN5AddCustomSymbolSet(in, reinterpret_cast<const uint16_t*>(many.data()),
                                  reinterpret_cast<const uint8_t*>(same.data()), many.size(), 0, 0, kAcceptDefault),
            kRn5Ok);
  EXPECT_EQ(in->symbols[1].alternativeCount, 16);

  struct Refused {
    uint16_t symbol;
    uint8_t rank;
    uint32_t count, status;
  };
  for (const Refused& row : {Refused{'a', 1, 0, kRn5IndexPastEnd}, Refused{'a', 0, 1, kRn5OutOfRange},
                             Refused{',', 1, 1, kRn5SymbolNotAllowed}, Refused{' ', 1, 1, kRn5SymbolNotAllowed}}) {
    EXPECT_EQ(RN5AddCustomSymbolSet(in, &row.symbol, &row.rank, row.count, 0, 0, kAcceptDefault), row.status);
  }
  EXPECT_EQ(in->count, 2);
}

TEST_F(InputSymbols, RemovesSymbolsButNoHalfGroups) {
  EXPECT_EQ(RN5DeleteSymbs(in, 0, 1), kRn5NothingToRemove);
  type(u"abcdef");
  in->symbols[2].group = in->symbols[3].group = 7;
  struct Row {
    uint32_t first, count, status;
  };
  for (const Row& row : {Row{0, 3, kRn5OutOfRange}, Row{3, 1, kRn5OutOfRange}, Row{5, 2, kRn5OutOfRange},
                         Row{3, 0xFFFFFFFF, kRn5OutOfRange}, Row{6, 0, kRn5Ok}, Row{3, 0, kRn5Ok}}) {
    EXPECT_EQ(RN5DeleteSymbs(in, row.first, row.count), row.status) << row.first << " " << row.count;
  }
  EXPECT_EQ(typed(), u"abcdef");
  EXPECT_EQ(RN5DeleteSymbs(in, 2, 2), kRn5Ok);
  EXPECT_EQ(typed(), u"abef");
  EXPECT_EQ(in->symbols[4].alternativeCount, 0);

  in->symbols[2].group = in->symbols[3].group = 8;
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5Ok);
  EXPECT_EQ(typed(), u"ab");
  EXPECT_EQ(RN5DeleteSymbs(in, 0, 2), kRn5Ok);
  EXPECT_EQ(in->count, 0);

  in->autoCapState = kAutoCapWanted;
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5NothingToRemove);
  EXPECT_EQ(in->autoCapState, kAutoCapNone);
}

TEST_F(InputSymbols, LockedWordReplacesWhatWasTyped) {
  type(u"helo");
  const RN5SymbWord hello = Word(u"hello", 1);
  ASSERT_EQ(RN5LockWord(in, &hello), kRn5Ok);
  EXPECT_EQ(typed(), u"hello");
  EXPECT_EQ(in->symbols[3].wordMark, kMarkLockedWord);  // what was typed ends here
  EXPECT_EQ(in->symbols[4].wordMark, kMarkLockedWord);
  type(u"s");
  EXPECT_EQ(typed(), u"hellos");

  in->recaseRequest = kRecaseUpper;
  type(u"x");
  EXPECT_EQ(typed(), u"HELLOSx");
  EXPECT_EQ(in->inputFlags, uint32_t{kFlagCapsLock});

  const RN5SymbWord hi = Word(u"hi");
  ASSERT_EQ(RN5LockWord(in, &hi), kRn5Ok);
  EXPECT_EQ(typed(), u"hi");

  const RN5SymbWord empty = Word(u""), spaced = Word(u"a b"), key = Word(u"\x07B2");
  EXPECT_EQ(RN5LockWord(in, &empty), kRn5OutOfRange);
  EXPECT_EQ(RN5LockWord(in, &spaced), kRn5SymbolNotAllowed);
  EXPECT_EQ(RN5LockWord(in, &key), kRn5SymbolNotAllowed);
  EXPECT_EQ(typed(), u"hi");
}

TEST_F(InputSymbols, TraceHasNoExactWordUntilItIsLocked) {
  typeTrace(u"hgfdello");
  EXPECT_EQ(typed(), u"");
  const RN5SymbWord hello = Word(u"hello", 2);
  ASSERT_EQ(RN5LockWord(in, &hello), kRn5Ok);
  EXPECT_EQ(typed(), u"hello");
  EXPECT_FALSE(_RN5WordSymbHasFlaggedSymb(in));
  EXPECT_TRUE(module.inputReplaced);
  EXPECT_EQ(in->rhythm.clears[0], uint32_t{kClearedTrace});
}

// An alphabetic engine with the list "their", "there".
void ReadList(const RN5LingChange*, uint32_t index, RN5AlphaList* out) {
  out->count = 2;
  out->language = 9;
  out->defaultIndex = 0;
  out->selectedIndex = 1;
  if (index == kAcceptDefault) index = 0;
  if (index < 2) out->word = Word(index == 0 ? u"their" : u"there", 2);
}

TEST_F(InputSymbols, TypingOnAcceptsTheChosenCandidate) {
  in->modules[kSlotAlpha] = &module;
  in->readAlphaList = ReadList;
  type(u"thw");
  ASSERT_EQ(RN5AddExplicitSymb(in, 'e', 0, kShiftNone, 1), kRn5Ok);  // no word end: nothing is accepted
  EXPECT_EQ(typed(), u"thwe");
  ASSERT_EQ(RN5DeleteSymbs(in, 3, 1), kRn5Ok);
  ASSERT_EQ(RN5AddExplicitSymb(in, '!', 0, kShiftNone, 1), kRn5Ok);
  EXPECT_EQ(typed(), u"there!");
  EXPECT_EQ(in->symbols[4].wordMark, kMarkCandidate);

  RN5ClearAllSymbs(in);
  typeTrace(u"thwir");
  type(u"s");  // after a trace the default is accepted
  EXPECT_EQ(typed(), u"theirs");
}

TEST_F(InputSymbols, ReselectedWordIsLockedThenRestored) {
  type(u"h");
  in->reselect = {1, 1, 1};
  in->reselectWord = Word(u"hello");
  EXPECT_EQ(RN5SetFreeSymbols(in, 3), kRn5Reselecting);
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5Ok);
  EXPECT_EQ(typed(), u"hell");
  EXPECT_EQ(in->reselectWord.length, 0);
  EXPECT_FALSE(in->reselect.locked);

  RN5ClearAllSymbs(in);
  type(u"e");
  in->reselect.active = 1;
  in->reselectWord = Word(u"eBay");
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5Ok);
  EXPECT_EQ(typed(), u"eBa");

  in->reselect.locked = in->reselect.active = 1;
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5ReselectLocked);
  EXPECT_EQ(RN5DeleteSymbs(in, 0, 2), kRn5ReselectLocked);
  in->clearReselectedWord = 1;
  EXPECT_EQ(RN5ClearOneSymb(in), kRn5Ok);
  EXPECT_EQ(in->count, 0);
}

TEST_F(InputSymbols, MovesSymbolsToTheFrontButNotAcrossALockedWord) {
  type(u"abcd");
  EXPECT_EQ(_RN5_WordSymbReplaceSymbols(in, 2, 3), kRn5OutOfRange);
  EXPECT_EQ(_RN5_WordSymbReplaceSymbols(in, 2, 2), kRn5Ok);
  EXPECT_EQ(typed(), u"cdab");
  const RN5SymbWord word = Word(u"cd");
  RN5LockWord(in, &word);
  type(u"e");
  EXPECT_EQ(_RN5_WordSymbReplaceSymbols(in, 2, 1), kRn5Failed);
}

TEST_F(InputSymbols, OptionsTellTheEngines) {
  in->listBuilt = 1;
  module = {};
  EXPECT_EQ(RN5SetFreeSymbols(in, 5), kRn5OutOfRange);
  EXPECT_EQ(RN5SetFreeSymbols(in, 4), kRn5Ok);
  EXPECT_FALSE(module.changed);
  EXPECT_EQ(RN5SetFreeSymbols(in, 2), kRn5Ok);
  EXPECT_TRUE(module.changed && !module.dirty);
  EXPECT_EQ(RN5SetShift(in), kRn5Ok);
  EXPECT_TRUE(module.dirty && !in->listBuilt);
}

// Context before the cursor, and whether a capital follows.
TEST_F(InputSymbols, CapitalsStartSentences) {
  struct Row {
    std::u16string text;
    uint32_t locale;
    bool capital;
  };
  const Row rows[] = {
      {u"", 9, true},         {u"word. ", 9, true},    {u"word, ", 9, false},
      {u"word ", 9, false},   {u"word", 9, false},     {u"word.", 9, false},
      {u"word.\" ", 9, true}, {u"word. (", 9, true},   {u"word (", 9, false},
      {u"(", 9, true},        {u"((", 9, false},       {u"  ", 9, true},
      {u"word; ", 8, true},   {u"word; ", 9, false},   {u"word. ", 90, false},
      {u"word: ", 90, true},  {u"word. - ", 9, false}, {u"\u4E2D\u3002 ", 9, true},
  };
  const auto context = [](void* data, uint16_t capacity, uint16_t* text, uint16_t* length) {
    const auto& from = *static_cast<const std::u16string*>(data);
    *length = static_cast<uint16_t>(std::min<size_t>(from.size(), capacity));
    std::copy(from.end() - *length, from.end(), text);
    return kRn5Ok;
  };
  for (const Row& row : rows) {
    RN5SetLocale(in, row.locale);
    in->autoCapState = kAutoCapNone;
    uint8_t situation = 9;
    std::u16string text = row.text;
    ASSERT_EQ(RN5GetAutoCapSituation(in, &situation, context, &text), kRn5Ok);
    EXPECT_EQ(situation, row.capital) << testing::PrintToString(row.text);
    EXPECT_EQ(in->autoCapState, row.capital ? uint32_t{kAutoCapWanted} : uint32_t{kAutoCapNone});
  }
}

TEST(SentenceStart, FollowsAMarkOrALineBreak) {
  const std::pair<std::u16string, bool> rows[] = {{u"", true},       {u"  ", true},     {u"end. ", true},
                                                  {u"say \"", true}, {u"word ", false}, {u"word,", false},
                                                  {u"word\n ", true}};
  for (const auto& [text, start] : rows) {
    EXPECT_EQ(_RN5_FindSentenceStart(reinterpret_cast<const uint16_t*>(text.data()), text.size(), 9), start)
        << testing::PrintToString(text);
  }
}

}  // namespace
