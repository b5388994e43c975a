// Integer square root of the handwriting engine.
#pragma once

#include <cstdint>

// Rounded to the nearest integer below 14400, one of the two neighbours from there on.
uint16_t FastSqrt2(uint32_t n);
// By Newton's method, for 14400 and more.
uint16_t FastSqrt(uint32_t n);
