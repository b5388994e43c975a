// How a dictionary lies in its buffer, and how its phrases are read.
//
// A head is followed by an area that is used as a circle: what runs past its end goes on at its beginning. Offsets
// count from the area's start. Records fill the area without gaps; those of deleted phrases are free bytes. The area is
// cut into zones by the first sound or the first strokes of the phrases. Within a zone the phrases are sorted by their
// ids, with free records anywhere between them, and a zone ends where the next one starts.
#pragma once

#include "base/bytes.h"
#include "engine/chinese/state/dictionary_records.h"
#include "engine/chinese/state/text.h"

struct RN5CPLingInfo;

constexpr uint32_t kCpDictionaryZones = 44;
constexpr uint32_t kCpPhoneticZones = 37;  // the zones behind them hold stroke ids

struct RN5CPDictionaryHead {
  Be16 size;
  Be16 checksum;
  Be32 updateCounter;  // phrases stored and deleted
  Be16 useCounter;     // uses since the frequencies were last lowered
  Be16 freeBytes;
  Be16 threshold;  // what the least used phrase was worth when room was last made
  Be16 tag;        // the kind of database that gave the ids
  Be16 zoneStarts[kCpDictionaryZones];
  Be16 zoneCounts[kCpDictionaryZones];  // phrases
};
constexpr uint32_t kCpDictionaryHead = 192;
static_assert(sizeof(RN5CPDictionaryHead) == kCpDictionaryHead);

enum RN5CPEntryType : uint8_t {
  kCpEntryKnown = 0,      // the database has it, too
  kCpEntryLearned = 1,    // from selections
  kCpEntryUserAdded = 2,  // on purpose
};

constexpr uint32_t kCpEntryHead = 3;
constexpr uint32_t kCpMaxEntry = kCpEntryHead + 2 * kCpMaxDictPhrase;  // bytes
constexpr uint32_t kCpMaxFrequency = 0x1FFF;

struct RN5CPDictionaryEntry {
  uint32_t length;  // bytes; a free record's, too
  bool used;
  uint8_t type;  // RN5CPEntryType
  uint16_t frequency;
  uint8_t count;
  uint16_t ids[kCpMaxDictPhrase];
};

// Only of an attached dictionary.
inline const RN5CPDictionaryHead& HeadOf(const RN5CPUdbInfo& dictionary) {
  return *reinterpret_cast<const RN5CPDictionaryHead*>(dictionary.buffer);
}
inline uint32_t DictionaryAreaSize(const RN5CPUdbInfo& dictionary) { return dictionary.size - kCpDictionaryHead; }

// Reads the record at an offset in the area. False when there can't be one.
inline bool RN5_CP_GetEntryInfo(const RN5CPUdbInfo& dictionary, uint32_t offset, RN5CPDictionaryEntry* entry) {
  const uint32_t area = DictionaryAreaSize(dictionary);
  if (offset >= area) return false;
  const uint8_t* start = dictionary.buffer + kCpDictionaryHead;
  const uint8_t* bytes = start + offset;
  uint8_t joined[kCpMaxEntry];
  if (offset + kCpMaxEntry > area) {
    for (uint32_t i = 0; i < kCpMaxEntry; ++i) joined[i] = start[(offset + i) % area];
    bytes = joined;
  }
  entry->used = (bytes[0] & 0x80) == 0;
  if (!entry->used) {
    entry->length = (bytes[0] & 0x40) != 0 ? (bytes[0] & 0x3Fu) << 8 | bytes[1] : bytes[0] & 0x3Fu;
    return entry->length != 0 && entry->length <= area;
  }
  entry->type = static_cast<uint8_t>(bytes[0] >> 5);
  entry->count = static_cast<uint8_t>((bytes[0] & 0x1F) + 1);
  if (entry->count > kCpMaxDictPhrase) return false;
  entry->length = kCpEntryHead + 2u * entry->count;
  entry->frequency = static_cast<uint16_t>(bytes[1] << 8 | bytes[2]);
  for (uint32_t i = 0; i < entry->count; ++i) {
    entry->ids[i] = static_cast<uint16_t>(bytes[kCpEntryHead + 2 * i] << 8 | bytes[kCpEntryHead + 2 * i + 1]);
  }
  return true;
}

// The zone of the phrases that begin with an id; kCpDictionaryZones when none can.
uint32_t RN5_CP_DictionaryZoneOf(const RN5CPLingInfo* ling, uint16_t id, bool strokeId);

// Walks the phrases of a zone in their order.
class RN5CPDictionaryZone {
 public:
  RN5CPDictionaryZone(const RN5CPUdbInfo& dictionary, uint32_t zone)
      : RN5CPDictionaryZone(dictionary, HeadOf(dictionary).zoneStarts[zone], HeadOf(dictionary).zoneCounts[zone]) {}
  // From the record at an offset on, with `count` phrases left.
  RN5CPDictionaryZone(const RN5CPUdbInfo& dictionary, uint32_t offset, uint32_t count)
      : dictionary_(dictionary), end_(offset), left_(count), unread_(DictionaryAreaSize(dictionary)) {}

  bool next(RN5CPDictionaryEntry* entry) {
    while (left_ > 0) {
      if (!RN5_CP_GetEntryInfo(dictionary_, end_, entry) || entry->length > unread_) return false;
      unread_ -= entry->length;
      offset_ = end_;
      end_ = (end_ + entry->length) % DictionaryAreaSize(dictionary_);
      if (!entry->used) continue;
      --left_;
      return true;
    }
    return false;
  }

  uint32_t offset() const { return offset_; }  // of the phrase last handed out
  uint32_t end() const { return end_; }        // where it ends; at first the zone's start
  uint32_t left() const { return left_; }      // phrases behind it

 private:
  const RN5CPUdbInfo& dictionary_;
  uint32_t offset_ = 0;
  uint32_t end_;
  uint32_t left_;
  uint32_t unread_;
};
