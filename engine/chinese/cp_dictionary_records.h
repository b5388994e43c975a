// How the engine holds a user's or a maker's dictionary: a buffer of the caller's, changed in place.
#pragma once

#include <cstdint>

// Called for every run of bytes that is written into the buffer; the runs may overlap.
using RN5CPUdbWrite = void (*)(void* callerData, uint8_t* to, const uint8_t* from, uint32_t length);

struct RN5CPUdbInfo {
  uint8_t* buffer;  // null while none is attached
  RN5CPUdbWrite write;
  uint32_t buildCounter;  // the buffer's update counter as the last built list saw it
  uint32_t enumerationCounter;
  uint16_t size;
  // Which stroke zones the last stroke search went through.
  uint16_t strokeScanStart;
  uint16_t strokeScanCount;
  uint16_t strokeScanBound;  // 0xFFFF after the keys changed
};
