// Scores of a collected list: how well a word matched the input, times how likely it is here.
#include <algorithm>
#include <cmath>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/list/trace_scores.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/store/words.h"

namespace {

// A floor instead of 0, so that a poor word keeps a positive score and later products can still
// tell words apart.
constexpr float kLeast = 1e-32f;
constexpr float kHighestFinal = 1e9f;
constexpr float kTwoTo30 = 1073741824.0f;

template <typename Visit>
void ForEachWord(const RN5AWListBuild& build, Visit visit) {
  // Hands out the entries themselves, so a visitor may change a word's fields. It must not add,
  // remove or move entries while the loop runs.
  const RN5AWSelList& list = *build.cmn->selList;
  for (uint32_t i = 0; i < list.count; ++i) visit(*SelLstWordAt(list, i));
}

// Scales a field so that its largest value becomes `highest`.
void Scale(const RN5AWListBuild& build, float RN5AWCandWord::*field, float highest) {
  // Values of 2 and 8 with a `highest` of 1000 become 250 and 1000. If nothing is above 0, the
  // divisor is 1 and all words end at kLeast.
  float largest = 0;
  ForEachWord(build, [&](const RN5AWCandWord& word) { largest = std::max(largest, word.*field); });
  if (largest == 0) largest = 1;
  ForEachWord(build, [&](RN5AWCandWord& word) { word.*field = std::max(word.*field * highest / largest, kLeast); });
}

// Without input there is nothing to match: all words get 1 and the scaling is left out, so context
// alone can separate them.
void ScoreMatches(const RN5AWListBuild& build) {
  constexpr float kHighestMatch = 1000;
  ForEachWord(build, [&](RN5AWCandWord& word) {
    word.baseMatchProb = build.count == 0 ? 1 : std::max(word.baseMatchProb, kLeast);
  });
  if (build.count != 0) Scale(build, &RN5AWCandWord::baseMatchProb, kHighestMatch);
}

void ScoreFinally(const RN5AWListBuild& build) {
  const double base = build.cmn->build.traceInput ? 1.6 : 1.4;
  ForEachWord(build, [&](RN5AWCandWord& word) {
    // The error score is read as signed, because ScoreTracedPaths may take it below zero: 5 gives
    // an exponent of 20, -3 gives 26.4. Beyond 110 errors the word gets kLeast at once, and the
    // cap of 64 keeps the power in range. A tiny match probability may still become 0 in a float;
    // the scaling then lifts it to kLeast.
    const double exponent = 24 - 0.8 * static_cast<int32_t>(word.errorScore);
    word.finalScore = exponent < -64 ? kLeast
                                     : static_cast<float>(std::pow(base, std::min(exponent, 64.0)) *
                                                          std::pow(static_cast<double>(word.baseMatchProb), 2.4));
  });
  Scale(build, &RN5AWCandWord::finalScore, kHighestFinal);
}

// A trace that spells a command does nothing else.
bool IsCommand(const RN5AWListBuild& build, uint16_t* code) {
  // Looks for the highest final score, the first of equals winning. It goes by the match alone, as
  // the frequencies aren't worked in yet. `code` is written only when the answer is true.
  const RN5AWCandWord* best = nullptr;
  ForEachWord(build, [&](const RN5AWCandWord& word) {
    if (!best || word.finalScore > best->finalScore) best = &word;
  });
  if (!build.cmn->build.traceInput || !best || KindOf(*best) != kKindFixed || best->fromPieces) return false;
  *code = best->commandCode;
  return true;
}

// ---- What the words before say ----

bool IsLearnedByModel(const RN5AWCandWord& word) { return BaseKind(word) == kKindModel; }

bool TakesPart(const RN5AWListBuild& build, const RN5AWCandWord& word, uint8_t source) {
  const RN5AWLingCmnInfo* cmn = build.cmn;
  const uint32_t language = source == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage;
  const uint8_t kind = KindOf(word);
  if (word.wordIndex == 0 || IsTermPunctKind(kind) || kind == kKindAutoSpace) return false;
  // Words with source 3 aren't bound to one round: they take part where the database's current
  // language is that of the round.
  return word.langSource == source || (word.langSource == 3 && cmn->ldbLanguage == language);
}

// A word that was written just now is seldom the next one.
void HoldBackRepeated(const RN5AWListBuild& build, RN5AWCandWord* word) {
  const RN5AWLmState& lm = build.cmn->ldb.lm;
  // Begins at the place contextOrder - 1: a word of order 2 isn't compared with place 0. The loop
  // stops at the first hit, so a word that occurs twice in the context is held back once.
  const uint32_t first = word->contextOrder > 0 ? word->contextOrder - 1u : 0;
  for (uint32_t i = first; i < kLmContextWords; ++i) {
    if (lm.context[i].index != word->wordIndex) continue;
    for (float* score : {&word->traceScore, &word->finalScore}) *score = *score == 0 ? 1 : *score / 10;
    return;
  }
}

void ScoreInContext(const RN5AWListBuild& build, RN5AWCandWord* word, const RN5AWCandWord** prepared,
                    uint32_t language) {
  // Neither input nor context: a neutral 1, without asking the model.
  if (build.count == 0 && word->contextOrder == 0) {
    word->frequency = 1;
    return;
  }
  // Preparing a context is needed only when the prefix differs from that of the word prepared
  // last. `prepared` moves on only after success, so after a failure the next word tries again and
  // this one keeps its frequency.
  const bool sameContext = *prepared && (*prepared)->prefixLen == word->prefixLen &&
                           std::equal(word->symbols, word->symbols + word->prefixLen, (*prepared)->symbols);
  if (!sameContext) {
    RN5AWCandWord before = *word;
    before.wordLen = word->prefixLen;
    if (_RN5AWLmPrepareContext(build.ling, language, word->prefixLen ? &before : nullptr) != kRn5Ok) return;
    *prepared = word;
  }
  uint8_t order = 0;
  // Word indexes begin at 1 here and at 0 in the model; TakesPart has already turned away index 0.
  const float probability = LmWordProbability(build.ling, word->wordIndex - 1, word->frequency, &order);
  const float own = IsLearnedByModel(*word) ? word->frequency : 0;
  // With an own weight of 0.25, a learned word of frequency 0.4 and a probability of 0.2 gets 0.1
  // + 0.15 = 0.25. A word that isn't learned has no share of its own and gets 0.15.
  word->frequency = build.ownWeight * own + (1 - build.ownWeight) * probability;
  word->contextOrder = std::max(word->contextOrder, order);
  if (build.count == 0) HoldBackRepeated(build, word);
}

// The best frequency among unmarked words: the measure for words that the database can't judge.
float Reference(const RN5AWListBuild& build) {
  float reference = 0;
  ForEachWord(build, [&](const RN5AWCandWord& word) {
    // Swapped letters are the only edits allowed here; for a trace the edits don't matter.
    // Completions and words found through context are left out too, and 0 comes back if no word
    // remains.
    const bool plain = build.cmn->build.traceInput || word.matchStats.edits == word.matchStats.transpositions;
    if (word.wordIndex != 0 && word.complLen == 0 && word.contextOrder == 0 && plain) {
      reference = std::max(reference, word.frequency);
    }
  });
  return reference;
}

void ScoreOtherSources(const RN5AWListBuild& build, float reference) {
  ForEachWord(build, [&](RN5AWCandWord& word) {
    // Words with an index belong to the database and are left to ScoreInContext.
    if (word.wordIndex != 0) return;
    const uint8_t kind = BaseKind(word);
    const bool taught = kind == kKindUserSubstitution || (kind == kKindUser && word.userWordFlag);
    if (kind == kKindModel) {
      word.frequency *= build.ownWeight;
    } else if (reference != 0 && kind == kKindMaker) {
      word.frequency = reference;
    } else if (reference != 0 && taught) {
      // What lies above 2^30 counts as the word's own weight, otherwise 1. With a reference of 4,
      // a frequency of 2^30 + 256 becomes (256 + 4) / 10 = 26, and a lower one becomes 0.5.
      const float above = word.frequency > kTwoTo30 ? word.frequency - kTwoTo30 : 1;
      word.frequency = (above + reference) / 10;
    }
  });
}

// Returns the measure for the other words, 0 when there is nothing to go by.
float ScoreByContext(const RN5AWListBuild& build) {
  const RN5AWLingCmnInfo* cmn = build.cmn;
  if (!_RN5AWHasLanguageModel(cmn) && !build.contextModel) return 0;
  for (uint8_t source : {uint8_t{1}, uint8_t{2}}) {
    const uint32_t language = source == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage;
    // If a language can't be loaded, its words keep the frequencies they came with.
    if (language == 0 || _RN5AWLdbEnsureLanguage(build.ling, language) != kRn5Ok) continue;
    // Words without a prefix go first and those with one after them, so a prefix in between
    // doesn't force the plain context to be prepared again.
    for (bool withPrefix : {false, true}) {
      const RN5AWCandWord* prepared = nullptr;
      ForEachWord(build, [&](RN5AWCandWord& word) {
        if ((word.prefixLen != 0) != withPrefix || !TakesPart(build, word, source)) return;
        ScoreInContext(build, &word, &prepared, language);
      });
    }
  }
  return Reference(build);
}

}  // namespace

// The order matters: ScoreFinally reads the scaled match probabilities and the error scores that
// ScoreTracedPaths lowers, and the command test needs final scores. False means that the list was
// emptied and `code` holds the command.
bool ScoreList(RN5AWListBuild* build) {
  RN5AWLingCmnInfo* cmn = build->cmn;
  ScoreMatches(*build);
  if (cmn->build.traceInput) ScoreTracedPaths(*build);
  ScoreFinally(*build);
  // When the path could be searched, its score replaces the one from the errors altogether; when
  // not, the final score stays.
  if (cmn->build.traceInput && _RN5Vk_SearchTrace(build->ling)) {
    ForEachWord(*build, [](RN5AWCandWord& word) { word.finalScore = word.traceScore; });
  }
  if (IsCommand(*build, &build->code)) {
    _RN5AWSelLstClear(build->ling);
    cmn->build.defaultIndex = 0;
    return false;
  }
  const float reference = ScoreByContext(*build);
  if (RanksByScore(*cmn->selList)) ScoreOtherSources(*build, reference);
  ForEachWord(*build, [](RN5AWCandWord& word) { word.score = word.finalScore * word.frequency; });
  return true;
}
