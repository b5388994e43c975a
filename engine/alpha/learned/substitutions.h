// Auto-substitution: shortcuts and what they are replaced by.
//
// The user's own lie in a buffer that the caller owns and may store. The language database has a list too, of which the
// user can take out entries; the buffer remembers which, for ten languages.
#pragma once

#include "engine/alpha/records/engine.h"

constexpr uint32_t kAsdbMinSize = 10240;

// Binds a buffer, a null one to unbind. Anything but a sound database of this size becomes an empty one.
// kRn5AlreadyAttached when it takes the place of another buffer or size: it is bound all the same.
uint32_t RN5AWASDBInit(RN5AWLingInfo* ling, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData);
uint32_t RN5AWASDBReset(RN5AWLingInfo* ling);

uint32_t RN5AWASDBAddEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, const uint16_t* substitution,
                           uint32_t shortcutLength, uint32_t substitutionLength);
// Looks among the user's entries, then in the list of the database. `substitution` may be null.
uint32_t RN5AWASDBFindEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, uint16_t* substitution,
                            uint32_t capacity, uint16_t* substitutionLength);
uint32_t RN5AWASDBDeleteEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length);
uint32_t RN5AWASDBGetEntryCount(RN5AWLingInfo* ling, uint16_t* count);
// Lists the entries, the user's first. Gives the first one for a shortcut length of 0, else the one behind that
// shortcut, or before it. kRn5NoWord behind the last.
uint32_t RN5AWASDBGetEntry(RN5AWLingInfo* ling, uint16_t* shortcut, uint32_t shortcutCapacity, uint16_t* shortcutLength,
                           uint16_t* substitution, uint32_t substitutionCapacity, uint16_t* substitutionLength,
                           uint8_t backwards);
