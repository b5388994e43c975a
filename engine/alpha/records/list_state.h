// The selection list: candidate records, the list over them, and what its builder remembers between keys.
#pragma once

#include <cstdint>

#include "engine/core/buffer/input_symbols.h"

// Where a word comes from, as the adapters report it.
enum RN5AWWordOrigin : uint8_t {
  kAwFromUser = 1,
  kAwFromDatabase = 2,
  kAwFromMaker = 3,
  kAwFromContext = 4,  // foretold
  kAwFromShortcut = 5,
  kAwFromStem = 6,       // the typed part of a longer word
  kAwFromAppending = 7,  // a symbol put behind the input
  kAwFromMarks = 8,
  kAwFromElsewhere = 9,
  kAwFromInput = 10,  // as typed
  kAwFromFixedList = 11,
};

// How a word differs from the input.
struct RN5AWMatchStats {
  uint8_t edits;       // the last four together
  uint8_t otherForms;  // matches that are not the key's own character, and edits
  uint8_t freeSteps;
  uint8_t substitutions;
  uint8_t transpositions;
  uint8_t omitted;  // word symbols without a key
  uint8_t extra;    // keys without a word symbol

  bool operator==(const RN5AWMatchStats&) const = default;
};

// One candidate word. A blank one is all zeros but for `isExact` 12 (`_RN5AWBlankWord`).
struct RN5AWCandWord {
  uint16_t wordLen;
  uint16_t complLen;  // trailing symbols beyond the typed input
  uint16_t substLen;  // 0 without a substitution
  uint8_t isExact;    // no completion
  uint8_t hasCorrection;
  uint8_t sourceTag;  // RN5AWWordOrigin
  uint16_t symbols[64];
  uint16_t substSymbols[64];
  uint32_t wordHash;
  uint32_t wordIndex;  // of the language database, counted from 1; 0 for other words
  uint8_t langSource;  // 1 primary, 2 secondary, 3 both
  uint32_t errorScore;
  float score;      // what the list is sorted by
  float frequency;  // the context score, once the builder has blended it
  float heldFrequency;
  float matchProb;
  float baseMatchProb;  // the frequency score of a build
  float matchDistance;
  float finalScore;
  float traceScore;
  uint8_t kindCode;  // bits 0-5 kind, kAwPinned, kAwSecondTier
  uint8_t langPass;
  uint8_t priorityClass;
  uint16_t category;  // of a word from the store
  RN5AWMatchStats matchStats;
  uint8_t correctedFlag;
  uint8_t userWordFlag;
  uint8_t complPenaltyFlag;  // positions matched through a flagged alternative
  uint8_t rankBoost;
  uint8_t oneLetterOk;
  uint8_t fromPieces;  // put together, not found: two words, a drawn mark
  uint8_t learnFlag;
  uint8_t refused;  // the host would rather not see it written: no default
  uint8_t deleted;  // by the user: may update a word of the list, never join it
  uint8_t exactBoost;
  uint16_t commandCode;  // 0 for words that are no command
  uint16_t prefixLen;

  uint8_t frequentWord;  // among the first twentieth of the database
  uint8_t contextOrder;  // words of context that led to it, as the language model counts; 15: offered lately
};

constexpr uint8_t kAwKindMask = 0x3F;
constexpr uint8_t kAwPinned = 0x40;
constexpr uint8_t kAwSecondTier = 0x80;

// A node of one of the two balanced trees over the records of a list.
struct RN5AWTreeNode {
  RN5AWCandWord* word;
  RN5AWTreeNode* left;
  RN5AWTreeNode* right;
  uint32_t level;  // 0 for the nil node alone
};

constexpr uint32_t kAwListSlots = 256;

// One list over a part of the storage: slot i of `records`, its two nodes, and `order`, the ranking.
struct RN5AWSelList {
  uint32_t capacity;
  uint32_t rankingMode;  // 1 to 4
  uint32_t secondMode;
  uint32_t flags;
  RN5AWCandWord prefix;  // put in front of every word
  uint32_t accepted;
  uint32_t changes;  // words that came in or changed
  uint32_t count;
  RN5AWCandWord* evictionCandidate;  // null: not computed
  RN5AWTreeNode* identityRoot;
  RN5AWTreeNode* rankRoot;
  RN5AWTreeNode* identityNodes;
  RN5AWTreeNode* rankNodes;
  uint32_t* order;
  RN5AWCandWord* records;
};

// The word at a position of the ranking.
inline RN5AWCandWord* SelLstWordAt(const RN5AWSelList& list, uint32_t position) {
  return &list.records[list.order[position]];
}

struct RN5AWSelListStorage {
  RN5AWCandWord records[kAwListSlots];
  uint32_t order[kAwListSlots];
  RN5AWTreeNode identityNodes[kAwListSlots];
  RN5AWTreeNode rankNodes[kAwListSlots];
  RN5AWTreeNode nil;
};

constexpr uint32_t kAwNoIndex = 0xFFFFFFFF;
constexpr uint32_t kAwMaxSpecialWords = 32;

// The best words of one input length.
struct RN5AWLengthCache {
  uint8_t hasFixed;
  uint8_t fixedAt;
  uint8_t count;
  RN5AWCandWord words[4];
};

struct RN5AWBuildState {
  uint32_t defaultIndex;  // kAwNoIndex when none was chosen
  uint32_t exactIndex;
  uint8_t previousLength;
  uint32_t primaryLanguage;  // of the last build
  uint32_t secondaryLanguage;
  uint32_t recentLanguages[2];  // chosen lately; both the primary one at first
  RN5AWLengthCache lengths[64];

  // Word indexes (counted from 0, ascending) that the list offered last.
  uint32_t specialWords[kAwMaxSpecialWords];
  uint32_t specialCount;

  // What one build asks of the searches and of the words they find. The builder sets it, everybody else reads it.
  uint8_t traceInput;
  uint8_t altInput;              // some symbol may stand for another key
  uint8_t correctionFilter;      // the correction mode handed to every search
  uint8_t searchFlags;           // RN5AWSearchFlags of this build; 0 lets a search match exactly or correct fast
  uint16_t maxCompletionLength;  // longest completed word in force, 64 unless the build limits it
  uint16_t fixedPrefixLength;    // leading input symbols that every word must cover
  uint8_t stemsOffered;          // the typed part of a completion is a candidate
  uint8_t ngramModel;            // what the database in force knows about context
  uint8_t contextModel;
  uint8_t endingTags;
  uint16_t markBefore;  // ends the text before the cursor: no word repeats it

  uint8_t segmentCount;     // of an input that was typed in several parts, for learning them
  uint8_t segmentEnds[64];  // behind the last symbol of each
};

// The word that was settled at each input length. The words share one store of text.
struct RN5AWSelHistory {
  struct Entry {
    uint8_t inputCount;  // symbols of the input when the word was noted
    uint8_t length;      // 0 when there is none
    uint8_t completion;  // of these, beyond what was typed
    uint16_t start;
  };
  Entry entries[65];  // by input length
  uint16_t textLength;
  uint16_t text[512];
  uint16_t lastLength;  // the word selected last, whatever its input
  uint16_t last[64];
  RN5SymbWord lastTyped;  // the letters it was selected for, none for a drawn or foretold one
};
