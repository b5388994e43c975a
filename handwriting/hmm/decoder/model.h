// The decoder's model image: letters, the words that they spell, and which word follows which.
//
// The image is used where it lies and is never written to. It opens with a flag, then come four sections, each with its
// size in front and offsets that count from there. Loading checks once what the search relies on: every id, node and
// offset that it follows leads to something. Behind the sections lie the Gaussian tables.
//
// Scores of the language model are codes of 8 bits into one table: 0 is impossible, 1 nearly so, and codes add up
// around the code of 0.
#pragma once

#include <cstdint>
#include <cstring>

#include "base/bytes.h"
#include "handwriting/hmm/decoder/memory.h"

constexpr int32_t kVocabularyLimit = 65500;  // from here on word ids have meanings of their own
constexpr int32_t kHistoryNone = 0xFFFF;
constexpr int32_t kHistoryLineStart = 0xFFFE;
constexpr int32_t kHistoryLineEnd = 0xFFFD;

// The first and the last state of a letter emit nothing: they let tokens in and out.
struct HwrHmm {
  int32_t id;
  int32_t states;
  uint16_t code;               // the character, in UTF-16
  const Le16* stateIds;        // [1] to [states - 2]: the shared states that emit
  const uint8_t* transitions;  // from the last state that emits down: a(j, j), a(j - 1, j); then the way out

  float stay(int state) const { return at(2 * (states - 2 - state)); }
  float enter(int state) const { return at(2 * (states - 2 - state) + 1); }  // from the state before
  float leave() const { return at(2 * (states - 2)); }

 private:
  float at(int index) const {  // floats lie at any address
    float value;
    std::memcpy(&value, transitions + 4 * index, sizeof value);
    return value;
  }
};

struct HwrHmmSet {
  int32_t stateCount;
  int32_t hmmCount;
  int32_t maxStates;
  HwrHmm* hmms;
};

// Nodes stand in four classes, by their number: word ends (also the line's start and end), the word start, letters,
// and from the separator on what stands for gaps.
struct HwrLexTree {
  int32_t rootNode, lineEndNode, wordStartNode, separatorNode;
  int32_t nodeCount;
  int32_t firstLookAheadNode;
  const Le32* nodes;
  const Le32* successors;
  const Le16* words;

  bool isWordEnd(int32_t node) const { return node < wordStartNode; }
  bool isLetter(int32_t node) const { return node > wordStartNode && node < separatorNode; }
  uint8_t lowByte(int32_t node) const { return static_cast<uint8_t>(nodes[node]); }  // a letter's HMM, else a code
};

struct HwrNodeSuccessors {
  int32_t first;
  int32_t count;
  const Le32* others;

  int32_t operator[](int32_t i) const { return i == 0 ? first : static_cast<int32_t>(others[i - 1]); }
};
HwrNodeSuccessors SuccessorsOf(const HwrLexTree* tree, int32_t node);

struct HwrHistory {
  Le32 firstSuccessor;  // below 0: none
  Le24 successorCount;
  uint8_t backOff;
};
static_assert(sizeof(HwrHistory) == 8);

struct HwrNGramLm {
  int32_t firstWord;  // the one word that may follow the line's start
  int32_t vocabularySize;
  const HwrHistory* histories;  // null: words don't depend on one another
  const Le16* successors;
  const uint8_t* successorCodes;
  const uint8_t* wordCodes;
  uint8_t zeroCode;
  float scores[256];
};

struct HwrLmLookAhead {
  int32_t idCount;
  const uint8_t* codes;
};

// Each takes the image from its section on and returns that section's size; 0 when it is damaged.
uint32_t LoadHmmSetApkBin(Bytes sections, MemHeap* heap, HwrHmmSet* set);
uint32_t LoadLexTreeApkBin(Bytes sections, const HwrHmmSet* set, HwrLexTree* tree);
uint32_t LoadNGramApkBin(Bytes sections, HwrNGramLm* lm);
uint32_t LoadLMlaNGramApkBin(Bytes sections, HwrLmLookAhead* lookAhead);
// Sections that fit each other: the tree's words are known, and its look-ahead range has codes.
bool KnowsWordsOf(const HwrNGramLm* lm, const HwrLexTree* tree);

// Null for an id out of range.
const HwrHmm* GetHmmById(const HwrHmmSet* set, int32_t id);

// The code of a word behind another.
uint8_t NGramTransProb(const HwrNGramLm* lm, int32_t history, int32_t word);
uint8_t AddCodes(const HwrNGramLm* lm, uint8_t a, uint8_t b);
void ApplyLmScaleNGram(HwrNGramLm* lm, float scale, float offset);
inline float GetZeroNGramScore(const HwrNGramLm* lm) { return lm->scores[lm->zeroCode]; }
inline bool IsUnigram(const HwrNGramLm* lm) { return !lm->histories; }
