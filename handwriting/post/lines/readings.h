// Ways to read a whole line, the best ones kept in order.
//
// A reading names one candidate of every character of a path. It is filled in the list's spare place and then taken in
// or not: a list never copies more than the choices that change.
#pragma once

#include <cstdint>
#include <numeric>
#include <utility>

#include "handwriting/ground/records/seg_path.h"

// How a choice is read that is no candidate's place: 16 to 31 stand for digits, "-", a space and further marks, those
// above for letters that look like a digit.
constexpr uint8_t kChoiceDigits = 16;
constexpr uint8_t kChoiceHyphen = 26;
constexpr uint8_t kChoiceSpace = 27;
constexpr uint8_t kChoiceLetters = 32;

// Who made a reading.
constexpr uint8_t kOriginDictionary = 1;
constexpr uint8_t kOriginCandidates = 2;
constexpr uint8_t kOriginLookAlikes = 3;  // its choices may be letters, from kChoiceLetters on

struct HcrWordCand {
  int32_t score;  // the smaller the better
  uint8_t choice[kMaxPathSegs];
  uint8_t length;
  uint8_t path;
  uint8_t origin;
  uint8_t flag;
};
static_assert(sizeof(HcrWordCand) == 32);

template <int kCapacity>
struct HcrReadingList {
  static constexpr int capacity = kCapacity;

  HcrWordCand* entries;  // one more than the capacity
  HcrWordCand* current;  // the spare one, to be filled before it is inserted
  int16_t order[kCapacity + 1];
  int16_t count;

  explicit HcrReadingList(HcrWordCand* memory) : entries(memory) {
    std::iota(order, order + kCapacity + 1, int16_t{0});
    clear();
  }
  void clear() {
    count = 0;
    current = entries + order[0];
  }
  HcrWordCand& at(int place) const { return entries[order[place]]; }
  bool isFull() const { return count == kCapacity; }
};

using HcrWordCandList = HcrReadingList<10>;

// Takes the spare reading in, behind those of the same score. False when the list is full of better ones.
template <int kCapacity>
bool hcrPostInsertCandWord(HcrReadingList<kCapacity>* list) {
  int place = list->count;
  for (; place > 0 && list->at(place).score < list->at(place - 1).score; --place) {
    std::swap(list->order[place], list->order[place - 1]);
  }
  if (!list->isFull()) ++list->count;
  list->current = &list->at(list->count);
  return place < kCapacity;
}

// Puts a reading whose score was lowered in its new place, before those of the same score.
template <int kCapacity>
void hcrPostMoveForwardCandWord(HcrReadingList<kCapacity>* list, int place) {
  if (place < 0 || place >= list->count) return;
  const int32_t score = list->at(place).score;
  for (; place > 0 && list->at(place - 1).score >= score; --place) {
    std::swap(list->order[place], list->order[place - 1]);
  }
}
