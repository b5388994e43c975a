// Where the tokens have been: word ends and letters, kept for as long as a token or a way to end the line leads to
// them.
#pragma once

#include "handwriting/hmm/decoder/instance.h"

// New records; null when there is no memory for them.
HwrWordLink* NewWordLink(HwrDecInst* inst, const HwrWordLink& link);
HwrLinkAlt* NewLinkAlt(HwrDecInst* inst, const HwrLinkAlt& alt);
HwrCharTrace* NewCharTrace(HwrDecInst* inst, const HwrCharTrace& trace);

// A letter that ends in this frame, or is broken off in it.
HwrCharTrace* EndLetter(HwrDecInst* inst, const HwrNodeInst* nodeInst, const HwrNodeState* state,
                        const HwrToken* token);

// The word end before `link` that has letters of its own. A word end within a written word has none: its letters went
// on with the token.
HwrWordLink* WrittenWord(const HwrDecInst* inst, HwrWordLink* link);

inline bool IsWordBoundary(const HwrCharTrace* trace) { return trace->hmm == kWordBoundary; }
// The letters from `trace` back, without the boundaries between the words that they make up.
inline const HwrCharTrace* Letter(const HwrCharTrace* trace) {
  while (trace && IsWordBoundary(trace)) trace = trace->prev;
  return trace;
}

// Ends a token's history in this frame, within a word if need be.
HwrWordLink* CloseOpenWord(HwrDecInst* inst, const HwrNodeInst* nodeInst, const HwrNodeState* state, HwrToken* token);
// Makes every token of the state a way to end the line; with the language model only those that it lets end here.
void RecordLineEnds(HwrDecInst* inst, const HwrNodeInst* nodeInst, const HwrNodeState* state, bool withLm);
// Of the frame's best letter; null without one.
const HwrNodeState* FindBestLiveState(const HwrDecInst* inst);
HwrToken* BestToken(const HwrNodeState* state);

// Frees what no token leads to any more.
void CollectDecGarbage(HwrDecInst* inst);
