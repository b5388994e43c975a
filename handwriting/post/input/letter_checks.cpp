#include "handwriting/post/input/letter_checks.h"

namespace {

constexpr int16_t kCapital = 1, kSmall = 2;
constexpr int16_t kInTurns = 3;  // capitals and small letters take turns, a capital first

struct Run {
  uint16_t first, last;
  int16_t letterCase;
};

// The first run that holds the code decides.
constexpr Run kLatin[] = {
    {0x0041, 0x005A, kCapital}, {0x0061, 0x007A, kSmall},   {0x00C0, 0x00D6, kCapital}, {0x00D8, 0x00DE, kCapital},
    {0x00E0, 0x00F6, kSmall},   {0x00F8, 0x00FE, kSmall},   {0x0100, 0x0137, kInTurns}, {0x0139, 0x0148, kInTurns},
    {0x014A, 0x0177, kInTurns}, {0x0179, 0x017E, kInTurns}, {0x0218, 0x021B, kInTurns}, {0x1EBC, 0x1EBD, kInTurns},
    {0x1EF8, 0x1EF9, kInTurns}, {0x018F, 0x018F, kCapital}, {0x0178, 0x0178, kCapital}, {0x0259, 0x0259, kSmall},
    {0x00FF, 0x00FF, kSmall},   {0x0294, 0x0294, kSmall},   {0x00DF, 0x00DF, kSmall},
};
constexpr Run kCyrillic[] = {
    {0x0401, 0x040C, kCapital}, {0x040E, 0x040F, kCapital}, {0x0410, 0x042F, kCapital}, {0x0430, 0x044F, kSmall},
    {0x0451, 0x045C, kSmall},   {0x045E, 0x045F, kSmall},   {0x0490, 0x0493, kInTurns}, {0x0496, 0x0497, kInTurns},
    {0x049A, 0x049B, kInTurns}, {0x04A2, 0x04A3, kInTurns}, {0x04AE, 0x04B3, kInTurns}, {0x04B6, 0x04B7, kInTurns},
    {0x04BA, 0x04BB, kInTurns}, {0x04D8, 0x04D9, kInTurns}, {0x04E2, 0x04E3, kInTurns}, {0x04E8, 0x04E9, kInTurns},
    {0x04EE, 0x04EF, kInTurns},
};

template <int kCount>
int16_t CaseIn(const Run (&runs)[kCount], uint16_t code) {
  for (const Run& run : runs) {
    if (code < run.first || code > run.last) continue;
    if (run.letterCase != kInTurns) return run.letterCase;
    return (code - run.first) % 2 ? kSmall : kCapital;
  }
  return 0;
}

}  // namespace

int16_t hcrCheckLetterForLatin(uint16_t code) { return CaseIn(kLatin, code); }
int16_t hcrCheckLetterForCyrillic(uint16_t code) { return CaseIn(kCyrillic, code); }
