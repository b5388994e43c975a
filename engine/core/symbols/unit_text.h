// Digits, UTF-8 and the hash, one UTF-16 unit at a time.
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/hash.h"

// Two upper-case hexadecimal digits.
void _RN5_ByteToHexText(uint8_t byte, uint16_t* text);
// Decimal digits without a terminator; `text` has room for 10.
void _RN5_UIntToDecimalText(uint32_t value, uint16_t* text, uint32_t* count);

// Writes 1 to 3 bytes and returns how many. Half of a surrogate pair is written by itself.
uint32_t _RN5_EncodeUtf8(uint16_t unit, uint8_t* bytes);
// Returns how many bytes were read. What does not fit 16 bits gives 0 and writes nothing: a loop must not go on from
// there. A sequence cut off by `end` writes 0 and returns the bytes left. Without an `end` nothing is cut off.
uint8_t _RN5_DecodeUtf8(const uint8_t* bytes, const uint8_t* end, uint16_t* unit);

inline uint32_t _RN5_HashBytes(const uint8_t* bytes, size_t length) { return Hash(bytes, length); }
