// Builds a database of words that knows which of them follow which.
#pragma once

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "tests/support/ldb_builder.h"
#include "tests/support/ngram_model.h"

class WordDatabase {
 public:
  // The most frequent word comes first.
  void word(const std::u16string& text) {
    if (!text.empty() && places_.emplace(text, places_.size()).second) ldb_.word(text);
  }
  // The second word follows the first one so often. False when it isn't there, or behind the 65,536th.
  bool next(const std::u16string& first, const std::u16string& second, uint32_t times) {
    const auto place = places_.find(second);
    if (place == places_.end() || place->second > 0xFFFF) return false;
    following_[first][static_cast<uint32_t>(place->second)] += times;
    return true;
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
  Ldb ldb_;
  std::map<std::u16string, size_t> places_;
  std::map<std::u16string, std::map<uint32_t, uint32_t>> following_;
};
