// The engine's memory: one block from the host, laid out in fixed areas, and a stack-like pool in the rest of it.
//
// The engine allocates nothing else. One block is bound at a time, and calls must not overlap, so the renderers reach
// the settings without an argument.
#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

#include "base/bytes.h"
#include "beautify/engine/records/status.h"
#include "beautify/engine/records/types.h"

constexpr int kCbSegmentArea = 0x40000;  // the point list of the call lies before it: 65,536 pairs
constexpr int kCbSegmentAreaSize = 327680;
constexpr int kCbSegmentRoom = kCbSegmentAreaSize / sizeof(CbSegment);
constexpr int kCbStateArea = 0x90000;
constexpr int kCbPoolArea = 0x904A4;
constexpr int kCbPoolSize = 1506139;  // the last byte of the block is never handed out

static_assert(sizeof(CbSegment) == 48 && kCbSegmentRoom == 6826);
static_assert(kCbSegmentArea + kCbSegmentAreaSize == kCbStateArea);
static_assert(kCbPoolArea + kCbPoolSize + 1 == kCbEngineRamSize);

constexpr int kCbUsualDensity = 38;
// From here on a screen is dense: small strokes and pens need rules of their own there.
constexpr int kCbDenseScreen = 2 * kCbUsualDensity;

// A point list has at most so many pairs, because its count has 16 bits. Whoever writes one stops here: kCbPointsFull.
constexpr int kCbMaxPoints = 65535;

struct CbStyleRecord {
  Le16 params[8];
};

struct CbEngineState {
  uint16_t pixelDensity;
  uint16_t rectHeight;
  uint16_t rectWidth;
  uint8_t slantDir;
  uint8_t beautifyMode;
  uint8_t distortLevel;
  uint8_t outContourFlag;
  uint8_t refSizeSwitch;
  uint8_t littleStrokeFlag;
  uint16_t refSize;
  double penTipCos;
  double penTipSin;             // negated
  CbStyleRecord* styleRecords;  // in the host's image; record 0 is the working set
  uint16_t styleCount;
  uint16_t firstUserSlot;
  uint16_t userStyleCount;
  uint16_t currentStyle;
  uint16_t preprocPointCount;
  uint16_t qbPointCount;
  uint16_t segmentCount;
  CbSegment* segments;
  uint16_t penWords[2];
};
static_assert(sizeof(CbEngineState) <= kCbPoolArea - kCbStateArea);

inline CbPoint* CbPointArea(void* block) { return static_cast<CbPoint*>(block); }
inline CbSegment* CbSegmentArea(void* block) {
  return reinterpret_cast<CbSegment*>(static_cast<uint8_t*>(block) + kCbSegmentArea);
}
inline CbEngineState* CbState(void* block) {
  return reinterpret_cast<CbEngineState*>(static_cast<uint8_t*>(block) + kCbStateArea);
}

void InitGlobalRam(void* block);
void* GetGlobalRam();

// The settings of the bound block.
int CbeGetPixelDensity();
// A size of dots, given in pixels for the usual density: they grow and shrink with it as strokes do.
double CbDotPixels(double pixels);
void CbeGetRect(uint16_t* width, uint16_t* height);
uint8_t GetSlantDir();

// The pool: blocks go back in the reverse order of taking, by size.
void* cb_malloc(int n);
int cb_malloc_new(void** out, int n);  // aligned to 4; returns the bytes to give back, 0 without room
int cb_free(int n);
int CbPoolTop();
constexpr uint32_t ADDRESS_ALIGNMENT_4(uint32_t value) { return (value & ~3u) + 4; }  // the next multiple of 4

// An array from the pool for the time of a scope. Ask whether it is there before use. Not cleared.
template <typename Value>
class PoolArray {
  static_assert(std::is_trivially_copyable_v<Value> && alignof(Value) <= 8);

 public:
  explicit PoolArray(size_t count) {
    // The pool starts between two doubles: room to align is part of the block.
    if (count > kCbPoolSize / sizeof(Value)) return;
    const int bytes = static_cast<int>(count * sizeof(Value)) + 7;
    uint8_t* block = static_cast<uint8_t*>(cb_malloc(bytes));
    if (!block) return;
    bytes_ = bytes;
    values_ = reinterpret_cast<Value*>(block + (-reinterpret_cast<uintptr_t>(block) & 7));
  }
  ~PoolArray() {
    if (bytes_) cb_free(bytes_);
  }
  PoolArray(const PoolArray&) = delete;
  PoolArray& operator=(const PoolArray&) = delete;

  explicit operator bool() const { return values_ != nullptr; }
  Value* data() const { return values_; }
  Value& operator[](size_t i) const { return values_[i]; }

 private:
  Value* values_ = nullptr;
  int bytes_ = 0;
};

// Random numbers of the pen simulations.
void cb_srand(uint32_t seed);
int cb_rand();
double CbeGetUniformValue(double low, double high);
double CbeGetGaussValue(double mean, double sigma);
