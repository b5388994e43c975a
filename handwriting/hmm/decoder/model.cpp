/*
 * Lays head structs over the model image, checks its sections and fills the decoder's structures,
 * whose tables mostly stay in the image, so the image must outlive them. Each loader cuts out its
 * section by the size in front. The tree's loader needs the letters loaded before it, and
 * KnowsWordsOf needs both the tree and the language model. Afterwards SuccessorsOf and
 * NGramTransProb answer the search's lookups; they test no bounds but rely on what loading has
 * checked.
 */
#include "handwriting/hmm/decoder/model.h"

#include <algorithm>

namespace {

constexpr uint32_t kMostStateIds = 65536;

struct HmmSetHead {
  Le32 size, unread, stateCount, stateTable, hmmCount, hmmTable, maxStates;
};
struct LexTreeHead {
  Le32 size, rootNode, lineEndNode, wordStartNode, separatorNode, nodeCount, nodes, successors, firstLookAheadNode,
      words;
};
struct NGramHead {
  Le32 size, firstWord, unread, historyCount, histories, successorCount, successors, successorCodes, vocabularySize,
      wordCodes;
  Le32 scores[256];
  Le32 unreadToo;
  uint8_t zeroCode;
};
struct LookAheadHead {
  Le32 size, nodeCount, nodes, entryCount, entries, idCount, codes;
};
struct HmmHead {
  uint8_t unread[3];
  uint8_t states;
  Le16 code;
  Le16 stateIdCount;
};

// The section at the start of `sections`; empty when it isn't all there.
Bytes SectionOf(Bytes sections) { return sections.part(0, sections.le32(0)); }

// Reads the letter at `at`. False when its states and transitions aren't all there.
bool ReadHmm(Bytes section, size_t at, int32_t stateCount, HwrHmm* hmm) {
  const HmmHead* head = section.as<HmmHead>(at);
  if (!head || head->states < 3) return false;
  const int states = head->states, listed = head->stateIdCount;
  const size_t idsAt = at + sizeof(HmmHead), transitionsAt = idsAt + 2 * static_cast<size_t>(listed) + 4;
  const Le16* ids = section.all<Le16>(idsAt, static_cast<size_t>(listed));
  // Two floats for each state that emits and one for the way out: a letter of 5 states has 2 * 3 +
  // 1 = 7.
  const Le32* transitions = section.all<Le32>(transitionsAt, 2 * static_cast<size_t>(states - 2) + 1);
  // Ids are indexed by state, so 5 states need at least 4 listed. Id 0 belongs to a state that
  // emits nothing and isn't checked.
  if (listed < states - 1 || !ids || !transitions) return false;
  for (int state = 1; state < states - 1; ++state) {
    if (ids[state] >= stateCount) return false;
  }
  hmm->states = states;
  hmm->code = head->code;
  hmm->stateIds = ids;
  hmm->transitions = transitions->raw;
  return true;
}

bool IsSuccessorAllowed(const HwrLexTree* tree, int32_t from, uint32_t to) {
  if (to >= static_cast<uint32_t>(tree->nodeCount)) return false;
  // Only letters lead to word ends, else a frame would have to go through several.
  const int32_t node = static_cast<int32_t>(to);
  return tree->isLetter(from) || !tree->isWordEnd(node) || node == tree->lineEndNode;
}

}  // namespace

uint32_t LoadHmmSetApkBin(Bytes sections, MemHeap* heap, HwrHmmSet* set) {
  const Bytes section = SectionOf(sections);
  const HmmSetHead* head = section.as<HmmSetHead>();
  // The table must lie in the section before memory is taken for that many letters, so a damaged
  // count can't ask for more than the image could hold.
  const Le32* offsets = head ? section.all<Le32>(head->hmmTable, head->hmmCount) : nullptr;
  if (!offsets) return 0;
  // The search keeps something for each state, so no more of them count than ids can name.
  *set = {static_cast<int32_t>(std::min<uint32_t>(head->stateCount, kMostStateIds)),
          static_cast<int32_t>(head->hmmCount), 0, MemHeapRecords<HwrHmm>(heap, head->hmmCount)};
  if (!set->hmms) return 0;
  for (int32_t id = 0; id < set->hmmCount; ++id) {
    HwrHmm* hmm = &set->hmms[id];
    hmm->id = id;
    if (!ReadHmm(section, offsets[id], set->stateCount, hmm)) return 0;
    set->maxStates = std::max(set->maxStates, hmm->states);
  }
  return static_cast<uint32_t>(set->maxStates) <= head->maxStates ? uint32_t{head->size} : 0;
}

uint32_t LoadLexTreeApkBin(Bytes sections, const HwrHmmSet* set, HwrLexTree* tree) {
  const Bytes section = SectionOf(sections);
  const LexTreeHead* head = section.as<LexTreeHead>();
  if (!head) return 0;
  const uint32_t count = head->nodeCount;
  const Le32* nodes = section.all<Le32>(head->nodes, count);
  const Le16* words = section.all<Le16>(head->words, count);
  if (!nodes || !words || head->successors > section.size()) return 0;
  // Node classes are told apart by number alone, so their borders must be in order and inside the
  // tree.
  if (head->wordStartNode >= head->separatorNode || head->separatorNode >= count) return 0;
  if (head->rootNode >= head->wordStartNode || head->lineEndNode >= head->wordStartNode) return 0;
  const Bytes successors = section.from(head->successors);
  *tree = {static_cast<int32_t>(head->rootNode),
           static_cast<int32_t>(head->lineEndNode),
           static_cast<int32_t>(head->wordStartNode),
           static_cast<int32_t>(head->separatorNode),
           static_cast<int32_t>(count),
           static_cast<int32_t>(std::min<uint32_t>(head->firstLookAheadNode, count)),
           nodes,
           reinterpret_cast<const Le32*>(successors.data()),
           words};
  for (int32_t node = 0; node < tree->nodeCount; ++node) {
    const uint32_t entry = nodes[node];
    if (tree->isLetter(node) && (entry & 0xFF) >= static_cast<uint32_t>(set->hmmCount)) return 0;
    // Bit 8 says that the upper 23 bits are the one successor; otherwise they count steps of 4
    // bytes to a list. So 0xF03 is low byte 3 with successor 7, and 0xE03 the same byte with a
    // list 28 bytes into the successors.
    if (entry & 0x100) {
      // The search looks for the first letters in the word start's list.
      if (node == tree->wordStartNode || !IsSuccessorAllowed(tree, node, entry >> 9)) return 0;
      continue;
    }
    const size_t at = size_t{4} * (entry >> 9);
    if (!successors.has(at, 4)) return 0;
    // A list's first word holds its first successor in the low 24 bits and its length in the top
    // 8.
    const uint32_t length = successors.u8(at + 3);
    if (length == 0) {
      if (node == tree->wordStartNode) return 0;
      continue;
    }
    const Le32* others = successors.all<Le32>(at + 4, length - 1);
    if (!others || !IsSuccessorAllowed(tree, node, successors.le24(at))) return 0;
    for (uint32_t i = 0; i + 1 < length; ++i) {
      if (!IsSuccessorAllowed(tree, node, others[i])) return 0;
    }
  }
  return head->size;
}

uint32_t LoadNGramApkBin(Bytes sections, HwrNGramLm* lm) {
  const Bytes section = SectionOf(sections);
  const NGramHead* head = section.as<NGramHead>();
  if (!head) return 0;
  const int32_t vocabularySize = static_cast<int32_t>(head->vocabularySize);
  const uint8_t* wordCodes = vocabularySize > 0 && vocabularySize < kVocabularyLimit
                                 ? section.part(head->wordCodes, static_cast<size_t>(vocabularySize)).data()
                                 : nullptr;
  if (!wordCodes) return 0;
  *lm = {
      static_cast<int32_t>(head->firstWord), vocabularySize, nullptr, nullptr, nullptr, wordCodes, head->zeroCode, {}};
  for (int i = 0; i < 256; ++i) {
    const uint32_t bits = head->scores[i];
    std::memcpy(&lm->scores[i], &bits, sizeof bits);
  }

  const int32_t historyCount = static_cast<int32_t>(head->historyCount);
  // A section without histories is still good: the pointer stays null, which makes IsUnigram true.
  if (historyCount <= 0 || static_cast<int32_t>(head->histories) < 0) return head->size;
  const uint32_t successorCount = std::max(0, static_cast<int32_t>(head->successorCount));
  lm->histories = section.all<HwrHistory>(head->histories, static_cast<size_t>(historyCount));
  lm->successors = section.all<Le16>(head->successors, successorCount);
  lm->successorCodes = section.part(head->successorCodes, successorCount).data();
  // A word's id is also the index of its history, so the table must reach at least as far as the
  // vocabulary.
  if (historyCount < vocabularySize || !lm->histories) return 0;
  for (int32_t word = 0; word < vocabularySize; ++word) {
    const HwrHistory& history = lm->histories[word];
    const uint32_t first = history.firstSuccessor, count = history.successorCount;
    if (static_cast<int32_t>(first) < 0 || count == 0) continue;
    // Testing count first keeps the subtraction from wrapping: of 100 successors, a word with 30
    // may start at 70 at the latest.
    if (!lm->successors || !lm->successorCodes || count > successorCount || first > successorCount - count) return 0;
  }
  return head->size;
}

uint32_t LoadLMlaNGramApkBin(Bytes sections, HwrLmLookAhead* lookAhead) {
  const Bytes section = SectionOf(sections);
  const LookAheadHead* head = section.as<LookAheadHead>();
  if (!head || static_cast<int32_t>(head->idCount) < 0 || !section.has(head->codes, head->idCount)) return 0;
  *lookAhead = {static_cast<int32_t>(head->idCount), section.from(head->codes).data()};
  return head->size;
}

// Covers the nodes up to the higher of the two borders, because NGramTransProb uses a word as an
// index into the codes.
bool KnowsWordsOf(const HwrNGramLm* lm, const HwrLexTree* tree) {
  const int32_t read = std::max(tree->wordStartNode, tree->firstLookAheadNode);
  return std::all_of(tree->words, tree->words + read, [lm](uint16_t word) { return word < lm->vocabularySize; });
}

// Unpacks both forms of an entry. A lone successor comes with a null list, which index 0 doesn't
// touch. When the count is 0, first means nothing.
HwrNodeSuccessors SuccessorsOf(const HwrLexTree* tree, int32_t node) {
  const uint32_t entry = tree->nodes[node];
  if (entry & 0x100) return {static_cast<int32_t>(entry >> 9), 1, nullptr};
  const Le32* list = tree->successors + (entry >> 9);
  const uint32_t head = *list;
  return {static_cast<int32_t>(head & 0xFFFFFF), static_cast<int32_t>(head >> 24), list + 1};
}

const HwrHmm* GetHmmById(const HwrHmmSet* set, int32_t id) {
  return id >= 0 && id < set->hmmCount ? &set->hmms[id] : nullptr;
}

// Code 0 wins over code 1. Otherwise the offset that both codes carry is taken off once: with a
// zeroCode of 200, 190 and 195 give 185.
uint8_t AddCodes(const HwrNGramLm* lm, uint8_t a, uint8_t b) {
  if (a == 0 || b == 0) return 0;
  if (a == 1 || b == 1) return 1;
  return static_cast<uint8_t>(a + b - lm->zeroCode);
}

// Answers the special histories first, then looks for the pair, and falls back on the word's own
// code plus the history's back-off. Other values index the histories, so a model without them may
// be asked with the special ones only.
uint8_t NGramTransProb(const HwrNGramLm* lm, int32_t history, int32_t word) {
  if (history == kHistoryLineEnd) return 0;
  if (history == kHistoryLineStart) return word == lm->firstWord ? lm->zeroCode : 0;
  const uint8_t alone = lm->wordCodes[word];
  if (history == kHistoryNone) return alone;
  const HwrHistory& entry = lm->histories[history];
  const int32_t first = static_cast<int32_t>(entry.firstSuccessor), count = static_cast<int32_t>(entry.successorCount);
  if (first >= 0 && count > 0) {
    const Le16* begin = lm->successors + first;
    // Needs the word's successors in ascending order. The codes run parallel to the whole
    // successor table, hence the index from its start below.
    const Le16* found = std::lower_bound(begin, begin + count, word);
    if (found != begin + count && *found == word) return lm->successorCodes[found - lm->successors];
  }
  return AddCodes(lm, alone, entry.backOff);
}

// Works on the current scores, so calls compound: scale 2 and offset 1 turn 3 into 7, and a second
// such call makes it 15.
void ApplyLmScaleNGram(HwrNGramLm* lm, float scale, float offset) {
  for (float& score : lm->scores) score = scale * score + offset;
}
