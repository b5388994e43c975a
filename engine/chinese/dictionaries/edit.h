// Changes to a dictionary's buffer.
//
// The checksum covers the head and the records. An edit works on a copy of the head and counts what the records gain
// and lose, so a change costs no more than the bytes it touches; RN5_CP_FinishEdit writes the head back.
#pragma once

#include "engine/chinese/dictionaries/entries.h"
#include "engine/chinese/state/record.h"

struct RN5CPDictionaryEdit {
  const RN5CPLingInfo* ling;  // its write data goes to the dictionary's write callback
  const RN5CPUdbInfo& dictionary;
  RN5CPDictionaryHead head;
  uint16_t records;  // what they add to the checksum
};

// Writes bytes of a caller's buffer, through the dictionary's callback when it has one. They may overlap.
void RN5_CP_WriteBytes(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, uint8_t* to, const void* from,
                       uint32_t length);

RN5CPDictionaryEdit RN5_CP_BeginEdit(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary);
void RN5_CP_FinishEdit(RN5CPDictionaryEdit* edit);

// Makes an empty dictionary for the main database.
void RN5_CP_FormatDictionary(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary);
// Whether a buffer holds a dictionary with phrases that can be used and changed.
bool RN5_CP_IsSoundDictionary(const RN5CPUdbInfo& dictionary);

// ---- Records; offsets in the area ----

// Turns a phrase into free bytes.
void RN5_CP_FreeEntry(RN5CPDictionaryEdit* edit, uint32_t zone, uint32_t offset, const RN5CPDictionaryEntry& entry);
void RN5_CP_SetEntry(RN5CPDictionaryEdit* edit, uint32_t offset, const RN5CPDictionaryEntry& old, uint8_t type,
                     uint16_t frequency);
// Puts a new phrase in front of the record at `offset`, in a zone whose other phrases stay sorted around it. `first`:
// none of them stands before it. There must be more free bytes than it needs; else false, with nothing changed.
bool RN5_CP_InsertEntry(RN5CPDictionaryEdit* edit, uint32_t zone, uint32_t offset, bool first,
                        const RN5CPDictionaryEntry& entry);
