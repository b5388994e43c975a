#include "beautify/engine/geometry/curve_parts.h"

#include <cmath>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/geometry/linear.h"

using namespace cb;

namespace {

float Distance(CbPoint a, CbPoint b) { return static_cast<float>(distance(a, b)); }

int64_t Cross(CbPoint a0, CbPoint a1, CbPoint b0, CbPoint b1) {
  return int64_t{a1.x - a0.x} * (b1.y - b0.y) - int64_t{a1.y - a0.y} * (b1.x - b0.x);
}

}  // namespace

void SplitCubieBezierCurve(float t, CbBezier* bezier, int part) { SplitCubieBezierCurve2(bezier, t, *bezier, part); }

void SplitCubieBezierCurve2(CbBezier* out, float t, const CbBezier& bezier, int part) {
  if (part != 1 && part != 2) return;
  const Cut cut = cutCurve(bezier, t);
  *out = part == 1 ? cut.front : cut.back;
}

void DivideBezier(double t, CbBezier* bezier, int mode) {
  const Cut cut = cutCurve(*bezier, t);
  *bezier = mode == 0 ? cut.back : cut.front;
}

void reverseCubicBezier(CbBezier* bezier) { *bezier = reversed(*bezier); }

void calBezierLineLength(float legs[3], const CbBezier& bezier) {
  for (int i = 0; i < 3; ++i) legs[i] = Distance(bezier[i], bezier[i + 1]);
}

float calBezierLength(const CbBezier& bezier) {
  float legs[3];
  calBezierLineLength(legs, bezier);
  return legs[0] + legs[1] + legs[2];
}

float DirectionalDistanceToLine(const CbLine& line, CbPoint p) { return CalDistanceToLine(p, line.from, line.to); }

int IsLineOverlapping(const CbLine& a, const CbLine& b) {
  const auto onOneSide = [](const CbLine& line, const CbLine& other) {
    return DirectionalDistanceToLine(line, other.from) * DirectionalDistanceToLine(line, other.to) > 0;
  };
  return onOneSide(a, b) || onOneSide(b, a);
}

int CalIntersetionPointOfLine(float* s, float* u, const CbLine& first, const CbLine& second) {
  const Vector2f along = Sub2us(first.to, first.from), back = Sub2us(second.from, second.to);
  const Vector2f gap = Sub2us(second.from, first.from);
  const float det = along.x * back.y - back.x * along.y;
  if (std::trunc(det) == 0) return 1;
  const float atFirst = (back.y * gap.x - back.x * gap.y) / det, atSecond = (along.x * gap.y - along.y * gap.x) / det;
  if (atFirst < 0 || atFirst > 1 || atSecond < 0 || atSecond > 1) return 1;
  *s = atFirst;
  *u = atSecond;
  return 0;
}

int ClassifyBezierShape(const CbBezier& p) {
  if (p[0] == p[1] && p[1] == p[2] && p[2] == p[3]) return kCbShapePoint;
  const int64_t a = Cross(p[0], p[3], p[0], p[1]), b = Cross(p[0], p[3], p[0], p[2]);
  const bool endLine = Cross(p[2], p[3], p[1], p[2]) == 0, startLine = Cross(p[1], p[2], p[0], p[1]) == 0;
  if (endLine && startLine) return kCbShapeLine;
  if (endLine || startLine) {
    if (a < 0 && b < 0) return endLine ? kCbShapeEndLineNegative : kCbShapeStartLineNegative;
    if (a == 0) return kCbShapeOther;
    if (a > 0 && b > 0) return endLine ? kCbShapeEndLinePositive : kCbShapeStartLinePositive;
  }
  if ((a < 0 && b > 0) || (a > 0 && b < 0)) return kCbShapeS;
  if (a < 0 && b < 0) return kCbShapeCNegative;
  if (a > 0 && b > 0) return kCbShapeCPositive;
  return kCbShapeOther;
}
