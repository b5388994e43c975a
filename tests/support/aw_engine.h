// An alphabetic engine on databases that the test gives, one for each language.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/setup/options.h"
#include "engine/alpha/setup/system.h"

class AwEngine {
 public:
  explicit AwEngine(std::vector<uint8_t> database = {}, uint32_t language = 9)
      : info_(new RN5WordSymbInfo{}), cmn_(new RN5AWLingCmnInfo), ling_(new RN5AWLingInfo{}) {
    cmn_->initMarker = 0;
    RN5AWSysInit(ling_.get(), cmn_.get(), info_.get(), 1, 32, this);
    RN5AWLdbInit(ling_.get(), Read);
    if (database.empty()) return;
    give(language, std::move(database));
    status = RN5AWLdbSetLanguage(ling_.get(), language, 0);
  }

  // The image that the engine reads for a language from now on.
  void give(uint32_t language, std::vector<uint8_t> database) {
    // Its own block of exactly its size, so that the address checker sees a read past the end.
    images_[language & 0xFF] = std::vector<uint8_t>(database.begin(), database.end());
  }

  RN5AWLingInfo* ling() { return ling_.get(); }
  RN5AWLingCmnInfo& cmn() { return *cmn_; }
  RN5WordSymbInfo& info() { return *info_; }
  AwEngine& type(const std::u16string& text) {
    for (char16_t symbol : text) RN5AddExplicitSymb(info_.get(), symbol, 0, kShiftNone, kAcceptDefault);
    return *this;
  }

  static uint32_t Read(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size) {
    const AwEngine* self = static_cast<const AwEngine*>(ling->ownerData);
    const auto found = self->images_.find(ling->lingCmnInfo->ldbLanguage & 0xFF);
    if (found == self->images_.end()) return kNoImage;
    *image = found->second.data();
    *size = static_cast<uint32_t>(found->second.size());
    return kRn5Ok;
  }
  static constexpr uint32_t kNoImage = 10;

  uint32_t status = 0;  // of choosing the language

 private:
  std::unique_ptr<RN5WordSymbInfo> info_;
  std::unique_ptr<RN5AWLingCmnInfo> cmn_;
  std::unique_ptr<RN5AWLingInfo> ling_;
  std::map<uint32_t, std::vector<uint8_t>> images_;
};
