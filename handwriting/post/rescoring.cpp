/*
 * Turns the distances of each character's candidates into scores and cuts those too far behind the
 * first one. hcrPostRecogRescoring builds one Rescoring, whose limits follow from the language,
 * the allowed range and the recognition kind, and takes every path through it. The first code of a
 * character picks the limit; the distances within it are overwritten by scores, and then certain
 * look-alikes may return behind them. All this happens in place, so a second run would take scores
 * for distances.
 */
#include "handwriting/post/rescoring.h"

#include <algorithm>
#include <iterator>

#include "base/numbers.h"
#include "handwriting/characters/candidates.h"
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/structural/cand_edits.h"

namespace {

constexpr int kLoneChineseLimit = 200;

// How far behind the best a candidate may be, in percent of its distance.
struct Limits {
  int letter;
  int other;
};

// A set letterThreshold replaces the built-in letter limit, and only beside it does textThreshold
// count, when recogKind isn't 0. For recogKind 0 the range decides: digits bring the other limit
// from 200 to 140, even if symbols are allowed too.
Limits LimitsFor(const HwrEngineState& state, uint16_t recogKind) {
  const uint16_t range = state.rangeFlags, letter = state.postParams.letterThreshold;
  const bool strict = IsChineseLanguage(state.language) || state.language == kLanguageKorean;
  Limits limits{letter ? letter : strict ? 140 : 160, 200};
  if (recogKind != 0) {
    if (letter) limits.other = state.postParams.textThreshold;
  } else if (range & kRangeDigits) {
    limits.other = 140;
  } else if (range & (kRangeSymbols | kRangeMoreSymbols)) {
    limits.other = 135;
  }
  return limits;
}

bool IsBetween(uint16_t code, uint16_t first, uint16_t last) { return code >= first && code <= last; }

// A letter of the script that the language is written in.
bool IsScriptLetter(uint16_t language, uint16_t code) {
  if (IsChineseLanguage(language)) return IsBetween(code, 0x4E00, 0x9FFF);
  if (language == kLanguageKorean) return IsHangul(code);
  if (language == kLanguageJapanese) {
    // The first range begins in the punctuation, so "。" (0x3002) counts as a letter in Japanese,
    // but not in Chinese.
    return IsBetween(code, 0x3001, 0x30FE) || IsBetween(code, 0x4E00, 0x9FFF) || IsBetween(code, 0xF900, 0xFAFF);
  }
  return LetterCaseIn(language, code) != 0;
}

// Turns a distance into a score: by a factor, or relative to the best distance plus the path's step.
struct ScoreRule {
  bool byFactor;
  float factor;
  uint32_t step;
  uint32_t best;

  uint16_t operator()(uint16_t distance) const {
    if (byFactor) return static_cast<uint16_t>(Saturate<uint32_t>(static_cast<float>(distance) * factor));
    if (distance < best) return static_cast<uint16_t>(step + 1000);
    // A distance of 60 against a best of 50 gives step + 1200. The cap keeps a large ratio from
    // wrapping around in 16 bits.
    return static_cast<uint16_t>(std::min<uint32_t>(0xFFFF, step + 1000u * distance / best));
  }
};

// Look-alikes of the best candidate that come back although they were cut.
bool IsKoreanLookAlike(uint16_t best, uint16_t code) {
  switch (best) {
    case '1':
      return code == 'l' || code == 'I' || code == '(' || code == ')' || code == '|';
    case '2':
      return code == 0xADF8;
    case '3':
      return code == 0xAD6C;
    case '4':
      return code == 0xB2C8;
    default:
      return false;
  }
}
bool IsChineseLookAlike(uint16_t best, uint16_t code) {
  constexpr char16_t kPairs[][2] = {{u'0', u'。'},  {u'3', u'了'}, {u'千', u'干'},
                                    {u'来', u'呆'}, {u'与', u'5'}, {u'一', u'-'}};
  return std::any_of(std::begin(kPairs), std::end(kPairs), [&](const char16_t(&pair)[2]) {
    return (best == pair[0] && code == pair[1]) || (best == pair[1] && code == pair[0]);
  });
}

// Puts a "1" beside the first of "l", "I" and "|": people write it as a plain stroke.
void AddDigitOne(HcrPathSeg* seg) {
  const uint16_t* codes = seg->candCode;
  const int q = static_cast<int>(
      std::find_if(codes, codes + kMaxSegCands, [](uint16_t c) { return c == 'l' || c == 'I' || c == '|'; }) - codes);
  if (q >= seg->candCount) return;
  // The "1" goes before a "|" but behind an "l" or "I", and takes the same score: "l", "t" become
  // "l", "1", "t".
  const int target = codes[q] == '|' ? q : q + 1;
  if (target == kMaxSegCands) return;
  const uint16_t score = seg->candDist[q];
  const int one = static_cast<int>(std::find(codes, codes + kMaxSegCands, '1') - codes);
  if (one <= target) return;
  if (one < kMaxSegCands) {
    // A distance of 0xFFFF marks a candidate that was cut, so moving it up adds one to the kept
    // ones.
    if (seg->candDist[one] == 0xFFFF) ++seg->candCount;
    ShiftDown(seg, target, one);
  } else {
    if (seg->candCount < kMaxSegCands) ++seg->candCount;
    ShiftDown(seg, target, kMaxSegCands - 1);
  }
  seg->candCode[target] = '1';
  seg->candDist[target] = score;
}

class Rescoring {
 public:
  explicit Rescoring(const HcrPostInput& input) : state_(*input.engine), limits_(LimitsFor(state_, input.recogKind)) {}

  void rescorePath(HcrWordPath* path, int index) const {
    path->segCount = std::max<int16_t>(path->segCount, 0);
    const bool lone = index == 0 && path->segCount == 1;
    const uint32_t step = state_.rescoreSteps[index];
    for (int i = 0; i < path->segCount; ++i) {
      HcrPathSeg* seg = path->segs + i;
      if (seg->candCount > 0) {
        rescore(seg, step, lone);
        continue;
      }
      // A path with an unread character is none.
      std::fill_n(seg->candCode, kMaxSegCands, 0xFFFF);
      std::fill_n(seg->candDist, kMaxSegCands, 0xFFFF);
      // This also ends the loop, as i is no longer below the count. Characters before this one are
      // already rescored, but no longer belong to a path.
      path->segCount = 0;
    }
  }

 private:
  int limitFor(uint16_t best, bool lone) const {
    if (IsDigit(best)) return limits_.letter;
    if (!IsScriptLetter(state_.language, best)) return limits_.other;
    return lone && IsChineseLanguage(state_.language) ? kLoneChineseLimit : limits_.letter;
  }

  void rescore(HcrPathSeg* seg, uint32_t step, bool lone) const {
    uint16_t *codes = seg->candCode, *scores = seg->candDist;
    const int count = std::min<int>(seg->candCount, kMaxSegCands);
    const uint16_t best = codes[0];
    // A distance of 0 counts as 1, since the score divides by it. It is read before scores[0] is
    // overwritten, because the limit needs the distance.
    const uint32_t bestDistance = std::max<uint32_t>(scores[0], 1);
    const bool byFactor = state_.language == kLanguageKorean || state_.language == kLanguageJapanese;
    const ScoreRule score{byFactor, state_.postParams.scoreFactor, step, bestDistance};

    scores[0] = byFactor ? score(scores[0]) : static_cast<uint16_t>(step + 1000);
    // With a best of 50 and a limit of 140 this is 70: a distance of 69 stays and 70 is cut, along
    // with all behind it, as the loop stops at the first miss.
    const uint32_t limit = bestDistance * static_cast<uint32_t>(limitFor(best, lone)) / 100;
    int kept = 1;
    for (; kept < count && scores[kept] < limit; ++kept) scores[kept] = score(scores[kept]);
    seg->candCount = static_cast<int16_t>(kept);

    // Readmitting changes nothing beyond place i, so the codes and distances further on still
    // belong together when their turn comes.
    for (int i = kept; i < count; ++i) {
      const bool recall = state_.language == kLanguageKorean       ? IsKoreanLookAlike(best, codes[i])
                          : state_.language == kLanguageSimplified ? IsChineseLookAlike(best, codes[i])
                                                                   : false;
      if (recall) hcrPostReadmitCand(codes, scores, &seg->candCount, i, score(scores[i]));
    }
    // Cut candidates keep their codes: a single character still lists them.
    std::fill(scores + seg->candCount, scores + kMaxSegCands, 0xFFFF);
    std::fill(codes + count, codes + kMaxSegCands, 0xFFFF);
    // Comes last, because AddDigitOne knows cut candidates by the 0xFFFF written above.
    if (IsCjkEuropean(state_.language) && state_.rangeFlags & kRangeDigits) AddDigitOne(seg);
  }

  const HwrEngineState& state_;
  Limits limits_;
};

}  // namespace

// With A and B kept and C and D cut, bringing back D gives A, B, D, C and a count of 3. The old
// distances stay where they were, so the caller has to clear those behind the count.
void hcrPostReadmitCand(uint16_t* codes, uint16_t* scores, int16_t* count, int at, uint16_t score) {
  const int to = *count;
  if (at < to) return;
  std::rotate(codes + to, codes + at, codes + at + 1);
  scores[to] = score;
  ++*count;
}

void hcrPostRecogRescoring(HcrPostInput* input) {
  const Rescoring rescoring(*input);
  for (int i = 0; i < input->pathCount; ++i) rescoring.rescorePath(input->paths + i, i);
}
