/*
 * Fills a word list from candidate distances alone. Each path first gives its best candidates with
 * their average distance, then up to ten readings that change one character, and last come
 * candidates that lie behind a character's count. The list keeps the order by score and turns away
 * what is worse than a full list.
 */
#include <algorithm>

#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/word_passes.h"

namespace {

constexpr int32_t kCutCandidateScore = 20000;

// One character that takes another candidate than the best.
struct Change {
  int32_t score;
  int character, candidate;
};

// The ten best changes of a path.
struct Changes {
  Change best[10];
  int count = 0;

  explicit Changes(const HcrWordPath& path) {
    int32_t worstBefore = 0;
    for (int rank = 1; rank < kMaxSegCands; ++rank) {
      for (int i = 0; i < path.segCount; ++i) {
        if (path.segs[i].candCount > rank) add({path.segs[i].candDist[rank], i, rank});
      }
      // Without a single change there is no worst one to look at.
      if (count == 0) continue;
      // As soon as a rank drove a change out, the later ones are hardly better.
      const int32_t worst = best[count - 1].score;
      if (rank > 1 && worst < worstBefore) return;
      worstBefore = worst;
    }
  }

 private:
  void add(const Change& change) {
    // Equal scores stay behind earlier ones, so the lower rank wins a tie.
    int place = count;
    while (place > 0 && best[place - 1].score > change.score) --place;
    if (place == 10) return;
    count = std::min(count + 1, 10);
    // The count has already grown, so this shifts the tail by one, and in a full list the tenth
    // change falls out.
    std::copy_backward(best + place, best + count - 1, best + count);
    best[place] = change;
  }
};

struct PathAverage {
  int characters = 0;
  int32_t sum = 0;

  explicit PathAverage(const HcrWordPath& path) {
    for (int i = 0; i < path.segCount; ++i) {
      if (path.segs[i].candCode[0] == ' ') continue;
      ++characters;
      sum += path.segs[i].candDist[0];
    }
  }
};

bool Insert(const HcrPostInput& input, int path, int32_t score, const Change* change, HcrWordCandList* list) {
  HcrWordCand* reading = list->current;
  *reading = {};
  reading->score = score;
  reading->length = static_cast<uint8_t>(input.paths[path].segCount);
  reading->path = static_cast<uint8_t>(path);
  reading->origin = kOriginCandidates;
  // All other choices are 0 from the clearing above, which stands for the best candidate.
  reading->flag = change != nullptr;
  if (change) reading->choice[change->character] = static_cast<uint8_t>(change->candidate);
  return hcrPostInsertCandWord(list);
}

// Offers what the rescoring cut, while there is room.
void InsertCutCandidates(const HcrPostInput& input, HcrWordCandList* list) {
  for (int p = 0; p < input.pathCount; ++p) {
    const HcrWordPath& path = input.paths[p];
    if (PathAverage(path).characters == 0) continue;
    for (int rank = 1; rank < kMaxSegCands; ++rank) {
      for (int i = 0; i < path.segCount; ++i) {
        if (list->isFull()) return;
        // Codes at or beyond candCount are still in the array unless they were overwritten with
        // 0xFFFF.
        if (path.segs[i].candCount > rank || path.segs[i].candCode[rank] == 0xFFFF) continue;
        const Change change{kCutCandidateScore, i, rank};
        Insert(input, p, kCutCandidateScore, &change, list);
      }
    }
  }
}

}  // namespace

void hcrPostPathAvgWords(const HcrPostInput& input, HcrWordCandList* list) {
  const bool isLoneCharacter = input.pathCount > 0 && input.paths[0].segCount == 1;
  // A change of a lone character stays behind the first two ways to cut the line.
  int32_t bound = 30000;
  for (int p = 0; p < input.pathCount; ++p) {
    const PathAverage average(input.paths[p]);
    if (average.characters == 0) continue;
    const int32_t score = average.sum / average.characters;
    Insert(input, p, score, nullptr, list);
    if (isLoneCharacter && p < 2) bound = p == 0 ? score : std::max(bound, score);
  }

  ++bound;
  for (int p = 0; p < input.pathCount; ++p) {
    const HcrWordPath& path = input.paths[p];
    const PathAverage average(path);
    if (average.characters == 0) continue;
    const Changes changes(path);
    for (const Change* change = changes.best; change < changes.best + changes.count; ++change) {
      // One distance is swapped within the sum: 300 over 3 characters, with 80 replaced by 140,
      // gives 360 / 3 = 120.
      int32_t score = (average.sum - path.segs[change->character].candDist[0] + change->score) / average.characters;
      // With averages of 40 and 55 the bound starts at 56: a change at 90 is pulled up to 56, and
      // one at 120 gets 66. One at 50 keeps its score.
      if (p == 0 && isLoneCharacter && score > bound) {
        score = bound;
        bound += 10;
      }
      // The changes come in ascending order, so once one is refused the later ones of this path
      // would be too.
      if (!Insert(input, p, score, change, list)) break;
    }
  }
  InsertCutCandidates(input, list);
}
