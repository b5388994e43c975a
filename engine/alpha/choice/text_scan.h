// Goes through a text that is already written, for words to learn and for words to correct. No Java method leads here.
#pragma once

#include "engine/alpha/records/engine.h"

// Learns the words of a text that begin at `start` or later and end by `end`, and that no database has. They still have
// to be confirmed by use.
uint32_t RN5AWScanBufForCustomWords(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t start,
                                    uint32_t end, uint8_t asksMaker, uint8_t asTyped);

// Finds the next word that is new, and moves the text behind it. `word` has room for `capacity` symbols, at least 64.
// kRn5NoWord at the end; kRn5NoWordShape behind a run made mostly of marks, from which the scan may go on.
// `asksMaker`: the maker's words aren't new either. `keepsAllShapes`: web addresses are words.
uint32_t RN5AWScanBufForNextCustomWord(RN5AWLingInfo* ling, const uint16_t** text, uint32_t* length, uint16_t* word,
                                       uint16_t capacity, uint16_t* wordLength, uint8_t asksMaker,
                                       uint8_t keepsAllShapes);

// Finds the first word that no source knows and that may have been meant otherwise. It becomes the input, `count` words
// are listed for it, and `correction` is the best. `wordStart` and `wordLength` may be null.
uint32_t RN5AWScanBufForNextSpellCorrection(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint8_t* count,
                                            const RN5AWCandWord** correction, const uint16_t** wordStart,
                                            uint32_t* wordLength);
