// Letters with accents, by language: each routine brings the letter that has its accent above the given one to a place
// of the list. `code` takes what then stands there.
#pragma once

#include <cstdint>

#include "handwriting/ground/records/seg_path.h"

void AddHat1(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language);  // acute
void AddHat2(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language);  // grave
void AddHat3(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language);  // circumflex
void AddHat4(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language);  // tilde
void AddHat6(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language);  // diaeresis
