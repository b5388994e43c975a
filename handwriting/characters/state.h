// The memory of the character recogniser: settings and results in front, the matcher's work area behind.
#pragma once

#include <cstdint>

#include "base/bytes.h"
#include "handwriting/characters/api.h"

constexpr int32_t kWTMaxCandidates = 30;
constexpr int32_t kWTResultSlots = 32;

// An address outside the block. It takes 8 bytes on every phone, at a multiple of 4.
struct WTFarAddress {
  uint32_t low, high;

  const uint8_t* get() const {
    return reinterpret_cast<const uint8_t*>(static_cast<uintptr_t>(uint64_t{high} << 32 | low));
  }
  void set(const void* address) {
    const uint64_t value = reinterpret_cast<uintptr_t>(address);
    low = static_cast<uint32_t>(value);
    high = static_cast<uint32_t>(value >> 32);
  }
};

struct WTResult {
  uint16_t code;
  uint16_t score;
};

struct WTRecogState {
  uint32_t rangeMask;  // a class takes part when its mask shares a bit
  uint32_t modelKind;  // 0 without a model
  WTFarAddress model;
  uint32_t modelSize;

  WTResult results[kWTResultSlots];
  uint16_t resultCount;
  uint16_t candNumber;  // candidates to produce
  uint16_t probeCount;  // clusters to search

  // The writing area, scaled so that no value exceeds 254, and its larger side before that.
  uint16_t areaMax;
  uint16_t areaLeft, areaTop, areaRight, areaBottom;
  uint16_t fullScreen;

  int16_t baseSlant;
  uint16_t slantMode;

  uint16_t conversionMode;  // 1 traditional to simplified, 2 simplified to traditional; set by an embedder
  WTFarAddress conversionTable;
  uint32_t conversionSize;

  // What the head leaves decides how large a model fits the work area, so its size is part of the format.
  uint8_t reserved[96];
  int32_t workSize;
};
static_assert(sizeof(WTRecogState) == 284 && alignof(WTRecogState) == 4);

inline uint8_t* WorkArea(WTRecogState* memory) { return reinterpret_cast<uint8_t*>(memory) + sizeof(WTRecogState); }

// The writing area that the candidate rules go by, and lengths derived from its height, in units of 8-bit ink. They
// follow the last area set on any recogniser memory.
struct WTArea {
  uint16_t left, top, right, bottom;
};
extern WTArea g_WTWritingArea;
extern uint16_t g_WTDotSize;
extern uint16_t g_WTDeltaValue;
extern uint16_t g_WTShortStrokeLen;
extern uint16_t g_WTLongStrokeLen;
extern uint16_t g_nFullScreenTag;  // 1 once an area above 254 was set

void WTSetGlobal(uint16_t left, uint16_t top, uint16_t right, uint16_t bottom);
void WTSetFullScreen(uint16_t flag);
