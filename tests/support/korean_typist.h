// Somebody who types Korean on one of the built-in keyboards: Hangul goes in, as the keys that write it.
#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/alpha/korean/input.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/korean/list.h"
#include "engine/alpha/korean/system.h"
#include "engine/alpha/korean/words.h"
#include "engine/core/input/key_input.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "engine/core/layouts/xml_keyboard.h"

class KoreanTypist {
 public:
  using Image = std::vector<uint8_t>;

  // Databases by their number. The keypad's scheme is in force when it has one and the other hasn't.
  explicit KoreanTypist(std::map<uint32_t, Image> images) : images_(std::move(images)) {
    RN5KSysInit(&korean(), &info(), this);
    const uint32_t number = images_.count(kKoStandardDatabase) ? kKoStandardDatabase : kKoTrikeyDatabase;
    status = RN5KLdbInit(&korean(), Read, number, 0);
    changeKeyboard(number == kKoTrikeyDatabase);
    RN5KEnableNextWordPrediction(&korean(), 1, 0);
    RN5KEnableFullHangulDeletion(&korean());
    RN5KDisableInitialConsonantJoin(&korean());
    RN5KSetExactInList(&korean(), 1);
  }
  KoreanTypist(const KoreanTypist&) = delete;

  // Reads another database of the scheme in force.
  uint32_t read(Image image) {
    RN5KClearAllSymbs(&korean());
    images_[korean().ldbNumber] = std::move(image);
    return RN5KLdbInit(&korean(), Read, korean().ldbNumber, 0);
  }

  RN5KLingInfo& korean() { return *korean_; }
  RN5WordSymbInfo& info() { return *info_; }
  RN5KDBInfo& kdb() { return *kdb_; }

  // Answers with the status of the scheme.
  uint32_t changeKeyboard(bool keypad) {
    const uint32_t number = keypad ? 1554 : 2322;
    keypad_ = keypad;
    RN5KClearAllSymbs(&korean());
    RN5KDB_Init(&kdb(), &info(), number, 0, number, 0, ReadKeyboard, nullptr, nullptr);
    keypad ? RN5KDB_SetMultiTapMode(&kdb(), 0, 0) : RN5KDB_SetAmbigMode(&kdb(), 0, 0);
    return keypad ? RN5KEnableTrikey(&korean()) : RN5KDisableTrikey(&korean());
  }

  // One letter as a key: U+1100 on. On the keypad its key is pressed until it is there.
  void pressKey(uint16_t letter) {
    const std::u16string_view keys[] = {u"\u1100\u110F\u1101", u"\u1102\u1105",       u"\u1103\u1110\u1104",
                                        u"\u1107\u1111\u1108", u"\u1109\u1112\u110A", u"\u110C\u110E\u110D",
                                        u"\u110B\u1106"};
    uint16_t functionKey = 0;
    const auto press = [&](uint16_t key) {
      RN5KDB_ProcessKeyBySymbol(&kdb(), key, 0, kAcceptDefault, &functionKey, 0);
    };
    if (!keypad_) {
      const std::u16string_view shifted =
          u"\u1101\u1100\u1104\u1103\u1108\u1107\u110A\u1109\u110D\u110C\u1164\u1162\u1168\u1166";
      const size_t at = shifted.find(letter);
      const bool shift = at != shifted.npos && at % 2 == 0;
      if (shift) RN5SetShift(&info());
      return press(shift ? shifted[at + 1] : letter);
    }
    RN5KDB_TimeOut(&kdb());
    for (std::u16string_view key : keys) {
      const size_t at = key.find(letter);
      if (at == key.npos) continue;
      for (size_t i = 0; i <= at; ++i) press(key[0]);
      return;
    }
    press(letter);
  }
  KoreanTypist& type(const std::u16string& hangul) {
    for (char16_t key : KeysOf(hangul)) pressKey(key);
    return *this;
  }
  std::u16string KeysOf(const std::u16string& hangul) const {
    RN5SymbWord keys;
    _RN5K_Hangul2Jamo(reinterpret_cast<const uint16_t*>(hangul.data()), static_cast<uint32_t>(hangul.size()), &keys,
                      false, keypad_);
    return std::u16string(keys.symbols, keys.symbols + keys.length);
  }
  KoreanTypist& write(const std::u16string& hangul) {
    RN5KClearAllSymbs(&korean());
    type(hangul);
    build();
    return *this;
  }

  std::u16string composed() {
    RN5KBuildHangul(&korean(), &hangul);
    return std::u16string(hangul.text, hangul.text + hangul.length);
  }
  uint32_t build() { return RN5KBuildSelectionList(&korean(), &count, &defaultIndex, &code); }
  std::u16string at(uint32_t index) {
    uint16_t text[kKoMaxKeys];
    uint32_t length = 0;
    if (RN5KGetHangul(&korean(), index, text, kKoMaxKeys, &length, nullptr) != kRn5Ok) return {};
    return std::u16string(text, text + length);
  }
  std::vector<std::u16string> words() {
    std::vector<std::u16string> all;
    for (uint32_t i = 0; i < count; ++i) all.push_back(at(i));
    return all;
  }
  // Place in the list, -1 when it isn't offered.
  int find(const std::u16string& word) {
    const std::vector<std::u16string> all = words();
    const auto found = std::find(all.begin(), all.end(), word);
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
  }

  uint32_t status = 0;  // of the database
  RN5KHangul hangul = {};
  uint8_t count = 0;
  uint8_t defaultIndex = 0;
  uint16_t code = 0;

  static constexpr uint32_t kNoImage = 10;

 private:
  static uint32_t Read(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size) {
    const KoreanTypist* self = static_cast<const KoreanTypist*>(ling->ownerData);
    const auto found = self->images_.find(ling->lingCmnInfo->ldbLanguage);
    if (found == self->images_.end()) return kNoImage;
    *image = found->second.data();
    *size = static_cast<uint32_t>(found->second.size());
    return kRn5Ok;
  }
  static RN5Status ReadKeyboard(RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
    const RN5KeyboardText& text = number == 1554 ? padKorDB : qwertyKorDB;
    return RN5KDB_Load_XmlKDB(kdb, 0, 0, page, text.text, text.length, nullptr, nullptr, nullptr);
  }

  std::unique_ptr<RN5KLingInfo> korean_ = std::make_unique<RN5KLingInfo>();
  std::unique_ptr<RN5WordSymbInfo> info_ = std::make_unique<RN5WordSymbInfo>();
  std::unique_ptr<RN5KDBInfo> kdb_ = std::make_unique<RN5KDBInfo>();
  std::map<uint32_t, Image> images_;
  bool keypad_ = false;
};
