#include "engine/alpha/korean/jamo.h"

#include <algorithm>
#include <iterator>

#include "engine/core/symbols/class.h"

namespace {

constexpr RN5KJoin kVowelRows[] = {
    {0x1169, 0x1161, 0x116A},  // ㅗ ㅏ ㅘ
    {0x1169, 0x1162, 0x116B},  // ㅗ ㅐ ㅙ
    {0x1169, 0x1175, 0x116C},  // ㅗ ㅣ ㅚ
    {0x116E, 0x1165, 0x116F},  // ㅜ ㅓ ㅝ
    {0x116E, 0x1166, 0x1170},  // ㅜ ㅔ ㅞ
    {0x116E, 0x1175, 0x1171},  // ㅜ ㅣ ㅟ
    {0x1173, 0x1175, 0x1174},  // ㅡ ㅣ ㅢ
};

constexpr RN5KJoin kFinalRows[] = {
    {0x1100, 0x1109, 0x11AA},  // ㄱ ㅅ ㄳ
    {0x1102, 0x110C, 0x11AC},  // ㄴ ㅈ ㄵ
    {0x1102, 0x1112, 0x11AD},  // ㄴ ㅎ ㄶ
    {0x1105, 0x1100, 0x11B0},  // ㄹ ㄱ ㄺ
    {0x1105, 0x1106, 0x11B1},  // ㄹ ㅁ ㄻ
    {0x1105, 0x1107, 0x11B2},  // ㄹ ㅂ ㄼ
    {0x1105, 0x1109, 0x11B3},  // ㄹ ㅅ ㄽ
    {0x1105, 0x1110, 0x11B4},  // ㄹ ㅌ ㄾ
    {0x1105, 0x1111, 0x11B5},  // ㄹ ㅍ ㄿ
    {0x1105, 0x1112, 0x11B6},  // ㄹ ㅎ ㅀ
    {0x1107, 0x1109, 0x11B9},  // ㅂ ㅅ ㅄ
};

// The rows that lead back from a vowel to one with fewer strokes are for a dot too many.
constexpr RN5KJoin kStrokeRows[] = {
    {0x1175, 0x119E, 0x1161},  // ㅣ ㆍ ㅏ
    {0x1161, 0x1175, 0x1162},  // ㅏ ㅣ ㅐ
    {0x1161, 0x119E, 0x1163},  // ㅏ ㆍ ㅑ
    {0x1175, 0x11A2, 0x1163},  // ㅣ ‥ ㅑ
    {0x1163, 0x119E, 0x1161},  // ㅑ ㆍ ㅏ
    {0x1163, 0x1175, 0x1164},  // ㅑ ㅣ ㅒ
    {0x119E, 0x1175, 0x1165},  // ㆍ ㅣ ㅓ
    {0x1165, 0x1175, 0x1166},  // ㅓ ㅣ ㅔ
    {0x11A2, 0x1175, 0x1167},  // ‥ ㅣ ㅕ
    {0x1167, 0x1175, 0x1168},  // ㅕ ㅣ ㅖ
    {0x119E, 0x1173, 0x1169},  // ㆍ ㅡ ㅗ
    {0x116C, 0x119E, 0x116A},  // ㅚ ㆍ ㅘ
    {0x116A, 0x1175, 0x116B},  // ㅘ ㅣ ㅙ
    {0x1169, 0x1175, 0x116C},  // ㅗ ㅣ ㅚ
    {0x11A2, 0x1173, 0x116D},  // ‥ ㅡ ㅛ
    {0x1173, 0x119E, 0x116E},  // ㅡ ㆍ ㅜ
    {0x116E, 0x1175, 0x1171},  // ㅜ ㅣ ㅟ
    {0x1172, 0x1175, 0x116F},  // ㅠ ㅣ ㅝ
    {0x116F, 0x1175, 0x1170},  // ㅝ ㅣ ㅞ
    {0x116E, 0x119E, 0x1172},  // ㅜ ㆍ ㅠ
    {0x1173, 0x11A2, 0x1172},  // ㅡ ‥ ㅠ
    {0x1172, 0x119E, 0x116E},  // ㅠ ㆍ ㅜ
    {0x1173, 0x1175, 0x1174},  // ㅡ ㅣ ㅢ
    {0x119E, 0x119E, 0x11A2},  // ㆍ ㆍ ‥
    {0x11A2, 0x119E, 0x119E},  // ‥ ㆍ ㆍ
};

// U+3131 to U+318E, by the compatibility decomposition of Unicode. But ㅀ and ㅄ are finals, as other pairs of keys
// are: those that opened syllables once are on no keyboard.
constexpr uint16_t kFirstCompatibility = 0x3131;
constexpr uint16_t kConjoining[] = {
    0x1100, 0x1101, 0x11AA, 0x1102, 0x11AC, 0x11AD, 0x1103, 0x1104, 0x1105, 0x11B0,  // ㄱㄲㄳㄴㄵㄶㄷㄸㄹㄺ
    0x11B1, 0x11B2, 0x11B3, 0x11B4, 0x11B5, 0x11B6, 0x1106, 0x1107, 0x1108, 0x11B9,  // ㄻㄼㄽㄾㄿㅀㅁㅂㅃㅄ
    0x1109, 0x110A, 0x110B, 0x110C, 0x110D, 0x110E, 0x110F, 0x1110, 0x1111, 0x1112,  // ㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ
    0x1161, 0x1162, 0x1163, 0x1164, 0x1165, 0x1166, 0x1167, 0x1168, 0x1169, 0x116A,  // ㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘ
    0x116B, 0x116C, 0x116D, 0x116E, 0x116F, 0x1170, 0x1171, 0x1172, 0x1173, 0x1174,  // ㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢ
    0x1175, 0x1160, 0x1114, 0x1115, 0x11C7, 0x11C8, 0x11CC, 0x11CE, 0x11D3, 0x11D7,  // ㅣ, and letters no longer used
    0x11D9, 0x111C, 0x11DD, 0x11DF, 0x111D, 0x111E, 0x1120, 0x1122, 0x1123, 0x1127,  //
    0x1129, 0x112B, 0x112C, 0x112D, 0x112E, 0x112F, 0x1132, 0x1136, 0x1140, 0x1147,  //
    0x114C, 0x11F1, 0x11F2, 0x1157, 0x1158, 0x1159, 0x1184, 0x1185, 0x1188, 0x1191,  //
    0x1192, 0x1194, 0x119E, 0x11A1,
};
static_assert(std::size(kConjoining) == 0x318E - 0x3131 + 1);

constexpr uint16_t kTwoDotLeader = 0x2025;  // how two dots are shown

// The finals in their order, U+11A8 on.
constexpr char16_t kFinals[] = u"ㄱㄲㄳㄴㄵㄶㄷㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅄㅅㅆㅇㅈㅊㅋㅌㅍㅎ";
constexpr uint16_t kLastFinal = 0x11C2;
static_assert(std::size(kFinals) - 1 == kLastFinal - kNoFinal);
// And the consonants that open a syllable, U+1100 on.
constexpr char16_t kInitials[] = u"ㄱㄲㄴㄷㄸㄹㅁㅂㅃㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ";

// Syllables are in the order of initial, vowel, final; the first of each vowel has no final.
constexpr uint32_t kFirstSyllable = 0xAC00;
constexpr uint32_t kSyllablesOfVowel = 28;
constexpr uint32_t kSyllablesOfInitial = 21 * kSyllablesOfVowel;

constexpr uint32_t kMostStrokes = 5;
constexpr uint16_t kLastVowel = 0x1175;
constexpr uint16_t kFirstCompatibilityVowel = 0x314F;

bool IsFinal(uint16_t unit) { return unit > kNoFinal && unit <= kLastFinal; }
bool IsVowel(uint16_t unit) { return unit >= kFirstVowel && unit <= kLastVowel; }

uint16_t ToConjoining(uint16_t unit) {
  const uint32_t index = static_cast<uint32_t>(unit) - kFirstCompatibility;
  if (index < std::size(kConjoining)) return kConjoining[index];
  return unit == kTwoDotLeader ? kJamoTwoDots : unit;
}

uint16_t ToCompatibility(uint16_t unit) {
  unit = WithoutMark(unit);
  if (IsConsonantKey(unit)) return kInitials[unit - kFirstInitial];
  if (IsVowel(unit)) return unit - kFirstVowel + kFirstCompatibilityVowel;
  if (IsFinal(unit)) return kFinals[unit - kNoFinal - 1];
  if (unit == kJamoDot) return 0x318D;
  return unit == kJamoTwoDots ? kTwoDotLeader : unit;
}

bool HasNoText(const uint16_t* text, uint32_t length) {
  return std::any_of(text, text + length, [](uint16_t unit) {
    return unit == 0 || _RN5_GetSymbolClass(unit) == kSymbolOther || (unit != ' ' && RN5IsFunctionKeySymbol(unit));
  });
}

// ---- A text as keys ----

// Behind the last place the length goes on, to tell that there was no room.
void AddKey(RN5SymbWord* keys, uint16_t key) {
  if (keys->length < kMaxInputSymbols) keys->symbols[keys->length] = key;
  ++keys->length;
}

void AddJoined(RN5SymbWord* keys, const RN5KJoins& table, uint16_t letter, uint16_t key) {
  const RN5KJoin* row = _RN5K_Decompose(table, letter);
  if (row) AddKey(keys, row->first);
  AddKey(keys, row ? row->second : key);
}

// The table gives the last stroke of a vowel, so they are found from behind.
void AddStrokes(RN5SymbWord* keys, uint16_t vowel) {
  uint16_t strokes[kMostStrokes];
  uint32_t count = 0;
  while (vowel != kJamoUpright && vowel != kJamoFlat && vowel != kJamoDot) {
    const RN5KJoin* row = _RN5K_Decompose(kJoinedStrokes, vowel);
    strokes[count++] = row->second;
    vowel = row->first;
  }
  AddKey(keys, vowel);
  while (count > 0) AddKey(keys, strokes[--count]);
}

void AddVowel(RN5SymbWord* keys, uint16_t vowel, bool trikey) {
  if (trikey) return AddStrokes(keys, vowel);
  AddJoined(keys, kJoinedVowels, vowel, vowel);
}

void AddFinal(RN5SymbWord* keys, uint16_t final) {
  AddJoined(keys, kJoinedFinals, final, ToConjoining(kFinals[final - kNoFinal - 1]));
}

void AddCharacter(RN5SymbWord* keys, uint16_t unit, bool trikey) {
  if (IsSyllable(unit)) {
    const uint32_t index = unit - kFirstSyllable;
    const uint32_t final = index % kSyllablesOfVowel;
    AddKey(keys, static_cast<uint16_t>(kFirstInitial + index / kSyllablesOfInitial));
    AddVowel(keys, static_cast<uint16_t>(kFirstVowel + index % kSyllablesOfInitial / kSyllablesOfVowel), trikey);
    if (final != 0) AddFinal(keys, static_cast<uint16_t>(kNoFinal + final));
  } else if (IsVowel(unit) || (unit == kJamoTwoDots && trikey)) {
    AddVowel(keys, unit, trikey);
  } else if (IsFinal(unit)) {
    AddFinal(keys, unit);
  } else if (unit != kNoFinal) {
    AddKey(keys, unit);
  }
}

}  // namespace

const RN5KJoins kJoinedVowels = {kVowelRows, std::size(kVowelRows)};
const RN5KJoins kJoinedFinals = {kFinalRows, std::size(kFinalRows)};
const RN5KJoins kJoinedStrokes = {kStrokeRows, std::size(kStrokeRows)};

bool IsVowelKey(uint16_t key) { return IsVowel(key) && !_RN5K_Decompose(kJoinedVowels, key); }

uint16_t _RN5K_Compose(const RN5KJoins& table, uint16_t first, uint16_t second) {
  for (uint32_t i = 0; i < table.count; ++i) {
    if (table.rows[i].first == first && table.rows[i].second == second) return table.rows[i].joined;
  }
  return 0;
}

const RN5KJoin* _RN5K_Decompose(const RN5KJoins& table, uint16_t joined) {
  for (uint32_t i = 0; i < table.count; ++i) {
    if (table.rows[i].joined == joined) return &table.rows[i];
  }
  return nullptr;
}

uint16_t FinalOfKey(uint16_t consonant) {
  const char16_t* end = std::end(kFinals) - 1;
  const char16_t* found = std::find(std::begin(kFinals), end, kInitials[consonant - kFirstInitial]);
  return found == end ? uint16_t{0} : static_cast<uint16_t>(kNoFinal + 1 + (found - kFinals));
}

uint16_t SyllableOf(uint16_t initial, uint16_t vowel, uint16_t final) {
  const uint32_t index = kSyllablesOfInitial * (initial - kFirstInitial) + kSyllablesOfVowel * (vowel - kFirstVowel);
  return static_cast<uint16_t>(kFirstSyllable + index + (final ? final - kNoFinal : 0));
}

uint16_t FinalOfSyllable(uint16_t syllable) {
  const uint32_t final = (syllable - kFirstSyllable) % kSyllablesOfVowel;
  return final ? static_cast<uint16_t>(kNoFinal + final) : uint16_t{0};
}

uint16_t VowelOfSyllable(uint16_t syllable) {
  return static_cast<uint16_t>(kFirstVowel + (syllable - kFirstSyllable) % kSyllablesOfInitial / kSyllablesOfVowel);
}

uint16_t WithoutFinal(uint16_t syllable) {
  return static_cast<uint16_t>(syllable - (syllable - kFirstSyllable) % kSyllablesOfVowel);
}

uint16_t WithVowel(uint16_t syllable, uint16_t vowel) {
  return static_cast<uint16_t>(syllable + kSyllablesOfVowel * (ToConjoining(vowel) - VowelOfSyllable(syllable)));
}

void _RN5K_RemoveMarks(uint16_t* keys, uint32_t count) { std::transform(keys, keys + count, keys, WithoutMark); }

uint32_t RN5KCompatibilityJamoToJamo(uint16_t* text, uint32_t length) {
  if (!text) return kRn5OutOfRange;
  std::transform(text, text + length, text, ToConjoining);
  return kRn5Ok;
}

uint32_t RN5KJamoToCompatibilityJamo(uint16_t* text, uint32_t length) {
  if (!text) return kRn5OutOfRange;
  std::transform(text, text + length, text, ToCompatibility);
  return kRn5Ok;
}

uint32_t _RN5K_Hangul2Jamo(const uint16_t* text, uint32_t length, RN5SymbWord* keys, bool marks, bool trikey) {
  if (!text || !keys || HasNoText(text, length)) return kRn5OutOfRange;
  *keys = {};
  for (uint32_t i = 0; i < length; ++i) {
    const uint32_t first = keys->length;
    AddCharacter(keys, ToConjoining(text[i]), trikey);
    if (keys->length > kMaxInputSymbols) {
      *keys = {};
      return kRn5TooManyKeysComposed;
    }
    if (marks && first < keys->length && IsConjoiningJamo(keys->symbols[first])) keys->symbols[first] ^= kSyllableMark;
  }
  return HasNoText(keys->symbols, keys->length) ? kRn5SymbolNotAllowed : kRn5Ok;
}
