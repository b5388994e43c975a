// Which words a search sees.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>

#include "engine/alpha/database/walk.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"

namespace {

using Words = std::vector<std::u16string>;

struct Search {
  uint8_t correction = 2;
  uint32_t filter = 0;
  uint32_t lockedAt = 64;
  bool neighbours = false;  // each key also stands for the next letter
};

// Lets the search accept what was typed, and walks.
Words Walk(AwEngine& engine, const std::u16string& typed, const Search& how) {
  RN5AWLingCmnInfo& cmn = engine.cmn();
  const uint32_t length = static_cast<uint32_t>(typed.size());
  RN5ClearAllSymbs(&engine.info());
  engine.type(typed);
  cmn.options.searchFilter = how.filter;
  RN5AWSearchState& search = cmn.search;
  search = {};
  search.symbolCount = length;
  search.correctionMode = length >= 3 ? how.correction : 0;
  search.maxEdits = static_cast<uint8_t>(search.correctionMode ? std::min(length / 3, 3u) : 0);
  search.minWordLength = static_cast<uint16_t>(length - search.maxEdits);
  for (uint32_t i = 0; i < length; ++i) {
    search.accepted[i].add(typed[i], kAcceptedPrimary);
    if (how.neighbours) search.accepted[i].add(static_cast<uint16_t>(typed[i] + 1), 1);
    if (i == how.lockedAt) search.lockedPositions = uint64_t{1} << i;
  }
  _RN5AWBuildPositionMasks(engine.ling());
  Words words;
  uint16_t symbols[64];
  uint16_t size = 0;
  for (_RN5AWLdbStartWalk(engine.ling(), symbols, &size, 0); !LdbWalkEnded(&cmn); _RN5AWLdbNextWord(engine.ling())) {
    words.emplace_back(symbols, symbols + size);
  }
  return words;
}

bool Has(const Words& words, const std::u16string& word) {
  return std::find(words.begin(), words.end(), word) != words.end();
}

// Replaced, left out, added and swapped letters.
uint32_t Edits(const std::u16string& a, const std::u16string& b) {
  std::vector<std::vector<uint32_t>> d(a.size() + 1, std::vector<uint32_t>(b.size() + 1));
  for (size_t i = 0; i <= a.size(); ++i) {
    for (size_t k = 0; k <= b.size(); ++k) {
      if (i == 0 || k == 0) {
        d[i][k] = static_cast<uint32_t>(i + k);
        continue;
      }
      d[i][k] = std::min({d[i - 1][k] + 1, d[i][k - 1] + 1, d[i - 1][k - 1] + (a[i - 1] != b[k - 1])});
      if (i > 1 && k > 1 && a[i - 1] == b[k - 2] && a[i - 2] == b[k - 1]) {
        d[i][k] = std::min(d[i][k], d[i - 2][k - 2] + 1);
      }
    }
  }
  return d[a.size()][b.size()];
}

// Every word within the limit must come; of the others few may, or the search is slow.
TEST(WordWalk, MissesNoCorrection) {
  std::mt19937 generator(7);
  const auto random = [&](size_t below) { return generator() % below; };
  Ldb ldb;
  Words words;
  for (std::set<std::u16string> seen; words.size() < 1000;) {
    std::u16string word;
    for (uint32_t length = 1 + random(24); length > 0; --length) word += static_cast<char16_t>(u'a' + random(6));
    if (!seen.insert(word).second) continue;
    words.push_back(word);
    ldb.word(word);
  }
  AwEngine engine(ldb.byteCodes().skips(128).bytes());
  for (int i = 0; i < 150; ++i) {
    std::u16string typed = words[random(1000)];
    if (typed.size() < 3) continue;
    std::swap(typed[random(typed.size())], typed[0]);
    const uint32_t limit = std::min<uint32_t>(static_cast<uint32_t>(typed.size()) / 3, 3);
    const Words seen = Walk(engine, typed, {});
    for (const std::u16string& word : words) {
      const bool completion = word.compare(0, typed.size(), typed) == 0;
      if (completion || Edits(typed, word) <= limit) {
        EXPECT_TRUE(Has(seen, word)) << testing::PrintToString(typed) << " " << testing::PrintToString(word);
      }
    }
  }
}

TEST(WordWalk, FollowsModeFilterAndLocks) {
  AwEngine engine(
      Ldb().words({"the", "tie", "he", "then", "ahe", "hte", "thermometer", "tha", "uie", "eth", "i"}).bytes());
  const struct {
    const char* what;
    const char16_t* typed;
    Search how;
    Words expected;
  } kCases[] = {
      {"as typed and completed", u"th", {}, {u"the", u"then", u"thermometer", u"tha"}},
      {"no correction", u"the", {0}, {u"the", u"then", u"thermometer"}},
      {"one edit", u"the", {}, {u"the", u"tie", u"he", u"then", u"ahe", u"hte", u"thermometer", u"tha"}},
      {"the first letter is the first key's", u"the", {2, 2}, {u"the", u"tie", u"then", u"thermometer", u"tha"}},
      {"or the second's", u"the", {2, 4}, {u"the", u"tie", u"he", u"then", u"hte", u"thermometer", u"tha"}},
      {"the letter h is locked", u"the", {2, 0, 1}, {u"the", u"then", u"ahe", u"thermometer", u"tha"}},
      {"neighbours are what was typed", u"the", {0, 0, 64, true}, {u"the", u"tie", u"then", u"thermometer", u"uie"}},
      {"but not at the start", u"the", {2, 3, 64, true}, {u"the", u"tie", u"then", u"thermometer", u"tha"}},
      {"longer than any word", u"thermometers", {}, {}},
  };
  for (const auto& c : kCases) {
    const Words seen = Walk(engine, c.typed, c.how);
    for (const std::u16string& word : c.expected)
      EXPECT_TRUE(Has(seen, word)) << c.what << testing::PrintToString(word);
    if (c.how.correction == 0) {
      EXPECT_EQ(seen, c.expected) << c.what;
    }
    EXPECT_EQ(Has(seen, u"uie"), Has(c.expected, u"uie")) << c.what;
    EXPECT_EQ(Has(seen, u"he"), Has(c.expected, u"he")) << c.what;
    EXPECT_FALSE(Has(seen, u"i")) << c.what;
  }
}

TEST(WordWalk, OffersSingleSymbolsOnceWhenNothingIsCompleted) {
  AwEngine engine(Ldb().words({"t", "T", "to", "the"}).bytes());
  EXPECT_EQ(Walk(engine, u"t", {}), (Words{u"t", u"to", u"the"}));
  engine.cmn().build.maxCompletionLength = 1;
  EXPECT_EQ(Walk(engine, u"t", {}), Words{u"t"});
}

TEST(WordWalk, FindsTheWordsOfSplitInput) {
  AwEngine engine(Ldb().words({"car", "the", "The", "he", "tha", "thy", "xyz"}).bytes());
  std::u16string typed = u"cthe";
  engine.type(typed);
  RN5AWLdbFoundWord words[kLdbMaxFoundWords];
  uint32_t indexes[kLdbMaxFoundWords];
  uint8_t exact = 0, count = 0, exactAt = 9;
  const uint16_t* rest = reinterpret_cast<const uint16_t*>(typed.data()) + 1;
  EXPECT_EQ(_RN5AWLdbFindInputWords(engine.ling(), 9, rest, 3, words, 1, &exact, indexes, &count, &exactAt),
            kRn5WordFound);
  ASSERT_EQ(count, 2);
  EXPECT_EQ(indexes[0], 2u);
  EXPECT_EQ(indexes[1], 3u);
  EXPECT_EQ(exact, 1);
  EXPECT_EQ(exactAt, 0);
  EXPECT_EQ(_RN5AWLdbFindInputWords(engine.ling(), 9, rest, 2, words, 1, &exact, indexes, &count, &exactAt),
            kRn5NoWord);
}

}  // namespace
