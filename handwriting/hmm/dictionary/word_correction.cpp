#include "handwriting/hmm/dictionary/word_correction.h"

#include <algorithm>

#include "base/halving.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/letter_codes.h"

namespace {

constexpr int32_t kMaxLookups = 30000;
constexpr uint32_t kMappedSelectors = 120;  // 16-bit dictionaries below hold 8-bit codes

// Counts through the choices like a number whose lowest digit is the first letter, at first only over that one. When
// all choices of the first letters are through, those that no word begins with are out, and the count takes in the
// next.
class LetterChoices {
 public:
  // `reach` tells how long a beginning each candidate was part of; kOut: it begins nothing.
  LetterChoices(const int16_t* counts, int32_t length, int32_t stride, int32_t* choice, int32_t* reach)
      : counts_(counts), length_(length), stride_(stride), choice_(choice), reach_(reach) {
    std::fill_n(choice, length, 0);
    std::fill_n(reach, length * stride, 0);
  }

  // Learns how many letters of the current choice begin a word, and takes the next choice; false after the last.
  bool next(int32_t matched) {
    for (int32_t p = 0; p < matched; ++p) {
      int32_t& reach = reach_[p * stride_ + choice_[p]];
      reach = std::max(reach, matched);
    }
    for (int32_t p = 0; p < depth_; ++p) {
      if ((choice_[p] = liveFrom(p, choice_[p] + 1)) < counts_[p]) return true;
      if ((choice_[p] = liveFrom(p, 0)) == counts_[p]) return false;
    }
    return deepen();
  }

 private:
  static constexpr int32_t kOut = -1;

  int32_t liveFrom(int32_t position, int32_t candidate) const {
    while (candidate < counts_[position] && reach_[position * stride_ + candidate] == kOut) ++candidate;
    return candidate;
  }

  bool deepen() {
    for (int32_t p = 0; p < depth_; ++p) {
      int32_t* reach = reach_ + p * stride_;
      std::replace_if(
          reach, reach + counts_[p], [this](int32_t r) { return r < depth_; }, kOut);
      if ((choice_[p] = liveFrom(p, 0)) == counts_[p]) return false;
    }
    for (int32_t p = depth_; p < length_; ++p) {
      if (++choice_[p] < counts_[p]) {
        depth_ = p + 1;
        return true;
      }
      choice_[p] = 0;
    }
    return false;
  }

  const int16_t* counts_;
  int32_t length_, stride_;
  int32_t* choice_;
  int32_t* reach_;
  int32_t depth_ = 1;
};

// The parts of the caller's work memory.
struct Work {
  uint16_t* query;
  int32_t* choice;
  int32_t* reach;

  // `letters` is the room of the query. False when the memory is too small, or a letter has no candidates.
  bool take(void* memory, uint32_t size, int32_t letters, const int16_t* counts, int32_t length, int32_t stride) {
    const int64_t queryBytes = (2 * int64_t{letters} + 3) & ~int64_t{3};
    if (length < 1 || queryBytes + 4 * int64_t{length} * (int64_t{stride} + 1) > size) return false;
    query = static_cast<uint16_t*>(memory);
    choice = reinterpret_cast<int32_t*>(static_cast<uint8_t*>(memory) + queryBytes);
    reach = choice + length;
    return std::all_of(counts, counts + length, [](int16_t count) { return count > 0; });
  }
};

void MapToCodes(uint16_t* candidates, const int16_t* counts, int32_t length, int32_t stride) {
  for (int32_t p = 0; p < length; ++p) {
    for (int32_t k = 0; k < counts[p]; ++k) {
      uint8_t code = kNoLetterCode;
      CharSetMapW(candidates[p * stride + k], &code);
      candidates[p * stride + k] = code;
    }
  }
}

void Spell(const uint16_t* candidates, const int32_t* choice, int32_t length, int32_t stride, uint16_t* word) {
  for (int32_t p = 0; p < length; ++p) word[p] = candidates[p * stride + choice[p]];
}

}  // namespace

int32_t GetInsertPosEx(const int32_t* values, int32_t count, int32_t value) {
  const int64_t place = FindByHalving(count, [&](int64_t i) { return value < values[i] ? -1 : value > values[i]; });
  return static_cast<int32_t>(place >= 0 ? place + 1 : -1 - place);
}

int32_t hcrCorrectWordbyDict(const HcrDictStruct& dict, uint16_t* candidates, const int16_t* counts, int32_t length,
                             int32_t stride, int32_t* chosen, int32_t* found, int32_t* values, void* work,
                             uint32_t workSize) {
  const int32_t capacity = *found;
  *found = 0;
  Work parts;
  if (!parts.take(work, workSize, length, counts, length, stride)) return -1;
  MapToCodes(candidates, counts, length, stride);
  LetterChoices choices(counts, length, stride, parts.choice, parts.reach);
  int32_t matched = 0;
  for (int32_t i = 0; i < kMaxLookups && *found < capacity && (i == 0 || choices.next(matched)); ++i) {
    Spell(candidates, parts.choice, length, stride, parts.query);
    matched = DictLookupEx(dict, parts.query, length, 1, &values[*found]);
    if (matched == length) std::copy_n(parts.choice, length, chosen + (*found)++ * length);
  }
  return *found > 0 ? 1 : -1;
}

int32_t hcrCorrectWordbyDictW(const HcrDictStructW& dict, uint16_t* candidates, const int16_t* counts, int32_t length,
                              int32_t stride, int32_t* chosen, int32_t* found, int32_t* values, void* work,
                              uint32_t workSize) {
  const int32_t capacity = *found;
  *found = 0;
  Work parts;
  if (!parts.take(work, workSize, length + 1, counts, length, stride)) return -1;
  if (dict.selector < kMappedSelectors) MapToCodes(candidates, counts, length, stride);
  LetterChoices choices(counts, length, stride, parts.choice, parts.reach);
  parts.query[length] = 0;
  int32_t matched = 0;
  for (int32_t i = 0; i < kMaxLookups && (i == 0 || choices.next(matched)); ++i) {
    Spell(candidates, parts.choice, length, stride, parts.query);
    StrToLowerW(parts.query);
    matched = CheckValidStrForDicSearch(parts.query);
    int32_t value;
    if (matched < length || (matched = DictLookupWEx(dict, parts.query, length, 1, &value)) < length) continue;
    const int32_t place = GetInsertPosEx(values, *found, value);
    if (place >= capacity) continue;
    *found = std::min(*found + 1, capacity);
    std::copy_backward(values + place, values + *found - 1, values + *found);
    std::copy_backward(chosen + place * length, chosen + (*found - 1) * length, chosen + *found * length);
    values[place] = value;
    std::copy_n(parts.choice, length, chosen + place * length);
  }
  return *found > 0 ? 1 : -1;
}
