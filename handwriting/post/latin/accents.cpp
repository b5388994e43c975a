#include "handwriting/post/latin/accents.h"

#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "handwriting/post/latin/letter_sets.h"

namespace {

constexpr char16_t kVowels[][5] = {
    {u'A', u'À', u'Á', u'Â', u'Ã'}, {u'a', u'à', u'á', u'â', u'ã'}, {u'E', u'È', u'É', u'Ê', u'E'},
    {u'e', u'è', u'é', u'ê', u'e'}, {u'O', u'Ò', u'Ó', u'Ô', u'Õ'}, {u'o', u'ò', u'ó', u'ô', u'õ'},
    {u'U', u'Ù', u'Ú', u'Û', u'U'}, {u'u', u'ù', u'ú', u'û', u'u'},
};

// The accents that a language puts on A, E, O and U, a bit each.
constexpr uint8_t Bits(auto... accents) { return static_cast<uint8_t>((0 | ... | (1 << accents))); }
constexpr uint8_t kFrench[] = {Bits(kGrave, kCircumflex), Bits(kGrave, kAcute, kCircumflex), Bits(kCircumflex),
                               Bits(kGrave, kCircumflex)};
constexpr uint8_t kPortuguese[] = {Bits(kGrave, kAcute, kCircumflex, kTilde), Bits(kAcute, kCircumflex),
                                   Bits(kAcute, kTilde), Bits(kAcute)};

// How a stroke rises and falls from point to point, read from left to right.
struct Shape {
  int rising = 0, falling = 0, backward = 0;
  int peaks = 0, valleys = 0;
  int marks = 0;  // directions on both sides of the turns; a wave has three
  bool startsRising = false;
  HmmPoint peak = {};

  Shape(const HcrLatinStrokeBox& stroke, std::span<const HmmPoint> points) {
    const int way = stroke.endX - stroke.startX;
    int direction = 0;
    for (size_t i = 0; i + 1 < points.size() && marks < 3; ++i) {
      const int dx = points[i + 1].x - points[i].x, dy = points[i + 1].y - points[i].y;
      if ((way > 0 && dx < 0) || (way < 0 && dx > 0)) {
        ++backward;
        continue;
      }
      if (dx == 0 || dy == 0) continue;
      const int next = (dx > 0) == (dy < 0) ? 1 : -1;
      ++(next > 0 ? rising : falling);
      if (direction != 0 && next != direction) turn(next, points[i]);
      direction = next;
    }
  }

 private:
  void turn(int next, HmmPoint at) {
    if (marks == 0) startsRising = next < 0;
    marks = marks == 0 ? 2 : 3;
    if (next > 0) {
      ++valleys;
    } else {
      ++peaks;
      peak = at;
    }
  }
};

// A roof, unless one side is hardly there.
HcrAccent ReadPeak(const HcrLatinStrokeBox& stroke, const Shape& shape) {
  const int x = static_cast<int16_t>(shape.peak.x), y = static_cast<int16_t>(shape.peak.y);
  if (x < std::min(stroke.startX, stroke.endX) || x > std::max(stroke.startX, stroke.endX)) return kNoAccent;
  if (shape.falling >= shape.rising || x == stroke.startX) return kCircumflex;
  const int first = stroke.startY - y, last = stroke.endY - y;
  return (x > stroke.startX ? first > 4 * last : last > 4 * first) ? kAcute : kCircumflex;
}

}  // namespace

HcrAccent hcrLatinClassifyAccentStroke(const HcrLatinStrokeBox& stroke, std::span<const HmmPoint> points) {
  if (points.size() < 3) return kNoAccent;
  const Shape shape(stroke, points);
  if (shape.backward >= shape.rising + shape.falling) return kNoAccent;
  const int enough = points.size() <= 5 ? 1 : 2;
  if (shape.rising == 0) return shape.falling >= enough ? kGrave : kNoAccent;
  if (shape.falling == 0) return shape.rising >= enough ? kAcute : kNoAccent;
  if (shape.peaks == 1 && shape.valleys == 0 && shape.startsRising) return ReadPeak(stroke, shape);
  return shape.marks == 3 ? kTilde : kNoAccent;
}

uint16_t hcrLatinApplyAccent(uint16_t language, uint16_t code, HcrAccent accent) {
  if (IsSpanish(language)) {
    for (const auto& vowel : kVowels) {
      if (vowel[kNoAccent] == code) return vowel[kAcute];
    }
  }
  if (accent == kNoAccent || !(IsFrench(language) || IsPortuguese(language))) return code;
  const uint8_t* allowed = IsFrench(language) ? kFrench : kPortuguese;
  for (int row = 0; row < 8; ++row) {
    const auto& vowel = kVowels[row];
    if ((allowed[row / 2] >> accent & 1) && std::find(std::begin(vowel), std::end(vowel), code) != std::end(vowel)) {
      return vowel[accent];
    }
  }
  return code;
}

int16_t hcrIntAtan2Deg(int dx, int dy) {
  // 256 times the tangents of 45 to 88 degrees.
  static const auto kTangents = [] {
    std::array<int, 44> tangents;
    for (int i = 0; i < 44; ++i) {
      tangents[i] = static_cast<int>(std::lround(256 * std::tan((45 + i) * std::numbers::pi / 180)));
    }
    return tangents;
  }();
  const int a = std::abs(dx), b = std::abs(dy);
  int angle = a == b ? 45 : a == 0 ? 90 : 0;
  if (a != b && a != 0 && b != 0) {
    const int64_t ratio = int64_t{std::max(a, b)} * 256 / std::min(a, b);
    const auto above = std::lower_bound(kTangents.begin(), kTangents.end(), ratio);
    const int steps = std::max(0, static_cast<int>(above - kTangents.begin()) - 1);
    angle = a > b ? 45 - steps : 45 + steps;
  }
  if (dx < 0) angle = dy < 0 ? angle - 180 : 180 - angle;
  if (dx >= 0 && dy < 0) angle = -angle;
  return static_cast<int16_t>(angle);
}
