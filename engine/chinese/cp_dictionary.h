// The dictionaries of a user and of a maker.
#pragma once

#include "engine/chinese/cp_record.h"

// Compares a dictionary with the main database. One made for another language or another kind of ids is detached, with
// kRn5DictionaryLanguage or kRn5UserDictionaryMismatch.
RN5Status RN5_CP_CheckUdbCompat(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary);
// The number that changes with every phrase stored or deleted.
uint32_t RN5_CP_UdbUpdateCounter(const RN5CPUdbInfo& dictionary);
// A dictionary changed since the last build.
bool RN5_CP_DictionariesChanged(const RN5CPLingInfo* ling);
// Its buffer is about to be freed: detaches it when it is attached, whether or not a database is loaded.
void _RN5CPForgetDictionary(RN5CPLingInfo* ling, const void* buffer);

RN5Status RN5CPUdbReset(RN5CPLingInfo* ling);
RN5Status RN5CPMdbReset(RN5CPLingInfo* ling);

// Phonetic ids are pids, which bopomofo orders when the database has it.
enum RN5CPIdKind : uint32_t { kCpPinyinIds = 0, kCpBopomofoIds = 1, kCpStrokeIds = 2 };

// Stores a phrase or uses it once more. `source` is that of the candidate (RN5CPSource); frequency 0 stands for the
// usual one. False when the dictionary doesn't take it.
bool RN5_CP_UdbUsePhrase(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const uint16_t* ids, uint32_t count,
                         RN5CPIdKind kind, uint32_t source, uint32_t frequency, bool force);
