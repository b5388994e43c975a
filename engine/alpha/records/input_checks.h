// What the list builder asks about the input.
#pragma once

#include "engine/alpha/records/engine.h"

// The input as it was typed, through the record's symbol conversion.
uint32_t _RN5AWExactWord(RN5AWLingInfo* ling, RN5SymbWord* word);
// 1 when the word as typed is offered too.
uint32_t _RN5AWExactWordInList(const RN5AWLingInfo* ling);

// 1 when a word is just what the keys say: every letter is one of the typed key's own, in either case; apostrophes may
// be missing.
uint32_t _RN5AWCaseFormMatches(const RN5AWLingInfo* ling, const RN5AWCandWord& word);

// Somebody who changes between tracing and typing: the last two inputs given up were traces, this one is typed.
bool TypesAfterTraces(const RN5WordSymbInfo* info);

// 1 in a sentence where a word starts with a capital that nothing but the user asked for.
uint8_t _RN5_AutoCapSituationAtWordEnd(RN5AWLingInfo* ling);

// The character that a key press stands for by itself.
uint16_t TypedSymbol(const RN5SymbRecord& symbol);
// Whether a key that a tap may have meant has the letter, in either case.
bool GivesLetter(const RN5SymbAlt& key, uint16_t letter);
// True when `letter` is one of the characters of the key at `position` itself, in either case.
bool IsOfTypedKey(const RN5WordSymbInfo* info, uint32_t position, uint16_t letter);
// Symbols up to the end of the last locked word.
uint32_t LockedLength(const RN5WordSymbInfo* info);

// ---- Segments: input that goes on behind something settled ----

enum RN5AWSegmentKind : uint32_t {
  kSegmentNone = 0,         // one word
  kSegmentMarkOnly = 1,     // a key for marks, pressed alone
  kSegmentMark = 2,         // the same behind a word
  kSegmentJoined = 3,       // behind the mark that joins words
  kSegmentAfterLocked = 4,  // behind a locked word
};
struct RN5AWSegment {
  uint32_t start;
  uint32_t kind;  // RN5AWSegmentKind
};
RN5AWSegment _RN5AWFindLastSegment(const RN5AWLingInfo* ling);
// 0 for a single word.
uint32_t _RN5AWSegmentStart(const RN5AWLingInfo* ling);
