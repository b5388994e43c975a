// Builds the section of a European database that tells gaps between words from those between letters.
//
//   GapModel().feature(3, 200, 0.01, 2).bytes()
#pragma once

#include <cstdint>
#include <cstring>
#include <vector>

class GapModel {
 public:
  static constexpr size_t kFeatures = 24;

  // Nothing counts, and there is no gap between words.
  GapModel() : bytes_(102600) {
    bytes_[kWithin] = bytes_[kBetween] = 1;  // one component a class
    threshold(0);
  }

  // A measure counts by `weight` x (measure - mean) x scale. Some languages have weights of their own.
  GapModel& feature(size_t index, float mean, float scale, float weight) {
    put(4 * index, mean);
    put(kScales + 4 * index, scale);
    // The squared distances to -weight and to +weight differ by four times the sum.
    put(kWithin + kMeans + 4 * index, -weight);
    put(kBetween + kMeans + 4 * index, weight);
    put(kWithin + kVariances + 4 * index, 1.0f);
    put(kBetween + kVariances + 4 * index, 1.0f);
    return *this;
  }
  // Above this sum a gap parts two words. The recogniser asks for a margin of 17, which is built in.
  GapModel& threshold(float sum) {
    put(kWithin + kConstants, 17.0f - 4 * sum);
    return *this;
  }

  const std::vector<uint8_t>& bytes() const { return bytes_; }

 private:
  static constexpr size_t kScales = 96, kWithin = 192, kBetween = 51396;
  static constexpr size_t kMeans = 1028, kVariances = 25604, kConstants = 50180;  // from where a class begins

  void put(size_t at, float value) { std::memcpy(bytes_.data() + at, &value, sizeof(value)); }

  std::vector<uint8_t> bytes_;
};
