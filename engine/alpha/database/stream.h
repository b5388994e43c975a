// Reads the stream of one position of a word list: runs of words that share a symbol, in word order.
//
// An entry is a byte that stands for a run, or 255 and a code: a longer run, the end, or a skip over many words. A run
// may be split over several entries. Every step moves on within the image; an entry that does not lie inside it, or a
// skip that leads no further, ends the list.
#pragma once

#include <algorithm>
#include <cstring>

#include "engine/alpha/database/image.h"

namespace alpha {

constexpr uint8_t kEscape = 255;
constexpr uint32_t kSkipSize = 6;
constexpr uint32_t kStreamEnd = 0xFFFFFFFF;  // `next` once the list has ended

struct LdbStreams {
  Bytes image;
  const RN5AWLdbSymbols* symbols;
  const RN5AWLdbWordList* list;
  uint32_t limit;  // of word indexes
};

// Neighbouring words differ somewhere, and that takes a byte in some stream: no honest list has more words than the
// image has bytes, and a damaged one shall not keep anybody waiting.
inline LdbStreams StreamsOf(const RN5AWLingInfo* ling) {
  const RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  const Bytes image = _RN5AWLdbImage(ling);
  return {image, &ldb.symbols, &ldb.lists[ldb.list], std::min(ling->ldbSize, kLdbUnknownWord)};
}

inline void Reset(RN5AWLdbCursor& cursor, uint32_t start) { cursor = {0, 0, 0, 0, start, 0}; }

inline void AddRun(const LdbStreams& s, RN5AWLdbCursor& cursor, uint32_t code, uint32_t length) {
  const uint32_t room = s.limit - cursor.runEnd;
  cursor.runStart = cursor.runEnd;
  cursor.runEnd += length < room ? length : room;
  cursor.code = static_cast<uint16_t>(code);
}

// Reads what follows a 255. False at the list's end.
inline bool ReadEscape(const LdbStreams& s, RN5AWLdbCursor& cursor) {
  const uint32_t at = cursor.next;
  if (!s.image.has(at, 2) || cursor.runEnd >= s.limit) return false;
  const uint32_t code = s.image.u8(at + 1);
  if (code == s.symbols->endOfStream) return false;
  if (code == s.symbols->skip) {
    const uint32_t distance = s.image.be16(at + 4);
    if (!s.image.has(at, kSkipSize) || distance < kSkipSize) return false;
    cursor.skipEnd = std::min(cursor.runEnd + s.image.be16(at + 2), s.limit);
    cursor.skipTarget = at + distance;
    cursor.next = at + kSkipSize;
    return true;
  }
  if (!s.image.has(at, 3)) return false;
  uint32_t length = s.image.u8(at + 2);
  cursor.next = at + 3;
  if (s.image.has(at, 6) && s.image.u8(at + 3) == kEscape && s.image.u8(at + 4) == s.symbols->longRun) {
    length += 256u * s.image.u8(at + 5);
    cursor.next = at + 6;
  }
  AddRun(s, cursor, code, length);
  return true;
}

// Reads one entry; `runEnd` stays where it was after a skip or a run of no words.
inline bool ReadEntry(const LdbStreams& s, RN5AWLdbCursor& cursor) {
  if (cursor.next >= s.image.size()) return false;
  const uint8_t byte = s.image.data()[cursor.next];
  if (byte == kEscape) return ReadEscape(s, cursor);
  ++cursor.next;
  AddRun(s, cursor, s.list->byteRuns[byte] >> 8, s.list->byteRuns[byte] & 255);
  return true;
}

// Brings the cursor to the run that holds word `index`. False when the list ends before it, and from then on.
inline bool Seek(const LdbStreams& s, RN5AWLdbCursor& cursor, uint32_t index) {
  while (index >= cursor.runEnd) {
    if (!ReadEntry(s, cursor)) {
      cursor.next = kStreamEnd;
      return false;
    }
    if (index >= cursor.skipEnd && cursor.runEnd + 1 < cursor.skipEnd) {
      cursor.runStart = cursor.runEnd = cursor.skipEnd;
      cursor.next = cursor.skipTarget;
    }
  }
  return true;
}

// Codes are written eight at a time, so a column has room behind its end.
constexpr uint32_t kColumnSlack = 8;

// The short runs that one byte stands for, which are nearly all: without a branch that depends on their length. Goes on
// from word `done` of the column, where a run begins, up to anything else.
inline uint32_t ReadByteRuns(const LdbStreams& s, RN5AWLdbCursor& cursor, uint32_t done, uint32_t count,
                             uint8_t* codes) {
  if (!s.image.has(cursor.next, count)) return done;  // each entry gives a word at least
  const uint8_t* byte = s.image.data() + cursor.next;
  const uint32_t before = done;
  uint32_t run = 0;
  uint32_t code = 0;
  for (; done < count; ++byte) {
    const uint32_t entry = s.list->byteRuns[*byte];
    if ((entry & 255) - 1 >= kColumnSlack) break;  // a longer run or none; also the escape
    run = entry & 255;
    code = entry >> 8;
    const uint64_t eight = code * 0x0101010101010101u;
    std::memcpy(codes + done, &eight, sizeof(eight));
    done += run;
  }
  cursor.next = static_cast<uint32_t>(byte - s.image.data());
  cursor.runEnd += done - before;
  cursor.runStart = cursor.runEnd - run;
  cursor.code = static_cast<uint16_t>(code);
  return done;
}

// Writes the codes of up to `count` words from `start` on and returns how many there are.
inline uint32_t ReadColumn(const LdbStreams& s, RN5AWLdbCursor& cursor, uint32_t start, uint32_t count,
                           uint8_t* codes) {
  uint32_t done = 0;
  while (done < count && Seek(s, cursor, start + done)) {
    const uint32_t run = std::min(cursor.runEnd - start - done, count - done);
    std::memset(codes + done, cursor.code, run);
    done += run;
    if (done < count && cursor.runEnd + kLdbBlock + kColumnSlack <= s.limit) {
      done = ReadByteRuns(s, cursor, done, count, codes);
    }
  }
  return std::min(done, count);
}

}  // namespace alpha
