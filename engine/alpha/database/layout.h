// The file layout of a language database. Numbers are big-endian.
//
// Behind the head: n positions, n bytes of search order, 3n bytes unread, the symbol table, two tables of 255 bytes for
// the runs that one byte stands for, n + 1 offsets, the streams of the positions, and the modules.
#pragma once

#include "base/bytes.h"

struct LdbHead {
  uint8_t unread[32];
  uint8_t formatVersion;
  uint8_t databaseType;
  uint8_t unread2;
  uint8_t moduleCount;  // times 4 up to format version 3
  uint8_t unread3[15];
  Be16 encoding;
  uint8_t databaseVersion[4];
  uint8_t language;
  uint8_t variant;
  uint8_t unread4[2];
  Be16 magic;
  Be16 checksum;  // of all other bytes
};
static_assert(sizeof(LdbHead) == 65);

constexpr uint32_t kLdbMagic = 0x754E;
constexpr uint32_t kLdbFormatVersion = 3;
constexpr uint32_t kLdbAlphabetic = 2;
constexpr uint32_t kLdbByteCodes = 255;

// Entries of the symbol table that are no symbols.
constexpr uint16_t kLdbEndSymbol = 0x16FD;
constexpr uint16_t kLdbSkipSymbol = 0x16FE;
constexpr uint16_t kLdbLongRunSymbol = 0x16FF;

// Opens every module.
struct LdbModuleHead {
  uint8_t type;
  Be24 length;  // counted from the type byte
};
static_assert(sizeof(LdbModuleHead) == 4);

constexpr uint32_t kModuleVersion = 4;
constexpr uint32_t kModuleRevision = 5;

// A signed decimal: integer + fraction / 10^digits, the digits given by the module that holds it.
struct LdbDecimal {
  uint8_t negative;
  Be16 integer;
  Be16 fraction;
};
static_assert(sizeof(LdbDecimal) == 5);

// Module 3, and the last block of module 5: classes of words.
struct LdbClassModel {
  LdbModuleHead head;
  uint8_t version;
  uint8_t kind;
  Be24 offsets[3];
  Be16 values[3];
};
static_assert(sizeof(LdbClassModel) == 21);

// Module 5: sequences of words. Order blocks follow, then a class model.
struct LdbNgramModel {
  LdbModuleHead head;
  uint8_t version[2];
  uint8_t unread[8];
  uint8_t probabilityBits;
  uint8_t backoffBits;
  uint8_t order;
  Be16 identifier;
  uint8_t zeros[3];
  uint8_t decimalDigits;
  uint8_t kept;
  uint8_t zero24;
  uint8_t keySize;
  uint8_t highBits;
  uint8_t zero27;
  uint8_t unread2[32];
};
static_assert(sizeof(LdbNgramModel) == 60);

struct LdbNgramOrder {
  LdbDecimal probability[2];  // offset and scale
  LdbDecimal backoff[2];
  uint8_t tableCount;
};
static_assert(sizeof(LdbNgramOrder) == 21);

// One table of contexts. A context is found by the low byte of its hash, which names a bucket, and the key above it.
struct LdbNgramTable {
  Be24 start;  // of its arrays in the image
  Be24 contextCount;
  Be24 successorCount;
  uint8_t oneSuccessorEach;
  Be24 buckets[256];     // the first context of each
  Be24 firstOfPage[16];  // the first context whose successors begin in each further 65,536
  Be24 unread[16];
};
static_assert(sizeof(LdbNgramTable) == 874);

// Module 8: which endings of module 7 go with which words.
struct LdbEndingTags {
  LdbModuleHead head;
  uint8_t version;
  uint8_t unread[9];
  uint8_t classWidth;
  uint8_t twoByteThreshold;
  uint8_t unread2[2];
  Be16 tagCount;
};
static_assert(sizeof(LdbEndingTags) == 20);
constexpr uint32_t kEndingListAt = 10;  // in module 7
