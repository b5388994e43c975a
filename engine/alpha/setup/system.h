// Starts an alphabetic engine.
//
// The rooms of this folder, each above what it uses, and the header that opens it:
//   korean        system.h       makes Hangul of keys
//   setup         system.h       starts the engine and sets its options
//   choice        word_choice.h  whoever shows the list reads it here and takes a word; that is where learning begins
//   list          builder.h      a key press: asks for words, ranks them, chooses what a space takes, cuts the list
//   search        search.h       finds words for the input, in the database and all other sources; slips: correct.h
//   candidates    sel_list.h     the list that every found word comes into; why one ranks ahead is in ranking.h
//   learned       learning.h     what the user taught or took back: words, shortcuts, contexts
//   store         store.h        the words that people write and what came before them, in place of most of `learned`
//   database      image.h        the language image, read where it lies
//   records       engine.h       what all of them share
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/core/buffer/code_version.h"

// Binds the two records to each other and to an input buffer. Keeps an initialised common record, with its options,
// languages and learned state, unless `reset` is set; the callbacks are always forgotten.
uint32_t RN5AWSysInit(RN5AWLingInfo* ling, RN5AWLingCmnInfo* cmn, RN5WordSymbInfo* info, uint32_t reset,
                      uint8_t selListSize, void* ownerData);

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
