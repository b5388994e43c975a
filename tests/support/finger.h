// A finger that draws words over a keyboard.
//
// From key to key it speeds up and slows down smoothly, and sets off for the next one before it has quite arrived: so
// it cuts its corners and is slow in them, as people's fingers are. It aims at the middle of a key and misses it by a
// random bit. Everything follows from the seed.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <random>
#include <string>
#include <utility>
#include <vector>

struct DrawnKey {
  uint16_t left, top, right, bottom;
  char letter;
  int javaType;

  double x() const { return (left + right) / 2.0; }
  double y() const { return (top + bottom) / 2.0; }
};

// The letters of a phone's keyboard, 1080 by 660 pixels, with a row for the space below.
inline constexpr int kDrawnWidth = 1080, kDrawnHeight = 660;
inline std::vector<DrawnKey> PhoneKeys() {
  constexpr int kWidth = kDrawnWidth / 10, kHeight = kDrawnHeight / 4;
  std::vector<DrawnKey> keys;
  const std::string rows[] = {"qwertyuiop", "asdfghjkl", "zxcvbnm"};
  for (int row = 0; row < 3; ++row) {
    int left = (kDrawnWidth - kWidth * static_cast<int>(rows[row].size())) / 2;
    for (char letter : rows[row]) {
      keys.push_back({static_cast<uint16_t>(left), static_cast<uint16_t>(row * kHeight),
                      static_cast<uint16_t>(left + kWidth - 1), static_cast<uint16_t>(row * kHeight + kHeight - 1),
                      letter, 1});
      left += kWidth;
    }
  }
  keys.push_back({270, 3 * kHeight, 809, 4 * kHeight - 1, ' ', 8});
  return keys;
}

class Finger {
 public:
  using Path = std::vector<std::pair<int, int>>;

  // `noise`: how far the finger misses the middle of a key, in key widths. `haste`: how much of a way is left when it
  // sets off for the next key. `rise`: how high a thumb's ways rise in the middle, of their width. `swing`: how far
  // they swing to one side and then to the other, of their length.
  Finger(std::vector<DrawnKey> keys, double noise, uint32_t seed, double haste = 0.25, double rise = 0,
         double swing = 0)
      : keys_(std::move(keys)), noise_(noise), haste_(haste), rise_(rise), swing_(swing), random_(seed) {}

  // Letters without a key are passed over, and a letter typed twice needs no second visit.
  Path draw(const std::string& word) {
    std::vector<Stop> stops;
    const DrawnKey* last = nullptr;
    for (char letter : word) {
      const DrawnKey* key = keyOf(letter);
      if (key && key != last) stops.push_back(near(*key));
      if (key) last = key;
    }
    return move(stops);
  }

 private:
  struct Stop {
    double x, y;
  };

  const DrawnKey* keyOf(char letter) const {
    const char lower = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
    const auto found =
        std::find_if(keys_.begin(), keys_.end(), [lower](const DrawnKey& k) { return k.letter == lower; });
    return found == keys_.end() ? nullptr : &*found;
  }
  double uniform() { return static_cast<double>(random_()) / 4294967296.0; }
  double normal() {
    double sum = 0;
    for (int i = 0; i < 12; ++i) sum += uniform();
    return sum - 6;
  }
  Stop near(const DrawnKey& key) {
    const double spread = noise_ * (key.right + 1 - key.left);
    const double x = key.x() + spread * normal();
    return {x, key.y() + spread * normal()};
  }

  // Each way from stop to stop is a movement of its own; they overlap in time, and the finger makes their sum.
  Path move(const std::vector<Stop>& stops) {
    Path path;
    if (stops.empty()) return path;
    struct Way {
      double start, time, dx, dy;
    };
    std::vector<Way> ways;
    double end = 0;
    for (size_t i = 1; i < stops.size(); ++i) {
      const double dx = stops[i].x - stops[i - 1].x, dy = stops[i].y - stops[i - 1].y;
      const double time = 0.1 + 0.05 * std::log2(1 + std::hypot(dx, dy) / 50);  // seconds: far keys take little longer
      const double start = ways.empty() ? 0 : end - haste_ * std::min(time, ways.back().time);
      ways.push_back({start, time, dx, dy});
      end = start + time;
    }
    const double step = 1 / (60 + 60 * uniform());
    for (double now = 0; now < end + step; now += step) {
      double x = stops[0].x, y = stops[0].y;
      for (const Way& way : ways) {
        const double t = std::clamp((now - way.start) / way.time, 0.0, 1.0);
        const double share = t * t * t * (10 - 15 * t + 6 * t * t);
        const double swing = swing_ * std::sin(2 * std::numbers::pi * share);
        x += share * way.dx - swing * way.dy;
        y += share * way.dy + swing * way.dx - 4 * share * (1 - share) * rise_ * std::abs(way.dx);
      }
      path.emplace_back(static_cast<int>(std::lround(x)), static_cast<int>(std::lround(y)));
    }
    return path;
  }

  std::vector<DrawnKey> keys_;
  double noise_;
  double haste_;
  double rise_;
  double swing_;
  std::mt19937 random_;
};
