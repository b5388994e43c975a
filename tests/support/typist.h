// Somebody who types on the built-in QWERTY keyboard of an alphabetic engine, set up as the library's own instance is.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/list/builder.h"
#include "engine/core/input/key_input.h"
#include "engine/core/layouts/xml_keyboard.h"
#include "tests/support/aw_engine.h"
#include "tests/support/keyboard_host.h"

class Typist : public AwEngine {
 public:
  explicit Typist(std::vector<uint8_t> database) : AwEngine(std::move(database)) {
    RN5AWSetWordCompletionPoint(ling(), 2);
    RN5AWSetSpellCorrectionMode(ling(), 2, 0);
    RN5AWSetSelectionListMode(ling(), 2);
    RN5KDB_Init(kdb_.get(), &info(), 1801, 0, 0, 0, Load, nullptr, nullptr);
    RN5KDB_SetRegionalMode(kdb_.get());
    RN5KDB_SetAmbigMode(kdb_.get(), 0, 0);
  }

  RN5KDBInfo* kdb() { return kdb_.get(); }

  Typist& press(const std::string& keys) {
    for (char key : keys) {
      uint16_t functionKey = 0;
      RN5KDB_ProcessKeyBySymbol(kdb(), static_cast<uint8_t>(key), 0, defaultIndex, &functionKey, 0);
      build();
    }
    return *this;
  }
  // Starts a new word.
  Typist& write(const std::string& keys) {
    RN5ClearAllSymbs(&info());
    return press(keys);
  }
  uint32_t build() { return RN5AWSelLstBuild(ling(), &count, &defaultIndex, &code); }

  std::string at(uint32_t index) {
    const RN5AWCandWord* word = nullptr;
    if (RN5AWSelLstGetWord(ling(), &word, index) != kRn5Ok) return "";
    return std::string(word->symbols, word->symbols + word->wordLen);
  }
  std::vector<std::string> words() {
    std::vector<std::string> all;
    for (uint32_t i = 0; i < count; ++i) all.push_back(at(i));
    return all;
  }
  // What a space would commit.
  std::string chosen() { return at(defaultIndex); }
  // Place in the list, -1 when it isn't offered.
  int find(const std::string& text) {
    const std::vector<std::string> all = words();
    const auto found = std::find(all.begin(), all.end(), text);
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
  }

  uint8_t count = 0;
  uint8_t defaultIndex = 0;
  uint16_t code = 0;

 private:
  static RN5Status Load(RN5KDBInfo* kdb, uint32_t, uint16_t page) {
    return RN5KDB_Load_XmlKDB(kdb, 0, 0, page, qwertyEnDB.text, qwertyEnDB.length, nullptr, nullptr, nullptr);
  }

  std::unique_ptr<RN5KDBInfo> kdb_ = std::make_unique<RN5KDBInfo>();
};
