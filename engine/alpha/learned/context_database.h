// The words before the cursor, and the context database: a running log of what the user wrote, in a buffer that the
// caller owns and may store. A word that followed another one before is offered again.
#pragma once

#include "engine/alpha/records/engine.h"

constexpr uint32_t kCdbMinSize = 1600;

// Binds a buffer, a null one to unbind. kRn5AlreadyAttached when it takes the place of another: it is bound all the
// same.
uint32_t RN5AWCDBInit(RN5AWLingInfo* ling, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData);
uint32_t RN5AWCDBReset(RN5AWLingInfo* ling);

// Takes the last words of the text before the cursor as context, and logs them.
uint32_t RN5AWFillContextBuffer(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length);
