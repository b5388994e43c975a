// The settings of the engine block.
#include "beautify/engine/cb_api.h"
#include "beautify/engine/records/memory.h"

namespace {

// Keeps the engine's settings in the state that `CbState` finds in the host's block.
// `CbInitEngine` fills that state with defaults, and the setters and getters then work on single
// fields of it, most through the two templates below. A null block gives `kCbNull` before the
// state is touched.
constexpr uint32_t kMaxSide = 8000;
constexpr uint32_t kMaxDensity = 512;

// The cast narrows the caller's value to the field's own type, and the member pointer picks the
// field, so one body serves differently typed settings.
template <typename Field, typename Value>
int Set(void* block, Field CbEngineState::*field, Value value) {
  if (!block) return kCbNull;
  CbState(block)->*field = static_cast<Field>(value);
  return kCbOk;
}

template <typename Field, typename Value>
int Get(void* block, Field CbEngineState::*field, Value* out) {
  if (!block || !out) return kCbNull;
  *out = CbState(block)->*field;
  return kCbOk;
}

}  // namespace

int CbInitEngine(void* block) {
  if (!block) return kCbNull;
  // This comes before the assignments, so the defaults below are what the block holds in the end.
  InitGlobalRam(block);
  CbEngineState* state = CbState(block);
  state->slantDir = 1;
  state->rectWidth = 1280;
  state->rectHeight = 1024;
  state->pixelDensity = kCbUsualDensity;
  state->refSizeSwitch = 0;
  state->beautifyMode = 0;
  state->littleStrokeFlag = 0;
  state->outContourFlag = 0;
  state->distortLevel = 2;
  state->penWords[0] = state->penWords[1] = 0;
  return kCbOk;
}

int CbSetRect(uint32_t width, uint32_t height, uint32_t density, void* block) {
  if (!block) return kCbNull;
  // Both sides are tested before either is stored, so an area that is too large leaves the old one
  // whole. A side of 8000 still passes, and the casts to 16 bits lose nothing.
  if (width > kMaxSide || height > kMaxSide) return kCbAreaTooLarge;
  CbEngineState* state = CbState(block);
  state->rectWidth = static_cast<uint16_t>(width);
  state->rectHeight = static_cast<uint16_t>(height);
  if (density > kMaxDensity) return kCbDensityTooLarge;  // the area stays set
  state->pixelDensity = static_cast<uint16_t>(density);
  return kCbOk;
}

int CbGetRect(uint16_t* width, uint16_t* height, uint16_t* density, void* block) {
  if (!block) return kCbNull;
  const CbEngineState* state = CbState(block);
  // Each output may be null on its own, for callers that want only some of the three.
  if (width) *width = state->rectWidth;
  if (height) *height = state->rectHeight;
  if (density) *density = state->pixelDensity;
  return kCbOk;
}

int CbSetSlantDir(uint8_t direction, void* block) { return Set(block, &CbEngineState::slantDir, direction); }
int CbGetSlantDir(uint8_t* direction, void* block) { return Get(block, &CbEngineState::slantDir, direction); }
int CbSetBeautifyMode(uint8_t mode, void* block) { return Set(block, &CbEngineState::beautifyMode, mode); }
int CbGetBeautifyMode(uint8_t* mode, void* block) { return Get(block, &CbEngineState::beautifyMode, mode); }
int CbSetDistortLevel(uint8_t level, void* block) { return Set(block, &CbEngineState::distortLevel, level); }
int CbGetDistortLevel(uint8_t* level, void* block) { return Get(block, &CbEngineState::distortLevel, level); }
// The comparison turns every nonzero flag into 1 before it is narrowed, so 256 doesn't become 0 in
// a small field.
int CbSetOutContourFlag(uint32_t flag, void* block) { return Set(block, &CbEngineState::outContourFlag, flag != 0); }
int CbGetOutContourFlag(uint32_t* flag, void* block) { return Get(block, &CbEngineState::outContourFlag, flag); }
int CbSetDealLittleStrokeFlag(uint32_t flag, void* block) {
  return Set(block, &CbEngineState::littleStrokeFlag, flag != 0);
}

int CbSetPenTipDir(uint32_t direction, void* block) {
  if (!block) return kCbNull;
  // Cosine and negated sine, rounded as the pens expect them.
  constexpr double kTips[8][2] = {{1.0, -0.0},   {0.9659, -0.2588}, {0.9397, -0.342}, {0.9063, -0.4226},
                                  {0.866, -0.5}, {0.8192, -0.5736}, {0.766, -0.6428}, {0.7071, -0.7071}};
  // The rows stand for 0, 15, 20, 25, 30, 35, 40 and 45 degrees: direction 4 gives 0.866 and -0.5.
  // A direction of 8 or more falls back to row 0.
  const double* tip = kTips[direction < 8 ? direction : 0];
  CbState(block)->penTipCos = tip[0];
  CbState(block)->penTipSin = tip[1];
  return kCbOk;
}
