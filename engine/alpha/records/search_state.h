// What one word search knows of the input range it runs over.
//
// For every input position there is a table of the symbols that the key may stand for; a search asks it for each
// symbol of each word, so it is a small hash table, filled once.
#pragma once

#include <bitset>
#include <cstdint>

#include "engine/core/buffer/input_symbols.h"

constexpr uint32_t kAcceptedSlots = 514;

// Value of an accepted symbol: the key's alternative it came from, and whether that is the key's own character.
constexpr uint8_t kAcceptedPrimary = 0x80;
constexpr uint8_t kAcceptedAlternative = 0x7F;

struct RN5AWAcceptedSymbols {
  struct Slot {
    uint16_t symbol;  // 0: free
    uint8_t value;
  };
  Slot slots[kAcceptedSlots];

  void clear() { *this = {}; }

  // Keeps the first value of a symbol that comes twice; then false.
  bool add(uint16_t symbol, uint8_t value) {
    if (symbol == 0) return false;
    uint32_t at = 2u * (symbol & 255);
    for (uint32_t tries = 0; tries < kAcceptedSlots; ++tries) {
      Slot& slot = slots[at];
      if (slot.symbol == symbol) return false;
      if (slot.symbol == 0) {
        slot = {symbol, value};
        return true;
      }
      at = at + 1 == kAcceptedSlots ? 0 : at + 1;
    }
    return false;
  }

  // Null when the key does not stand for the symbol.
  const Slot* find(uint16_t symbol) const {
    if (symbol == 0) return nullptr;
    uint32_t at = 2u * (symbol & 255);
    for (uint32_t tries = 0; tries < kAcceptedSlots && slots[at].symbol != 0; ++tries) {
      if (slots[at].symbol == symbol) return &slots[at];
      at = at + 1 == kAcceptedSlots ? 0 : at + 1;
    }
    return nullptr;
  }
};

// The same the other way round: the input positions that accept a symbol, a bit each. Most words are ruled out by
// these.
struct RN5AWSymbolPositions {
  struct Slot {
    uint16_t symbol;
    bool shared;  // by symbols of two scripts: ask the positions
    uint64_t all;
    uint64_t primary;
  };
  static constexpr uint32_t kSlots = 512;  // letters with accents don't meet those without
  Slot slots[kSlots];

  void add(uint16_t symbol, uint32_t position, bool primary) {
    Slot& slot = slots[symbol % kSlots];
    if (slot.symbol == 0) slot.symbol = symbol;
    slot.shared |= slot.symbol != symbol;
    slot.all |= uint64_t{1} << position;
    if (primary) slot.primary |= uint64_t{1} << position;
  }
};

// What it means that a word symbol is one of those that a key may stand for.
struct RN5AWSymbolMatch {
  uint8_t probability;  // the key's share of the tap, at least 1; 0: no match
  uint8_t classByte;
  bool flagged;  // through a key of another kind
  bool primary;  // the key's own character
};

inline RN5AWSymbolMatch MatchOf(const RN5SymbRecord& symbol, uint8_t value) {
  const RN5SymbAlt& alternative = symbol.alternatives[(value & kAcceptedAlternative) % kMaxAlternatives];
  const uint8_t probability = alternative.weight != 0 ? alternative.weight : uint8_t{1};
  return {probability, alternative.source, alternative.kindDiffers != 0, (value & kAcceptedPrimary) != 0};
}

// The caller's choice for a build.
enum RN5AWSearchFlags : uint8_t {
  kSearchPrepared = 1,  // alone: nothing below is asked for
  kSearchDoubledSymbols = 2,
  kSearchFreeSymbols = 4,
  kSearchCompletions = 8,
  kSearchFast = 16,
};

// How much of the input each start of the last word measured may stand for, a column for each word symbol. Input
// positions have a bit each. The next word keeps the columns of the symbols that both begin with.
struct RN5AWEditColumns {
  struct Column {
    uint64_t reached[4];  // bit i of reached[e]: it may stand for the input up to i, with at most e edits
    uint64_t matches;     // where the key stands for the symbol
    uint64_t free;        // where the symbol needs no key of its own
    bool completes;       // behind the whole input it is completion
    bool settled;         // nothing else is possible any more, nor for symbols that follow and need a key
  };
  Column columns[65];
  uint16_t symbols[64];
  uint32_t count;
};

// The endings that may close the input, for databases that list stems and endings apart.
constexpr uint32_t kMaxEndings = 256;
struct RN5AWFoundEndings {
  struct Ending {
    using Tags = std::bitset<256>;  // a bit each, which some share
    Tags tags;
    uint32_t index;  // counted from 0
    uint8_t edits;
    uint8_t length;
    uint16_t symbols[32];  // as they are read
  };
  uint32_t count;
  Ending endings[kMaxEndings];
};

constexpr uint32_t kCountedPositions = 15;  // whose probabilities make up that of a word

struct RN5AWSearchState {
  uint8_t correctionMode;  // 0: too short to correct, or off
  uint8_t maxEdits;
  uint16_t minWordLength;
  uint8_t flags;
  uint32_t startIndex;
  uint32_t symbolCount;
  uint32_t significantCount;
  uint8_t inputIsSingle;
  uint8_t marksSyllables;  // words are Korean
  uint8_t sameGroupLimit;
  uint64_t lockedPositions;       // a bit each
  uint64_t optionalPositions;     // made on a trace's way from key to key: a word may do without them
  uint64_t correctablePositions;  // the key may be wrong, or one too many
  uint64_t swappablePositions;    // it may stand for the one before, and that for it
  uint8_t counted[64];            // among the first 15 that aren't optional: their probabilities count
  RN5AWAcceptedSymbols accepted[64];
  RN5AWSymbolPositions positions;
  RN5AWEditColumns columns;
  RN5AWFoundEndings found;
};

// The positions that accept a symbol; with `primary` only those whose own character it is.
inline uint64_t PositionsOf(const RN5AWSearchState& search, uint16_t symbol, bool primary) {
  const RN5AWSymbolPositions::Slot& slot = search.positions.slots[symbol % RN5AWSymbolPositions::kSlots];
  if (!slot.shared) return slot.symbol != symbol ? 0 : primary ? slot.primary : slot.all;
  uint64_t positions = 0;
  for (uint32_t i = 0; i < search.symbolCount; ++i) {
    const RN5AWAcceptedSymbols::Slot* found = search.accepted[i].find(symbol);
    if (found && (!primary || (found->value & kAcceptedPrimary))) positions |= uint64_t{1} << i;
  }
  return positions;
}
