// Which codes are letters of the European scripts, and in which case.
#pragma once

#include <cstdint>

// 1 a capital letter, 2 a small one, 0 none.
int16_t hcrCheckLetterForLatin(uint16_t code);
int16_t hcrCheckLetterForCyrillic(uint16_t code);
