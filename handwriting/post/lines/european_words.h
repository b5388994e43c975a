// Reads the words of a European line that was cut into characters.
#pragma once

#include <cstdint>

#include "handwriting/post/lines/readings.h"

struct HcrDictStruct;
struct HcrPostInput;

// Readings whose words the dictionary knows, from the letters among the candidates.
void ReadDictionaryWords(const HcrPostInput& input, const HcrDictStruct& dict, HcrWordCandList* list);
// A word is hardly ever made of letters and digits: such readings fall back.
void PenaliseMixedWords(const HcrPostInput& input, HcrWordCandList* list);
// Puts the apostrophe into words such as dont, when there is room.
void RestoreApostrophes(uint16_t* text);
