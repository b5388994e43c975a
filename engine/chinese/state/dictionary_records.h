// How the engine holds a user's or a maker's dictionary: a buffer of the caller's, changed in place.
#pragma once

#include <cstdint>

// Called for every run of bytes that is written into the buffer; the runs may overlap.
using RN5CPUdbWrite = void (*)(void* callerData, uint8_t* to, const uint8_t* from, uint32_t length);

constexpr uint16_t kCpNoStrokeScan = 0xFFFF;
constexpr uint32_t kCpTakenOnce = 64;  // the frequency of a database's phrase that the user took for the first time

// Where a phrase lies that the user taught, and its place in the list of them.
struct RN5CPListedPhrase {
  uint32_t updateCounter;  // the buffer's: it lies elsewhere when that has changed
  uint32_t index;
  uint16_t zone;
  uint16_t offset;
  uint16_t count;  // phrases of the zone from there on
};

struct RN5CPUdbInfo {
  uint8_t* buffer;  // null while none is attached
  RN5CPUdbWrite write;
  uint32_t buildCounter;  // the buffer's update counter as the last built list saw it
  uint32_t enumerationCounter;
  uint16_t size;
  // Where the last stroke search stood: searches for the same keys go through ascending ids.
  uint16_t strokeScanStart;  // the first phrase of its zone that doesn't begin with a lower id than the bound
  uint16_t strokeScanCount;  // phrases of the zone from there on
  uint16_t strokeScanBound;  // kCpNoStrokeScan after the keys or the dictionary changed
  RN5CPListedPhrase listed;  // the last one that was asked for
};
