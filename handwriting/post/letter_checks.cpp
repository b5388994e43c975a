/*
 * Tells the case of a letter by its code: 1 for a capital, 2 for a small letter, 0 for a code that
 * no run holds. Latin and Cyrillic have a table of runs each, and one scan serves both.
 */
#include "handwriting/post/letter_checks.h"

namespace {

constexpr int16_t kCapital = 1, kSmall = 2;

// Letters of a run that all have one case, or that take turns, beginning with the given one.
struct Run {
  // Both ends belong to the run.
  uint16_t first, last;
  int16_t firstCase;
  bool alternates;
};

// The first run that holds the code decides.
constexpr Run kLatin[] = {
    {0x0041, 0x005A, kCapital, false}, {0x0061, 0x007A, kSmall, false},   {0x00C0, 0x00D6, kCapital, false},
    {0x00D8, 0x00DE, kCapital, false}, {0x00E0, 0x00F6, kSmall, false},   {0x00F8, 0x00FE, kSmall, false},
    {0x0100, 0x0137, kCapital, true},  {0x0139, 0x0148, kCapital, true},  {0x014A, 0x0177, kCapital, true},
    {0x0179, 0x017E, kCapital, true},  {0x0218, 0x021B, kCapital, true},  {0x1EBC, 0x1EBD, kCapital, true},
    {0x1EF8, 0x1EF9, kCapital, true},  {0x018F, 0x018F, kCapital, false}, {0x0178, 0x0178, kCapital, false},
    {0x0259, 0x0259, kSmall, false},   {0x00FF, 0x00FF, kSmall, false},   {0x0294, 0x0294, kSmall, false},
    {0x00DF, 0x00DF, kSmall, false},
};
// Codes between the runs, such as 0x040D and 0x0450, have no case here and give 0.
constexpr Run kCyrillic[] = {
    {0x0401, 0x040C, kCapital, false}, {0x040E, 0x040F, kCapital, false}, {0x0410, 0x042F, kCapital, false},
    {0x0430, 0x044F, kSmall, false},   {0x0451, 0x045C, kSmall, false},   {0x045E, 0x045F, kSmall, false},
    {0x0490, 0x0493, kCapital, true},  {0x0496, 0x0497, kCapital, true},  {0x049A, 0x049B, kCapital, true},
    {0x04A2, 0x04A3, kCapital, true},  {0x04AE, 0x04B3, kCapital, true},  {0x04B6, 0x04B7, kCapital, true},
    {0x04BA, 0x04BB, kCapital, true},  {0x04D8, 0x04D9, kCapital, true},  {0x04E2, 0x04E3, kCapital, true},
    {0x04E8, 0x04E9, kCapital, true},  {0x04EE, 0x04EF, kCapital, true},
};

// The size comes from the table itself, so a run can be added without changing a count.
template <int kCount>
int16_t CaseIn(const Run (&runs)[kCount], uint16_t code) {
  for (const Run& run : runs) {
    if (code < run.first || code > run.last) continue;
    // The turn is counted from the start of the run, not from the code's own parity, since some
    // runs begin with an odd code. 0x0139 is a capital, and 0x013A, one further, is small.
    const bool other = run.alternates && (code - run.first) % 2;
    // The two cases add up to 3, so 3 minus one gives the other.
    return other ? static_cast<int16_t>(kCapital + kSmall - run.firstCase) : run.firstCase;
  }
  return 0;
}

}  // namespace

int16_t hcrCheckLetterForLatin(uint16_t code) { return CaseIn(kLatin, code); }
int16_t hcrCheckLetterForCyrillic(uint16_t code) { return CaseIn(kCyrillic, code); }
