// The alphabet of spellings, and the ways between its forms.
//
//   'A'..'Z'      pinyin letter that starts a syllable       'a'..'z'      one inside
//   0xC0..0xE4    bopomofo letter that starts a syllable     0x80..0xA4    one inside
//   '0'..'J'      double pinyin: an initial                  'P'..'q'      a final
//   1..6          strokes                                    246           the pending stroke component
//   177..181      tones 1 to 5, as typed                     1..31         sets of tones, a bit each
//   '\''          delimiter that the user typed              '~'           between segments
//   '?'           wildcard
//
// Codes of double pinyin overlap those of pinyin; whoever reads a spelling knows its mode.
// The room needs no database: which spellings are syllables and what they mean is asked in database/pids.h.
#pragma once

#include "engine/chinese/state/record.h"

constexpr uint8_t kCpDelimiter = '\'';
constexpr uint8_t kCpSegmentMark = '~';
constexpr uint8_t kCpWildcard = '?';
constexpr uint8_t kCpComponentCode = 246;
constexpr uint8_t kCpFirstTone = 177;
constexpr uint8_t kCpLastTone = 181;
constexpr uint8_t kCpAllTones = 31;
constexpr uint8_t kCpNoInitial = 74;  // double pinyin: the syllable begins with its vowel
constexpr uint32_t kCpBopomofoLetters = 37;
constexpr uint32_t kCpPinyinSyllable = 6;  // letters of the longest one
constexpr uint32_t kCpBopomofoSyllable = 3;

// The symbols of callers: bopomofo has private forms for letters that start a syllable, double pinyin for all codes.
constexpr uint16_t kCpBopomofoSymbol = 0x3105;  // the first letter
constexpr uint16_t kCpBopomofoStartSymbol = 0xF205;
constexpr uint16_t kCpDoublePinyinSymbols = 0xF200;  // plus the code

inline bool IsPinyinStart(uint32_t code) { return code >= 'A' && code <= 'Z'; }
inline bool IsPinyinInside(uint32_t code) { return code >= 'a' && code <= 'z'; }
inline bool IsBopomofoStart(uint32_t code) { return code >= 0xC0 && code <= 0xE4; }
inline bool IsBopomofoInside(uint32_t code) { return code >= 0x80 && code <= 0xA4; }
inline bool IsDoubleInitial(uint32_t code) { return code >= 48 && code <= 74; }
inline bool IsDoubleFinal(uint32_t code) { return code >= 80 && code <= 113; }
inline bool IsToneCode(uint32_t code) { return code >= kCpFirstTone && code <= kCpLastTone; }
inline bool IsToneMask(uint32_t code) { return code >= 1 && code <= kCpAllTones; }
// The tones that a mark of a spelling stands for, in either form; 0 for any other code.
inline uint8_t TonesOf(uint8_t code) {
  if (IsToneCode(code)) return static_cast<uint8_t>(1u << (code - kCpFirstTone));
  return IsToneMask(code) ? code : uint8_t{0};
}
// Pinyin: the syllable has no initial.
inline bool StartsWithVowel(uint32_t code) { return code == 'A' || code == 'E' || code == 'O'; }
// Outside double pinyin.
inline bool IsSyllableStart(uint32_t code) { return IsPinyinStart(code) || IsBopomofoStart(code); }
inline bool IsSyllableStartOf(uint32_t mode, uint32_t code) {
  return mode == kCpPinyin     ? IsPinyinStart(code)
         : mode == kCpBopomofo ? IsBopomofoStart(code)
                               : mode == kCpDoublePinyin && IsDoubleInitial(code);
}

// The code of a symbol; 0 when it is none of that script.
inline uint8_t BopomofoCode(uint32_t symbol) {
  const uint32_t inside = symbol - kCpBopomofoSymbol;
  const uint32_t start = symbol - kCpBopomofoStartSymbol;
  if (inside < kCpBopomofoLetters) return static_cast<uint8_t>(0x80 + inside);
  return start < kCpBopomofoLetters ? static_cast<uint8_t>(0xC0 + start) : uint8_t{0};
}
inline uint8_t DoublePinyinCode(uint32_t symbol) {
  const uint32_t code = symbol - kCpDoublePinyinSymbols;
  return IsDoubleInitial(code) || IsDoubleFinal(code) ? static_cast<uint8_t>(code) : uint8_t{0};
}

// The marks among input symbols: a single character that is a delimiter or a tone.
inline bool IsSingleCharSymbol(const RN5SymbRecord& symbol) {
  return symbol.alternativeCount == 1 && symbol.alternatives[0].formCount == 1;
}
inline bool IsToneSymbol(const RN5SymbRecord& symbol) {
  return IsSingleCharSymbol(symbol) && IsToneCode(symbol.alternatives[0].lower[0]);
}
inline bool IsApostropheSymbol(const RN5SymbRecord& symbol) {
  return IsSingleCharSymbol(symbol) && symbol.alternatives[0].lower[0] == kCpDelimiter;
}

// ---- Calls ----

RN5Status RN5CPDoublePinyinToPinyin(RN5CPLingInfo* ling, const RN5CPExternalSpell* in, RN5CPExternalSpell* out);

// ---- Between callers' symbols and codes ----

uint16_t RN5_CP_InternalSpellCodeToExternal(const RN5CPLingInfo* ling, uint8_t code);
void RN5_CP_ToExternalSpellInfo(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count,
                                RN5CPExternalSpell* out);
uint8_t RN5_CP_ExternalSpellCodeToInternal(const RN5CPLingInfo* ling, uint16_t symbol);
// For spellings that came as words of the trace search.
void RN5_CP_SymbolsToSpellCodes(const uint16_t* symbols, uint32_t count, RN5CPSpell* out);

// ---- Double pinyin ----

// The letters of one code, "*" for a syllable without initial; null for any other code.
const char* RN5_CP_DoublePinyinInternalToPinyin(uint8_t code);
// False, with `out` empty, when the pinyin would not fit or `codes` holds what the other side has no code for.
bool RN5_CP_DoublePinyinInternalSpellToPinyinSpell(const uint8_t* codes, uint32_t count, RN5CPSpell* out);
bool RN5_CP_PinyinSpellToDoublePinyinSpell(const uint8_t* codes, uint32_t count, RN5CPSpell* out);
// The same segment by segment; a segment of letters or digits is copied.
bool RN5_CP_DoublePinyinSegmentsToPinyin(const uint8_t* codes, uint32_t count, const uint8_t* segmentAlphabetic,
                                         uint32_t segmentCount, RN5CPSpell* out);
// No two initials in a row and, when asked, none at the end.
bool RN5_CP_IsValidDoublePinyin(const uint8_t* codes, uint32_t count, bool complete);
// The pinyin still holds the mark of a syllable without initial, whose vowel isn't typed yet.
bool RN5_CP_HasOpenVowel(const uint8_t* pinyin, uint32_t count);

// ---- Binary codes of syllables, by which the databases sort them ----

struct RN5CPBin {
  uint32_t value;  // kCpNoBin for what can't be a syllable
  uint32_t mask;   // the bits that the given letters fix
};
constexpr uint32_t kCpNoBin = 0xFFFFFFFF;
RN5CPBin PinyinBin(const uint8_t* codes, uint32_t count);
RN5CPBin BopomofoBin(const uint8_t* codes, uint32_t count);
// The way back; returns how many codes were written, at most 6.
uint32_t PinyinFromBin(uint32_t value, uint8_t* codes);
uint32_t BopomofoFromBin(uint32_t value, uint8_t* codes);

// ---- Tones ----

// The set of tones that a tone symbol stands for; 0 for any other symbol.
uint8_t RN5_CP_SymbToToneMask(const RN5SymbRecord& symbol);
// What an input symbol is when it is no letter: a delimiter or a set of tones. 0 for a letter.
inline uint8_t MarkOf(const RN5SymbRecord& symbol) {
  return IsApostropheSymbol(symbol) ? kCpDelimiter : RN5_CP_SymbToToneMask(symbol);
}
// One set of tones for each syllable, kCpAllTones where none was typed. Returns the number of syllables, or 0 for a
// spelling without tones.
uint32_t RN5_CP_SpellTones(const uint8_t* codes, uint32_t count, uint8_t* tones, uint32_t capacity);
// The tone code under which a reading meets the wanted tones: the only common one, else the reading's main tone when
// it is wanted, else the lowest. 0 when they have none in common.
uint8_t RN5_CP_BestToneMatch(uint8_t wanted, uint8_t toneByte);

// ---- Questions about a spelling ----

// Codes of the first syllable. `insideOnly` counts the codes that are inside a syllable from the first one on.
uint32_t RN5_CP_FirstSyllableLength(const uint8_t* codes, uint32_t count, bool insideOnly);
// Where the next syllable begins, in the current mode.
uint32_t RN5_CP_CutAfterFirstSyllable(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count);
bool RN5_CP_EndsWithInitial(uint32_t mode, const uint8_t* codes, uint32_t count);
bool RN5_CP_HasPartialSyllable(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count);
// The syllables of b begin where those of a do, as far as b goes.
bool RN5_CP_SyllablesAligned(uint32_t mode, const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount);
// The letters of b are the first ones of a.
bool RN5_CP_BeginsWith(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount);
uint32_t RN5_CP_SpellDistance(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount);
// Equal but for the form in which tones are given.
bool RN5_CP_SameSpell(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount);
// Whether a spelling is `beginning`, or goes on from it with a new syllable.
bool RN5_CP_GoesOnFrom(uint32_t mode, const uint8_t* codes, uint32_t count, const uint8_t* beginning, uint32_t length);
// The same for the condition; true without one.
bool RN5_CP_MeetsCondition(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count);

// ---- Taps ----

// Below 0 for unlikely taps.
int32_t RN5_CP_TapProbToSpellWeight(int32_t tapScore, uint32_t correctedSymbols);
// Symbols whose code none of the key's own letters gives. `segmentAlphabetic` may be null.
uint32_t RN5_CP_RegionalCorrectedCount(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count,
                                       const uint8_t* segmentAlphabetic, const RN5SymbRecord* symbols,
                                       uint32_t symbolCount);

// ---- Fuzzy pairs ----

// Whether two initials count as the same letter under the enabled pairs. Not transitive.
inline bool RN5_CP_SymbMohuEqual(uint16_t pairs, uint8_t a, uint8_t b) {
  if (a == b) return true;
  const auto joins = [&](uint16_t pair, uint8_t x, uint8_t y) {
    return (pairs & pair) != 0 && ((a == x && b == y) || (a == y && b == x));
  };
  return joins(kCpMohuNL, 'L', 'N') || joins(kCpMohuRL, 'L', 'R') || joins(kCpMohuFH, 'F', 'H');
}
