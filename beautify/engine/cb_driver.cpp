// From the ink of one character to its outlines.
//
// Settings and the working style pick one of three roads: smoothing only, a single dot for an ink no larger than the
// pen, or the full way through resampling, the style's transforms, segments and their outlines.
#include <algorithm>

#include "beautify/engine/cb_geometry.h"
#include "beautify/engine/cb_memory.h"
#include "beautify/engine/cb_short_contour.h"
#include "beautify/engine/cb_strokes.h"

namespace {

int DrawDot(const CbPoint* points, int n, uint32_t size, uint16_t* result, uint32_t* bytes) {
  const CbPoint* center = std::find_if_not(points, points + std::max(n, 0), IsMark);
  if (center == points + std::max(n, 0)) return kCbNoInk;
  return CreateCircleContour(result, bytes, size, *center, n);
}

}  // namespace

int CbBeautifyHwr(uint16_t* points, int count, void* block, uint16_t* result, uint32_t* bytes) {
  if (!block || !points || !result || !bytes) return kCbNull;
  CbEngineState* state = CbState(block);
  if (state->styleCount == 0) return kCbNoStyle;
  CbPoint* ink = reinterpret_cast<CbPoint*>(points);
  const int penWidth = state->styleRecords[0].params[4];

  const CbBox box = ComputeBoundBox(ink, 2 * count);
  if (box.maxX - box.minX <= penWidth / 2 && box.maxY - box.minY <= penWidth / 2) {
    state->segmentCount = 4;
    return DrawDot(ink, count, static_cast<uint32_t>(penWidth) / 2, result, bytes);
  }
  return kCbNoInk;
}
