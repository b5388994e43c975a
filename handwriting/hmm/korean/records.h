// The records of the recogniser, and how they find one another.
//
// Binding a model carves one area: first the KhwHmmSearch, then everything else. Whatever lies in the block is named by
// its offset from the KhwHmmSearch (a Ref), and what lies in the model by its offset from the model's start (a plain
// number), but for the table of syllables. The records live until the next binding.
#pragma once

#include <cstdint>

#include "base/ref.h"
#include "handwriting/hmm/dictionary/dictionary.h"

struct KhwHmmInst;
struct KhwHmmNode;
struct KhwHmmSearch;

constexpr int32_t kKhwDimensions = 23;
constexpr int32_t kKhwLevels = 64;  // of a feature, and codewords of a component
constexpr int32_t kKhwMaxStates = 10;
constexpr int32_t kKhwMaxUnits = 16;        // of a syllable
constexpr int32_t kKhwMaxPaths = 10;        // that are followed to the end
constexpr int32_t kKhwMaxKept = 10;         // readings of a state
constexpr int32_t kKhwNoScore = -10000000;  // no token
constexpr int32_t kKhwDeadScore = -1000000;

using KhwFrame = int16_t[kKhwDimensions];

#pragma pack(push, 4)  // the block knows no greater alignment

// What lasts from call to call. The front end keeps 116 bytes for it.
struct KhwHmmState {
  Ref<KhwHmmSearch> search;  // these three from here
  Ref<KhwFrame> frames;
  Ref<uint8_t> lattice;
  uint32_t latticeSize;
  int32_t keptReadings;  // of a state; below 2: one
  int32_t bestPaths;
  int32_t wordPenalty;
  int32_t mainBeam, readingBeam, wordEndBeam;
  uint16_t denseCount;  // points of the dense ink
  uint16_t busy;
};
static_assert(sizeof(KhwHmmState) <= 116);

struct KhwHmmDef {
  uint32_t name;
  Ref<KhwHmmDef> next;   // with the same hash
  uint32_t transitions;  // a row of floats for each state
  uint16_t index;        // its place in the model, from 1
  uint16_t stateCount;   // the first and the last let tokens in and out
  struct {
    uint16_t start, count;
  } components[kKhwMaxStates - 2];  // of the states between
  struct {
    uint8_t first, last;
  } sources[kKhwMaxStates - 1];  // of each state from the second on: where its tokens may come from
};

// A letter or a part of one.
struct KhwHmmWord {
  uint32_t name;
  Ref<KhwHmmWord> next;  // with the same hash
  uint32_t unit;         // what it is called in the table of syllables; 0: not at all
};

struct KhwHmmNode {
  Ref<KhwHmmDef> hmm;
  Ref<KhwHmmWord> word;  // that ends here. Nodes with neither only pass tokens on
  Ref<Ref<KhwHmmNode>> links;
  uint32_t linkCount;
  Ref<KhwHmmInst> instance;  // while tokens are in it
  uint32_t id;
  uint32_t mark;  // scratch
};

// Syllables by their units, laid out like the words of a dictionary. A row ends with the syllable's character.
using KhwHmmDictStruct = HcrWordTables<Le16>;

struct KhwHmmModel {
  const uint8_t* bytes;
  uint32_t outputTables, codewords, weights, centres;
  KhwHmmDictStruct syllables;
  Ref<KhwHmmNode> nodes;  // the entry, the exit, then the inner ones
  uint32_t nodeCount;
};

// Elements of one size; the lowest free one is taken first.
struct KhwHmmPool {
  Ref<uint8_t> elements;
  Ref<uint32_t> used;  // a bit for each
  uint32_t elementSize;
  uint32_t capacity;
  uint32_t lowestFree;
};

// The end of a word on the way of a token. Records of a character are never given back, so each lies behind those that
// it leads to.
struct KhwHmmAltPath;
struct KhwHmmPath {
  Ref<KhwHmmPath> previous;
  Ref<KhwHmmAltPath> alternatives;  // other ways to get here
  Ref<KhwHmmNode> node;
  int32_t score;
  uint16_t frame;
  uint16_t latticeNode;
};

struct KhwHmmAltPath {
  Ref<KhwHmmPath> path;
  Ref<KhwHmmAltPath> next;
  int32_t score;
};

// A reading of a token: another way on which the same place is reached.
struct KhwHmmRelToken {
  int32_t score;  // relative to the token's
  Ref<KhwHmmPath> path;
};

struct KhwHmmToken {
  int32_t score;
  Ref<KhwHmmPath> path;
  Ref<KhwHmmRelToken> readings;  // best first, which is the token itself. None when only one is kept
  int32_t readingCount;
};

// A node that holds tokens.
struct KhwHmmInst {
  Ref<KhwHmmInst> previous, next;
  Ref<KhwHmmNode> node;
  Ref<KhwHmmToken> tokens;  // of all states but the last
  Ref<KhwHmmToken> exit;
  int32_t bestScore;
};

struct KhwHmmSearch {
  KhwHmmModel model;
  int32_t kept;  // readings of a token; 0: it has none but itself
  int32_t wordPenalty;
  int32_t mainBeam, readingBeam, wordEndBeam;

  int32_t frame;
  int32_t bestScore, bestExitScore;
  Ref<KhwHmmPath> bestPath;
  int32_t mainThreshold, readingThreshold, wordEndThreshold;

  Ref<KhwHmmInst> first, last;  // the active ones
  Ref<KhwHmmInst> current;      // whose tokens are passed on
  uint32_t lastMark;
  KhwHmmToken working[kKhwMaxStates - 1];

  KhwHmmPool instances, readings, paths, altPaths;
  KhwHmmPool tokens[kKhwMaxStates - 1];  // arrays of 1, 2, ...
};

#pragma pack(pop)
