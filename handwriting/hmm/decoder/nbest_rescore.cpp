// Lets the best paths vote.
//
// The paths are laid side by side, word under word, in a row of slots. A word counts for as much as the paths that have
// it together, and a punctuation mark that most are sure of goes to the front.
#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/nbest.h"

namespace {

constexpr int32_t kMostTimes = 3;       // only short lines are voted on
constexpr int32_t kMostElements = 256;  // of a path, and slots
constexpr std::u16string_view kMarks = u"',?!&@$#*%(-;)~\"}{][><\\/";

struct Slot {
  Slot* next;
  HwrLatArc* words[kNBestPaths];  // by the paths' ranks; null where a path has no word here
};

// Only letters without accents count as the same in both cases, whatever the phone's language.
uint16_t SmallLetter(uint16_t code) { return IsLatinLetter(code) ? hcrLatinToLower(code) : code; }

bool IsSameLatticeWord(const HwrLatArc* a, const HwrLatArc* b) {
  if (a == b || a->end->word == b->end->word) return true;
  if (a->letterCount != b->letterCount) return false;
  return std::equal(
      a->letters, a->letters + a->letterCount, b->letters,
      [](const HwrLatLetter& x, const HwrLatLetter& y) { return SmallLetter(x.code) == SmallLetter(y.code); });
}

bool IsSameEntry(const HwrLatArc* a, const HwrLatArc* b) { return a && b ? IsSameLatticeWord(a, b) : a == b; }

// Whether the paths differ in few places only: counts the times at which any of their words end.
bool HaveFewTimes(int32_t count, HwrNBestPath* const* paths, MemHeap* heap) {
  int32_t most = 0;
  for (int32_t k = 0; k < count; ++k) most += paths[k]->arcCount;
  int16_t* times = MemHeapRecords<int16_t>(heap, static_cast<size_t>(most));
  if (!times) return false;
  int32_t timeCount = 0;
  for (const HwrNBestPath* at = paths[0]; at; at = at->parent) times[timeCount++] = at->arc->end->time;
  for (int32_t k = 1; k < count; ++k) {
    int32_t read = 0, kept = 0;
    const HwrNBestPath* at = paths[k];
    while (at && read < timeCount) {
      const int distance = at->arc->end->time - times[read];
      if (std::abs(distance) <= 1) times[kept++] = times[read];
      if (distance >= -1) ++read;
      if (distance <= 1) at = at->parent;
    }
    // The one that is longer keeps its last times.
    while (read < timeCount) times[kept++] = times[read++];
    for (; at; at = at->parent) times[kept++] = at->arc->end->time;
    timeCount = kept;
  }
  return timeCount <= kMostTimes;
}

enum Step : int16_t { kBoth, kOnlyPath, kOnlySlot };
struct Cell {
  int16_t cost;
  Step step;
};
constexpr int16_t kOtherWord = 4, kSkip = 3;

// Puts the words of the path with rank `rank` into the slots, with the fewest changes. False without memory or room.
bool Align(HwrNBestPath* path, int32_t rank, Slot** slots, MemHeap* heap) {
  int32_t slotCount = 0;
  for (const Slot* slot = *slots; slot; slot = slot->next) ++slotCount;
  if (slotCount > kMostElements || path->arcCount > kMostElements) return false;
  const size_t width = static_cast<size_t>(slotCount) + 1;
  Cell* cells = MemHeapRecords<Cell>(heap, width * static_cast<size_t>(path->arcCount + 1));
  if (!cells) return false;

  for (int16_t j = 1; j <= slotCount; ++j) cells[j] = {static_cast<int16_t>(kSkip * j), kOnlySlot};
  Cell* row = cells + width;
  int16_t i = 1;
  for (const HwrNBestPath* at = path; at; at = at->parent, row += width, ++i) {
    row[0] = {static_cast<int16_t>(kSkip * i), kOnlyPath};
    const Slot* slot = *slots;
    for (int32_t j = 1; j <= slotCount; ++j, slot = slot->next) {
      const bool isKnown = std::any_of(slot->words, slot->words + rank, [at](const HwrLatArc* word) {
        return word && IsSameLatticeWord(word, at->arc);
      });
      const int both = row[j - 1 - static_cast<ptrdiff_t>(width)].cost + (isKnown ? 0 : kOtherWord);
      const int onlyPath = row[j - static_cast<ptrdiff_t>(width)].cost + kSkip, onlySlot = row[j - 1].cost + kSkip;
      row[j] = both < onlyPath && both < onlySlot ? Cell{static_cast<int16_t>(both), kBoth}
               : onlyPath < onlySlot              ? Cell{static_cast<int16_t>(onlyPath), kOnlyPath}
                                                  : Cell{static_cast<int16_t>(onlySlot), kOnlySlot};
    }
  }

  // Back from the last cell; every cell on the way then says how to go on from it.
  const int32_t below = static_cast<int32_t>(width), last = below * (path->arcCount + 1) - 1;
  const auto lengthOf = [below](Step step) { return step == kBoth ? below + 1 : step == kOnlyPath ? below : 1; };
  int32_t at = last;
  Step next = kBoth;
  while (at > 0) {
    const Step step = cells[at].step;
    cells[at].step = next;
    next = step;
    at -= lengthOf(step);
  }
  cells[0].step = next;
  while (at < last) {
    const Step step = cells[at].step;
    if (step == kOnlyPath) {
      Slot* added = MemHeapRecords<Slot>(heap);
      if (!added) return false;
      added->next = *slots;
      *slots = added;
    }
    if (step != kOnlySlot) {
      (*slots)->words[rank] = path->arc;
      path = path->parent;
    }
    slots = &(*slots)->next;
    at += lengthOf(step);
  }
  return true;
}

bool CompareNBestScore(const HwrNBestPath* a, const HwrNBestPath* b) {
  return std::abs(a->rescored - b->rescored) < 0.001f ? a->rank < b->rank : a->rescored > b->rescored;
}

// That is no strict order, so that no common sort may be used: the paths are put in one by one.
void SortPaths(int32_t count, HwrNBestPath** paths) {
  for (int32_t i = 1; i < count; ++i) {
    HwrNBestPath* path = paths[i];
    int32_t place = i;
    for (; place > 0 && CompareNBestScore(path, paths[place - 1]); --place) paths[place] = paths[place - 1];
    paths[place] = path;
  }
}

// The scores of all paths that have this word here, or for null of all that have none.
float AgreeingOn(const HwrLatArc* word, const Slot& slot, const float* scores, int32_t count) {
  float agreeing = kLogZero;
  for (int32_t k = 0; k < count; ++k) {
    if (IsSameEntry(slot.words[k], word)) agreeing = LogAddFast(agreeing, scores[k]);
  }
  return agreeing;
}

// A punctuation mark that most paths have in this slot and are sure of; null without one.
const HwrLatArc* AgreedMark(const Slot* slot, int32_t count, float penalty) {
  const HwrLatArc* kept[kNBestPaths];  // of each group of alike words the surest
  int members[kNBestPaths] = {}, groups = 0;
  for (int32_t k = 0; k < count; ++k) {
    const HwrLatArc* word = slot->words[k];
    int group = 0;
    while (group < groups && !IsSameEntry(kept[group], word)) ++group;
    if (group == groups) kept[groups++] = word;
    if (word && word->consensus > kept[group]->consensus) kept[group] = word;
    ++members[group];
  }
  const HwrLatArc* word = kept[std::max_element(members, members + groups) - members];
  const bool isMark = word && word->consensus > penalty - 1 && word->letterCount == 1 &&
                      kMarks.find(static_cast<char16_t>(word->letters[0].code)) != kMarks.npos;
  return isMark ? word : nullptr;
}

}  // namespace

void RescoreNBest(int32_t count, HwrNBestPath** paths, MemHeap* heap, float penalty) {
  if (!HaveFewTimes(count, paths, heap)) return;
  Slot* slots = nullptr;
  Slot** end = &slots;
  for (const HwrNBestPath* at = paths[0]; at; at = at->parent, end = &(*end)->next) {
    *end = MemHeapRecords<Slot>(heap);
    if (!*end) return;
    (*end)->words[0] = at->arc;
  }
  for (int32_t k = 1; k < count; ++k) {
    if (!Align(paths[k], k, &slots, heap)) return;
  }

  float scores[kNBestPaths], total = paths[0]->score;
  for (int32_t k = 0; k < count; ++k) scores[k] = paths[k]->score;
  for (int32_t k = 1; k < count; ++k) total = LogAddFast(total, scores[k]);
  for (const Slot* slot = slots; slot; slot = slot->next) {
    for (int32_t k = 0; k < count; ++k) {
      HwrLatArc* word = slot->words[k];
      if (!word) {  // counts, too: else a path would gain by leaving words out
        paths[k]->rescored += AgreeingOn(nullptr, *slot, scores, count) - total;
        continue;
      }
      if (word->consensus < kLogDead) word->consensus = AgreeingOn(word, *slot, scores, count) - total + penalty;
      paths[k]->rescored += word->consensus;
    }
  }
  HwrNBestPath* byRank[kNBestPaths];
  std::copy_n(paths, count, byRank);
  SortPaths(count, paths);

  const int32_t best = paths[0]->rank;
  bool hasMark = false;
  for (const Slot* slot = slots; slot; slot = slot->next) {
    hasMark = hasMark || (!slot->words[best] && AgreedMark(slot, count, penalty));
  }
  if (!hasMark) return;
  for (int32_t k = 0; k < count; ++k) byRank[k]->rescored = 0;
  for (const Slot* slot = slots; slot; slot = slot->next) {
    const HwrLatArc* agreed = slot->words[best] ? slot->words[best] : AgreedMark(slot, count, penalty);
    for (int32_t k = 0; k < count; ++k) byRank[k]->rescored += IsSameEntry(slot->words[k], agreed);
  }
  SortPaths(count, paths);
}
