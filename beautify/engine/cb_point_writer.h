// Appends to a point list, and stops when the list is full.
#pragma once

#include "beautify/engine/cb_memory.h"

class CbPointWriter {
 public:
  // `out` has room for `kCbMaxPoints`.
  explicit CbPointWriter(CbPoint* out) : out_(out) {}

  void add(CbPoint p) {
    if (count_ < kCbMaxPoints) {
      out_[count_++] = p;
    } else {
      full_ = true;
    }
  }
  int count() const { return count_; }
  bool full() const { return full_; }  // something had no room

 private:
  CbPoint* out_;
  int count_ = 0;
  bool full_ = false;
};
