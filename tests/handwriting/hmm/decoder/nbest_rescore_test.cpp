// The paths of a lattice vote on their words.
#include <gtest/gtest.h>

#include <clocale>
#include <deque>
#include <string_view>
#include <vector>

#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/nbest.h"

namespace {

struct Sentence {
  std::vector<std::u16string_view> words;
  float score;
};

// Which of the sentences, best first, the vote puts to the front.
int FirstByVote(const std::vector<Sentence>& sentences) {
  std::deque<HwrLatNode> ends;
  std::deque<std::vector<HwrLatLetter>> letters;
  std::deque<HwrLatArc> arcs;
  std::deque<HwrNBestPath> paths;
  std::vector<HwrNBestPath*> order;
  for (const Sentence& sentence : sentences) {
    HwrNBestPath* rest = nullptr;
    for (size_t i = sentence.words.size(); i-- > 0;) {
      HwrLatNode& end = ends.emplace_back();
      end.word = static_cast<int32_t>(ends.size());
      end.time = static_cast<int16_t>(10 * i);
      std::vector<HwrLatLetter>& word = letters.emplace_back();
      for (const char16_t code : sentence.words[i]) word.emplace_back().code = code;
      HwrLatArc& arc = arcs.emplace_back();
      arc.end = &end;
      arc.letterCount = static_cast<int32_t>(word.size());
      arc.letters = word.data();
      arc.consensus = kLogZero;
      HwrNBestPath& path = paths.emplace_back();
      path.arcCount = static_cast<int32_t>(sentence.words.size() - i);
      path.arc = &arc;
      path.parent = rest;
      rest = &path;
    }
    rest->rank = static_cast<int32_t>(order.size());
    rest->score = sentence.score;
    order.push_back(rest);
  }
  MemHeap* heap = CreateMemHeap(0);
  RescoreNBest(static_cast<int32_t>(order.size()), order.data(), heap, 0);
  DestroyMemHeap(heap);
  return order[0]->rank;
}

// Two paths with the same word in both cases outvote the one that is first by itself.
TEST(Rescoring, IsTheSameInEveryLocale) {
  InitMath();
  for (const char* locale : {"C", "C.UTF-8"}) {
    ASSERT_NE(std::setlocale(LC_CTYPE, locale), nullptr);
    EXPECT_EQ(FirstByVote({{{u"she"}, -1}, {{u"The"}, -1.2f}, {{u"the"}, -1.2f}}), 1) << locale;
    EXPECT_EQ(FirstByVote({{{u"rue"}, -1}, {{u"\u00C9t\u00E9"}, -1.2f}, {{u"\u00E9t\u00E9"}, -1.2f}}), 0) << locale;
  }
  std::setlocale(LC_CTYPE, "C");
}

// Where a path has no word, those that have none there vote, too.
TEST(Rescoring, LeavingAWordOutGainsNothing) {
  InitMath();
  EXPECT_EQ(FirstByVote({{{u"thinks", u"a"}, -1}, {{u"thinks"}, -3}}), 0);
  EXPECT_EQ(FirstByVote({{{u"thinks", u"a"}, -1}, {{u"thinks"}, -1.2f}, {{u"Thinks"}, -1.2f}}), 1);
}

}  // namespace
