// The store as a compact image that doesn't depend on the buffer's layout, for backups and for newer versions.
#pragma once

#include "engine/alpha/store/tables.h"

// An upper bound, in whole kibibytes; 0 without a store.
uint32_t RN5AWDLMGetExportMaxDataSize(RN5AWLingInfo* ling);
// Writes an image into a buffer of at least that size; the rest of it is cleared.
uint32_t RN5AWDLMExport(RN5AWLingInfo* ling, uint8_t* buffer, uint32_t room, uint32_t* size);
// Takes the content of an image in place of the store's. One that is damaged leaves the store empty.
uint32_t RN5AWDLMImport(RN5AWLingInfo* ling, const uint8_t* image, uint32_t length);

// The same for the buffer of an older version, which is only read. The first returns a status when it can't be.
uint32_t RN5AWDLMGetExportMaxDataSizeOldVersion(const uint8_t* oldBuffer, uint32_t oldSize);
uint32_t RN5AWDLMExportOldVersion(const uint8_t* oldBuffer, uint32_t oldSize, uint8_t* buffer, uint32_t room,
                                  uint32_t* size);

constexpr uint8_t kLastImageVersion = 4;
