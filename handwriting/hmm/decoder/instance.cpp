/*
 * Sets up the memory for the search of a line and hands out node records from it. CreateDecInst
 * makes the arrays and pools once, ClearDecInst returns them to the state in which a line begins,
 * and DestroyDecInst gives back the pools. In between, ActivateNode enters a node in its list and
 * in the nodeInst table; ReleaseNode takes it out of the table and returns its record.
 */
#include "handwriting/hmm/decoder/instance.h"

#include <algorithm>
#include <cstring>

#include "handwriting/hmm/decoder/log_math.h"

namespace {

constexpr size_t kLinksPerBlock = 10000;
constexpr size_t kAltsPerBlock = 30000;
constexpr size_t kCharsPerBlock = 30000;
constexpr int32_t kNodesPerBlock = 1000;
// Lets code that goes over a node's states treat other nodes like letters; their single state is
// the exit as well.
constexpr HwrHmm kNoLetter = {-1, 1, 0, nullptr, nullptr};

// A record is one block: the node, its states, then the tokens of all states. Six states of ten
// tokens need room for 60 tokens. ActivateNode lays the block out in the same order, so the two
// must change together.
size_t NodeInstSize(int32_t states, int32_t tokensPerState) {
  return sizeof(HwrNodeInst) +
         static_cast<size_t>(states) * (sizeof(HwrNodeState) + static_cast<size_t>(tokensPerState) * sizeof(HwrToken));
}

// Returns the head itself, not a copy, so that ActivateNode can put a node in front.
HwrNodeInst*& ListOf(HwrDecInst* inst, int32_t node) {
  const HwrLexTree* tree = inst->config.lexTree;
  return tree->isLetter(node) ? inst->hmmNodes : tree->isWordEnd(node) ? inst->wordEndNodes : inst->otherNodes;
}

}  // namespace

HwrDecInst* CreateDecInst(MemHeap* heap, const HwrDecConfig& config) {
  if (!config.lexTree || !config.hmmSet || !config.nGramLm || !config.lmLookAhead || !config.gaussTables ||
      !config.resultContainer || config.tokensPerState <= 0) {
    return nullptr;
  }
  HwrDecInst* inst = MemHeapRecords<HwrDecInst>(heap);
  if (!inst) return nullptr;
  inst->config = config;
  // Word ends never get a wider beam than the letters: 250 beside a beam of 200 becomes 200.
  inst->config.wordEndBeam = std::min(config.beam, config.wordEndBeam);
  inst->config.latticeWanted = config.lattice != nullptr;

  const int32_t tokens = config.tokensPerState, nodes = config.lexTree->nodeCount;
  using EmissionCache = std::remove_pointer_t<decltype(inst->emisCache)>;
  inst->nodeInst = MemHeapRecords<HwrNodeInst*>(heap, static_cast<size_t>(nodes));
  // Room for the tokens of two full states.
  inst->mergeBuf = MemHeapRecords<HwrToken>(heap, 2 * static_cast<size_t>(tokens));
  inst->emisCache = MemHeapRecords<EmissionCache>(heap, static_cast<size_t>(config.hmmSet->stateCount));
  if (!inst->nodeInst || !inst->mergeBuf || !inst->emisCache) return nullptr;

  // A node has one record at a time, so a tree of 300 nodes needs no blocks of 1000.
  const size_t nodesPerBlock = static_cast<size_t>(std::min(nodes, kNodesPerBlock));
  inst->linkPool = CreateMemPool(sizeof(HwrWordLink), kLinksPerBlock);
  inst->altPool = CreateMemPool(sizeof(HwrLinkAlt), kAltsPerBlock);
  inst->charPool = CreateMemPool(sizeof(HwrCharTrace), kCharsPerBlock);
  // Sized for the longest HMM, so that a returned record fits whichever letter comes next.
  inst->hmmInstPool = CreateMemPool(NodeInstSize(config.hmmSet->maxStates, tokens), nodesPerBlock);
  inst->oneStatePool = CreateMemPool(NodeInstSize(1, tokens), nodesPerBlock);
  if (!inst->linkPool || !inst->altPool || !inst->charPool || !inst->hmmInstPool || !inst->oneStatePool) {
    DestroyDecInst(inst);
    return nullptr;
  }
  ClearDecInst(inst);
  return inst;
}

void ClearDecInst(HwrDecInst* inst) {
  if (!inst) return;
  const HwrDecConfig& config = inst->config;
  // What isn't carried over from `inst` below becomes zero. A new member that owns memory has to
  // be copied here too, or its pointer is lost with the first clearing.
  HwrDecInst empty{};
  empty.config = config;
  empty.lastBoundFrame = kNever;
  empty.curBeam = config.beam;
  // In logarithms 0 means certainty, so the best scores can't begin at the zeros of the fresh
  // record.
  empty.threshold = empty.bestScore = empty.wordEndThreshold = empty.bestLmScore = kLogZero;

  empty.nodeInst = inst->nodeInst;
  empty.mergeBuf = inst->mergeBuf;
  empty.emisCache = inst->emisCache;
  std::fill_n(empty.nodeInst, config.lexTree->nodeCount, nullptr);
  // Frames count from 1, so a zeroed entry belongs to none of them and can't pass for a cached
  // score.
  std::memset(empty.emisCache, 0, static_cast<size_t>(config.hmmSet->stateCount) * sizeof *empty.emisCache);

  empty.linkPool = inst->linkPool;
  empty.altPool = inst->altPool;
  empty.charPool = inst->charPool;
  empty.hmmInstPool = inst->hmmInstPool;
  empty.oneStatePool = inst->oneStatePool;
  // This takes back all nodes, links and letters at once; pointers to them from the line before
  // are dead.
  for (MemPool* pool : {empty.linkPool, empty.altPool, empty.charPool, empty.hmmInstPool, empty.oneStatePool}) {
    ClearMemPool(pool);
  }
  *inst = empty;
}

void DestroyDecInst(HwrDecInst* inst) {
  if (!inst) return;
  for (MemPool* pool : {inst->linkPool, inst->altPool, inst->charPool, inst->hmmInstPool, inst->oneStatePool}) {
    DestroyMemPool(pool);
  }
}

// The node must not have a record yet, or the table would lose the older one while its list still
// held it. The record is fetched first, so a failure leaves list and table as they were.
HwrNodeInst* ActivateNode(HwrDecInst* inst, int32_t node) {
  const HwrDecConfig& config = inst->config;
  const bool isLetter = config.lexTree->isLetter(node);
  void* record = MemPoolAlloc(isLetter ? inst->hmmInstPool : inst->oneStatePool);
  if (!record) {
    inst->outOfMemory = true;
    return nullptr;
  }
  HwrNodeInst* nodeInst = static_cast<HwrNodeInst*>(record);
  HwrNodeState* states = reinterpret_cast<HwrNodeState*>(nodeInst + 1);
  HwrNodeInst*& list = ListOf(inst, node);
  const HwrHmm* hmm = isLetter ? GetHmmById(config.hmmSet, config.lexTree->lowByte(node)) : &kNoLetter;
  *nodeInst = {list, node, kLogZero, states, hmm, 0, 0};
  HwrToken* tokens = reinterpret_cast<HwrToken*>(states + hmm->states);
  // With ten tokens a state, those of state 2 begin at token 20. The tokens stay unset, as a count
  // of 0 tells that none is valid.
  for (int32_t i = 0; i < hmm->states; ++i) states[i] = {0, kLogZero, tokens + i * config.tokensPerState};
  list = nodeInst;
  inst->nodeInst[node] = nodeInst;
  return nodeInst;
}

void ReleaseNode(HwrDecInst* inst, HwrNodeInst* nodeInst) {
  // FindBestLiveState would otherwise read a record that has gone back to its pool.
  if (inst->bestInst == nodeInst) inst->bestInst = nullptr;
  inst->nodeInst[nodeInst->node] = nullptr;
  MemPoolFree(inst->config.lexTree->isLetter(nodeInst->node) ? inst->hmmInstPool : inst->oneStatePool, nodeInst);
}

// The two codes are joined into a place in the table of scores. The penalty is added, so it must
// be negative to make words dearer.
float LmTransScore(const HwrDecInst* inst, int32_t history, int32_t word, uint8_t code) {
  const HwrNGramLm* lm = inst->config.nGramLm;
  return lm->scores[AddCodes(lm, NGramTransProb(lm, history, word), code)] + inst->config.wordPenalty;
}
