#include "handwriting/hmm/decoder/stream.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "handwriting/hmm/decoder/history.h"
#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/tokens.h"

namespace {

void PropagateOnly(HwrDecInst* inst, HwrNodeInst* nodeInst) {
  PropagateFromNode(inst, nodeInst);
  nodeInst->best = kLogZero;
  nodeInst->states[0].count = 0;
}

// Puts the one token of a line, or of a new piece of it, into a node.
void PlaceToken(HwrNodeInst* nodeInst, float best, const HwrToken& token) {
  nodeInst->best = nodeInst->states[0].best = best;
  nodeInst->states[0].count = 1;
  nodeInst->states[0].tokens[0] = token;
}

// The nodes of the first letters of all words.
std::pair<int32_t, int32_t> FirstLetters(const HwrLexTree* tree) {
  const HwrNodeSuccessors successors = SuccessorsOf(tree, tree->wordStartNode);
  return std::minmax(successors[0], successors[successors.count - 1]);
}

void EmptyInnerStates(HwrNodeInst* nodeInst) {
  for (int32_t j = 1; j < nodeInst->hmm->states - 1; ++j) nodeInst->states[j].count = 0;
}

// The word end from which a line goes on that broke off within a word.
HwrWordLink* LastWordEnd(HwrDecInst* inst) {
  if (inst->lineEndHyps) {
    const HwrLinkAlt* best = inst->lineEndHyps;
    for (const HwrLinkAlt* end = best->next; end; end = end->next) {
      if (end->link->score > best->link->score) best = end;
    }
    return best->link;
  }
  if (const HwrNodeState* state = FindBestLiveState(inst)) {
    return CloseOpenWord(inst, inst->bestInst, state, BestToken(state));
  }
  HwrWordLink* last = inst->lastLineEndLink;
  return last && last->node == inst->config.lexTree->lineEndNode ? last->prev : last;
}

void RestartFrom(HwrDecInst* inst, HwrWordLink* link) {
  const int32_t wordStart = inst->config.lexTree->wordStartNode;
  inst->lastLineEndLink = link;  // the line may end here, too
  HwrNodeInst* nodeInst = inst->nodeInst[wordStart];
  if (!nodeInst) nodeInst = ActivateNode(inst, wordStart);
  if (!nodeInst) return;
  PlaceToken(nodeInst, link->score, {0, 0, link, nullptr});
  if (nodeInst->best > inst->threshold) PropagateOnly(inst, nodeInst);
}

// The word end at which the best reading of the line ends.
HwrWordLink* BestLineEnd(HwrDecInst* inst) {
  const HwrNodeInst* lineEnd = inst->nodeInst[inst->config.lexTree->lineEndNode];
  if (lineEnd && lineEnd->states[0].count > 0) return BestToken(&lineEnd->states[0])->link;
  const HwrNodeState* state = FindBestLiveState(inst);
  return state ? CloseOpenWord(inst, inst->bestInst, state, BestToken(state)) : inst->lastLineEndLink;
}

// One word end for all ways to end the line: the best one leads to it, the others are its alternatives.
HwrWordLink* JoinLineEnds(HwrDecInst* inst) {
  const HwrLexTree* tree = inst->config.lexTree;
  const HwrNodeInst* lineEnd = inst->nodeInst[tree->lineEndNode];
  if (inst->config.lineEndOnly && lineEnd && lineEnd->states[0].count > 0) return lineEnd->states[0].tokens[0].link;
  if (!inst->lineEndHyps && inst->config.forceLineEnd) {
    const HwrNodeState* state = FindBestLiveState(inst);
    RecordLineEnds(inst, inst->bestInst, state, true);
    if (!inst->lineEndHyps) RecordLineEnds(inst, inst->bestInst, state, false);
  }

  HwrLinkAlt** best = nullptr;
  float bestScore = kLogZero;
  for (HwrLinkAlt** end = &inst->lineEndHyps; *end; end = &(*end)->next) {
    if (!((*end)->score > bestScore)) continue;
    best = end;
    bestScore = (*end)->score;
  }
  if (!best) return nullptr;
  const HwrLinkAlt* chosen = *best;
  *best = chosen->next;
  for (HwrLinkAlt* other = inst->lineEndHyps; other; other = other->next) other->score -= chosen->score;

  HwrWordLink link{};
  link.prev = chosen->link;
  link.node = tree->lineEndNode;
  link.key = kHistoryLineEnd;
  link.segment = static_cast<uint16_t>(inst->segment);
  link.endFrame = static_cast<uint16_t>(inst->frame);
  link.score = chosen->score;
  link.lmPart = chosen->lmPart;
  link.alts = std::exchange(inst->lineEndHyps, nullptr);
  return NewWordLink(inst, link);
}

}  // namespace

int32_t StreamDecodeStart(HwrDecInst* inst) {
  if (!inst) return kDecodeRefused;
  ClearDecInst(inst);
  const HwrLexTree* tree = inst->config.lexTree;
  HwrNodeInst* root = ActivateNode(inst, tree->rootNode);
  if (!root) return kDecodeFailed;
  const float score = LmTransScore(inst, kHistoryLineStart, tree->words[tree->rootNode], tree->lowByte(tree->rootNode));
  PlaceToken(root, score, {0, score, nullptr, nullptr});
  ProcessWordEnd(inst, &root->states[0], tree->rootNode);
  PropagateFromNode(inst, root);
  // Every other word end in the list would be taken for one of the first frame.
  for (HwrNodeInst** place = &inst->wordEndNodes; *place; place = &(*place)->next) {
    if (*place != root) continue;
    *place = root->next;
    ReleaseNode(inst, root);
    break;
  }
  if (HwrNodeInst* wordStart = inst->nodeInst[tree->wordStartNode]) PropagateOnly(inst, wordStart);
  ++inst->segment;
  return inst->outOfMemory ? kDecodeFailed : 0;
}

int32_t StreamDecodeProcFeaBlk(HwrDecInst* inst, const float* frames, int32_t frameCount, const int16_t* bounds,
                               int32_t boundCount) {
  if (!inst || !frames || frameCount <= 0) return kDecodeRefused;
  inst->lineEndHyps = nullptr;
  inst->framesFed += frameCount;
  inst->bounds = bounds;
  inst->boundCount = bounds ? std::max(boundCount, 0) : 0;
  inst->boundTotal += inst->boundCount;
  inst->boundIdx = 0;
  inst->nextBoundFrame = 0;
  inst->lastBoundFrame = kNever;
  if (inst->boundCount > 0) {
    inst->nextBoundFrame = std::abs(int32_t{bounds[0]}) + 1;
    if (inst->boundCount < inst->boundTotal) ++inst->segment;
  }
  for (int32_t i = 0; i < frameCount; ++i) {
    int32_t offsets[kFrameFeatures];
    FeatIdx(inst->config.gaussTables, frames + i * kFrameFeatures, offsets, 1, kGaussians);
    TakeDensities(inst->config.gaussTables, offsets, &inst->densities);
    if (inst->config.stopFlag && __atomic_load_n(inst->config.stopFlag, __ATOMIC_RELAXED) == 1) return kDecodeStopped;
    if (const int32_t status = DecodeFrame(inst)) return status;
  }
  return 0;
}

void LineEndPruneWordSeperate(HwrDecInst* inst) {
  const auto [first, last] = FirstLetters(inst->config.lexTree);
  HwrNodeInst* saved = inst->bestInst;  // is needed once more when no letter has just begun
  HwrNodeInst* bestInst = nullptr;
  inst->bestScore = kLogZero;
  int32_t begun = 0;
  bool isSavedOutside = false;
  for (HwrNodeInst** place = &inst->hmmNodes; HwrNodeInst* nodeInst = *place;) {
    if (nodeInst->node < first || nodeInst->node > last) {
      *place = nodeInst->next;
      if (nodeInst == saved) {
        isSavedOutside = true;
      } else {
        ReleaseNode(inst, nodeInst);
      }
      continue;
    }
    const HwrNodeState& entry = nodeInst->states[0];
    begun += entry.count;
    if (nodeInst != saved) EmptyInnerStates(nodeInst);
    if (entry.count > 0 && entry.best > inst->bestScore) {
      inst->bestScore = entry.best;
      bestInst = nodeInst;
    }
    place = &nodeInst->next;
  }
  inst->threshold = inst->bestScore - inst->curBeam;

  if (begun == 0) {
    if (HwrWordLink* link = LastWordEnd(inst)) RestartFrom(inst, link);
  }
  if (isSavedOutside) {
    ReleaseNode(inst, saved);
  } else if (saved) {
    EmptyInnerStates(saved);
  }
  inst->bestInst = bestInst;
  CollectDecGarbage(inst);
}

int32_t StreamDecodeEnd(HwrDecInst* inst) {
  if (!inst) return kDecodeRefused;
  if (HwrWordLink* last = BestLineEnd(inst)) WriteWordEnds(inst, last, inst->config.resultContainer);
  if (inst->config.lattice) {
    if (HwrWordLink* last = JoinLineEnds(inst)) WriteLattice(inst, last, inst->config.lattice);
  }
  const bool isComplete = !inst->outOfMemory;
  ClearDecInst(inst);
  return isComplete ? 0 : kDecodeFailed;
}
