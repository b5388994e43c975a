// Phrases on their way into a Chinese engine's dictionaries and out of them: for the input method's engine and for the
// converter's.
#pragma once

#include <cstdint>

#include "base/bytes.h"
#include "bridge/files.h"
#include "engine/chinese/dictionaries/dictionary.h"

// What is too long for a record is cut.
RN5CPPhrase PhraseOf(const uint16_t* units, uint32_t length);

// `force` adds a phrase with its spelling although the database has it. With a spelling that doesn't fit, the phrase is
// added under its usual one.
RN5Status AddMakerPhrase(RN5CPLingInfo* ling, const uint16_t* phrase, uint32_t length, const uint16_t* spelling,
                         uint32_t spellingLength, bool force);

using SizeQuery = decltype(RN5CPUdbGetExportSize);
using Export = decltype(RN5CPUdbExport);
// A dictionary as text. It stays empty when there is no dictionary.
RN5Status ExportPhrases(RN5CPLingInfo* ling, SizeQuery getSize, Export write, Image* text, uint32_t* phrases);
// Writes the maker's phrases to a file. One that was emptied gives a file without phrases, one that had none since it
// was attached gives no file: the old one may still have to fill it.
RN5Status ExportMakerPhrases(RN5CPLingInfo* ling, const char* path);
RN5Status ImportMakerPhrases(RN5CPLingInfo* ling, Bytes text);
