/*
 * Reorders candidate codes in place, with the candidates in front and 0xFFFF behind them. Scores
 * do not move along, so a caller has to take its limit n from SelectCandidate before the first
 * change. Partitions and case swaps stay within n, while MoveTo, RemoveAt and CutBehind work on
 * the whole list.
 */
#include "handwriting/characters/candidates.h"

#include <algorithm>

namespace {

constexpr uint16_t kNone = 0xFFFF;

int32_t PlaceOf(const WTCodeList& list, uint16_t code) {
  return static_cast<int32_t>(std::find(list.codes, list.codes + list.count, code) - list.codes);
}

// Answers how many codes the first part has.
int32_t MakeArrange(WTCodeList& list, int32_t n, const char16_t* characters, bool listedFirst) {
  uint16_t first[WTCodeList::kPlaces], rest[WTCodeList::kPlaces];
  int32_t firstCount = 0, restCount = 0;
  // A code of 0 ends the part that is rearranged. With A, 1, B, 2 and the digits listed, Promote
  // gives 1, 2, A, B; Demote gives A, B, 1, 2 and answers 2.
  for (int32_t i = 0; i < std::min(n, list.count) && list.codes[i] != 0; ++i) {
    if (IsListed(list.codes[i], characters) == listedFirst) {
      first[firstCount++] = list.codes[i];
    } else {
      rest[restCount++] = list.codes[i];
    }
  }
  std::copy(rest, rest + restCount, std::copy(first, first + firstCount, list.codes));
  return firstCount;
}

// Swaps a small letter with its capital where that stands on the wrong side.
void ArrangeCase(WTCodeList& list, int32_t n, const char16_t* letters, bool capitalsFirst) {
  n = std::min(n, list.count);
  for (int32_t i = 0; i < n; ++i) {
    if (!IsListed(list.codes[i], letters)) continue;
    const auto capital = static_cast<uint16_t>(list.codes[i] - 0x20);
    const int32_t j = PlaceOf(list, capital);
    // For a missing capital j equals list.count, which j < n rules out. Only the two places trade,
    // so the codes between them stay put.
    if (j < n && (capitalsFirst ? j > i : j < i)) std::swap(list.codes[i], list.codes[j]);
  }
}

}  // namespace

WTCodeList::WTCodeList(const uint16_t* from, int32_t places) : room(std::min(places, kPlaces)) {
  std::fill(codes, codes + kPlaces, kNone);
  for (count = 0; count < room && from[count] != kNone; ++count) codes[count] = from[count];
}

bool WTCodeList::topIn(const char16_t* characters) const { return IsListed(top(), characters); }

bool IsListed(uint16_t code, const char16_t* characters) {
  while (*characters != 0 && *characters != code) ++characters;
  return *characters != 0;
}

// Stops at the first score over the limit and answers at least 1: scores 100, 115, 130 with a
// factor of 1.2 give 2.
int32_t SelectCandidate(const uint16_t* scores, float factor, int32_t n) {
  const float limit = static_cast<float>(scores[0]) * factor;
  int32_t close = 1;
  while (close < n && static_cast<float>(scores[close]) <= limit) ++close;
  return close;
}

void Promote(WTCodeList& list, int32_t n, const char16_t* characters) { MakeArrange(list, n, characters, true); }

int32_t Demote(WTCodeList& list, int32_t n, const char16_t* characters) {
  return MakeArrange(list, n, characters, false);
}

void SmallLettersFirst(WTCodeList& list, int32_t n, const char16_t* letters) { ArrangeCase(list, n, letters, false); }
void CapitalsFirst(WTCodeList& list, int32_t n, const char16_t* letters) { ArrangeCase(list, n, letters, true); }

void MoveTo(WTCodeList& list, int32_t place, uint16_t code) {
  int32_t from = PlaceOf(list, code);
  if (from == list.count) {
    if (list.count < list.room) ++list.count;
    from = list.count - 1;
  }
  if (place > from) return;
  // Copied from the back because the ranges overlap. In a full list of A, B, C, bringing D to
  // place 1 gives A, D, B.
  std::copy_backward(list.codes + place, list.codes + from, list.codes + from + 1);
  list.codes[place] = code;
}

// The place must hold a candidate, since count goes down by one in every case.
void RemoveAt(WTCodeList& list, int32_t place) {
  std::copy(list.codes + place + 1, list.codes + list.count, list.codes + place);
  list.codes[--list.count] = kNone;
}

void CutBehind(WTCodeList& list, int32_t n) {
  std::fill(list.codes + n, list.codes + WTCodeList::kPlaces, kNone);
  list.count = std::min(list.count, n);
}
