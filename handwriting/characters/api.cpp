// Binds a model to the recogniser's memory, keeps its settings, and turns ink into the recogniser's 8-bit form.
#include "handwriting/characters/api.h"

#include <algorithm>
#include <cstring>

#include "handwriting/characters/model.h"
#include "handwriting/characters/state.h"

// Shared by the whole process rather than held per WTRecogState: the area set last applies to
// every memory in use, and the stroke measurements read it from here.
WTArea g_WTWritingArea = {0, 0, 176, 176};
uint16_t g_WTDotSize = 9;
uint16_t g_WTDeltaValue = 5;
uint16_t g_WTShortStrokeLen = 18;
uint16_t g_WTLongStrokeLen = 45;
uint16_t g_nFullScreenTag = 0;

namespace {

constexpr uint32_t kMaxCoordinate = 254;  // 255 is the mark

bool IsAligned(const void* address) { return reinterpret_cast<uintptr_t>(address) % 4 == 0; }

// One factor serves both axes, which keeps the proportions, and the larger of right and bottom
// becomes 254. An area of 0, 0, 508, 254 is stored as 0, 0, 254, 127; one that already fits is
// stored unchanged.
void StoreWriteArea(uint32_t left, uint32_t top, uint32_t right, uint32_t bottom, WTRecogState* memory) {
  const uint32_t largest = std::max(right, bottom);
  const auto scaled = [largest](uint32_t value) {
    return static_cast<uint16_t>(largest <= kMaxCoordinate ? value : value * kMaxCoordinate / largest);
  };
  memory->areaLeft = scaled(left);
  memory->areaTop = scaled(top);
  memory->areaRight = scaled(right);
  memory->areaBottom = scaled(bottom);
  WTSetGlobal(memory->areaLeft, memory->areaTop, memory->areaRight, memory->areaBottom);
  // The unscaled edge is kept because WTNormDataEx2 scales raw ink by it; 0 there means that no
  // area was set.
  memory->areaMax = static_cast<uint16_t>(largest);
}

// Converts in place: a byte pair never reaches the 16-bit pairs that are still to be read.
template <typename Convert>
void ToByteInk(uint16_t* ink, Convert convert) {
  auto* out = reinterpret_cast<uint8_t*>(ink);
  for (const uint16_t* pair = ink;; pair += 2) {
    // Both values are copied out before anything is written, because the output of the first pair
    // lands on that pair itself. Later output falls ever further behind the reading.
    const uint16_t x = pair[0], y = pair[1];
    if (x == 0xFFFF && y == 0xFFFF) break;
    if (x == 0xFFFF) {
      out[0] = 255;
      out[1] = 0;
    } else {
      // The converter must keep x at 254 or below, since 255 there would read as a mark.
      convert(x, y, out);
    }
    out += 2;
  }
  out[0] = out[1] = 255;
}

}  // namespace

int16_t WTRecognizeInit(void* memory, int32_t memorySize, Bytes section) {
  if (!memory || !section.data()) return kWTBadArgument;
  if (!IsAligned(memory) || !IsAligned(section.data())) return kWTMisaligned;
  // Compared as signed numbers, so that a negative size is refused too. The test has to precede
  // the clearing, which writes a whole WTRecogState.
  if (memorySize < static_cast<int32_t>(kWTRamSize)) return kWTMemoryTooSmall;
  std::memset(memory, 0, sizeof(WTRecogState));

  // Until the model has passed, the memory stays in the cleared state that every call is safe with.
  WTModel model;
  if (PrepareRecogLibrary(section, &model) < 1) return kWTBadModel;
  auto* state = static_cast<WTRecogState*>(memory);
  state->modelKind = model.kind;
  state->model.set(section.data());
  state->modelSize = static_cast<uint32_t>(std::min<size_t>(section.size(), UINT32_MAX));
  state->workSize = memorySize - static_cast<int32_t>(sizeof(WTRecogState));
  state->rangeMask = 0xFFFFFFFF;
  state->probeCount = 24;
  state->candNumber = 10;
  state->slantMode = 100;
  return kWTOk;
}

int16_t WTRecognizeInitEx(void* memory, int32_t memorySize, Bytes model, int16_t left, int16_t top, int16_t right,
                          int16_t bottom) {
  // Tested before the memory is touched, so a bad area leaves an earlier setup intact, whereas a
  // bad model leaves the memory cleared.
  if (left < 0 || top < 0 || left >= right || top >= bottom) return kWTBadArgument;
  const int16_t status = WTRecognizeInit(memory, memorySize, model);
  if (status != kWTOk) return status;
  StoreWriteArea(static_cast<uint16_t>(left), static_cast<uint16_t>(top), static_cast<uint16_t>(right),
                 static_cast<uint16_t>(bottom), static_cast<WTRecogState*>(memory));
  return kWTOk;
}

int16_t WTSetRange(int32_t range, WTRecogState* memory) {
  if (!memory) return kWTBadArgument;
  memory->rangeMask = static_cast<uint32_t>(range);
  return kWTOk;
}

int16_t WTSetCandidateNumber(uint16_t count, WTRecogState* memory) {
  if (!memory || count == 0) return kWTBadArgument;
  memory->candNumber = std::min<uint16_t>(count, kWTMaxCandidates);
  return kWTOk;
}

int16_t WTSetWriteArea(uint16_t left, uint16_t top, uint16_t right, uint16_t bottom, WTRecogState* memory) {
  if (!memory || right <= left || bottom <= top) return kWTBadArgument;
  // The raw edges decide: 254 still fits, 255 turns full screen on, and SymbolWritePosition then
  // uses fixed margins instead of thirds of the height.
  if (std::max(right, bottom) > kMaxCoordinate) {
    memory->fullScreen = 1;
    WTSetFullScreen(1);
  }
  StoreWriteArea(left, top, right, bottom, memory);
  return kWTOk;
}

int16_t WTSetSlantAngle(int16_t angle, int16_t mode, WTRecogState* memory) {
  if (!memory || angle < -50 || angle > 50 || mode < 0 || mode > 100) return kWTBadArgument;
  memory->baseSlant = angle;
  memory->slantMode = static_cast<uint16_t>(mode);
  return kWTOk;
}

// Derives the stroke limits from the height alone and caps them for large areas. A height of 100
// gives 5, 3, 10 and 25; a height of 254 would give 12, 7, 25 and 63 and is held to 9, 5, 18 and
// 45.
void WTSetGlobal(uint16_t left, uint16_t top, uint16_t right, uint16_t bottom) {
  g_WTWritingArea = {left, top, right, bottom};
  const uint32_t height = static_cast<uint16_t>(bottom - top);
  g_WTDotSize = static_cast<uint16_t>(std::clamp<uint32_t>(height / 20, 5, 9));
  g_WTDeltaValue = static_cast<uint16_t>(std::min<uint32_t>(height * 3 / 100, 5));
  g_WTShortStrokeLen = static_cast<uint16_t>(std::min<uint32_t>(height / 10, 18));
  g_WTLongStrokeLen = static_cast<uint16_t>(std::min<uint32_t>(height / 4, 45));
}

void WTSetFullScreen(uint16_t flag) { g_nFullScreenTag = flag; }

int16_t WTNormData(uint16_t* ink, int32_t pointCount, WTRecogState* memory) {
  if (!ink || !memory || pointCount < 1) return kWTBadArgument;
  // The box must be complete before the conversion starts, because that overwrites the ink.
  // Without points the minimum stays above the maximum, which makes the extent 0.
  uint32_t minX = 0xFFFF, minY = 0xFFFF, maxX = 0, maxY = 0;
  for (const uint16_t* pair = ink; pair[0] != 0xFFFF || pair[1] != 0xFFFF; pair += 2) {
    if (pair[0] == 0xFFFF) continue;
    minX = std::min<uint32_t>(minX, pair[0]);
    maxX = std::max<uint32_t>(maxX, pair[0]);
    minY = std::min<uint32_t>(minY, pair[1]);
    maxY = std::max<uint32_t>(maxY, pair[1]);
  }
  const uint32_t extent = minX > maxX ? 0 : std::max(maxX - minX, maxY - minY);
  ToByteInk(ink, [=](uint32_t x, uint32_t y, uint8_t* out) {
    x -= minX;
    y -= minY;
    // The larger side sets the scale for both axes, and small ink is shifted but not enlarged.
    // With x from 100 to 608 the extent is 508, so x = 354 becomes 254 * 254 / 508 = 127.
    out[0] = static_cast<uint8_t>(extent < 255 ? x : x * kMaxCoordinate / extent);
    out[1] = static_cast<uint8_t>(extent < 255 ? y : y * kMaxCoordinate / extent);
  });
  return kWTOk;
}

int16_t WTNormDataEx2(uint16_t* ink, int32_t pointCount, WTRecogState* memory) {
  if (!ink || !memory || pointCount < 1) return kWTBadArgument;
  if (memory->areaMax == 0) return kWTNoWriteArea;
  // At least 254, so a small area leaves coordinates as they are. With areaMax 508, x = 300
  // becomes 150, while x = 600 gives 300 and is cut to 254.
  const uint32_t largest = std::max<uint32_t>(memory->areaMax, kMaxCoordinate);
  // Ink may leave the writing area; it then lies on the border.
  const auto inArea = [largest](uint32_t value) {
    return static_cast<uint8_t>(std::min(value * kMaxCoordinate / largest, kMaxCoordinate));
  };
  ToByteInk(ink, [&](uint32_t x, uint32_t y, uint8_t* out) {
    out[0] = inArea(x);
    out[1] = inArea(y);
  });
  return kWTOk;
}
