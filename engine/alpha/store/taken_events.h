// Makes the changes that another store sent, and sends all that this one holds.
#pragma once

#include "engine/alpha/store/tables.h"

// A sequence of events. What can't be read is passed over; kRn5OutOfRange when the sizes don't lead to the end, and
// kRn5Failed from inside the callback that sends events.
uint32_t RN5AWDLMHandleEvents(RN5AWLingInfo* ling, const uint8_t* events, uint32_t length);
// Sends the whole store to the event callback, so that an empty one becomes its equal. With `filter` only the words of
// a category, or those of all built-in ones.
uint32_t RN5AWDLMExportAsEvents(RN5AWLingInfo* ling, uint8_t filter, uint32_t category);
