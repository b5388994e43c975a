// Whether the input begins with an English word.
//
// A word with Chinese behind it and Chinese alone are weighed as the lattice weighs its paths: the ranks of the
// phrases, less what each join costs. So a word is meant where Chinese would need more phrases, or much rarer ones.
#include "engine/chinese/segments/meant_word.h"

#include <algorithm>

#include "engine/chinese/segments/paths.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"

namespace {

constexpr uint32_t kShortestWord = 4;
// Without it, one in two hundred sentences that are all Chinese would seem to begin with a word.
constexpr int32_t kHandicap = 1000;

// How well Chinese phrases read the input from each position to its end; kCsNoPhrase where they can't.
struct ChineseRests {
  int32_t ranks[kCsColumns + 1];
  uint32_t positions[kCsColumns + 1];  // behind so many letters
  uint32_t letters;
};

void ReadInChinese(const RN5CSSbiInfo* sbi, ChineseRests* rests) {
  const RN5CPUnselected input = UnselectedInput(sbi->ling);
  const uint32_t end = std::min<uint32_t>(input.count, sbi->columnCount);
  rests->letters = 0;
  rests->positions[0] = 0;
  for (uint32_t i = 0; i < end; ++i) {
    if (MarkOf(input.symbols[i]) == 0) rests->positions[++rests->letters] = i + 1;
  }
  int32_t* ranks = rests->ranks;
  std::fill_n(ranks, end, kCsNoPhrase);
  ranks[end] = 0;
  for (uint32_t from = end; from-- > 0;) {
    if (MarkOf(input.symbols[from]) != 0) {
      ranks[from] = ranks[from + 1];
      continue;
    }
    for (uint32_t to = from + 1; to <= end; ++to) {
      const RN5CSColumn& column = sbi->columns[to - 1];
      const int32_t whole = column.chineseRanks[0][from];
      const int32_t phrase = to == end ? std::max(whole, column.chineseRanks[1][from]) : whole;
      if (phrase == kCsNoPhrase || ranks[to] == kCsNoPhrase) continue;
      ranks[from] = std::max(ranks[from], phrase - kCsJoinCost + ranks[to]);
    }
  }
}

}  // namespace

uint32_t MeantWord(const RN5CSSbiInfo* sbi) {
  ChineseRests rests;
  ReadInChinese(sbi, &rests);
  int32_t best = rests.ranks[0] + kHandicap;
  uint32_t letters = 0;
  RN5CSPrefix word;
  // English prefixes stand behind the Chinese ones.
  for (uint32_t i = RN5_CS_GetPrefixCount(sbi); i-- > 0;) {
    RN5_CS_GetPrefix(sbi, i, &word);
    if (word.alphabetic == 0) break;
    // The last word may still be typed.
    if (word.length > rests.letters || (word.partial != 0 && word.length != rests.letters)) continue;
    const int32_t rest = rests.ranks[rests.positions[word.length]];
    const int32_t rank = word.score + word.tapScore - kCsJoinCost + rest;
    if (rest == kCsNoPhrase || rank <= best) continue;
    best = rank;
    letters = word.length;
  }
  return letters >= kShortestWord ? letters : 0;
}
