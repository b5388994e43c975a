// Fills a slot from its image: where the tables are, and the small tables that every search needs.
//
// Numbers that steer fixed arrays are checked here, once, and so is where the tables begin. What merely points beyond
// the image from inside them is left to the readers, which find zeros there.
#include <algorithm>

#include "engine/chinese/database/header.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/state/build_cache.h"

namespace {

constexpr uint32_t kMinRarityGap = 4;

// False when a table lies outside the image: what is left of the database must not pass for all of it.
bool ReadTableOffsets(const CpLdbHeader& header, Bytes image, bool mainDatabase, RN5CPLdbTables* tables) {
  bool inside = true;
  const auto offset = [&](uint32_t at) {
    inside = inside && at < image.size();
    return at;
  };
  tables->bopomofo = offset(header.bopomofo);
  tables->pinyin = offset(header.pinyin);
  tables->phrase = offset(header.phrase);
  tables->stroke = offset(header.stroke);
  tables->pidToChar = offset(header.pidToChar);
  tables->pidsByChar = offset(header.pidsByChar);
  tables->frequency = offset(header.frequency);
  tables->pidToStroke = offset(header.pidToStroke);
  tables->strokeToPid = offset(header.strokeToPid);
  tables->smartPunct = offset(header.smartPunct);
  tables->commonInContext = offset(header.commonInContext);
  tables->commonAlone = offset(header.commonAlone);
  tables->names = offset(header.names);
  tables->segmentation = offset(header.segmentation);
  tables->cangjie = offset(header.cangjie);
  tables->bilingual = offset(header.bilingual);
  if (mainDatabase) {
    tables->variants = offset(header.variants);
    tables->nlm = offset(header.nlm);
  }
  return inside;
}

void ReadVariants(Bytes image, uint32_t table, RN5CPVariants* variants) {
  *variants = {};
  if (table == 0) return;
  variants->simplifiedCount = image.be16(table);
  variants->traditionalCount = image.be16(table + 2);
  variants->simplified = table + 4;
  variants->traditional = variants->simplified + 4 * variants->simplifiedCount;
}

// Reads one list of syllables and returns where it ends, or 0 when it doesn't fit its array.
uint32_t ReadSyllables(Bytes image, uint32_t table, uint32_t width, uint16_t* count, uint32_t* records) {
  const uint32_t list = table + image.be16(table);
  *count = image.be16(list);
  if (*count > kCpMaxSyllables) return 0;
  const uint32_t first = list + 2;
  for (uint32_t i = 0; i < *count; ++i) records[i] = image.be32(first + width * i) >> (32 - 8 * width);
  return first + width * *count;
}

RN5Status ReadSyllableTables(Bytes image, RN5CPLdbSlot* slot) {
  RN5CPLdbTables& tables = slot->tables;
  // With both scripts each record also holds the number of a syllable of the other one: a byte more.
  const uint32_t cross = tables.bopomofo != 0 && tables.pinyin != 0 ? 1 : 0;
  uint32_t end = 0;
  uint16_t count = 0;
  if (tables.pinyin != 0) {
    end = ReadSyllables(image, tables.pinyin, 3 + cross, &slot->pinyinCount, slot->pinyinRecords);
    if (end == 0) return kRn5DatabaseHeader;
    count = slot->pinyinCount;
    tables.tone = tables.pinyin + image.be16(tables.pinyin + 2);
  }
  if (tables.bopomofo != 0) {
    end = ReadSyllables(image, tables.bopomofo, 2 + cross, &slot->bopomofoCount, slot->bopomofoRecords);
    if (end == 0) return kRn5DatabaseHeader;
    count = slot->bopomofoCount;
    tables.tone = tables.bopomofo + image.be16(tables.bopomofo + 2);
  }
  if (end == 0) return kRn5Ok;
  for (uint32_t i = 0; i <= count; ++i) {
    // Every walk from one start to the next relies on their order.
    const uint16_t start = image.be16(end + 2 * i);
    slot->pidStarts[i] = i == 0 ? start : std::max(start, slot->pidStarts[i - 1]);
  }
  return kRn5Ok;
}

void ReadPidCounts(const CpLdbHeader& header, Bytes image, RN5CPLdbSlot* slot) {
  slot->totalPids = slot->tables.pidToChar != 0 ? image.be16(slot->tables.pidToChar + 4) : uint16_t{0};
  slot->knownPids = static_cast<uint16_t>(std::max(0, int{slot->totalPids} - int{header.rarePids}));
  slot->regularPids = static_cast<uint16_t>(std::max(0, int{slot->knownPids} - int{header.alternatePids}));
}

// Readings that hardly anybody means: more than a step below the character's main reading.
void CollectRareAlternates(const RN5CPLingInfo* ling, uint32_t number, uint32_t alternates) {
  RN5CPLdbSlot& slot = *ling->slots[number];
  if (slot.tables.pidsByChar == 0) return;
  const uint32_t count = slot.totalPids > alternates ? slot.totalPids - alternates : 0;
  uint16_t runCharacter = 0;
  uint32_t runFrequency = 0;
  for (uint32_t i = 0; i < count && slot.rareAlternateCount < kCpMaxRareAlternates; ++i) {
    const uint16_t pid = RN5_CP_LdbReadWord(ling, number, slot.tables.pidsByChar + 2 * i);
    const uint16_t character = RN5_CP_LdbReadWord(ling, number, slot.tables.pidToChar + 6 + 2 * pid);
    const uint32_t frequency = RN5_CP_FreqLookup(ling, number, pid);
    if (i == 0 || character != runCharacter) {
      runCharacter = character;
      runFrequency = frequency;
    } else if (frequency + kMinRarityGap < runFrequency) {
      slot.rareAlternates[slot.rareAlternateCount++] = pid;
    }
  }
  std::sort(slot.rareAlternates, slot.rareAlternates + slot.rareAlternateCount);
}

void ReadStrokeHead(Bytes image, uint32_t table, RN5CPStrokeHead* stroke) {
  if (table == 0) return;
  stroke->ordinaryIds = image.be16(table);
  stroke->components = table + image.be16(table + 2);
  stroke->extraStrokes = table + image.be16(table + 4);
  stroke->firstComponent = image.be16(stroke->components);
  stroke->lastComponent = image.be16(stroke->components + 2);
}

void ReadPhraseHead(Bytes image, RN5CPLdbSlot* slot) {
  const uint32_t table = slot->tables.phrase;
  if (table == 0) return;
  slot->tables.phraseIndex = table + image.be16(table + 6);
  slot->tables.phraseData = table + image.be16(table + 8);
  slot->phraseGroupCount = std::max<uint8_t>(image.u8(table + 10), 1);
  const uint32_t last = slot->phraseGroupCount - 1;
  for (uint32_t i = 0; i < last; ++i) {
    slot->phraseGroupEnds[i] = static_cast<uint16_t>(std::max(image.be16(table + 11 + 2 * i) - 1, 0));
  }
  slot->phraseGroupEnds[last] = slot->regularPids;
}

}  // namespace

RN5Status RN5_CP_LdbLoadDirectory(RN5CPLingInfo* ling, uint32_t number) {
  RN5CPLdbSlot& slot = *ling->slots[number];
  RN5CPLdbSlot fresh = {};
  fresh.categoryId = slot.categoryId;
  fresh.image = slot.image;
  fresh.size = slot.size;
  slot = fresh;
  ForgetLookups(ling);

  const bool mainDatabase = number == 0;
  const Bytes image = LdbImage(ling, number);
  const CpLdbHeader header = ReadCpLdbHeader(image);
  if (!ReadTableOffsets(header, image, mainDatabase, &slot.tables)) return kRn5DatabaseHeader;
  if (mainDatabase) {
    ling->nlm = {};
    if (slot.tables.nlm != 0) {
      if (const RN5Status status = RN5_CP_NLM_HeaderInit(ling, slot.tables.nlm)) return status;
    }
  }
  if (slot.tables.bilingual != 0) {
    if (const RN5Status status = RN5_CP_BILING_HeaderInit(ling, number, slot.tables.bilingual)) return status;
  }
  if (mainDatabase) ReadVariants(image, slot.tables.variants, &ling->variants);
  if (const RN5Status status = ReadSyllableTables(image, &slot)) return status;
  ReadPidCounts(header, image, &slot);
  CollectRareAlternates(ling, number, header.alternatePids);
  ReadStrokeHead(image, slot.tables.stroke, &slot.stroke);
  ReadPhraseHead(image, &slot);
  slot.priority = kCpNeutralPriority;

  if (!mainDatabase) return kRn5Ok;
  if (!HasPhoneticTable(slot) && slot.tables.stroke == 0) return kRn5DatabaseNumber;
  if (slot.tables.commonAlone == 0 && slot.tables.commonInContext == 0) ling->options &= ~kCpOptionCommonChar;
  if (slot.tables.names == 0) ling->options &= ~kCpOptionNameInput;
  return kRn5Ok;
}

uint16_t RN5_CP_LdbCompatTag(const RN5CPLingInfo* ling) {
  const Bytes image = LdbImage(ling, 0);
  const RN5CPLdbTables& tables = ling->slots[0]->tables;
  uint32_t tag = image.u8(45) >> 6 | (image.u8(40) & 3) << 2 | 0x80 | image.u8(47) << 8;
  if (tables.pinyin != 0) tag |= 0x10;
  if (tables.bopomofo != 0) tag |= 0x20;
  if (tables.stroke != 0) tag |= 0x40;
  return static_cast<uint16_t>(tag);
}

// ---- Heads of two tables that belong to other parts of the engine ----

namespace {

bool IsPackedWidth(uint8_t bits) { return bits >= 8 && bits <= 32 && bits % 8 == 0; }

RN5CPNlmArray NlmArray(Bytes section, uint32_t at, uint32_t field) {
  return {at + section.be32(field), section.be32(field + 4)};
}

}  // namespace

RN5Status RN5_CP_NLM_HeaderInit(RN5CPLingInfo* ling, uint32_t table) {
  const Bytes image = LdbImage(ling, 0);
  const Bytes head = image.from(table);
  RN5CPNlmHead nlm = {};
  nlm.version = head.u8(0);
  nlm.detail = head.u8(1);
  for (uint32_t i = 0; i < 3; ++i) {
    nlm.widths[i] = head.u8(2 + i);
    if (!IsPackedWidth(nlm.widths[i])) return kRn5DatabaseHeader;
  }
  uint32_t at[4];
  Bytes sections[4];
  for (uint32_t i = 0; i < 4; ++i) {
    const uint32_t offset = head.be32(5 + 4 * i);
    sections[i] = offset != 0 ? head.from(offset) : Bytes();
    at[i] = sections[i] ? table + offset : 0;
  }
  if (at[0] != 0) {
    const uint32_t count = sections[0].be16(0);
    nlm.phrases = {at[0], {at[0] + 2, count}, at[0] + 2 + 2 * count};
  }
  if (at[1] != 0) {
    const auto part = [&](uint32_t field) { return at[1] + sections[1].be32(field); };
    nlm.classes = {at[1], {part(3), sections[1].be16(1)}, part(7), part(11), part(15)};
  }
  for (uint32_t i = 0; at[2] != 0 && i < 2; ++i) nlm.bigrams[i] = NlmArray(sections[2], at[2], 1 + 8 * i);
  for (uint32_t i = 0; at[3] != 0 && i < 3; ++i) nlm.trigrams[i] = NlmArray(sections[3], at[3], 1 + 8 * i);
  ling->nlm = nlm;
  return kRn5Ok;
}

RN5Status RN5_CP_BILING_HeaderInit(RN5CPLingInfo* ling, uint32_t slot, uint32_t table) {
  constexpr uint8_t kVersion = 1;
  const Bytes head = LdbImage(ling, slot).from(table);
  if (head.u8(4) != kVersion) return kRn5DatabaseHeader;
  const uint32_t letters = head.u8(5);
  RN5CPBilingualHead& bilingual = ling->slots[slot]->bilingual;
  bilingual.firstCount = head.be16(0);
  bilingual.secondCount = head.be16(2);
  bilingual.version = kVersion;
  bilingual.letterCount = static_cast<uint8_t>(letters);
  bilingual.letters = table + 6;
  bilingual.frequencies = bilingual.letters + letters;
  bilingual.blockSizes = bilingual.frequencies + letters;
  bilingual.blocks = bilingual.blockSizes + 4 * letters;
  return kRn5Ok;
}
