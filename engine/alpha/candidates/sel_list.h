// The selection list: every word that any source finds comes in here.
//
// A source starts with a blank record, fills in the word, where it comes from and how well it matched, and hands it
// over. The list scores it, drops it when it is unfit, merges it with an equal word, and when it is full throws out
// the worst. It is sorted once all sources have run.
//
// This room holds the candidates and knows which of two ranks ahead (ranking); it looks for none itself.
#pragma once

#include <algorithm>

#include "engine/alpha/records/engine.h"

// ---- Layout ----

// The main list takes the smaller of `requested` (0: all) and 256 slots, 128 when the storage is split; the second list
// takes the rest.
void _RN5AWSelLstSetup(RN5AWLingInfo* ling, uint32_t requested, uint8_t split);
void _RN5AWSelLstClear(RN5AWLingInfo* ling);

// ---- Adding words ----

void _RN5AWBlankWord(RN5AWCandWord* word);
// Of a source that knows no language: it counts for all that are set.
RN5AWCandWord NewWord(const RN5AWLingCmnInfo* cmn, uint8_t kind, float frequency);
void _RN5AWWordInitFrom(const RN5SymbWord* from, RN5AWCandWord* word);

// For a word whose match with the input is already measured: scores it and adds it. `inputLen` is the number of input
// symbols that it was matched against, `langPass` 1 for the first language of a build, 2 and 3 for later passes.
// kRn5Ok when it was added or quietly dropped, kRn5Failed when it was rejected, kRn5WordFound when it joined an equal
// word.
uint32_t _RN5AWSelLstScoreAndAdd(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen, uint32_t langPass);
// The score of a word whose match is weighed.
float _RN5AWWordScore(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word);
// For a word that has its scores. `isStem`: it is the typed part of a completion.
uint32_t _RN5AWSelLstAddWord(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t langPass, uint8_t isStem);

// A long text, such as a report, as words of 64 symbols that stay in their order. `number` counts them.
void _RN5AWAddTextLines(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint16_t* number);

// ---- The list as it stands ----

inline bool SameText(const RN5AWCandWord& a, const RN5AWCandWord& b) {
  return std::equal(a.symbols, a.symbols + a.wordLen, b.symbols, b.symbols + b.wordLen);
}
// Words offered since a moment are the difference of the counter `accepted`; sources report 255 at most.
inline uint8_t SelLstAddedSince(const RN5AWSelList& list, uint32_t accepted) {
  const uint32_t added = list.accepted - accepted;
  return static_cast<uint8_t>(added < 255 ? added : 255);
}

// ---- Changing a sorted list: positions, not slots. The default and the exact word are followed. ----

void _RN5AWSelLstMoveEntry(RN5AWLingCmnInfo* cmn, uint32_t to, uint32_t from);
void _RN5AWSelLstRemoveEntry(RN5AWLingCmnInfo* cmn, uint32_t position);
// Puts a finished word at a position unless the list has it; the last word that may go makes room.
void _RN5AWSelLstInsertAt(RN5AWLingCmnInfo* cmn, uint32_t position, const RN5AWCandWord& word);
// The same while the position lies in the list, or right behind it, and such words are wanted.
void _RN5AWSelLstInsertAtChecked(RN5AWLingInfo* ling, uint32_t position, const RN5AWCandWord& word);
// Puts what the keys of a Korean word may have meant behind the word as typed; the record is the one that the Korean
// engine embeds.
void __RN5K_AddHangulCorrection(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length);
