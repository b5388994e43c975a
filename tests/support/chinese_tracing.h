// A Chinese engine for spellings that a finger draws over a phone's keyboard.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/alpha/database/image.h"
#include "engine/alpha/setup/system.h"
#include "engine/chinese/sources/trace.h"
#include "tests/support/cp_typist.h"
#include "tests/support/phone_keyboard.h"

// Adds a second engine, for spellings, to the Chinese one, so that a path drawn over the phone's
// keys leads to candidates. `ReadSpellings` finds this object through the owner pointer, so the
// second engine must be set up before its spellings are loaded; it is then bound to the Chinese
// engine.
class ChineseTracer : public CpTypist {
 public:
  ChineseTracer(std::vector<uint8_t> database, std::vector<uint8_t> spellings)
      : CpTypist(std::move(database)), common_(new RN5AWLingCmnInfo), spellings_(std::move(spellings)) {
    RN5AWSysInit(&alpha_, common_.get(), &info(), 1, 32, this);
    RN5AWLdbInit(&alpha_, ReadSpellings);
    bound = RN5CPTraceInit(ling(), &alpha_);
    RN5KDB_Init(kdb_.get(), &info(), 3332, 0, 0, 0, LoadPhoneKeys, nullptr, nullptr);
  }
  RN5Status draw(const Finger::Path& path) {
    RN5ClearAllSymbs(&info());
    // Brings the list up to date with the emptied input before the new path is drawn.
    build();
    const RN5Status status = DrawOn(kdb_.get(), path);
    return status == kRn5Ok ? build() : status;
  }

  RN5Status bound = 0;  // of binding the engine that reads traces

 private:
  static uint32_t ReadSpellings(RN5AWLingInfo* alpha, const uint8_t** image, uint32_t* size) {
    // The engine gets a pointer into `spellings_`, so that vector must not change afterwards.
    const ChineseTracer* self = static_cast<const ChineseTracer*>(alpha->ownerData);
    *image = self->spellings_.data();
    *size = static_cast<uint32_t>(self->spellings_.size());
    return kRn5Ok;
  }

  RN5AWLingInfo alpha_ = {};
  std::unique_ptr<RN5AWLingCmnInfo> common_;
  std::vector<uint8_t> spellings_;
  std::unique_ptr<RN5KDBInfo> kdb_ = std::make_unique<RN5KDBInfo>();
};
