// Sync events: one change of a store of learned words each, so that another device can make it too.
//
// An event begins with its type and its size in bytes, both included, and has at most 255 bytes; events follow one
// another without gaps. A record holds whatever the types have between them; the fields of each type, in the order in
// which they are written, are listed once for both ways (event_fields.h).
#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/core/symbols/status.h"

enum RN5SyncEventType : uint8_t {
  kSyncEnvelope = 1,  // holds further events
  kSyncCategory = 20,
  kSyncWordAdded = 21,  // the count is added
  kSyncWordDeleted = 22,
  kSyncCountAdded = 23,  // of a word, or of a word behind a context
  kSyncCountLowered = 24,
  kSyncWordRejected = 25,
  kSyncKindRaised = 26,
  kSyncWordSet = 27,   // as kSyncWordAdded, but the count is the least it shall be
  kSyncCountSet = 28,  // as kSyncCountAdded, the same way
  kSyncFirstApplicationLink = 29,
  kSyncStoreReset = 40,
  kSyncCategoryDeleted = 41,
  kSyncLanguageDeleted = 42,
  kSyncCategoryLanguageDeleted = 43,
  kSyncPhrase = 60,  // of the Chinese user dictionary
  kSyncTextSeen = 80,
  kSyncSupport = 100,
};

constexpr uint32_t kSyncHead = 2;
constexpr uint32_t kMaxSyncEvent = 255;
constexpr uint32_t kMaxSyncBytes = kMaxSyncEvent - kSyncHead;
constexpr uint32_t kMaxSyncWord = 64;
constexpr uint32_t kMaxSyncFirstName = 32;
constexpr uint32_t kMaxSyncSupport = 240;  // bytes, and so units too

struct RN5SyncEventRecord {
  uint32_t type;
  uint16_t category;
  uint16_t language;  // or the number of a Chinese database
  uint16_t count;
  uint8_t kind;
  uint8_t flag;  // the word's own count changes too; of other types, their second byte
  uint8_t contextKind;
  uint8_t state;
  uint32_t contextHash;
  uint32_t wordHash;  // or that of a scanned text
  float weights[2];
  uint32_t setting;
  uint32_t flags;
  uint8_t textLength;  // in units
  uint8_t secondLength;
  uint8_t byteCount;
  uint16_t text[kMaxSyncSupport];  // a word, a phrase, a first name, a support text
  uint16_t second[kMaxSyncWord];   // a second name
  uint8_t bytes[kMaxSyncBytes];
};

// ---- One event ----

// kRn5EventSize for a size that is not the type's, and for what is no event; kRn5EventFieldLimit when a text is too
// long. A record that could not be read is partly filled.
RN5Status RN5_SYNC_ConvertEventToStruct(const uint8_t* event, uint32_t length, RN5SyncEventRecord* record);
// The buffer has room for kMaxSyncEvent bytes.
RN5Status RN5_SYNC_ConvertStructToEvent(const RN5SyncEventRecord* record, uint8_t* event, uint32_t room,
                                        uint32_t* size);

uint32_t RN5_SYNC_GetEventType(const uint8_t* event, uint32_t length);  // or kRn5NoSyncEvent
uint32_t RN5_SYNC_GetEventSize(const uint8_t* event, uint32_t length);  // 0 when there is none
uint32_t RN5_SYNC_IsSupportEvent(const uint8_t* event, uint32_t length);
// 1 for what the user did on purpose; the rest may wait.
uint32_t RN5_SYNC_IsHighPriorityEvent(const uint8_t* event, uint32_t length);

// ---- A sequence of events ----

// Whether counts are added or set: rewrites the types in place. kRn5EventSize when the sizes don't lead to the end.
RN5Status RN5_SYNC_ConvertEventsFromAdditiveToNonAdditive(uint8_t* events, uint32_t length);
RN5Status RN5_SYNC_ConvertEventsFromNonAdditiveToAdditive(uint8_t* events, uint32_t length);

// ---- Fields, big-endian: each returns the offset behind the field ----

uint32_t _RN5_ReadBigEndian16(const uint8_t* buffer, uint32_t offset, uint16_t* value);
uint32_t _RN5_ReadBigEndian32(const uint8_t* buffer, uint32_t offset, uint32_t* value);
uint32_t _RN5PackU32BE(uint8_t* buffer, uint32_t offset, uint32_t value);
// Five bytes: sign, decimal exponent, mantissa. A number may come back infinite.
uint32_t _RN5PackFloat5(uint8_t* buffer, uint32_t offset, float value);
uint32_t _RN5_ReadBigEndianFloat(const uint8_t* buffer, uint32_t offset, float* value);
constexpr uint32_t kFloat5Size = 5;
