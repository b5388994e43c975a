// The paths of a lattice vote on their words.
#include <gtest/gtest.h>

#include <clocale>
#include <string_view>

#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/nbest.h"

namespace {

// Two paths with the same word in both cases outvote the one that is first by itself.
TEST(Rescoring, IsTheSameInEveryLocale) {
  struct Row {
    std::u16string_view words[3];
    int first;
  };
  constexpr Row kRows[] = {{{u"she", u"The", u"the"}, 1}, {{u"rue", u"\u00C9t\u00E9", u"\u00E9t\u00E9"}, 0}};
  InitMath();
  for (const char* locale : {"C", "C.UTF-8"}) {
    ASSERT_NE(std::setlocale(LC_CTYPE, locale), nullptr);
    for (const Row& row : kRows) {
      HwrLatNode ends[3] = {};
      HwrLatLetter letters[3][3] = {};
      HwrLatArc arcs[3] = {};
      HwrNBestPath paths[3] = {};
      HwrNBestPath* order[3];
      for (int i = 0; i < 3; ++i) {
        ends[i].word = i;
        for (size_t k = 0; k < 3; ++k) letters[i][k].code = row.words[i][k];
        arcs[i].end = &ends[i];
        arcs[i].letterCount = 3;
        arcs[i].letters = letters[i];
        arcs[i].consensus = kLogZero;
        paths[i].arcCount = 1;
        paths[i].arc = &arcs[i];
        paths[i].rank = i;
        paths[i].score = i == 0 ? -1 : -1.2f;
        order[i] = &paths[i];
      }
      MemHeap* heap = CreateMemHeap(0);
      RescoreNBest(3, order, heap, 0);
      DestroyMemHeap(heap);
      EXPECT_EQ(order[0]->rank, row.first) << locale;
    }
  }
  std::setlocale(LC_CTYPE, "C");
}

}  // namespace
