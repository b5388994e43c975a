// The dictionaries of a user and of a maker: phrases that the database lacks, or that are used often.
//
// Each lies in a buffer of the caller's, which is changed in place; whoever keeps the buffer keeps the phrases. The
// user's learns from what is committed and forgets what is used least. The maker's is filled by calls alone.
//
// store.cpp decides what is learned and what is forgotten. entries.h has the buffer's layout, edit.h changes it,
// dictionary_search.h finds phrases in it.
#pragma once

#include "engine/chinese/state/record.h"

// ---- Calls: the buffers ----

constexpr uint32_t kCpMinDictionary = 8192;
constexpr uint32_t kCpMaxDictionary = 65535;

// Attaches a buffer and takes over what is in it. What is no sound dictionary becomes an empty one. `write` may be
// null. A null buffer detaches the dictionary and gives kRn5NotAttached. kRn5UserDictionaryMismatch,
// kRn5MakerDictionaryMismatch or kRn5DictionaryLanguage when it was written with another kind of database: it isn't
// attached, and stays as it is.
RN5Status RN5CPUdbActivate(RN5CPLingInfo* ling, RN5CPUdbWrite write, uint8_t* buffer, uint32_t size);
RN5Status RN5CPMdbActivate(RN5CPLingInfo* ling, RN5CPUdbWrite write, uint8_t* buffer, uint32_t size);
// Forgets all phrases.
RN5Status RN5CPUdbReset(RN5CPLingInfo* ling);
RN5Status RN5CPMdbReset(RN5CPLingInfo* ling);

// ---- Calls: phrases ----

// `spell` may be null or empty: the usual readings. `force` adds to the maker's dictionary what the database has, too.
RN5Status RN5CPUdbAddPhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, const RN5CPExternalSpell* spell,
                            bool force);
RN5Status RN5CPMdbAddPhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, const RN5CPExternalSpell* spell,
                            bool force);
// In all its readings. kRn5NothingDeleted when it wasn't there.
RN5Status RN5CPUdbDeletePhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase);
RN5Status RN5CPMdbDeletePhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase);

enum RN5CPUdbPhrases : uint32_t { kCpUserAdded = 1, kCpLearned = 2 };
// Phrases of the user's dictionary, by kind (RN5CPUdbPhrases bits).
RN5Status RN5CPUdbGetPhraseCount(RN5CPLingInfo* ling, uint32_t kinds, uint32_t* count);
// `spell` may be null. kRn5DictionaryChanged, with the phrase, when the list isn't the one that was asked before.
RN5Status RN5CPUdbGetPhrase(RN5CPLingInfo* ling, uint32_t kinds, uint32_t index, RN5CPPhrase* phrase,
                            RN5CPExternalSpell* spell);

// ---- Calls: as text ----

// Writes the entries behind the first `skip` ones, as many as fit; `written` counts them. The text is complete when
// none are left: ask RN5CPUdbGetExportSize for the buffer that takes all.
RN5Status RN5CPUdbExport(RN5CPLingInfo* ling, uint8_t* buffer, uint32_t size, uint32_t skip, uint32_t* written);
RN5Status RN5CPMdbExport(RN5CPLingInfo* ling, uint8_t* buffer, uint32_t size, uint32_t skip, uint32_t* written);
RN5Status RN5CPUdbGetExportSize(RN5CPLingInfo* ling, uint32_t* size);
RN5Status RN5CPMdbGetExportSize(RN5CPLingInfo* ling, uint32_t* size);
// Adds the entries of a text; the database may be another one. kRn5DictionaryText when the text ends or breaks off in
// the middle: the entries before that are in.
RN5Status RN5CPUdbImport(RN5CPLingInfo* ling, const uint8_t* text, uint32_t length, uint32_t* imported,
                         uint32_t* rejected);
RN5Status RN5CPMdbImport(RN5CPLingInfo* ling, const uint8_t* text, uint32_t length, uint32_t* imported,
                         uint32_t* rejected, bool force);

// ---- For the other parts of the engine ----

// Phonetic ids are pids, which bopomofo orders when the database has it.
enum RN5CPIdKind : uint32_t { kCpPinyinIds = 0, kCpBopomofoIds = 1, kCpStrokeIds = 2 };
// The kind in which phrases of the current database are kept by sound.
inline RN5CPIdKind PhoneticIdKind(const RN5CPLingInfo* ling) {
  return ling->slots[0]->tables.bopomofo != 0 ? kCpBopomofoIds : kCpPinyinIds;
}

// Stores a phrase or uses it once more, under each spelling that people use for it. `source` is that of the candidate
// (RN5CPSource); frequency 0 stands for the usual one. False when the dictionary doesn't take it.
bool RN5_CP_UdbUsePhrase(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const uint16_t* ids, uint32_t count,
                         RN5CPIdKind kind, uint32_t source, uint32_t frequency, bool force);

// Compares a dictionary with the main database. One made for another language or another kind of ids is detached, with
// kRn5DictionaryLanguage or kRn5UserDictionaryMismatch.
RN5Status RN5_CP_CheckUdbCompat(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary);
// The number that changes with every phrase stored or deleted.
uint32_t RN5_CP_UdbUpdateCounter(const RN5CPUdbInfo& dictionary);
// A dictionary changed since the last build.
bool RN5_CP_DictionariesChanged(const RN5CPLingInfo* ling);
// Its buffer is about to be freed: detaches it when it is attached, whether or not a database is loaded.
void _RN5CPForgetDictionary(RN5CPLingInfo* ling, const void* buffer);
