// What the Korean renderers share.
#include <algorithm>

#include "beautify/engine/cb_renderer_services.h"
#include "beautify/engine/cb_style_renderers.h"

using namespace cb;

int CalKoreanDotContour(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const CbBezier& c = segment->ctrl;
  const int x = (c[0].x + c[1].x + c[2].x + c[3].x + 2) / 4, y = (c[0].y + c[1].y + c[2].y + c[3].y + 2) / 4;
  const int half = penWidth / 6;  // pixels, whatever the density
  const int left = std::max(x - half, 0), top = std::max(y - half, 0), right = x + half, bottom = y + half;
  const auto at = [](int x, int y) { return toPoint(x, y); };
  // Each side bulges by a pixel.
  out->startRun[0] = {{at(left, top), at(left + 1, top - 1), at(right - 1, top - 1), at(right, top)}};
  out->upperSide = {{at(right, top), at(right + 1, top + 1), at(right + 1, bottom - 1), at(right, bottom)}};
  out->endRun[0] = {{at(right, bottom), at(right - 1, bottom + 1), at(left + 1, bottom + 1), at(left, bottom)}};
  out->lowerSide = {{at(left, top), at(left - 1, top + 1), at(left - 1, bottom - 1), at(left, bottom)}};
  return finish(segment, out, 1, 1);
}
