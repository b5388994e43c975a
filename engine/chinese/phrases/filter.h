// What a phrase search looks for, and what it must know of the spelling to score what it finds.
#pragma once

#include <cstdint>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/state/text.h"

constexpr uint32_t kCpFilterPositions = 16;

// One position for each character of the phrase.
struct RN5CPPhraseFilter {
  RN5CPFilterPosition positions[kCpFilterPositions];
  uint8_t length;
  uint8_t contextLength;  // leading positions whose characters are known
  uint8_t slot;           // database slot
  uint8_t strokeIds;      // the ranges hold stroke ids, not pids
  uint8_t goesOn;         // phrases that are longer than the positions, and only these
};
// Makes an empty filter for a database.
inline void RN5_CP_ResetFilter(RN5CPPhraseFilter* filter, uint32_t slot, bool strokeIds) {
  filter->length = 0;
  filter->contextLength = 0;
  filter->slot = static_cast<uint8_t>(slot);
  filter->strokeIds = strokeIds;
  filter->goesOn = 0;
}

enum RN5CPSpellKind : uint8_t { kCpSpellTyped = 1, kCpSpellTraced = 2 };

// A spelling that is searched, seen against the input. The score of a phrase hangs on the flags; each has one meaning,
// whoever fills the record:
//
//   field            the scores call it        set when
//   asLongAsInput    exact                     it has as many codes as the input that isn't selected yet
//   coversSyllable   second exactness          it has as many codes as the current spelling's first syllable; for the
//                                              current spelling itself: at least as many
//   coversInput      open end                  nothing of that input is left behind it
//   prefixActive     further flag              the user has chosen a prefix
//   endsWithInitial  ends with an initial      the last syllable is an initial only
//   aligned          last syllable open        its syllables begin where those of the current spelling do
//   alone            -                         it is no part of a sentence, and nothing is left behind it
struct RN5CPSpellInfo {
  uint8_t kind;  // RN5CPSpellKind
  RN5CPSpell spell;
  RN5CPSpell pinyin;  // in double pinyin: the same spelled out, which is what candidates keep
  uint8_t asLongAsInput;
  uint8_t coversSyllable;
  uint8_t coversInput;
  uint8_t prefixActive;
  uint8_t endsWithInitial;
  uint8_t aligned;
  uint8_t alone;
  int32_t weight;  // of the taps
  uint8_t correctedKeys;
  uint8_t followed;  // another segment of a sentence stands behind it, so no phrase may go on there

  // Of a trace alone.
  float probability;  // that the finger drew this spelling
  uint8_t completed;  // codes at the end that it didn't draw
};
