// How the phrases of a database lie in its image: under the reading of their first character, one record for each
// reading of the second.
#pragma once

#include "base/bytes.h"
#include "engine/chinese/database/ldb.h"

constexpr uint32_t kCpMinLongPhrase = 3;

// Phrases of one length with the same first two characters: the readings of the others, then the frequency.
struct RN5CPPhraseEntries {
  Bytes bytes;
  uint32_t count;
  uint32_t length;  // of the phrase

  uint32_t size() const { return 2 * (length - 2) + 1; }
  uint16_t pid(uint32_t entry, uint32_t position) const { return bytes.be16(entry * size() + 2 * (position - 2)); }
  uint8_t frequency(uint32_t entry) const { return bytes.u8((entry + 1) * size() - 1); }
};

struct RN5CPPhraseRecord {
  uint16_t second;
  bool hasPair;  // the two characters are a phrase
  uint8_t pairFrequency;
  Bytes longer;  // the entries of all longer phrases
  uint8_t lengths;

  // Those of one length; none when the record has none.
  RN5CPPhraseEntries entriesOf(uint32_t length) const {
    size_t at = 0;
    for (uint32_t l = kCpMinLongPhrase; l <= length && l <= kCpMaxDbPhrase; ++l) {
      if ((lengths >> (l - kCpMinLongPhrase) & 1) == 0) continue;
      const uint32_t count = longer.u8(at);
      const size_t size = size_t{count} * (2 * (l - 2) + 1);
      if (l == length) return {longer.part(at + 1, size), longer.has(at + 1, size) ? count : 0, length};
      at += 1 + size;
    }
    return {{}, 0, length};
  }
};

// The records under one first reading, in order of the second. A length that leads out of them ends them.
class RN5CPPhraseRecords {
 public:
  // Those from a record on that was found earlier.
  RN5CPPhraseRecords(const RN5CPLingInfo* ling, uint32_t slot, const RN5CPPhrasePlace& place)
      : rest_(LdbImage(ling, slot).from(place.record)), end_(ling->slots[slot]->size) {}
  RN5CPPhraseRecords(const RN5CPLingInfo* ling, uint32_t slot, uint16_t first) {
    const RN5CPLdbSlot& db = *ling->slots[slot];
    if (first >= db.regularPids || db.tables.phrase == 0) return;
    const uint32_t start = StartOf(ling, slot, first);
    const uint32_t end = StartOf(ling, slot, first + 1);
    if (end > start) rest_ = LdbImage(ling, slot).part(start, end - start);
    end_ = end;
  }

  // Where the next record lies in the image.
  uint32_t place() const { return end_ - static_cast<uint32_t>(rest_.size()); }

  bool next(RN5CPPhraseRecord* record) {
    if (rest_.size() < 3) return false;
    record->second = rest_.be16(0);
    const uint8_t flags = rest_.u8(2);
    record->hasPair = (flags & 0x80) != 0;
    record->pairFrequency = record->hasPair ? rest_.u8(3) : uint8_t{0};
    record->lengths = flags & 0x0F;
    const size_t head = record->hasPair ? 4 : 3;
    record->longer = rest_.from(head);
    size_t size = 0;
    uint32_t length = kCpMinLongPhrase;
    for (uint32_t lengths = record->lengths; lengths != 0; lengths >>= 1, ++length) {
      if ((lengths & 1) != 0) size += 1 + size_t{record->longer.u8(size)} * (2 * length - 3);
    }
    if (!rest_.has(head, size)) return false;
    rest_ = record->longer.from(size);
    return true;
  }

 private:
  // The records lie in groups of 64 KiB. Where the last reading's records end counts as a reading of its own.
  static uint32_t StartOf(const RN5CPLingInfo* ling, uint32_t slot, uint32_t pid) {
    const RN5CPLdbSlot& db = *ling->slots[slot];
    uint32_t group = 0;
    while (group + 1 < db.phraseGroupCount && pid > db.phraseGroupEnds[group]) ++group;
    return db.tables.phraseData + (group << 16) + RN5_CP_LdbReadWord(ling, slot, db.tables.phraseIndex + 2 * pid);
  }

  Bytes rest_;
  uint32_t end_ = 0;
};
