// The words of the store, and their order.
#pragma once

#include "engine/alpha/store/tables.h"

// ---- Text ----

uint32_t _RN5AW_DLM_HashWord(const uint16_t* word, uint32_t length);
uint32_t _RN5AW_DLM_HashWordFolded(const uint16_t* word, uint32_t length);
// 0 when equal; without `exact` letters may differ in case.
int32_t _RN5AW_DLM_CompareWords(const uint16_t* a, const uint16_t* b, uint32_t length, uint8_t exact,
                                uint32_t language);
// Only the first letter is a capital.
bool IsCapitalised(const uint16_t* word, uint32_t length);
// Some letter or digit.
bool HasText(const uint16_t* word, uint32_t length);

struct StoreText {
  uint32_t length;
  uint16_t units[kAwMaxWord];
};
StoreText TextOf(const StoreBuffer& store, const StoredWord& word);
bool HasTextOf(const StoreBuffer& store, const StoredWord& word, const uint16_t* text, uint32_t length);

// ---- Looking up ----

// Null for an id without a word.
inline StoredWord* WordOfId(StoreBuffer& store, uint32_t id) {
  if (id >= kStoreWords || store.records[id] >= store.wordCount) return nullptr;
  return &store.words[store.records[id]];
}
inline const StoredWord* WordOfId(const StoreBuffer& store, uint32_t id) {
  return WordOfId(const_cast<StoreBuffer&>(store), id);
}
// The id, or kNone.
uint16_t _RN5AW_DLM_FindWordByHash(const RN5AWLingCmnInfo* cmn, uint32_t hash, uint32_t category, uint32_t language);

// 1 for a confirmed word in a language in force. In another case too without `exactCase`; words of the database, and
// words of the built-in categories, as the flags say.
uint32_t _RN5AWDlmHasWord(const RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length,
                          uint8_t withDatabaseWords, uint8_t exactCase, uint8_t categoriesOnly);

// The language counts for the engine: it is the current one, the second one, or any.
inline bool IsLanguageInForce(const RN5AWLingCmnInfo* cmn, uint32_t language) {
  return language == kAnyLanguage || language == (cmn->primaryLanguage & 0xFFFF) ||
         (LanguageNumber(cmn->secondaryLanguage) != 0 && language == (cmn->secondaryLanguage & 0xFFFF));
}

// ---- Changes ----

// Whatever was worked out from the tables is out of date.
void _RN5AW_DLM_NoteChange(RN5AWLingCmnInfo* cmn);

struct NewStoredWord {
  const uint16_t* text;
  uint32_t length;
  uint32_t count;
  uint32_t category;
  uint32_t language;
  int kind;
};
// The id, or kNone when there is no room. It is the last one, or the first one of its band.
uint16_t AppendStoredWord(RN5AWLingCmnInfo* cmn, const NewStoredWord& word);
uint16_t CreateStoredWord(RN5AWLingCmnInfo* cmn, const NewStoredWord& word);
// Writes a record to another place, and only then leads its id there.
void PlaceRecord(StoreBuffer* store, const StoredWord& word, uint32_t position);
void _RN5AW_DLM_MoveRecord(RN5AWLingCmnInfo* cmn, uint32_t id, uint32_t position);
// The word was used: it comes first in its band.
void _RN5AW_DLM_PromoteRecord(RN5AWLingCmnInfo* cmn, uint32_t id);
// Links to the id stay behind: the caller prunes the contexts before another word gets it.
void _RN5AW_DLM_DeleteRecord(RN5AWLingCmnInfo* cmn, uint32_t id);

void _RN5AW_DLM_PruneAllContexts(RN5AWLingCmnInfo* cmn);

// Deletes every word that `unwanted` names, from the last one, and whatever led to it. How many went.
template <typename Unwanted>
uint32_t DeleteWords(RN5AWLingCmnInfo* cmn, Unwanted unwanted) {
  StoreBuffer& store = StoreOf(cmn);
  uint32_t deleted = 0;
  for (uint32_t i = store.wordCount; i > 0; --i) {
    if (!unwanted(store.words[i - 1])) continue;
    _RN5AW_DLM_DeleteRecord(cmn, store.words[i - 1].id);
    ++deleted;
  }
  if (deleted != 0) _RN5AW_DLM_PruneAllContexts(cmn);
  return deleted;
}
