/*
 * Moves the decoder's partial readings through the lexicon tree and joins those that meet. A state
 * keeps `best` as an absolute score and its tokens' scores relative to it, so a transition costs
 * one addition. Token lists ascend by the node of their word link, which lets MergeTokens join two
 * in one pass; code that writes a list must keep that order. PropagateFromNode ends letters, then
 * merges the exit state into the successors, where the language model's part is exchanged.
 * ProcessWordEnd turns a state's tokens into one with a new word link.
 */
#include "handwriting/hmm/decoder/tokens.h"

#include <algorithm>
#include <limits>

#include "handwriting/hmm/decoder/history.h"
#include "handwriting/hmm/decoder/log_math.h"

namespace {

constexpr int kBins = 64;

// Keeps exactly as many of the `count` tokens as a state holds: the best ones, in their order.
int32_t KeepBestTokens(HwrToken* tokens, int32_t count, int32_t wanted, float floor, HwrToken* kept) {
  // A histogram finds the cut without a sort.
  const float width = static_cast<float>(double{floor} * 1.001 / kBins);
  // Bin 0 takes the best scores, higher bins the worse ones: a floor of -128 gives a width of
  // about -2.002, and a score of -5 falls into bin 2. Scores beyond the floor go into the last
  // bin. With a floor of 0 or more, one bin takes everything.
  const auto binOf = [width](const HwrToken& token) {
    return width < 0 ? std::min(static_cast<int>(token.score / width), kBins - 1) : 0;
  };
  int32_t inBin[kBins] = {};
  for (int32_t i = 0; i < count; ++i) ++inBin[binOf(tokens[i])];
  int last = 0;
  int32_t total = inBin[0];
  while (total < wanted && last < kBins - 1) total += inBin[++last];

  int32_t written = 0;
  // The bins up to `last` hold just what fits, so the bin number alone decides.
  if (total == wanted) {
    for (int32_t i = 0; i < count; ++i) {
      if (binOf(tokens[i]) <= last) kept[written++] = tokens[i];
    }
    return written;
  }

  // The last bin holds more than fits. The cut starts at its better edge and steps down to the
  // next score that occurs, which lets in at least one more token each round. This ends because
  // the caller has more than `wanted`.
  float cut = static_cast<float>(double{width} * last);
  const auto above = [&] {
    return static_cast<int32_t>(
        std::count_if(tokens, tokens + count, [cut](const HwrToken& t) { return t.score >= cut; }));
  };
  int32_t passing = above();
  while (passing < wanted) {
    float next = -std::numeric_limits<float>::infinity();
    for (int32_t i = 0; i < count; ++i) {
      if (tokens[i].score < cut) next = std::max(next, tokens[i].score);
    }
    cut = next;
    passing = above();
  }
  for (int32_t i = 0; i < count; ++i) {
    if (tokens[i].score < cut) continue;
    // Equal scores at the cut can let in too many, and then the earliest of them go. With room for
    // three, scores 0, -1, -2, -2 end with a cut of -2 and four passing; the first -2 is dropped,
    // the second kept.
    if (passing > wanted && tokens[i].score < cut + 0.00001) {
      --passing;
    } else {
      kept[written++] = tokens[i];
    }
  }
  return written;
}

// Gives the tokens of a state the values `valueOf` of the language model in place of the ones they have.
template <typename ValueOf>
void UpdateLmParts(HwrNodeState* state, float floor, ValueOf valueOf) {
  float best = -std::numeric_limits<float>::infinity();
  HwrToken* end = state->tokens + state->count;
  for (HwrToken* token = state->tokens; token != end; ++token) {
    // The score contains the old part, so that is taken out as the new one goes in: -3 with a part
    // of -2 and a new value of -5 becomes -6. A second run with the same value changes nothing,
    // which matters when a further predecessor reaches the node and the tokens already there are
    // gone over again.
    const float value = token->score < floor ? kLogZero : valueOf(token);
    token->score = token->score + value - token->lmPart;
    token->lmPart = value;
    // Written as a negation, the test catches NaN too. The token stays in the list, so the count
    // doesn't change here.
    if (!(token->score >= floor)) token->score = kLogZero;
    best = std::max(best, token->score);
  }
  if (best < floor) {
    state->count = 0;
    state->best = kLogZero;
    return;
  }
  // The best token becomes 0 again and `best` takes up the difference, which leaves the absolute
  // scores as they were.
  for (HwrToken* token = state->tokens; token != end; ++token) token->score -= best;
  state->best += best;
}

// A gap follows: the word is written, and its letters stay with its link.
void EndWrittenWords(HwrDecInst* inst, const HwrNodeState* state) {
  for (HwrToken* token = state->tokens; token != state->tokens + state->count; ++token) {
    // A copy, since other tokens may share the link. `prev` and `node` come along, so the copy
    // stands in for the old link and the order by node still holds.
    HwrWordLink word = *token->link;
    // GoOnWithLetters may have put a mark behind the last letter. The link takes the trace before
    // it.
    word.chars = token->chars && IsWordBoundary(token->chars) ? token->chars->prev : token->chars;
    if (word.chars) {
      word.endFrame = word.chars->endFrame;
      word.segment = word.chars->segment;
    }
    word.score = state->best + token->score;
    HwrWordLink* link = NewWordLink(inst, word);
    if (!link) return;
    token->link = link;
    token->chars = nullptr;
    // The next UpdateLmParts then subtracts nothing, and what the model gave for the finished word
    // stays in the score.
    token->lmPart = 0;
  }
}

void PropagateIntoNode(HwrDecInst* inst, const HwrNodeInst* source, const HwrNodeState* from, int32_t node) {
  const HwrDecConfig& config = inst->config;
  const HwrLexTree* tree = config.lexTree;
  HwrNodeInst* target = inst->nodeInst[node];
  if (!target) target = ActivateNode(inst, node);
  if (!target) return;
  if (node == tree->separatorNode) {
    // This changes the source's tokens, and what follows the node beside the gap gets them so.
    EndWrittenWords(inst, from);
    if (inst->frame == inst->framesFed && !config.lineEndOnly) RecordLineEnds(inst, source, from, true);
    if (inst->outOfMemory) return;
  }
  HwrNodeState* into = &target->states[0];
  MergeTokens(inst, from, into, 0, TokenMerge::kInto);
  if (into->count == 0) return;
  target->lowest = 0;

  // Token scores are relative, so the threshold is made relative as well: -50 with a best of -20
  // gives -30, which wins over a negBeam of -100.
  const float floor = std::max(config.negBeam, inst->threshold - into->best);
  // Nodes before firstLookAheadNode have a word, scored by each token's own history. The first
  // idCount nodes from there on give their tokens one shared value, and nodes beyond leave the
  // parts as they came.
  const int32_t ahead = node - tree->firstLookAheadNode;
  if (ahead < 0) {
    const int32_t word = tree->words[node];
    const uint8_t code = tree->lowByte(node);
    const bool isLineEnd = word == tree->words[tree->lineEndNode];
    UpdateLmParts(into, isLineEnd ? kLogZero : floor,
                  [&](const HwrToken* token) { return LmTransScore(inst, token->link->key, word, code); });
    inst->bestLmScore = std::max(inst->bestLmScore, into->best);
  } else if (ahead < config.lmLookAhead->idCount) {
    const float value = config.nGramLm->scores[config.lmLookAhead->codes[ahead]];
    UpdateLmParts(into, floor, [value](const HwrToken*) { return value; });
  }
  target->best = std::max(target->best, into->best);
}

// The word that ends in this frame, with its first way.
HwrWordLink* EndWord(HwrDecInst* inst, const HwrLinkAlt& way, int32_t node, bool isLineEnd) {
  const HwrDecConfig& config = inst->config;
  HwrWordLink link{};
  link.prev = way.link;
  link.chars = way.chars;
  link.node = node;
  // LmTransScore gets this key as the history of the next word. A unigram model has no use for
  // one, so its links share a key, apart from line ends.
  link.key = isLineEnd ? kHistoryLineEnd : IsUnigram(config.nGramLm) ? kHistoryNone : config.lexTree->words[node];
  link.segment = static_cast<uint16_t>(inst->segment);
  link.endFrame = static_cast<uint16_t>(inst->frame);
  link.score = way.score;
  link.lmPart = way.lmPart;
  return NewWordLink(inst, link);
}

// Another way to the same word end: the better one leads on, the other is remembered. False without memory for it.
bool AddWay(HwrDecInst* inst, HwrLinkAlt way, bool isBetter, HwrWordLink* link) {
  // After the swap `way` holds the beaten path, so the link carries the best one so far. Without a
  // lattice the beaten path is dropped.
  if (isBetter) {
    std::swap(way.link, link->prev);
    std::swap(way.chars, link->chars);
    std::swap(way.score, link->score);
    std::swap(way.lmPart, link->lmPart);
  }
  if (!inst->config.latticeWanted) return true;
  way.next = link->alts;
  HwrLinkAlt* alt = NewLinkAlt(inst, way);
  if (alt) link->alts = alt;
  return alt;
}

// The written word may go on: its letters do so with the token, behind a mark for the word that ends here.
void GoOnWithLetters(HwrDecInst* inst, HwrWordLink* link, HwrToken* token) {
  // With the part back in the token, a longer word replaces it instead of adding to it. The
  // letters move over and leave the link without any, until EndWrittenWords puts them on a new
  // one. Without memory for the mark they go on unmarked.
  token->lmPart = link->lmPart;
  std::swap(token->chars, link->chars);
  if (!token->chars) return;
  HwrCharTrace boundary = *token->chars;
  boundary.prev = token->chars;
  boundary.hmm = kWordBoundary;
  if (HwrCharTrace* marked = NewCharTrace(inst, boundary)) token->chars = marked;
}

}  // namespace

void MergeTokens(HwrDecInst* inst, const HwrNodeState* from, HwrNodeState* into, float transition, TokenMerge merge) {
  const int32_t most = inst->config.tokensPerState;
  const float passed = from->best + transition;
  const auto floorBelow = [inst, merge](float best) {
    return merge == TokenMerge::kOutOfLetter ? kLogDead : std::max(inst->config.negBeam, inst->threshold - best);
  };
  // Nothing to merge with: the order is kept, and the scores stay because only `best` takes the
  // transition. The count may still be 0 afterwards, though `best` is set.
  if (into->count == 0) {
    const float floor = floorBelow(from->best);
    into->count = static_cast<int32_t>(std::copy_if(from->tokens, from->tokens + from->count, into->tokens,
                                                    [floor](const HwrToken& t) { return t.score >= floor; }) -
                                       into->tokens);
    into->best = passed;
    return;
  }
  if (merge == TokenMerge::kInto && passed < inst->threshold) return;

  const float best = std::max(into->best, passed), floor = floorBelow(best);
  // Both lists move to the better base. With `passed` at -10 and into->best at -12, a token of -1
  // in `into` becomes -3, which is still -13 in all.
  const float shiftFrom = passed - best, shiftInto = into->best - best;
  // The buffer needs room for both lists together, as the cut to `most` comes later.
  HwrToken* merged = inst->mergeBuf;
  int32_t count = 0;
  const auto keep = [&](const HwrToken& token, float shift) {
    const float score = token.score + shift;
    if (score >= floor) merged[count++] = {score, token.lmPart, token.link, token.chars};
  };
  const HwrToken *a = from->tokens, *aEnd = a + from->count, *b = into->tokens, *bEnd = b + into->count;
  while (a != aEnd && b != bEnd) {
    const int32_t keyA = a->link->node, keyB = b->link->node;
    if (keyA < keyB) {
      keep(*a++, shiftFrom);
    } else if (keyB < keyA) {
      keep(*b++, shiftInto);
    } else {
      // The bases differ, so absolute scores are compared. On a tie the token already there stays.
      if (passed + a->score > into->best + b->score) {
        keep(*a, shiftFrom);
      } else {
        keep(*b, shiftInto);
      }
      ++a;
      ++b;
    }
  }
  while (a != aEnd) keep(*a++, shiftFrom);
  while (b != bEnd) keep(*b++, shiftInto);

  if (count <= most) {
    std::copy_n(merged, count, into->tokens);
  } else {
    count = KeepBestTokens(merged, count, most, floor, into->tokens);
  }
  into->count = count;
  into->best = best;
}

void PropagateFromNode(HwrDecInst* inst, HwrNodeInst* nodeInst) {
  const HwrNodeState* exit = nodeInst->exit();
  const HwrLexTree* tree = inst->config.lexTree;
  if (exit->count == 0 || exit->best < inst->threshold) return;
  // Letters are ended once, before the tokens are copied, so that the successors receive the new
  // trace.
  if (tree->isLetter(nodeInst->node) && inst->config.charTrace) {
    for (HwrToken* token = exit->tokens; token != exit->tokens + exit->count; ++token) {
      HwrCharTrace* letter = EndLetter(inst, nodeInst, exit, token);
      if (!letter) return;
      token->chars = letter;
    }
  }
  const HwrNodeSuccessors successors = SuccessorsOf(tree, nodeInst->node);
  for (int32_t i = 0; i < successors.count && !inst->outOfMemory; ++i) {
    PropagateIntoNode(inst, nodeInst, exit, successors[i]);
  }
}

void ProcessWordEnd(HwrDecInst* inst, HwrNodeState* state, int32_t node) {
  const HwrLexTree* tree = inst->config.lexTree;
  const bool isLineEnd = tree->words[node] == tree->words[tree->lineEndNode];
  const float floor = isLineEnd ? kLogZero : std::max(inst->config.negBeam, inst->wordEndThreshold - state->best);

  HwrWordLink* link = nullptr;
  float best = kLogZero;  // of the tokens, as their scores stand
  for (const HwrToken* token = state->tokens; token != state->tokens + state->count; ++token) {
    if (token->score < floor) continue;
    const HwrLinkAlt way{nullptr, token->link, token->chars, state->best + token->score, token->lmPart, nullptr, false};
    if (!link) {
      link = EndWord(inst, way, node, isLineEnd);
      if (!link) break;
      best = token->score;
    } else {
      if (!AddWay(inst, way, token->score > best, link)) break;
      best = std::max(best, token->score);
    }
  }
  // No token passed the floor, or there was no memory for the first link. If memory ends later,
  // the ways found so far stand.
  if (!link) {
    state->count = 0;
    state->best = kLogZero;
    return;
  }

  // The other ways are kept relative to the best. With state->best at -100 and tokens of -4 and
  // -1, the link starts at -104 and is swapped to -101, the other way ends at -3, and the state is
  // left at -101 with one token of 0.
  for (HwrLinkAlt* alt = link->alts; alt; alt = alt->next) alt->score -= link->score;
  state->tokens[0] = {0, 0, link, nullptr};
  state->count = 1;
  state->best += best;
  // Behind the root or a line end no word goes on, so the token keeps no letters and a part of 0.
  if (node != tree->rootNode && node != tree->lineEndNode) GoOnWithLetters(inst, link, &state->tokens[0]);
}
