// Keys become Hangul.
//
// A syllable takes keys as long as they fit. A vowel behind a finished syllable takes its last consonant along, so what
// a key belongs to is only settled by those that follow.
#pragma once

#include "engine/alpha/korean/record.h"

// `cuts` (one a key; may be null) says which vowels begin a unit whatever stands before them; so do keys that carry a
// syllable mark. Keys beyond 64 are dropped.
uint32_t _RN5K_Jamo2Hangul(const uint16_t* keys, uint32_t count, RN5KHangul* hangul, bool joinsInitials,
                           const bool* cuts);
// The same for a word from a list. Marks part its syllables, so the initials of one are always joined: ㄱㅅ has two
// marks, ㄳ one. kRn5BufferTooSmall when its text has more than `capacity` units.
uint32_t _RN5K_CaseJamo2Hangul(const uint16_t* keys, uint32_t count, uint16_t* text, uint32_t capacity,
                               uint32_t* length);
