// The search state of one line: tokens in the tree of words, and the history that they leave.
//
// A token is one way to read the ink so far. Tokens stand in the states of the tree's nodes; a node has a record only
// while one of its states holds tokens. Where a token has been is told by two chains: the last word end, and the
// letters finished since then. Scores are natural logarithms.
//
// tokens.h moves the tokens, history.h keeps the chains, frame.h takes one step along the ink, stream.h begins and ends
// a line.
#pragma once

#include <cstdint>

#include "handwriting/hmm/decoder/gauss_tables.h"
#include "handwriting/hmm/decoder/lattice.h"
#include "handwriting/hmm/decoder/memory.h"
#include "handwriting/hmm/decoder/model.h"
#include "handwriting/hmm/decoder/results.h"

constexpr int32_t kNever = -10086;         // no boundary was passed yet
constexpr int32_t kWordBoundary = -10086;  // in place of a letter's HMM
constexpr int32_t kPseudoWord = -1;        // in place of a word end's node

// How the search weighs and what it gives up. The pointers lead into the bound model and to the results.
struct HwrDecConfig {
  const HwrLexTree* lexTree;
  const HwrHmmSet* hmmSet;
  const HwrNGramLm* nGramLm;
  const HwrLmLookAhead* lmLookAhead;
  const HwrGaussTables* gaussTables;
  HwrResultContainer* resultContainer;
  HwrLattice* lattice;  // may be null
  int32_t maxActive;    // letters; with more of them the beam becomes narrower
  float beam;           // the widest one; it grows by a tenth a frame
  float wordEndBeam;    // below the best word end
  float negBeam;
  int32_t maxCharSegments;  // that one letter may span
  int32_t exitLead;         // a letter may end so many frames before a boundary,
  int32_t exitLag;          // and so many behind it
  float beamStep;           // added to the offset of the beam every 32 frames
  float beamStepFloor;
  float predictMargin;  // a state so far below the predicted best score is given up at once
  int32_t tokensPerState;
  float wordPenalty;
  float acousticScale;
  float lmScale;
  bool latticeWanted;
  bool lineEndOnly;   // the line may end only where the model says so
  bool forceLineEnd;  // when it never did, it ends in the best state there is
  bool charTrace;     // remember where each letter ends
  int32_t languageId;
  const uint16_t* stopFlag;  // written by another thread
};

struct HwrCharTrace {  // a finished letter
  HwrCharTrace* prev;
  int32_t hmm;
  uint16_t segment, endFrame;
  float score;  // of the path, without what the language model adds ahead
  bool marked;
  HwrCharTrace* chainNext;
};

struct HwrLinkAlt;

struct HwrWordLink {  // a word end
  HwrWordLink* prev;
  HwrCharTrace* chars;  // the last letter first; null while they travel with the token, for the word goes on
  int32_t node;
  int32_t key;  // as which the language model remembers it
  uint16_t segment, endFrame;
  float score;
  float lmPart;
  bool marked;
  bool written;        // to the lattice
  int32_t nodeNumber;  // there; 0: none yet
  HwrWordLink* chainNext;
  HwrLinkAlt* alts;

  // The way back of a walk over all of a line's history, which may be longer than a stack is deep.
  HwrWordLink* walkBack;
  HwrLinkAlt* walkAlt;
};

struct HwrLinkAlt {  // another way to the same word end, or a way to end the line
  HwrLinkAlt* next;
  HwrWordLink* link;
  HwrCharTrace* chars;
  float score;  // of another way: relative to the word end's
  float lmPart;
  HwrLinkAlt* chainNext;
  bool marked;
};

struct HwrToken {
  float score;   // below the best one of its state
  float lmPart;  // what the language model has added so far
  HwrWordLink* link;
  HwrCharTrace* chars;  // since that word end
};

struct HwrNodeState {
  int32_t count;  // 0: what else stands here means nothing
  float best;
  HwrToken* tokens;  // in the order of their word ends' nodes, one for each
};

// A node with tokens. Letters have the states of their HMM, other nodes one.
struct HwrNodeInst {
  HwrNodeInst* next;
  int32_t node;
  float best;
  HwrNodeState* states;
  const HwrHmm* hmm;
  int32_t lowest, highest;  // of the states before the exit that may hold tokens

  HwrNodeState* exit() const { return &states[hmm->states - 1]; }
};

struct HwrDecInst {
  HwrDecConfig config;

  int32_t framesFed;
  int32_t frame;  // from 1
  HwrFrameDensities densities;

  // Where a letter may end.
  const int16_t* bounds;  // of the current piece of the line
  int32_t boundCount;
  int32_t boundTotal;  // of all pieces so far
  int32_t boundIdx;
  int32_t segment;
  int32_t nextBoundFrame, lastBoundFrame;
  int32_t oldestSegment;  // in which a letter that goes on may have begun

  float curBeam, beamOffset;
  float bestScore, threshold;
  HwrNodeInst* bestInst;
  float bestLmScore, wordEndThreshold;  // of word ends, with the language model
  float predictedThreshold;

  HwrNodeInst* otherNodes;
  HwrNodeInst* hmmNodes;
  HwrNodeInst* wordEndNodes;
  HwrNodeInst** nodeInst;  // for each node of the tree, or null
  HwrToken* mergeBuf;
  struct {
    int32_t frame;
    float score;
  } * emisCache;  // for each shared state

  MemPool *linkPool, *altPool, *charPool, *hmmInstPool, *oneStatePool;
  HwrWordLink* linkChain;
  HwrLinkAlt* altChain;
  HwrCharTrace* charChain;
  bool outOfMemory;  // a record is missing: the line can't go on

  HwrLinkAlt* lineEndHyps;
  HwrWordLink* lastLineEndLink;
};

// Null when a part of the model or the results is missing, or memory. The instance lies in `heap`, its pools don't.
HwrDecInst* CreateDecInst(MemHeap* heap, const HwrDecConfig& config);
void ClearDecInst(HwrDecInst* inst);
void DestroyDecInst(HwrDecInst* inst);

// The instance of a node in `nodeInst`; null when there is no memory for it.
HwrNodeInst* ActivateNode(HwrDecInst* inst, int32_t node);
// The caller takes it from its list.
void ReleaseNode(HwrDecInst* inst, HwrNodeInst* nodeInst);

// What the language model says of `word` behind `history`, together with a code of its look-ahead.
float LmTransScore(const HwrDecInst* inst, int32_t history, int32_t word, uint8_t code);
