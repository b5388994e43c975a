#include "engine/core/layouts/text_tokens.h"

#include "engine/core/layouts/key_names.h"

namespace {

constexpr uint8_t kBlank = 32;  // and everything below
constexpr uint32_t kMaxWord = 31;

bool IsWordByte(uint8_t byte) {
  const uint8_t folded = FoldCase(byte);
  return (folded >= 'a' && folded <= 'z') || IsDigit(byte) || byte == '_';
}

}  // namespace

void TextReader::skipUnread() {
  while (at_ < end_) {
    if (*at_ <= kBlank) {
      lines_.pass(*at_++);
    } else if (end_ - at_ >= 2 && at_[0] == '/' && at_[1] == '/') {
      while (at_ < end_ && *at_ != '\r' && *at_ != '\n') lines_.pass(*at_++);
    } else {
      return;
    }
  }
}

TextToken TextReader::readNumber() {
  const bool hexadecimal = end_ - at_ > 2 && at_[0] == '0' && FoldCase(at_[1]) == 'x' && DigitValue(at_[2], 16) < 16;
  const uint32_t base = hexadecimal ? 16 : 10;
  if (hexadecimal) at_ += 2;
  uint64_t number = 0;
  for (; at_ < end_ && DigitValue(*at_, base) < base; ++at_) {
    number = number * base + DigitValue(*at_, base);
    if (number > 0xFFFFFFFF) number = 0xFFFFFFFF;
  }
  number_ = static_cast<uint32_t>(number);
  return TextToken::kNumber;
}

TextToken TextReader::readWord() {
  uint32_t hash = 0, length = 0;
  for (; at_ < end_ && IsWordByte(*at_); ++at_, ++length) hash = HashUnit(hash, FoldCase(*at_));
  if (length > kMaxWord) return TextToken::kError;
  number_ = SymbolOfFoldedKeyName(hash);
  if (number_ != 0) return TextToken::kKeyName;
  word_ = TextWord::kNone;
  for (const RN5TextWord& known : kTextWords) {
    if (known.hash == hash) word_ = known.word;
  }
  return TextToken::kWord;
}

void TextReader::next() {
  skipUnread();
  tokenLine_ = lines_.line;
  if (at_ == end_) {
    token_ = TextToken::kEnd;
    return;
  }
  lines_.lineEnd = 0;
  if (IsDigit(*at_)) {
    token_ = readNumber();
    return;
  }
  if (IsWordByte(*at_)) {
    token_ = readWord();
    return;
  }
  switch (*at_++) {
    case '[':
      token_ = TextToken::kOpen;
      break;
    case ']':
      token_ = TextToken::kClose;
      break;
    case '.':
      token_ = TextToken::kStop;
      break;
    case '=':
      token_ = TextToken::kEquals;
      break;
    default:
      token_ = TextToken::kError;
  }
}

bool TextReader::take(TextToken token) {
  if (token_ != token) return false;
  next();
  return true;
}

bool TextReader::take(TextWord word) {
  if (token_ != TextToken::kWord || word_ != word) return false;
  next();
  return true;
}

bool TextReader::takeNumber(uint32_t* number) {
  *number = number_;
  return take(TextToken::kNumber);
}

bool TextReader::takeIndex(uint32_t index) { return number_ == index && take(TextToken::kNumber); }
