/*
 * Finds dictionary words near a given one by an edit distance computed in a narrow band.
 * hcrDictDTW turns the word into dictionary codes, and CompareWords measures the entries of each
 * similar length against it. CloseWords keeps the nearest of them, from which Answers writes text
 * into the caller's buffer. The limits hang together: the tolerance in length must not exceed
 * kBand, since the band and the size of a CloseWord are made for that.
 */
#include "handwriting/hmm/dictionary/closest_words.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/letter_codes.h"
#include "handwriting/hmm/dictionary/word_rows.h"

namespace {

constexpr int32_t kMinQuery = 2, kMaxQuery = 16;
constexpr int32_t kBand = 3;  // letters are compared with those at most so many places away
constexpr int32_t kFar = 10000;
constexpr int32_t kKeptBelow = 16;
constexpr int32_t kMaxKept = 10, kMaxAnswers = 5;
constexpr uint32_t kLatinSelectors = 66;

// How far off the closest word may be, by the length of the query.
constexpr uint8_t kThresholds[kMaxQuery + 1] = {0, 0, 2, 2, 2, 2, 4, 4, 6, 6, 7, 8, 9, 9, 10, 10, 12};

struct CloseWord {
  // The longest word compared has kMaxQuery + kBand letters, 19.
  uint8_t letters[kMaxQuery + kBand];
  int32_t length;
  int32_t distance;
};

class Query {
 public:
  // Stops at the first letter that no dictionary has.
  Query(const uint16_t* word, int32_t length) : length_(length) {
    // Letters from the stop on keep kNoLetterCode but still count in the length. Only the first
    // has to be known for a search.
    std::fill_n(codes_, kMaxQuery, kNoLetterCode);
    for (int32_t i = 0; i < length && CharSetMapW(word[i], &codes_[i]) > 0; ++i) {
    }
  }
  bool known() const { return codes_[0] != kNoLetterCode; }

  // Letters left out, put in or replaced; leaving out a beginning counts twice.
  int32_t distanceTo(const CloseWord& word) const {
    // Two rows are enough, as a row depends only on the one above. The columns go from 0 to
    // length_ + 1, the last for the edge of the band.
    int32_t rows[2][kMaxQuery + 2];
    int32_t *above = rows[0], *row = rows[1];
    for (int32_t j = 0; j <= length_; ++j) above[j] = j;
    for (int32_t i = 1; i <= word.length; ++i) {
      const int32_t low = std::max(1, i - kBand), high = std::min(length_, i + kBand);
      // Column 0 stands for word letters before the query begins, at 2 each. Against the query
      // "ab", "xab" is therefore 2 away but "abx" only 1. Where the band has left column 0, kFar
      // keeps a stale value from being read.
      row[low - 1] = low == 1 ? 2 * i : kFar;
      for (int32_t j = low; j <= high; ++j) {
        const int32_t replaced = above[j - 1] + (word.letters[i - 1] != codes_[j - 1]);
        row[j] = std::min({replaced, row[j - 1] + 1, above[j] + 1});
      }
      // The next row may reach one column further and reads this cell from above.
      row[high + 1] = kFar;
      std::swap(above, row);
    }
    // With a greater difference in length the last cell lies outside the band and holds no result.
    return std::abs(word.length - length_) > kBand ? kFar : above[length_];
  }

 private:
  uint8_t codes_[kMaxQuery];
  int32_t length_;
};

// The ten closest words, in the order in which they were found.
class CloseWords {
 public:
  void add(const CloseWord& word) {
    if (word.distance >= kKeptBelow) return;
    // Once the list is full, a newcomer must be strictly closer than the farthest word and takes
    // its place.
    if (count_ < kMaxKept) {
      words_[count_++] = word;
    } else if (CloseWord* farthest = findFarthest(); word.distance < farthest->distance) {
      *farthest = word;
    }
  }
  const CloseWord* begin() const { return words_; }
  const CloseWord* end() const { return words_ + count_; }

 private:
  // The last one, among equals.
  CloseWord* findFarthest() {
    CloseWord* farthest = &words_[count_ - 1];
    for (int32_t i = count_ - 2; i >= 0; --i) {
      if (words_[i].distance > farthest->distance) farthest = &words_[i];
    }
    return farthest;
  }

  CloseWord words_[kMaxKept];
  int32_t count_ = 0;
};

void CompareWords(const HcrDictStruct& dict, const Query& query, int32_t length, CloseWords* closest) {
  // The length must lie between minLength and maxLength; the caller's loop sees to that.
  const HcrWordLength& own = dict.lengths[static_cast<uint32_t>(length) - dict.minLength];
  const uint64_t width = RowWidth<uint8_t>(static_cast<uint64_t>(length));
  CloseWord word;
  word.length = length;
  for (uint32_t g = own.firstGroup; g < uint32_t{own.firstGroup} + own.groupCount; ++g) {
    const uint8_t* row = dict.rows + dict.rowStarts[g];
    word.letters[0] = dict.firstLetters[g];
    uint8_t* rest = word.letters + (length > 1 ? 1 : 0);
    for (uint32_t r = 0; r < dict.rowCounts[g]; ++r, row += width) {
      // The first letter is stored once for the group, the rows hold the rest. A row's last unit
      // isn't copied but counts in the step to the next row.
      std::copy_n(row, width - 1, rest);
      word.distance = query.distanceTo(word);
      closest->add(word);
    }
  }
}

// The words found, as text for the caller.
struct Answers {
  const HcrDictStruct& dict;
  uint16_t* starts;
  uint16_t* distances;
  uint16_t* buffer;
  uint16_t* fill;
  uint16_t capacity;
  int32_t count = 0;

  // False when the list or the buffer is full.
  bool add(const CloseWord& word) {
    // The closing 0xFFFF needs a unit too. From 10 on, five letters fit a capacity of 16 and use
    // units 10 to 15. A word that doesn't fit leaves the buffer untouched.
    if (count == kMaxAnswers || *fill + word.length >= capacity) return false;
    starts[count] = *fill;
    distances[count++] = static_cast<uint16_t>(word.distance);
    for (int32_t i = 0; i < word.length; ++i) {
      uint8_t code = word.letters[i];
      // CharSetMap leaves this value alone when the code has no letter.
      uint16_t letter = kNoLetterCode;
      CharSetMap(&letter, &code, 0, dict.selector < kLatinSelectors);
      buffer[(*fill)++] = letter;
    }
    buffer[(*fill)++] = 0xFFFF;
    return true;
  }
};

}  // namespace

int32_t hcrDictDTW(const HcrDictStruct& dict, const uint16_t* word, int32_t length, int32_t tolerance, uint16_t* starts,
                   uint16_t* distances, uint16_t* buffer, uint16_t* fill, uint16_t capacity) {
  if (length < kMinQuery || length > kMaxQuery) return 0;
  const Query query(word, length);
  if (!query.known()) return 0;
  if (tolerance == 0) tolerance = length < 9 ? 1 : length < 13 ? 2 : 3;
  tolerance = std::min(tolerance, kBand);  // longer words are far off

  CloseWords closest;
  const int64_t shortest = std::max<int64_t>(length - tolerance, dict.minLength);
  const int64_t longest = std::min<int64_t>(length + tolerance, dict.maxLength);
  for (int64_t l = shortest; l <= longest; ++l) {
    // Words too long for the space left are not even compared.
    if (*fill + l < capacity) CompareWords(dict, query, static_cast<int32_t>(l), &closest);
  }
  const auto nearer = [](const CloseWord& a, const CloseWord& b) { return a.distance < b.distance; };
  const CloseWord* best = std::min_element(closest.begin(), closest.end(), nearer);
  // The best may lie right at the threshold, and so may its equals, but farther words must stay
  // below it. For five letters the threshold is 2: a best of 2 is accepted, while beside a best of
  // 1 a word at 2 is not.
  if (best == closest.end() || best->distance > kThresholds[length]) return 0;

  Answers answers{dict, starts, distances, buffer, fill, capacity};
  if (!answers.add(*best)) return 0;
  for (const CloseWord& other : closest) {
    if (&other != best && other.distance == best->distance && !answers.add(other)) return answers.count;
  }
  // These follow in the order of the list, not by distance.
  for (const CloseWord& other : closest) {
    if (other.distance != best->distance && other.distance < kThresholds[length] && !answers.add(other)) break;
  }
  return answers.count;
}
