// Puts the database of a language in force: checks the image and reads its tables.
#include "engine/alpha/database/image.h"

#include <algorithm>
#include <cstring>

#include "base/hash.h"
#include "engine/alpha/database/layout.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kNumberNotServed = 196;

// Bytes past the end of a short image count as 0.
LdbHead ReadHead(Bytes image) {
  LdbHead head{};
  if (!image.empty()) std::memcpy(&head, image.data(), std::min(image.size(), sizeof(head)));
  return head;
}

uint32_t CheckHead(const LdbHead& head, uint32_t language) {
  if (head.formatVersion != kLdbFormatVersion) return kRn5DatabaseVersion;
  if (head.databaseType != kLdbAlphabetic) return kRn5DatabaseKind;
  if (head.encoding < 1 || head.encoding > 3) return kRn5DatabaseHeader;
  if (head.magic != kLdbMagic) return kRn5DatabaseMagic;
  if (head.language != (language & 0xFF) || head.variant != (language >> 8 & 0xFF)) return kRn5DatabaseLanguage;
  return kRn5Ok;
}

bool IsSpecial(uint16_t symbol) {
  return symbol == kLdbEndSymbol || symbol == kLdbSkipSymbol || symbol == kLdbLongRunSymbol;
}

void NoteSymbol(RN5AWLdbSymbols* table, uint16_t code, uint16_t symbol, uint32_t language) {
  table->symbols[code] = symbol;
  if (symbol < 256) {
    table->codeOf[symbol] = code;
  } else {
    table->wideLowest = table->wideCount ? std::min(table->wideLowest, symbol) : symbol;
    table->wideHighest = std::max(table->wideHighest, symbol);
    ++table->wideCount;
  }
  if (symbol == 0) table->terminator = code;
  if (symbol == kLdbEndSymbol) table->endOfStream = code;
  if (symbol == kLdbSkipSymbol) table->skip = code;
  if (symbol == kLdbLongRunSymbol) table->longRun = code;
  if (symbol == 0 || IsSpecial(symbol)) return;
  if (_RN5_IsFreeChar(symbol)) table->freeCodes.add(code);
  table->upperCase = static_cast<uint16_t>(table->upperCase + RN5SymIsUpper(symbol, language));
}

uint32_t ReadSymbols(Bytes image, size_t at, uint32_t count, uint32_t language, RN5AWLdbSymbols* table) {
  *table = {};
  table->count = static_cast<uint16_t>(count);
  std::fill_n(table->codeOf, 256, static_cast<uint16_t>(kLdbNoCode));
  table->terminator = table->endOfStream = table->skip = table->longRun = static_cast<uint16_t>(kLdbNoCode);
  bool unassigned = false;
  for (uint32_t code = 0; code < count; ++code) {
    const uint16_t symbol = image.be16(at + 2 * size_t{code});
    NoteSymbol(table, static_cast<uint16_t>(code), symbol, language);
    unassigned |= _RN5_GetSymbolClass(symbol) == kSymbolOther && !IsSpecial(symbol);
  }
  const uint32_t missing = kLdbNoCode;
  if (table->terminator == missing || table->endOfStream == missing || table->skip == missing ||
      table->longRun == missing) {
    return kRn5DatabaseDamaged;
  }
  return unassigned ? kRn5DatabaseHeader : kRn5Ok;
}

// Every position comes once, whatever the file says.
void ReadOrder(Bytes image, size_t at, RN5AWLdbWordList* list) {
  uint32_t seen = 0;
  uint32_t count = 0;
  for (uint32_t i = 0; i < list->positionCount; ++i) {
    const uint8_t position = image.u8(at + i);
    if (position >= list->positionCount || (seen >> position & 1)) continue;
    seen |= 1u << position;
    list->order[count++] = position;
  }
  for (uint32_t p = 0; p < list->positionCount; ++p) {
    if (!(seen >> p & 1)) list->order[count++] = static_cast<uint8_t>(p);
  }
}

// The modules follow one another, each with its type and length. A length that leads no further ends the chain.
template <typename IsWanted>
Bytes WalkModules(const RN5AWLingInfo* ling, IsWanted isWanted) {
  const Bytes image = _RN5AWLdbImage(ling);
  const RN5AWLdbWordList& list = ling->lingCmnInfo->ldb.lists[kLdbMainList];
  Bytes rest = image.from(list.streams[list.positionCount]);
  const uint32_t count = image.u8(offsetof(LdbHead, moduleCount)) >> 2;
  for (uint32_t number = 0; number < count; ++number) {
    const LdbModuleHead* head = rest.as<LdbModuleHead>();
    if (!head || head->length < sizeof(LdbModuleHead)) break;
    if (isWanted(number, head->type)) return rest.part(0, std::min<size_t>(head->length, rest.size()));
    rest = rest.from(head->length);
  }
  return {};
}

uint32_t ReadImage(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  ling->ldbData = nullptr;
  ling->ldbSize = 0;
  if (const uint32_t status = ling->ldbReadData(ling, &ling->ldbData, &ling->ldbSize)) return status;
  const Bytes image = _RN5AWLdbImage(ling);
  if (const uint32_t status = CheckHead(ReadHead(image), cmn->ldbLanguage)) return status;
  cmn->ldb.list = kLdbMainList;
  cmn->ldb.endings = {};
  return _RN5AWLdbReadSymbolTables(image, sizeof(LdbHead), cmn->ldbLanguage, &cmn->ldb.lists[kLdbMainList],
                                   &cmn->ldb.symbols);
}

}  // namespace

uint32_t _RN5AWLdbReadSymbolTables(Bytes image, size_t at, uint32_t language, RN5AWLdbWordList* list,
                                   RN5AWLdbSymbols* symbols) {
  *list = {};
  const uint32_t positions = image.u8(at);
  if (positions < 1 || positions > kLdbMaxPositions) return kRn5DatabaseDamaged;
  list->positionCount = static_cast<uint8_t>(positions);
  ReadOrder(image, at + 1, list);

  const size_t symbolsAt = at + 1 + 4 * positions;
  const uint32_t count = image.be16(symbolsAt);
  if (count > kLdbMaxCodes) return kRn5DatabaseDamaged;
  if (symbols) {
    if (const uint32_t status = ReadSymbols(image, symbolsAt + 2, count, language, symbols)) return status;
  }

  const size_t codesAt = symbolsAt + 2 + 2 * count;
  const size_t offsetsAt = codesAt + 2 * kLdbByteCodes;
  if (!image.has(offsetsAt, 3 * (positions + 1))) return kRn5DatabaseDamaged;
  for (uint32_t b = 0; b < kLdbByteCodes; ++b) {
    list->byteRuns[b] = static_cast<uint16_t>(image.u8(codesAt + b) << 8 | image.u8(codesAt + kLdbByteCodes + b));
  }
  for (uint32_t p = 0; p <= positions; ++p) {
    list->streams[p] = image.be24(offsetsAt + 3 * p);
    const size_t limit = p < positions ? image.size() - 1 : image.size();
    if (list->streams[p] > limit) return kRn5DatabaseDamaged;
  }
  return kRn5Ok;
}

uint32_t _RN5AWLdbActivate(RN5AWLingInfo* ling, uint32_t language) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (LanguageNumber(language) == kNumberNotServed) return kRn5LanguageNotServed;
  if (WithVariant(language) == cmn->ldbLanguage) _RN5AWLdbClearLookups(cmn);
  cmn->ldbLanguage = language;
  if (!cmn->wordSymbInfo->localeSet) cmn->wordSymbInfo->locale = language;
  ling->ldbMarker = 0;
  if (!ling->ldbReadData) return kRn5NoDatabaseCallback;
  cmn->ldbLanguage = WithVariant(language);
  if (LanguageNumber(language) == 0) {
    _RN5AWLdbForget(ling);
    return kRn5Ok;
  }

  if (const uint32_t status = ReadImage(ling)) return status;
  cmn->options.enabledDatabases |= kAwLdb;
  _RN5AWLdbCountWords(ling);
  _RN5AWSetUpLdbSubstitutions(ling);
  if (const uint32_t status = _RN5AWLdbReadModules(ling)) return status;
  ling->ldbMarker = kRn5InitMarker;
  return kRn5Ok;
}

uint32_t _RN5AWLdbEnsureLanguage(RN5AWLingInfo* ling, uint32_t language) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!(cmn->options.enabledDatabases & kAwLdb)) return kRn5NotInitialised;
  if (WithVariant(language) == cmn->ldbLanguage && ling->ldbMarker == kRn5InitMarker) return kRn5Ok;
  return _RN5AWLdbActivate(ling, language);
}

void _RN5AWLdbForget(RN5AWLingInfo* ling) {
  ling->ldbMarker = 0;
  ling->ldbData = nullptr;
  ling->ldbSize = 0;
}

Bytes _RN5AWLdbModule(const RN5AWLingInfo* ling, uint8_t type) {
  return WalkModules(ling, [type](uint32_t, uint8_t found) { return found == type; });
}

Bytes _RN5AWLdbModuleAt(const RN5AWLingInfo* ling, uint32_t number) {
  return WalkModules(ling, [number](uint32_t at, uint8_t) { return at == number; });
}

uint32_t RN5AWLdbInit(RN5AWLingInfo* ling, RN5AWLdbReadData readData) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  ling->ldbMarker = 0;
  if (!readData) return kRn5OutOfRange;
  ling->ldbReadData = readData;
  _RN5AWLdbClearLookups(ling->lingCmnInfo);
  return kRn5Ok;
}

uint32_t RN5AWLdbValidate(RN5AWLingInfo* ling, uint32_t language, RN5AWLdbReadData readData) {
  if (!ling || !readData) return kRn5NullArgument;
  if (ling->initMarker != kRn5InitMarker) return kRn5NotInitialised;
  if (!ling->lingCmnInfo) return kRn5NullArgument;
  if (LanguageNumber(language) == 0) return kRn5DatabaseLanguage;

  // The callback asks the record which language is wanted.
  ling->lingCmnInfo->ldbLanguage = WithVariant(language);
  const RN5AWLdbReadData saved = ling->ldbReadData;
  ling->ldbReadData = readData;
  const uint8_t* data = nullptr;
  uint32_t size = 0;
  const uint32_t status = readData(ling, &data, &size);
  ling->ldbReadData = saved;
  ling->lingCmnInfo->ldbLanguage = 0;
  _RN5AWLdbForget(ling);
  if (status != kRn5Ok) return status;

  const Bytes image(data, size);
  if (image.size() < sizeof(LdbHead)) return kRn5DatabaseDamaged;
  constexpr size_t kChecksumAt = offsetof(LdbHead, checksum);
  const uint32_t head = Hash(image.data(), kChecksumAt);
  const uint32_t sum = Hash(image.data() + sizeof(LdbHead), image.size() - sizeof(LdbHead), head);
  return (sum & 0xFFFF) == image.be16(kChecksumAt) ? kRn5Ok : kRn5DatabaseDamaged;
}

uint32_t RN5AWRegisterMDB(RN5AWLingInfo* ling, RN5AWMdbReadData readData) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!readData) return kRn5NullArgument;
  ling->mdbReadData = readData;
  ling->mdbRegistered = 1;
  ling->lingCmnInfo->options.enabledDatabases |= kAwMakerDatabase;
  return kRn5Ok;
}

uint32_t RN5AWUnregisterMDB(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  ling->mdbReadData = nullptr;
  ling->mdbRegistered = 0;
  ling->lingCmnInfo->options.enabledDatabases &= static_cast<uint8_t>(~kAwMakerDatabase);
  return kRn5Ok;
}
