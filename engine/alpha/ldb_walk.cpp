// The walk: blocks of words are decoded column by column and tested together.
//
// Words lie in order of frequency, so neighbours have little in common and runs are short: testing one word at a time
// would spend its time on mispredicted branches. A block of 128 words is tested position by position instead, and a
// position is only decoded while some word of the block still passes.
#include "engine/alpha/ldb_walk.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/alpha/ldb.h"
#include "engine/alpha/ldb_lookup.h"
#include "engine/alpha/ldb_stream.h"
#include "engine/core/symbol_class.h"

namespace {

using alpha::LdbStreams;

constexpr uint32_t kNoIndex = 0xFFFFFFFF;

LdbStreams Streams(const RN5AWLingInfo* ling) {
  const RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  return {_RN5AWLdbImage(ling), &ldb.symbols, &ldb.lists[ldb.list]};
}

void ResetCursors(const LdbStreams& streams, RN5AWLdbWalk& walk) {
  for (uint32_t p = 0; p < streams.list->positionCount; ++p) alpha::Reset(walk.cursors[p], streams.list->streams[p]);
}

// ---- Blocks ----

void DropFrom(RN5AWLdbWalk& walk, uint32_t count) {
  for (uint32_t i = count; i < kLdbBlock; ++i) walk.passing[i / 64] &= ~(uint64_t{1} << (i % 64));
}

// The codes of a position for the words of the block, decoded when first asked for. A stream that ends early ends the
// list there.
const uint8_t* Column(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t position) {
  uint8_t* column = walk.columns[position];
  if (walk.columnsFilled >> position & 1) return column;
  const uint32_t count = alpha::ReadColumn(streams, walk.cursors[position], walk.blockStart, walk.blockCount, column);
  if (count < walk.blockCount) {
    walk.blockCount = count;
    DropFrom(walk, count);
  }
  walk.columnsFilled |= 1u << position;
  return column;
}

bool NonePassing(const RN5AWLdbWalk& walk) { return (walk.passing[0] | walk.passing[1]) == 0; }

// Calls `keep(index, code)` for every word of the block that still passes.
template <typename Keep>
void Filter(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t position, Keep keep) {
  const uint8_t* column = Column(streams, walk, position);
  for (uint32_t half = 0; half < 2; ++half) {
    for (uint64_t left = walk.passing[half]; left != 0; left &= left - 1) {
      const uint32_t bit = static_cast<uint32_t>(std::countr_zero(left));
      if (!keep(half * 64 + bit, column[half * 64 + bit])) walk.passing[half] &= ~(uint64_t{1} << bit);
    }
  }
}

void FilterByMask(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t position, const RN5AWLdbCodes& mask) {
  Filter(streams, walk, position, [&](uint32_t, uint32_t code) { return mask.has(code); });
}

// ---- The three tests of a block ----

void TestPlain(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  for (uint32_t i = 0; i < walk.checked && !NonePassing(walk); ++i) {
    FilterByMask(streams, walk, walk.order[i], masks.anyForm[walk.order[i]]);
  }
}

// A word passes with few enough positions outside the masks for its length, or, whatever its length, when it is a plain
// match: as typed, or a completion.
void TestCorrected(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  const uint32_t positions = streams.list->positionCount;
  if (masks.filtersFirst) FilterByMask(streams, walk, 0, masks.first);
  if (masks.minLength > 0 && masks.minLength <= positions) {
    Filter(streams, walk, masks.minLength - 1u,
           [&](uint32_t, uint32_t code) { return code != streams.symbols->terminator; });
  }
  if (NonePassing(walk)) return;

  const uint64_t candidates[2] = {walk.passing[0], walk.passing[1]};
  TestPlain(streams, masks, walk);
  const uint64_t plain[2] = {walk.passing[0], walk.passing[1]};
  walk.passing[0] = candidates[0];
  walk.passing[1] = candidates[1];

  // Column by column over the whole block: bytes without branches, which the compiler turns into vectors.
  const uint32_t shortest = masks.inputLength > masks.maxEdits ? masks.inputLength - masks.maxEdits : 0;
  const uint32_t last = std::min<uint32_t>(masks.inputLength + masks.maxEdits, positions);
  const uint8_t terminator = static_cast<uint8_t>(streams.symbols->terminator);
  uint8_t length[kLdbBlock] = {};
  uint8_t misses[kLdbBlock] = {};
  for (uint32_t p = 0; p < last; ++p) {
    const uint8_t* column = Column(streams, walk, p);
    for (uint32_t i = 0; i < kLdbBlock; ++i) length[i] = static_cast<uint8_t>(length[i] + (column[i] != terminator));
  }
  uint8_t lengthBit[kLdbBlock];
  for (uint32_t i = 0; i < kLdbBlock; ++i) {
    lengthBit[i] = length[i] < shortest ? 0 : static_cast<uint8_t>(1u << (length[i] - shortest));
  }
  for (uint32_t p = 0; p < last; ++p) {
    const uint8_t* column = walk.columns[p];
    const uint8_t* fits = walk.fits[p];
    for (uint32_t i = 0; i < kLdbBlock; ++i) {
      misses[i] = static_cast<uint8_t>(misses[i] + ((fits[column[i]] & lengthBit[i]) == 0));
    }
  }
  // Past a word's end the terminator misses too; those misses are no edits.
  const uint8_t* beyond = last < positions ? Column(streams, walk, last) : nullptr;
  for (uint32_t i = 0; i < walk.blockCount; ++i) {
    const uint32_t missing = length[i] < masks.inputLength ? masks.inputLength - length[i] : 0;
    const bool fitsLength = length[i] >= shortest && (!beyond || beyond[i] == terminator);
    const bool close = fitsLength && misses[i] - (last - length[i]) + missing <= masks.maxEdits;
    if (!close && !(plain[i / 64] >> (i % 64) & 1)) walk.passing[i / 64] &= ~(uint64_t{1} << (i % 64));
  }
}

void TestStems(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  const uint32_t frequent = streams.list->frequentCount;
  Filter(streams, walk, 0, [&](uint32_t i, uint32_t code) {
    const bool primaryOnly = masks.stemSwitch && walk.blockStart + i > frequent;
    return (primaryOnly ? masks.stemPrimary : masks.stemAny).has(code);
  });
  if (masks.minLength > 0 && masks.minLength <= streams.list->positionCount && !NonePassing(walk)) {
    Filter(streams, walk, masks.minLength - 1u,
           [&](uint32_t, uint32_t code) { return code != streams.symbols->terminator; });
  }
}

// Decodes and tests the block that begins at word `start`.
void LoadBlock(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk, uint32_t start) {
  walk.blockStart = start;
  walk.blockCount = kLdbBlock;
  walk.columnsFilled = 0;
  walk.passing[0] = walk.passing[1] = ~uint64_t{0};
  // The first position tells how many words there are.
  Column(streams, walk, walk.kind == kWalkPlain && walk.checked > 0 ? walk.order[0] : 0);
  if (walk.blockCount == 0) return;
  switch (walk.kind) {
    case kWalkPlain:
      return TestPlain(streams, masks, walk);
    case kWalkCorrected:
      return TestCorrected(streams, masks, walk);
    default:
      return TestStems(streams, masks, walk);
  }
}

// Writes the symbols of word `index` of the block. Its length is the place of the terminator.
uint32_t Decode(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t index, uint16_t* word) {
  uint32_t length = 0;
  for (; length < streams.list->positionCount; ++length) {
    const uint8_t* column = Column(streams, walk, length);
    if (index >= walk.blockCount) return 0;  // the stream of this position ends before the word
    const uint16_t symbol = streams.symbols->symbols[column[index]];
    if (symbol == 0) break;
    word[length] = symbol;
  }
  return length;
}

void Advance(RN5AWLingInfo* ling) {
  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  RN5AWLdbWalk& walk = ldb.walk;
  const LdbStreams streams = Streams(ling);
  while (!walk.atEnd) {
    for (uint32_t half = 0; half < 2; ++half) {
      while (walk.passing[half] != 0) {
        const uint32_t index = half * 64 + static_cast<uint32_t>(std::countr_zero(walk.passing[half]));
        walk.passing[half] &= walk.passing[half] - 1;
        const uint32_t length = Decode(streams, walk, index, walk.word);
        if (length == 0) continue;
        *walk.wordLength = static_cast<uint16_t>(length);
        walk.lastIndex = walk.blockStart + index;
        return;
      }
    }
    if (walk.blockCount < kLdbBlock) {
      walk.atEnd = 1;
      break;
    }
    LoadBlock(streams, ldb.masks, walk, walk.blockStart + kLdbBlock);
  }
}

// ---- Start ----

// The header's search order restricted to the positions that are checked, then the further ones.
void OrderPositions(const RN5AWLdbWordList& list, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  const uint32_t checked = std::min<uint32_t>(masks.checkedPositions, list.positionCount);
  uint32_t count = 0;
  for (uint32_t i = 0; i < list.positionCount; ++i) {
    if (list.order[i] < checked) walk.order[count++] = list.order[i];
  }
  walk.checked = count;
  for (uint32_t p = checked; p < list.positionCount; ++p) walk.order[count++] = static_cast<uint8_t>(p);
}

void PrepareFits(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  const uint32_t last = std::min<uint32_t>(masks.inputLength + masks.maxEdits, streams.list->positionCount);
  for (uint32_t p = 0; p < last; ++p) {
    std::memset(walk.fits[p], 0, sizeof(walk.fits[p]));
    for (uint32_t code = 0; code < streams.symbols->count; ++code) {
      uint32_t bits = 0;
      for (uint32_t k = 0; k <= 2u * masks.maxEdits; ++k) bits |= uint32_t{masks.shifted[k][p].has(code)} << k;
      walk.fits[p][code] = static_cast<uint8_t>(bits);
    }
  }
}

}  // namespace

uint32_t _RN5AWLdbSymbolToCode(const RN5AWLingCmnInfo* cmn, uint16_t symbol) {
  const RN5AWLdbSymbols& table = cmn->ldb.symbols;
  if (symbol < 256) return table.codeOf[symbol];
  if (table.wideCount == 0 || symbol < table.wideLowest || symbol > table.wideHighest) return kLdbNoCode;
  const uint16_t* end = table.symbols + table.count;
  const uint16_t* found = std::find(table.symbols, end, symbol);
  return found == end ? kLdbNoCode : static_cast<uint32_t>(found - table.symbols);
}

void _RN5AWLdbStartWalk(RN5AWLingInfo* ling, uint16_t* word, uint16_t* wordLength, uint8_t fromStemMask) {
  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  const RN5AWLdbMasks& masks = ldb.masks;
  RN5AWLdbWalk& walk = ldb.walk;
  const LdbStreams streams = Streams(ling);
  const uint32_t positions = streams.list->positionCount;

  walk.word = word;
  walk.wordLength = wordLength;
  walk.lastIndex = kNoIndex;
  *wordLength = 0;
  const bool tooLong = !fromStemMask && !ldb.endings.present && masks.inputLength > positions;
  walk.atEnd = masks.minLength > positions || tooLong || positions == 0;
  if (walk.atEnd) return;

  walk.kind = fromStemMask ? kWalkStems : masks.correction && masks.inputLength >= 3 ? kWalkCorrected : kWalkPlain;
  if (walk.kind == kWalkCorrected) PrepareFits(streams, masks, walk);
  OrderPositions(*streams.list, masks, walk);
  ResetCursors(streams, walk);
  LoadBlock(streams, masks, walk, 0);
  Advance(ling);
}

void _RN5AWLdbNextWord(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  RN5AWLdbWalk& walk = cmn->ldb.walk;
  // Where words may not be longer than one symbol, each symbol is offered once.
  if (walk.kind == kWalkPlain && cmn->build.maxCompletionLength == 1 && !walk.atEnd && *walk.wordLength == 1) {
    const uint32_t code = _RN5AWLdbSymbolToCode(cmn, walk.word[0]);
    if (code < kLdbMaxCodes) {
      masks.anyForm[0].remove(code);
      masks.primaryForm[0].remove(code);
      masks.probability[0][code] = 0;
      FilterByMask(Streams(ling), walk, 0, masks.anyForm[0]);
    }
  }
  Advance(ling);
}

void _RN5AWLdbNextStemWord(RN5AWLingInfo* ling) { Advance(ling); }
