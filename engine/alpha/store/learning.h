// How words come into the store.
#pragma once

#include "engine/alpha/store/context_list.h"
#include "engine/alpha/store/words.h"

// Where a word comes from: the more certain, the sooner it is offered.
enum StoreSource : uint32_t {
  kStoreScanned = 3,         // found in a text
  kStoreScannedAsTyped = 4,  // in one that the user wrote
  kStoreTyped = 5,
  kStoreChosen = 6,  // on purpose
  kStoreOther = 7,
  kStoreAdded = 8,  // to be a word of the user's
};

// ---- The public calls ----

// Adds a word on purpose; kRn5SymbolNotAllowed for one without letters and digits.
uint32_t RN5AWDLMAddWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
// Deletes a word in all its forms, and keeps it away until it is written again.
uint32_t RN5AWDLMDeleteWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
// Learns the words of text[start, end). `language` 0: the current one. `asTyped`: the user wrote it. `keepsMarks`:
// marks around words are words too. `onlyOnce`: a text that was scanned before is passed over. `checksLanguage`: so is
// one in another language, with kRn5SymbolNotAllowed.
uint32_t RN5AWDLMScanBuf(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t start, uint32_t end,
                         uint32_t language, uint8_t asTyped, uint8_t keepsMarks, uint8_t onlyOnce,
                         uint8_t checksLanguage);

enum StorePrediction : uint32_t {
  kPredictPlainly = 100,
  kPredictOnceSeen = 101,
  kPredictUnconfirmed = 102,
};
// Puts a word into a category of the host's; with an `order` of 2 or more also behind the last words of a context.
// kRn5Failed when these categories have all the words that they may have.
uint32_t RN5AWDLMAddCategoryPrediction(RN5AWLingInfo* ling, uint32_t category, uint32_t language, uint32_t order,
                                       const uint16_t* context, uint32_t contextLength, const uint16_t* word,
                                       uint32_t length, uint32_t count, uint32_t type);
uint32_t RN5AWDLMAddCategoryWord(RN5AWLingInfo* ling, uint32_t category, uint32_t language, const uint16_t* word,
                                 uint32_t length, uint32_t count, uint32_t type);

// ---- Learning from the inside ----

struct StoreUse {
  const uint16_t* text;
  uint32_t length;
  uint32_t category;
  uint32_t language;  // 0: the current one
  int32_t count;      // to add
  uint32_t source;    // StoreSource
  bool opensSentence;
};
struct StoreLearned {
  uint16_t id;       // kNone when the word was refused
  uint32_t leading;  // marks that were taken off
  uint32_t trailing;
  uint32_t language;  // that it is known in now
};
StoreLearned _RN5AW_DLM_LearnWord(RN5AWLingInfo* ling, const StoreUse& use);

// A word as another store has it: raises what is there, or makes it. kNone when there is no room. The count is added
// or, with `setsCount` and in the host's categories, the least that the word shall have.
struct StoreEntry {
  const uint16_t* text;
  uint32_t length;
  uint32_t category;
  uint32_t language;
  uint32_t count;
  int kind;
};
uint16_t EnterWord(RN5AWLingInfo* ling, const StoreEntry& entry, bool setsCount = false);

// Adds to a word's count, or takes from it. Reaching 0, the word goes when `deletes` says so; else 1 is left. False
// when it went.
bool _RN5AW_DLM_AddToCount(RN5AWLingInfo* ling, uint32_t id, int32_t delta, bool deletes);

// The word followed this context, so many times more.
void _RN5AW_DLM_LearnLinks(RN5AWLingInfo* ling, uint32_t id, const ContextList& context, uint32_t item, int32_t count);
// One link, whatever the context is; `set`: the count is the least that it shall have.
bool LearnLink(RN5AWLingInfo* ling, uint32_t id, uint8_t contextKind, uint32_t contextHash, int32_t count, bool set);

// Learns each word of a short text behind the present context. `count`: 1, or 0 when it was counted before.
uint32_t _RN5AW_DLM_LearnText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t count,
                              uint32_t source, uint8_t keepsMarks);

// The lower band forgets a word that is passed over again and again. False when it is gone; the caller prunes.
bool _RN5AW_DLM_DemoteWord(RN5AWLingInfo* ling, uint32_t id);
// Of the list that a word was just chosen from: those not wanted.
void _RN5AW_DLM_NoteRejectedCandidates(RN5AWLingInfo* ling, uint32_t selected);
// 1 when the text was scanned before; else it is noted.
uint32_t _RN5AW_DLM_NoteSeenText(RN5AWLingInfo* ling, uint32_t hash);
uint32_t _RN5AW_DLM_DeleteWordText(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
