// Moves tokens from state to state and from node to node, and turns them into word ends.
#pragma once

#include "handwriting/hmm/decoder/instance.h"

enum class TokenMerge {
  kOutOfLetter,  // every token counts, for the beam is tested afterwards
  kInto,
};

// Passes the tokens of one state into another, which keeps the best ones, one for each word end before them.
void MergeTokens(HwrDecInst* inst, const HwrNodeState* from, HwrNodeState* into, float transition, TokenMerge merge);
// Passes the tokens that leave a node into all that follow it.
void PropagateFromNode(HwrDecInst* inst, HwrNodeInst* nodeInst);
// Makes word links of the tokens in the one state of a word end's node. They become one token: all end the same word.
void ProcessWordEnd(HwrDecInst* inst, HwrNodeState* state, int32_t node);
