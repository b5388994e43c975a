// From the ink of one character to its outlines.
//
// Settings and the working style pick one of three roads: smoothing only, a single dot for an ink no larger than the
// pen, or the full way through resampling, the style's transforms, segments and their outlines. The older entry of the
// pen tools goes the full way, too, with a resampling and joints of its own.
#include <algorithm>
#include <cmath>

#include "beautify/engine/cb_api.h"
#include "beautify/engine/contours/offset.h"
#include "beautify/engine/contours/smoothing.h"
#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/joints/stroke_contours.h"
#include "beautify/engine/pens/tools.h"
#include "beautify/engine/points/cursive.h"
#include "beautify/engine/points/resample.h"
#include "beautify/engine/points/shorten_slant.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"
#include "beautify/engine/renderers/short_contour.h"
#include "beautify/engine/segments/analyze.h"
#include "beautify/engine/segments/segment.h"
#include "beautify/engine/segments/width_rhythm.h"

namespace {

constexpr uint8_t kSmoothingOnly = 2;
constexpr int kPointBufferPoints = 65537;

// The parameters of the working style for one call.
struct Brush {
  uint16_t spread, halfWidth, reach;  // cursive transform
  uint16_t shortening;
  uint16_t rhythm;
  int slant;
  int penWidth;
};

Brush ReadBrush(const CbEngineState& state) {
  const auto& params = state.styleRecords[0].params;
  return {params[0], params[1], params[3], params[2], params[5], state.slantDir, params[4]};
}

Brush Distort(Brush brush, uint8_t level) {
  const auto less = [](uint16_t value, int by) { return static_cast<uint16_t>(std::max(value - by, 0)); };
  const auto more = [](uint16_t value, int by, int most) { return static_cast<uint16_t>(std::min(value + by, most)); };
  switch (level) {
    case 0:
      brush.spread = brush.halfWidth = brush.reach = 0;
      brush.slant = 0;
      break;
    case 1:
      brush.spread = less(brush.spread, 1);
      brush.halfWidth = less(brush.halfWidth, 1);
      brush.reach = less(brush.reach, 2);
      brush.slant = 0;
      break;
    case 3:
      brush.spread = more(brush.spread, 2, 6);
      brush.halfWidth = more(brush.halfWidth, 2, 8);
      brush.reach = more(brush.reach, 4, 20);
      break;
    case 4:
      brush.spread = 6;
      brush.halfWidth = 8;
      brush.reach = 20;
      break;
  }
  return brush;
}

int DrawDot(const CbPoint* points, int n, int size, uint16_t* result, uint32_t* bytes) {
  const CbPoint* end = points + std::max(n, 0);
  const CbPoint* center = std::find_if_not(points, end, IsMark);
  if (center == end) return kCbNoInk;
  return CreateCircleContour(result, bytes, static_cast<uint32_t>(size), *center, n);
}

// Small ink is drawn enlarged, because the transforms count in pixels, and its outlines are brought back to size. While
// enlarged it lies well inside the coordinates, so that no outline is cut off at 0.
class Enlargement {
 public:
  // Brings ink of this size to six densities. A size of 0 or 1 leaves it as it is.
  Enlargement(CbBox box, int size, int density)
      : box_(box), active_(size > 1 && density > 0), factor_(active_ ? double(6 * density) / size : 1) {}

  int penWidth(int width) const {
    return active_ ? std::max(static_cast<int>(static_cast<float>(width) * 0.5 * factor_), 1) : width;
  }

  void apply(CbPoint* points, int n) const {
    if (!active_) return;
    for (int i = 0; i < n; ++i) {
      if (IsMark(points[i])) continue;
      points[i] = cb::toPoint(std::trunc((points[i].x - box_.minX) * factor_) + kOrigin,
                              std::trunc((points[i].y - box_.minY) * factor_) + kOrigin);
    }
  }

  // The drawing's edge, not its centre line, comes to lie where the ink began.
  void undo(CbPoint* points, int n) const {
    if (!active_) return;
    const CbPoint drawn = TopLeft(points, n);
    const double inverse = 1 / factor_;
    for (int i = 0; i < n; ++i) {
      if (IsMark(points[i])) continue;
      points[i] = {back(points[i].x, drawn.x, inverse, box_.minX), back(points[i].y, drawn.y, inverse, box_.minY)};
    }
  }

 private:
  static constexpr int kOrigin = 0x800;

  // How far the curves go to the left and up. Their inner points may lie far beyond them. Second contours don't count.
  static CbPoint TopLeft(const CbPoint* points, int n) {
    constexpr int kSteps = 8;
    const int end = static_cast<int>(std::find(points, points + n, kCbOffsetSection) - points);
    CbPoint least = {kCbMark, kCbMark};
    for (CbStroke s = NextStroke(points, end, 0); s; s = NextStroke(points, end, s.next)) {
      for (const CbPoint* p = points + s.first; p < points + s.first + s.count; p += 4) {
        for (int i = 0; i <= kSteps; ++i) {
          double x, y;
          GetXY({{p[0], p[1], p[2], p[3]}}, i / double(kSteps), &x, &y);
          least = {std::min(least.x, cb::toCoord(x)), std::min(least.y, cb::toCoord(y))};
        }
      }
    }
    return least;
  }

  static uint16_t back(int value, int drawnMin, double inverse, int inkMin) {
    if (drawnMin < kOrigin) value += kOrigin - drawnMin;
    return cb::toCoord(std::trunc((value - kOrigin) * inverse) + inkMin);
  }

  CbBox box_;
  bool active_;
  double factor_;
};

// Reshapes the strokes of resampled ink. The lists go to and fro between the buffer and the point area of the block,
// where the result lies in the end.
int ReshapeStrokes(CbPoint* buffer, const Brush& brush, CbEngineState* state, CbPoint* area, uint16_t* count) {
  state->preprocPointCount = *count;
  if (const int status = TransformParamQB(buffer, *count, brush.shortening, area, count)) return status;
  state->qbPointCount = *count;
  if (const int status = TransformParamSTR(area, *count, brush.slant, buffer, count)) return status;
  return TransformParamCS(buffer, *count, brush.spread, brush.halfWidth, brush.reach, area, count);
}

int FindSegments(const CbPoint* points, int n, const Brush& brush, CbEngineState* state, CbSegment* segments,
                 int* count) {
  if (const int status = DivideStroke(points, n, segments, count, brush.penWidth / 3.0)) return status;
  if (*count < 1) return kCbNoInk;
  state->segmentCount = static_cast<uint16_t>(*count);
  double mean;
  if (const int status = SmoothSegment(segments, *count)) return status;
  if (const int status = AnalyzeSegment(segments, *count, &mean)) return status;
  if (const int status = AdjustSegmentType(segments, *count)) return status;
  if (const int status = TransformParamYY(segments, *count, mean, brush.rhythm, state->currentStyle)) return status;
  state->segments = segments;
  return kCbOk;
}

// From resampled ink, which has `count` points, to contours.
int DrawStrokes(CbPoint* buffer, uint16_t count, const Brush& brush, CbJointOperation* join, void* block,
                uint16_t* result, uint32_t* bytes) {
  CbEngineState* state = CbState(block);
  CbPoint* area = CbPointArea(block);
  if (const int status = ReshapeStrokes(buffer, brush, state, area, &count)) return status;
  int segmentCount = 0;
  CbSegment* segments = CbSegmentArea(block);
  if (const int status = FindSegments(area, count, brush, state, segments, &segmentCount)) return status;
  return BuildContours(segments, segmentCount, brush.penWidth, state->currentStyle, join, result, bytes);
}

int DrawCharacter(const CbPoint* ink, int n, bool little, const Brush& brush, void* block, uint16_t* result,
                  uint32_t* bytes) {
  PoolArray<CbPoint> buffer(kPointBufferPoints);
  if (!buffer) return kCbPointsFull;
  const auto resample = little ? CbePreProc4LittleStroke : CbePreProc_New;
  uint16_t count = 0;
  if (const int status = resample(ink, n, CbState(block)->pixelDensity, buffer.data(), &count)) return status;
  return DrawStrokes(buffer.data(), count, brush, CalJointContour_new, block, result, bytes);
}

int ReferenceSize(const CbEngineState& state) {
  return state.beautifyMode == 1 && state.refSizeSwitch == 1 ? state.refSize : 0;
}

// Scales a list about the origin.
void Multiply(CbPoint* points, int n, double factor) {
  for (CbPoint* p = points; p < points + n; ++p) {
    if (!IsMark(*p)) *p = cb::toPoint(p->x * factor, p->y * factor);
  }
}

// What small ink is multiplied by for the older entry: to six densities, as far as the coordinates go.
double SmallInkFactor(const CbBox& box, int density) {
  constexpr double kFarthest = 0xF000;  // leaves room for the brush
  const int size = std::max(box.maxX - box.minX, box.maxY - box.minY);
  if (size < 1 || density < 1) return 1;
  return std::min(double(6 * density) / size, kFarthest / std::max(box.maxX, box.maxY));
}

int Beautify(CbPoint* ink, int n, void* block, uint16_t* result, uint32_t* bytes) {
  CbEngineState* state = CbState(block);
  if (state->beautifyMode == kSmoothingOnly) return FitCurveEx(result, bytes, 100.0f, ink, n);
  if (state->styleCount == 0) return kCbNoStyle;
  Brush brush = Distort(ReadBrush(*state), state->distortLevel);

  const CbBox box = ComputeBoundBox(ink, 2 * n);
  const int width = box.maxX - box.minX, height = box.maxY - box.minY;
  const int dot = static_cast<int>(CbDotPixels(brush.penWidth) / 2);
  if (width <= dot && height <= dot) {
    state->segmentCount = 4;
    return DrawDot(ink, n, dot, result, bytes);
  }

  const bool little = state->littleStrokeFlag && IsLittleStrokeWord(ink, 2 * n);
  const bool enlarged = little && state->beautifyMode == 0;
  const Enlargement enlargement(box, enlarged ? std::max(width, height) : ReferenceSize(*state), state->pixelDensity);
  enlargement.apply(ink, n);
  if (enlarged) brush.penWidth = enlargement.penWidth(brush.penWidth);

  if (const int status = DrawCharacter(ink, n, little, brush, block, result, bytes)) return status;
  if (WantsOffsetContours(*state)) CbAnalyzeDengJuOutline(block, result, bytes, 0);
  enlargement.undo(reinterpret_cast<CbPoint*>(result), static_cast<int>(*bytes / sizeof(CbPoint)));
  return kCbOk;
}

}  // namespace

int CbBeautifyHwr(uint16_t* words, int n, void* block, uint16_t* result, uint32_t* bytes) {
  if (!block || !words || !result || !bytes) return kCbNull;
  return Beautify(reinterpret_cast<CbPoint*>(words), n, block, result, bytes);
}

int SimulateHTH(uint16_t* words, int n, int, int, void* block, uint16_t* result, uint32_t* bytes) {
  if (!block || !words || !result || !bytes) return kCbNull;
  CbEngineState* state = CbState(block);
  CbPoint* ink = reinterpret_cast<CbPoint*>(words);
  if (state->beautifyMode == kSmoothingOnly) return FitCurveEx(result, bytes, 100.0f, ink, n);
  if (state->styleCount == 0) return kCbNoStyle;
  PoolArray<CbPoint> buffer(kPointBufferPoints);
  if (!buffer) return kCbPointsFull;
  Brush brush = ReadBrush(*state);
  brush.slant = 0;

  const CbBox box = ComputeBoundBox(ink, 2 * n);
  const Enlargement enlargement(box, ReferenceSize(*state), state->pixelDensity);
  enlargement.apply(ink, n);
  const bool little = state->beautifyMode == 0 && IsLittleStrokeWord(ink, 2 * n);
  const double factor = little ? SmallInkFactor(box, state->pixelDensity) : 1;
  if (little) {
    Multiply(ink, n, factor);
    brush.penWidth = static_cast<int>(brush.penWidth * 0.5 * factor);
  }

  uint16_t count = 0;
  if (const int status = CbePreProc(ink, n, state->pixelDensity, buffer.data(), &count)) return status;
  if (const int status = DrawStrokes(buffer.data(), count, brush, CalJointContour, block, result, bytes)) return status;
  CbPoint* drawn = reinterpret_cast<CbPoint*>(result);
  const int size = static_cast<int>(*bytes / sizeof(CbPoint));
  if (little) Multiply(drawn, size, 1 / factor);
  enlargement.undo(drawn, size);
  return kCbOk;
}

int CbBeautifyTraj(uint16_t* points, int count, int tool, int width, int goOn, void* block, uint16_t* result,
                   uint32_t* bytes) {
  if (!block || !points || !result || !bytes) return kCbNull;
  const auto draw = [&](CbPenTool* simulate) { return simulate(points, count, width, goOn, block, result, bytes); };
  uint32_t room = kCbResultSize;
  int status = kCbOk;
  switch (tool) {
    case 0:
      return draw(SimulatePen);
    case 1:
      return draw(SimulateWritingBrush);
    case 2:
      return draw(SimulateCrayon);
    case 8:
      return draw(SimulateZenBrush);
    case 5:
      room = *bytes;
      status = draw(SimulatePenTip);
      break;
    case 7:
      status = draw(SimulateHTH);
      break;
    default:
      *reinterpret_cast<CbPoint*>(result) = kCbListEnd;
      *bytes = sizeof(CbPoint);
  }
  // The others are contour lists. Their second contours take as much room again.
  if (status == kCbOk && WantsOffsetContours(*CbState(block)) && *bytes <= room / 2) {
    CbAnalyzeDengJuOutline(block, result, bytes, 0);
  }
  return status;
}
