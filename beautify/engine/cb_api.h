// The calligraphy engine as its host sees it: one block of memory, a style database, ink in, outlines out.
//
// The host owns the block (`kCbEngineRamSize` bytes, zeroed) and the style image; the engine works on both in
// place. Ink is pairs of (x, y): (0xFFFF, 0) closes a stroke, (0xFFFF, 0xFFFF) the ink. An outline is a run of
// cubic Beziers of four points each, closed by (0xFFFF, 0); (0xFFFF, 0xFFFF) ends the list.
#pragma once

#include <cstdint>

constexpr uint32_t kCbEngineRamSize = 0x200000;
constexpr uint32_t kCbResultSize = 0x100000;

enum CbStatus : int {
  kCbOk = 0,
  kCbNoInk = 1,
  kCbNull = 2,
  kCbAreaTooLarge = 5,
  kCbNoStyle = 7,
  kCbNoParameter = 8,
  kCbPointsFull = 9,
  kCbStylesFull = 14,
  kCbSegmentsFull = 15,
  kCbDensityTooLarge = 24,
};

int CbInitEngine(void* block);

int CbLoadPDB(uint32_t size, void* image, void* block);
int CbSetStyle(uint32_t style, void* block);
int CbSetStyleParam(uint32_t index, uint16_t value, void* block);
int CbGetStyleParam(int style, uint32_t index, uint16_t* value, void* block);
int CbGetStyleParams(uint32_t style, uint16_t values[8], uint32_t* count, void* block);

int CbSetRect(uint32_t width, uint32_t height, uint32_t density, void* block);
int CbSetSlantDir(uint8_t direction, void* block);
int CbGetSlantDir(uint8_t* direction, void* block);
int CbSetBeautifyMode(uint8_t mode, void* block);
int CbSetDistortLevel(uint8_t level, void* block);
int CbSetDealLittleStrokeFlag(uint32_t flag, void* block);

// `result` has `kCbResultSize` zeroed bytes; `bytes` receives how many were written. The ink may be rescaled in place.
int CbBeautifyHwr(uint16_t* points, int count, void* block, uint16_t* result, uint32_t* bytes);
