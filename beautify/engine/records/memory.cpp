#include "beautify/engine/records/memory.h"

#include <cmath>

namespace {

void* g_block = nullptr;
int g_poolTop = 0;
uint32_t g_random = 1;

uint8_t* PoolAt(int top) { return static_cast<uint8_t*>(g_block) + kCbPoolArea + top; }

}  // namespace

void InitGlobalRam(void* block) {
  g_block = block;
  g_poolTop = 0;
}

void* GetGlobalRam() { return g_block; }

int CbeGetPixelDensity() { return CbState(g_block)->pixelDensity; }

double CbDotPixels(double pixels) { return pixels * CbeGetPixelDensity() / kCbUsualDensity; }

void CbeGetRect(uint16_t* width, uint16_t* height) {
  if (width) *width = CbState(g_block)->rectWidth;
  if (height) *height = CbState(g_block)->rectHeight;
}

uint8_t GetSlantDir() { return CbState(g_block)->slantDir; }

void* cb_malloc(int n) {
  if (n < 0 || n > kCbPoolSize - g_poolTop) return nullptr;
  void* taken = PoolAt(g_poolTop);
  g_poolTop += n;
  return taken;
}

int cb_malloc_new(void** out, int n) {
  *out = nullptr;
  if (n < 0 || n > kCbPoolSize - 4 - g_poolTop) return 0;
  uint8_t* top = PoolAt(g_poolTop);
  const int pad = static_cast<int>(-reinterpret_cast<uintptr_t>(top) & 3);
  *out = top + pad;
  g_poolTop += pad + n;
  return pad + n;
}

int cb_free(int n) {
  if (n > g_poolTop) {
    g_poolTop = 0;
    return n;
  }
  return g_poolTop -= n;
}

int CbPoolTop() { return g_poolTop; }

void cb_srand(uint32_t seed) { g_random = seed; }

int cb_rand() {
  g_random = g_random * 1103515245u + 12345u;
  return static_cast<int>(g_random >> 16 & 0x7FFF);
}

double CbeGetUniformValue(double low, double high) { return low + (high - low) * (cb_rand() / 32767.0); }

// Box and Muller's way from two even draws to a normal one.
double CbeGetGaussValue(double mean, double sigma) {
  constexpr double kTwoPi = 6.2831854820251465;
  double u1 = CbeGetUniformValue(0, 1);
  const double u2 = CbeGetUniformValue(0, 1);
  if (u1 == 0) u1 = 1 / 32767.0;  // 0 has no logarithm
  return mean + sigma * std::sqrt(-2 * std::log(u1)) * std::sin(u2 * kTwoPi);
}
