// The fast measure: a word that begins with what the keys say is a match or a completion; any other is compared with
// the input in a band of a few diagonals.
#include <algorithm>
#include <cstdlib>

#include "engine/alpha/records/search_filter.h"
#include "engine/alpha/search/correct.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr float kSubstitution = 5;  // in place of a key's weight
constexpr float kNeedless = 10;     // the same for a key too many: a tap, or one that repeats a letter beside it
constexpr float kMistyped = 3;      // for any other, which is rather a key in place of another
constexpr uint8_t kBeyond = 4;      // more edits than any search allows
constexpr int32_t kWidth = 6;       // four diagonals at most, with one beyond on either side

struct Cell {
  uint8_t edits = kBeyond;
  uint8_t substitutions = 0;
  uint8_t transpositions = 0;
  uint8_t omitted = 0;
  uint8_t extra = 0;
  uint8_t flagged = 0;
  bool freeOmission = false;  // the last omitted symbol may be left out
  float probability = 1;
};

struct Comparison {
  const RN5AWLingCmnInfo* cmn;
  const uint16_t* word;
  int32_t wordLength;
  int32_t inputLength;
  int32_t first;  // diagonals of the band: word position minus input position
  int32_t last;
  // The input positions that accept each word symbol, and those whose own character it is, a bit each.
  uint64_t accepted[kAwMaxWord];
  uint64_t own[kAwMaxWord];

  bool locked(int32_t i) const { return cmn->search.lockedPositions >> (i - 1) & 1; }
  // Word symbol j at input position i, both counted from 1.
  bool matches(int32_t i, int32_t j) const { return accepted[j - 1] >> (i - 1) & 1; }
  bool primary(int32_t i, int32_t j) const { return own[j - 1] >> (i - 1) & 1; }
  // Whether input position i, which stands behind word symbol j, matches that or the next one.
  bool repeats(int32_t i, int32_t j) const { return (j > 0 && matches(i, j)) || (j < wordLength && matches(i, j + 1)); }
  // A tap in place of another lands beside its key, and so matches that, too.
  bool isTap(int32_t i) const {
    return cmn->wordSymbInfo->symbols[cmn->search.startIndex + static_cast<uint32_t>(i - 1)].tapX != kNoPosition;
  }
  RN5AWSymbolMatch match(int32_t i, int32_t j) const {
    return _RN5AWFindInputSymbol(cmn, static_cast<uint32_t>(i - 1), word[j - 1]);
  }
};

Cell AfterEdit(Cell cell, uint8_t Cell::*kind) {
  cell.edits = std::min<uint8_t>(cell.edits + 1, kBeyond);
  ++(cell.*kind);
  return cell;
}

void Weigh(Cell* cell, float weight, int32_t i) {
  if (i <= static_cast<int32_t>(kCountedPositions)) cell->probability *= weight;
}

// Both symbols stand where the other one should: `twoBack` is the cell before them.
bool Transposed(const Comparison& c, int32_t i, int32_t j, const Cell& twoBack, Cell* cell) {
  if (i < 2 || j < 2 || c.locked(i) || c.locked(i - 1)) return false;
  if (!c.matches(i, j - 1) || !c.matches(i - 1, j)) return false;
  const RN5AWSymbolMatch earlier = c.match(i, j - 1);
  const RN5AWSymbolMatch later = c.match(i - 1, j);
  *cell = AfterEdit(twoBack, &Cell::transpositions);
  Weigh(cell, earlier.probability, i);
  Weigh(cell, later.probability, i - 1);
  cell->flagged += earlier.flagged || later.flagged;
  return true;
}

Cell AlongDiagonal(const Comparison& c, int32_t i, int32_t j, const Cell& back, const Cell& twoBack) {
  Cell cell = back;
  if (c.matches(i, j)) {
    const RN5AWSymbolMatch match = c.match(i, j);
    Weigh(&cell, match.probability, i);
    cell.flagged += match.flagged;
    return cell;
  }
  if (Transposed(c, i, j, twoBack, &cell)) return cell;
  if (c.locked(i)) return {};
  cell = AfterEdit(back, &Cell::substitutions);
  cell.probability *= kSubstitution;
  return cell;
}

void TakeBetter(Cell* cell, const Cell& other) {
  if (other.edits < cell->edits || (other.edits == cell->edits && other.probability > cell->probability)) *cell = other;
}

// Positions i of the input that word position j can meet, a bit each.
uint64_t InBand(const Comparison& c, int32_t j) {
  const uint64_t width = (uint64_t{2} << (c.last - c.first)) - 1;
  return j >= c.last ? width << (j - c.last) : width >> (c.last - j);
}

// Whether `Compare` will find few enough edits; most words end here. Bit i of reached[e] says that the word so far
// leads to input position i with e edits, so all positions take a step together.
bool IsClose(const Comparison& c) {
  static_assert(kLdbMaxEdits == 3);
  const uint64_t changeable = ~(c.cmn->search.lockedPositions << 1);  // bit 0 stands before the first key
  uint64_t band = InBand(c, 0);
  uint64_t accepted = 0;
  uint64_t swapped = 0;
  // What `edits` reach: `same` and `fewer` are the row before, `fewerBefore` the one before that; `fewerNow` skips a
  // key.
  const auto reach = [&](uint64_t same, uint64_t fewer, uint64_t fewerBefore, uint64_t fewerNow) {
    const uint64_t replacedOrSkipped = (fewer | fewerNow) << 1 & changeable;
    return ((same << 1 & accepted) | fewer | replacedOrSkipped | (fewerBefore << 2 & swapped)) & band;
  };
  uint64_t r0 = 1, r1 = reach(0, 1, 0, r0), r2 = reach(0, 1, 0, r1), r3 = reach(0, 1, 0, r2);
  uint64_t b0 = 0, b1 = 0, b2 = 0;
  for (int32_t j = 1; j <= c.wordLength; ++j) {
    const uint64_t previous = accepted;
    band = InBand(c, j);
    accepted = c.accepted[j - 1] << 1;
    swapped = previous & accepted << 1 & changeable & changeable << 1;
    const uint64_t n0 = r0 << 1 & accepted & band;
    const uint64_t n1 = reach(r1, r0, b0, n0);
    const uint64_t n2 = reach(r2, r1, b1, n1);
    const uint64_t n3 = reach(r3, r2, b2, n2);
    b0 = r0, b1 = r1, b2 = r2;
    r0 = n0, r1 = n1, r2 = n2, r3 = n3;
  }
  const uint64_t reached[] = {r0, r1, r2, r3};
  return reached[c.cmn->search.maxEdits] >> c.inputLength & 1;
}

// The cell at the end of word and input.
Cell Compare(const Comparison& c) {
  Cell rows[3][kWidth];
  for (int32_t j = 0; j <= c.wordLength; ++j) {
    Cell* row = rows[j % 3];
    const Cell* back = rows[(j + 2) % 3];
    const Cell* twoBack = rows[(j + 1) % 3];
    std::fill_n(row, kWidth, Cell{});
    // From high to low: a key too many comes from the next diagonal of the same row.
    for (int32_t d = c.last; d >= c.first; --d) {
      const int32_t i = j - d;
      if (i < 0 || i > c.inputLength) continue;
      const int32_t at = d - c.first + 1;
      Cell& cell = row[at];
      if (i == 0 && j == 0) cell.edits = 0;
      if (i > 0 && j > 0) cell = AlongDiagonal(c, i, j, back[at], twoBack[at]);
      if (i > 0 && !c.locked(i)) {
        Cell needless = AfterEdit(row[at + 1], &Cell::extra);
        Weigh(&needless, c.isTap(i) || c.repeats(i, j) ? kNeedless : kMistyped, i);
        TakeBetter(&cell, needless);
      }
      if (j > 0) {
        Cell omission = AfterEdit(back[at - 1], &Cell::omitted);
        omission.freeOmission = _RN5_IsFreeChar(c.word[j - 1]) != 0;
        TakeBetter(&cell, omission);
      }
    }
  }
  return rows[c.wordLength % 3][c.wordLength - c.inputLength - c.first + 1];
}

// The edits when every key stands for its own character only. Whatever follows the input's end is left out.
uint8_t StrictDistance(const Comparison& c) {
  constexpr uint8_t kFar = 100;
  uint8_t rows[3][kWidth];
  std::fill_n(&rows[0][0], 3 * kWidth, kFar);
  uint8_t least = kFar;
  for (int32_t j = 0; j <= c.wordLength; ++j) {
    uint8_t* row = rows[j % 3];
    const uint8_t* back = rows[(j + 2) % 3];
    const uint8_t* twoBack = rows[(j + 1) % 3];
    std::fill_n(row, kWidth, kFar);
    for (int32_t d = c.last; d >= c.first; --d) {
      const int32_t i = j - d;
      if (i < 0 || i > c.inputLength) continue;
      const int32_t at = d - c.first + 1;
      int32_t edits = i == 0 && j == 0 ? 0 : kFar;
      if (i > 0 && j > 0) {
        const bool match = c.primary(i, j);
        if (match || !c.locked(i)) edits = back[at] + !match;
        const bool swapped =
            !match && i > 1 && j > 1 && !c.locked(i) && !c.locked(i - 1) && c.primary(i, j - 1) && c.primary(i - 1, j);
        if (swapped) edits = std::min(edits, twoBack[at] + 1);
      }
      if (i > 0 && !c.locked(i)) edits = std::min(edits, row[at + 1] + 1);
      if (j > 0) edits = std::min(edits, back[at - 1] + !_RN5_IsFreeChar(c.word[j - 1]));
      row[at] = static_cast<uint8_t>(std::min<int32_t>(edits, kFar));
      if (i == c.inputLength) least = std::min(least, row[at]);
    }
  }
  return least;
}

bool Correct(const RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length, RN5AWMeasure* measure) {
  const int32_t input = static_cast<int32_t>(cmn->search.symbolCount);
  const int32_t difference = static_cast<int32_t>(length) - input;
  const int32_t spare = (cmn->search.maxEdits - std::abs(difference)) / 2;
  Comparison c;
  c.cmn = cmn;
  c.word = word;
  c.wordLength = static_cast<int32_t>(length);
  c.inputLength = input;
  c.first = std::min(difference, 0) - spare;
  c.last = std::max(difference, 0) + spare;
  const bool strict = cmn->search.correctionMode == 1;
  for (uint32_t j = 0; j < length; ++j) c.accepted[j] = PositionsOf(cmn->search, word[j], strict);
  const bool fitsBits = std::max(length, cmn->search.symbolCount) < 64;
  if (fitsBits && !IsClose(c)) return false;
  for (uint32_t j = 0; j < length; ++j) c.own[j] = PositionsOf(cmn->search, word[j], true);
  const Cell end = Compare(c);
  if (end.edits > cmn->search.maxEdits) return false;
  *measure = {};
  measure->flagged = end.flagged;
  measure->probability = end.probability;
  measure->otherForms = StrictDistance(c);
  if (end.freeOmission && difference >= 0) {
    measure->freeSteps = end.edits;
    measure->completion = kNoCompletion;
    return true;
  }
  measure->edits = end.edits;
  measure->substitutions = end.substitutions;
  measure->transpositions = end.transpositions;
  measure->omitted = end.omitted;
  measure->extra = end.extra;
  return true;
}

// Whether the word begins with what the keys say, with all forms of them.
bool MatchInput(const RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length, RN5AWMeasure* measure) {
  const uint32_t input = cmn->search.symbolCount;
  if (length < input) return false;
  for (uint32_t i = 0; i < input; ++i) {
    if (!(PositionsOf(cmn->search, word[i], false) >> i & 1)) return false;
  }
  *measure = {};
  measure->probability = 1;
  for (uint32_t i = 0; i < input; ++i) {
    const RN5AWSymbolMatch match = _RN5AWFindInputSymbol(cmn, i, word[i]);
    measure->otherForms += !match.primary;
    measure->flagged += match.flagged;
    if (i < kCountedPositions) measure->probability *= match.probability;
  }
  measure->completion = static_cast<uint16_t>(length - input);
  return true;
}

bool Accepts(const RN5AWLingCmnInfo* cmn, uint32_t position, uint16_t symbol, uint32_t filter) {
  const RN5AWSymbolMatch match = _RN5AWFindInputSymbol(cmn, position, symbol);
  return match.probability && (match.primary || !(filter & kFirstIsPrimary));
}

bool PassesFirstSymbolFilter(const RN5AWLingCmnInfo* cmn, uint16_t first) {
  const uint32_t filter = FirstSymbolFilter(cmn->options);
  if (filter == 0 || Accepts(cmn, 0, first, filter)) return true;
  return !(filter & kFirstFromFirstKey) && cmn->search.symbolCount > 1 && Accepts(cmn, 1, first, filter);
}

}  // namespace

bool MeasureFast(const RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length, RN5AWMeasure* measure) {
  const RN5AWSearchState& search = cmn->search;
  const uint32_t input = search.symbolCount;
  if (length == 0 || length + search.maxEdits < input) return false;
  // Of the words behind a single key, those that begin with its own character are enough.
  if (input == 1 && length > 1 && !_RN5AWFindInputSymbol(cmn, 0, word[0]).primary) return false;
  const bool corrects = search.correctionMode != 0;
  if (corrects && !PassesFirstSymbolFilter(cmn, word[0])) return false;

  const bool matches = MatchInput(cmn, word, length, measure);
  const bool correctable = corrects && length <= input + search.maxEdits;
  if (!matches) return correctable && Correct(cmn, word, length, measure);
  const bool completes = cmn->options.dbCompletion && input >= cmn->options.wordCompletionPoint;
  if (length == input || completes || !correctable) return true;
  RN5AWMeasure corrected;
  if (Correct(cmn, word, length, &corrected)) *measure = corrected;
  return true;
}
