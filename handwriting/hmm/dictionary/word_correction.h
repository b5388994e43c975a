// Finds dictionary words that can be spelled with the candidates of a recogniser, one from each letter's list.
#pragma once

#include <cstdint>

struct HcrDictStruct;
struct HcrDictStructW;

// `candidates` are `length` lists, `stride` apart, with `counts` letters each, which are turned into codes in place.
// A word found is a row of `length` places in these lists, in `chosen`, and its value. `found` holds how many words
// there is room for, then how many there are. `work` is some `4 * length * (stride + 1) + 2 * length` bytes, rounded
// up. Both return 1, or -1 when there is no word or too little memory.

// The first words that come up, most likely ones first as far as the order of the candidates tells.
int32_t hcrCorrectWordbyDict(const HcrDictStruct& dict, uint16_t* candidates, const int16_t* counts, int32_t length,
                             int32_t stride, int32_t* chosen, int32_t* found, int32_t* values, void* work,
                             uint32_t workSize);
// The words of the lowest value, in ascending order.
int32_t hcrCorrectWordbyDictW(const HcrDictStructW& dict, uint16_t* candidates, const int16_t* counts, int32_t length,
                              int32_t stride, int32_t* chosen, int32_t* found, int32_t* values, void* work,
                              uint32_t workSize);

// Where `value` goes in an ascending list: behind an equal one.
int32_t GetInsertPosEx(const int32_t* values, int32_t count, int32_t value);
