/*
 * Takes the search one frame further. DecodeFrame first moves the tokens inside each living letter
 * and adds the frame's score, which gives a new best score and from it the threshold. Only near a
 * boundary of the ink does it go on: letters hand tokens to their followers, words end, and new
 * words begin. Then the beam is fitted to the crowd and boundaries that were reached are passed.
 * The steps share the best score, the threshold and the node lists of the instance, so their order
 * matters.
 */
#include "handwriting/hmm/decoder/frame.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/decoder/history.h"
#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/tokens.h"

namespace {

constexpr int32_t kFramesPerBeamStep = 32;
constexpr int32_t kFramesPerCollection = 100;
constexpr int kBeamBins = 128;

// Letters may share a state, and the prediction asks for scores that the step needs again. Each is
// therefore worked out once a frame, and the frame number in the cache tells whether it is still
// good.
float StateEmissionScore(HwrDecInst* inst, int32_t state) {
  auto& cached = inst->emisCache[state];
  if (cached.frame != inst->frame) {
    const int32_t score = TableScore(inst->config.gaussTables, inst->densities, state);
    cached = {inst->frame, static_cast<float>(score) * inst->config.acousticScale};
  }
  return cached.score;
}

// Nothing is pruned away that is as good as the best: the beam and its offset may cancel out.
void SetThreshold(HwrDecInst* inst) {
  // With a best of -100, a beam of 95 and an offset of -3, the threshold is -192: a negative
  // offset narrows the beam.
  inst->threshold = std::min(inst->bestScore - inst->curBeam - inst->beamOffset, inst->bestScore);
}

void SetBest(HwrDecInst* inst, float score, HwrNodeInst* nodeInst) {
  inst->bestScore = score;
  inst->bestInst = nodeInst;
}

// The best score that the best letter of the last frame will have in this one.
float PredictBestInstScore(HwrDecInst* inst) {
  const HwrNodeInst* nodeInst = inst->bestInst;
  const HwrHmm& hmm = *nodeInst->hmm;
  float best = kLogZero, before[UINT8_MAX];
  const auto scoreOf = [](const HwrNodeState& state) { return state.count > 0 ? state.best : kLogZero; };
  std::transform(nodeInst->states, nodeInst->states + hmm.states - 1, before, scoreOf);
  // Repeats the step of StepThroughLetter on a copy of the best scores, staying or entering from
  // the left, without touching a token.
  for (int32_t j = hmm.states - 2; j >= 1; --j) {
    const float score = std::max(before[j] + hmm.stay(j), before[j - 1] + hmm.enter(j));
    if (score > kLogDead) best = std::max(best, score + StateEmissionScore(inst, hmm.stateIds[j]));
  }
  return best;
}

// Lets the tokens of a letter pass from state to state, the last state first, and adds what the frame says.
void StepThroughLetter(HwrDecInst* inst, HwrNodeInst* nodeInst) {
  const HwrHmm& hmm = *nodeInst->hmm;
  HwrNodeState* states = nodeInst->states;
  const int32_t last = hmm.states - 2;  // that emits
  // Going from right to left, a state passes on its old tokens before it takes in those of its
  // left neighbour, so no token moves more than one state a frame.
  for (int32_t j = nodeInst->highest; j >= nodeInst->lowest; --j) {
    if (states[j].count == 0) continue;
    // The threshold is still that of the last frame here.
    if (states[j].best < inst->threshold) {
      states[j].count = 0;
      continue;
    }
    if (j < last) MergeTokens(inst, &states[j], &states[j + 1], hmm.enter(j + 1), TokenMerge::kInto);
    // The cost of staying is added after the merge, or the tokens that move on would carry it too.
    // The entry state 0 has no staying.
    if (j > 0) states[j].best += hmm.stay(j);
  }
  nodeInst->best = kLogZero;
  // Tokens moved at most one state to the right, so only this range can be filled: with lowest 0,
  // highest 2 and last 3 it is 1 to 3.
  const int32_t from = std::max(nodeInst->lowest, 1), to = std::min(nodeInst->highest + 1, last);
  // This is an empty range, which the loop widens to the states that survive.
  nodeInst->lowest = last;
  nodeInst->highest = 0;
  for (int32_t j = from; j <= to; ++j) {
    if (states[j].count == 0) continue;
    states[j].best += StateEmissionScore(inst, hmm.stateIds[j]);
    // A state that raises the letter's best is kept even below the predicted threshold; the others
    // must reach it.
    if (states[j].best > nodeInst->best) {
      nodeInst->best = states[j].best;
    } else if (states[j].best < inst->predictedThreshold) {
      states[j].count = 0;
      continue;
    }
    nodeInst->lowest = std::min(nodeInst->lowest, j);
    nodeInst->highest = j;
  }
  // The entry has handed its tokens to state 1, and the exit is filled anew when the letter is
  // left.
  states[0].count = states[last + 1].count = 0;
}

void LeaveLetter(HwrDecInst* inst, HwrNodeInst* nodeInst) {
  const HwrHmm& hmm = *nodeInst->hmm;
  const int32_t last = hmm.states - 2;
  // Marks this small are often written with fewer points than the letter has states.
  const bool mayLeaveEarly = hmm.code == u'\'' || hmm.code == u',';
  // With 5 states the last that emits is 3: most letters leave from 3 only, these two marks from
  // 3, 2 or 1, but not from the entry.
  for (int32_t j = last; j >= std::max(1, mayLeaveEarly ? last - 2 : last); --j) {
    if (nodeInst->states[j].count == 0) continue;
    MergeTokens(inst, &nodeInst->states[j], nodeInst->exit(), hmm.leave(), TokenMerge::kOutOfLetter);
  }
}

// Takes every letter one frame on; returns how many live.
int32_t StepLetters(HwrDecInst* inst, bool mayLeave) {
  // Counts before the beam is applied, since the new threshold isn't known until every letter has
  // been stepped.
  int32_t living = 0;
  for (HwrNodeInst** place = &inst->hmmNodes; HwrNodeInst* nodeInst = *place;) {
    StepThroughLetter(inst, nodeInst);
    if (nodeInst->best > inst->bestScore) SetBest(inst, nodeInst->best, nodeInst);
    if (mayLeave) LeaveLetter(inst, nodeInst);
    if (nodeInst->best >= kLogDead) {
      ++living;
      place = &nodeInst->next;
    } else {
      *place = nodeInst->next;
      ReleaseNode(inst, nodeInst);
    }
  }
  return living;
}

void PropagateLetters(HwrDecInst* inst) {
  // Letters that begin meanwhile stand before the others and wait for the next frame.
  HwrNodeInst* letters = inst->hmmNodes;
  // Taking the old letters off the list keeps the loop below from running into those that
  // PropagateFromNode begins.
  inst->hmmNodes = nullptr;
  HwrNodeInst** end = &letters;
  while (HwrNodeInst* nodeInst = *end) {
    if (nodeInst->best < inst->threshold) {
      *end = nodeInst->next;
      ReleaseNode(inst, nodeInst);
    } else {
      PropagateFromNode(inst, nodeInst);
      end = &nodeInst->next;
    }
  }
  HwrNodeInst** begun = &inst->hmmNodes;
  while (*begun) begun = &(*begun)->next;
  *begun = letters;
}

void EndWords(HwrDecInst* inst) {
  const int32_t lineEnd = inst->config.lexTree->lineEndNode;
  HwrNodeInst* next;
  for (HwrNodeInst* nodeInst = inst->wordEndNodes; nodeInst; nodeInst = next) {
    // Read first, because the node is released at the end of the round.
    next = nodeInst->next;
    if (nodeInst->node == lineEnd) continue;  // its turn comes when all words have ended
    if (nodeInst->best > inst->wordEndThreshold) {
      ProcessWordEnd(inst, &nodeInst->states[0], nodeInst->node);
      // ProcessWordEnd can change the score, and the node must show the new one before its tokens
      // move on.
      nodeInst->best = nodeInst->states[0].best;
      PropagateFromNode(inst, nodeInst);
    }
    ReleaseNode(inst, nodeInst);
  }
  inst->wordEndNodes = nullptr;
}

// Unlike a word end, the node isn't released, only emptied, so that later frames can fill it
// again.
void PropagateAndEmpty(HwrDecInst* inst, HwrNodeInst* nodeInst) {
  if (nodeInst->best > inst->threshold) PropagateFromNode(inst, nodeInst);
  nodeInst->best = kLogZero;
  nodeInst->states[0].count = 0;
}

// Takes the tokens through word ends and gaps to the first letters of the next words.
void PropagateWords(HwrDecInst* inst) {
  const HwrLexTree* tree = inst->config.lexTree;
  // A word end must keep up both with the best language model score and with the letters; the
  // stricter limit counts.
  inst->wordEndThreshold = std::max(inst->bestLmScore - inst->config.wordEndBeam, inst->threshold);
  EndWords(inst);
  if (HwrNodeInst* separator = inst->nodeInst[tree->separatorNode]) PropagateAndEmpty(inst, separator);

  if (HwrNodeInst* lineEnd = inst->nodeInst[tree->lineEndNode]) {
    HwrNodeState* state = &lineEnd->states[0];
    ProcessWordEnd(inst, state, tree->lineEndNode);
    lineEnd->best = state->best;
    if (state->count > 0) inst->lastLineEndLink = state->tokens[0].link;
  }

  if (HwrNodeInst* wordStart = inst->nodeInst[tree->wordStartNode]) {
    const float bestScore = inst->bestScore, threshold = inst->threshold;
    if (inst->frame == inst->framesFed) {
      // The next piece of the line begins with a new word, however good the letters are that go on.
      inst->bestScore = wordStart->best;
      SetThreshold(inst);
    }
    PropagateAndEmpty(inst, wordStart);
    inst->bestScore = bestScore;
    inst->threshold = threshold;
  }
}

// Sorts the letters by their distance from the best into 128 bins across the beam, and cuts the
// beam where maxActive is reached. With a beam of 96 a bin is 0.75 wide; if the sum reaches 3000
// in bin 40, the new beam is 30.
void AdaptBeam(HwrDecInst* inst) {
  const float width = inst->curBeam / kBeamBins;
  const int32_t most = inst->config.maxActive;
  int32_t inBin[kBeamBins] = {}, counted = 0;
  for (const HwrNodeInst* nodeInst = inst->hmmNodes; nodeInst; nodeInst = nodeInst->next) {
    if (!(nodeInst->best > kLogDead)) continue;
    const float bin = (inst->bestScore - nodeInst->best) / width;
    if (!(bin < kBeamBins)) continue;
    // A letter above the best score would get a negative bin and is counted in the first.
    ++inBin[static_cast<int>(std::max(bin, 0.0f))];
    ++counted;
  }
  if (counted <= most) {
    // When few enough lie within the beam it widens by a tenth, up to the preset's width.
    inst->curBeam = std::min(inst->curBeam * 1.1f, inst->config.beam);
    return;
  }
  int bins = 0;
  // Ends within the bins, because more than `most` letters were counted in them.
  for (int32_t total = inBin[0]; total < most;) total += inBin[++bins];
  inst->curBeam = static_cast<float>(std::max(bins, 1)) * width;  // never down to nothing
}

// Gives up tokens whose letter began before the oldest segment.
void EndLongLetters(HwrDecInst* inst) {
  SetBest(inst, kLogZero, nullptr);
  for (HwrNodeInst** place = &inst->hmmNodes; HwrNodeInst* nodeInst = *place;) {
    nodeInst->best = kLogZero;
    for (int32_t j = 0; j < nodeInst->hmm->states - 1; ++j) {
      HwrNodeState& state = nodeInst->states[j];
      if (state.count == 0) continue;
      float best = kLogZero;
      HwrToken* end = state.tokens + state.count;
      for (HwrToken* token = state.tokens; token != end; ++token) {
        // The letter began where the one before it in the word ended or, when there is none, where
        // the last word did.
        const uint16_t begun = token->chars ? token->chars->segment : token->link->segment;
        if (static_cast<int16_t>(begun) < inst->oldestSegment) token->score = kLogZero;
        best = std::max(best, token->score);
      }
      if (best < kLogDead) {
        state.count = 0;
        continue;
      }
      // Token scores are relative to the state's best. If the token at 0 is given up and the next
      // has -3, the state goes from -200 to -203 and that token to 0.
      for (HwrToken* token = state.tokens; token != end; ++token) token->score -= best;
      state.best += best;
      nodeInst->best = std::max(nodeInst->best, state.best);
    }
    if (nodeInst->best < kLogDead) {
      *place = nodeInst->next;
      ReleaseNode(inst, nodeInst);
      continue;
    }
    if (nodeInst->best > inst->bestScore) SetBest(inst, nodeInst->best, nodeInst);
    place = &nodeInst->next;
  }
}

void PassBoundaries(HwrDecInst* inst) {
  const auto isPassed = [inst] { return inst->boundIdx + 1 < inst->boundCount && inst->frame >= inst->nextBoundFrame; };
  if (!isPassed()) return;
  if (inst->segment >= inst->config.maxCharSegments) {
    // In segment 20 with a limit of 16 the oldest is 5, so a letter can cover segments 5 to 20.
    // This is done once, before the boundaries are passed.
    inst->oldestSegment = inst->segment - inst->config.maxCharSegments + 1;
    EndLongLetters(inst);
  }
  do {  // a stroke of one point has the same boundary twice
    ++inst->segment;
    inst->lastBoundFrame = inst->nextBoundFrame;
    // The sign only marks a boundary within a stroke: 12 and -12 both give frame 13.
    inst->nextBoundFrame = std::abs(int32_t{inst->bounds[++inst->boundIdx]}) + 1;
  } while (isPassed());
}

}  // namespace

int32_t DecodeFrame(HwrDecInst* inst) {
  const HwrDecConfig& config = inst->config;
  ++inst->frame;
  if (inst->frame % kFramesPerBeamStep == 0) {
    inst->beamOffset = std::max(inst->beamOffset + config.beamStep, config.beamStepFloor);
  }
  // Must come before the best letter is reset, and before any node is released. A margin of
  // kLogZero puts the threshold so low that the prediction drops nothing.
  inst->predictedThreshold =
      inst->bestInst ? PredictBestInstScore(inst) - inst->curBeam - inst->beamOffset + config.predictMargin : kLogZero;
  SetBest(inst, kLogZero, nullptr);
  inst->bestLmScore = kLogZero;
  if (inst->frame % kFramesPerCollection == 0) CollectDecGarbage(inst);

  // With a lead of 1 and a lag of 0, a next boundary at frame 13 lets letters end in frames 12 and
  // 13. Ink without boundaries lets them end anywhere.
  const bool mayLeave = inst->boundTotal == 0 || inst->nextBoundFrame - inst->frame <= config.exitLead ||
                        inst->frame - inst->lastBoundFrame <= config.exitLag;
  const int32_t living = StepLetters(inst, mayLeave);
  SetThreshold(inst);

  if (HwrNodeInst* lineEnd = inst->nodeInst[config.lexTree->lineEndNode]) {
    // The line end left by an earlier frame may be the only node in the list; anything beside it
    // is an error.
    if (inst->wordEndNodes && (inst->wordEndNodes != lineEnd || lineEnd->next)) return kDecodeFailed;
    inst->wordEndNodes = nullptr;
    ReleaseNode(inst, lineEnd);
  }
  // Between boundaries tokens stay in their letters, and the threshold just set prunes their
  // states in the next frame.
  if (!mayLeave) return 0;

  PropagateLetters(inst);
  PropagateWords(inst);
  if (inst->outOfMemory) return kDecodeFailed;
  if (config.maxActive > 0 && living > config.maxActive) AdaptBeam(inst);
  PassBoundaries(inst);
  // Both the beam and the best score may have changed since the threshold was last set.
  SetThreshold(inst);
  return 0;
}
