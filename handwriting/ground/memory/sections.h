// The sections of a handwriting image, a database or a dictionary.
#pragma once

#include <cstdint>

#include "base/bytes.h"

constexpr uint32_t kHwrTableSize = 40;    // nine sections
constexpr uint32_t kHwrOlTableSize = 44;  // and the cut model of OL mode

inline uint32_t HwrTableSize(Bytes image) { return image.le32(0); }

// An image opens with a table of offsets: section i lies from word i to word i + 1.
struct HwrSpan {
  uint32_t start, end;
  bool present() const { return start != 0 && static_cast<int32_t>(end - start) >= 1; }
};
inline HwrSpan HwrSectionSpan(Bytes image, int index) { return {image.le32(4 * index), image.le32(4 * (index + 1))}; }

// True when the table and every section that it announces lie inside the file.
inline bool HwrIsWhole(Bytes image) {
  if (image.size() < kHwrTableSize || image.size() < HwrTableSize(image)) return false;
  const int sections = HwrTableSize(image) == kHwrOlTableSize ? 10 : 9;
  for (int i = 0; i < sections; ++i) {
    const HwrSpan span = HwrSectionSpan(image, i);
    if (span.present() && span.end > image.size()) return false;
  }
  return true;
}

// Empty when absent: its offset is 0, or the next one is not beyond it.
inline Bytes HwrSection(Bytes image, int index) {
  const HwrSpan span = HwrSectionSpan(image, index);
  return span.present() ? image.part(span.start, span.end - span.start) : Bytes();
}

// The language, which opens section 0.
inline uint16_t HwrImageLanguage(Bytes image) { return image.le16(HwrTableSize(image)); }
