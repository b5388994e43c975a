// Cuts text without spaces into the words it is made of.
#pragma once

#include "engine/alpha/korean/record.h"

constexpr uint32_t kKoMaxSegments = 7;

struct RN5KSegments {
  uint32_t count;
  struct {
    uint16_t length;
    uint16_t keys[kKoMaxKeys];
  } list[kKoMaxSegments];
};

// The database or the user has the word. Keys come with their syllables marked, here and below.
bool IsKoreanWord(RN5KLingInfo* korean, const uint16_t* keys, uint32_t count);

// From the end: the whole text if it is a word, else the shortest word of two syllables or more that closes it, then
// the one before, and so on; a syllable that closes no word is taken for one. The last word comes first.
void _RN5K_SegmentFromEnd(RN5KLingInfo* korean, const uint16_t* keys, uint32_t count, RN5KSegments* segments);
// From the start: the longest word that opens the text, as long as there is one. The first word comes first.
void _RN5K_SegmentFromStart(RN5KLingInfo* korean, const uint16_t* keys, uint32_t count, RN5KSegments* segments);
