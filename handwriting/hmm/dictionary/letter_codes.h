// Dictionary letters in 8 bits, and the texts that are looked up.
#pragma once

#include <cstdint>

constexpr uint8_t kNoLetterCode = 0xFF;

// Cyrillic letters take the codes from 0x00 on in their own order, A to Z and a to z keep theirs, and the other Latin
// letters fill the codes around those. Which of the two readings a code has is known from the dictionary.
// Both return 1, or -1 when there is no such code or letter.
int32_t CharSetMapW(uint16_t letter, uint8_t* code);
// With a direction of 1 or more the code of the letter, else the letter of the code, read as Latin or as Cyrillic.
int32_t CharSetMap(uint16_t* letter, uint8_t* code, int32_t direction, int32_t latin);

// A to Z become a to z, up to the closing 0.
void StrToLowerW(uint16_t* text);
// The length of the run of ASCII letters that the text begins with, or of other characters when it begins with one.
int32_t CheckValidStrForDicSearch(const uint16_t* text);
