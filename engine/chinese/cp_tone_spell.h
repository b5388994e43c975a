// Whether a spelling names a phrase at all. Tones rule out what the letters alone allow.
#pragma once

#include "engine/chinese/cp_record.h"

enum RN5CPSpellMatch : uint32_t { kCpNoMatch = 0, kCpPartialMatch = 1, kCpExactMatch = 2 };
enum RN5CPSpellSource : uint32_t { kCpSearchDictionaries = 1, kCpSearchDatabases = 2, kCpSearchAll = 3 };

RN5CPSpellMatch RN5_CP_ValidateToneSpell(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count,
                                         uint32_t sources = kCpSearchAll);
