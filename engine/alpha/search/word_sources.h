// Where candidates come from besides the language database.
//
// A source makes a record of each of its words and hands it to the list. Each one takes the input from `start` on,
// `inputLen` symbols, in language pass 1 to 3, and returns 0 to let the others run.
#pragma once

#include "engine/alpha/records/engine.h"

enum RN5AWSourceFlags : uint32_t {
  kSourcesShortcuts = 1,  // the user's and the database's auto-substitutions
  kSourcesWords = 2,      // context, user words, the maker's words, punctuation and domains
  kSourcesTrace = 4,      // for traces: short words and marks, command words
  kSourcesDeleted = 8,    // what the user deleted leaves the list
};

// Runs the sources that the flags ask for. `added` is how many words they offered, at most 255.
void _RN5AWAddSourceWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint8_t* added, uint32_t langPass,
                          uint32_t flags, uint8_t correctionMode);

uint32_t _RN5AWAddMdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddPunctAndDomains(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddTracePunct(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddGdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
// One text of the engine's own, kind 13, of the given frequency.
uint32_t _RN5AWAddFixedText(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass,
                            const char16_t* text, float frequency);

// kRn5WordFound when the maker's words hold this one, in either case; else kRn5NoWord.
uint32_t _RN5AWMdbHasWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);

// ---- The command words that a trace may spell ----

uint32_t RN5AWGDBInit(RN5AWLingInfo* ling, const uint8_t* records, uint32_t count);
uint32_t RN5AWGDBReset(RN5AWLingInfo* ling);
