// Hands out the arrays that follow one another in an image. Each begins at a multiple of 4 from the image's start.
//
// An array that doesn't fit fails the walk, and with it every later one: look once, at the end.
#pragma once

#include <cstdint>

#include "base/bytes.h"

class ArrayWalk {
 public:
  ArrayWalk(Bytes image, size_t at) : image_(image), at_(at) {}

  // Numbers of the machine's own need an image that is aligned for them.
  template <typename Number>
  const Number* next(uint64_t count) {
    const size_t begin = (at_ + 3) & ~size_t{3};
    if (begin > image_.size() || count > (image_.size() - begin) / sizeof(Number)) {
      failed_ = true;
      at_ = image_.size();
      return nullptr;
    }
    at_ = begin + static_cast<size_t>(count) * sizeof(Number);
    return reinterpret_cast<const Number*>(image_.data() + begin);
  }
  template <typename Number>
  Number value() {
    const Number* number = next<Number>(1);
    return number ? *number : Number{};
  }

  bool failed() const { return failed_; }
  // The multiple of 4 behind the last array.
  size_t end() const { return (at_ + 3) & ~size_t{3}; }

 private:
  Bytes image_;
  size_t at_;
  bool failed_ = false;
};
