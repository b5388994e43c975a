// Korean words as the database has them, and pairs of words for its language model.
#pragma once

#include <string>

#include "engine/alpha/korean/jamo.h"
#include "tests/support/word_database.h"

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
class KoreanDatabase : public WordDatabase {
 public:
  explicit KoreanDatabase(bool trikey) : trikey_(trikey) { ldb().language(18, trikey ? 7 : 1); }

  KoreanDatabase& word(const std::u16string& text) {
    WordDatabase::word(KoreanKeys(text, trikey_));
    return *this;
  }
  KoreanDatabase& words(std::initializer_list<const char16_t*> list) {
    for (const char16_t* text : list) word(text);
    return *this;
  }
  KoreanDatabase& next(const std::u16string& first, const std::u16string& second, uint32_t times = 1) {
    WordDatabase::next(KoreanKeys(first, trikey_), KoreanKeys(second, trikey_), times);
    return *this;
  }

 private:
  bool trikey_;
};
