// Searches the language database for the input, and matches single words of other sources with it.
//
// A search runs over a range of the input symbols. What it knows of that range is the RN5AWSearchState, which
// `_RN5AWSearchSetup` prepares; what the build wants of it stands in the RN5AWBuildState.
//
// This room finds words and hands them to the selection list. correct.h measures how far a word is from the input;
// word_sources.h has the words that no language database has, next_words.h those that need no input.
#pragma once

#include "engine/alpha/records/engine.h"

// `flags` are RN5AWSearchFlags; 0 prepares for the fast measure.
uint32_t _RN5AWSearchSetup(RN5AWLingInfo* ling, uint32_t start, uint32_t count, uint8_t correctionMode, uint8_t flags,
                           uint8_t language);

// Adds the words of one language to the list. `added` is how many were offered, at most 255. `nextWordFirst` tags the
// words that follow the context.
void _RN5AWLdbSearchWords(RN5AWLingInfo* ling, uint32_t language, uint32_t start, uint32_t count, uint8_t* added,
                          uint32_t langPass, uint8_t correctionMode, uint8_t nextWordFirst);

// Matches a word with the whole input, whatever search was prepared; 0 when it is close enough.
uint32_t _RN5AWMatchCandidateWord(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t count, uint8_t correctionMode);

// Matches a word of another source with the prepared range, measures it and gives it the input's case. 0 and `accepted`
// 1 when it may be added to the list.
uint32_t _RN5AWCheckSourceCandidate(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count,
                                    uint8_t* accepted);
uint32_t _RN5AWPrepareSourceCandidate(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count,
                                      uint8_t* accepted);
// The same, and adds it to the list. Returns whether it matched.
uint32_t _RN5AWAddWordChecked(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t inputLen,
                              uint32_t langPass);

constexpr uint8_t kNoSkippedPosition = 255;
// Writes the word as the input's shifts and locked symbols want it. 1 when a locked symbol is another letter. The
// symbol at `skipPosition` stays as it is.
uint32_t _RN5AWApplyInputCase(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count,
                              uint8_t skipPosition);

// For a word that stands for the input as it is, symbol by symbol. What every word must cover takes the letters as
// typed; the rest keeps its letters and takes the case of the keys.
void _RN5AWSetTypedSymbols(const RN5AWLingInfo* ling, RN5AWCandWord* word);
void _RN5AWReCaseTail(const RN5AWLingInfo* ling, RN5AWCandWord* word);
// Writes the input in capitals. Returns the shift states of its symbols, all bits together.
uint32_t _RN5AWMarkShiftRuns(const RN5WordSymbInfo* info, uint16_t* marks, uint32_t language);
