// The language databases: in which files they lie, and the one image that the engines may read now.
//
// Java names the files beforehand; an engine asks for a database through its read callback when a language is
// selected. Only one image of the Chinese, alphabetic and Korean databases is held at a time. Before it makes way for
// another, the adapter it belongs to is told, so that it can keep what hangs on it and make its engine forget it.
#pragma once

#include <cstdint>

#include "bridge/files/files.h"
#include "engine/core/symbols/status.h"

struct RN5AWLingInfo;
struct RN5CPLingInfo;

enum DatabaseNumber : int32_t {
  kDbTaiwan = 224,
  kDbMainland = 225,
  kDbHongKong = 226,
  kDbAlphabetic = 265,
  kDbKorean = 274,
  kDbKoreanKeypad = 1810,
};
inline bool IsChineseDatabase(int32_t number) { return number >= kDbTaiwan && number <= kDbHongKong; }

// What a read callback answers for a database or a keyboard that it doesn't have.
constexpr RN5Status kNotServed = 10;

void PYM_LDB_resetDBFileNameInfo();
// A downloaded file goes before the default one. Maker dictionaries have the negative number of their database.
void PYM_LDB_setDBFileName(bool downloaded, int32_t number, const char* fileName);

void PYM_LDB_Init();
void PYM_LDB_Exit();
// The database whose image is held, 0 for none.
int32_t ActiveDatabase();
// Tells its content from that of another one, or of a damaged copy.
uint32_t ActiveDatabaseHash();

// Called before an image of the number's family is freed.
using LDBFreeFunc = void (*)();
void setLDBFreeFunc(int32_t number, LDBFreeFunc hook);

// The engines' read callbacks.
RN5Status RN5CPLdbReadData(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size);
RN5Status RN5EngLdbReadData(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size);
RN5Status RN5KorLdbReadData(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size);
// The spellings that traces are searched in, an image of its own.
RN5Status RN5LoadTraceLDB(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size);
void FreeTraceDatabase();

// A maker's dictionary: the file at the path, else the one named for the active Chinese database.
bool LoadMdbFile(const char* path, Image* image);
