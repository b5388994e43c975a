// A search over the places between characters: each keeps the best ways to read what stands before it, as words and
// single characters in a row. A word costs what the dictionary's pairs say of it behind the word before.
#include "handwriting/post/lines/word_search.h"

#include <algorithm>

#include "base/halving.h"
#include "base/numbers.h"
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/letter_codes.h"
#include "handwriting/hmm/dictionary/word_correction.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"

namespace {

constexpr int kMaxWord = 8;    // letters
constexpr int kMaxWords = 20;  // that are read in the same characters
constexpr int kCellReadings = 64;

struct Word {
  uint16_t text[kMaxWord + 1];  // closed by 0
  int32_t score;                // of the recogniser
  uint32_t index;
};

// A way to read the characters before a place.
struct Reading {
  int32_t total;
  int32_t recognition;
  // Pair costs and recognition are summed apart, so that the weight is applied to the whole sum
  // and rounding does not pile up from word to word.
  int32_t pairs;
  uint16_t back;    // what it goes on from, in the cell where its last word begins
  uint16_t length;  // of its last word
  uint32_t index;
  uint16_t text[kMaxWord];
};

struct Cell {
  int32_t count;
  Reading readings[kCellReadings];  // in ascending order

  bool endsWithSpace() const { return count > 0 && readings[0].length == 1 && readings[0].text[0] == ' '; }
};

// Behind an equal total.
template <typename TotalAt>
int PlaceFor(int32_t total, int count, TotalAt totalAt) {
  // A search without a hit answers -1 - place, so -3 means place 2. A hit gives the place right
  // behind it.
  const int64_t place = FindByHalving(count, [&](int64_t i) {
    const int32_t other = totalAt(i);
    return total < other ? -1 : total > other;
  });
  return static_cast<int>(place < 0 ? -1 - place : place + 1);
}

void hcrWordLmCellInsert(Cell* cell, const Reading& reading) {
  const int place = PlaceFor(reading.total, cell->count, [&](int64_t i) { return cell->readings[i].total; });
  if (place >= kCellReadings) return;
  cell->count = std::min(cell->count + 1, kCellReadings);
  // In a full cell the worst reading drops out here, as the count stays at 64.
  std::copy_backward(cell->readings + place, cell->readings + cell->count - 1, cell->readings + cell->count);
  cell->readings[place] = reading;
}

class WordSearch {
 public:
  WordSearch(const HcrPostInput& input, const HcrDictStructW& dict)
      : state_(*input.engine),
        dict_(dict),
        isKorean_(state_.language == kLanguageKorean),
        letters_(*AreaOf<HcrPostState>(input.engine, kAreaPostState)),
        block_(reinterpret_cast<uint8_t*>(input.engine)) {
    cap_ = GetMaxBiGramFreqW(dict);
    // The parameter is a percentage, and -1 leaves the cap alone: 5000 with 80 becomes 4000.
    if (state_.postParams.bigramCap != -1) cap_ = cap_ * state_.postParams.bigramCap / 100;
  }

  // The readings of the whole path, with totals that can be compared with those of other paths.
  const Cell& read(const HcrWordPath& path) {
    path_ = &path;
    // One empty reading with total 0 stands before the first character, so the first word has
    // something to go on from.
    cells_[0].count = 1;
    cells_[0].readings[0] = {};
    int lastSpace = 0;
    for (int end = 1; end <= path.segCount; ++end) {
      if (path.segs[end - 1].candCode[0] == ' ') {
        passSpace(end);
        lastSpace = end;
        continue;
      }
      cells_[end].count = 0;
      // The span ends at the last space, so no word reaches across it. The cells where these words
      // begin are complete, as they lie further left.
      for (int length = longestWord(end, end - lastSpace); length > 0; --length) addWords(end - length, end);
    }
    Cell& last = cells_[path.segCount];
    // The caller must rule out a groupCount of 0.
    const auto cutCost = static_cast<float>(2 * int64_t{path.gmmSum} / path.groupCount);
    const int32_t bonus = Saturate<int32_t>(state_.postParams.stepFactor * cutCost);
    for (int i = 0; i < last.count; ++i) {
      // Division by the groups makes paths of different cuts comparable: a total of 900 over 3
      // groups gives 600, and with gmmSum 150 and a factor of 0.5 the bonus is 50, leaving 550.
      // Divisor and bonus are the same for the whole cell, so its order holds.
      last.readings[i].total = Clamp<int32_t>(2 * int64_t{last.readings[i].total} / path.groupCount - bonus);
    }
    return last;
  }

  // Walks from the end of the path to its start, one word at a time. It works on the cells of the
  // last read(), so it must run before the next path is read. The text needs room for segCount + 1
  // units.
  void writeText(int reading, uint16_t* text) const {
    int end = path_->segCount;
    text[end] = 0;
    while (end > 0) {
      const Reading& last = cells_[end].readings[reading];
      end -= last.length;
      std::copy_n(last.text, last.length, text + end);
      reading = last.back;
    }
  }

 private:
  // A space costs nothing and keeps the order of the cell before it. Reading i therefore goes on
  // from reading i, and addWords relies on that when it looks past the space.
  void passSpace(int end) {
    const Cell& before = cells_[end - 1];
    Cell& cell = cells_[end];
    cell.count = before.count;
    constexpr uint16_t kSpace[] = {' '};
    const uint32_t index = DictGetUnigramIndexW(dict_, kSpace, 1);
    for (int i = 0; i < before.count; ++i) {
      Reading& reading = cell.readings[i];
      reading = before.readings[i];
      reading.back = static_cast<uint16_t>(i);
      reading.length = 1;
      reading.index = index;
      reading.text[0] = ' ';
    }
  }

  // Words of the script are short; a run of Latin letters may be one longer word.
  int longestWord(int end, int span) const {
    const int usual = isKorean_ ? 6 : 2;
    if (span <= usual) return span;
    // Counts backwards while a character has a Latin letter among its candidates. Outside Korean,
    // with a span of 7 whose last 5 places qualify, words of up to 5 are tried; with only 1 it
    // stays at 2.
    int letters = 0;
    while (letters < std::min(span, kMaxWord)) {
      const HcrPathSeg& seg = path_->segs[end - 1 - letters];
      if (std::none_of(seg.candCode, seg.candCode + seg.candCount, IsLatinLetter)) break;
      ++letters;
    }
    return std::max(usual, letters);
  }

  void addWords(int start, int end) {
    Word words[kMaxWords];
    // A single character offers all its candidates, whether the dictionary knows them or not,
    // while longer words must come from the dictionary.
    const int count = end - start == 1 ? listCandidates(start, words) : findWords(start, end, words);
    // Behind a space the word before it counts.
    const Cell& begin = cells_[start];
    // The index kept as `back` is the same in both cells, so writeText still finds the space and
    // then the word before it.
    const Cell& before = begin.endsWithSpace() ? cells_[start - 1] : begin;
    for (int i = 0; i < before.count; ++i) {
      const Reading& previous = before.readings[i];
      // The empty reading at the start has no word, so the dictionary's own mark for a line start
      // takes its place.
      const uint32_t previousIndex = start == 0 ? dict_.lineStartIndex : previous.index;
      for (const Word* word = words; word < words + count; ++word) {
        Reading reading;
        reading.pairs = previous.pairs + cost(previousIndex, word->index);
        reading.recognition = previous.recognition + word->score;
        // With a weight of 0.5, pair costs of 300 and a recognition of 200 give 350.
        reading.total = static_cast<int32_t>(Saturate<uint32_t>(
            state_.postParams.lmWeight * static_cast<float>(reading.pairs) + static_cast<float>(reading.recognition)));
        reading.back = static_cast<uint16_t>(i);
        reading.length = static_cast<uint16_t>(end - start);
        reading.index = word->index;
        // A word of 8 letters loses its closing 0 here, and a shorter one carries leftover units
        // along, so the text is valid only up to `length`.
        std::copy_n(word->text, kMaxWord, reading.text);
        hcrWordLmCellInsert(&cells_[end], reading);
      }
    }
  }

  int32_t scoreOf(const HcrPathSeg& seg, int candidate) const {
    // Korean distances count once for each group the character spans: 40 over 3 groups gives 120.
    // This goes with the division by groupCount in read().
    return seg.candDist[candidate] * (isKorean_ ? seg.groupSpan : 1);
  }
  void close(Word* word, int length) const {
    uint16_t lower[kMaxWord + 1];
    std::copy_n(word->text, length, lower);
    lower[length] = word->text[length] = 0;
    // Only the copy is lowered. Words that differ in case share one index and thus one cost, while
    // the text keeps the case that was recognised.
    StrToLowerW(lower);
    word->index = DictGetUnigramIndexW(dict_, lower, length);
  }

  int listCandidates(int at, Word* words) const {
    const HcrPathSeg& seg = path_->segs[at];
    for (int k = 0; k < seg.candCount; ++k) {
      words[k].text[0] = seg.candCode[k];
      words[k].score = scoreOf(seg, k);
      close(words + k, 1);
    }
    return seg.candCount;
  }

  int findWords(int start, int end, Word* words) const {
    // The dictionary may write these letters in its own way.
    auto* lists = reinterpret_cast<uint16_t*>(block_ + letters_.letterCands);
    int16_t counts[kMaxWord];
    const int length = end - start;
    for (int i = 0; i < length; ++i) {
      const HcrPathSeg& seg = path_->segs[start + i];
      // The letters are handed over as a copy in the work area, so the path keeps its codes for
      // the texts and scores below.
      std::copy_n(seg.candCode, kMaxSegCands, lists + i * kMaxSegCands);
      counts[i] = seg.candCount;
    }
    auto* chosen = reinterpret_cast<int32_t*>(block_ + letters_.letterWork2);
    // Goes in as the room for words and comes back as the number found.
    int32_t found = kMaxWords, values[kMaxWords];
    if (hcrCorrectWordbyDictW(dict_, lists, counts, length, kMaxSegCands, chosen, &found, values,
                              block_ + letters_.letterWork1, letters_.letterWork1Size) < 1) {
      return 0;
    }
    // The places chosen lie one word after the other, `length` numbers for each.
    for (Word* word = words; word < words + found; ++word, chosen += length) {
      word->score = 0;
      for (int i = 0; i < length; ++i) {
        const HcrPathSeg& seg = path_->segs[start + i];
        word->text[i] = seg.candCode[chosen[i]];
        word->score += scoreOf(seg, chosen[i]);
      }
      close(word, length);
    }
    return found;
  }

  // Index 0 wraps round to the largest value and fails, so 1 to wordCount pass.
  bool isWord(uint32_t index) const { return index - 1 < dict_.wordCount; }
  int32_t cost(uint32_t previous, uint32_t current) const {
    if (previous == dict_.absentIndex || current == dict_.absentIndex) return cap_;
    uint16_t listed;
    // A pair that is not listed is estimated from the cost of the current word and the back-off of
    // the previous one: 900 + 200 gives 1100, which a cap of 1000 cuts to 1000. Without two real
    // words there is nothing to estimate from.
    if (LookUpBiGramModelByIndexW(dict_, previous, current, &listed) != 0) {
      if (!isWord(previous) || !isWord(current)) return cap_;
      listed = static_cast<uint16_t>(DictCostW(dict_, current) + DictBackOffW(dict_, previous));
    }
    return std::min<int32_t>(listed, cap_);
  }

  const HwrEngineState& state_;
  const HcrDictStructW& dict_;
  bool isKorean_;
  const HcrPostState& letters_;
  uint8_t* block_;
  int32_t cap_;
  const HcrWordPath* path_ = nullptr;
  // Cell n holds the readings of the first n characters. The cells are used again for each path.
  Cell cells_[kMaxPathSegs + 1];
};

// The texts of a line, the best ones first. A text that can be cut or parted into words in several ways stands there
// once, with its best total.
struct BestTexts {
  static constexpr int kUnits = kMaxPathSegs + 1;

  // These are the record's own rows, so each insertion writes straight into the result. Texts are
  // closed by 0 while the search runs.
  uint16_t (&texts)[kLineCands][kUnits];
  int32_t totals[kLineCands];
  int count = 0;

  int placeFor(int32_t total) const {
    return PlaceFor(total, count, [this](int64_t i) { return totals[i]; });
  }
  // False when the text stands before the place.
  bool insert(int place, int32_t total, const uint16_t* text, int length) {
    int last = 0;  // what is dropped: the same text, else the worst one of a full list
    while (last < count && !std::equal(text, text + length + 1, texts[last])) ++last;
    // The same text already stands there with a total that is no worse.
    if (last < place) return false;
    last = std::min(last, kLineCands - 1);
    count = std::max(count, last + 1);
    // With A, B, C, D in the list and C coming in at place 0, A and B move down over the old C,
    // and D stays.
    std::copy_backward(totals + place, totals + last, totals + last + 1);
    // The rows lie one behind the other, so whole texts are moved as one block.
    std::copy_backward(texts[place], texts[last], texts[last] + kUnits);
    totals[place] = total;
    std::copy_n(text, length + 1, texts[place]);
    return true;
  }
};

}  // namespace

void PostProcForWord2LM(const HcrPostInput& input, const HcrDictStructW& dict, HcrSegCandRecord* record) {
  if (input.pathCount > 0 && input.paths[0].segCount == 1) {
    return TakeCharacter(input.paths[0].segs[0], std::min<int>(input.paths[0].segs[0].candCount, kLineCands), record);
  }
  ClearLineRecord(record);
  BestTexts best{record->cand, {}};
  WordSearch search(input, dict);
  for (int p = 0; p < std::min<int>(input.pathCount, input.engine->postParams.pathLimit); ++p) {
    const HcrWordPath& path = input.paths[p];
    if (path.segCount < 1 || path.groupCount < 1) continue;
    const Cell& readings = search.read(path);
    for (int i = 0; i < readings.count; ++i) {
      const int32_t total = readings.readings[i].total;
      const int place = best.placeFor(total);
      // The readings come in ascending order, so none of the later ones of this path can get in
      // either.
      if (place >= kLineCands) break;
      uint16_t text[BestTexts::kUnits];
      search.writeText(i, text);
      // The case is settled before the comparison, so texts that become equal through it are kept
      // only once.
      hcrPostFixWordCase(text, path.segCount, *input.engine);
      // candPath follows the text in first place. JoinOverSplitPair depends on it to match text
      // and path.
      if (best.insert(place, total, text, path.segCount) && place == 0) record->candPath = static_cast<int16_t>(p);
    }
  }
  // The bonus can push totals below 0, which the unsigned scores cannot hold. All are raised by
  // the same amount: -30, 10, 45 become 0, 40, 75.
  const int64_t lift = best.count > 0 && best.totals[0] < 0 ? -int64_t{best.totals[0]} : 0;
  for (int k = 0; k < best.count; ++k) {
    // Afterwards the closing 0 is exchanged for 0xFFFF, the end mark that LengthOf looks for.
    record->candScore[k] = Clamp<uint16_t>(best.totals[k] + lift);
    *std::find(record->cand[k], record->cand[k] + kMaxPathSegs, 0) = 0xFFFF;
  }
  record->candCount = static_cast<int16_t>(best.count);
}
