// Somebody who types Chinese and chooses from what is offered.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/selection.h"
#include "tests/support/cp_engine.h"

class CpTypist : public CpEngine {
 public:
  static constexpr uint32_t kNotOffered = 1000;

  explicit CpTypist(std::vector<uint8_t> database, uint32_t mode = kCpPinyin) : CpEngine(std::move(database)) {
    RN5CPSetInputMode(ling(), mode);
  }

  RN5Status build() { return RN5CPBuildSelectionList(ling(), nullptr); }
  // Adds keys one by one, as a keyboard does. The last build's status.
  RN5Status press(const std::u16string& keys) {
    RN5Status last = kRn5Ok;
    for (char16_t key : keys) {
      type({key});
      last = build();
    }
    return last;
  }
  // The same on an empty input.
  RN5Status write(const std::u16string& keys) {
    RN5ClearAllSymbs(&info());
    build();
    return press(keys);
  }

  // Empty past the end.
  std::u16string at(uint32_t index) {
    RN5CPPhrase phrase = {};
    RN5CPGetPhrase(ling(), index, &phrase, nullptr, nullptr);
    return std::u16string(phrase.chars, phrase.chars + phrase.count);
  }
  std::vector<std::u16string> offered() {
    std::vector<std::u16string> all;
    for (std::u16string text = at(0); !text.empty(); text = at(static_cast<uint32_t>(all.size()))) all.push_back(text);
    return all;
  }
  uint32_t find(const std::u16string& text) {
    const std::vector<std::u16string> all = offered();
    const auto found = std::find(all.begin(), all.end(), text);
    return found == all.end() ? kNotOffered : static_cast<uint32_t>(found - all.begin());
  }

  // Takes a candidate and looks at what is left of the input.
  RN5Status choose(const std::u16string& text) {
    const RN5Status status = RN5CPSelectPhrase(ling(), find(text), nullptr);
    if (status == kRn5Ok) build();
    return status;
  }
  std::u16string selected() {
    RN5CPPhrase phrase = {};
    RN5CPGetSelection(ling(), &phrase, nullptr, nullptr);
    return std::u16string(phrase.chars, phrase.chars + phrase.count);
  }
  // Types a text, takes it piece by piece and commits it.
  RN5Status commit(const std::u16string& keys, const std::vector<std::u16string>& pieces) {
    write(keys);
    for (const std::u16string& piece : pieces) choose(piece);
    const RN5Status status = RN5CPCommitSelection(ling());
    RN5ClearAllSymbs(&info());
    build();
    return status;
  }

  // The reading of the input, "_" between its phrases.
  std::string spelling() {
    RN5CPExternalSpell spell = {};
    RN5CPGetSpell(ling(), &spell);
    return std::string(spell.symbols, spell.symbols + spell.count);
  }
};
