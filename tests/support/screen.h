// A keyboard that Java describes key by key, and a finger on it.
#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <string_view>
#include <utility>
#include <vector>

#include "bridge/touch/trace_keyboard.h"

class Screen {
 public:
  // The letters of each key, row by row.
  Screen(std::initializer_list<std::u16string_view> keys, uint32_t columns) : keys_(keys), columns_(columns) {
    const uint32_t rows = (static_cast<uint32_t>(keys.size()) + columns - 1) / columns;
    setKBDSize(static_cast<uint16_t>(columns * kKey), static_cast<uint16_t>(rows * kKey));
    keyboardInfoInit();
    for (uint32_t i = 0; i < keys_.size(); ++i) {
      const uint16_t left = static_cast<uint16_t>(i % columns * kKey);
      const uint16_t top = static_cast<uint16_t>(i / columns * kKey);
      const uint16_t right = left + kKey - 1;
      const uint16_t bottom = top + kKey - 1;
      EXPECT_EQ(addKDBKey({left, top, right, bottom}, reinterpret_cast<const uint16_t*>(keys_[i].data()),
                          static_cast<uint32_t>(keys_[i].size()), 1),
                kRn5Ok);
    }
    EXPECT_EQ(InitTraceKdb(), kRn5Ok);
  }

  // Answers with the status of the last one.
  RN5Status tap(std::u16string_view letters) const {
    RN5Status status = kRn5Ok;
    for (char16_t letter : letters) {
      const auto [x, y] = centre(letter);
      status = ProcessTap(x, y);
    }
    return status;
  }
  RN5Status draw(std::u16string_view letters) const {
    constexpr int32_t kSteps = 12;
    resetTracePoint();
    for (size_t i = 0; i + 1 < letters.size(); ++i) {
      const auto [x, y] = centre(letters[i]);
      const auto [toX, toY] = centre(letters[i + 1]);
      for (int32_t step = 0; step <= kSteps; ++step) {
        addTracePoint(x + (toX - x) * step / kSteps, y + (toY - y) * step / kSteps);
      }
    }
    return ProcessTrace();
  }

 private:
  static constexpr uint16_t kKey = 100;

  std::pair<int32_t, int32_t> centre(char16_t letter) const {
    uint32_t i = 0;
    while (keys_[i].find(letter) == std::u16string_view::npos) ++i;
    return {i % columns_ * kKey + kKey / 2, i / columns_ * kKey + kKey / 2};
  }

  std::vector<std::u16string_view> keys_;
  uint32_t columns_;
};
