// The single-character recogniser: the ink of one character in, a ranked list of characters out.
//
// It lives in one piece of the caller's memory, `kWTRamSize` bytes at a multiple of 4, and reads the model where it
// lies; the model must stay in place and unchanged meanwhile. Cleared memory (all 0) is safe to pass: recognition
// answers "no model".
//
// A character goes through two calls. `WTNormData` (or `WTNormDataEx2`) turns ink of 16-bit pairs in place into
// 8-bit ink: byte pairs in the front half of the same buffer, (255, 0) after each stroke, (255, 255) at the end.
// `WTRecognizeEx2` reads that form, and may thin it out. So work on a copy when the ink is needed afterwards.
//
// This folder is the whole recogniser, and it can be used without the rest of handwriting. matcher.h ranks characters
// by their shape, after the model of model.h; rules.h then settles look-alikes by size and place.
#pragma once

#include <cstdint>

#include "base/bytes.h"

enum WTStatus : int16_t {
  kWTOk = 0,
  kWTBadArgument = 10,
  kWTMemoryTooSmall = 20,
  kWTMisaligned = 30,
  kWTBadModel = 40,
  kWTEmptyInk = 50,
  kWTNotMatched = 60,
  kWTNoCandidate = 70,
  kWTNoWriteArea = 90,
  kWTNoModel = 100,
};

struct WTRecogState;

constexpr uint32_t kWTRamSize = 9736;
constexpr uint32_t WTGetRamSize() { return kWTRamSize; }

int16_t WTRecognizeInit(void* memory, int32_t memorySize, Bytes model);
int16_t WTRecognizeInitEx(void* memory, int32_t memorySize, Bytes model, int16_t left, int16_t top, int16_t right,
                          int16_t bottom);

// 16-bit ranges are passed sign-extended: bit 15 also sets bits 16 to 31.
int16_t WTSetRange(int32_t range, WTRecogState* memory);
int16_t WTSetCandidateNumber(uint16_t count, WTRecogState* memory);
int16_t WTSetWriteArea(uint16_t left, uint16_t top, uint16_t right, uint16_t bottom, WTRecogState* memory);
// Expected slant in degrees, -50 to 50, and how sure it is, 0 to 100 (100: no other angle is tried).
int16_t WTSetSlantAngle(int16_t angle, int16_t mode, WTRecogState* memory);

// Both walk to the end pair (0xFFFF, 0xFFFF) whatever the count says, so write that pair first.
// Into the character's own box, from 0 to 254:
int16_t WTNormData(uint16_t* ink, int32_t pointCount, WTRecogState* memory);
// Into the writing area, so that the place of the character shows:
int16_t WTNormDataEx2(uint16_t* ink, int32_t pointCount, WTRecogState* memory);

// Up to `candidateCount` (at most 30) codes with their scores, best first, closed by 0xFFFF when fewer. `areaInk`, if
// given, lets rules on the place and shape of the strokes settle look-alikes. A recognition that fails leaves codes and
// scores as they were and still answers 0: fill both with 0xFFFF before the call.
int16_t WTRecognizeEx2(uint16_t* ink, const uint16_t* areaInk, int32_t pointCount, int32_t candidateCount,
                       uint16_t* codes, uint16_t* scores, const uint16_t* preferred, int32_t preferredCount,
                       WTRecogState* memory);
// The shapes alone, without those rules: up to the set number of codes.
int16_t WTRecognize(uint16_t* ink, int32_t pointCount, uint16_t* codes, WTRecogState* memory);

// Takes the codes of editing gestures out of a list, except from its first place, and closes the gaps.
int16_t WTRemoveControlCodes(uint16_t* codes, int32_t count);
