// Commas and full stops go where they would have been written in their turn, and nothing else moves.
#include "handwriting/front/preparation/late_marks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "tests/support/european_line.h"

namespace {

// The strokes of a line after the call, by their numbers as they were written.
std::vector<int> OrderOf(const Ink& written) {
  // OrderOf checks the status first and then works on what hcrPreprocAllLines left in line.record,
  // so a failed preparation is reported apart from a wrong order.
  EuropeanLine line(written);
  uint16_t ends[kMaxPageLines + 1];
  EXPECT_EQ(hcrPreprocAllLines(&line.record, ends), 0);
  // The number of its first point identifies a stroke, because no two strokes begin at the same
  // point of the page. The numbers are noted before PutLateMarksBack and looked up after it. A
  // stroke that isn't found would get the number count, which no expected order holds.
  std::vector<int> firstPoints, order;
  const int count = line.record.pageStrokeCount;
  for (int i = 0; i < count; ++i) firstPoints.push_back(line.strokes[static_cast<size_t>(i)].pageFirstPoint);
  PutLateMarksBack(&line.record, 0, count);
  for (int i = 0; i < count; ++i) {
    const int first = line.strokes[static_cast<size_t>(i)].pageFirstPoint;
    order.push_back(static_cast<int>(std::find(firstPoints.begin(), firstPoints.end(), first) - firstPoints.begin()));
  }
  return order;
}

TEST(LateMarks, GoBehindTheirWord) {
  // tall, small and next end at y = 200, while tail reaches down to 240. The comma starts at 195;
  // moved by 17 it starts at 212, below the small letters, and moved by 27 at 222, still above the
  // end of tail.
  const Ink tall = Ink().line(60, 100, 30, 200).up(), small = Ink().line(100, 150, 85, 200).up();
  const Ink tail = Ink().line(100, 150, 70, 240).up(), next = Ink().line(200, 150, 185, 200).up();
  const Ink comma = Ink().line(130, 195, 122, 220, 4).up(), dot = Ink().line(120, 190, 122, 202, 2).up();
  const Ink flat = Ink().line(120, 192, 134, 202, 2).up(), stroke = Ink().line(150, 110, 132, 175).up();
  struct Row {
    const char* what;
    Ink ink;
    std::vector<int> order;
  };
  // In 0, 1, 3, 2 the mark, written last as number 3, has come before next. In the last two rows
  // strokes 2 and 3 form one sign, so the order must stay.
  const Row rows[] = {
      {"a comma", Ink().add(tall).add(small).add(next).add(comma), {0, 1, 3, 2}},
      {"one below the letters", Ink().add(tall).add(small).add(next).add(comma.moved(0, 17)), {0, 1, 3, 2}},
      {"one that hangs low", Ink().add(tall).add(tail).add(next).add(comma.moved(0, 27)), {0, 1, 3, 2}},
      {"a slanted full stop", Ink().add(tall).add(small).add(next).add(flat), {0, 1, 3, 2}},
      {"a slanted colon", Ink().add(tall).add(small).add(dot.moved(20, -40)).add(dot), {0, 1, 2, 3}},
      {"a slanted exclamation mark", Ink().add(tall).add(small).add(stroke).add(dot), {0, 1, 2, 3}},
  };
  for (const Row& row : rows) EXPECT_EQ(OrderOf(row.ink), row.order) << row.what;
}

}  // namespace
