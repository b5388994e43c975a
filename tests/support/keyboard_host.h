// A keyboard with its input buffer, read through whatever a test gives it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/keyboards/keyboard.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "engine/core/layouts/xml_keyboard.h"

class KeyboardHost {
 public:
  using Load = std::function<RN5Status(RN5KDBInfo* kdb, uint32_t number, uint16_t page)>;

  // Selects the keyboard at once; `status` tells how that went.
  KeyboardHost(uint32_t number, Load load, uint16_t page = 0, uint32_t secondary = 0) : load_(std::move(load)) {
    status = RN5KDB_Init(kdb.get(), buffer.get(), number, page, secondary, 0, Read, nullptr, this);
  }
  KeyboardHost(const KeyboardHost&) = delete;

  const RN5KDBPage& page() const { return *kdb->currentPage; }
  const RN5KDBKey& key(uint32_t index) const { return kdb->currentPage->keys[index]; }

  static RN5Status Read(RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
    return static_cast<KeyboardHost*>(kdb->callerData)->load_(kdb, number, page);
  }

  RN5Status status = 0;
  std::unique_ptr<RN5KDBInfo> kdb = std::make_unique<RN5KDBInfo>();
  std::unique_ptr<RN5WordSymbInfo> buffer = std::make_unique<RN5WordSymbInfo>();

 private:
  Load load_;
};

// A load from XML; a size of 0 is the text's own.
inline KeyboardHost::Load FromXml(RN5KeyboardText text, uint16_t width = 0, uint16_t height = 0) {
  return [=](RN5KDBInfo* kdb, uint32_t, uint16_t page) {
    return RN5KDB_Load_XmlKDB(kdb, width, height, page, text.text, text.length, nullptr, nullptr, nullptr);
  };
}

// A key's characters are easier to write and to read as strings.
inline const uint16_t* Units(const std::u16string& text) { return reinterpret_cast<const uint16_t*>(text.data()); }
inline std::u16string CharsOf(const RN5KDBChars& chars) { return std::u16string(chars.begin(), chars.end()); }
