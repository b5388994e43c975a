// The records of a dictionary, as they lie in its circular area.
#pragma once

#include "base/bytes.h"
#include "engine/chinese/cp_dictionary_records.h"
#include "engine/chinese/cp_text.h"

constexpr uint32_t kCpDictionaryHead = 192;
constexpr uint32_t kCpDictionaryZones = 44;
constexpr uint32_t kCpPhoneticZones = 37;  // the zones behind them hold stroke ids

struct RN5CPDictionaryEntry {
  uint32_t length;  // bytes; a free record's, too
  bool used;
  uint8_t type;
  uint16_t frequency;
  uint8_t count;
  uint16_t ids[kCpMaxDictPhrase];
};

inline uint32_t DictionaryAreaSize(const RN5CPUdbInfo& dictionary) {
  return dictionary.size > kCpDictionaryHead ? dictionary.size - kCpDictionaryHead : 0;
}
inline uint32_t DictionaryZoneStart(const RN5CPUdbInfo& dictionary, uint32_t zone) {
  return Bytes(dictionary.buffer, dictionary.size).be16(16 + 2 * zone);
}
inline uint32_t DictionaryZoneCount(const RN5CPUdbInfo& dictionary, uint32_t zone) {
  return Bytes(dictionary.buffer, dictionary.size).be16(104 + 2 * zone);
}

// Reads the record at an offset in the area. False when there can't be one.
inline bool RN5_CP_GetEntryInfo(const RN5CPUdbInfo& dictionary, uint32_t offset, RN5CPDictionaryEntry* entry) {
  const uint32_t area = DictionaryAreaSize(dictionary);
  if (offset >= area) return false;
  const auto byteAt = [&](uint32_t i) { return uint32_t{dictionary.buffer[kCpDictionaryHead + (offset + i) % area]}; };
  const auto wordAt = [&](uint32_t i) { return static_cast<uint16_t>(byteAt(i) << 8 | byteAt(i + 1)); };
  const uint32_t head = byteAt(0);
  entry->used = (head & 0x80) == 0;
  if (!entry->used) {
    entry->length = (head & 0x40) != 0 ? (head & 0x3F) << 8 | byteAt(1) : head & 0x3F;
    return entry->length != 0 && entry->length <= area;
  }
  entry->type = static_cast<uint8_t>(head >> 5);
  entry->count = static_cast<uint8_t>((head & 0x1F) + 1);
  if (entry->count > kCpMaxDictPhrase) return false;
  entry->length = 2u * entry->count + 3;
  entry->frequency = wordAt(1);
  for (uint32_t i = 0; i < entry->count; ++i) entry->ids[i] = wordAt(3 + 2 * i);
  return entry->length <= area;
}
