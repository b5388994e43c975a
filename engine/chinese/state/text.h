// Phrases and spellings of the Chinese engine, as callers see them and as the engine keeps them.
//
// Inside the engine every spelling is a string of one-byte codes; a code tells whether it starts a syllable. Callers
// get and give UTF-16 symbols. spelling/spell.h has the alphabet and the conversions.
#pragma once

#include <cstdint>

constexpr uint32_t kCpMaxPhrase = 32;      // characters
constexpr uint32_t kCpMaxSpell = 224;      // codes of a spelling
constexpr uint32_t kCpItemSpell = 112;     // codes kept with a candidate: 32 keys of double pinyin in letters
constexpr uint32_t kCpMaxDbPhrase = 6;     // characters of a phrase that a database holds
constexpr uint32_t kCpMaxDictPhrase = 16;  // and of one that a dictionary holds
constexpr uint16_t kCpNoPid = 0xFFFF;

struct RN5CPPhrase {
  uint16_t chars[kCpMaxPhrase];
  uint8_t count;
};
static_assert(sizeof(RN5CPPhrase) == 66);

struct RN5CPSpell {
  uint8_t codes[kCpMaxSpell];
  uint8_t count;
};

struct RN5CPExternalSpell {
  uint16_t symbols[kCpMaxSpell];  // of a candidate's spelling, the last 32 are its match marks
  uint8_t count;
};
