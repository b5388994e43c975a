/*
 * Translates between UTF-16 letters and the 8-bit codes of the European dictionaries, and prepares
 * text for look-ups. Cyrillic and Latin codes overlap: code 0 is 0x401 in one and 0xA1 in the
 * other. A letter thus determines its code, but a code needs the caller's `latin` flag to become a
 * letter again.
 */
#include "handwriting/hmm/dictionary/letter_codes.h"

namespace {

constexpr uint16_t kCyrillicStart = 0x401;

struct Run {
  uint16_t first, last;
};

// The runs include both ends. Codes are offsets from 0x401, at most 0xEE, so they fit a byte.
constexpr Run kCyrillic[] = {{0x401, 0x40C}, {0x40E, 0x44F}, {0x451, 0x45C}, {0x45E, 0x45F}, {0x490, 0x493},
                             {0x496, 0x497}, {0x49A, 0x49B}, {0x4A2, 0x4A3}, {0x4AE, 0x4B3}, {0x4B6, 0x4B7},
                             {0x4BA, 0x4BB}, {0x4D8, 0x4D9}, {0x4E2, 0x4E3}, {0x4E8, 0x4E9}, {0x4EE, 0x4EF}};

// In the order of their codes, which pass over 0x41 to 0x7A.
constexpr Run kLatin[] = {{0xA1, 0xA1},     {0xBF, 0xD6},    {0xD8, 0xF6},   {0xF8, 0x113},  {0x116, 0x11B},
                          {0x11E, 0x123},   {0x126, 0x12B},  {0x12E, 0x131}, {0x136, 0x137}, {0x139, 0x13E},
                          {0x141, 0x148},   {0x14A, 0x14D},  {0x150, 0x15B}, {0x15E, 0x161}, {0x164, 0x165},
                          {0x168, 0x17E},   {0x18F, 0x18F},  {0x218, 0x21B}, {0x259, 0x259}, {0x294, 0x294},
                          {0x1EBC, 0x1EBD}, {0x1EF8, 0x1EF9}};

constexpr uint8_t kFirstAscii = 0x41, kPastAscii = 0x7B;

constexpr bool IsAsciiLetter(uint16_t c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

bool IsCyrillic(uint16_t letter) {
  for (const Run& run : kCyrillic) {
    if (letter >= run.first && letter <= run.last) return true;
  }
  return false;
}

// The letter behind a code, or 0.
uint16_t CyrillicLetter(uint8_t code) {
  const auto letter = static_cast<uint16_t>(kCyrillicStart + code);
  return IsCyrillic(letter) ? letter : 0;
}

uint16_t LatinLetter(uint8_t code) {
  // ASCII letters are their own codes. The six codes between Z and a give 0xFF rather than 0, so
  // CharSetMap reports them as found.
  if (code >= kFirstAscii && code < kPastAscii) return IsAsciiLetter(code) ? code : 0xFF;
  // Codes from 0x7B on close the gap of 58 first: 0x7B is place 65, which the runs resolve to
  // 0x101.
  int place = code < kFirstAscii ? code : code - (kPastAscii - kFirstAscii);
  for (const Run& run : kLatin) {
    const int length = run.last - run.first + 1;
    if (place < length) return static_cast<uint16_t>(run.first + place);
    place -= length;
  }
  return 0;
}

}  // namespace

int32_t CharSetMapW(uint16_t letter, uint8_t* code) {
  if (IsCyrillic(letter)) {
    *code = static_cast<uint8_t>(letter - kCyrillicStart);
    return 1;
  }
  if (IsAsciiLetter(letter)) {
    *code = static_cast<uint8_t>(letter);
    return 1;
  }
  // Counts the places of the runs passed: 0xC0 comes after one letter of the first run and one of
  // its own, so its code is 2.
  int place = 0;
  for (const Run& run : kLatin) {
    if (letter >= run.first && letter <= run.last) {
      place += letter - run.first;
      *code = static_cast<uint8_t>(place < kFirstAscii ? place : place + kPastAscii - kFirstAscii);
      return 1;
    }
    place += run.last - run.first + 1;
  }
  return -1;
}

int32_t CharSetMap(uint16_t* letter, uint8_t* code, int32_t direction, int32_t latin) {
  if (direction >= 1) return CharSetMapW(*letter, code);
  const uint16_t found = latin ? LatinLetter(*code) : CyrillicLetter(*code);
  // The caller's letter stays as it was when the code has none.
  if (found == 0) return -1;
  *letter = found;
  return 1;
}

// Only A to Z change; accented and Cyrillic capitals stay. The text must end with 0.
void StrToLowerW(uint16_t* text) {
  for (; *text; ++text) {
    if (*text >= 'A' && *text <= 'Z') *text = static_cast<uint16_t>(*text + 'a' - 'A');
  }
}

// Gives the length of the leading stretch of one kind, ASCII letters or anything else: 3 for
// "abc12", 2 for "12abc", 0 for empty text.
int32_t CheckValidStrForDicSearch(const uint16_t* text) {
  const bool letters = IsAsciiLetter(text[0]);
  int32_t length = 0;
  while (text[length] && IsAsciiLetter(text[length]) == letters) ++length;
  return length;
}
