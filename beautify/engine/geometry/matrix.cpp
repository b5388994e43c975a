#include "beautify/engine/geometry/matrix.h"

#include <cmath>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

constexpr CbMatrix kIdentity = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};

template <typename Map>
void ForEachPoint(CbPoint* points, int bytes, Map map) {
  for (int i = 0; i * static_cast<int>(sizeof(CbPoint)) < bytes; ++i) {
    if (IsStrokeEnd(points[i])) continue;
    if (IsMark(points[i])) return;
    points[i] = map(points[i]);
  }
}

// Where the edge between two corners passes height y.
int64_t EdgeAt(CbPoint top, CbPoint bottom, int y) {
  if (top.y == bottom.y) return top.x;
  return top.x + (int64_t{y} - top.y) * (bottom.x - top.x) / (bottom.y - top.y);
}

void Project(CbPoint* points, int bytes, const CbPoint from[4], const CbPoint to[4]) {
  ForEachPoint(points, bytes, [=](CbPoint p) {
    double x, y;
    CalcProjectCoord(from, to, p.x, p.y, &x, &y);
    return CbPoint{toCoord(x), p.y};
  });
}

}  // namespace

void IdentityMatrix(CbMatrix* M) { *M = kIdentity; }

void MatrixMultiplyMatrix(CbMatrix A, CbMatrix* M) {
  for (auto& row : M->m) VectorMultiplyMatrix(row, A);
}

void MatrixDoTranslate(CbMatrix* M, double tx, double ty) {
  MatrixMultiplyMatrix({{{1, 0, 0}, {0, 1, 0}, {tx, ty, 1}}}, M);
}

void MatrixDoScale(CbMatrix* M, double sx, double sy) {
  MatrixMultiplyMatrix({{{sx, 0, 0}, {0, sy, 0}, {0, 0, 1}}}, M);
}

void MatrixDoScaleWithCenter(CbMatrix* M, double cx, double cy, double sx, double sy) {
  MatrixDoTranslate(M, -cx, -cy);
  MatrixDoScale(M, sx, sy);
  MatrixDoTranslate(M, cx, cy);
}

void MatrixDoReflect(CbMatrix* M) { MatrixDoScale(M, 1, -1); }

void MatrixDoReflectAndScaleOnY(CbMatrix* M, double c, double s) {
  MatrixDoTranslate(M, 0, -c);
  MatrixDoScaleWithCenter(M, 0, 0, 1, s);
  MatrixDoReflect(M);
  MatrixDoTranslate(M, 0, c);
}

void MatrixDoShearX(CbMatrix* M, double angle) {
  MatrixMultiplyMatrix({{{1, 0, 0}, {std::tan(angle), 1, 0}, {0, 0, 1}}}, M);
}

void MatrixDoShearXWithCenter(CbMatrix* M, double cx, double cy, double angle) {
  MatrixDoTranslate(M, -cx, -cy);
  MatrixDoShearX(M, angle);
  MatrixDoTranslate(M, cx, cy);
}

void MatrixDoRotate(CbMatrix* M, double angle) {
  const double c = std::cos(angle), s = std::sin(angle);
  MatrixMultiplyMatrix({{{c, -s, 0}, {s, c, 0}, {0, 0, 1}}}, M);
}

void MatrixDoRotateWithCenter(CbMatrix* M, double cx, double cy, double angle) {
  MatrixDoTranslate(M, -cx, -cy);
  MatrixDoRotate(M, angle);
  MatrixDoTranslate(M, cx, cy);
}

void VectorMultiplyMatrix(double v[3], const CbMatrix& M) {
  const double in[3] = {v[0], v[1], v[2]};
  for (int c = 0; c < 3; ++c) v[c] = in[0] * M.m[0][c] + in[1] * M.m[1][c] + in[2] * M.m[2][c];
}

void ApplyMatrix(CbPoint* points, int bytes, const CbMatrix& M) {
  ForEachPoint(points, bytes, [&](CbPoint p) {
    double v[3] = {double(p.x), double(p.y), 1};
    VectorMultiplyMatrix(v, M);
    return toPoint(v[0], v[1]);
  });
}

void CalcProjectCoord(const CbPoint from[4], const CbPoint to[4], int x, int y, double* ox, double* oy) {
  const int64_t left = EdgeAt(to[0], to[3], y), right = EdgeAt(to[1], to[2], y);
  const int width = from[2].x - from[3].x;
  *ox = static_cast<double>(left);
  if (width != 0) *ox += static_cast<double>(right - left) * (x - from[3].x) / width;
  *oy = y;
}

void ApplyProject_1(CbPoint* points, int bytes, int width, int top) {
  if (width <= 0 || bytes < 1) return;
  const CbBox box = ComputeBoundBox(points, bytes / 2);
  const int inset = (width - top) / 2;
  const CbPoint from[4] = {toPoint(0, box.minY), toPoint(width, box.minY), toPoint(width, box.maxY),
                           toPoint(0, box.maxY)};
  const CbPoint to[4] = {toPoint(inset, box.minY), toPoint(width - inset, box.minY), from[2], from[3]};
  Project(points, bytes, from, to);
}

void ApplyProject_2(CbPoint* points, int bytes, int inset) {
  if (bytes < 1) return;
  const CbBox box = ComputeBoundBox(points, bytes / 2);
  const int width = box.maxX - box.minX;
  if (width <= 2 * inset) inset = width / 4;
  const CbPoint from[4] = {{box.minX, box.minY}, {box.maxX, box.minY}, {box.maxX, box.maxY}, {box.minX, box.maxY}};
  const CbPoint to[4] = {toPoint(box.minX + inset, box.minY), toPoint(box.maxX - inset, box.minY), from[2], from[3]};
  Project(points, bytes, from, to);
}
