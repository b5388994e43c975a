// Words that a database builds of a stem and an ending.
//
// A language with rich endings lists stems and endings apart. Both carry tags; a stem takes every ending that shares
// one of its tags, and the classes of the two tell how common the word is.
#pragma once

#include "base/bytes.h"
#include "engine/alpha/records/engine.h"

constexpr uint32_t kNoSharedTag = 255;

// Reads the tags of one word, in ascending order.
struct LdbTagReader {
  Bytes pairs;
  size_t at = 0;
  uint8_t classWidth = 0;
  uint8_t threshold = 0;
  uint32_t tag = 0;
  uint32_t tagClass = 0;

  bool next();
};
// `list`: RN5AWLdbListId; `word` counts from 0.
LdbTagReader _RN5AWLdbTags(const RN5AWLingInfo* ling, uint32_t list, uint32_t word);

// The largest sum of the two classes over the tags that stem and ending share; kNoSharedTag when they share none.
uint32_t _RN5AWLdbSharedClass(const RN5AWLingInfo* ling, uint32_t stem, uint32_t ending);
// Whether a stem is a word without an ending.
bool _RN5AWLdbStandsAlone(const RN5AWLingInfo* ling, uint32_t stem);
