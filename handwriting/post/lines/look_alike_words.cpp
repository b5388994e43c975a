/*
 * Adds readings to a word list in which characters that look alike are taken as letters or as
 * digits, depending on what stands around them. One pass starts from the best candidates of each
 * path and lets the unambiguous characters of a word decide about the others. The second starts
 * from a reading already in the list and turns whole runs of it into digits, so it needs a filled
 * list. Both write into the list's spare reading and insert it only when a change was noted.
 */
#include <algorithm>
#include <iterator>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/word_passes.h"

namespace {

// A digit and the letter that looks like it. The choice is that of the capital; the small letter's is the next one.
struct LookAlike {
  uint16_t digit, capital, small;
  uint8_t letterChoice;
};
// Each row takes two numbers, 32 for O and 33 for o, and the two tables share none, so a choice
// can be turned back into its letter without knowing the language.
constexpr LookAlike kLatin[] = {{'0', 'O', 'o', 32}, {'1', 'I', 'l', 34}, {'2', 'Z', 'z', 36}};
constexpr LookAlike kCyrillic[] = {{'0', u'О', u'о', 38}, {'3', u'З', u'з', 40}, {'6', u'Ь', u'ь', 42}};

// Reads the words of a path one after the other, each as letters or as a number.
class LookAlikeReading {
 public:
  LookAlikeReading(const HcrWordPath& path, uint16_t language, HcrWordCand* reading)
      : path_(path), language_(language), reading_(reading) {}

  // Whether anything may be read otherwise. `changePrice` is what a change improves the score by.
  bool read(int changePrice) {
    for (int i = 0; i < path_.segCount; ++i) {
      const HcrPathSeg& seg = path_.segs[i];
      if (seg.candCode[0] != ' ') {
        sum_ += seg.candDist[0];
        ++characters_;
      }
      if (!add(i)) closeWord();
    }
    // The last word has no separator behind it, so it is closed here. With nothing gathered this
    // changes no choice.
    closeWord();
    if (!isChanged_) return false;
    // With a sum of 300 over 5 characters and 2 changes at a price of 20 the score is (300 - 40) /
    // 5 = 52. A path of spaces alone has no characters and must not divide.
    reading_->score = characters_ ? std::max(sum_ - changes_ * changePrice, 0) / characters_ : 0;
    return true;
  }

 private:
  struct Places {
    int at[kMaxPathSegs];
    int count = 0;
    void add(int place) { at[count++] = place; }
    const int* begin() const { return at; }
    const int* end() const { return at + count; }
  };

  const LookAlike* lookAlikeOf(uint16_t code) const {
    const auto& table = language_ == kLanguageRussian ? kCyrillic : kLatin;
    const LookAlike* found = std::find_if(std::begin(table), std::end(table), [=](const LookAlike& row) {
      return code == row.digit || code == row.capital || code == row.small;
    });
    return found == std::end(table) ? nullptr : found;
  }

  // False when the character belongs to no word.
  bool add(int i) {
    const uint16_t code = path_.segs[i].candCode[0];
    // Look-alikes are tested first, so an O or a 0 counts neither as a sure letter nor as a sure
    // digit. In Russian a 1 has no row and is a sure digit.
    if (lookAlikeOf(code)) {
      lookAlikes_.add(i);
    } else if (IsDigit(code)) {
      digits_.add(i);
    } else if (const int16_t letter = LetterCaseIn(language_, code)) {
      letters_.add(i);
      smallsAhead_ += letter == 2 ? 1 : -1;
    } else {
      return false;
    }
    return true;
  }

  void closeWord() {
    // A look-alike that stands alone keeps its best candidate, since nothing around it tells how
    // to read it.
    const bool isMixed = digits_.count > 0 && letters_.count > 0;
    const bool isOneCharacter = lookAlikes_.count + digits_.count + letters_.count == 1;
    if (isMixed || (lookAlikes_.count > 0 && !isOneCharacter)) {
      // A tie makes a number: 1O holds two look-alikes and nothing sure, so the O is read as a
      // digit.
      const bool isWord = letters_.count > digits_.count;
      for (int i : lookAlikes_) {
        const uint16_t code = path_.segs[i].candCode[0];
        const LookAlike& row = *lookAlikeOf(code);
        if (isWord && code == row.digit) {
          // In b00k two small letters lead, so each 0 becomes 32 + 1, the small o. In B00k the
          // balance is 0, which gives 32, the capital.
          reading_->choice[i] = static_cast<uint8_t>(row.letterChoice + (smallsAhead_ > 0));
        } else if (!isWord && code != row.digit) {
          // The digit need not be among the candidates, hence a choice of its own: the O of 4O7
          // gets 16 + 0.
          reading_->choice[i] = static_cast<uint8_t>(kChoiceDigits + row.digit - '0');
        }
      }
      changes_ = lookAlikes_.count;
      // The sure characters of the outvoted kind look for a candidate that fits. One that finds
      // none keeps its best candidate and adds no change.
      for (int i : isWord ? digits_ : letters_) takeOther(i, isWord);
      isChanged_ |= changes_ > 0;
    }
    lookAlikes_.count = digits_.count = letters_.count = smallsAhead_ = 0;
  }

  // Takes the first candidate that fits the word.
  void takeOther(int i, bool isWord) {
    const HcrPathSeg& seg = path_.segs[i];
    for (int k = 1; k < seg.candCount; ++k) {
      if (isWord ? LetterCaseIn(language_, seg.candCode[k]) == 0 : !IsDigit(seg.candCode[k])) continue;
      reading_->choice[i] = static_cast<uint8_t>(k);
      // The best distance is already in the sum, so only the difference is added: 70 in place of
      // 40 adds 30.
      sum_ += seg.candDist[k] - seg.candDist[0];
      ++changes_;
      return;
    }
  }

  const HcrWordPath& path_;
  uint16_t language_;
  HcrWordCand* reading_;
  Places lookAlikes_, digits_, letters_;  // of the word that is being read
  int smallsAhead_ = 0;                   // small letters less capitals
  int32_t sum_ = 0;
  int characters_ = 0;
  int changes_ = 0;  // in the last word that was looked at
  bool isChanged_ = false;
};

// The digit that a character may have been meant for, or 0.
char DigitLike(uint16_t code) {
  // A digit comes back as its character code, which is nonzero even for '0', so the result also
  // serves as a test.
  if (IsDigit(code)) return static_cast<char>(code);
  switch (code) {
    case 'O':
    case 'o':
    case u'О':
    case u'о':
      return '0';
    case 'I':
    case 'l':
    case '|':
      return '1';
    case 'z':
    case 'Z':
      return '2';
    default:
      return 0;
  }
}

// Turns runs of one reading into numbers.
class NumberReading {
 public:
  NumberReading(const HcrPostInput& input, const HcrWordCand& from, NumberScore mode)
      : path_(input.paths[from.path]),
        from_(from),
        mode_(mode),
        runBonus_(input.engine->rescoreSteps[10]),
        language_(input.engine->language) {
    std::fill_n(instead_, kMaxPathSegs, -1);
  }

  bool read(HcrWordCand* reading) {
    int start = 0;
    for (int i = 0; i < path_.segCount; ++i) {
      const uint8_t choice = from_.choice[i];
      // A choice from kMaxSegCands on names no candidate. Its code is taken as 0, which is neither
      // letter nor digit and ends the run.
      const uint16_t code = choice < kMaxSegCands ? path_.segs[i].candCode[choice] : 0;
      characters_ += code != ' ';
      if (DigitLike(code) || LetterCaseIn(language_, code)) continue;
      closeRun(start, i);
      start = i + 1;
    }
    closeRun(start, path_.segCount);
    if (!isChanged_ || characters_ == 0) return false;

    *reading = from_;
    for (int i = 0; i < path_.segCount; ++i) reading->choice[i] = choiceAt(i);
    reading->score = std::max(score(), 1);
    return true;
  }

 private:
  void closeRun(int start, int end) {
    const int length = end - start;
    if (length == 0 || (length == 1 && path_.segs[start].candCode[from_.choice[start]] == 'I')) return;
    int digits[kMaxPathSegs];
    for (int i = start; i < end; ++i) {
      const HcrPathSeg& seg = path_.segs[i];
      digits[i] = from_.choice[i];
      if (DigitLike(seg.candCode[digits[i]])) continue;
      const uint16_t* found = std::find_if(seg.candCode, seg.candCode + seg.candCount, DigitLike);
      // One character without a digit-like candidate rejects the whole run. Up to here only the
      // scratch array was written, so instead_ never holds half a run.
      if (found == seg.candCode + seg.candCount) return;
      digits[i] = static_cast<int>(found - seg.candCode);
    }
    std::copy(digits + start, digits + end, instead_ + start);
    isChanged_ = true;
    // The bonus grows faster than the run: 3 characters earn 3 steps, 4 earn 8 and 5 earn 15.
    if (mode_ == NumberScore::kFromCandidates && length >= 3) sum_ -= length * (length - 2) * runBonus_;
  }

  uint8_t choiceAt(int i) const {
    if (instead_[i] < 0) return from_.choice[i];
    const uint16_t code = path_.segs[i].candCode[instead_[i]];
    return static_cast<uint8_t>(IsDigit(code) ? instead_[i] : kChoiceDigits + DigitLike(code) - '0');
  }

  int32_t score() const {
    // From a reading, the average is turned back into a sum, and each replaced character swaps its
    // distance and takes off 1: 4 characters at 50, one going from 40 to 70, give 229 / 4 = 57.
    // From candidates, the distances stay those of the old reading.
    int64_t sum = mode_ == NumberScore::kFromReading ? int64_t{characters_} * from_.score : sum_;
    for (int i = 0; i < path_.segCount; ++i) {
      const HcrPathSeg& seg = path_.segs[i];
      const int choice = from_.choice[i] < kMaxSegCands ? from_.choice[i] : 0;
      if (mode_ == NumberScore::kFromCandidates) {
        if (seg.candCode[choice] != ' ') sum += seg.candDist[choice];
      } else if (instead_[i] >= 0) {
        sum += seg.candDist[instead_[i]] - 1 - seg.candDist[choice];
      }
    }
    return static_cast<int32_t>(sum / characters_);
  }

  const HcrWordPath& path_;
  const HcrWordCand& from_;
  NumberScore mode_;
  int runBonus_;
  uint16_t language_;
  int instead_[kMaxPathSegs];  // the candidate that stands for a digit; -1: as before
  int characters_ = 0;
  int64_t sum_ = 0;
  bool isChanged_ = false;
};

}  // namespace

void hcrPostLookalikeWords(const HcrPostInput& input, HcrWordCandList* list) {
  const HwrEngineState& state = *input.engine;
  for (int p = 0; p < input.pathCount; ++p) {
    const HcrWordPath& path = input.paths[p];
    if (path.segCount < 2 || path.segs[0].candCount == 0) continue;
    *list->current = {};
    // The emptied reading has choice 0 everywhere, the best candidate, so only choices that differ
    // need writing.
    if (!LookAlikeReading(path, state.language, list->current).read(state.rescoreSteps[12])) continue;
    list->current->length = static_cast<uint8_t>(path.segCount);
    list->current->path = static_cast<uint8_t>(p);
    list->current->origin = kOriginLookAlikes;
    hcrPostInsertCandWord(list);
  }
}

void hcrPostNumberWords(const HcrPostInput& input, HcrWordCandList* list, NumberScore mode) {
  const HwrEngineState& state = *input.engine;
  if (!IsCjkEuropean(state.language) || !(state.rangeFlags & kRangeDigits) || list->count == 0) return;
  int place = 0;
  while (place < list->count - 1 && list->at(place).path != 0) ++place;
  // This is the first reading of path 0, or the last in the list when none comes from that path.
  // It can be read while the new one is built, as the spare entry is a different one.
  const HcrWordCand& from = list->at(place);
  if (input.paths[from.path].segCount < 2) return;
  if (NumberReading(input, from, mode).read(list->current)) hcrPostInsertCandWord(list);
}
