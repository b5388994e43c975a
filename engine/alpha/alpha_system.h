// Starts an alphabetic engine and checks its records.
//
// The way of a key press through this folder:
//   list_builder    begins a list for each input length that changed;
//   list_collect    asks the sources for words: the language database (alpha_search, which walks its word list with
//                   ldb_walk and measures each word with alpha_correct), what the user taught (learned_sources), and
//                   the rest (word_sources); all of them hand their words to sel_list;
//   list_scores, list_order, list_default, list_finish    rank the words, choose what a space takes, cut the list.
// Whoever shows the list reads it and takes a word by word_choice, and learning keeps what was taken.
#pragma once

#include "engine/alpha/alpha_records.h"
#include "engine/core/code_version.h"

// Binds the two records to each other and to an input buffer. Keeps an initialised common record, with its options,
// languages and learned state, unless `reset` is set; the callbacks are always forgotten.
uint32_t RN5AWSysInit(RN5AWLingInfo* ling, RN5AWLingCmnInfo* cmn, RN5WordSymbInfo* info, uint32_t reset,
                      uint8_t selListSize, void* ownerData);

// Opens nearly every call. `_RN5AW_SysRecordCheck` does without the input buffer.
uint32_t _RN5AW_SysBasicCheck(const RN5AWLingInfo* ling);
uint32_t _RN5AW_SysRecordCheck(const RN5AWLingInfo* ling);
uint32_t RN5AWSys_Init_OK(const RN5AWLingInfo* ling);
// 1 when the database of the primary language may be read; validates it when that is due.
uint32_t RN5AWSys_LDB_OK(RN5AWLingInfo* ling);

// The caller's idea of compile-time sizes; every pointer must be given.
struct RN5AWCompileSizes {
  RN5CompileSizes core;
  uint8_t* maxInput;
  uint8_t* maxWord;
  uint16_t* reserved;
  uint16_t* lingInfo;
  uint32_t* lingCmnInfo;
};
// Corrects what differs from the engine's and returns a bit for each; all bits when a pointer is missing.
uint32_t RN5AWCheckCompileParameters(const RN5AWCompileSizes& caller);

// Memory that lives until the next init, in units of 16 bytes; null when the heap is used up.
void* _RN5AWWorkHeapAlloc(RN5AWLingCmnInfo* cmn, uint32_t size);

// The input as it was typed, through the record's symbol conversion.
uint32_t _RN5AWExactWord(RN5AWLingInfo* ling, RN5SymbWord* word);
