// Single words of the word list: by their symbols, by their number, or close to what was typed.
#include <algorithm>
#include <cstring>

#include "engine/alpha/database/endings.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/stream.h"
#include "engine/alpha/database/walk.h"
#include "engine/core/symbols/class.h"

namespace {

// Accepts a symbol in either case. With a conversion, every symbol of the table that converts to one of them.
void AcceptSymbol(const RN5AWLingInfo* ling, uint16_t symbol, RN5AWLdbCodes& mask) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint16_t other = _RN5_SymToOtherCase(symbol, cmn->ldbLanguage);
  if (!ling->convertSymb) {
    mask.add(_RN5AWLdbSymbolToCode(cmn, symbol));
    mask.add(_RN5AWLdbSymbolToCode(cmn, other));
    return;
  }
  const RN5AWLdbSymbols& table = cmn->ldb.symbols;
  for (uint32_t code = 0; code < table.count; ++code) {
    if (code == table.endOfStream || code == table.skip || code == table.longRun || table.symbols[code] <= 1) continue;
    const uint16_t converted = _RN5AWConvertedSymbol(ling, table.symbols[code]);
    if (converted == symbol || converted == other) mask.add(code);
  }
}

// Only words of exactly `length` symbols, or with `allowShorter` up to it, get past these masks.
void PrepareLookup(RN5AWLingCmnInfo* cmn, uint32_t length, bool allowShorter) {
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  const uint32_t terminator = cmn->ldb.symbols.terminator;
  masks.inputLength = length;
  masks.correction = 0;
  masks.maxEdits = 0;
  masks.minLength = 0;
  masks.checkedPositions = length;
  for (uint32_t p = 0; p < length; ++p) {
    masks.anyForm[p] = {};
    if (allowShorter && p > 0) masks.anyForm[p].add(terminator);
  }
  if (length < cmn->ldb.lists[cmn->ldb.list].positionCount) {
    masks.anyForm[length] = {};
    masks.anyForm[length].add(terminator);
    masks.checkedPositions = length + 1;
  }
}

void AcceptInputSymbol(const RN5AWLingInfo* ling, const RN5SymbRecord& symbol, RN5AWLdbCodes& mask) {
  const uint32_t alternatives = std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives);
  for (uint32_t a = 0; a < alternatives; ++a) {
    const RN5SymbAlt& alternative = symbol.alternatives[a];
    for (uint32_t f = 0; f < std::min<uint32_t>(alternative.formCount, kMaxForms); ++f) {
      AcceptSymbol(ling, alternative.lower[f], mask);
      AcceptSymbol(ling, alternative.upper[f], mask);
    }
  }
}

// Symbols that differ even after case folding; more than one in three is too many.
bool IsCloseTo(const RN5AWLingCmnInfo* cmn, const uint16_t* word, const uint16_t* typed, uint32_t length,
               uint32_t* differences) {
  *differences = 0;
  for (uint32_t i = 0; i < length; ++i) {
    const uint32_t language = cmn->ldbLanguage;
    if (_RN5_SymToLowerByLang(word[i], language) == _RN5_SymToLowerByLang(typed[i], language)) continue;
    if (3 * ++*differences > i + 3) return false;
  }
  return true;
}

}  // namespace

uint16_t _RN5AWConvertedSymbol(const RN5AWLingInfo* ling, uint16_t symbol) {
  uint16_t converted = symbol;
  return ling->convertSymb && ling->convertSymb(ling->convertSymbData, &converted) == 0 ? converted : symbol;
}

uint32_t _RN5AWLdbSetLookupMasks(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint8_t allowShorter,
                                 uint8_t reversed) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (length > cmn->ldb.lists[cmn->ldb.list].positionCount) return kRn5Failed;
  PrepareLookup(cmn, length, allowShorter != 0);
  for (uint32_t p = 0; p < length; ++p) {
    AcceptSymbol(ling, symbols[reversed ? length - 1 - p : p], cmn->ldb.masks.anyForm[p]);
  }
  return kRn5Ok;
}

uint32_t _RN5AWLdbFindInputWords(RN5AWLingInfo* ling, uint32_t language, const uint16_t* symbols, uint32_t length,
                                 RN5AWLdbFoundWord* words, uint32_t start, uint8_t* exactFound, uint32_t* indexes,
                                 uint8_t* count, uint8_t* exactAt) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  *exactFound = 0;
  *count = 0;
  *exactAt = 0;
  if (LanguageNumber(language) == 0 || !(cmn->options.enabledDatabases & kAwLdb)) return kRn5NoWord;
  if (length == 0 || length > kLdbMaxPositions || start + length > kMaxInputSymbols) return kRn5NoWord;
  if (const uint32_t status = _RN5AWLdbEnsureLanguage(ling, language)) return status;
  if (length > cmn->ldb.lists[cmn->ldb.list].positionCount) return kRn5Failed;
  if (_RN5AWIsNonAlphabeticLdb(ling)) return kRn5NoWord;

  PrepareLookup(cmn, length, false);
  for (uint32_t p = 0; p < length; ++p) {
    AcceptInputSymbol(ling, cmn->wordSymbInfo->symbols[start + p], cmn->ldb.masks.anyForm[p]);
  }
  uint16_t word[kAwMaxWord];
  uint16_t wordLength = 0;
  for (_RN5AWLdbStartWalk(ling, word, &wordLength, 0); !LdbWalkEnded(cmn) && *count < kLdbMaxFoundWords;
       _RN5AWLdbNextWord(ling)) {
    if (cmn->ldb.endings.present && !_RN5AWLdbStandsAlone(ling, LdbWalkIndex(cmn))) continue;
    uint32_t differences = 0;
    if (wordLength != length || !IsCloseTo(cmn, word, symbols, length, &differences)) continue;
    if (differences == 0 && !*exactFound) {
      *exactFound = 1;
      *exactAt = *count;
    }
    words[*count].length = wordLength;
    std::memcpy(words[*count].symbols, word, sizeof(uint16_t) * wordLength);
    indexes[*count] = LdbWalkIndex(cmn) + 1;
    ++*count;
  }
  return *count > 0 ? kRn5WordFound : kRn5NoWord;
}

void _RN5AWLdbSelectWordList(RN5AWLingInfo* ling, uint32_t list) {
  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  ldb.list = list == kLdbEndingList && ldb.endings.present ? kLdbEndingList : kLdbMainList;
}

void _RN5AWLdbCountWords(RN5AWLingInfo* ling) {
  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  RN5AWLdbWordList& list = ldb.lists[ldb.list];
  RN5AWLdbCursor cursor;
  alpha::Reset(cursor, list.streams[list.positionCount - 1]);
  alpha::Seek(alpha::StreamsOf(ling), cursor, kLdbUnknownWord);
  list.wordCount = cursor.runEnd;
  list.frequentCount = cursor.runEnd / 20;
  if (ldb.list == kLdbMainList) _RN5AWLdbOpenColumns(ling);
}

uint32_t _RN5AWLdbWordAt(RN5AWLingInfo* ling, uint32_t index, uint16_t* symbols) {
  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  const alpha::LdbStreams streams = alpha::StreamsOf(ling);
  // The cursors are the walk's; they start again for an earlier word, and whenever a walk used them last.
  if (!ldb.walk.atEnd || ldb.walk.kind != kWalkSingleWords) {
    for (uint32_t p = 0; p < streams.list->positionCount; ++p) {
      alpha::Reset(ldb.walk.cursors[p], streams.list->streams[p]);
    }
    ldb.walk.atEnd = 1;
    ldb.walk.kind = kWalkSingleWords;
  }
  uint32_t length = 0;
  for (; length < streams.list->positionCount; ++length) {
    RN5AWLdbCursor& cursor = ldb.walk.cursors[length];
    if (index < cursor.runStart) alpha::Reset(cursor, streams.list->streams[length]);
    if (!alpha::Seek(streams, cursor, index)) return 0;
    const uint16_t symbol = streams.symbols->symbols[cursor.code & 0xFF];
    if (symbol == 0) break;
    symbols[length] = symbol;
  }
  return length;
}

uint32_t _RN5AWLdbBinarySearch(const RN5AWLingInfo* ling, uint32_t table, uint32_t key, uint32_t count,
                               uint32_t entrySize, uint32_t* index, uint32_t* entry) {
  const Bytes image = _RN5AWLdbImage(ling);
  const uint32_t wanted = entrySize == 2 ? key >> 8 & 0xFFFF : key >> 8;
  uint32_t low = 0;
  uint32_t high = count;
  while (low < high) {
    const uint32_t middle = low + (high - low) / 2;
    const size_t at = size_t{table} + size_t{middle} * entrySize;
    const uint32_t found = entrySize == 2 ? image.be16(at) : image.be24(at);
    if (found == wanted) {
      *index = middle;
      *entry = static_cast<uint32_t>(at);
      return 1;
    }
    if (found < wanted) {
      low = middle + 1;
    } else {
      high = middle;
    }
  }
  return 0;
}
