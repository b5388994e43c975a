// The keyboard of tests/support/finger.h, for the engine.
#pragma once

#include <vector>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/traces/trace_input.h"
#include "tests/support/finger.h"

inline RN5Status LoadDrawnKeys(RN5KDBInfo* kdb, uint32_t number, const std::vector<DrawnKey>& keys) {
  RN5Status status = RN5KDB_Load_SetProperties(kdb, 0, 0, static_cast<uint8_t>(number),
                                               static_cast<uint8_t>(number >> 8), kDrawnWidth, kDrawnHeight, 1);
  for (const DrawnKey& key : keys) {
    const bool isSpace = key.letter == ' ';
    const bool isDigit = key.letter >= '0' && key.letter <= '9';
    const uint16_t letter = isSpace ? uint16_t{'\r'} : static_cast<uint16_t>(key.letter);
    if (status != kRn5Ok) break;
    status = RN5KDB_Load_AddKey(kdb, kNoKey,
                                isSpace   ? kTypeFunction
                                : isDigit ? kTypeNonRegional
                                          : kTypeRegional,
                                key.left, key.top, key.right, key.bottom, 1, &letter);
  }
  return status;
}

// The keyboard that `PhoneKeys` describes.
inline RN5Status LoadPhoneKeys(RN5KDBInfo* kdb, uint32_t number, uint16_t) {
  return LoadDrawnKeys(kdb, number, PhoneKeys());
}

inline RN5Status DrawOn(RN5KDBInfo* kdb, const Finger::Path& path) {
  std::vector<uint32_t> points;
  points.reserve(2 * path.size() + 1);
  for (const auto& [x, y] : path) {
    points.push_back(static_cast<uint32_t>(x));
    points.push_back(static_cast<uint32_t>(y));
  }
  uint16_t functionKey = 0;
  return RN5KDB_ProcessTrace(kdb, points.data(), static_cast<uint32_t>(path.size()), nullptr, kAcceptDefault,
                             &functionKey);
}
