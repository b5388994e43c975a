// Changes to a dictionary's buffer.
#include "engine/chinese/dictionaries/edit.h"

#include <algorithm>
#include <cstring>

#include "engine/chinese/database/ldb.h"

namespace {

constexpr uint8_t kFree = 0x80;
constexpr uint8_t kFreeLong = 0xC0;
constexpr uint32_t kLongFree = 64;  // from this length on, it takes two bytes
constexpr uint16_t kFirstThreshold = 64;

uint16_t SumOf(const uint8_t* bytes, uint32_t length) {
  uint32_t sum = 0;
  for (uint32_t i = 0; i < length; ++i) sum += bytes[i];
  return static_cast<uint16_t>(sum);
}

uint16_t HeadSum(const RN5CPDictionaryHead& head) {
  uint32_t sum = uint32_t{head.size} + head.freeBytes + head.threshold;
  for (uint32_t i = 0; i < kCpDictionaryZones; ++i) sum += uint32_t{head.zoneStarts[i]} + head.zoneCounts[i];
  return static_cast<uint16_t>(sum);
}

// Returns the length.
uint32_t EntryBytes(const RN5CPDictionaryEntry& entry, uint8_t* bytes) {
  bytes[0] = static_cast<uint8_t>(entry.type << 5 | (entry.count - 1));
  bytes[1] = static_cast<uint8_t>(entry.frequency >> 8);
  bytes[2] = static_cast<uint8_t>(entry.frequency);
  for (uint32_t i = 0; i < entry.count; ++i) {
    bytes[kCpEntryHead + 2 * i] = static_cast<uint8_t>(entry.ids[i] >> 8);
    bytes[kCpEntryHead + 2 * i + 1] = static_cast<uint8_t>(entry.ids[i]);
  }
  return kCpEntryHead + 2u * entry.count;
}

uint32_t FreeHead(uint32_t length, uint8_t* bytes) {
  if (length < kLongFree) {
    bytes[0] = static_cast<uint8_t>(kFree | length);
    return 1;
  }
  bytes[0] = static_cast<uint8_t>(kFreeLong | length >> 8);
  bytes[1] = static_cast<uint8_t>(length);
  return 2;
}

uint16_t RecordSum(const RN5CPDictionaryEntry& entry) {
  uint8_t bytes[kCpMaxEntry];
  return SumOf(bytes, entry.used ? EntryBytes(entry, bytes) : FreeHead(entry.length, bytes));
}

void WriteArea(const RN5CPDictionaryEdit& edit, uint32_t offset, const uint8_t* from, uint32_t length) {
  const uint32_t area = DictionaryAreaSize(edit.dictionary);
  uint8_t* start = edit.dictionary.buffer + kCpDictionaryHead;
  const uint32_t first = std::min(length, area - offset);
  RN5_CP_WriteBytes(edit.ling, edit.dictionary, start + offset, from, first);
  if (first < length) RN5_CP_WriteBytes(edit.ling, edit.dictionary, start, from + first, length - first);
}

void WriteFree(RN5CPDictionaryEdit* edit, uint32_t offset, uint32_t length) {
  uint8_t bytes[2];
  const uint32_t count = FreeHead(length, bytes);
  WriteArea(*edit, offset, bytes, count);
  edit->records = static_cast<uint16_t>(edit->records + SumOf(bytes, count));
}

// Moves bytes ahead on the circle, the last ones first: those that are still to be moved are never written over.
void MoveAhead(const RN5CPDictionaryEdit& edit, uint32_t from, uint32_t to, uint32_t length) {
  const uint32_t area = DictionaryAreaSize(edit.dictionary);
  uint8_t* start = edit.dictionary.buffer + kCpDictionaryHead;
  while (length > 0) {
    const uint32_t fromEnd = (from + length - 1) % area + 1;
    const uint32_t toEnd = (to + length - 1) % area + 1;
    const uint32_t part = std::min({length, fromEnd, toEnd});
    RN5_CP_WriteBytes(edit.ling, edit.dictionary, start + toEnd - part, start + fromEnd - part, part);
    length -= part;
  }
}

// What lies between a point and the free bytes gathered behind it. Distances count from the point.
struct Gap {
  struct Run {
    uint32_t from;
    uint32_t length;
  };
  Run used[kCpMaxEntry];  // every free record gives a byte at least, so there can't be more between them
  uint32_t runs = 0;
  uint32_t end = 0;  // just behind the last byte that is needed

  // Where what lay at a distance lies once the phrases stand together before `end`.
  uint32_t moved(uint32_t distance) const {
    uint32_t behind = 0;
    for (uint32_t i = 0; i < runs; ++i) {
      const uint32_t runEnd = used[i].from + used[i].length;
      if (runEnd > distance) behind += runEnd - std::max(distance, used[i].from);
    }
    return end - behind;
  }
};

// Takes `length` free bytes from the records at `offset` and behind it. Of the last one the rest stays free. False,
// with nothing written, when the whole circle hasn't as many.
bool TakeFree(RN5CPDictionaryEdit* edit, uint32_t offset, uint32_t length, Gap* out) {
  const uint32_t area = DictionaryAreaSize(edit->dictionary);
  Gap gap;
  uint32_t taken = 0;
  uint32_t distance = 0;
  RN5CPDictionaryEntry entry;
  while (taken < length) {
    if (distance >= area || !RN5_CP_GetEntryInfo(edit->dictionary, (offset + distance) % area, &entry)) return false;
    if (!entry.used) {
      edit->records = static_cast<uint16_t>(edit->records - RecordSum(entry));
      taken += entry.length;
    } else if (gap.runs != 0 && gap.used[gap.runs - 1].from + gap.used[gap.runs - 1].length == distance) {
      gap.used[gap.runs - 1].length += entry.length;
    } else {
      gap.used[gap.runs++] = {distance, entry.length};
    }
    distance += entry.length;
  }
  gap.end = distance - (taken - length);
  if (taken > length) WriteFree(edit, (offset + gap.end) % area, taken - length);
  *out = gap;
  return true;
}

// Walks the whole area from the first zone's start.
struct AreaWalk {
  uint32_t used = 0;  // phrases
  uint32_t freeBytes = 0;
  uint16_t sum = 0;
  bool sound = false;
};

// The zones' starts as distances from the first one's. What starts there again, behind phrases, is at the circle's end.
bool ZoneDistances(const RN5CPUdbInfo& dictionary, uint32_t* distances) {
  const RN5CPDictionaryHead& head = HeadOf(dictionary);
  const uint32_t area = DictionaryAreaSize(dictionary);
  uint32_t previous = 0;
  uint32_t phrases = 0;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    if (head.zoneStarts[zone] >= area) return false;
    uint32_t distance = (head.zoneStarts[zone] + area - head.zoneStarts[0]) % area;
    if (distance == 0 && (previous != 0 || phrases != 0)) distance = area;
    if (distance < previous) return false;
    distances[zone] = previous = distance;
    phrases += head.zoneCounts[zone];
  }
  distances[kCpDictionaryZones] = area;
  return true;
}

AreaWalk WalkArea(const RN5CPUdbInfo& dictionary) {
  AreaWalk walk;
  uint32_t distances[kCpDictionaryZones + 1];
  if (!ZoneDistances(dictionary, distances)) return walk;
  const RN5CPDictionaryHead& head = HeadOf(dictionary);
  const uint32_t area = DictionaryAreaSize(dictionary);
  uint32_t distance = 0;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    uint32_t phrases = 0;
    while (distance < distances[zone + 1]) {
      RN5CPDictionaryEntry entry;
      if (!RN5_CP_GetEntryInfo(dictionary, (head.zoneStarts[0] + distance) % area, &entry)) return walk;
      phrases += entry.used;
      if (!entry.used) walk.freeBytes += entry.length;
      walk.sum = static_cast<uint16_t>(walk.sum + RecordSum(entry));
      distance += entry.length;
    }
    // A zone starts where a record does, and has as many phrases as it says.
    if (distance != distances[zone + 1] || phrases != head.zoneCounts[zone]) return walk;
    walk.used += phrases;
  }
  walk.sound = true;
  return walk;
}

}  // namespace

void RN5_CP_WriteBytes(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, uint8_t* to, const void* from,
                       uint32_t length) {
  if (dictionary.write != nullptr) {
    dictionary.write(ling->writeData, to, static_cast<const uint8_t*>(from), length);
  } else {
    std::memmove(to, from, length);
  }
}

RN5CPDictionaryEdit RN5_CP_BeginEdit(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary) {
  const RN5CPDictionaryHead& head = HeadOf(dictionary);
  return {ling, dictionary, head, static_cast<uint16_t>(head.checksum - HeadSum(head))};
}

void RN5_CP_FinishEdit(RN5CPDictionaryEdit* edit) {
  edit->head.checksum = static_cast<uint16_t>(HeadSum(edit->head) + edit->records);
  RN5_CP_WriteBytes(edit->ling, edit->dictionary, edit->dictionary.buffer, &edit->head, sizeof(edit->head));
}

void RN5_CP_FormatDictionary(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary) {
  const uint32_t area = DictionaryAreaSize(dictionary);
  const RN5CPLdbTables& tables = ling->slots[0]->tables;
  // Pinyin has no use for the zones between its 26 letters and the strokes.
  const bool letters = tables.pinyin != 0 && tables.bopomofo == 0;
  constexpr uint32_t kLetters = 26;
  const uint32_t zoneSize = area / (letters ? kCpDictionaryZones - (kCpPhoneticZones - kLetters) : kCpDictionaryZones);

  RN5CPDictionaryEdit edit = {ling, dictionary, {}, 0};
  edit.head.size = dictionary.size;
  edit.head.updateCounter = HeadOf(dictionary).updateCounter + 1;
  edit.head.freeBytes = static_cast<uint16_t>(area);
  edit.head.threshold = kFirstThreshold;
  edit.head.tag = RN5_CP_LdbCompatTag(ling);
  uint32_t offset = 0;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    edit.head.zoneStarts[zone] = static_cast<uint16_t>(offset);
    if (letters && zone >= kLetters && zone < kCpPhoneticZones) continue;
    const uint32_t size = zone + 1 < kCpDictionaryZones ? zoneSize : area - offset;
    WriteFree(&edit, offset, size);
    offset += size;
  }
  RN5_CP_FinishEdit(&edit);
}

bool RN5_CP_IsSoundDictionary(const RN5CPUdbInfo& dictionary) {
  const RN5CPDictionaryHead& head = HeadOf(dictionary);
  if (head.size != dictionary.size) return false;
  const AreaWalk walk = WalkArea(dictionary);
  return walk.sound && walk.used != 0 && walk.freeBytes == head.freeBytes &&
         static_cast<uint16_t>(HeadSum(head) + walk.sum) == head.checksum;
}

void RN5_CP_FreeEntry(RN5CPDictionaryEdit* edit, uint32_t zone, uint32_t offset, const RN5CPDictionaryEntry& entry) {
  edit->records = static_cast<uint16_t>(edit->records - RecordSum(entry));
  WriteFree(edit, offset, entry.length);
  edit->head.zoneCounts[zone] = static_cast<uint16_t>(edit->head.zoneCounts[zone] - 1);
  edit->head.freeBytes = static_cast<uint16_t>(edit->head.freeBytes + entry.length);
}

void RN5_CP_SetEntry(RN5CPDictionaryEdit* edit, uint32_t offset, const RN5CPDictionaryEntry& old, uint8_t type,
                     uint16_t frequency) {
  RN5CPDictionaryEntry entry = old;
  entry.type = type;
  entry.frequency = frequency;
  edit->records = static_cast<uint16_t>(edit->records - RecordSum(old) + RecordSum(entry));
  uint8_t bytes[kCpMaxEntry];
  EntryBytes(entry, bytes);
  WriteArea(*edit, offset, bytes, kCpEntryHead);
}

bool RN5_CP_InsertEntry(RN5CPDictionaryEdit* edit, uint32_t zone, uint32_t offset, bool first,
                        const RN5CPDictionaryEntry& entry) {
  const uint32_t area = DictionaryAreaSize(edit->dictionary);
  uint8_t bytes[kCpMaxEntry];
  const uint32_t length = EntryBytes(entry, bytes);
  Gap gap;
  if (!TakeFree(edit, offset, length, &gap)) return false;
  uint32_t end = gap.end;
  for (uint32_t i = gap.runs; i-- > 0;) {
    end -= gap.used[i].length;
    MoveAhead(*edit, (offset + gap.used[i].from) % area, (offset + end) % area, gap.used[i].length);
  }
  WriteArea(*edit, offset, bytes, length);

  // Zones go along with what they start with. One whose first bytes were taken starts with what follows them.
  RN5CPDictionaryHead& head = edit->head;
  const auto startsHere = [&](uint32_t i) { return HeadOf(edit->dictionary).zoneStarts[i] == offset; };
  for (Be16& start : head.zoneStarts) {
    const uint32_t distance = (start + area - offset) % area;
    if (distance < gap.end) start = static_cast<uint16_t>((offset + gap.moved(distance)) % area);
  }
  // The new phrase begins its own zone, and the empty ones before it stay in front.
  if (first) {
    head.zoneStarts[zone] = static_cast<uint16_t>(offset);
    for (uint32_t i = 1; i < kCpDictionaryZones; ++i) {
      const uint32_t before = (zone + kCpDictionaryZones - i) % kCpDictionaryZones;
      if (head.zoneCounts[before] != 0 || !startsHere(before)) break;
      head.zoneStarts[before] = static_cast<uint16_t>(offset);
    }
  }
  head.zoneCounts[zone] = static_cast<uint16_t>(head.zoneCounts[zone] + 1);
  head.freeBytes = static_cast<uint16_t>(head.freeBytes - length);
  edit->records = static_cast<uint16_t>(edit->records + SumOf(bytes, length));
  edit->head.updateCounter = edit->head.updateCounter + 1;
  return true;
}
