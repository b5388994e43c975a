// A search from left to right that keeps the best beginnings of a path's readings.
#include "handwriting/post/lines/char_search.h"

#include <algorithm>

#include "handwriting/ground/char_pairs.h"
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/post/input/post_input.h"

namespace {

constexpr int kMaxSearchedPaths = 5;
constexpr int kMaxExtensions = 512;  // of one character; behind them each reading goes on with the best candidate only
// Stands for the character before the line when the state has none.
constexpr uint16_t kNoCharacter = 0xFEFF;
constexpr int kDigitBehindNumeral = 1000;

using Beam = HcrReadingList<64>;

bool IsSpace(const HcrPathSeg& seg) { return seg.candCode[0] == ' '; }

template <typename Test>
int FindCand(const HcrPathSeg& seg, int most, Test test) {
  // Looks no further than the candidates in use, and gives -1 if none of them fits.
  const int count = std::min<int>(seg.candCount, most);
  const int place = static_cast<int>(std::find_if(seg.candCode, seg.candCode + count, test) - seg.candCode);
  return place < count ? place : -1;
}
bool IsNumeral(uint16_t code) { return kNumerals.find(static_cast<char16_t>(code)) != kNumerals.npos; }

class PathSearch {
 public:
  PathSearch(const HcrPostInput& input, const HcrCharLmState& model)
      : state_(*input.engine),
        model_(model),
        groups_(AreaOf<HcrPreSegTable>(input.engine, kAreaPreSegments)->groupCount) {}

  // The result lies in one of the two beams of the search, and the next call overwrites it, so the
  // caller has to copy what it wants to keep.
  Beam* read(const HcrWordPath& path, bool isLoneCharacter) {
    path_ = &path;
    Beam *beam = &beams_[0], *next = &beams_[1];
    beam->clear();
    for (int i = 0; i < path.segCount; ++i) {
      if (IsSpace(path.segs[i])) {
        // A space adds nothing to the score, but its choice is stored so that the choices keep the
        // indexes of the segments.
        for (int place = 0; place < beam->count; ++place) choose(&beam->at(place), i, 0);
      } else if (i == 0) {
        begin(isLoneCharacter, beam);
      } else {
        extend(*beam, i, next);
        std::swap(beam, next);
      }
    }
    if (state_.language == kLanguageSimplified) {
      // A reading that gets better moves towards the front, past readings that were already
      // handled, so the loop meets each one once.
      for (int place = 0; place < beam->count; ++place) fixNumbers(beam, place);
    }
    return beam;
  }

 private:
  // What a character's candidates add to a reading, by the candidate that they follow. Most readings go on from the
  // same few, so each row is filled when it is first asked for.
  struct Steps {
    // The row is the candidate before, the column the one that follows it.
    int32_t scores[kMaxSegCands][kMaxSegCands];
    int filledFrom[kMaxSegCands];  // the character whose candidate the row follows; -1: empty
    Steps() { std::fill_n(filledFrom, kMaxSegCands, -1); }
  };

  static void choose(HcrWordCand* reading, int i, int candidate) {
    reading->choice[i] = static_cast<uint8_t>(candidate);
    ++reading->length;
  }

  uint32_t cost(uint16_t previous, uint16_t code) const {
    // Without a loaded model the pair costs nothing, and the recognition scores decide.
    return model_.image ? hcrGetBigramProbS(model_, previous, code, state_.language, groups_) : 0;
  }
  int32_t weigh(uint32_t cost) const {
    return static_cast<int32_t>(static_cast<float>(cost) * state_.postParams.lmWeight);
  }
  uint16_t lineContext() const { return state_.lineContextChar ? state_.lineContextChar : kNoCharacter; }

  void begin(bool isLoneCharacter, Beam* beam) const {
    const HcrPathSeg& seg = path_->segs[0];
    for (int k = 0; k < seg.candCount; ++k) {
      const uint32_t pair = cost(lineContext(), seg.candCode[k]);
      *beam->current = {};
      choose(beam->current, 0, k);
      // For a lone character the context counts a sixteenth: a cost of 1600 becomes 100 before it
      // is weighted. Lower scores are better throughout.
      beam->current->score = weigh(isLoneCharacter ? pair >> 4 : pair) + seg.candDist[k];
      hcrPostInsertCandWord(beam);
    }
  }

  void extend(const Beam& from, int i, Beam* to) const {
    const HcrPathSeg &seg = path_->segs[i], &before = path_->segs[i - 1];
    // Numbers are written in one way: no digit follows a numeral where a digit could have stood.
    const int numeral = FindCand(before, kMaxSegCands, IsDigit) < 0 ? -1 : FindCand(before, kMaxSegCands, IsNumeral);
    Steps steps;
    int extensions = 0;
    to->clear();
    for (int place = 0; place < from.count; ++place) {
      const HcrWordCand& reading = from.at(place);
      // Steps back over spaces, so the model sees the last real character before this one. At the
      // start of the line it is the line's context.
      int previous = i - 1;
      while (previous >= 0 && path_->segs[previous].candCode[reading.choice[previous]] == ' ') --previous;
      const int32_t* row = rowBehind(previous, previous < 0 ? 0 : reading.choice[previous], seg, numeral, &steps);
      for (int k = 0; k < seg.candCount; ++k) {
        // With 64 readings and 10 candidates, the first 51 readings use 510 extensions, the next
        // one takes two candidates, and the others go on with the first one. So no reading dies
        // out merely because the count is used up.
        if (extensions >= kMaxExtensions && k > 0) break;
        ++extensions;
        const int32_t score = reading.score + row[k];
        // A full beam is compared with its last and worst place first, which spares the copy of a
        // reading that would drop out at once.
        if (to->isFull() && score >= to->at(Beam::capacity - 1).score) continue;
        *to->current = reading;
        choose(to->current, i, k);
        to->current->score = score;
        hcrPostInsertCandWord(to);
      }
    }
  }

  const int32_t* rowBehind(int previous, int choice, const HcrPathSeg& seg, int numeral, Steps* steps) const {
    int32_t* row = steps->scores[choice];
    // Rows are marked with the character that they follow, because readings may have stepped back
    // over spaces to different ones. Empty rows carry -1, the same as the start of the line, hence
    // the second test.
    if (steps->filledFrom[choice] == previous && previous >= 0) return row;
    steps->filledFrom[choice] = previous;
    const uint16_t code = previous < 0 ? lineContext() : path_->segs[previous].candCode[choice];
    for (int k = 0; k < seg.candCount; ++k) {
      // The numeral was chosen although its character also had a digit among its candidates, so a
      // digit behind it costs more.
      const bool mixes = previous >= 0 && choice == numeral && IsDigit(seg.candCode[k]);
      row[k] = weigh(cost(code, seg.candCode[k]) + (mixes ? kDigitBehindNumeral : 0)) + seg.candDist[k];
    }
    return row;
  }

  // 1 when a digit is nearly as good as the best candidate, -1 when not, 0 past the end of the line.
  int offersDigit(const HcrWordCand& reading, int i) const {
    // Past either end there is no evidence for or against a number.
    if (i < 0 || i >= reading.length) return 0;
    const HcrPathSeg& seg = path_->segs[i];
    for (int k = 0; k < std::min<int>(seg.candCount, kMaxCandidates); ++k) {
      // Looks at what the character offers, not at what the reading chose.
      if (IsDigit(seg.candCode[k]) && seg.candDist[k] <= seg.candDist[0] + 9) return 1;
    }
    return -1;
  }

  // A dash between digits is taken for the numeral one, and a long number is hardly an accident.
  void fixNumbers(Beam* beam, int place) const {
    HcrWordCand* reading = &beam->at(place);
    int run = 0, longest = 0;
    for (int i = 0; i < reading->length; ++i) {
      const HcrPathSeg& seg = path_->segs[i];
      const int choice = reading->choice[i];
      const uint16_t code = seg.candCode[choice];
      const bool isNumber = IsDigit(code) || code == ',' || code == '.' || code == '-';
      // A number character far behind the best candidate, by 500 or more, breaks the run.
      if (isNumber && seg.candDist[choice] - seg.candDist[0] <= 499) {
        ++run;
      } else {  // a number that ends the line doesn't count
        longest = std::max(longest, run);
        run = 0;
      }
      if (code != kNumerals[1]) continue;
      const int dash = FindCand(seg, kMaxCandidates, [](uint16_t c) { return c == '-'; });
      // Needs a digit on one side and no objection from the other: 1 + 1 and 1 + 0 pass, 1 - 1
      // doesn't. So a dash at the edge of the line needs just its one neighbour. The score stays
      // as it is.
      if (dash >= 0 && offersDigit(*reading, i - 1) + offersDigit(*reading, i + 1) > 0) {
        reading->choice[i] = static_cast<uint8_t>(dash);
      }
    }
    if (longest < 2) return;
    // A run of 4 lowers the score by 120.
    reading->score -= 30 * longest;
    // Restores the order by swapping places in the index alone. Equal scores don't change places.
    for (; place > 0 && beam->at(place - 1).score > reading->score; --place) {
      std::swap(beam->order[place], beam->order[place - 1]);
    }
  }

  const HwrEngineState& state_;
  const HcrCharLmState& model_;
  int groups_;
  const HcrWordPath* path_ = nullptr;
  // The extra cell holds the reading that is being built while all the others are taken.
  HcrWordCand memory_[2][Beam::capacity + 1];
  Beam beams_[2] = {Beam(memory_[0]), Beam(memory_[1])};
};

bool IsRead(const HcrWordPath& path) {
  return std::all_of(path.segs, path.segs + path.segCount, [](const HcrPathSeg& seg) { return seg.candCount > 0; });
}

void HandOver(const Beam& beam, const HcrWordPath& path, int index, HcrWordCandList* list) {
  const auto characters = static_cast<int32_t>(
      std::count_if(path.segs, path.segs + path.segCount, [](const HcrPathSeg& seg) { return !IsSpace(seg); }));
  for (int place = 0; place < std::min<int>(beam.count, HcrWordCandList::capacity); ++place) {
    *list->current = beam.at(place);
    // The mean per character makes paths of different lengths comparable: 900 over 3 characters
    // gives 300. The divisor can't be 0 here, since a beam gets its first readings from a
    // character that isn't a space.
    list->current->score /= characters;
    list->current->path = static_cast<uint8_t>(index);
    list->current->origin = kOriginCandidates;
    hcrPostInsertCandWord(list);
  }
}

// The best reading of a short first path comes first, for the segmentation was sure of it.
void PreferFirstPath(const HcrWordCand& best, HcrWordCandList* list) {
  // The list must not be empty.
  if (list->at(0).path == 0) return;
  // One less than the best score is just enough to come first.
  const int32_t score = list->at(0).score - 1;
  for (int place = 1; place < list->count; ++place) {
    // The list is in order of score, so the first hit is the best reading of that path that is
    // still there. If later paths pushed them all out, the stored copy goes in again below.
    if (list->at(place).path != 0) continue;
    list->at(place).score = score;
    return hcrPostMoveForwardCandWord(list, place);
  }
  *list->current = best;
  list->current->score = score;
  hcrPostInsertCandWord(list);
}

}  // namespace

void hcrPostCharLm(const HcrPostInput& input, HcrWordCandList* list) {
  const HcrCharLmState* model = CharLmOf(input.engine);
  if (!model) return;
  PathSearch search(input, *model);
  HcrWordCand best;
  bool isPreferred = false;
  for (int p = 0; p < std::min<int>(input.pathCount, kMaxSearchedPaths); ++p) {
    const HcrWordPath& path = input.paths[p];
    // A character without candidates would leave the path without readings.
    if (!IsRead(path)) continue;
    HandOver(*search.read(path, p == 0 && path.segCount == 1), path, p, list);
    if (p > 0 || path.segCount > 4 || list->count == 0) continue;
    // When there are other paths and both the first and the second have at most 2 segments, the
    // scores alone decide. Spaces count as segments here.
    isPreferred = input.pathCount == 1 || path.segCount > 2 || input.paths[1].segCount > 2;
    // Copied now, before readings of later paths can push it out of the list.
    best = list->at(0);
  }
  // Has to wait until the paths are all in, since it sets the score just below the best of them.
  if (isPreferred) PreferFirstPath(best, list);
}
