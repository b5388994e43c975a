// From how a word matched the input to the score it is ranked by.
#include <algorithm>
#include <array>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/records/word_kinds.h"

namespace {

constexpr float kLeastFrequency = 1e-10f;
constexpr float kExactBase = 4294967296.0f;

// Every error divides a score by 1.3.
constexpr int32_t kMaxPower = 128;
constexpr std::array<float, 2 * kMaxPower + 1> MakePowers() {
  std::array<float, 2 * kMaxPower + 1> powers = {};
  double power = 1;
  for (int32_t i = 0; i <= kMaxPower; ++i) {
    powers[static_cast<size_t>(kMaxPower + i)] = static_cast<float>(power);
    powers[static_cast<size_t>(kMaxPower - i)] = static_cast<float>(1 / power);
    power *= 1.3;
  }
  return powers;
}
constexpr auto kPowers = MakePowers();

// What counts against a word: a divisor of its probability and a number of errors.
struct Cost {
  float divisor = 1;
  int32_t errors = 0;

  void add(float divisorPart, float errorPart) {
    divisor += divisorPart;
    errors += static_cast<int32_t>(errorPart);
  }
};

struct Match {
  const RN5AWLingCmnInfo* cmn;
  const RN5AWCandWord* word;
  const RN5ScoringWeights* weights;
  bool trace;
};

void AddNeighbourKeys(const Match& match, Cost* cost) {
  const RN5AWMatchStats& stats = match.word->matchStats;
  if (stats.otherForms == 0) return;
  const float count = static_cast<float>((stats.otherForms + stats.transpositions + 2 * stats.substitutions) % 256);
  const float weight = match.weights->edits;
  cost->add(10 * count * weight, (match.trace ? 4.0f : 3.0f) * count * weight);
}

struct EditCost {
  uint8_t RN5AWMatchStats::*count;
  float weakDivisor;
  float strongDivisor;
  float typedErrors;
  float traceErrors;
};
constexpr EditCost kEditCosts[] = {
    {&RN5AWMatchStats::substitutions, 100, 400, 7, 18},
    {&RN5AWMatchStats::transpositions, 25, 100, 10, 4},
    {&RN5AWMatchStats::omitted, 50, 200, 10, 12},
    {&RN5AWMatchStats::extra, 50, 200, 3, 6},
};

void AddCorrections(const Match& match, Cost* cost) {
  constexpr uint8_t kStrong = 2;
  if (!IsCorrected(*match.word)) return;
  const float weight = match.trace ? 1.0f : match.weights->spelling;
  const bool strong = match.trace || match.cmn->search.correctionMode == kStrong;
  for (const EditCost& edit : kEditCosts) {
    const float count = match.word->matchStats.*edit.count;
    cost->add((strong ? edit.strongDivisor : edit.weakDivisor) * count * weight,
              (match.trace ? edit.traceErrors : edit.typedErrors) * count * weight);
  }
}

void AddFreeSteps(const Match& match, Cost* cost) {
  const RN5AWCandWord& word = *match.word;
  const uint8_t steps = word.matchStats.freeSteps;
  if (steps == 0) return;
  if (match.trace) cost->add(1, 1);
  const uint8_t kind = BaseKind(word);
  if (kind == kKindContext) cost->add(200, 9);
  if (IsLearned(word) || kind == kKindUnconfirmedUser || (kind == kKindUser && word.userWordFlag)) {
    cost->add(2.0f * steps, steps);
  }
  if (steps >= 3 && steps > (word.wordLen + 1) / 2) cost->add(200, 109);  // "we'll" may have three
}

void AddCompletion(const Match& match, Cost* cost) {
  const RN5AWCandWord& word = *match.word;
  const RN5AWBuildState& build = match.cmn->build;
  if (word.complLen == word.wordLen) return;
  if (word.complPenaltyFlag) cost->errors += match.trace ? 8 : 4;
  if (word.complLen == 0) return;
  const float weight = match.weights->completion;
  if (build.ngramModel || build.endingTags) {
    cost->add((IsCorrected(word) ? 30.0f : 20.0f) * weight, (IsCorrected(word) ? 10.0f : 5.0f) * weight);
  } else {
    const float half = 0.5f * static_cast<float>(word.complLen + 1) * weight;
    cost->add((IsCorrected(word) ? 3.0f : 2.0f) * half, half);
  }
  if (match.trace && !(match.cmn->options.enabledDatabases & kAwContextDatabase)) cost->add(1000, 1000);
}

// A bonus for words of just the typed length.
struct Bonus {
  float factor;
  int32_t errors;
};
Bonus LengthBonus(const Match& match, uint32_t inputLen) {
  const RN5AWCandWord& word = *match.word;
  const uint8_t kind = BaseKind(word);
  const bool shortcut = kind == kKindUserSubstitution || kind == kKindLdbSubstitution;
  if (match.trace) return shortcut && word.wordLen == 1 ? Bonus{2, 2} : Bonus{1, 0};
  const uint32_t covered = match.cmn->search.significantCount ? match.cmn->search.significantCount : inputLen;
  if (covered != inputLen) return {1, 0};
  if (shortcut) return word.wordLen == 1 ? Bonus{10, 3} : Bonus{1, 0};
  return word.wordLen - word.matchStats.freeSteps == static_cast<int32_t>(covered) ? Bonus{10, 9} : Bonus{1, 0};
}

void ScoreByCost(const Match& match, RN5AWCandWord* word, uint32_t inputLen) {
  Cost cost;
  AddNeighbourKeys(match, &cost);
  AddCorrections(match, &cost);
  AddFreeSteps(match, &cost);
  AddCompletion(match, &cost);
  const Bonus bonus = LengthBonus(match, inputLen);
  word->errorScore = static_cast<uint32_t>(cost.errors - bonus.errors);
  word->matchProb = bonus.factor * word->matchProb / cost.divisor;
}

void ScoreTraceByNeighbours(RN5AWCandWord* word) {
  if (word->matchStats.freeSteps != 0) ++word->matchStats.otherForms;
  word->errorScore = word->matchStats.otherForms;
  word->matchProb /= static_cast<float>(word->matchStats.otherForms + 1);
}

void SettleCompletion(RN5AWCandWord* word, uint32_t inputLen) {
  if (word->complLen > kAwMaxWord) {
    word->complLen = 0;
  } else if (word->complLen == 0 || word->complLen >= word->wordLen) {
    const bool longer = !IsCorrected(*word) && word->wordLen >= inputLen;
    word->complLen = longer ? static_cast<uint16_t>(word->wordLen - inputLen) : uint16_t{0};
  }
}

}  // namespace

float _RN5AWWordScore(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  if (cmn->wordSymbInfo->count == 0) return word.frequency;
  const float base = word.isExact || word.exactBoost ? kExactBase : word.frequency;
  const int64_t power = 64 - int64_t{static_cast<int32_t>(word.errorScore)};
  const int64_t clamped = std::clamp<int64_t>(power, -kMaxPower, kMaxPower);
  return base * (word.baseMatchProb * word.baseMatchProb) * kPowers[static_cast<size_t>(kMaxPower + clamped)];
}

uint32_t _RN5AWSelLstScoreAndAdd(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen, uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (word->frequency == 0) word->frequency = kLeastFrequency;
  SettleCompletion(word, inputLen);
  word->baseMatchProb = word->matchProb == 0 ? 1 : word->matchProb;
  word->isExact = word->complLen == 0;

  const Match match = {cmn, word, &cmn->wordSymbInfo->weights, cmn->build.traceInput != 0};
  if (_RN5AWUsesTraceRanking(cmn)) {
    ScoreByCost(match, word, inputLen);
  } else if (match.trace) {
    ScoreTraceByNeighbours(word);
  }
  if (word->matchProb == 0) word->matchProb = 1;
  word->score = _RN5AWWordScore(cmn, *word);
  return _RN5AWSelLstAddWord(ling, word, langPass, 0);
}
