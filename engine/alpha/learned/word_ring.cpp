#include "engine/alpha/learned/word_ring.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr uint32_t kMostGroups = 10;
constexpr uint32_t kLargestFreeBlock = 0x1FFF;
constexpr uint32_t kChunk = 64;

}  // namespace

void WriteLearnedData(RN5AWLingInfo* ling, RN5AWWriteData writeData, uint8_t* to, const uint8_t* from, uint32_t count) {
  if (count == 0) return;
  if (writeData) return writeData(ling, to + count - 1, from + count - 1, count);
  while (count-- > 0) to[count] = from[count];
}

void WordRing::writeBytes(uint8_t* to, const uint8_t* from, uint32_t count) {
  WriteLearnedData(ling_, writeData_, to, from, count);
}

uint16_t WordRing::StoredSize(const uint8_t* buffer) {
  uint16_t size;
  std::memcpy(&size, buffer, sizeof(size));
  return size;
}

uint16_t WordRing::field(uint32_t at) const {
  uint16_t value;
  std::memcpy(&value, buffer_ + at, sizeof(value));
  return value;
}

void WordRing::setField(uint32_t at, uint32_t value) {
  const uint16_t narrow = static_cast<uint16_t>(value);
  if (field(at) == narrow) return;
  writeBytes(buffer_ + at, reinterpret_cast<const uint8_t*>(&narrow), sizeof(narrow));
}

void WordRing::setHead(uint32_t at, const void* from, uint32_t count) {
  writeBytes(buffer_ + at, static_cast<const uint8_t*>(from), count);
}

void WordRing::write(uint32_t at, const uint8_t* from, uint32_t count) {
  at = wrapped(at);
  const uint32_t first = std::min(count, size() - at);
  writeBytes(buffer_ + format_->headSize + at, from, first);
  writeBytes(buffer_ + format_->headSize, from + first, count - first);
}

void WordRing::setNumber(uint32_t at, uint32_t value) {
  const uint8_t bytes[] = {static_cast<uint8_t>(value >> 8), static_cast<uint8_t>(value)};
  write(at, bytes, sizeof(bytes));
}

RingRecord WordRing::record(uint32_t at) const {
  constexpr uint8_t kKindBits = 0xE0;
  const uint8_t head[] = {byte(at), byte(at + 1), byte(at + 2), byte(at + 3)};
  if (head[0] == format_->freeByte) return {at, 1, true};
  if ((head[0] & kKindBits) != format_->freeBlock) return {at, format_->recordSize(head), false};
  const uint32_t size = (head[0] << 8 | head[1]) & kLargestFreeBlock;
  return {at, size < 2 ? 0 : size, true};
}

bool WordRing::Walk::next(RingRecord* record) {
  if (left == 0) return false;
  *record = ring->record(at);
  if (record->size == 0 || record->size > left) return false;
  at = ring->wrapped(at + record->size);
  left -= record->size;
  return true;
}

WordRing::Walk WordRing::group(uint32_t group) const {
  const uint32_t start = groupStart(group);
  const uint32_t end = groupStart((group + 1) % format_->groupCount);
  return {this, start, (end + size() - start) % size()};
}

// ---- Free space ----

void WordRing::writeFree(uint32_t at, uint32_t size) {
  while (size > 1) {
    // What is left must be a record too, if only of one byte.
    const uint32_t block = std::min(size, kLargestFreeBlock);
    setNumber(at, uint32_t{format_->freeBlock} << 8 | block);
    at += block;
    size -= block;
  }
  if (size == 1) write(at, &format_->freeByte, 1);
}

void WordRing::clear() {
  const uint32_t groups = format_->groupCount;
  const uint32_t length = size() / groups;
  for (uint32_t g = 0; g < groups; ++g) {
    const uint32_t start = g * length;
    const uint32_t end = g + 1 < groups ? start + length : size();
    setField(kGroupsAt + 2 * g, start);
    writeFree(start, 1);
    writeFree(start + 1, end - start - 1);
  }
  setField(format_->freeBytesAt, size() - groups);
}

void WordRing::erase(const RingRecord& record) {
  writeFree(record.at, record.size);
  setField(format_->freeBytesAt, freeBytes() + record.size);
}

void WordRing::countFreeBytes() {
  uint32_t free = 0;
  RingRecord record;
  for (Walk walk = all(); walk.next(&record);) free += record.free ? record.size : 0;
  setField(format_->freeBytesAt, free > format_->groupCount ? free - format_->groupCount : 0);
}

// Takes the first stretch of free records that is long enough.
uint32_t WordRing::takeWithin(uint32_t group, uint32_t size) {
  const uint32_t begin = groupStart(group);
  uint32_t start = 0;
  uint32_t free = 0;
  RingRecord record;
  for (Walk walk = this->group(group); walk.next(&record);) {
    if (!record.free) {
      free = 0;
      continue;
    }
    if (free == 0) start = record.at;
    free += record.size;
    const uint32_t kept = start == begin ? 1 : 0;
    if (free < kept + size) continue;
    writeFree(start, kept);
    writeFree(start + kept + size, free - kept - size);
    return wrapped(start + kept);
  }
  return kRingNoPlace;
}

uint32_t WordRing::take(uint32_t group, uint32_t size) {
  if (size > freeBytes()) return kRingNoPlace;
  uint32_t place = takeWithin(group, size);
  if (place == kRingNoPlace) {
    gather(group, size);
    place = takeWithin(group, size);
  }
  if (place != kRingNoPlace) setField(format_->freeBytesAt, freeBytes() - size);
  return place;
}

// ---- Moving records ----

// Places count on past the end of the ring here. The stretches may overlap.
void WordRing::move(uint32_t to, uint32_t from, uint32_t count) {
  if (to == from) return;
  uint8_t chunk[kChunk];
  for (uint32_t done = 0; done < count;) {
    const uint32_t part = std::min(kChunk, count - done);
    const uint32_t at = to < from ? done : count - done - part;
    for (uint32_t i = 0; i < part; ++i) chunk[i] = byte(from + at + i);
    write(to + at, chunk, part);
    done += part;
  }
}

// Joins the free space at the starts of the groups: half of it is shared by all, the rest goes to the first one, which
// needs a place for `needed` bytes. The words first move down onto one another, then up again by the shares before
// them.
void WordRing::gather(uint32_t first, uint32_t needed) {
  const uint32_t groups = format_->groupCount;
  uint32_t starts[kMostGroups + 1];
  uint32_t from = groupStart(first);
  uint32_t to = from;
  const uint32_t ringEnd = from + size();
  for (uint32_t g = 0; g < groups; ++g) {
    starts[g] = to;
    RingRecord record;
    for (Walk walk = group((first + g) % groups); walk.next(&record); from += record.size) {
      if (record.free) continue;
      move(to, from, record.size);
      to += record.size;
    }
  }
  starts[groups] = to;

  const uint32_t share = 1 + (ringEnd - to - groups - needed) / (2 * groups);
  for (uint32_t g = groups - 1; g > 0; --g) {
    move(starts[g] + g * share, starts[g], starts[g + 1] - starts[g]);
    const uint32_t start = starts[g] + (g - 1) * share;
    writeFree(start, share);
    setField(kGroupsAt + 2 * ((first + g) % groups), wrapped(start));
  }
  const uint32_t free = to + (groups - 1) * share;
  writeFree(free, ringEnd - free);
  setField(kGroupsAt + 2 * first, wrapped(free));
}

// ---- Buffers from outside ----

bool WordRing::isSound() const {
  const uint32_t groups = format_->groupCount;
  uint32_t length = 0;
  for (uint32_t g = 0; g < groups; ++g) {
    if (groupStart(g) >= size()) return false;
    Walk walk = group(g);
    length += walk.left;
    RingRecord record;
    while (walk.next(&record)) {
    }
    if (walk.left != 0) return false;
  }
  return length == size();
}

// Of a free record only the head tells something.
uint16_t WordRing::checksum() const {
  uint32_t sum = StoredSize(buffer_) + freeBytes() + format_->sumOfFields(*this);
  for (uint32_t g = 0; g < format_->groupCount; ++g) sum += groupStart(g);
  RingRecord record;
  for (Walk walk = all(); walk.next(&record);) {
    const uint32_t telling = record.free ? std::min(record.size, 2u) : record.size;
    for (uint32_t i = 0; i < telling; ++i) sum += byte(record.at + i);
  }
  return static_cast<uint16_t>(sum);
}

bool WordRing::isSealed() const { return isSound() && checksum() == field(kChecksumAt); }

void WordRing::seal() { setField(kChecksumAt, checksum()); }
