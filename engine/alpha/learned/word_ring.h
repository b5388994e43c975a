// Records in a buffer that the caller owns and may store: the user's words are kept this way, and the shortcuts.
//
// Behind a head of numbers in the machine's order, with the size and a checksum in front, lies a ring of records; one
// that reaches the end goes on at the start. Every byte of the ring belongs to a record, and free space is records too.
// Groups divide it by the length of the words, so that a word is looked for among those of about its length. The first
// byte of a group stays free: that keeps the starts of empty groups apart.
#pragma once

#include "engine/alpha/records/engine.h"

struct RingRecord {
  uint32_t at;    // in the ring
  uint32_t size;  // 0 when there is no record
  bool free;
};

class WordRing;

struct WordRingFormat {
  uint32_t headSize;
  uint32_t groupCount;
  uint32_t freeBytesAt;  // the field of the head that counts them, less one for each group
  uint8_t freeByte;      // opens a free record of one byte
  uint8_t freeBlock;     // the top three bits of a longer one, whose size is in the 13 bits behind them
  // The size of a used record by its first four bytes, 0 when they begin none.
  uint32_t (*recordSize)(const uint8_t* head);
  // What the caller's own fields of the head add to the checksum.
  uint32_t (*sumOfFields)(const WordRing& ring);
};

constexpr uint32_t kRingNoPlace = 0xFFFFFFFF;

class WordRing {
 public:
  WordRing(RN5AWLingInfo* ling, RN5AWWriteData writeData, uint8_t* buffer, const WordRingFormat& format)
      : ling_(ling), writeData_(writeData), buffer_(buffer), format_(&format) {
    if (buffer) size_ = StoredSize(buffer) - format.headSize;
  }

  explicit operator bool() const { return buffer_ != nullptr; }

  // ---- The head ----

  uint16_t field(uint32_t at) const;
  void setField(uint32_t at, uint32_t value);
  const uint8_t* head() const { return buffer_; }
  void setHead(uint32_t at, const void* from, uint32_t count);
  uint32_t freeBytes() const { return field(format_->freeBytesAt); }
  // Where a group begins in the ring.
  uint32_t groupStart(uint32_t group) const { return field(kGroupsAt + 2 * group); }

  // ---- The ring. A place may lie past its end once, and then means one at the start. ----

  uint32_t size() const { return size_; }
  uint32_t wrapped(uint32_t at) const { return at < size_ ? at : at - size_; }
  uint8_t byte(uint32_t at) const { return buffer_[format_->headSize + wrapped(at)]; }
  uint16_t number(uint32_t at) const { return static_cast<uint16_t>(byte(at) << 8 | byte(at + 1)); }
  void setNumber(uint32_t at, uint32_t value);
  void write(uint32_t at, const uint8_t* from, uint32_t count);
  RingRecord record(uint32_t at) const;

  // Records one after the other. Ends early where there is none.
  struct Walk {
    const WordRing* ring;
    uint32_t at;
    uint32_t left;
    bool next(RingRecord* record);
  };
  Walk all() const { return {this, groupStart(0), size()}; }
  Walk group(uint32_t group) const;

  // ---- Changing it. The caller keeps its own counts. ----

  // Cuts the ring into equal groups without words.
  void clear();
  void erase(const RingRecord& record);
  // Finds a place for a record in a group, moving others when it must, and takes it from the free space. The caller
  // writes the whole record there. kRingNoPlace when there are fewer free bytes.
  uint32_t take(uint32_t group, uint32_t size);
  // Ends every change: brings the checksum up to date.
  void seal();

  // ---- Buffers from outside ----

  // Of the whole buffer, as its first field says.
  static uint16_t StoredSize(const uint8_t* buffer);
  // The groups begin at records, in ring order, and the records fill the ring exactly.
  bool isSound() const;
  // Sound, and as it was when it was sealed.
  bool isSealed() const;
  void countFreeBytes();

 private:
  static constexpr uint32_t kChecksumAt = 2;
  static constexpr uint32_t kGroupsAt = 20;

  uint16_t checksum() const;
  void writeBytes(uint8_t* to, const uint8_t* from, uint32_t count);
  void writeFree(uint32_t at, uint32_t size);
  void move(uint32_t to, uint32_t from, uint32_t count);
  void gather(uint32_t group, uint32_t size);
  uint32_t takeWithin(uint32_t group, uint32_t size);

  RN5AWLingInfo* ling_;
  RN5AWWriteData writeData_;
  uint8_t* buffer_;
  const WordRingFormat* format_;
  uint32_t size_ = 0;
};

// The one way into a buffer of learned data: through the caller's callback, which gets the last byte of each side, or
// from the last byte to the first.
void WriteLearnedData(RN5AWLingInfo* ling, RN5AWWriteData writeData, uint8_t* to, const uint8_t* from, uint32_t count);
