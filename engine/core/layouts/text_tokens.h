// Cuts a text keyboard into tokens and looks one token ahead.
#pragma once

#include <cstddef>

#include "engine/core/layouts/text_reading.h"
#include "engine/core/layouts/text_words.h"

enum class TextToken : uint8_t { kEnd, kError, kOpen, kClose, kStop, kEquals, kNumber, kWord, kKeyName };

class TextReader {
 public:
  TextReader(const uint8_t* text, size_t length) : at_(text), end_(text + length) { next(); }

  TextToken token() const { return token_; }
  TextWord word() const { return word_; }      // of kWord; kNone for one that isn't known
  uint32_t number() const { return number_; }  // of kNumber; of kKeyName the key's symbol
  uint32_t line() const { return tokenLine_; }

  void next();
  // Each takes the token when it is the wanted one.
  bool take(TextToken token);
  bool take(TextWord word);
  bool takeNumber(uint32_t* number);
  bool takeIndex(uint32_t index);  // a number that must be this one

 private:
  void skipUnread();
  TextToken readNumber();
  TextToken readWord();

  const uint8_t* at_;
  const uint8_t* end_;
  LineCounter lines_;
  TextToken token_ = TextToken::kError;
  TextWord word_ = TextWord::kNone;
  uint32_t number_ = 0;
  uint32_t tokenLine_ = 1;
};
