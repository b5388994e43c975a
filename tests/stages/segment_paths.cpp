// The ways to cut a line.
#include "handwriting/segment/paths/builder.h"

#include <algorithm>
#include <sstream>

#include "handwriting/segment/flows/finish.h"
#include "tests/stages/segment_line.h"
#include "tests/stages/segment_stand_ins.h"

namespace {

// Gives each run its score and what the recogniser reads in it: in the table, and whenever it sees the same ink.
void UseRuns(const StageCase& c, StageLine* s) {
  knownInk.clear();
  const HcrPreSegTable& table = s->groups();
  const int longest = s->state().olMode ? kOnLineRunGroups : kRunGroups;
  std::istringstream words(c.text("runs"));
  int32_t* score = s->line.candScores;
  for (int first = 0; first < table.groupCount; ++first) {
    for (int last = first; last < std::min<int>(first + longest, table.groupCount); ++last) {
      std::string word;
      words >> word;
      *score++ = std::atoi(word.c_str());
      HcrSegCandRecog& reading = s->line.candRecogs[first * longest + last - first];
      ClearReading(&reading);
      int count = 0;
      for (size_t at = word.find('/'); at != word.npos; at = word.find('/', at + 1), ++count) {
        reading.codes[count] = static_cast<uint16_t>(std::strtol(word.c_str() + at + 1, nullptr, 16));
        reading.dists[count] = static_cast<uint16_t>(std::atoi(word.c_str() + word.find(':', at) + 1));
      }
      if (count == 0) continue;
      std::vector<uint16_t> ink;
      const int end = table.groups[last].firstStroke + table.groups[last].strokeCount;
      for (int i = table.groups[first].firstStroke; i < end; ++i) {
        const uint16_t* points = s->line.primPoints + 2 * s->line.prims[i].lineFirstPoint;
        ink.insert(ink.end(), points, points + 2 * (s->line.prims[i].pointCount + 1));
      }
      knownInk[ink] = reading;
    }
  }
  *score = kScoresEnd;
  if (table.groupCount == 1) s->line.candScores[0] = kScoresEnd;
}

void PrintPaths(const StageLine& s, bool withCosts) {
  for (const HcrWordPath* path = s.line.paths; path < s.line.paths + s.line.pathCount; ++path) {
    printf("path %d %d\n", path->groupCount, path->gmmSum);
    for (const HcrPathSeg* seg = path->segs; seg < path->segs + path->segCount; ++seg) {
      printf("char ");
      for (int i = 0; i < seg->primCount; ++i) printf(i ? ",%d" : "%d", seg->prims[i]);
      printf(" %d,%d,%d,%d %d %d %d", seg->left, seg->right, seg->top, seg->bottom, seg->recScore, seg->gmmScore,
             seg->groupSpan);
      for (int i = 0; i < seg->candCount; ++i) {
        printf(" %04X:%d", seg->candCode[i], seg->candDist[i]);
        if (withCosts) printf(":%d", static_cast<int32_t>(seg->candCost[i]));
      }
      printf("\n");
    }
  }
}

void Paths(const StageCase& c) {
  StageLine s(c);
  s.useGroups(c);
  UseRuns(c, &s);
  const std::vector<int32_t> before(s.line.candScores,
                                    std::find(s.line.candScores, s.line.candScores + 3000, kScoresEnd) + 1);
  const int status = CreateMultiPath(&s.line);
  printf("status %d\n", status);
  if (status) return;
  if (!std::equal(before.begin(), before.end(), s.line.candScores)) {
    printf("scores");
    for (size_t i = 0; i < before.size(); ++i) printf(" %d", s.line.candScores[i]);
    printf("\n");
  }
  PrintPaths(s, s.language() != 3);
}

void WholeLine(const StageCase& c) {
  StageLine s(c);
  s.useGroups(c);
  UseRuns(c, &s);
  CreateMultiPath(&s.line);
  FinishPaths(&s.line);
  PrintPaths(s, false);
}

const Stage paths("segment", "paths", Paths);
const Stage line("segment", "line", WholeLine);

}  // namespace
