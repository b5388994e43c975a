// How likely one character follows another: a table of pairs, read where it lies in the dictionary file.
//
// A cost is the smaller the likelier. First characters are sorted, and so are those that follow each, so two halvings
// find a pair. Nobody checked the image: a list that leaves it has no pairs.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/bytes.h"

struct HwrEngineState;

constexpr std::u16string_view kNumerals = u"零一二三四五六七八九";

// The records lie in the handwriting block, which knows no greater alignment.
#pragma pack(push, 4)
struct HcrCharLmState {
  const uint8_t* image;  // null: no table is bound
  uint32_t length;
};
#pragma pack(pop)

// The record of the block's language; null when that has none.
HcrCharLmState* CharLmOf(HwrEngineState* state);
const HcrCharLmState* CharLmOf(const HwrEngineState* state);

void hcrSegLoadLm(Bytes image, HcrCharLmState* model);

// The cost of exactly this pair; one cost is shared by all that aren't listed.
uint32_t hcrLmSearchBigram(const HcrCharLmState& model, uint16_t first, uint16_t second);
// The same as the language writes: capitals count as small letters, and digits as numerals in simplified Chinese,
// where a line of 1 to 9 groups of strokes also has a limit.
uint32_t hcrGetBigramProbS(const HcrCharLmState& model, uint16_t previous, uint16_t current, uint16_t language,
                           int groups);
