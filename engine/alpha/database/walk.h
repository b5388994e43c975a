// Walks the word list of the language database in force.
//
// The list is stored by columns: for every position a stream of runs gives the symbol of word 0, 1, 2, ... at that
// position. A walk yields the words whose symbols pass the masks of `RN5AWLdbMasks`; where one fails it jumps to the
// end of the failing run, so it sees few words one by one. Words come in order of frequency.
#pragma once

#include "engine/alpha/records/engine.h"

// Code of a symbol in the database's table, kLdbNoCode when it has none.
uint32_t _RN5AWLdbSymbolToCode(const RN5AWLingCmnInfo* cmn, uint16_t symbol);
// A symbol of the table as the caller's conversion makes it; itself without one.
uint16_t _RN5AWConvertedSymbol(const RN5AWLingInfo* ling, uint16_t symbol);

// Builds the masks of a search from the accepted symbols of `RN5AWSearchState`, which must be set up: plain masks of
// the range, and with correction active the shifted ones.
void _RN5AWBuildPositionMasks(RN5AWLingInfo* ling);
// Masks for one word, up to case. With `allowShorter` words that end early pass too. 1 when it is longer than any.
uint32_t _RN5AWLdbSetLookupMasks(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint8_t allowShorter,
                                 uint8_t reversed);

// Moves to the first word. `word` takes up to 32 symbols; both stay in use until the walk ends.
void _RN5AWLdbStartWalk(RN5AWLingInfo* ling, uint16_t* word, uint16_t* wordLength, uint8_t fromStemMask);
void _RN5AWLdbNextWord(RN5AWLingInfo* ling);
void _RN5AWLdbNextStemWord(RN5AWLingInfo* ling);
inline bool LdbWalkEnded(const RN5AWLingCmnInfo* cmn) { return cmn->ldb.walk.atEnd != 0; }
inline uint32_t LdbWalkIndex(const RN5AWLingCmnInfo* cmn) { return cmn->ldb.walk.lastIndex; }

// The main list is another one. What was decoded of it holds while two languages take turns.
void _RN5AWLdbOpenColumns(RN5AWLingInfo* ling);
// Switches to the main list or the list of endings.
void _RN5AWLdbSelectWordList(RN5AWLingInfo* ling, uint32_t list);
void _RN5AWLdbCountWords(RN5AWLingInfo* ling);
// Writes the symbols of one word and returns its length, 0 past the list's end. Ascending indexes are fast.
uint32_t _RN5AWLdbWordAt(RN5AWLingInfo* ling, uint32_t index, uint16_t* symbols);

// Words of the list close to the typed ones, for input that is split.
struct RN5AWLdbFoundWord {
  uint16_t length;
  uint16_t symbols[64];
};
constexpr uint32_t kLdbMaxFoundWords = 10;
// Finds at most 10 words for the input symbols from `start` on, of exactly the given length. kRn5WordFound or
// kRn5NoWord. Indexes count from 1; `exactAt` is the place of the word without any difference.
uint32_t _RN5AWLdbFindInputWords(RN5AWLingInfo* ling, uint32_t language, const uint16_t* symbols, uint32_t length,
                                 RN5AWLdbFoundWord* words, uint32_t start, uint8_t* exactFound, uint32_t* indexes,
                                 uint8_t* count, uint8_t* exactAt);

// Binary search among big-endian keys of 2 or 3 bytes, taken from bits 8 up of `key`.
uint32_t _RN5AWLdbBinarySearch(const RN5AWLingInfo* ling, uint32_t table, uint32_t key, uint32_t count,
                               uint32_t entrySize, uint32_t* index, uint32_t* entry);
