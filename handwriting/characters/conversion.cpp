// Converts candidates between traditional and simplified characters by a table that an embedder supplies.
//
// The table has a directory of record lists by type; a record is a character and what becomes of it. The table comes
// from outside: what lies past its end reads as absent.
#include <algorithm>

#include "handwriting/characters/rules.h"

namespace {

constexpr uint16_t kMagic = 0x55AA;
constexpr uint32_t kMaxEntries = 100;

enum RecordType : uint16_t {
  kToSimplified = 0x0101,
  kToTraditional = 0x0201,
  kOneToTwo = 0x0202,
  kOneToThree = 0x0203,
  kOneToFour = 0x0204,
};

struct TableHead {
  Le16 magic;
  Le16 entryCount;
  Le32 unused;
};
struct DirectoryEntry {
  Le16 type;
  Le16 recordCount;
  Le32 offset;
};
static_assert(sizeof(TableHead) == 8 && sizeof(DirectoryEntry) == 8);

// Records of one type: the character, then its `width` replacements.
struct Records {
  const Le16* units = nullptr;
  int32_t count = 0;
  int32_t width = 1;

  // The replacements of a code; null when it has none.
  const Le16* find(uint16_t code) const {
    for (int32_t i = 0; i < count; ++i) {
      if (units[i * (width + 1)] == code) return units + i * (width + 1) + 1;
    }
    return nullptr;
  }
};

bool IsTable(Bytes table) {
  const TableHead* head = table.as<TableHead>();
  return head && head->magic == kMagic && head->entryCount > 0 && head->entryCount <= kMaxEntries;
}

Records FindRecords(Bytes table, RecordType type, int32_t width) {
  const uint32_t entries = table.as<TableHead>()->entryCount;
  for (uint32_t i = 0; i < entries; ++i) {
    const DirectoryEntry* entry = table.as<DirectoryEntry>(sizeof(TableHead) + i * sizeof(DirectoryEntry));
    if (!entry) break;
    if (entry->type != type) continue;
    const auto units = static_cast<size_t>(entry->recordCount * (width + 1));
    const Le16* records = table.all<Le16>(entry->offset, units);
    return records ? Records{records, entry->recordCount, width} : Records{};
  }
  return {};
}

// Codes with a flag each: whether a character was replaced already.
struct Marks {
  bool done[WTCodeList::kPlaces + 4] = {};
};

void RemoveRepeats(WTCodeList& list, Marks* marks) {
  for (int32_t i = 1; i < list.count;) {
    if (std::find(list.codes, list.codes + i, list.codes[i]) == list.codes + i) {
      ++i;
      continue;
    }
    std::copy(marks->done + i + 1, marks->done + list.count, marks->done + i);
    marks->done[list.count - 1] = false;
    RemoveAt(list, i);
  }
}

// Replaces codes that are not marked. The best candidate shows all its replacements, one behind the other, the others
// only their first.
void Spread(WTCodeList& list, const Records& records, Marks* marks) {
  for (int32_t i = 0; i < list.count; ++i) {
    if (marks->done[i]) continue;
    const Le16* to = records.find(list.codes[i]);
    if (!to) continue;
    list.codes[i] = to[0];
    if (i != 0) continue;
    const int32_t extra = std::min(records.width - 1, list.room - 1);
    list.count = std::min(list.count + extra, list.room);
    std::copy_backward(list.codes + 1, list.codes + list.count - extra, list.codes + list.count);
    std::copy_backward(marks->done + 1, marks->done + list.count - extra, marks->done + list.count);
    for (int32_t j = 1; j <= extra; ++j) {
      list.codes[j] = to[j];
      marks->done[j] = true;
    }
    i = extra;
  }
}

}  // namespace

bool Traditional2Simplified(WTCodeList& list, Bytes table) {
  if (!IsTable(table)) return false;
  const Records records = FindRecords(table, kToSimplified, 1);
  if (records.count == 0) return false;
  Marks marks;
  Spread(list, records, &marks);
  RemoveRepeats(list, &marks);
  return true;
}

bool Simplified2Traditional(WTCodeList& list, Bytes table) {
  if (!IsTable(table)) return false;
  Marks marks;
  const Records simple = FindRecords(table, kToTraditional, 1);
  for (int32_t i = 0; i < list.count; ++i) {
    const Le16* to = simple.find(list.codes[i]);
    if (!to) continue;
    list.codes[i] = to[0];
    marks.done[i] = true;
  }
  RemoveRepeats(list, &marks);
  Spread(list, FindRecords(table, kOneToTwo, 2), &marks);
  marks = {};  // the longer records apply to replaced characters as well
  Spread(list, FindRecords(table, kOneToThree, 3), &marks);
  marks = {};
  Spread(list, FindRecords(table, kOneToFour, 4), &marks);
  RemoveRepeats(list, &marks);
  return true;
}
