// Category databases: word lists of one subject beside the main Chinese database.
#pragma once

#include <cstdint>

#include "engine/core/symbols/status.h"

struct RN5CPLingInfo;

// The read callback of the Chinese engine, for the main database and for categories.
RN5Status RN5CDBReadData(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size);
