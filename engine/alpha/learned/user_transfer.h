// The user's words and shortcuts as a stream of bytes that doesn't depend on how the engine keeps them: what is written
// to a file and read back by another process, or another version.
#pragma once

#include "engine/alpha/records/engine.h"

// Moves `count` bytes: for an import from `from` + `offset` to `to`, for an export from `from` to `to` + `offset`. Not
// 0 ends the transfer with that status.
using RN5AWTransferData = uint32_t (*)(uint8_t* to, uint32_t count, uint32_t offset, const uint8_t* from);

// Where an export goes on. Zeros before the first call.
struct RN5AWExportState {
  uint8_t phase;  // RN5AWExportPhase
  uint16_t position;
};
enum RN5AWExportPhase : uint8_t {
  kExportNotBegun = 0,
  kExportWords = 1,
  kExportSubstitutions = 2,
  kExportDone = 3,
};

constexpr uint32_t kTudbMinSize = 256;

// Room that an export needs, at least 256 bytes; 0 when there is nothing to export.
uint32_t RN5AWTUDBGetSize(RN5AWLingInfo* ling, uint32_t* bytes, uint32_t* records);
// Writes whole records as long as they fit. Call it again with the same state until that says kExportDone.
// `writeData` may be null.
uint32_t RN5AWTUDBExport(RN5AWLingInfo* ling, uint8_t* to, uint32_t size, uint32_t* written,
                         RN5AWTransferData writeData, RN5AWExportState* state, uint16_t* records);
// Adds what the stream holds to the dictionary and the substitutions that are bound. What is malformed or has no place
// is skipped and counted. `readData` may be null.
uint32_t RN5AWTUDBImport(RN5AWLingInfo* ling, const uint8_t* from, uint32_t size, RN5AWTransferData readData,
                         uint16_t* imported, uint16_t* skipped);
