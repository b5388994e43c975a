// What stood before a word, in the form in which the store remembers it.
//
// Numbers and odd tokens become classes, marks fall away, and nothing counts before the end of a sentence. A context is
// the hash of the last words, the nearest one first.
#pragma once

#include "engine/alpha/store/tables.h"

struct ContextWord {
  uint32_t length;
  uint16_t text[kAwMaxWord];
  bool endsLinks;  // a class that says nothing of what follows
  bool isNumber;
};
struct ContextList {
  uint32_t count;
  ContextWord words[kAwContextWords];  // nearest first
};
// `words` are the context as the application reports it, newest first. The end of a sentence, and the start of a text,
// count as a word. Words that have several written forms get that of `language`, of the current one without.
void _RN5AW_DLM_BuildContext(RN5AWLingInfo* ling, const RN5AWContextWord* words, ContextList* list,
                             uint32_t language = 0);

// Of the nearest `count` words, behind an item of the application's context when `item` is one.
constexpr uint32_t kNoItem = 0xFFFFFFFF;
uint32_t _RN5AW_DLM_HashContext(const RN5AWApplicationContext& application, uint32_t item, const ContextList& list,
                                uint32_t count);
uint32_t HashApplicationItem(const RN5AWApplicationContext& application, uint32_t item);
// The kind of a context of so many words.
inline uint8_t ContextKind(uint32_t words) { return static_cast<uint8_t>(words + 1); }

// How often a word is learned and asked for: once for each item of the application's context, and once without one when
// the application wants that or has none. Calls `visit(item)`.
template <typename Visit>
void ForEachItem(const RN5AWApplicationContext& application, Visit visit) {
  if (application.count == 0 || application.plainToo) visit(kNoItem);
  for (uint32_t item = 0; item < application.count; ++item) visit(item);
}

// Holds signs that no word has, or dots in a row, or a second at sign.
bool _RN5AW_DLM_IsOddToken(const uint16_t* word, uint32_t length);
bool EndsSentence(uint16_t unit);
