// The costs along a path, and its score.
#include "handwriting/segment/paths/path_score.h"
#include "handwriting/segment/recognition/pair_search.h"
#include "handwriting/segment/records/path_edits.h"
#include "tests/stages/segment_line.h"

namespace {

// Replays a path one character at a time. Each segment is filled from the case before the search
// works out its candidates' costs, so the search sees the segments up to this one and none after
// it. The score of the whole path comes last, when all segments and costs are in place.
void Score(const StageCase& c) {
  StageLine s(c);
  HcrWordPath path = {};
  path.groupCount = static_cast<int16_t>(c.number("groups"));
  path.gmmSum = c.number("sum");
  s.groups().groupCount = static_cast<uint16_t>(path.groupCount);
  const std::vector<int> scores = c.numbers("recs");
  const auto paths = c.paths();
  for (const StageCharacter& character : paths.at(0)) {
    const int index = path.segCount++;
    HcrPathSeg& seg = path.segs[index];
    ClearSegment(&seg);
    // There must be a number in `recs` for each character, or at() throws.
    seg.recScore = scores.at(static_cast<size_t>(index));
    for (int stroke : character.strokes) seg.prims[seg.primCount++] = static_cast<uint16_t>(stroke);
    for (const auto& [code, dist] : character.candidates) {
      seg.candCode[seg.candCount] = code;
      seg.candDist[seg.candCount++] = dist;
    }
    hcrSegBigramSearch_PartCand(s.line, &path, index);
    printf("costs");
    for (int i = 0; i < seg.candCount; ++i) printf(" %u", seg.candCost[i]);
    printf("\n");
  }
  printf("score %d\n", s.language() == 3 ? GetWordPathScore_Eur(path, s.state()) : GetWordPathScore(path, s.state()));
}

const Stage score("segment", "score", Score);

}  // namespace
