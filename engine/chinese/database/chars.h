// Characters: their spellings and Cangjie codes, their other script, and conversions of whole phrases to ids.
#pragma once

#include "engine/chinese/state/record.h"

// ---- Calls ----

RN5Status RN5CPGetCharSpell(RN5CPLingInfo* ling, uint16_t character, uint32_t reading, bool withTones,
                            RN5CPExternalSpell* out);
RN5Status RN5CPGetCharCangJieCode(RN5CPLingInfo* ling, uint16_t character, uint8_t* code, uint32_t* length,
                                  uint32_t index);
// In place; a character without another form stays.
RN5Status RN5CPSimplifiedToTraditional(RN5CPLingInfo* ling, uint16_t* chars, uint32_t count);
RN5Status RN5CPTraditionalToSimplified(RN5CPLingInfo* ling, uint16_t* chars, uint32_t count);

// ---- Phrases to ids and back, for the other parts of the engine ----

// Ids of the main database for the characters of a phrase found in a category. False when one has none.
bool RN5_CP_CategoryPidsToMain(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, const uint16_t* pids,
                               uint32_t count, uint16_t* out);
// False when a character has none or is an alternate reading.
bool RN5_CP_CharsToStrokeIds(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count, uint16_t* out);
void RN5_CP_IdsToChars(const RN5CPLingInfo* ling, uint32_t slot, const uint16_t* ids, uint32_t count, bool strokeIds,
                       uint16_t* out);
// The readings that a spelling gives the characters, and their stroke ids when the database has them. An empty spelling
// takes each character's first reading. `strokeIds` may be null. kRn5OutOfRange when one fails.
RN5Status RN5_CP_CharsWithSpellToIds(RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count, const uint8_t* codes,
                                     uint32_t codeCount, uint16_t* pids, uint16_t* strokeIds);
// The first id of each in the current mode's kind; kCpNoPid where there is none.
void RN5_CP_CharsToFirstIds(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count, uint16_t* out);

// The characters that are frequent in people's names: `count` ids in ascending order, then a frequency byte of each.
struct RN5CPNameSet {
  uint32_t ids;  // offset in the main database
  uint32_t count;
  bool byPid;  // else by stroke id
};
// Those of the current mode.
RN5CPNameSet RN5_CP_NamesOf(const RN5CPLingInfo* ling);
// A name-character table's frequency of a reading; 0 when it isn't in names.
uint8_t RN5_CP_GetNameCharFreq(const RN5CPLingInfo* ling, uint16_t id);
bool IsCommonNameCharacter(const RN5CPLingInfo* ling, uint16_t id);
