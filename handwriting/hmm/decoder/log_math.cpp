#include "handwriting/hmm/decoder/log_math.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kSteps = 2048;
constexpr float kReach = 20;       // a summand smaller by more than e^20 doesn't count
constexpr double kCutOff = 1e-10;  // and by more than this in the exact form

float table[kSteps + 1];  // ln(1 + e^x) for x from 0 down to -20
bool isFilled = false;

}  // namespace

void InitMath() {
  if (isFilled) return;
  for (int i = 0; i <= kSteps; ++i) table[i] = static_cast<float>(std::log(1 + std::exp(-double{kReach} * i / kSteps)));
  isFilled = true;
}

float LogAddFast(float a, float b) {
  const float high = a >= b ? a : b, low = a >= b ? b : a;
  const float distance = low - high;
  if (!(distance >= -kReach)) return high;
  return high + table[static_cast<int>(static_cast<float>(distance * -102.4) + 0.5)];
}

double LogAdd(double a, double b) {
  static const double cutOff = std::log(kCutOff);
  const double high = std::max(a, b), low = std::min(a, b);
  const double distance = low - high;
  if (distance < cutOff) return high < double{kLogDead} ? double{kLogZero} : high;
  return high + std::log(1 + std::exp(distance));
}
