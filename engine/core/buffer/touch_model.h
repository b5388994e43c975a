// The learned touch model: where the taps of this user fell, and which keys they turned out to mean.
//
// The model is an image in the caller's memory, which the caller keeps in a file. For each of the last 32 keyboards it
// holds the last 1000 taps; a tap near some of them is taken for what they meant. Deleted symbols and chosen words
// write it. Several inputs may share one image.
#pragma once

#include <bit>
#include <cstdint>

#include "base/bytes.h"
#include "engine/core/buffer/input_symbols.h"

struct RN5KeyCandidates;
struct RN5TapRecord;

// ---- The image ----

struct LeFloat {
  Le32 bits;

  operator float() const { return std::bit_cast<float>(uint32_t{bits}); }
  LeFloat& operator=(float value) {
    bits = std::bit_cast<uint32_t>(value);
    return *this;
  }
};

enum RN5TapMeaning : uint8_t {
  kTapUnused = 0,
  kTapRefused = 1,  // deleted, and something else was typed instead
  kTapDeleted = 2,  // nothing was typed since
  kTapExpected = 3,
  kTapCorrected = 4,  // the user chose another word by hand, and not just a longer one
};

struct RN5KeylearnTap {
  uint8_t kind;  // RN5TapMeaning
  Le16 x, y;     // layout units
  Le16 keyId;
};

// Between taps, in milliseconds: lately, and in the long run.
struct RN5KeylearnPace {
  Le32 lastTime;
  LeFloat fast, slow;
};

constexpr uint32_t kTouchTaps = 1000;
constexpr uint32_t kTouchChoices = 10;

struct RN5KeylearnEntry {
  Le32 number;
  Le16 page;
  Le32 layoutHash;
  Le16 width, height;  // on the screen
  Le16 next;           // where the next tap goes
  Le16 stamp;          // the entry used longest ago has the smallest
  RN5KeylearnTap taps[kTouchTaps];
  Le16 nextChoice;  // the word engine's log of what kinds of words were chosen
  Le16 choiceCounter;
  RN5KeylearnPace pace;
  Le16 choices[kTouchChoices];
};
static_assert(sizeof(RN5KeylearnEntry) == 7054);

constexpr uint32_t kTouchEntries = 32;

struct RN5KeylearnData {
  uint8_t version;
  Le16 marker;
  Le32 size;
  Le16 useCounter;
  Le16 reserved;
  RN5KeylearnPace pace;
  RN5KeylearnEntry entries[kTouchEntries];
};
static_assert(sizeof(RN5KeylearnData) == 225751);

// ---- Calls ----

uint32_t RN5KeylearnGetDataSize();
// Attaches an image, or detaches it with null and 0. One that isn't a touch model becomes a new one.
RN5Status RN5KeylearnInit(RN5WordSymbInfo* info, void* image, uint32_t size);
RN5Status RN5KeylearnReset(RN5WordSymbInfo* info);

// ---- For the other parts of the engine ----

// A model is attached and the current page may be learned.
uint8_t _RN5_WordSymbHasActiveBuffer(const RN5WordSymbInfo* info);
// And the user wants it to learn and to bias taps.
uint8_t _RN5_KLN_UAIsActive(const RN5WordSymbInfo* info);

// What is known of the current keyboard; a new keyboard takes the place of the one used longest ago. Null when there is
// no model to ask.
RN5KeylearnEntry* _RN5_KLN_FindEntry(const RN5WordSymbInfo* info);
void _RN5_KLN_StoreRecord(RN5KeylearnEntry* entry, uint16_t x, uint16_t y, uint16_t keyId, uint8_t kind);
// The symbol was entered on the keyboard of the entry.
bool WasEnteredOn(const RN5SymbRecord& symbol, const RN5KeylearnEntry& entry);

// `kind` is an RN5TypingEvent; `time` in milliseconds, 0 when unknown.
void _RN5_TypingRhythmEvent(RN5WordSymbInfo* info, uint32_t kind, uint32_t time);
// The user took back a symbol: the tap may not have meant its key.
void _RN5_KLN_LearnFromDeletedSymbol(RN5WordSymbInfo* info, const RN5SymbRecord& symbol);
// New input follows: a deletion just before was a correction.
void _RN5_KLN_NoteNewInput(RN5WordSymbInfo* info);

// Writes into each key's learned bias what earlier taps around this one meant; false when there is no model to ask.
bool _RN5_KLN_BiasCandidates(RN5WordSymbInfo* info, const RN5TapRecord& tap, RN5KeyCandidates* found);
