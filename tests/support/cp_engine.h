// A Chinese engine on databases that the test gives: the main one, and categories by their id.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/chinese/database/ldb.h"
#include "engine/chinese/system.h"
#include "tests/support/cdb_builder.h"

class CpEngine {
 public:
  explicit CpEngine(std::vector<uint8_t> database = {}, uint32_t number = 225)
      : info_(new RN5WordSymbInfo{}), ling_(new RN5CPLingInfo) {
    RN5CPSysInit(ling_.get(), info_.get(), this);
    if (database.empty()) return;
    give(0, std::move(database));
    status = RN5CPLdbInit(ling_.get(), number, Read);
  }
  CpEngine(const CpEngine&) = delete;

  // The image that the engine reads for a category from now on, 0 for the main database.
  void give(uint16_t category, std::vector<uint8_t> database) {
    // Its own block of exactly its size, so that the address checker sees a read past the end.
    images_[category] = std::vector<uint8_t>(database.begin(), database.end());
    withheld_.erase(category);
  }
  // The image stays where it is, for whoever reads it already, but can't be had any more.
  void withhold(uint16_t category) { withheld_.insert(category); }

  RN5CPLingInfo* ling() { return ling_.get(); }
  RN5WordSymbInfo& info() { return *info_; }
  CpEngine& type(const std::u16string& text) {
    for (char16_t symbol : text) RN5AddExplicitSymb(info_.get(), symbol, 0, kShiftNone, kAcceptDefault);
    return *this;
  }
  // Keys '2' to '9' of a phone's keypad: each stands for all its letters.
  CpEngine& dial(const std::u16string& digits) {
    static const std::u16string letters[] = {u"abc", u"def", u"ghi", u"jkl", u"mno", u"pqrs", u"tuv", u"wxyz"};
    for (char16_t digit : digits) {
      const std::u16string forms = letters[digit - '2'] + digit;
      const std::vector<uint16_t> symbols(forms.begin(), forms.end());
      const std::vector<uint8_t> ranks(forms.size(), 1);
      RN5AddCustomSymbolSet(info_.get(), symbols.data(), ranks.data(), static_cast<uint32_t>(symbols.size()), 0,
                            kShiftNone, kAcceptDefault);
    }
    return *this;
  }

  static constexpr RN5Status kNoImage = 77;
  static RN5Status Read(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) {
    const CpEngine* self = static_cast<const CpEngine*>(ling->writeData);
    const auto found = self->images_.find(ling->loadingCategory);
    if (found == self->images_.end() || self->withheld_.count(found->first) != 0) return kNoImage;
    *image = found->second.data();
    *size = static_cast<uint32_t>(found->second.size());
    return kRn5Ok;
  }

  RN5Status status = 0;  // of loading the main database

 private:
  std::unique_ptr<RN5WordSymbInfo> info_;
  std::unique_ptr<RN5CPLingInfo> ling_;
  std::map<uint16_t, std::vector<uint8_t>> images_;
  std::set<uint16_t> withheld_;
};
