// The dictionaries of the three Chinese databases: buffers that the engine works in, and texts that carry their phrases
// from one selection of the database, one start or one phone to the next.
#pragma once

#include <cstdint>

// Allocates what is missing of the buffers.
void AllocateDictionaries();
// Attaches those of a database. What was exported when it was left comes back.
void AttachDictionaries(int32_t database);
// Keeps the user's phrases while their database is away.
void KeepUserPhrases();
void FreeMakerDictionaries();
