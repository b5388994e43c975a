// Builds a style database: StyleDb(40, 34).record(25, {0, 0, 0, 0, 50}).bytes()
#pragma once

#include <initializer_list>

#include "tests/support/byte_writer.h"

class StyleDb {
 public:
  explicit StyleDb(int styles, int firstUserSlot = 0, int userStyles = 0) {
    out_.le16(static_cast<uint32_t>(styles)).le16(static_cast<uint32_t>(firstUserSlot));
    out_.le16(static_cast<uint32_t>(userStyles)).zeros(16 * static_cast<size_t>(styles));
  }
  StyleDb& record(int style, std::initializer_list<int> params) {
    size_t at = 6 + 16 * static_cast<size_t>(style);
    for (int value : params) {
      out_.setLe16(at, static_cast<uint32_t>(value));
      at += 2;
    }
    return *this;
  }
  StyleDb& penWidths(int styles, int width) {
    for (int i = 0; i < styles; ++i) record(i, {0, 0, 0, 0, width});
    return *this;
  }
  std::vector<uint8_t> bytes() const { return out_.bytes(); }

 private:
  ByteWriter out_;
};
