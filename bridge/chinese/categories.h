// Category databases: word lists of one subject beside the main Chinese database.
//
// Java installs them one at a time. Their images are held here, and the engine reads them in place.
#pragma once

#include <cstdint>

#include "engine/core/symbols/status.h"

struct RN5CPLingInfo;

// Installs or removes a category, which is a file or else an asset. Under another name it is read again. kRn5Failed
// when it is installed already or there are eight, kNotServed when it can't be read.
RN5Status PYM_CHN_EnableCDB(uint32_t category, uint32_t database, const char* fileName, const char* name, bool enable);

// Removes all of them, from the engine too.
void FreeAllXCatDBs(RN5CPLingInfo* ling);

// The read callback of the Chinese engine, for the main database and for categories.
RN5Status RN5CDBReadData(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size);
