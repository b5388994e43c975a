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
