// The letters of Hangul, and how a word becomes keys.
//
// A key is a consonant as it opens a syllable (U+1100 to U+1112) or one of 14 vowels. Other vowels and double finals
// are two keys, and a final is the key of the same letter. On the phone keypad a vowel is up to five strokes: the
// upright one, the dot and the flat one.
#pragma once

#include <cstdint>

#include "engine/core/buffer/input_symbols.h"

constexpr uint16_t kJamoDot = 0x119E;
constexpr uint16_t kJamoTwoDots = 0x11A2;
constexpr uint16_t kJamoUpright = 0x1175;
constexpr uint16_t kJamoFlat = 0x1173;
constexpr uint16_t kFirstInitial = 0x1100;
constexpr uint16_t kFirstVowel = 0x1161;
constexpr uint16_t kNoFinal = 0x11A7;  // the finals follow it

constexpr uint16_t kSyllableMark = 0xF000;  // turned over in the first key of a stored syllable
constexpr bool IsMarked(uint16_t key) { return key >= 0xE100 && key <= 0xE1FF; }
constexpr uint16_t WithoutMark(uint16_t key) { return IsMarked(key) ? key ^ kSyllableMark : key; }

constexpr bool IsConjoiningJamo(uint16_t key) { return key >= 0x1100 && key <= 0x11FF; }
constexpr bool IsConsonantKey(uint16_t key) { return key >= kFirstInitial && key <= 0x1112; }
constexpr bool IsDotKey(uint16_t key) { return key == kJamoDot || key == kJamoTwoDots; }
constexpr bool IsSyllable(uint16_t unit) { return unit >= 0xAC00 && unit <= 0xD7A3; }
bool IsVowelKey(uint16_t key);

// Three letters, of which the first two make the third. Tables are searched from the top.
struct RN5KJoin {
  uint16_t first;
  uint16_t second;
  uint16_t joined;
};
struct RN5KJoins {
  const RN5KJoin* rows;
  uint32_t count;
};
extern const RN5KJoins kJoinedVowels;   // of two vowel keys
extern const RN5KJoins kJoinedFinals;   // of two consonant keys
extern const RN5KJoins kJoinedStrokes;  // on the phone keypad

// The letter that two make, 0 for none.
uint16_t _RN5K_Compose(const RN5KJoins& table, uint16_t first, uint16_t second);
// The first row that makes a letter, null for none.
const RN5KJoin* _RN5K_Decompose(const RN5KJoins& table, uint16_t joined);

uint16_t FinalOfKey(uint16_t consonant);  // the same letter at the end of a syllable, 0 for none
uint16_t SyllableOf(uint16_t initial, uint16_t vowel, uint16_t final);  // `final` may be 0
uint16_t FinalOfSyllable(uint16_t syllable);                            // 0 for none
uint16_t VowelOfSyllable(uint16_t syllable);
uint16_t WithoutFinal(uint16_t syllable);
uint16_t WithVowel(uint16_t syllable, uint16_t vowel);  // in place of its own, also one that stands alone

void _RN5K_RemoveMarks(uint16_t* keys, uint32_t count);
// Between the letters that join into syllables and those that stand alone in texts. Other characters stay.
uint32_t RN5KCompatibilityJamoToJamo(uint16_t* text, uint32_t length);
uint32_t RN5KJamoToCompatibilityJamo(uint16_t* text, uint32_t length);

// The keys of a text. `marks`: the first key of every character is marked. kRn5OutOfRange for what can't be typed,
// kRn5TooManyKeysComposed beyond 64 keys.
uint32_t _RN5K_Hangul2Jamo(const uint16_t* text, uint32_t length, RN5SymbWord* keys, bool marks, bool trikey);
