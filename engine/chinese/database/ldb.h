// The Chinese language databases: one read-only image for each, read where it lies.
//
// Slot 0 is the main database, the others are categories: further words on a subject. Everything that reads an image
// goes through the readers here, which know its size: beyond its end there are only zeros.
//
// The room has a file for each kind of table: pids.h for the readings of characters, chars.h for their other forms,
// phrase_records.h for phrases, tries.h for the tries that cut the input, nlm.h for the n-gram model. header.h is the
// head of the file, for those who write one, too.
#pragma once

#include "base/bytes.h"
#include "engine/chinese/state/record.h"

// ---- Readers ----

inline Bytes LdbImage(const RN5CPLingInfo* ling, uint32_t slot) {
  return slot < kCpSlots ? Bytes(ling->slots[slot]->image, ling->slots[slot]->size) : Bytes();
}
inline uint8_t RN5_CP_LdbReadByte(const RN5CPLingInfo* ling, uint32_t slot, uint32_t offset) {
  return LdbImage(ling, slot).u8(offset);
}
inline uint16_t RN5_CP_LdbReadWord(const RN5CPLingInfo* ling, uint32_t slot, uint32_t offset) {
  return LdbImage(ling, slot).be16(offset);
}
inline uint32_t RN5_CP_LdbRead3Byte(const RN5CPLingInfo* ling, uint32_t slot, uint32_t offset) {
  return LdbImage(ling, slot).be24(offset);
}
inline uint32_t RN5_CP_LdbReadDWord(const RN5CPLingInfo* ling, uint32_t slot, uint32_t offset) {
  return LdbImage(ling, slot).be32(offset);
}
// The address of `length` bytes. Not kRn5Ok, and null, unless all of them lie inside the image.
inline RN5Status RN5_CP_LdbReadMultiBytes(const RN5CPLingInfo* ling, uint32_t slot, uint32_t offset, uint32_t length,
                                          const uint8_t** bytes) {
  *bytes = LdbImage(ling, slot).part(offset, length).data();
  return *bytes != nullptr ? kRn5Ok : kRn5OutOfRange;
}

// Requests the image of a slot from the caller.
RN5Status RN5_CP_InitDirectLdbAccess(RN5CPLingInfo* ling, uint32_t slot);

// ---- The main database ----

// Checks the checksum of another image and leaves the database in use as it is.
RN5Status RN5CPLdbValidate(RN5CPLingInfo* ling, uint32_t ldbNumber, RN5CPLdbReadCallback read);
// "PYM LDB T0A.01 LE1.00 V01.02.03.04 C0000.0000", not terminated.
RN5Status RN5CPLdbGetVersion(RN5CPLingInfo* ling, uint16_t categoryId, uint16_t* text, uint32_t capacity,
                             uint16_t* length);
// The images in use are about to be freed: the record has no categories anymore, and until the next RN5CPLdbInit it
// takes options alone.
void _RN5CPLdbForget(RN5CPLingInfo* ling);

// ---- Categories ----

constexpr uint16_t kCpFirstCategoryId = 256;

RN5Status RN5CPActivateCatDB(RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId);
RN5Status RN5CPDeactivateCatDB(RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId);
RN5Status RN5CPSetPriorityCatDB(RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId, uint32_t priority);
// `ids` may be null; it needs room for eight.
RN5Status RN5CPGetActivatedCatID(const RN5CPLingInfo* ling, uint16_t* count, uint16_t* ids);

// ---- For the other parts of the engine ----

// Requests the main database and reads its directory: the first half of RN5CPLdbInit (system.h). The categories of
// another language are closed.
RN5Status _RN5CPLdbLoad(RN5CPLingInfo* ling, uint32_t ldbNumber, RN5CPLdbReadCallback read);
// Fills a slot from its image. Statuses of the database; kRn5Ok when it may be used.
RN5Status RN5_CP_LdbLoadDirectory(RN5CPLingInfo* ling, uint32_t slot);
// What a dictionary must agree on with the main database to be used with it.
uint16_t RN5_CP_LdbCompatTag(const RN5CPLingInfo* ling);
// Reads the head of the n-gram model; kRn5DatabaseHeader when its numbers have impossible widths.
RN5Status RN5_CP_NLM_HeaderInit(RN5CPLingInfo* ling, uint32_t table);
// Reads the head of the English words; kRn5DatabaseHeader for another version.
RN5Status RN5_CP_BILING_HeaderInit(RN5CPLingInfo* ling, uint32_t slot, uint32_t table);
