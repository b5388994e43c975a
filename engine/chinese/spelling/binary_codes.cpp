// Binary codes of syllables: a few bits for each letter, so that the codes sort like the syllables.
//
// Pinyin, 24 bits: first letter (19), sorts after "h" (18), is "h" (17), three more letters (12, 7, 2), a closing "g"
// (1). Bopomofo, 16 bits: first letter (10), medial (7), last letter (1).
#include <initializer_list>

#include "engine/chinese/spelling/spell.h"

namespace {

// Packs the letters of a syllable into a number and unpacks them again. Packing also yields a mask
// of the bits that the given letters settle, so a syllable cut short leaves its low bits open.
// Spellings that don't fit the layout give kNone, and unpacking a value without a first letter
// gives no codes.
constexpr RN5CPBin kNone = {kCpNoBin, kCpNoBin};
constexpr uint32_t kPinyinBits = 0xFFFFFF;
constexpr uint32_t kBopomofoBits = 0xFFFF;
// The medials are the last three letters, so one comparison tells them from the others.
constexpr uint32_t kFirstMedial = kCpBopomofoLetters - 3;

uint32_t Letter(uint8_t code) { return (code & 0x1Fu); }  // a and A are 1
// Counting from 1 keeps 0 free for "no letter".
uint32_t BopomofoLetter(uint8_t code) { return (code & 0x3Fu) + 1; }

}  // namespace

// "Shi" gives 19 << 19, the h bit and 9 << 12, together 0x9A9000, with the mask 0xFFF000.
RN5CPBin PinyinBin(const uint8_t* codes, uint32_t count) {
  if (count == 0 || !IsPinyinStart(codes[0])) return kNone;
  for (uint32_t i = 1; i < count; ++i) {
    if (!IsPinyinInside(codes[i])) return kNone;
  }
  uint32_t value = Letter(codes[0]) << 19;
  if (count == 1) return {value, kPinyinBits & ~0x7FFFFu};
  // The two bits keep the order of the second letter: "Sa" has 00, "Sh" 01 and "Su" 10.
  const bool h = codes[1] == 'h';
  if (h) value |= 1u << 17;
  if (codes[1] > 'h') value |= 1u << 18;

  const uint8_t* rest = codes + (h ? 2 : 1);
  const uint32_t restCount = count - (h ? 2 : 1);
  constexpr uint32_t kShifts[] = {12, 7, 2};
  // Only a "g" can be a fourth letter here, as in "Zhuang", since it has a single bit.
  if (restCount > 4 || (restCount == 4 && rest[3] != 'g')) return kNone;
  uint32_t fixed = 17;  // the lowest bit that the letters settle
  for (uint32_t i = 0; i < restCount && i < 3; ++i) {
    fixed = kShifts[i];
    value |= Letter(rest[i]) << fixed;
  }
  if (restCount == 4) {
    fixed = 1;
    value |= 1u << fixed;
  }
  return {value, kPinyinBits & ~((1u << fixed) - 1)};
}

RN5CPBin BopomofoBin(const uint8_t* codes, uint32_t count) {
  if (count == 0 || count > 3 || !IsBopomofoStart(codes[0])) return kNone;
  for (uint32_t i = 1; i < count; ++i) {
    if (!IsBopomofoInside(codes[i])) return kNone;
  }
  uint32_t value = BopomofoLetter(codes[0]) << 10;
  if (count == 1) return {value, kBopomofoBits & ~0x3FFu};
  const uint32_t second = codes[1] & 0x3Fu;
  // A letter that isn't a medial closes the syllable, so nothing may follow it.
  if (second < kFirstMedial) {
    if (count == 3) return kNone;
    return {value | BopomofoLetter(codes[1]) << 1, kBopomofoBits & ~1u};
  }
  value |= 1u << (second - kFirstMedial) << 7;
  if (count == 2) return {value, kBopomofoBits & ~0x7Fu};
  return {value | BopomofoLetter(codes[2]) << 1, kBopomofoBits & ~1u};
}

// Writes up to six codes, the first as a capital. Bit 18 serves sorting alone and isn't read.
uint32_t PinyinFromBin(uint32_t value, uint8_t* codes) {
  const uint32_t first = value >> 19 & 31;
  if (first == 0) return 0;
  uint32_t count = 0;
  codes[count++] = static_cast<uint8_t>('A' + first - 1);
  if ((value >> 17 & 1) != 0) codes[count++] = 'h';
  for (uint32_t shift : {12, 7, 2}) {
    const uint32_t letter = value >> shift & 31;
    if (letter != 0) codes[count++] = static_cast<uint8_t>('a' + letter - 1);
  }
  if ((value >> 1 & 1) != 0) codes[count++] = 'g';
  return count;
}

uint32_t BopomofoFromBin(uint32_t value, uint8_t* codes) {
  const uint32_t first = value >> 10 & 63;
  if (first == 0) return 0;
  uint32_t count = 0;
  // The first letter goes back to the range from 0xC0, later ones to that from 0x80.
  codes[count++] = static_cast<uint8_t>(0xC0 + first - 1);
  for (uint32_t i = 0; i < 3; ++i) {
    if ((value >> (7 + i) & 1) != 0) codes[count++] = static_cast<uint8_t>(0x80 + kFirstMedial + i);
  }
  const uint32_t last = value >> 1 & 63;
  if (last != 0) codes[count++] = static_cast<uint8_t>(0x80 + last - 1);
  return count;
}
