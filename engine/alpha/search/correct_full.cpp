// The full measure: an edit distance in which some symbols cost nothing.
//
// Edits alone decide first, column by column, and a column is kept for the next word that begins the same way. Only a
// word that passes is measured again with everything that ranks it. Cells are numbered by how many symbols of the word
// and of the input lie before them.
#include <algorithm>
#include <tuple>

#include "engine/alpha/search/correct.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint8_t kBeyond = 10;

struct Input {
  const RN5AWLingCmnInfo* cmn;
  const RN5AWSearchState& search;
  uint32_t length;

  bool locked(uint32_t i) const { return search.kinds[i - 1] == kPositionLocked; }
  bool optional(uint32_t i) const { return search.optional[i - 1] != 0; }
  // A key that may be wrong, or one too many.
  bool correctable(uint32_t i) const { return search.kinds[i - 1] == kPositionFree && !optional(i); }
  const RN5AWAcceptedSymbols::Slot* find(uint32_t i, uint16_t symbol) const {
    return search.accepted[i - 1].find(symbol);
  }
};

// What a step to the next word symbol may be, while the input stays where it is; else the symbol was left out.
struct LeftStep {
  bool free;        // a letter typed once for two, or a symbol that needs no key
  bool completion;  // behind the input
};

LeftStep StepLeft(const Input& input, const uint16_t* word, uint32_t j, uint32_t i, bool leftIsExact, bool match) {
  const uint8_t flags = input.search.flags;
  LeftStep step = {(flags & kSearchFreeSymbols) && _RN5_IsFreeChar(word[j - 1]), false};
  if ((flags & kSearchDoubledSymbols) && match && j > 1) {
    const RN5AWAcceptedSymbols::Slot* before = input.find(i, word[j - 2]);
    step.free |= before && ((before->value ^ input.find(i, word[j - 1])->value) & kAcceptedAlternative) == 0;
  }
  const bool behindInput = i == input.length && j > input.search.significantCount;
  step.completion = behindInput && (leftIsExact || (flags & kSearchCompletions));
  return step;
}

// ---- Edits alone ----

// The edits that lead to the first column: every key is one too many.
void StartColumns(const Input& input, RN5AWEditColumns* columns) {
  uint8_t edits = 0;
  columns->edits[0][0] = 0;
  for (uint32_t i = 1; i <= input.length; ++i) {
    if (input.locked(i)) edits = kBeyond;
    edits = static_cast<uint8_t>(edits + !input.optional(i));
    columns->edits[0][i] = edits;
  }
}

uint8_t LeastEdits(const Input& input, const RN5AWEditColumns& columns, const uint16_t* word, uint32_t j, uint32_t i,
                   bool match) {
  const uint8_t limit = input.search.maxEdits;
  const uint8_t diagonal = columns.edits[j - 1][i - 1];
  const uint8_t above = columns.edits[j][i - 1];
  const uint8_t left = columns.edits[j - 1][i];
  if (diagonal > limit && above > limit && left > limit) return kBeyond;
  const LeftStep step = StepLeft(input, word, j, i, left == 0, match);
  uint8_t edits = kBeyond;
  if (input.locked(i)) {
    if (i == j && match) edits = diagonal;
    return step.completion ? std::min(edits, left) : edits;
  }
  const auto take = [&edits, limit](uint8_t from, uint8_t cost) {
    if (from + cost <= limit) edits = std::min<uint8_t>(edits, from + cost);
  };
  if (match) {
    take(diagonal, 0);
  } else if (input.correctable(i)) {
    take(diagonal, 1);
  }
  if (input.optional(i)) take(above, 0);
  if (input.correctable(i)) take(above, 1);
  take(left, !step.free && !step.completion);
  return edits;
}

void MeasureColumn(const Input& input, RN5AWEditColumns* columns, const uint16_t* word, uint32_t j) {
  const uint8_t limit = input.search.maxEdits;
  const uint64_t matches = PositionsOf(input.search, word[j - 1], false);
  uint8_t* edits = columns->edits[j];
  edits[0] = kBeyond;
  uint8_t least = kBeyond;
  for (uint32_t i = 1; i < input.length; ++i) {
    least = std::min(least, edits[i] = LeastEdits(input, *columns, word, j, i, matches >> (i - 1) & 1));
  }
  const uint32_t n = input.length;
  const uint8_t last = edits[n] = LeastEdits(input, *columns, word, j, n, matches >> (n - 1) & 1);
  columns->least[j] = std::min(least, last);
  const bool completes = last == 0 || (input.search.flags & kSearchCompletions);
  columns->settled[j] = least > limit && last <= limit && completes && j >= input.search.significantCount;
}

// Measures the columns that this word does not share with the last one, up to the one that settles it: `last`. False
// when no end brings the word close enough.
bool MeasureEdits(const Input& input, RN5AWEditColumns* columns, const uint16_t* word, uint32_t length,
                  uint32_t* last) {
  bool shared = true;
  for (uint32_t j = 1; j <= length; ++j) {
    shared = shared && j <= columns->count && columns->symbols[j - 1] == word[j - 1];
    if (!shared) {
      columns->symbols[j - 1] = word[j - 1];
      columns->count = j;
      MeasureColumn(input, columns, word, j);
    }
    *last = j;
    if (columns->least[j] > input.search.maxEdits) return false;
    if (columns->settled[j]) return true;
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

Cell Best(const Input& input, const uint16_t* word, uint32_t j, uint32_t i, const Cell* back, const Cell* column) {
  const uint8_t limit = input.search.maxEdits;
  // What a key would have weighed, where none is compared.
  const float factor = !input.optional(i) && j < kCountedPositions ? 10 : 1;
  const RN5AWAcceptedSymbols::Slot* match = input.find(i, word[j - 1]);
  const LeftStep step = StepLeft(input, word, j, i, back[i].edits == 0, match != nullptr);
  Cell best;
  const auto take = [&best, limit](const Cell& cell) {
    if (cell.edits <= limit && cell < best) best = cell;
  };
  if (step.completion) {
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
  if (input.optional(i)) take(column[i - 1]);
  if (input.correctable(i)) take(Edited(column[i - 1], &Cell::extra, factor));
  if (step.free) {
    Cell cell = back[i];
    ++cell.freeSteps;
    take(cell);
  } else if (!step.completion) {
    take(Edited(back[i], &Cell::omitted, 1));
  }
  return best;
}

Cell MeasureAll(const Input& input, const uint16_t* word, uint32_t length, uint32_t last) {
  Cell columns[2][65];
  Cell* back = columns[0];
  Cell* column = columns[1];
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
    column[0] = {};
    for (uint32_t i = 1; i <= input.length; ++i) column[i] = Best(input, word, j, i, back, column);
    std::swap(back, column);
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
  if (cmn->search.columns.count == 0) StartColumns(input, &cmn->search.columns);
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
  if (search.columns.edits[last][input.length] > search.maxEdits) return false;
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
