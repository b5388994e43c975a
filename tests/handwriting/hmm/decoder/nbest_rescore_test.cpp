// The paths of a lattice vote on their words.
#include <gtest/gtest.h>

#include <string_view>

#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/nbest.h"

namespace {

TEST(Rescoring, CountsAWordInBothCasesAsOne) {
  constexpr std::u16string_view kWords[][3] = {{u"rue", u"\u00C9t\u00E9", u"\u00E9t\u00E9"},
                                               {u"tak", u"\u0414\u0430", u"\u0434\u0430"}};
  InitMath();
  for (const auto& words : kWords) {
    HwrLatNode ends[3] = {};
    HwrLatLetter letters[3][3] = {};
    HwrLatArc arcs[3] = {};
    HwrNBestPath paths[3] = {};
    HwrNBestPath* order[3];
    for (int i = 0; i < 3; ++i) {
      ends[i].word = i;
      for (size_t k = 0; k < words[i].size(); ++k) letters[i][k].code = words[i][k];
      arcs[i].end = &ends[i];
      arcs[i].letterCount = static_cast<int32_t>(words[i].size());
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
    EXPECT_EQ(order[0], &paths[1]);
  }
}

}  // namespace
