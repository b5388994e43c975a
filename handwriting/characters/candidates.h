// The candidate list that the rules of the character recogniser reorder.
#pragma once

#include <cstdint>

// Codes of the first `count` places are candidates, 0xFFFF stands behind them. A rule may ask for more places than
// that; it then gets the candidates there are.
struct WTCodeList {
  static constexpr int32_t kPlaces = 32;

  uint16_t codes[kPlaces];
  int32_t count;
  int32_t room;  // places that the caller reads

  WTCodeList(const uint16_t* from, int32_t places);
  uint16_t top() const { return codes[0]; }
  // Whether the top is one of these characters.
  bool topIn(const char16_t* characters) const;
};

bool IsListed(uint16_t code, const char16_t* characters);
constexpr bool IsHan(uint16_t code) { return code >= 0x4E00 && code <= 0x9FA5; }
constexpr bool IsHangul(uint16_t code) { return code >= 0xAC00 && code <= 0xD7A3; }

// How many leading scores lie within `factor` of the best, which is the smallest.
int32_t SelectCandidate(const uint16_t* scores, float factor, int32_t n);

// Stable partitions of the first n codes: the listed ones first, or last. Demote answers how many are not listed.
void Promote(WTCodeList& list, int32_t n, const char16_t* characters);
int32_t Demote(WTCodeList& list, int32_t n, const char16_t* characters);

// Puts each of these small letters before its capital, or behind it.
void SmallLettersFirst(WTCodeList& list, int32_t n, const char16_t* letters);
void CapitalsFirst(WTCodeList& list, int32_t n, const char16_t* letters);

// Brings a code to a place. One that is not listed yet pushes the last code out.
void MoveTo(WTCodeList& list, int32_t place, uint16_t code);
// Takes out the code at a place.
void RemoveAt(WTCodeList& list, int32_t place);
// Keeps the first n candidates.
void CutBehind(WTCodeList& list, int32_t n);
