// Reads a span of the input as a phrase: the phrase's letters come from a trie or from a spelling, the input's symbols
// must agree with them.
//
// A syllable may be typed as its initial alone; its other letters are then completed. What is found is spelled with one
// code for each symbol, so completed letters stay out of it.
#pragma once

#include "engine/chinese/segments/keys.h"

// How far a reading has come. Plain data: a branch of the walk is a copy.
struct RN5CSReading {
  uint8_t input;     // symbols used
  uint8_t letters;   // of the phrase
  uint8_t letter;    // the last one
  uint8_t typed;     // the last one that was typed
  bool completed;    // the last letter was not typed
  bool skipped;      // the last letter was not typed, but a fuzzy pair makes it count as typed
  bool initialOnly;  // nothing but the initial of this syllable was typed
  bool afterMark;    // the last symbol was a delimiter or a tone
  bool hasCompleted;
  uint8_t correctedKeys;
  uint8_t exactKeys;
  int32_t tapScore;
};

// What the phrase's source says about the place where a reading stands.
struct RN5CSPhrasePoint {
  uint32_t frequency;
  bool whole;   // a phrase is spelled like this
  bool marked;  // so far typed, a phrase is already meant
};

struct RN5CSWalk {
  RN5CSSbiInfo* sbi;
  const RN5CSKeys* keys;
  uint32_t first;  // the span
  uint32_t count;
  bool partial;     // syllables may be typed as their initial
  bool alphabetic;  // English words: letters of either case, nothing completed
  bool wholeOnly;   // no beginnings of phrases
  uint32_t taken;   // the phrase's frequency in the user's dictionary, 0 unless the user means it
  bool prefixes;    // report the end of each syllable, not that of the span
  void (*report)(void* to, const RN5CSWalk& walk, const RN5CSReading& reading, const RN5CSPhrasePoint& point);
  void* to;

  uint16_t pairs;             // fuzzy pairs
  uint8_t codes[kCsColumns];  // what each symbol of the span was read as
  bool reached;               // some reading used all symbols
  // The initial of a spelled phrase's last syllable: typed so far, the phrase is meant. A trie marks this by itself.
  const uint8_t* lastInitial;
  const uint8_t* lastInitialEnd;
};

// No more nodes are read for a column, nor for the prefixes: that many no sound trie makes necessary.
constexpr uint32_t kCsMaxTrieReads = 250000;

void _RN5_CS_WalkPhraseTrie(RN5CSWalk* walk, uint32_t slot, uint32_t trie);
// Letters of a phrase from elsewhere.
void _RN5_CS_MatchSyllables(RN5CSWalk* walk, const uint8_t* letters, uint32_t count, uint32_t frequency);
