// An English engine for what a finger draws over a phone's keyboard.
#pragma once

#include <utility>
#include <vector>

#include "tests/support/phone_keyboard.h"
#include "tests/support/typist.h"

class EnglishTracer : public Typist {
 public:
  explicit EnglishTracer(std::vector<uint8_t> database) : Typist(std::move(database)) {
    RN5KDB_Init(kdb(), &info(), 1801, 0, 0, 0, LoadPhoneKeys, nullptr, nullptr);
  }
  RN5Status draw(const Finger::Path& path) {
    RN5ClearAllSymbs(&info());
    const RN5Status status = DrawOn(kdb(), path);
    return status == kRn5Ok ? build() : status;
  }
};
