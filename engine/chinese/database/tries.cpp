// Binds sentence segmentation to the tries of a database.
//
// The section of a database begins with the number of its tries, then the kind and offset of each. A mode uses the trie
// of its own kind and, beside it, the one for English words.
#include "engine/chinese/database/tries.h"

#include <algorithm>

#include "engine/chinese/database/ldb.h"
#include "engine/chinese/state/build_cache.h"

namespace {

// Sets up segmentation in two steps. RN5_CS_SysInit ties the segmentation state to an initialised
// engine and leaves the marker at 0. RN5_CS_SBIInit relies on the engine pointer set there: it
// finds the tries of one slot for an input mode, stores their places in the slot and sets the
// marker last. ReadTrie turns a trie's head into offsets and counts, and shortens what reaches
// beyond the image instead of failing.
constexpr uint16_t kTrieVersion = 4;
constexpr uint32_t kTrieHead = 20;

struct TrieEntry {
  uint8_t kind;
  Be32 offset;  // from the section's start
};
// Entries are read in place, 5 bytes apart, so padding would misplace the offsets.
static_assert(sizeof(TrieEntry) == 5);

uint8_t TrieKindOf(uint32_t mode) {
  return mode == kCpPinyin ? kCsTriePinyin : mode == kCpBopomofo ? kCsTrieBopomofo : kCsTrieDoublePinyin;
}

// What of `wanted` bytes, or of records of `size` bytes, lies inside the image.
uint32_t Inside(Bytes image, uint64_t at, uint32_t wanted, uint32_t size) {
  // Also keeps the subtraction below from wrapping. With 10 bytes left, 5 records of 4 bytes
  // become 2.
  if (at >= image.size()) return 0;
  return static_cast<uint32_t>(std::min<uint64_t>(wanted, (image.size() - at) / size));
}

RN5Status ReadTrie(Bytes image, uint64_t at, RN5CSTrieInfo* trie) {
  if (at >= image.size() || image.be16(at) != kTrieVersion) return kRn5DatabaseHeader;
  trie->encoding = image.u8(at + 2) & 0x0F;
  trie->maxSpan = image.u8(at + 3);
  const uint32_t nodeBytes = image.be32(at + 8);
  const uint32_t stringBytes = image.be32(at + 12);
  // Positions are summed in 64 bits, since lengths of 32 bits could wrap around and point back
  // into the image.
  const uint64_t nodes = at + kTrieHead;
  const uint64_t strings = nodes + nodeBytes;
  const uint64_t skips = strings + stringBytes;
  trie->nodes = static_cast<uint32_t>(nodes);
  trie->nodeBytes = Inside(image, nodes, nodeBytes, 1);
  trie->strings = static_cast<uint32_t>(std::min<uint64_t>(strings, image.size()));
  trie->stringBytes = Inside(image, strings, stringBytes, 1);
  trie->skipCount = Inside(image, skips + 4, image.be32(skips), 4);
  trie->skips = static_cast<uint32_t>(std::min<uint64_t>(skips + 4, image.size()));
  // Counts from the shortened skip count: when the skips were cut, fewer than 4 bytes remain here,
  // and the string offsets come out as none.
  const uint64_t offsets = skips + 4 + uint64_t{4} * trie->skipCount;
  trie->stringOffsetCount = Inside(image, offsets + 4, image.be32(offsets), 4);
  trie->stringOffsets = static_cast<uint32_t>(std::min<uint64_t>(offsets + 4, image.size()));
  return kRn5Ok;
}

// Bopomofo tries keep their letters in codes of seven bits.
void BuildCodeMap(uint8_t encoding, uint8_t map[256]) {
  for (uint32_t i = 0; i < 256; ++i) map[i] = static_cast<uint8_t>(i);
  if (encoding != kCsEncodingMapped) return;
  // 33 to 70 become 0x80 to 0xA5, and 81 to 118 become 0xC0 to 0xE5; other codes stay as they are.
  for (uint32_t i = 33; i <= 70; ++i) map[i] = static_cast<uint8_t>(i - 33 + 0x80);
  for (uint32_t i = 81; i <= 118; ++i) map[i] = static_cast<uint8_t>(i - 81 + 0xC0);
}

}  // namespace

RN5Status RN5_CS_SysInit(RN5CSSbiInfo* sbi, RN5CPLingInfo* ling) {
  if (ling->systemMark != kRn5InitMarker) return kRn5NotInitialised;
  sbi->ling = ling;
  for (RN5CSColumn& column : sbi->columns) _RN5_CS_ClearColumn(&column);
  RN5_CS_ResetSBI(sbi);
  sbi->trieReads = 0;
  sbi->activePrefix = {};
  sbi->marker = 0;
  return kRn5Ok;
}

RN5Status RN5_CS_SBIInit(RN5CSSbiInfo* sbi, uint32_t inputMode, uint32_t slot) {
  RN5CPLdbSlot& db = *sbi->ling->slots[slot];
  if (db.tables.segmentation == 0) return kRn5NoTableForMode;
  const Bytes image = LdbImage(sbi->ling, slot);
  const Bytes section = image.from(db.tables.segmentation);
  const uint32_t count = section.u8(0);
  if (count == 0) return kRn5DatabaseEmpty;

  const uint8_t kind = TrieKindOf(inputMode);
  uint64_t own = 0;
  uint64_t alphabetic = 0;
  for (uint32_t i = 0; i < count; ++i) {
    const TrieEntry* entry = section.as<TrieEntry>(1 + sizeof(TrieEntry) * i);
    if (entry == nullptr) break;
    if (entry->kind != kind && entry->kind != kCsTrieAlphabetic) continue;
    uint64_t& found = entry->kind == kind ? own : alphabetic;
    // A second trie of the same kind makes the section invalid. 0 can mean "not found" because the
    // section's own offset isn't 0 here.
    if (found != 0) return kRn5DatabaseEmpty;
    found = uint64_t{db.tables.segmentation} + entry->offset;
  }
  if (own == 0) return kRn5NoTableForMode;

  // Collected here first, so that a trie that can't be read leaves the slot and the segmentation
  // state as they were.
  RN5CSTrieInfo tries[kCsTriesPerSlot] = {};
  uint8_t trieCount = 0;
  // The mode's own trie comes first, as the code map is built from tries[0].
  for (uint64_t at : {own, alphabetic}) {
    if (at == 0) continue;
    if (const RN5Status status = ReadTrie(image, at, &tries[trieCount]); status != kRn5Ok) return status;
    ++trieCount;
  }
  std::copy(tries, tries + kCsTriesPerSlot, db.tries);
  db.trieCount = trieCount;

  RN5_CS_ResetSBI(sbi);
  BuildCodeMap(db.tries[0].encoding, sbi->codeMap);
  for (RN5CSColumn& column : sbi->columns) _RN5_CS_ClearColumn(&column);
  sbi->activePrefix = {};
  sbi->marker = kRn5InitMarker;
  return kRn5Ok;
}
