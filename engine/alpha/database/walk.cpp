// The walk: blocks of words are decoded column by column and tested together.
//
// Words lie in order of frequency, so neighbours have little in common and runs are short: testing one word at a time
// would spend its time on mispredicted branches. A block of 128 words is tested position by position instead, and a
// position is only decoded while some word of the block still passes.
#include "engine/alpha/database/walk.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/alpha/database/layout.h"
#include "engine/alpha/database/stream.h"

namespace {

using alpha::LdbStreams;

constexpr uint32_t kNoIndex = 0xFFFFFFFF;

void ResetCursors(const LdbStreams& streams, RN5AWLdbWalk& walk) {
  for (uint32_t p = 0; p < streams.list->positionCount; ++p) alpha::Reset(walk.cursors[p], streams.list->streams[p]);
}

// ---- Blocks ----

void DropFrom(RN5AWLdbWalk& walk, uint32_t count) {
  for (uint32_t i = count; i < kLdbBlock; ++i) walk.passing[i / 64] &= ~(uint64_t{1} << (i % 64));
}

// Decodes a kept column up to word `end` and returns how far it goes.
uint32_t ReadKept(const LdbStreams& streams, RN5AWLdbKeptColumns& kept, uint32_t position, uint32_t end,
                  uint8_t* codes) {
  uint32_t& decoded = kept.decoded[position];
  while (decoded < end) {
    const uint32_t asked = std::min(end - decoded, kLdbBlock);
    const uint32_t read = alpha::ReadColumn(streams, kept.cursors[position], decoded, asked, codes + decoded);
    decoded += read;
    if (read < asked) break;
  }
  return std::min(decoded, end);
}

// The codes of a position for the words of the block, decoded when first asked for. A stream that ends early ends the
// list there.
void FillColumn(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t position) {
  const uint32_t end = walk.blockStart + walk.blockCount;
  uint32_t count = 0;
  if (walk.kept && position < walk.kept->positions && end <= walk.kept->room) {
    uint8_t* codes = walk.kept->codes + size_t{position} * walk.kept->stride;
    count = std::max(ReadKept(streams, *walk.kept, position, end, codes), walk.blockStart) - walk.blockStart;
    walk.column[position] = codes + walk.blockStart;
  } else {
    uint8_t* codes = walk.columns[position];
    count = alpha::ReadColumn(streams, walk.cursors[position], walk.blockStart, walk.blockCount, codes);
    walk.column[position] = codes;
  }
  if (count < walk.blockCount) {
    walk.blockCount = count;
    DropFrom(walk, count);
  }
  walk.columnsFilled |= 1u << position;
}

inline const uint8_t* Column(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t position) {
  if (!(walk.columnsFilled >> position & 1)) FillColumn(streams, walk, position);
  return walk.column[position];
}

bool NonePassing(const RN5AWLdbWalk& walk) { return (walk.passing[0] | walk.passing[1]) == 0; }

// Keeps the words that have a 1 in `pass`, one byte for each word of the block.
void Keep(RN5AWLdbWalk& walk, const uint8_t* pass) {
  for (uint32_t half = 0; half < 2; ++half) {
    uint64_t bits = 0;
    for (uint32_t i = 0; i < 64; i += 8, pass += 8) {
      // The product gathers the last bits of eight bytes in its highest byte.
      const Bytes eight(pass, 8);
      bits |= ((eight.le32(0) | uint64_t{eight.le32(4)} << 32) * 0x0102040810204080u >> 56) << i;
    }
    walk.passing[half] &= bits;
  }
}

// One byte of `table` for each word, by its code. Written out because compilers make vectors of the plain loop that are
// slower than it.
void MapCodes(const uint8_t* column, const uint8_t* table, uint8_t* mapped) {
  for (uint32_t i = 0; i < kLdbBlock; i += 4) {
    const uint8_t four[4] = {table[column[i]], table[column[i + 1]], table[column[i + 2]], table[column[i + 3]]};
    std::memcpy(mapped + i, four, sizeof(four));
  }
}

// The words whose code has `bit` in the table of its position.
void FilterByFit(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t position, uint8_t bit) {
  constexpr int kFew = 16;
  const uint8_t* column = Column(streams, walk, position);
  const uint8_t* fits = walk.fits[position];
  if (std::popcount(walk.passing[0]) + std::popcount(walk.passing[1]) > kFew) {
    uint8_t pass[kLdbBlock];
    MapCodes(column, fits, pass);
    for (uint8_t& fit : pass) fit = (fit & bit) != 0;
    return Keep(walk, pass);
  }
  for (uint32_t half = 0; half < 2; ++half) {
    for (uint64_t left = walk.passing[half]; left != 0; left &= left - 1) {
      const uint32_t i = static_cast<uint32_t>(std::countr_zero(left));
      if (!(fits[column[half * 64 + i]] & bit)) walk.passing[half] &= ~(uint64_t{1} << i);
    }
  }
}

// The words of at least `length` symbols.
void FilterByLength(const LdbStreams& streams, RN5AWLdbWalk& walk, uint32_t length) {
  if (length == 0 || length > streams.list->positionCount) return;
  const uint8_t* column = Column(streams, walk, length - 1);
  const uint8_t terminator = static_cast<uint8_t>(streams.symbols->terminator);
  uint8_t pass[kLdbBlock];
  for (uint32_t i = 0; i < kLdbBlock; ++i) pass[i] = column[i] != terminator;
  Keep(walk, pass);
}

// ---- The three tests of a block ----

// What the bits of a table of fits mean. In a corrected walk bits 0 to 6 stand for the lengths that a word may have.
constexpr uint8_t kPlainFit = 0x80;
constexpr uint8_t kStemFit = 1;
constexpr uint8_t kPrimaryStemFit = 2;

void TestPlain(const LdbStreams& streams, RN5AWLdbWalk& walk) {
  for (uint32_t i = 0; i < walk.checked && !NonePassing(walk); ++i) {
    FilterByFit(streams, walk, walk.order[i], kPlainFit);
  }
}

void FilterByFirstSymbol(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  const uint8_t* column = Column(streams, walk, 0);
  uint8_t pass[kLdbBlock];
  for (uint32_t i = 0; i < kLdbBlock; ++i) pass[i] = masks.first.has(column[i]);
  Keep(walk, pass);
}

// A word passes with few enough positions outside the masks for its length, or, whatever its length, when it is a plain
// match: as typed, or a completion.
void TestCorrected(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  if (masks.filtersFirst) FilterByFirstSymbol(streams, masks, walk);
  FilterByLength(streams, walk, masks.minLength);
  if (NonePassing(walk)) return;

  // Column by column over the whole block: bytes without branches, which the compiler turns into vectors.
  const uint32_t positions = streams.list->positionCount;
  const uint8_t input = static_cast<uint8_t>(masks.inputLength);
  const uint8_t last = static_cast<uint8_t>(std::min<uint32_t>(masks.inputLength + masks.maxEdits, positions));
  const uint8_t terminator = static_cast<uint8_t>(streams.symbols->terminator);
  uint8_t length[kLdbBlock] = {};
  for (uint32_t p = 0; p < last; ++p) {
    const uint8_t* column = Column(streams, walk, p);
    for (uint32_t i = 0; i < kLdbBlock; ++i) length[i] = static_cast<uint8_t>(length[i] + (column[i] != terminator));
  }
  uint8_t lengthBits[kLdbMaxPositions + 1] = {};
  for (uint32_t k = 0; k <= 2u * masks.maxEdits; ++k) {
    const uint32_t wordLength = masks.inputLength - masks.maxEdits + k;
    if (wordLength <= kLdbMaxPositions) lengthBits[wordLength] = static_cast<uint8_t>(1u << k);
  }
  uint8_t lengthBit[kLdbBlock];
  MapCodes(length, lengthBits, lengthBit);

  uint8_t misses[kLdbBlock] = {};
  uint8_t plain[kLdbBlock];
  std::memset(plain, kPlainFit, sizeof(plain));
  for (uint32_t p = 0; p < last; ++p) {
    uint8_t fit[kLdbBlock];
    MapCodes(walk.column[p], walk.fits[p], fit);
    for (uint32_t i = 0; i < kLdbBlock; ++i) {
      misses[i] = static_cast<uint8_t>(misses[i] + ((fit[i] & lengthBit[i]) == 0));
      plain[i] = plain[i] & fit[i];
    }
  }
  // Past a word's end the terminator misses too, which is no edit; what a word lacks to the input's length is one each.
  const uint8_t limit = static_cast<uint8_t>(masks.maxEdits + last);
  uint8_t pass[kLdbBlock];
  for (uint32_t i = 0; i < kLdbBlock; ++i) {
    const uint8_t longer = std::max(length[i], input);
    pass[i] = static_cast<uint8_t>(misses[i] + longer <= limit) & static_cast<uint8_t>(lengthBit[i] != 0);
  }
  // A word that goes on behind the longest length can only be a completion.
  if (last < positions) {
    const uint8_t* beyond = Column(streams, walk, last);
    for (uint32_t i = 0; i < kLdbBlock; ++i) pass[i] = pass[i] & static_cast<uint8_t>(beyond[i] == terminator);
  }
  for (uint32_t i = 0; i < kLdbBlock; ++i) pass[i] = pass[i] | static_cast<uint8_t>(plain[i] != 0);
  Keep(walk, pass);
}

void TestStems(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  FilterByFit(streams, walk, 0, kStemFit);
  const uint32_t frequent = streams.list->frequentCount;
  if (masks.stemSwitch && walk.blockStart + kLdbBlock > frequent + 1) {
    const uint64_t any[2] = {walk.passing[0], walk.passing[1]};
    FilterByFit(streams, walk, 0, kPrimaryStemFit);
    for (uint32_t i = 0; i < kLdbBlock && walk.blockStart + i <= frequent; ++i) {
      walk.passing[i / 64] |= any[i / 64] & uint64_t{1} << (i % 64);
    }
  }
  if (masks.filtersSecond && streams.list->positionCount > 1) FilterByFit(streams, walk, 1, kStemFit);
  FilterByLength(streams, walk, masks.minLength);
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
      return TestPlain(streams, walk);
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
  const LdbStreams streams = alpha::StreamsOf(ling);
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

RN5AWLdbKeptColumns& KeptColumns(RN5AWLingCmnInfo* cmn) {
  return cmn->ldb.kept[cmn->ldb.secondKept != 0 && cmn->ldbLanguage == cmn->ldb.secondKept];
}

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

uint32_t Fit(const RN5AWLdbMasks& masks, uint8_t kind, uint32_t position, uint32_t code) {
  if (kind == kWalkStems && position == 1) return masks.second.has(code) ? kStemFit : 0;
  if (kind == kWalkStems) {
    return (masks.stemAny.has(code) ? kStemFit : 0) | (masks.stemPrimary.has(code) ? kPrimaryStemFit : 0);
  }
  uint32_t bits = masks.anyForm[position].has(code) ? kPlainFit : 0;
  if (kind == kWalkPlain) return bits;
  for (uint32_t k = 0; k <= 2u * masks.maxEdits; ++k) bits |= uint32_t{masks.shifted[k][position].has(code)} << k;
  return bits;
}

void PrepareFits(const LdbStreams& streams, const RN5AWLdbMasks& masks, RN5AWLdbWalk& walk) {
  const uint32_t looked = walk.kind == kWalkStems       ? 1u + masks.filtersSecond
                          : walk.kind == kWalkCorrected ? masks.inputLength + masks.maxEdits
                                                        : masks.checkedPositions;
  for (uint32_t p = 0; p < std::min<uint32_t>(looked, streams.list->positionCount); ++p) {
    std::memset(walk.fits[p], 0, sizeof(walk.fits[p]));
    for (uint32_t code = 0; code < streams.symbols->count; ++code) {
      walk.fits[p][code] = static_cast<uint8_t>(Fit(masks, walk.kind, p, code));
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

void _RN5AWLdbOpenColumns(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWLdbState& ldb = cmn->ldb;
  const RN5AWLdbWordList& list = ldb.lists[kLdbMainList];
  const uint32_t checksum = _RN5AWLdbImage(ling).be16(offsetof(LdbHead, checksum));
  RN5AWLdbKeptColumns& kept = KeptColumns(cmn);
  if (kept.room != 0 && kept.checksum == checksum && kept.list == list) return;

  const uint32_t codes = ldb.secondKept != 0 ? kLdbKeptCodes / 2 : kLdbKeptCodes;
  kept.list = list;
  kept.checksum = checksum;
  // A walk ends on a block that is not full, so there is room for one more.
  kept.room = (list.wordCount / kLdbBlock + 1) * kLdbBlock;
  kept.stride = kept.room + alpha::kColumnSlack;
  kept.positions = std::min<uint32_t>({codes / kept.stride, list.positionCount, kLdbKeptPositions});
  kept.codes = cmn->keptCodes + (&kept == ldb.kept ? 0 : codes);
  for (uint32_t p = 0; p < kept.positions; ++p) {
    kept.decoded[p] = 0;
    alpha::Reset(kept.cursors[p], list.streams[p]);
  }
}

void _RN5AWLdbStartWalk(RN5AWLingInfo* ling, uint16_t* word, uint16_t* wordLength, uint8_t fromStemMask) {
  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  const RN5AWLdbMasks& masks = ldb.masks;
  RN5AWLdbWalk& walk = ldb.walk;
  const LdbStreams streams = alpha::StreamsOf(ling);
  const uint32_t positions = streams.list->positionCount;

  walk.word = word;
  walk.wordLength = wordLength;
  walk.lastIndex = kNoIndex;
  *wordLength = 0;
  const bool tooLong = !fromStemMask && !ldb.endings.present && masks.inputLength > positions;
  walk.atEnd = masks.minLength > positions || tooLong || positions == 0;
  if (walk.atEnd) return;

  walk.kind = fromStemMask ? kWalkStems : masks.correction && masks.inputLength >= 3 ? kWalkCorrected : kWalkPlain;
  PrepareFits(streams, masks, walk);
  OrderPositions(*streams.list, masks, walk);
  ResetCursors(streams, walk);
  walk.kept = ldb.list == kLdbMainList ? &KeptColumns(ling->lingCmnInfo) : nullptr;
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
      walk.fits[0][code] = 0;
      FilterByFit(alpha::StreamsOf(ling), walk, 0, kPlainFit);
    }
  }
  Advance(ling);
}

void _RN5AWLdbNextStemWord(RN5AWLingInfo* ling) { Advance(ling); }
