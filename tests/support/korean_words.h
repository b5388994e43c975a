// Korean words as the database has them, and pairs of words for its language model.
#pragma once

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/alpha/korean/jamo.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/ngram_model.h"

constexpr uint32_t kLongestKoreanWord = 32;  // keys

// The keys of a word, the first of every syllable marked; empty when the database can't hold them.
inline std::u16string KoreanKeys(const std::u16string& word, bool trikey) {
  RN5SymbWord keys;
  const uint16_t* text = reinterpret_cast<const uint16_t*>(word.data());
  const uint32_t status = _RN5K_Hangul2Jamo(text, static_cast<uint32_t>(word.size()), &keys, true, trikey);
  if (status != kRn5Ok || keys.length > kLongestKoreanWord) return {};
  return std::u16string(keys.symbols, keys.symbols + keys.length);
}

// `KoreanDatabase(false).word(u"한국").next(u"나무", u"아래")`: of one scheme, the most frequent word first.
class KoreanDatabase {
 public:
  explicit KoreanDatabase(bool trikey) : trikey_(trikey) { ldb_.language(18, trikey ? 7 : 1); }

  KoreanDatabase& word(const std::u16string& text) {
    const std::u16string keys = KoreanKeys(text, trikey_);
    if (!keys.empty() && places_.emplace(keys, places_.size()).second) ldb_.word(keys);
    return *this;
  }
  KoreanDatabase& words(std::initializer_list<const char16_t*> list) {
    for (const char16_t* text : list) word(text);
    return *this;
  }
  // The second word, which must be there, follows the first one so often.
  KoreanDatabase& next(const std::u16string& first, const std::u16string& second, uint32_t times = 1) {
    const auto place = places_.find(KoreanKeys(second, trikey_));
    if (place != places_.end() && place->second <= 0xFFFF) {
      following_[KoreanKeys(first, trikey_)][static_cast<uint32_t>(place->second)] += times;
    }
    return *this;
  }
  size_t size() const { return places_.size(); }

  Ldb& ldb() { return ldb_; }
  std::vector<uint8_t> bytes() const {
    if (following_.empty()) return ldb_.bytes();
    // A word that has pairs goes on in another way one time in five. All words share that, and together they are worth
    // some 12 by themselves: each counts e^-4 of its own worth.
    constexpr uint8_t kOtherWord = 255 - 32 * 4;
    std::vector<Context> contexts;
    for (const auto& [first, successors] : following_) {
      double all = 0;
      for (const auto& [word, times] : successors) all += times;
      Context context{{first}, kOtherWord, {}};
      for (const auto& [word, times] : successors) {
        context.successors.push_back({word, static_cast<uint8_t>(std::max(1.0, 255 + 32 * std::log(times / all)))});
      }
      contexts.push_back(context);
    }
    Ldb whole = ldb_;
    const uint32_t words = static_cast<uint32_t>(size());
    return whole.module(5, [=](uint32_t at) { return NgramModel(at, words, {contexts}); }).bytes();
  }

 private:
  bool trikey_;
  Ldb ldb_;
  std::map<std::u16string, size_t> places_;
  std::map<std::u16string, std::map<uint32_t, uint32_t>> following_;
};
