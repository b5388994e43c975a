/*
 * Sorts European letters into capitals and small ones and turns them into the other case, by two
 * tables of code runs, one Latin and one Cyrillic. The checks and the conversions share one
 * lookup, so a run added to a table changes them together. The look-alike pairs stand apart, in
 * two strings of their own.
 */
#include "handwriting/ground/codes/letter_checks.h"

#include <string_view>

namespace {

constexpr int16_t kCapital = 1, kSmall = 2;
constexpr int16_t kInTurns = 3;  // capitals and small letters take turns, a capital first

struct Run {
  uint16_t first, last;
  int16_t letterCase;
  // Left at 0 for a letter without a partner: it becomes its own other case, so a conversion gives
  // the same code back. Runs that take turns don't read it.
  int16_t toOther = 0;  // from each letter to the same one in the other case
};

// The first run that holds the code decides.
constexpr Run kLatin[] = {
    {0x0041, 0x005A, kCapital, 0x20}, {0x0061, 0x007A, kSmall, -0x20},  {0x00C0, 0x00D6, kCapital, 0x20},
    {0x00D8, 0x00DE, kCapital, 0x20}, {0x00E0, 0x00F6, kSmall, -0x20},  {0x00F8, 0x00FE, kSmall, -0x20},
    {0x0100, 0x0137, kInTurns},       {0x0139, 0x0148, kInTurns},       {0x014A, 0x0177, kInTurns},
    {0x0179, 0x017E, kInTurns},       {0x0218, 0x021B, kInTurns},       {0x1EBC, 0x1EBD, kInTurns},
    {0x1EF8, 0x1EF9, kInTurns},       {0x018F, 0x018F, kCapital, 0xCA}, {0x0178, 0x0178, kCapital, -0x79},
    {0x0259, 0x0259, kSmall, -0xCA},  {0x00FF, 0x00FF, kSmall, 0x79},   {0x0294, 0x0294, kSmall},
    {0x00DF, 0x00DF, kSmall},
};
constexpr Run kCyrillic[] = {
    {0x0401, 0x040C, kCapital, 0x50}, {0x040E, 0x040F, kCapital, 0x50}, {0x0410, 0x042F, kCapital, 0x20},
    {0x0430, 0x044F, kSmall, -0x20},  {0x0451, 0x045C, kSmall, -0x50},  {0x045E, 0x045F, kSmall, -0x50},
    {0x0490, 0x0493, kInTurns},       {0x0496, 0x0497, kInTurns},       {0x049A, 0x049B, kInTurns},
    {0x04A2, 0x04A3, kInTurns},       {0x04AE, 0x04B3, kInTurns},       {0x04B6, 0x04B7, kInTurns},
    {0x04BA, 0x04BB, kInTurns},       {0x04D8, 0x04D9, kInTurns},       {0x04E2, 0x04E3, kInTurns},
    {0x04E8, 0x04E9, kInTurns},       {0x04EE, 0x04EF, kInTurns},
};

// The defaults stand for a code in no run. `other` is then 0 and no character, so `letterCase` has
// to be looked at first.
struct Letter {
  int16_t letterCase = 0;
  uint16_t other = 0;
};

template <int kCount>
Letter Find(const Run (&runs)[kCount], uint16_t code) {
  for (const Run& run : runs) {
    if (code < run.first || code > run.last) continue;
    if (run.letterCase != kInTurns) return {run.letterCase, static_cast<uint16_t>(code + run.toOther)};
    // Turns count from the start of the run, not by the code's own parity: 0x0100 is even and
    // 0x0139 odd, yet both are capitals.
    const bool isSmall = (code - run.first) % 2;
    return {isSmall ? kSmall : kCapital, static_cast<uint16_t>(isSmall ? code - 1 : code + 1)};
  }
  return {};
}

// `from` is the case to leave. A code in the other case, or in no run, comes back as it was.
template <int kCount>
uint16_t Change(const Run (&runs)[kCount], uint16_t code, int16_t from) {
  const Letter letter = Find(runs, code);
  return letter.letterCase == from ? letter.other : code;
}

bool IsBetween(uint16_t id, uint16_t first, uint16_t last) { return id >= first && id <= last; }

}  // namespace

int16_t hcrCheckLetterForLatin(uint16_t code) { return Find(kLatin, code).letterCase; }
int16_t hcrCheckLetterForCyrillic(uint16_t code) { return Find(kCyrillic, code).letterCase; }

uint16_t hcrLatinToLower(uint16_t code) { return Change(kLatin, code, kCapital); }
uint16_t hcrLatinToUpper(uint16_t code) { return Change(kLatin, code, kSmall); }
uint16_t hcrCyrillicToLower(uint16_t code) { return Change(kCyrillic, code, kCapital); }
uint16_t hcrCyrillicToUpper(uint16_t code) { return Change(kCyrillic, code, kSmall); }

void hcrFoldCaseByLang(uint16_t* code, uint16_t language) {
  const bool isCyrillic = language == 9 || language == 16 || language == 61, isBoth = language == 17;
  // 61 lies within 18 to 81, so Cyrillic must be ruled out first.
  const bool isLatin =
      !isCyrillic && (IsBetween(language, 3, 8) || IsBetween(language, 10, 15) || IsBetween(language, 18, 81));
  if (isLatin || isBoth) *code = hcrLatinToLower(*code);
  // Language 17 passes through both tables. They share no code, so this step can't touch what the
  // Latin one made.
  if (isCyrillic || isBoth) *code = hcrCyrillicToLower(*code);
}

uint16_t hcrLookAlikeCase(uint16_t code, int mode) {
  constexpr std::u16string_view kCapitals = u"CKNOPSUVWY", kSmalls = u"cknopsuvwy";
  if (mode != 1 && mode != 2) return 0;
  // A place in one string is the same letter's place in the other, so both must keep one order:
  // with mode 1, P is found at 4 and gives p.
  const size_t at = (mode == 1 ? kCapitals : kSmalls).find(static_cast<char16_t>(code));
  return at == kCapitals.npos ? uint16_t{0} : (mode == 1 ? kSmalls : kCapitals)[at];
}
