// Letters of a few lines and bows, for tests that need writing but no font.
#pragma once

#include "tests/support/ink_builder.h"

// Writes them side by side on one line, each as high as `size` and nearly as wide.
class PlainWriter {
 public:
  PlainWriter(int x, int baseLine, int size) : x_(x), y_(baseLine), size_(size) {}

  // "n": down, up, over the bow and down. `count` of them, each a stroke.
  PlainWriter& arches(int count) {
    for (int i = 0; i < count; ++i) {
      const int half = size_ * 2 / 5, left = x_, right = x_ + 2 * half;
      ink_.line(left, y_ - size_, left, y_, step()).line(left, y_, left, y_ - size_ + half, step());
      ink_.arc(left + half, y_ - size_ + half, half, 180, 360, step());
      ink_.line(right, y_ - size_ + half, right, y_, step()).up();
      x_ += size_ * 11 / 10;
    }
    return *this;
  }
  // The body of an "i"; returns the middle of its dot.
  int stem() {
    const int x = x_;
    ink_.line(x, y_ - size_, x, y_, step()).up();
    x_ += size_ / 2;
    return x;
  }
  PlainWriter& dotAt(int x, int height) {
    const int y = y_ - height;
    ink_.line(x, y, x + size_ / 12, y + size_ / 12, 2).up();
    return *this;
  }
  PlainWriter& space(double sizes) {
    x_ += static_cast<int>(size_ * sizes);
    return *this;
  }
  int x() const { return x_; }
  Ink ink() const { return ink_; }

 private:
  double step() const { return size_ * 0.12; }

  Ink ink_;
  int x_, y_, size_;
};
