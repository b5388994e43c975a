// A typist whose engine has a learning word store.
#pragma once

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/store/image.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/store.h"
#include "engine/alpha/store/taken_events.h"
#include "tests/support/typist.h"

class StoreTypist : public Typist {
 public:
  using Buffer = std::vector<uint8_t>;

  explicit StoreTypist(Buffer database = {}) : Typist(std::move(database)) { bind(Buffer(RN5AWDLMGetDataSize())); }

  uint32_t bind(Buffer bytes) {
    RN5AWDLMInit(ling(), nullptr, 0);
    buffer = std::move(bytes);
    const uint32_t status = RN5AWDLMInit(ling(), buffer.data(), static_cast<uint32_t>(buffer.size()));
    RN5AWDLMRegisterForEvents(ling(), Keep, this);
    return status;
  }

  uint32_t add(const std::u16string& word) { return RN5AWDLMAddWord(ling(), Units(word), Length(word)); }
  uint32_t remove(const std::u16string& word) { return RN5AWDLMDeleteWord(ling(), Units(word), Length(word)); }
  bool has(const std::u16string& word) { return RN5AWDLMFindWord(ling(), Units(word), Length(word)) == kRn5Ok; }

  // Learns a text as if the user had written it.
  uint32_t read(const std::u16string& text) {
    return RN5AWDLMScanBuf(ling(), Units(text), Length(text), 0, Length(text), 0, 1, 0, 0, 0);
  }
  // The last word of the text was typed.
  void typed(const std::u16string& text) { RN5AWNoteWordDone(ling(), Units(text), Length(text), Length(text)); }

  // What the list offers for the letters behind the last space of a text, or for the next word.
  std::vector<std::string> offersFor(const std::u16string& text) {
    const size_t word = text.find_last_of(u' ') + 1;
    RN5ClearAllSymbs(&info());
    RN5AWFillContextBuffer(ling(), Units(text), static_cast<uint32_t>(word));
    if (word == text.size()) {
      build();
    } else {
      press(std::string(text.begin() + static_cast<std::ptrdiff_t>(word), text.end()));
    }
    return words();
  }
  bool offers(const std::u16string& text, const std::string& word) {
    const std::vector<std::string> all = offersFor(text);
    return std::find(all.begin(), all.end(), word) != all.end();
  }

  Buffer image() {
    Buffer bytes(RN5AWDLMGetExportMaxDataSize(ling()));
    uint32_t size = 0;
    RN5AWDLMExport(ling(), bytes.data(), static_cast<uint32_t>(bytes.size()), &size);
    bytes.resize(size);
    return bytes;
  }
  uint32_t import(const Buffer& bytes) {
    return RN5AWDLMImport(ling(), bytes.data(), static_cast<uint32_t>(bytes.size()));
  }

  // The events sent since the last call.
  Buffer sent() { return std::exchange(events_, {}); }
  uint32_t take(const Buffer& bytes) {
    return RN5AWDLMHandleEvents(ling(), bytes.data(), static_cast<uint32_t>(bytes.size()));
  }

  Buffer buffer;

 private:
  static uint32_t Length(const std::u16string& text) { return static_cast<uint32_t>(text.size()); }
  static uint32_t Keep(void* self, const uint8_t* event, uint32_t size) {
    Buffer& events = static_cast<StoreTypist*>(self)->events_;
    events.insert(events.end(), event, event + size);
    return kRn5Ok;
  }

  Buffer events_;
};
