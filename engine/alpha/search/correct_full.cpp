// The full measure: an edit distance in which some symbols cost nothing.
//
// Edits alone decide first, column by column, and a column is kept for the next word that begins the same way. All
// positions of the input take a step together there, a bit each. Only a word that passes is measured again with
// everything that ranks it. Cells are numbered by how many symbols of the word and of the input lie before them.
#include <algorithm>
#include <bit>
#include <iterator>
#include <tuple>

#include "engine/alpha/search/correct.h"
#include "engine/core/symbols/class.h"

namespace {

using Column = RN5AWEditColumns::Column;
static_assert(sizeof(Column::reached) == (kLdbMaxEdits + 1) * sizeof(uint64_t));

struct Input {
  const RN5AWLingCmnInfo* cmn;
  const RN5AWSearchState& search;
  uint32_t length;

  bool locked(uint32_t i) const { return search.lockedPositions >> (i - 1) & 1; }
  bool optional(uint32_t i) const { return search.optionalPositions >> (i - 1) & 1; }
  bool correctable(uint32_t i) const { return search.correctablePositions >> (i - 1) & 1; }
  const RN5AWAcceptedSymbols::Slot* find(uint32_t i, uint16_t symbol) const {
    return search.accepted[i - 1].find(symbol);
  }
  uint64_t end() const { return uint64_t{1} << (length - 1); }
};

// ---- Edits alone ----

// Every key is one too many.
void StartColumns(const Input& input, Column* column) {
  *column = {};
  uint32_t edits = 0;
  for (uint32_t i = 1; i <= input.length && !input.locked(i); ++i) {
    edits += !input.optional(i);
    for (uint32_t e = edits; e < std::size(column->reached); ++e) column->reached[e] |= uint64_t{1} << (i - 1);
  }
}

// Whether any word symbol behind the first j is completion.
bool Completes(const Input& input, const Column& column, uint32_t j) {
  const bool wanted = (input.search.flags & kSearchCompletions) || (column.reached[0] & input.end());
  return wanted && j >= input.search.significantCount;
}

// Where a symbol needs no key: it is a mark, or a letter typed once for two. A mark behind the whole input begins a
// completion.
inline uint64_t FreePositions(const Input& input, const Column& back, const uint16_t* word, uint32_t j,
                              uint64_t matches) {
  const uint8_t flags = input.search.flags;
  if ((flags & kSearchFreeSymbols) && _RN5_IsFreeChar(word[j - 1])) {
    return Completes(input, back, j - 1) ? ~input.end() : ~uint64_t{0};
  }
  if (!(flags & kSearchDoubledSymbols) || j == 1) return 0;
  if (word[j - 1] == word[j - 2]) return matches;
  // Of two different letters: keys that a finger crosses in a row share a symbol, and one alternative may give both.
  uint64_t free = matches & input.search.optionalPositions;
  const uint64_t both = back.matches & matches & back.reached[input.search.maxEdits] & ~free;
  for (uint64_t left = both; left != 0; left &= left - 1) {
    const uint32_t i = static_cast<uint32_t>(std::countr_zero(left)) + 1;
    const uint8_t differ = input.find(i, word[j - 1])->value ^ input.find(i, word[j - 2])->value;
    if ((differ & kAcceptedAlternative) == 0) free |= uint64_t{1} << (i - 1);
  }
  return free;
}

// Where two keys stand for the last two symbols the other way round.
inline uint64_t SwappedPositions(const Input& input, const Column& back, const Column& column) {
  return back.matches & column.matches << 1 & input.search.swappablePositions;
}

// What the word reaches with its symbol j.
void MeasureColumn(const Input& input, const Column* columns, const uint16_t* word, uint32_t j, Column* column) {
  const Column& back = columns[j - 1];
  const RN5AWSearchState& search = input.search;
  const uint32_t limit = search.maxEdits;
  const uint64_t start = j == 1;                  // nothing of the input stands before the first symbol
  const uint64_t open = ~search.lockedPositions;  // a locked key stands for the symbol at its own place only
  column->matches = PositionsOf(search, word[j - 1], false) & (open | uint64_t{1} << (j - 1));
  column->free = FreePositions(input, back, word, j, column->matches) & open;
  const uint64_t swapped = SwappedPositions(input, back, *column);
  column->completes = Completes(input, back, j - 1);

  const uint64_t stays = column->free | (column->completes ? input.end() : 0);
  const uint64_t optional = search.optionalPositions & open;
  const uint64_t correctable = search.correctablePositions;
  uint64_t replaced = 0, omitted = 0, skipped = 0;  // where one edit more leads
  for (uint32_t e = 0; e <= limit; ++e) {
    const uint64_t before = back.reached[e];
    const uint64_t next = before << 1 | start;
    uint64_t reached = (next & column->matches) | (before & stays) | replaced | omitted | skipped;
    for (uint64_t more = reached; more != 0;) {  // past keys that the finger only crossed
      more = more << 1 & optional & ~reached;
      reached |= more;
    }
    column->reached[e] = reached;
    replaced = next & correctable;
    if (swapped != 0) replaced |= (columns[j - 2].reached[e] << 2 | (j == 2 ? 2 : 0)) & swapped;
    omitted = before & open;
    skipped = reached << 1 & correctable;
  }
  column->settled = column->reached[limit] == input.end() && Completes(input, *column, j);
}

// Measures the columns that this word does not share with the last one, up to the one that settles it: `last`. False
// when no end brings the word close enough.
bool MeasureEdits(const Input& input, RN5AWEditColumns* kept, const uint16_t* word, uint32_t length, uint32_t* last) {
  bool shared = true;
  for (uint32_t j = 1; j <= length; ++j) {
    Column& column = kept->columns[j];
    shared = shared && j <= kept->count && kept->symbols[j - 1] == word[j - 1];
    if (!shared) {
      kept->symbols[j - 1] = word[j - 1];
      kept->count = j;
      MeasureColumn(input, kept->columns, word, j, &column);
    }
    if (kept->columns[j - 1].settled && !(column.free & input.end())) return true;  // only completion is left
    *last = j;
    if (column.reached[input.search.maxEdits] == 0) return false;
  }
  return true;
}

// ---- Everything ----

// All that counts against a way to read a word, in one number: a byte each, the most important on top. None overflows,
// as each symbol of the word and each edit add one at most.
constexpr uint64_t kFreeStep = 1;
constexpr uint64_t kOtherForm = kFreeStep << 8;
constexpr uint64_t kOmitted = kOtherForm << 8;
constexpr uint64_t kSubstituted = kOmitted << 8;
constexpr uint64_t kEdit = kSubstituted << 8;
constexpr uint8_t CountOf(uint64_t costs, uint64_t cost) { return static_cast<uint8_t>(costs / cost); }

// The best way to read the start of a word as the start of the input.
struct Cell {
  uint64_t costs;
  float probability;
  float distance;
  uint8_t extra;
  uint8_t flagged;
  uint8_t completion;

  // Takes the way that leads on from another cell if it is better, and says so.
  bool take(const Cell& from, uint64_t cost, float factor, float apart = 0) {
    if (from.costs + cost > costs) return false;
    const Cell cell = {from.costs + cost, from.probability * factor, from.distance + apart, from.extra, from.flagged,
                       from.completion};
    const bool better =
        cell.costs < costs || std::tie(probability, cell.distance) < std::tie(cell.probability, distance);
    if (better) *this = cell;
    return better;
  }
};
constexpr Cell kStart = {0, 1, 0, 0, 0, 0};
constexpr Cell kNoWay = {255 * kEdit, 1, 0, 0, 0, 0};

constexpr uint64_t kChange = kEdit + kOtherForm;

Cell Best(const Input& input, const uint16_t* word, uint32_t j, uint32_t i, const Cell* back, const Cell* cells) {
  const Column& column = input.search.columns.columns[j];
  // What a key would have weighed, where none is compared.
  const float factor = !input.optional(i) && j < kCountedPositions ? 10 : 1;
  const bool free = column.free >> (i - 1) & 1;
  const bool completion = column.completes && i == input.length && !free;
  Cell best = cells[i];
  if (completion && best.take(back[i], 0, 1)) ++best.completion;
  if (column.matches >> (i - 1) & 1) {
    const RN5AWSymbolMatch match = _RN5AWFindInputSymbol(input.cmn, i - 1, word[j - 1]);
    const uint64_t cost = (match.primary ? 0 : kOtherForm) + (input.optional(i) ? kFreeStep : 0);
    const float weight = input.search.counted[i - 1] ? match.probability : factor;
    if (best.take(back[i - 1], cost, weight, match.classByte)) best.flagged += match.flagged;
  } else if (input.correctable(i)) {
    best.take(back[i - 1], kChange + kSubstituted, factor);
  }
  if (input.locked(i)) return best;
  if (input.optional(i)) best.take(cells[i - 1], 0, 1);
  if (input.correctable(i) && best.take(cells[i - 1], kChange, factor)) ++best.extra;
  if (free) {
    best.take(back[i], kFreeStep, 1);
  } else if (!completion) {
    best.take(back[i], kChange + kOmitted, 1);
  }
  return best;
}

// The way over the last two symbols, by the keys of one another: `twoBack` leads to them.
Cell Swapped(const Input& input, const uint16_t* word, uint32_t j, uint32_t i, const Cell& twoBack) {
  const auto weigh = [&input](uint32_t at, uint16_t symbol) {
    return input.search.counted[at - 1] ? _RN5AWFindInputSymbol(input.cmn, at - 1, symbol).probability : 1.0f;
  };
  Cell cell = kNoWay;
  cell.take(twoBack, kChange, weigh(i, word[j - 2]) * weigh(i - 1, word[j - 1]));
  return cell;
}

// `edits` is how many it takes: what takes more on the way is of no interest.
Cell MeasureAll(const Input& input, const uint16_t* word, uint32_t length, uint32_t last, uint32_t edits) {
  const Column* columns = input.search.columns.columns;
  Cell rows[3][65];
  Cell* back = rows[0];
  Cell* cells = rows[1];
  Cell* twoBack = rows[2];
  std::fill_n(back, input.length + 1, kNoWay);
  Cell start = back[0] = kStart;
  for (uint32_t i = 1; i <= input.length; ++i) {
    if (!input.optional(i)) {
      start.costs += kEdit + kOtherForm + kFreeStep;
      ++start.extra;
    }
    if (columns[0].reached[edits] >> (i - 1) & 1) back[i] = start;
  }
  for (uint32_t j = 1; j <= last; ++j) {
    std::fill_n(cells, input.length + 1, kNoWay);
    for (uint64_t left = SwappedPositions(input, columns[j - 1], columns[j]); left != 0; left &= left - 1) {
      const uint32_t i = static_cast<uint32_t>(std::countr_zero(left)) + 1;
      cells[i] = Swapped(input, word, j, i, twoBack[i - 2]);
    }
    for (uint64_t left = columns[j].reached[edits]; left != 0; left &= left - 1) {
      const uint32_t i = static_cast<uint32_t>(std::countr_zero(left)) + 1;
      cells[i] = Best(input, word, j, i, back, cells);
    }
    std::swap(twoBack, cells);
    std::swap(back, twoBack);
  }
  Cell end = back[input.length];
  end.completion = static_cast<uint8_t>(end.completion + length - last);
  return end;
}

bool StartsWithOnlyKey(const Input& input, uint16_t first) {
  for (uint32_t i = 1; i <= input.length; ++i) {
    if (input.optional(i)) continue;
    const RN5AWAcceptedSymbols::Slot* match = input.find(i, first);
    return match && (match->value & kAcceptedPrimary);
  }
  return true;
}

// Decides between a completion and a word that is meant to be longer. False when the completion comes too early.
bool SettleCompletion(const RN5AWLingCmnInfo* cmn, uint32_t length, RN5AWMeasure* measure) {
  const RN5AWSearchState& search = cmn->search;
  const uint8_t completed = static_cast<uint8_t>(measure->completion);
  const bool trace = cmn->build.traceInput != 0;
  if (completed && measure->edits + completed <= search.maxEdits && (measure->edits > 0 || trace)) {
    measure->edits += completed;
    measure->otherForms += completed;
    measure->omitted += completed;
    measure->completion = 0;
  } else if (completed && search.significantCount < cmn->options.wordCompletionPoint &&
             (search.startIndex != 0 || trace)) {
    return false;
  }
  const uint32_t longest = cmn->build.maxCompletionLength;
  if (length > longest + measure->freeSteps) measure->freeSteps = measure->completion = 0;
  if (measure->completion == 0 && length > search.symbolCount) {
    const bool whole = measure->edits == 0 && length <= longest;
    if (whole || length == longest + measure->freeSteps) measure->completion = kNoCompletion;
  }
  return true;
}

}  // namespace

bool MayBeginWord(RN5AWLingCmnInfo* cmn, const uint16_t* start, uint32_t length, uint32_t* last) {
  const Input input = {cmn, cmn->search, cmn->search.symbolCount};
  if (cmn->search.columns.count == 0) StartColumns(input, cmn->search.columns.columns);
  return MeasureEdits(input, &cmn->search.columns, start, length, last);
}

bool MeasureFull(RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length, RN5AWMeasure* measure) {
  const RN5AWSearchState& search = cmn->search;
  const Input input = {cmn, search, search.symbolCount};
  if (length == 0 || length < search.minWordLength || length + search.startIndex > kMaxInputSymbols) return false;
  if (length > input.length && search.significantCount == 1 && !StartsWithOnlyKey(input, word[0])) return false;

  *measure = {};
  if (input.length == 0) {
    measure->probability = 1;
    measure->completion = static_cast<uint16_t>(length);
    return true;
  }
  uint32_t last = 0;
  if (!MayBeginWord(cmn, word, length, &last)) return false;
  uint32_t edits = 0;
  while (edits <= search.maxEdits && !(search.columns.columns[last].reached[edits] & input.end())) ++edits;
  if (edits > search.maxEdits) return false;
  const Cell end = MeasureAll(input, word, length, last, edits);
  measure->edits = CountOf(end.costs, kEdit);
  measure->otherForms = CountOf(end.costs, kOtherForm);
  measure->freeSteps = CountOf(end.costs, kFreeStep);
  measure->substitutions = CountOf(end.costs, kSubstituted);
  measure->omitted = CountOf(end.costs, kOmitted);
  measure->extra = end.extra;
  measure->transpositions =
      static_cast<uint8_t>(measure->edits - measure->substitutions - measure->omitted - end.extra);
  measure->flagged = end.flagged;
  measure->completion = end.completion;
  measure->probability = end.probability;
  measure->distance = end.distance;
  return SettleCompletion(cmn, length, measure);
}
