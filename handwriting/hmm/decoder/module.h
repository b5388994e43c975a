// What is bound: the model, the search and its results.
#pragma once

#include "handwriting/hmm/decoder/instance.h"

struct HwrDecMod {
  HwrDecConfig config;
  HwrDecInst* inst;
  MemHeap* heap;
  HwrHmmSet hmmSet;
  HwrLexTree lexTree;
  HwrNGramLm nGramLm;
  HwrLmLookAhead lmLookAhead;
  HwrGaussTables gaussTables;
};

// Null while nothing is bound.
const HwrDecMod* BoundHWRDecMod();
