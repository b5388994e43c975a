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

constexpr uint8_t kBeyond = 10;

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

// Where a symbol needs no key: it is a mark, or a letter typed once for two.
uint64_t FreePositions(const Input& input, const uint16_t* word, uint32_t j, uint64_t reached, uint64_t matches) {
  const uint8_t flags = input.search.flags;
  if ((flags & kSearchFreeSymbols) && _RN5_IsFreeChar(word[j - 1])) return ~uint64_t{0};
  if (!(flags & kSearchDoubledSymbols) || j == 1) return 0;
  if (word[j - 1] == word[j - 2]) return matches;
  uint64_t free = 0;
  uint64_t both = reached & matches;
  if (both != 0) both &= PositionsOf(input.search, word[j - 2], false);
  for (; both != 0; both &= both - 1) {
    const uint32_t i = static_cast<uint32_t>(std::countr_zero(both)) + 1;
    const uint8_t differ = input.find(i, word[j - 1])->value ^ input.find(i, word[j - 2])->value;
    if ((differ & kAcceptedAlternative) == 0) free |= both & (~both + 1);
  }
  return free;
}

void MeasureColumn(const Input& input, const Column& back, const uint16_t* word, uint32_t j, Column* column) {
  const RN5AWSearchState& search = input.search;
  const uint32_t limit = search.maxEdits;
  const uint64_t start = j == 1;  // nothing of the input stands before the first symbol
  const uint64_t matches = PositionsOf(search, word[j - 1], false);
  const bool completions = (search.flags & kSearchCompletions) != 0;
  column->free = FreePositions(input, word, j, back.reached[limit], matches);
  column->completes = j > search.significantCount && (completions || (back.reached[0] & input.end()));

  const uint64_t open = ~search.lockedPositions;
  const uint64_t matched = matches & (open | uint64_t{1} << (j - 1));
  const uint64_t stays = (column->free & open) | (column->completes ? input.end() : 0);
  const uint64_t optional = search.optionalPositions & open;
  for (uint32_t e = 0; e <= limit; ++e) {
    uint64_t reached = ((back.reached[e] << 1 | start) & matched) | (back.reached[e] & stays);
    if (e > 0) {
      const uint64_t fewer = back.reached[e - 1];
      reached |= (fewer & open) | (((fewer | column->reached[e - 1]) << 1 | start) & search.correctablePositions);
    }
    for (uint64_t more = reached; more != 0;) {
      more = more << 1 & optional & ~reached;
      reached |= more;
    }
    column->reached[e] = reached;
  }
  const bool completed = completions || (column->reached[0] & input.end());
  column->settled = column->reached[limit] == input.end() && completed && j >= search.significantCount;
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
      MeasureColumn(input, kept->columns[j - 1], word, j, &column);
    }
    *last = j;
    if (column.reached[input.search.maxEdits] == 0) return false;
    if (column.settled) return true;
  }
  return true;
}

// ---- Everything ----

struct Cell {
  uint8_t edits = kBeyond;
  uint8_t substitutions = 0;
  uint8_t omitted = 0;
  uint8_t otherForms = kBeyond;
  uint8_t freeSteps = kBeyond;
  uint8_t extra = 0;
  uint8_t flagged = 0;
  uint8_t completion = 0;
  float probability = 1;
  float distance = 0;

  bool operator<(const Cell& other) const {
    return std::tie(edits, substitutions, omitted, otherForms, freeSteps, other.probability, distance) <
           std::tie(other.edits, other.substitutions, other.omitted, other.otherForms, other.freeSteps, probability,
                    other.distance);
  }
};

Cell Edited(Cell cell, uint8_t Cell::*kind, float factor) {
  ++cell.edits;
  ++cell.otherForms;
  ++(cell.*kind);
  cell.probability *= factor;
  return cell;
}

Cell Matched(const Input& input, uint32_t i, const RN5AWAcceptedSymbols::Slot& slot, Cell cell, float factor) {
  const RN5AWSymbolMatch match = MatchOf(input.cmn->wordSymbInfo->symbols[input.search.startIndex + i - 1], slot.value);
  cell.otherForms += !match.primary;
  cell.freeSteps += input.optional(i);
  cell.flagged += match.flagged;
  cell.probability *= input.search.counted[i - 1] ? match.probability : factor;
  cell.distance += match.classByte;
  return cell;
}

Cell Best(const Input& input, const uint16_t* word, uint32_t j, uint32_t i, const Cell* back, const Cell* cells) {
  const uint8_t limit = input.search.maxEdits;
  const Column& column = input.search.columns.columns[j];
  // What a key would have weighed, where none is compared.
  const float factor = !input.optional(i) && j < kCountedPositions ? 10 : 1;
  const RN5AWAcceptedSymbols::Slot* match = input.find(i, word[j - 1]);
  const bool completion = column.completes && i == input.length;
  Cell best;
  const auto take = [&best, limit](const Cell& cell) {
    if (cell.edits <= limit && cell < best) best = cell;
  };
  if (completion) {
    Cell cell = back[i];
    ++cell.completion;
    take(cell);
  }
  if (input.locked(i)) {
    if (i == j && match) take(Matched(input, i, *match, back[i - 1], factor));
    return best;
  }
  if (match) {
    take(Matched(input, i, *match, back[i - 1], factor));
  } else if (input.correctable(i)) {
    take(Edited(back[i - 1], &Cell::substitutions, factor));
  }
  if (input.optional(i)) take(cells[i - 1]);
  if (input.correctable(i)) take(Edited(cells[i - 1], &Cell::extra, factor));
  if (column.free >> (i - 1) & 1) {
    Cell cell = back[i];
    ++cell.freeSteps;
    take(cell);
  } else if (!completion) {
    take(Edited(back[i], &Cell::omitted, 1));
  }
  return best;
}

Cell MeasureAll(const Input& input, const uint16_t* word, uint32_t length, uint32_t last) {
  Cell rows[2][65];
  Cell* back = rows[0];
  Cell* cells = rows[1];
  Cell start;
  start.edits = start.otherForms = start.freeSteps = 0;
  back[0] = start;
  for (uint32_t i = 1; i <= input.length; ++i) {
    if (input.locked(i)) start.edits = start.freeSteps = kBeyond;
    if (!input.optional(i)) {
      ++start.edits;
      ++start.freeSteps;
      ++start.extra;
      start.otherForms = input.search.correctionMode ? start.otherForms + 1 : kBeyond;
    }
    back[i] = start;
  }
  for (uint32_t j = 1; j <= last; ++j) {
    std::fill_n(cells, input.length + 1, Cell{});
    const uint64_t reached = input.search.columns.columns[j].reached[input.search.maxEdits];
    for (uint64_t left = reached; left != 0; left &= left - 1) {
      const uint32_t i = static_cast<uint32_t>(std::countr_zero(left)) + 1;
      cells[i] = Best(input, word, j, i, back, cells);
    }
    std::swap(back, cells);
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
  if (!(search.columns.columns[last].reached[search.maxEdits] & input.end())) return false;
  const Cell end = MeasureAll(input, word, length, last);
  if (end.edits > search.maxEdits) return false;
  measure->edits = end.edits;
  measure->otherForms = end.otherForms;
  measure->freeSteps = end.freeSteps;
  measure->substitutions = end.substitutions;
  measure->omitted = end.omitted;
  measure->extra = end.extra;
  measure->flagged = end.flagged;
  measure->completion = end.completion;
  measure->probability = end.probability;
  measure->distance = end.distance;
  return SettleCompletion(cmn, length, measure);
}
